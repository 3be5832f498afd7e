/*
 * Works out what the local player earns from a match, reading the match without changing it. For
 * first sets the gold and experience for damage, then follows one path: a racing place, a victory,
 * or a connection lost before the end. The helpers write into the same reward, so their order
 * matters: a taken port scales the damage values and replaces the victory gold set before it.
 * Score points are struck out last if the match was not contested.
 */
#include "match/rules/MatchReward.h"

#include "frame/config/GameConfig.h"
#include "match/MultiplayerGame.h"
#include "match/rules/MatchRules.h"
#include "state/Player.h"
#include "state/factions/Party.h"

using enum eMultiGameType;

namespace {

constexpr int kFlawlessMultiplication = 2;
constexpr int kLargestSmallRoyale = 5;  // players

/// By place, for fields of two to six.
constexpr std::array<std::array<int, 5>, 5> kRacingGold{
    {{150}, {200, 100}, {250, 150, 100}, {300, 200, 150, 100}, {300, 200, 150, 100, 100}}};

constexpr float kPortExperienceFactor = 1.25f, kPortDamageGoldFactor = 1.2f;
constexpr int kPortGold = 400, kPortGoldPerPlayer = 200;

/// A battle royale has keys of its own.
int RateOfMode(const MultiplayerGame& match, const std::string& key) {
  return GameConfig::GetConfigValueAsInt(match.Is(eMultiGameTypeRoyale) ? key + "_Royale" : key);
}

int Times(float count, std::string_view key) { return TruncateToInt(count * GameConfig::GetConfigValueAsFloat(key)); }

int StartPlayers(const MultiplayerGame& match) {
  return int((match.allPlayersOnStart.empty() ? match.players : match.allPlayersOnStart).size());
}

/// How many lives beyond his first the average loser used up.
float RespawnFactor(const MultiplayerGame& match) {
  // Three losers with 3, 2 and 1 deaths give 6 / 3 - 1 = 1. One starter is taken to be the winner,
  // and at least one loser is assumed so that the division holds. The result never exceeds the
  // respawns allowed.
  if (!match.Is(eMultiGameTypeRoyale) || match.gameConfig.respawnCnt <= 0) return 0;
  int deaths = 0;
  for (const auto& player : match.allPlayersOnStart) deaths += player->victory ? 0 : player->deathsCount;
  const int losers = std::max(int(match.allPlayersOnStart.size()) - 1, 1);
  return Clamp(float(deaths) / float(losers) - 1, 0, float(match.gameConfig.respawnCnt));
}

int DamageGold(const MultiplayerGame& match) {
  int cap = RateOfMode(match, "MultiplayerMaxRewardGoldFromDealtDamage");
  // More lives allow more damage, so the limit grows with them. A cap of 100, a factor of 1 and a
  // rate of 0.5 give 150. Barrels and oil are paid on top of the cap.
  cap += Times(RespawnFactor(match) * float(cap), "MultiplayerRewardGoldFromDealtDamage_RoyaleRespawn");
  return std::min(Times(match.GetTotalDealtDamage(), "MultiplayerRewardGoldPerDealtDamage"), cap) +
         Times(float(match.throwBarrelsCount), "MultiplayerRewardPerThrowBarrel") +
         Times(float(match.throwBarrelsExtraCount), "MultiplayerRewardPerThrowBarrelExtra") +
         Times(float(match.throwOilsCount), "MultiplayerRewardPerThrowOil");
}

bool IsFlawless(const MultiplayerGame& match) {
  // Hull damage must have been dealt, so that keeping out of the fight does not count as flawless.
  return (match.Is(eMultiGameTypePvP) || match.Is(eMultiGameTypeRoyale)) && match.totalDealtDamage_hull > 0 &&
         match.totalReceivedDamage_hull == 0 && match.totalReceivedDamage_sail == 0 &&
         match.totalReceivedDamage_crew == 0;
}

int GoldForDefeated(const MultiplayerGame& match, int defeated, int victors) {
  // Victors share in whole gold: 3 defeated at 50 each for 2 victors give 75. The caller must pass
  // at least one victor.
  const int gold = defeated * RateOfMode(match, "MultiplayerRewardGoldPerDefeatedPlayer") / victors;
  return gold + Times(RespawnFactor(match) * float(gold), "MultiplayerRewardGoldPerDefeatedPlayer_RoyaleRespawn");
}

void AddVictory(MatchReward& reward, const MultiplayerGame& match, MatchOutcome outcome) {
  reward.scorePoints = match.Is(eMultiGameTypeRoyale) && StartPlayers(match) > kLargestSmallRoyale ? 2 : 1;
  // Without a victor there is nothing to share, and the division in GoldForDefeated would fail.
  // The score points above stay.
  if (outcome.wonPlayersCnt < 1) return;
  // The count is a peer's word.
  int defeated = Clamp(outcome.defeatedPlayersCnt, 0, int(Party::netPlayers.size()));
  const bool overPlayers = !MatchRules::IsAgainstComputer(match);
  // Rivals who merely left, or seem to have left after a lost connection, earn nothing in an
  // uncontested match. Only those seen sunk do.
  if (overPlayers && !MatchRules::IsContested(match)) defeated = std::min(defeated, MatchRules::CountSunkRivals(match));
  reward.victoryGold = GoldForDefeated(match, defeated, outcome.wonPlayersCnt);
  if (defeated > 0 && IsFlawless(match)) reward.multiplication = kFlawlessMultiplication;
}

/// All that is certain of a match without an end.
void AddSunkRivals(MatchReward& reward, const MultiplayerGame& match) {
  if (!match.Is(eMultiGameTypePvP) && !match.Is(eMultiGameTypeRoyale)) return;
  const MultiplayerPlayer* local = match.GetLocalPlayer();
  // The number of victors is unknown here, so the gold is shared as if the whole team had
  // survived. In a battle royale the side is the player alone.
  const auto side = std::ranges::count_if(match.allPlayersOnStart, [&](const auto& player) {
    return player.get() == local || (match.Is(eMultiGameTypePvP) && local && player->team == local->team);
  });
  reward.victoryGold = GoldForDefeated(match, MatchRules::CountSunkRivals(match), std::max(int(side), 1));
}

void AddRacingPlace(MatchReward& reward, int racers, int place) {
  // Four racers use the third row and get 250, 150 and 100, with 0 filled in for the fourth.
  // Larger fields than six share the last row, and places after the fifth get nothing. The place
  // must be at least 1.
  const auto& prizes = kRacingGold[size_t(Clamp(racers - 2, 0, int(kRacingGold.size()) - 1))];
  reward.victoryGold = place <= int(prizes.size()) ? prizes[size_t(place - 1)] : 0;
  reward.scorePoints = place == 1 ? 1 : 0;
}

void AddTakenPort(MatchReward& reward, const MultiplayerGame& match) {
  // Scales the experience For has already set, so 100 becomes 125. The gold for victory is
  // replaced and not added to: three starters get 400 + 3 * 200 = 1000.
  reward.experience = TruncateToInt(float(reward.experience) * kPortExperienceFactor);
  reward.damageGold = TruncateToInt(float(reward.damageGold) * kPortDamageGoldFactor);
  reward.victoryGold = kPortGold + kPortGoldPerPlayer * StartPlayers(match);
  if (match.gameConfig.portAttackMortarsDisable) reward.scorePoints = 2;
}

}  // namespace

MatchReward MatchReward::For(const MultiplayerGame& match, MatchOutcome outcome) {
  MatchReward reward;
  reward.damageGold = DamageGold(match);
  reward.experience = Player::CalcExperienceFromMultiplayerDamage(TruncateToInt(match.GetTotalDealtDamage()));
  // A racing place goes before the victory flag, so a race pays by place alone.
  if (outcome.racingPlace > 0) {
    AddRacingPlace(reward, StartPlayers(match), outcome.racingPlace);
  } else if (outcome.victory) {
    AddVictory(reward, match, outcome);
    if (match.Is(eMultiGameTypePortAttack)) AddTakenPort(reward, match);
  } else if (outcome.wonPlayersCnt == 0 && MatchRules::IsCutOff(match)) {
    AddSunkRivals(reward, match);
  }
  // This comes after all branches so that it overrides each of them. The gold stays.
  if (!MatchRules::IsContested(match)) reward.scorePoints = 0;
  return reward;
}
