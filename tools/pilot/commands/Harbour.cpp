// Sets up a base, and the captain's name among sailors.
#include "../Pilot.h"
#include "state/Player.h"
#include "state/bases/BData.h"

namespace {

void Build(Pilot&, Words& words) {
  Player::Init();
  while (!words.AtEnd()) Player::AddManifest(BData::Construct(words.Enum<eBuilding>()));
}

void SetCaptainReputation(Pilot&, Words& words) {
  Player::Init();
  Player::reputationCaptain = words.Int();
}

const bool kRegistered = Pilot::AddCommands({
    {"buildings KIND...", "raises these buildings in the player's area", Build},
    {"captain POINTS", "sets his reputation as a captain", SetCaptainReputation},
});

}  // namespace
