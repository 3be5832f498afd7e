#pragma once

#include "engine/Engine.h"
#include "engine/services/HttpRequest.h"

/// A change on the server that the player would miss if it were lost: a match's score, a gift, a redeemed code, his
/// word on the newsletter.
struct Errand {
  /// As `CloudSave_UserSession::AccountKey` names it.
  std::string account;
  /// By which the server knows a repeat.
  std::string number;
  std::string action;
  HttpFields fields;
  /// What the game needs to know when the answer comes. The server is not told.
  std::string note;

  HttpFields Form() const;
};

/// The errands of each account, in the preferences. One stays there until the server has answered it, and is asked
/// again until then, also after a restart. Its effect on the game is stored in the same write that strikes it off.
class Outbox : public Component {
public:
  /// Takes a reply, which may be a refusal.
  using Effect = std::function<void(const Errand& errand, const std::string& reply)>;
  /// What the player parts with for an errand, which is stored in the same write that notes it.
  using Price = std::function<void(const Errand& errand)>;
  /// Returns true, so that a source file can call it in the initialiser of a constant.
  static bool SetEffect(const std::string& action, Effect effect, Price price = {});

  /// For the account that is logged in. The caller sends it, and hands the reply to `Settle`. What is asked twice
  /// before there is an answer is one errand.
  static Errand Keep(const std::string& action, const HttpFields& fields, const std::string& note = {});
  /// The server has made the change, or has refused it for good.
  static bool IsAnswer(const HttpRequest& request);
  /// False when there is no answer yet, so that it must be asked again.
  static bool Settle(const Errand& errand, const HttpRequest& request);
  /// Asks whatever is open, now that somebody has logged in.
  static void Resume();

private:
  void Update() override;
  Task AskAgain();

  static inline Ref<Outbox> instance;

  double nextTime = 0;
  /// Grows while the server is away.
  float pause = 0;
  bool asking = false;
};
