#pragma once

#include <span>

#include "engine/Engine.h"

/// The line at the top of the sea screen. Whoever speaks there says which of three things it is: news; a status, which
/// covers older news for its moment; or an order, which stands behind both. Outside that scene its operations do
/// nothing.
class Message : public Component {
public:
  using Test = std::function<bool()>;

  static inline Ref<Message> inst;

  Ref<Text> text;
  Ref<Object> bkg;

  /// What has happened. It can be read for that long, whatever covers it meanwhile, or until it is no longer true. By
  /// default it stays for as long as reading it takes.
  static void Tell(std::string_view line, Test isTrue = {}, std::optional<float> seconds = {});

  /// Answers what he does, at once, and is stale after so many seconds of the game; the default is until `Hide`.
  static void Show(std::string_view line, float seconds = 10000);
  static void Hide();

  /// What he should do, among other things. It is repeated for as long as it holds, by default in every frame, or
  /// within so many seconds of the game.
  static void Remind(std::string_view line, float seconds = 0.1f);

  /// Lifts the line out of the HUD, which the spyglass hides, and puts it back.
  static void ScopeOn();
  static void ScopeOff();

private:
  struct News {
    std::string line;
    float seconds;
    Test isTrue;
  };

  void OnCreated() override;
  void LateUpdate() override;
  std::span<News> Current();
  std::string Compose();
  void Write(const std::string& line);
  void Switch(bool on);
  static bool IsCovered();

  Ref<Object> myParent;
  std::vector<News> news;
  std::string status;
  double statusEnd = 0;
  std::map<std::string, double> orders;  ///< By text: until when it holds.
  std::string written;
};
