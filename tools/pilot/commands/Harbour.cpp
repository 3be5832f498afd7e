// Sets up a base, and the captain's name among sailors.
#include "../Pilot.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/fleet/Manifest.h"

namespace {

void Build(Pilot&, Words& words) {
  // Init comes before the change, as it does in the other commands here except SetHull.
  Player::Init();
  while (!words.AtEnd()) Player::AddManifest(BData::Construct(words.Enum<eBuilding>()));
}

void SetCaptainReputation(Pilot&, Words& words) {
  Player::Init();
  Player::reputationCaptain = words.Int();
}

void GivePlans(Pilot&, Words& words) {
  Player::Init();
  const int type = words.Int();
  // The type is read in a statement of its own, because C++ does not fix the order in which
  // arguments are evaluated; two reads in one call could swap them.
  Player::AddShipPlans(type, words.Int());
}

void GiveSpecial(Pilot&, Words& words) {
  Player::Init();
  const auto which = words.Enum<eSpecial>();
  Player::special.SetVal(which, words.Int());
}

void SetHull(Pilot&, Words& words) {
  // Takes the ships as they are, so one must already lie in the player's area: at(0) throws if
  // there is none.
  Manifest& ship = *Player::GetShipsManifestsInArea(Player::area).at(0);
  ship.SetHull(words.Int());
  ship.SetHullLeft(words.Int());
}

// Registers the commands when the program's static objects are initialised.
const bool kRegistered = Pilot::AddCommands({
    {"buildings KIND...", "raises these buildings in the player's area", Build},
    {"plans TYPE PERCENT", "gives him part of a ship's plans", GivePlans},
    {"special NAME VALUE", "sets his repair kits, or a premium feature", GiveSpecial},
    {"hull RIGHT LEFT", "sets the hull points of his first ship here", SetHull},
    {"captain POINTS", "sets his reputation as a captain", SetCaptainReputation},
});

}  // namespace
