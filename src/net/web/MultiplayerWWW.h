#pragma once

#include "engine/Engine.h"
#include "net/web/WebRecords.h"

/// One request to the web server. Each factory starts a request and returns it; either callback
/// may be empty.
class MultiplayerWWW : public Component {
public:
  using OnError = std::function<void(MultiplayerWWWErrorCode)>;
  using OnScores = std::function<void(const std::vector<int>& gamesCnt, const std::vector<int>& scores,
                                      const std::vector<int>& positions)>;
  using OnLeaderboard = std::function<void(const std::string& type, const std::vector<LeaderboardScore>& rows,
                                           int pastPeriodMin, int pastPeriodMax)>;

  static MultiplayerWWW* OnCompletedChallangeOfTheDay(int challangeId, std::function<void(bool)> callbackResult,
                                                      OnError callbackError);
  static MultiplayerWWW* SendPlayerScore(bool clansOnlyGame, bool notSetPoints, int addPoints,
                                         bool notSetTournamentPoints, int tournamentPoints, int tier,
                                         uint32_t masterServerSessionID, uint32_t masterServerSessionKey,
                                         std::function<void()> callbackResult, OnError callbackError);
  static MultiplayerWWW* GetPlayerScore(OnScores callbackResult, OnError callbackError);
  static MultiplayerWWW* GetScoreLeaderboard(const std::string& type, int pastPeriod, bool includePlayer,
                                             OnLeaderboard callbackResult, OnError callbackError);
  static void SetNewsletterSettingRetVoid(bool agree);
  static void ResetAddSkuItems();

  static std::optional<TournamentInfo> ParseTournamentInfo(std::string_view reply);
};
