// The longest frame that a captain meets in a fight and on a cruise. Only its logic is measured, which is all of it but
// the picture, and only from when the screen has faded in.
#include "Bench.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/Manifest.h"
#include "ui/settings/MUI_data.h"

namespace {

constexpr int kFleet[] = {1151, 951, 951, 1981};
constexpr int kFramesToFadeIn = 4 * 60, kMinute = 60 * 60;

void FitOutFleetIn(int area) {
  Player::Init();
  Player::area = area;
  for (const int type : kFleet) Player::AddShip(type)->Order(true);
}

void ReportLongestFrame(std::string_view name, int minutes) {
  Bench::Report(name, std::ranges::max(Bench::TimeFrames(minutes * kMinute)), "ms");
}

/// Off an islet. Both sides fire every kind of shot, so that men, guns and canvas are lost on all ships.
void MeasureFight() {
  constexpr int kIslet = 200;
  FitOutFleetIn(kIslet);
  Player::tmpMission = std::make_shared<Mission>();
  Player::tmpMission->type = eMission::fight;
  Player::tmpMission->area = kIslet;
  Player::tmpMission->party = eParty::spain;
  Player::tmpMission->ships.assign(std::begin(kFleet), std::end(kFleet));
  MUI_data::Set(eCheck::autoFire, true);
  Scene::Load("sea");
  Bench::TimeFrames(kFramesToFadeIn);
  for (int number = 0; Ship * ship : ShipsManager::GetShips()) {
    const auto shot = eCargo(number++ % 4);
    ship->manifest->hold->Add(shot, 300);
    ship->SetAmmoAll(int(shot));
    ship->object->Send("SetBehaviour", eAI::attack);
  }
  ShipControl::instance->SetShipMode(eShipMode::guns);
  ReportLongestFrame("fight_longest_ms", 3);
}

/// Northwards along the gulf, where new land comes up every minute, with his consorts in his wake.
void MeasureCruise() {
  constexpr int kHomePort = 101;
  FitOutFleetIn(kHomePort);
  Player::StartOpenWorld();
  Scene::Load("sea");
  Bench::TimeFrames(kFramesToFadeIn);
  for (Ship* consort : ShipControl::GetShips()) consort->object->Send("SetBehaviour", eAI::follow);
  ShipControl::GetShip()->object->SetRotation(kNoRotation);
  ShipControl::GetShip()->FullSail();
  ReportLongestFrame("cruise_longest_ms", 7);
}

const bool kRegistered =
    Bench::Add("fight", App::Display::none, MeasureFight) && Bench::Add("cruise", App::Display::none, MeasureCruise);

}  // namespace
