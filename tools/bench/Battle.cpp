// Two lines of frigates fighting it out ahead of the player, in the real sea scene.
#include "Bench.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/Manifest.h"

namespace {

constexpr int kOpenSea = 420;
constexpr int kCapital = 106;
constexpr int kFrigate = 951;
constexpr int kPairsInLine = 5;
constexpr float kSpacing = 70;
/// Until the guns are loaded and the first broadsides are in the air.
constexpr int kFramesToEngage = 12 * 60;

void Launch(const Object& player, int number) {
  const int pair = number / 2;
  const int side = number % 2;
  const int line = pair / kPairsInLine * 3 + side;
  const Vec3 place((float(line) - 0.5f) * kSpacing, 0, float(1 + pair % kPairsInLine) * kSpacing);
  const ManifestPtr papers = Manifest::NewShip(kFrigate);
  papers->hold->Add(eCargo::ball, 300);
  papers->SpawnShip(player.ToWorld(place), player.EulerAngles().y);
  papers->ship->party = side ? eParty::british : eParty::spain;
  papers->ship->object->Send("SetBehaviour", eAI::attack);
}

void JoinBattle(int shipCount) {
  Player::Init();
  // The ships are moved first, because the lookup needs the old Player::area to find them.
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) ship->area = kOpenSea;
  Player::area = kOpenSea;
  Scene::Load("sea");
  Bench::TimeFrames(30);
  for (int i = 0; i < shipCount; ++i) Launch(*ShipControl::instance->ship->object, i);
  Bench::TimeFrames(kFramesToEngage);
}

template <int shipCount>
void MeasureLogic() {
  JoinBattle(shipCount);
  const std::vector<double> frames = Bench::TimeFrames(30 * 60);
  Bench::Report(fmt::format("battle{}_logic_ms", shipCount), Bench::Percentile(frames, 0.5), "ms");
  Bench::Report(fmt::format("battle{}_logic_p99_ms", shipCount), Bench::Percentile(frames, 0.99), "ms");
}

void MeasureFrame() {
  // Nine are launched; the player's own ship makes the tenth.
  JoinBattle(9);
  ShipControl::instance->SetShipMode(eShipMode::guns);
  const Bench::Scenery scenery = Bench::DrawScenery(25);
  Bench::Report("battle10_frame_ms", scenery.frameMilliseconds, "ms");
  Bench::Report("battle10_draw_calls", scenery.mostDrawCalls, "calls");

  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) ship->area = kCapital;
  Player::area = kCapital;
  Scene::Load("sea");
  Bench::TimeFrames(60, true);
  // The peak is that of the whole process, so it covers the battle as well as the area loaded
  // after it.
  Bench::Report("peak_rss_mb", Bench::PeakMegabytes(), "MB");
}

const bool kRegistered = Bench::Add("battle20", App::Display::none, MeasureLogic<20>) &&
                         Bench::Add("battle40", App::Display::none, MeasureLogic<40>) &&
                         Bench::Add("battle10", App::Display::offscreen, MeasureFrame);

}  // namespace
