/*
 * Fills a town's berths with traders as the component starts, then strips them down to scenery.
 * Which ships and paints appear follows from the area number, so the town shows the same ones on
 * the next visit.
 */
#include "world/towns/MooredShips.h"

#include "engine/physics/Body.h"
#include "ships/Ship.h"
#include "ships/ai/ShipAI.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(MooredShips, FIELDS(berth));

namespace {

constexpr std::array<int, 4> kTraders = {501, 304, 551, 251};
constexpr int kPaints = 6;

size_t ShipsIn(const Location& town) { return town.size == eLocSize::capital ? 4 : town.size == eLocSize::big ? 3 : 2; }

}  // namespace

void MooredShips::Start() {
  // In a fight they would be in the way.
  const Location* town = Map::GetLocation(Player::area);
  if (!town || !Player::IsInTown()) return;

  // Put back at the end, so that the harbour does not sway what is drawn after it.
  const RandomStream visit = Random::State();
  for (size_t i = 0; i < std::min(ShipsIn(*town), berth.size()); ++i) {
    // In area 5 the choices run 5, 6, 7: traders 1, 2 and 3, counted from 0, in paints 5, 0 and 1.
    const size_t choice = size_t(Player::area) + i;
    const auto papers = Manifest::NewShip(kTraders[choice % kTraders.size()]);
    papers->color = int(choice) % kPaints;
    papers->SpawnShip(berth[i]->Position(), berth[i]->EulerAngles().y);
    Ship& ship = *papers->ship;
    ship.party = town->party;
    ship.object->SetParent(object);
    // Before her first frame, in which she would enter the register of ships.
    ship.Enable(false);
    ship.rb->Enable(false);
    ship.object->Require<ShipAI>().Enable(false);
    ship.object->Find("Zones")->SetActive(false);
  }
  Random::Restore(visit);
}
