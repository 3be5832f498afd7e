/*
 * Takes the captain to another place by the chart or over the open sea, and checks that he arrives
 * with all he had, or else in a fight. ByChart draws a way from a weighted list, while ByOpenSea
 * docks in a port, visits a treasure island or meets his fate. Before he leaves, his belongings
 * are noted, any town fee is taken off them and TakeLeave lets Restarts remember him. The checks
 * come only after Settle, when the news of the arrival is over.
 */
#include "Voyages.h"

#include "missions/jobs/Job.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "world/map/DescriptionWindow.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

using Quests = SideQuestsManager;

bool HasCompany() {
  // The list can hold empty references, which must be passed over before the party is read.
  return std::ranges::any_of(ShipsManager::GetShips(),
                             [](const Ref<Ship>& ship) { return ship && ship->party != eParty::player; });
}

}  // namespace

void Voyages::ByChart() {
  if (!Map::instance->object->IsActive()) OpenChart();
  Belongings before;
  captain.Forget();
  // If he hurries on, each departure takes its own fee off the same `before`, and only the last
  // way is checked below.
  Way way = Depart(before);
  while (captain.Chance(15) && HurriesOn()) way = Depart(before);
  // Has to happen before Settle, which would bring him the news that the next start is meant to
  // bring.
  if (Player::IsInBaseOrTown() && before.job == eJob::none && captain.Chance(15)) restarts.LookAway();
  captain.Settle();
  if (Captain::IsBeaten()) {
    captain.Note("is beaten before he can give an order");
    return fights.GoHomeBeaten(Player::LoadGameSave());
  }
  before.RequireKept(captain);
  RequireCompany(way.area);
  // Counts only if he got there, as a fight may have stopped him on the way. The string_view makes
  // this compare the text and not two pointers.
  const bool assault = way.button == std::string_view("Attack") && Player::area == way.area;
  if (assault && !Player::attackTown) throw PilotFailure("the town that he came to attack lies at peace");
}

Voyages::Way Voyages::Depart(Belongings& before) {
  TakeLeave();
  const Way way = ChooseWay();
  captain.Note("chooses to {} to {} from {}, day {}", way.button, way.area, Player::area, Player::day);
  // Taken off what he must still have, so that the fee is not held to be a loss. It is worked out
  // before he leaves, from the fleet he has now.
  before.gold -= Player::GetTownFeeForCurrentFleet(way.owner);
  captain.Do("choose-place {}", way.area);
  captain.ClickForNextScene(fmt::format("Description/{}", way.button));
  return way;
}

void Voyages::TakeLeave() {
  restarts.TakeLeave();
  // In port only the greatest fleet size counts. At sea he may already have more: with 7 ships and
  // room for 5, the limit is 7.
  const int fleet = Player::IsInBaseOrTown() ? 0 : Player::GetNumberOfShipsReadyToSail();
  fleetLimit = std::max(Player::GetMaxFleetSize(), fleet);
}

Voyages::Way Voyages::ChooseWay() {
  std::vector<Way> ways;
  for (Location* place : Map::locations) {
    // Brought up to date first, since what follows asks the place whether it can be seen and what
    // it offers.
    place->UpdateOnEnable();
    if (!place->IsVisible() || !place->IsPresent()) continue;
    const DescriptionWindow::Offers offers = DescriptionWindow::OffersFor(*place);
    const bool calls = place->In(Player::special.GetBaseUnderSiege()) || Quests::IsEnabledQuestsGiverTown(place->area);
    // The place of his job always counts as an errand, but a siege or a quest giver only draws him
    // half the time.
    const bool isErrand = place->In(Player::job.GetArea()) || (calls && captain.Chance(50));
    // A way is listed as often as it should weigh. An errand by sail stands there 180 times and an
    // ordinary port 3 times, so against ten such ports he picks the errand 180 times in 210. A way
    // that is not offered is added zero times.
    ways.insert(ways.end(), (offers.sail ? 3 : 0) * (isErrand ? 60 : 1), {place->area, place->party, "Sail"});
    ways.insert(ways.end(), (offers.attack ? 1 : 0) * (isErrand ? 60 : 1), {place->area, place->party, "Attack"});
    ways.insert(ways.end(), offers.switchToTown ? 10 : 0, {place->area, place->party, "Switch"});
  }
  if (ways.empty()) throw PilotFailure("the chart offers nowhere to go");
  return captain.Pick(ways);
}

bool Voyages::HurriesOn() {
  const auto maySail = [] { return Captain::CanClick("MapButton/Open"); };
  // The result is not used, because the button is tested again after a few more frames, when
  // another window may have covered it.
  captain.pilot.RunUntil(maySail, 5 * 60);
  captain.pilot.RunFrames(3);  // His crew may want their wages first.
  if (!maySail() || !Player::IsInBaseOrTown()) return false;
  captain.Do("click MapButton/Open");
  captain.pilot.RunFrames(60);
  // If the chart did not open, he gives up his hurry, and ByChart goes on as after an ordinary
  // arrival.
  if (!Captain::CanClick("Map/TopLeft/ShowShips")) return false;
  captain.Note("is in a hurry");
  return true;
}

void Voyages::ByOpenSea() {
  if (!Player::openWorld) {
    OpenChart();
    // The chart is already open by now, which is why ByChart looks before it opens one.
    if (!Captain::CanClick("\"Sail the open sea\"")) return ByChart();
    TakeLeave();
    const Belongings before;
    captain.Forget();
    captain.Note("puts to the open sea from {}, day {}", Player::area, Player::day);
    captain.ClickForNextScene("\"Sail the open sea\"");
    captain.Settle();
    // This closes the account of putting to sea; what follows starts a new one with its own
    // `before`.
    before.RequireKept(captain);
  }
  if (captain.Chance(30)) return fights.MeetFate();
  Belongings before;
  captain.Forget();
  const Location* treasure = Map::GetSoughtTreasureIsland();
  if (treasure && captain.Chance(60)) {
    captain.Dock(-1);
    return captain.Chance(70) ? DigUpTreasure(before) : LeaveTreasure(before);
  }
  std::vector<const Location*> ports;
  for (const Location* place : Map::locations) {
    // A banned port is left out, and so is one that the chart does not show at present.
    if (place->IsPort() && place->IsVisible() && place->IsPresent() && !Player::IsAreaBanned(place->area))
      ports.push_back(place);
  }
  const Location& port = *captain.Pick(ports);
  captain.Note("docks in {}", port.area);
  // Copied now, since the place belongs to the map and may be gone once docking has changed the
  // scene.
  const int area = port.area;
  before.gold -= Player::GetTownFeeForCurrentFleet(port.party);
  TakeLeave();
  captain.Dock(area);
  captain.Settle();
  before.RequireKept(captain);
  RequireCompany(area);
}

void Voyages::DigUpTreasure(const Belongings& before) {
  captain.Note("digs up the treasure");
  captain.DigUpTreasure();
  before.RequireKept(captain);
}

void Voyages::LeaveTreasure(const Belongings& before) {
  captain.Note("leaves the treasure");
  captain.Do("until-scene TreasureIsland");
  captain.Do("wait 2s");
  // Returns without the check at the end, because coming back makes its own against the save and
  // what was remembered.
  if (captain.Chance(20)) return restarts.CrashAndComeBack();
  captain.Do("click \"OK\"");
  captain.Do("click LeaveButton");
  captain.Do("click Leave/Yes");
  captain.Await("the sea", [&] {
    captain.AnswerWindow();
    captain.pilot.RunFrames();
    return Scene::Name() == "sea";
  });
  captain.Settle();
  before.RequireKept(captain);
}

void Voyages::OpenChart() {
  // Only in port can he hire and set sail, so at sea the chart is opened as things are.
  if (Player::IsInBaseOrTown() && Player::GetNumberOfShipsReadyToSail() == 0) ReadyOneShip();
  captain.OpenChart();
}

void Voyages::ReadyOneShip() {
  captain.Note("readies a ship");
  if (Captain::CanClick("CrewButton")) captain.Do("click CrewButton");
  // Stops after ten clicks, a thousand hands, or sooner when the button can no longer be clicked.
  for (int hundreds = 0; hundreds < 10 && Captain::CanClick("Hire100"); ++hundreds) captain.Do("click Hire100");
  // Closes the crew window, so that the fleet button can be reached.
  captain.Settle();
  captain.Do("click FleetButton");
  if (Captain::CanClick("FleetWindow/SetSail")) captain.Do("click FleetWindow/SetSail");
  captain.Settle();
  if (Player::GetNumberOfShipsReadyToSail() == 0) throw PilotFailure("none of his ships can be made ready to sail");
}

void Voyages::RequireCompany(int area) {
  const bool atSea = !Player::IsInBaseOrTown();
  if (Player::area != area) captain.Note("meets {} with a job: {}", Drifter::Place(), EnumName(Player::job.type));
  // In port he must be in the area he chose. At sea another area will do, if a mission has started
  // there and some ship that is not his is present.
  if (atSea ? !Player::startedMission || !HasCompany() : Player::area != area)
    throw PilotFailure(fmt::format("the fleet is in area {}, where nothing waits for it", Player::area));
  if (atSea && std::ssize(ShipControl::GetShips()) > fleetLimit)
    throw PilotFailure(fmt::format("he has {} ships at sea", ShipControl::GetShips().size()));
  // A job to be fought out in this area needs foes, unless it is a search for treasure, which may
  // have none.
  const bool isFight = Player::area == Player::job.GetArea() && Player::job.IsJobOnMission() &&
                       !Quests::ActiveQuestJob_IsMissionFindTreasure();
  if (isFight && !Captain::HasFoes()) throw PilotFailure("nobody is there whom he could fight for his job");
}
