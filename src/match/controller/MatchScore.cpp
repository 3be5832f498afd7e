/*
 * Turns the end of a match into gold, experience and score, sends the score at most once, and
 * answers what leaving costs and how many repairs are allowed.
 * StartCheckPlayingWithRecentPlayersOrTheSameIP runs at the start, once allPlayersOnStart is
 * filled, and decides whether leaderboard or tournament points are withheld. At the end
 * CalculateFinishMissionReward fills the finishMission fields, and SendScoreToServer adjusts the
 * points by those earlier decisions and sends them.
 */
#include "engine/core/SecondsAgo.h"
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "frame/dev/DevConsole.h"
#include "frame/dev/TestingHelper.h"
#include "match/MultiplayerGame.h"
#include "match/rules/MatchReward.h"
#include "match/rules/MatchRules.h"
#include "net/session/MultiplayerConfig.h"
#include "net/web/MultiplayerWWW.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"

using enum eMultiGameType;

namespace {

// A list of recent players is stored as "uid=time", joined by ";".

std::vector<RecentPlayer> ReadRecentPlayersList(const std::string& key, int maxRecentTimeSec) {
  std::vector<RecentPlayer> list;
  for (const std::string& entry : Str::Split(Prefs::GetString(key), ';')) {
    FieldReader fields(entry, '=');
    // The fields are read in turn, uid before time. A uid that does not parse becomes 0, which
    // matches nobody, since MeetsRecentPlayer passes over accounts with 0.
    const auto uid = uint32_t(Str::ParseInt64(fields.Text()).value_or(0));
    const auto time = DateTime::Parse(fields.Text());
    // Entries that are too old or have no readable time are left out here, and so vanish from the
    // stored list at the next save.
    if (time && SecondsAgo(*time, DateTime::UtcNow()) < maxRecentTimeSec) list.push_back({uid, *time});
  }
  return list;
}

void SaveRecentPlayersList(const std::string& key, const std::vector<RecentPlayer>& list) {
  std::vector<std::string> entries;
  for (const RecentPlayer& met : list) entries.push_back(fmt::format("{}={}", met.uid, met.time.ToString()));
  Prefs::SetString(key, Str::Join(entries, ";"));
}

/// Notes the other players on the list of one board, and tells whether any of them was on it already.
bool MeetsRecentPlayer(const MultiplayerGame& match, const std::string& board) {
  // The board's name is part of both keys, so each board has its own time and its own list. The
  // setting is in minutes: 10 gives 600 seconds.
  const int seconds = 60 * GameConfig::GetConfigValueAsInt("MultiplayerNo" + board + "PointsForRecentPlayerTimeMin");
  // Zero or less switches the check off, and the stored list is left untouched.
  if (seconds <= 0) return false;
  const std::string key = "RecentPlayers" + board;
  const std::vector<RecentPlayer> before = ReadRecentPlayersList(key, seconds);
  // Players are looked up in the old list and added to the new one, so those of this match do not
  // count as met before.
  std::vector<RecentPlayer> after = before;
  bool metAgain = false;
  for (const auto& player : match.allPlayersOnStart) {
    // Players without an account all have 0 and would be taken for one another.
    if (player->networkNum == match.localPlayerNum || player->accountUID == 0) continue;
    metAgain |= std::ranges::count(before, player->accountUID, &RecentPlayer::uid) > 0;
    // The loop goes on after a hit so that all the others are noted too. A uid may stand on the
    // list twice, which does not matter to a test for more than none.
    after.push_back({player->accountUID, DateTime::UtcNow()});
  }
  SaveRecentPlayersList(key, after);
  if (metAgain) DevConsole::Log(board + " points reset because the same recent player");
  return metAgain;
}

// Attackers are counted from the list taken at the start, so the limit stays the same when one
// leaves. Two and three have limits of their own; one, or four and more, get the general port
// limit.
int RepairLimit(const MultiplayerGame& match, int plain, int royale, int portOfTwo, int portOfThree, int port) {
  if (match.Is(eMultiGameTypeRoyale)) return royale;
  if (!match.Is(eMultiGameTypePortAttack)) return plain;
  const size_t attackers = match.allPlayersOnStart.size();
  return attackers == 2 ? portOfTwo : attackers == 3 ? portOfThree : port;
}

}  // namespace

// The reward and the score.

void MultiplayerGame::CalculateFinishMissionReward(bool victory, int wonPlayersCnt, int defeatedPlayersCnt,
                                                   int racingPlace) {
  const MatchReward reward = MatchReward::For(*this, {victory, wonPlayersCnt, defeatedPlayersCnt, racingPlace});
  finishMissionDamageRewardGold = reward.damageGold;
  finishMissionVictoryRewardGold = reward.victoryGold;
  finishMissionVictoryMultiplication = reward.multiplication;
  finishMissionTotalRewardGold = reward.TotalGold();
  finishMissionScorePoints = reward.scorePoints;
  finishMissionExperiencePoints = reward.experience;
  // The fields above must be filled by now, because sending reads finishMissionScorePoints and may
  // change it.
  SendScoreToServer();
  Player::StoreMatchReward(gameConfig.gameType);
}

int MultiplayerGame::GetExperienceToBank() const {
  // Before there is a result, the experience is worked out afresh for an empty outcome, without
  // touching the stored fields.
  return IsLocalPlayerVictoryDefeatOrDraw() ? finishMissionExperiencePoints : MatchReward::For(*this, {}).experience;
}

int MultiplayerGame::GetScoreTier() const {
  switch (gameConfig.gameType) {
    case eMultiGameTypeRacing: return ShipData::tierScoreMultiRacing;
    case eMultiGameTypeBattleships: return ShipData::tierScoreMultiBattleships;
    case eMultiGameTypeRoyale: return ShipData::tierScoreMultiRoyale;
    case eMultiGameTypePortAttack: return ShipData::tierScoreMultiPortAttack;
    // Here the tier follows the player's own ship, or is 0 when he has none.
    default: return gameConfig.localPlayerShip ? ShipData::GetTierFromTypeID(gameConfig.localPlayerShip->id) : 0;
  }
}

bool MultiplayerGame::HaveScorePointsToSend(bool checkWasSend) const {
  return !Is(eMultiGameTypePvE) && !(checkWasSend && scoreWasSendToServer);
}

void MultiplayerGame::SendScoreToServer() {
  // A reference, so the changes below reach the stored field.
  int& points = finishMissionScorePoints;
  // This has to be judged before 0 may turn into -1. Leaving with 0 points and no excuse counts as
  // deserting and costs a point; against the computer it still counts as deserting, but the points
  // stay 0.
  const bool deserted = points < 0 || (points == 0 && !IsExitGameWithoutFairnessPenalty());
  if (points == 0 && !IsExitGameWithoutPenalty() && !TestingHelper::IsTestAccountLogged()) points = -1;
  // Done before the return below, so a match that sends no score still counts for the rating.
  Player::UpdateFairnessRatingOnEndMultiplayerGame(deserted);
  if (!HaveScorePointsToSend(true)) return;

  // Taken before the score points may be cleared: with 12 points and just the leaderboard
  // withheld, the tournament gets 12 and the leaderboard 0.
  finishMissionTournamentPoints = notSendMissionTournamentPoints ? 0 : points;
  if (notSendMissionScorePoints) points = 0;
  scoreWasSendToServer = true;
  MultiplayerWWW::SendPlayerScore(gameConfig.clansOnlyGame, notSendMissionScorePoints, points,
                                  notSendMissionTournamentPoints, finishMissionTournamentPoints, GetScoreTier(), 0, 0,
                                  {}, {});
}

void MultiplayerGame::StartCheckPlayingWithRecentPlayersOrTheSameIP() {
  // Testers meet each other all day; their builds have a fourth version number.
  const bool isRelease = GameConfig::GetVersionNumber(GameConfig::GetApplicationVersion()) % 100 == 0;
  // Each check also writes its list, so this must run once in a match. A second run would find the
  // players just noted and withhold the points.
  notSendMissionScorePoints = isRelease && MeetsRecentPlayer(*this, "Leaderboard");
  notSendMissionTournamentPoints = isRelease && MeetsRecentPlayer(*this, "Tournament");
}

// Leaving.

bool MultiplayerGame::IsExitGameWithoutWarning() const {
  return IsLocalPlayerVictoryDefeatOrDraw() || (Is(eMultiGameTypeRacing) && IsLocalPlayerObserver());
}

bool MultiplayerGame::IsExitGameWithoutFairnessPenalty() const {
  // One who is the last left in the match deserts nobody.
  return IsLocalPlayerLostShipsVictoryDefeatOrDraw() || playerDisconnectedBeforeGameStarted || disconnectedFromServer ||
         players.size() <= 1;
}

bool MultiplayerGame::IsExitGameWithoutPenalty() const {
  return IsExitGameWithoutFairnessPenalty() || MatchRules::IsAgainstComputer(*this);
}

// Repairs.

using Config = MultiplayerConfig;

int MultiplayerGame::GetMaxUsedRepairKits() const {
  // The order is plain, royale, port for two, port for three, port for others. All are plain
  // numbers, so a mix-up would still compile.
  return RepairLimit(*this, Config::maxUsedRepairKits, Config::maxUsedRepairKitsRoyale,
                     Config::maxUsedRepairKitsPortAttack_2p, Config::maxUsedRepairKitsPortAttack_3p,
                     Config::maxUsedRepairKitsPortAttack);
}

int MultiplayerGame::GetMaxUsedRepairWoodCraft() const {
  return RepairLimit(*this, Config::maxUsedRepairWoodCraft, Config::maxUsedRepairWoodCraftRoyale,
                     Config::maxUsedRepairWoodPortAttack_2p, Config::maxUsedRepairWoodPortAttack_3p,
                     Config::maxUsedRepairWoodPortAttack);
}

int MultiplayerGame::GetMaxUsedRepairSailCraft() const {
  return RepairLimit(*this, Config::maxUsedRepairSailCraft, Config::maxUsedRepairSailCraftRoyale,
                     Config::maxUsedRepairSailCraftPortAttack_2p, Config::maxUsedRepairSailCraftPortAttack_3p,
                     Config::maxUsedRepairSailCraftPortAttack);
}

int MultiplayerGame::GetMaxUsedCannonRepair() const {
  return RepairLimit(*this, Config::maxUsedCannonRepair, Config::maxUsedCannonRepairRoyale,
                     Config::maxUsedCannonRepairPortAttack_2p, Config::maxUsedCannonRepairPortAttack_3p,
                     Config::maxUsedCannonRepairPortAttack);
}
