// The spyglass with what it tells of a ship, and where the captain stands on deck.
#include "engine/render/Text.h"
#include "match/MultiplayerGame.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/hud/Ship_HP_bar.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/hints/Message.h"
#include "ui/text/Trl.h"
#include "world/sea/SeaBottom.h"
#include "world/weather/Weather.h"

namespace {

constexpr float kYardsPerMetre = 1.0936133f;
constexpr int kDamagePercentPerRank = 12;
constexpr int kReloadPercentPerRank = 5;
constexpr float kFirstInfoDelay = 1;  // Seconds.
constexpr float kInfoPeriod = 0.42f;
constexpr float kSeaBottom = -4;
/// Seen from so low and so far, a deeper bottom would show through the waves.
constexpr float kSeaBottomInSpyglass = -0.5f;
constexpr float kWalkRate = 2;

std::string DescribeCaptain(int rank) {
  std::string text =
      fmt::format("\n\n{} \n{}", Trl::Get("tCaptainRank"), Trl::Get("tCaptainRank" + std::to_string(rank)));
  // Rank 0 has a title but no bonus lines. Rank 3 reads +36% damage and +15% reload.
  if (rank > 0) {
    text += fmt::format("\n{} +{}%\n{} +{}%", Trl::Get("tDamage"), rank * kDamagePercentPerRank, Trl::Get("tReload"),
                        rank * kReloadPercentPerRank);
  }
  return text;
}

std::string DescribeShip(const Ship& seen, const Ship& own) {
  const Manifest& papers = *seen.manifest;
  // Cut off, not rounded: 200 metres are 218.7 yards and read 218.
  const int yards = TruncateToInt(Distance(seen.object->Position(), own.object->Position()) * kYardsPerMetre);
  const std::string distance = fmt::format("{} {} {}\n", Trl::Get("tDistance"), yards, Trl::Get("tYards"));
  const std::string type = ShipData::GetTypeName(papers.typeID);
  // Cargo has no name, speed, sails or crew to report, so its description ends with the distance.
  if (ShipData::IsCargo(papers.typeID)) return type + "\n" + distance;

  std::string text = fmt::format("{}\n{}\n\n{}", papers.myName, type, distance);
  text += fmt::format("{} {} kn\n\n", Trl::Get("tSpeed"), seen.GetSpeedKNString());
  text += fmt::format("{} {} + {}\n", Trl::Get("tSail"), papers.sail, papers.sailBack);
  text += fmt::format("{} {}\n", Trl::Get("tCrew"), papers.crew);
  text += fmt::format("{} {} + {}", Trl::Get("tHull"), papers.hullLeft, papers.hull);
  // The captain is described only in a single-player game, for ships not of the player's party
  // that still have a crew.
  if (seen.party != eParty::player && !MultiplayerGame::instance && papers.crew > 0) text += DescribeCaptain(seen.rank);
  return text;
}

// Messages, camera, the two screens and the sea bottom are switched together here, in both
// directions, so that none of them is left in the other state. Screen 0 is the normal one, screen
// 1 the spyglass.
void ShowSpyglassScreen(ShipControl& command, bool on) {
  if (on) {
    Message::ScopeOn();
    CameraMovement::SpyglassOn();
  } else {
    Message::ScopeOff();
    CameraMovement::SpyglassOff();
  }
  command.zoomOnOffScreen[0]->SetActive(!on);
  command.zoomOnOffScreen[1]->SetActive(on);
  SeaBottom::UpdateY(on ? kSeaBottomInSpyglass : kSeaBottom);
}

Vec3 LineOfSight() { return WithY(CameraMovement::t->Forward(), 0); }

/// The captain keeps to the weather side, from where the sails do not hide the sea.
void CrossToWindward(const Ship& ship) {
  const float crosswind = Dot(Weather::windDir, ship.object->Right());
  const Vec3 place = ship.head->LocalPosition();
  // When the wind blows toward her right side, a place on the right is in the lee and is mirrored:
  // x = 2 becomes -2. With the wind almost along the keel, up to 0.1, he stays where he is, or he
  // would keep crossing the deck at every small shift.
  if (std::abs(crosswind) > 0.1f && Sign(crosswind) == Sign(place.x))
    ship.head->SetLocalPosition(WithX(place, -place.x));
}

batteryDirection SideFacing(const Ship& ship, Vec3 dir) {
  const float ahead = Dot(dir, ship.object->Forward());
  const float abeam = Dot(dir, ship.object->Right());
  // The larger share wins: 0.8 ahead and -0.6 abeam is the front. An exact diagonal goes to the
  // beam, because the comparison is strict.
  if (std::abs(ahead) > std::abs(abeam)) return ahead > 0 ? batteryDirection::front : batteryDirection::back;
  return abeam > 0 ? batteryDirection::right : batteryDirection::left;
}

}  // namespace

Task ShipControl::UpdatePlayerAndEnemyInfo() {
  co_await Seconds(kFirstInfoDelay);
  while (true) {
    co_await Seconds(kInfoPeriod);
    if (!ship) continue;
    // Done whether or not the spyglass is in use, so the buttons also catch up with sails that
    // were changed by something other than these orders.
    UpdateSailButtons();
    if (!ZoomIsOn()) continue;
    // Looked up anew each time, so the text follows the player's aim from one ship to the next and
    // is cleared when there is none.
    enemy = FindShipForSpyglass();
    infoLuneta->text = enemy ? DescribeShip(*enemy, *ship) : "";
  }
}

Ship* ShipControl::FindShipForSpyglass() const {
  // Camera position and line of sight are both flattened, so the search runs level with the sea
  // however high the camera is.
  return ShipsManager::FindNearestShipInDirection(ship, WithY(CameraMovement::t->Position(), 0), LineOfSight());
}

bool ShipControl::ZoomIsOn() { return CameraMovement::spyglass; }

void ShipControl::ZoomOnOff() {
  if (ZoomIsOn()) return ZoomOff();
  if (!ship) return;

  // A ship whose health bar is on show is preferred to the one in the line of sight, and the
  // spyglass is then turned toward it.
  enemy = enemyHPbar && enemyHPbar->ship ? enemyHPbar->GetShip() : FindShipForSpyglass();
  const Vec3 direction = enemy ? Normalize(enemy->object->Position() - ship->object->Position()) : LineOfSight();
  // Filled at once, because UpdatePlayerAndEnemyInfo may take up to 0.42 seconds to come round.
  infoLuneta->text = enemy ? DescribeShip(*enemy, *ship) : "";
  // Direction and viewpoint are set before ShowSpyglassScreen switches the camera over.
  CameraMovement::SetSpyglassDir(direction);
  CameraMovement::zoomFrom = Looker();
  LunetaLooker(direction);
  ShowSpyglassScreen(*this, true);
}

void ShipControl::ZoomOff() {
  // Either sign is enough, the camera's or the screen's, so a half-finished state is cleared as
  // well. No ship is needed, so the spyglass can still be put away after she is lost.
  if (ZoomIsOn() || zoomOnOffScreen[1]->IsActiveSelf()) ShowSpyglassScreen(*this, false);
}

// Made on first use and moved to the present ship whenever that has changed. Callers should come
// through here and not use looker directly.
Object* ShipControl::Looker() {
  if (!looker) looker = Object::Create("Looker", ship ? ship->object : nullptr);
  if (ship && looker->Parent() != ship->object) looker->SetParent(ship->object);
  return looker;
}

void ShipControl::LunetaLooker(Vec3 dir) {
  if (!ship) return;
  const Object& deck = *ship->object;
  const Vec3 size = ship->sizeV;
  // The eye goes to the side of the ship that faces dir, so that she is not in the way of the
  // view. Looking dead ahead it stands 0.8 of size.z forward and not sideways; looking abeam, 0.9
  // of size.x to that side. The height is the same for all directions.
  Looker()->SetPosition(deck.Position() + kUp * (0.7f * size.y) +
                        deck.Right() * (0.9f * size.x * Dot(dir, deck.Right())) +
                        deck.Forward() * (0.8f * size.z * Dot(dir, deck.Forward())));
}

void ShipControl::UpdateLunetaLooker(Vec3 dir) {
  if (instance) instance->LunetaLooker(dir);
}

void ShipControl::UpdateLooker(Vec3 dir) {
  if (!ship) return;
  CrossToWindward(*ship);
  if (ship->mode == eShipMode::guns && !Player::IsInBaseOrTown()) {
    // In battle the selected battery follows the view. The comparison keeps SetBattery from being
    // called again while the view stays on the same side.
    if (const batteryDirection side = SideFacing(*ship, dir); side != batteryDir) SetBattery(side);
  }
  Object& eye = *Looker();
  // Covers a share of the remaining way: 4% in a frame of 0.02 seconds. This is why he walks
  // across when CrossToWindward moves his place in a single step.
  eye.SetPosition(Lerp(eye.Position(), ship->head->Position(), kWalkRate * Time::Delta()));
}

void ShipControl::SwitchTopView() {
  if (ship && ship->GetTopViewPoint()) CameraMovement::SwitchTopView();
}

void ShipControl::GameCondition_IsTopViewOn(GameConditionResult& condition) {
  // Only ever adds a true to the result, so an answer already given by another is kept. The two
  // conditions below do the same.
  condition.result |= CameraMovement::IsTopViewOn();
}

void ShipControl::GameCondition_IsTopViewOff(GameConditionResult& condition) {
  // A ship without a top view point is not counted as off; GameCondition_IsTopViewDisabled answers
  // for her.
  condition.result |= ship && ship->GetTopViewPoint() && !CameraMovement::topView;
}

void ShipControl::GameCondition_IsTopViewDisabled(GameConditionResult& condition) {
  condition.result |= !ship || !ship->GetTopViewPoint();
}
