/*
 * Remembers the last twelve deeds for a failed run and counts them all by kind for a finished one.
 */
#include "Drifter.h"

#include "missions/sea/Mission.h"
#include "state/Player.h"

void Drifter::Enter(const std::string& deed) {
  constexpr size_t kRememberedDeeds = 12;
  deeds.push_back(deed);
  if (deeds.size() > kRememberedDeeds) deeds.pop_front();
  // The key ends before the first digit or comma, so "docks in 7" and "docks in 12" count
  // together.
  ++tally[deed.substr(0, deed.find_first_of("0123456789,"))];
}

void Drifter::PrintLastDeeds() const {
  for (const std::string& deed : deeds) fmt::print("{}\n", deed);
}

void Drifter::PrintTally() const {
  for (const auto& [deed, count] : tally) fmt::print("wander did {} {}\n", count, deed);
}

std::string Drifter::Place() {
  if (Player::openWorld) return "the open world";
  return Player::startedMission ? EnumName(Player::startedMission->type) : "nothing";
}
