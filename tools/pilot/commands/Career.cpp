// Puts the career where a journey needs it. These take effect in the next sea scene, so they go before "scene sea".
#include "../Pilot.h"
#include "harness/MoveFleet.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/story/GameDate.h"

namespace {

/// Loads the career first, so that the sea scene does not replace what the command sets.
template <void (*change)(Words&)>
void InCareer(Pilot&, Words& words) {
  if (!Player::initialized) Player::Init();
  change(words);
}

// The field is a template argument, so each one yields a plain function that fits InCareer and the
// table of commands.
template <int* field>
void SetNumber(Words& words) {
  *field = words.Int();
}

// Takes the last of the ships in the player's area as the newest. It fails if he has none there,
// as after "leave-ships" or an empty "fleet".
Manifest& NewestShip() {
  const std::vector<ManifestPtr> ships = Player::GetShipsManifestsInArea(Player::area);
  if (ships.empty()) throw PilotFailure("the player has no ship here");
  return *ships.back();
}

void MoveFleet(Words& words) { MoveFleetTo(words.Int()); }

void LeaveShips(Words& words) {
  // MoveFleet takes the player along, so his area is noted first and put back afterwards.
  const int home = Player::area;
  MoveFleet(words);
  Player::area = home;
}

void ReplaceFleet(Words& words) {
  // The old ships must go before the new ones are added, or the new ones would be removed with
  // them. Ships in other areas are left alone.
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) Player::RemoveManifest(ship);
  while (!words.AtEnd()) Player::AddShip(words.Int());
}

void LoadCargo(Words& words) {
  // Read in a statement of its own, because the order of arguments in the call to Add is not fixed
  // and the good comes before the count.
  const eCargo good = words.Enum<eCargo>();
  // A result above 0 is taken as cargo that found no room.
  if (NewestShip().hold->Add(good, words.Int()) > 0) throw PilotFailure("the hold is too small");
}

/// A shipyard planks up the ship that lies before it; here there are only her papers.
void FitUpgrade(Words& words) {
  Manifest& ship = NewestShip();
  const int hullBefore = ShipData::GetHull(ship);
  ship.AddUpgrade(words.Enum<eUpgrade>());
  // Only an upgrade that raises the full hull touches the planks. If it goes from 100 to 120, both
  // sides are set to 120, which also mends earlier damage.
  if (const int hull = ShipData::GetHull(ship); hull > hullBefore) ship.hull = ship.hullLeft = hull;
}

void SetDay(Words& words) {
  // The last payday moves along with the day, so no wages are owed for the days skipped. GameDate
  // is set up again only after that.
  Player::day = Player::lastPaymentDay = words.Int();
  GameDate::Init();
}

void SetReputation(Words& words) {
  const eParty nation = words.Enum<eParty>();
  // Points can only be added here, so the standing is first pushed down by 100 and then raised. It
  // ends at the given number provided that the first step leaves it at 0.
  Player::AddReputation(-100, nation);
  Player::AddReputation(words.Int(), nation);
}

void AddShip(Words& words) { Player::AddShip(words.Int()); }
void SetTask(Words& words) { Player::task = words.Enum<eTask>(); }
void AddExperience(Words& words) { Player::AddExperience(words.Int()); }
void AddRubies(Words& words) { Player::AddRubiesFromOtherSource(words.Int()); }
void LearnSkill(Words& words) { Player::upgrade.Add(words.Enum<eSkill>()); }
void Store(Words&) { Player::StoreCareer(); }

// Whatever goes through InCareer loads the career before its change. "forget-save" does not, so it
// can delete the save without loading it.
const bool kRegistered = Pilot::AddCommands({
    {"area AREA", "moves the player and his ships", InCareer<MoveFleet>},
    {"leave-ships AREA", "moves his ships there without him", InCareer<LeaveShips>},
    {"fleet TYPE...", "replaces his ships here with new ones of these types", InCareer<ReplaceFleet>},
    {"add-ship TYPE", "gives him one more", InCareer<AddShip>},
    {"cargo GOOD COUNT", "loads his last ship", InCareer<LoadCargo>},
    {"upgrade UPGRADE", "fits his last ship", InCareer<FitUpgrade>},
    {"skill SKILL", "teaches him a skill", InCareer<LearnSkill>},
    {"gold AMOUNT", "sets his gold", InCareer<SetNumber<&Player::gold>>},
    {"rubies COUNT", "gives him rubies", InCareer<AddRubies>},
    {"experience POINTS", "gives him experience", InCareer<AddExperience>},
    {"reputation PARTY POINTS", "sets his standing with a nation", InCareer<SetReputation>},
    {"task STEP", "sets the step of the story", InCareer<SetTask>},
    {"bases AREA", "sets the highest base that he owns", InCareer<SetNumber<&Player::maxBaseArea>>},
    {"charts SECTION", "sets the highest section of the chart", InCareer<SetNumber<&Player::maxMap>>},
    {"day DAY", "sets the day, with the wages paid", InCareer<SetDay>},
    {"hour HOUR", "sets the hour", InCareer<SetNumber<&Player::hour>>},
    {"forget-save", "deletes the saved game from this device", [](Pilot&, Words&) { Player::ClearSavegame(false); }},
    {"save", "stores the career wherever he is", InCareer<Store>},
});

}  // namespace
