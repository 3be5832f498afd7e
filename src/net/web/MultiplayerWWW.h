#pragma once

#include "cloud/requests/Outbox.h"
#include "engine/Engine.h"
#include "engine/services/HttpRequest.h"
#include "net/web/WebRecords.h"

/// One request to the web server, for the account that is logged in. Each factory starts a request and returns it.
/// It outlives scenes, calls one of its two callbacks later (either may be empty) and then destroys itself.
///
/// A caller that may be gone by then keeps a `Ref` to the request and cancels it, or captures a `Ref` to itself.
///
/// One that changes something is sent a second time when it fails, and bears a number by which the server knows the
/// repeat. If that fails too, the caller is told. Only an `Errand` is asked again until there is an answer.
class MultiplayerWWW : public Component {
public:
  using OnError = std::function<void(MultiplayerWWWErrorCode)>;
  using OnDone = std::function<void()>;
  using OnAnswer = std::function<void(bool ok)>;
  using OnResult = std::function<void(WWWReplyResult)>;
  using OnClan = std::function<void(WWWReplyResult, const std::optional<ClanInfo>&)>;
  /// Indexed as in `PlayerScores`.
  using OnScores = std::function<void(const std::vector<int>& gamesCnt, const std::vector<int>& scores,
                                      const std::vector<int>& positions)>;
  using OnRows = std::function<void(const std::vector<LeaderboardScore>&)>;
  using OnLeaderboard = std::function<void(const std::string& type, const std::vector<LeaderboardScore>& rows,
                                           int pastPeriodMin, int pastPeriodMax)>;
  using OnTournament = std::function<void(int type, const std::optional<TournamentInfo>&)>;
  using OnMessages = std::function<void(const std::vector<PlayerMessage>&)>;

  /// Abandons it: neither callback runs after this.
  void CancelRequest();

  // Scores. A board's `type` is its number, "0" for the total, or "monthly". Answers may come from `ReplyCache`.

  static MultiplayerWWW* GetPlayerScore(OnScores callbackResult, OnError callbackError);
  static MultiplayerWWW* GetScoreLeaderboard(const std::string& type, int pastPeriod, bool includePlayer,
                                             OnLeaderboard callbackResult, OnError callbackError);
  static MultiplayerWWW* GetScoreClanLeaderboard(const std::string& type, int pastPeriod, bool includePlayer,
                                                 OnLeaderboard callbackResult, OnError callbackError);
  static MultiplayerWWW* GetTournamentInfo(int type, bool includePlayer, OnTournament callbackResult,
                                           OnError callbackError);
  static MultiplayerWWW* GetChallangeOfTheDayLeaderboard(bool includePlayer, OnRows callbackResult,
                                                         OnError callbackError);
  /// Also reads the block that the login leaves in the account.
  static std::optional<TournamentInfo> ParseTournamentInfo(std::string_view reply);

  // Results.

  static MultiplayerWWW* SendStartingGame(bool clansOnlyGame, const std::vector<uint32_t>& playersIDs,
                                          const std::vector<int>& playersTiers, uint32_t masterServerSessionID,
                                          uint32_t masterServerSessionKey, OnDone callbackResult,
                                          OnError callbackError);
  static MultiplayerWWW* SendPlayerScore(bool clansOnlyGame, bool notSetPoints, int addPoints,
                                         bool notSetTournamentPoints, int tournamentPoints, int tier,
                                         uint32_t masterServerSessionID, uint32_t masterServerSessionKey,
                                         OnDone callbackResult, OnError callbackError);
  static MultiplayerWWW* OnCompletedChallangeOfTheDay(int challangeId, OnAnswer callbackResult, OnError callbackError);

  // The account and gifts.

  static MultiplayerWWW* ChangePlayerName(const std::string& name, OnAnswer callbackResult, OnError callbackError);
  /// Takes over the items of a delivery, as the login has listed them. `GrantedItems.cpp` receives them.
  static MultiplayerWWW* ResetAddSkuItems(const std::string& items, OnAnswer callbackResult, OnError callbackError);
  static MultiplayerWWW* SetNewsletterSetting(bool agree);
  static void SetNewsletterSettingRetVoid(bool agree) { SetNewsletterSetting(agree); }
  static MultiplayerWWW* AddPlayerGift(const std::string& account, const std::string& item, const std::string& message,
                                       OnAnswer callbackResult, OnError callbackError, const std::string& note);
  static MultiplayerWWW* DonePlayerGift(const std::string& giftIds, OnAnswer callbackResult, OnError callbackError,
                                        const std::string& note);

  // Clans and their messages. The account's clan follows the replies.

  static MultiplayerWWW* CreateClan(const std::string& tag, const std::string& name, const std::string& publicWWW,
                                    const std::string& privateWWW, OnClan callbackResult, OnError callbackError);
  static MultiplayerWWW* ChangeClanConfig(const std::string& name, const std::string& publicWWW,
                                          const std::string& privateWWW, OnResult callbackResult,
                                          OnError callbackError);
  static MultiplayerWWW* GetClanInfo(uint32_t clan_id, const std::string& tag, OnClan callbackResult,
                                     OnError callbackError);
  static MultiplayerWWW* LeaveClan(OnResult callbackResult, OnError callbackError);
  static MultiplayerWWW* GetClanMembers(uint32_t clan_id, int tier, OnLeaderboard callbackResult,
                                        OnError callbackError);
  static MultiplayerWWW* RemovePlayerFromClan(uint32_t player_id, OnResult callbackResult, OnError callbackError);
  static MultiplayerWWW* SendInviteToClan(const std::string& account, OnResult callbackResult, OnError callbackError);
  static MultiplayerWWW* InviteToClanReply(bool accept, uint32_t clanId, uint32_t inviteFromId, OnResult callbackResult,
                                           OnError callbackError);
  static MultiplayerWWW* GetPlayerMessages(OnMessages callbackResult, OnError callbackError);
  static MultiplayerWWW* SetReceivedPlayerMessage(int messageId, OnResult callbackResult, OnError callbackError);

private:
  /// Reads the reply, updates the account, and calls the caller's result callback.
  using OnReply = std::function<void(const std::string& reply)>;

  static MultiplayerWWW* CreateRequest(const std::string& action, HttpFields parameters, OnReply returnCallback,
                                       OnError errorCallback);
  static MultiplayerWWW* CreateCachedRequest(const std::string& action, HttpFields parameters, OnReply returnCallback,
                                             OnError errorCallback);
  /// `effect` is what the reply changes in the account, whoever still listens.
  static MultiplayerWWW* CreateChange(const std::string& action, HttpFields parameters, OnReply effect,
                                      OnReply returnCallback, OnError errorCallback);
  /// The effects of an errand are `Outbox`'s.
  static MultiplayerWWW* CreateErrand(const std::string& action, HttpFields parameters, OnReply returnCallback,
                                      OnError errorCallback, const std::string& note = {});
  static MultiplayerWWW* CreateReport(const std::string& action, HttpFields parameters, std::string successTag,
                                      OnDone callbackResult, OnError errorCallback);

  void Start() override { StartTask(StartYielded()); }
  Task StartYielded();
  Task SendRequest();
  void FillForm();
  bool IsAccepted(const HttpRequest& request) const;
  void ReturnResult(const std::string& reply);
  void ErrorCallback(MultiplayerWWWErrorCode error);

  std::string action;
  HttpFields parameters;
  HttpFields form;
  std::string account;
  OnReply returnCallback;
  OnError errorCallback;
  bool cached = false;
  bool changesSomething = false;
  OnReply effect;
  bool isErrand = false;
  std::string note;
  Errand errand;
  /// A reply without it counts as a failure; empty for most actions.
  std::string successTag;
  bool resendIfFailed = false;
  bool cancelRequest = false;
};
