/*
 * Answers questions about a match, such as who may join, whether it counts and whether its end is
 * still unknown, from its current state and without changing it. The questions about rivals go
 * through CountRivals, which works on the players from the start so that those who have left still
 * count.
 */
#include "match/rules/MatchRules.h"

#include "match/MultiplayerGame.h"
#include "net/session/MultiplayerConfig.h"

using enum eMultiGameType;

namespace {

// Teammates are left out in PvP only; elsewhere each other player is a rival. Without a local
// player all starters count.
template <class Test>
int CountRivals(const MultiplayerGame& match, Test test) {
  const MultiplayerPlayer* local = match.GetLocalPlayer();
  return int(std::ranges::count_if(match.allPlayersOnStart, [&](const auto& player) {
    const bool isAlly = match.Is(eMultiGameTypePvP) && local && player->team == local->team;
    return player.get() != local && !isAlly && test(*player);
  }));
}

}  // namespace

bool MatchRules::HasMap(eMultiGameType type, int map) {
  if (type == eMultiGameTypeRacing) return std::ranges::count(MultiplayerConfig::racingMaps, map) > 0;
  return map >= MultiplayerConfig::minMap && map <= MultiplayerConfig::maxMap;
}

int MatchRules::FewestPlayers(eMultiGameType type) { return type == eMultiGameTypeRoyale ? 3 : 2; }

bool MatchRules::HasPlaceFor(uint32_t clan, const Clans& clans, const MultiplayerGameConfig& match) {
  // A host with an older release lets in captains without a clan.
  const bool areTwo = clans.size() - clans.count(0) <= 2;
  // The lookup throws for a clan that is not listed, so the captain must be counted before the
  // call, even for a match open to all. With 6 places a clan may have 3.
  const bool fits = clan != 0 && areTwo && std::ssize(clans.at(clan)) <= match.playersCount / 2;
  return fits || !match.clansOnlyGame;
}

bool MatchRules::IsAgainstComputer(const MultiplayerGame& match) {
  return match.Is(eMultiGameTypePvE) || match.Is(eMultiGameTypePortAttack);
}

bool MatchRules::IsContested(const MultiplayerGame& match) {
  const auto& starters = match.allPlayersOnStart;
  if (match.disconnectedFromServer || starters.empty()) return false;
  if (IsAgainstComputer(match)) return true;
  // Teams are sides; elsewhere everybody is one.
  const auto& first = starters.front();
  return std::ranges::any_of(starters, [&](const auto& player) {
    return match.Is(eMultiGameTypePvP) ? player->team != first->team : player != first;
  });
}

int MatchRules::CountSunkRivals(const MultiplayerGame& match) {
  // The first life is not a respawn: with 2 respawns, the third death is the last.
  return CountRivals(match, [&](const auto& player) { return player.deathsCount > match.gameConfig.respawnCnt; });
}

bool MatchRules::IsCutOff(const MultiplayerGame& match) {
  if (!match.disconnectedFromServer) return false;
  // Whoever only watched has nothing left to fight the computer with.
  if (IsAgainstComputer(match)) return match.GetLocalPlayer() && match.GetLocalPlayer()->lostShips;
  const int rivals = CountRivals(match, [](const auto&) { return true; });
  // With three rivals, two sunk leave the outcome open, while three sunk settle it. No rival at
  // all also counts as cut off.
  return rivals == 0 || CountSunkRivals(match) < rivals;
}

bool MatchRules::MayOthersActFor(const MultiplayerPlayer& captain) {
  constexpr float kLatestWord = 25;  // seconds
  // A time of 0 means there is no pause to look back on. Otherwise the permission lasts 25 seconds
  // beyond that time.
  const double back = captain.setPausedTimeUnscaled;
  return captain.isPaused || (back > 0 && Time::Real() - back < kLatestWord);
}
