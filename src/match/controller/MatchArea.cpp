// Every device times every ship that has left the area, so that pausing the game is no way out.
#include <utility>

#include "match/controller/Sending.h"
#include "match/modes/Mission_Multiplayer.h"
#include "net/session/MultiplayerConfig.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ui/text/Trl.h"
#include "world/weather/Weather.h"

namespace {

// Both hours still count as day: 6 and 21 get the day buoys, 5 and 22 the night ones.
constexpr int kFirstDayHour = 6, kLastDayHour = 21;
/// Within this many metres of the border a ship counts as being where she was before.
constexpr Vec3 kBorderBand{10, 0, 10};
constexpr float kReportInterval = 0.5f;  // seconds
// Four times the report interval, so a few late or lost reports do not make the warning flicker.
constexpr float kReportLifetime = 2;
// A default DateTime marks a player who is not outside, so a clock runs only while it differs from
// this value.
const DateTime kInside;

// The corner is stored without the world offset, so it stays right when that offset changes;
// whoever uses it must add the offset or take it off the other position. A missing marker leaves
// the corner as it was.
void TakeCorner(std::string_view tag, Vec3& corner) {
  Object* marker = Scene::FindWithTag(tag);
  if (!marker) return Log::Error("Multiplayer {} tag object missing", tag);
  corner = marker->Position() - CameraMovement::worldOffset;
  marker->Destroy();
}

// Rounds to whole gaps so that the buoys end exactly at the corners: 95 m at a spacing of 20 gives
// 5 gaps of 19 m. The least is 1, because callers divide by the result.
int GapsAlong(float length, float spacing) { return std::max(RoundToInt(length / spacing), 1); }

}  // namespace

void MultiplayerGame::AfterPlayerStartMissionMulti() {
  TakeCorner("Area_Min", gameAreaMin);
  TakeCorner("Area_Max", gameAreaMax);
  // The markers may stand at any two opposite corners, but the border test needs the smaller value
  // in gameAreaMin on each axis.
  if (gameAreaMin.x > gameAreaMax.x) std::swap(gameAreaMin.x, gameAreaMax.x);
  if (gameAreaMin.z > gameAreaMax.z) std::swap(gameAreaMin.z, gameAreaMax.z);
  LayBorderMarkers();
}

void MultiplayerGame::LayBorderMarkers() const {
  const bool dark = gameConfig.hour < kFirstDayHour || gameConfig.hour > kLastDayHour || Weather::storm;
  const Object* buoy = dark ? allowedAreaLimitObject_Night : allowedAreaLimitObject;
  const Vec3 size = gameAreaMax - gameAreaMin;
  // A spacing of zero would be divided by in GapsAlong, and an area without width or depth has no
  // border to mark.
  if (!buoy || allowedAreaLimitObjectDist <= 0 || size.x <= 0 || size.z <= 0) return;

  Object* border = Object::Create("MultiplayerAllowedAreaLimitObjects");
  const auto lay = [&](float x, float z, float yaw) {
    buoy->Clone(gameAreaMin + Vec3(x, 0, z) + CameraMovement::worldOffset, Euler(0, yaw, 0), border);
  };
  for (int gaps = GapsAlong(size.x, allowedAreaLimitObjectDist), i = 0; i <= gaps; ++i) {
    const float x = size.x * float(i) / float(gaps);
    lay(x, 0, 0);
    lay(x, size.z, 180);
  }
  // Starts at 1 and stops before the last gap, since the first loop has already put buoys on all
  // four corners.
  for (int gaps = GapsAlong(size.z, allowedAreaLimitObjectDist), i = 1; i < gaps; ++i) {
    const float z = size.z * float(i) / float(gaps);
    lay(0, z, 90);
    lay(size.x, z, 270);
  }
}

// A positive margin shrinks the area and a negative one widens it. With x from 0 to 1000, a margin
// of 10 makes 995 outside, while -10 lets a ship go as far as 1010. Height is ignored.
bool MultiplayerGame::IsPointOutsideAllowedArea(Vec3 pos, Vec3 margin) const {
  const Vec3 p = pos - CameraMovement::worldOffset;
  const Vec3 min = gameAreaMin + margin, max = gameAreaMax - margin;
  return p.x < min.x || p.x > max.x || p.z < min.z || p.z > max.z;
}

// No value means that no clock is running; zero means that the time is up. The clamp to exactly 0
// is what lets callers compare with ==. The clock is UTC and not game time, so it runs on while a
// game is paused.
std::optional<float> MultiplayerGame::SecondsLeftOutside(const MultiplayerPlayer& player) const {
  if (player.startTimeOutsideAllowedArea == kInside) return std::nullopt;
  const float limit = Is(eMultiGameType::eMultiGameTypeRacing) ? MultiplayerConfig::outsideAllowedAreaRacingMaxTimeSec
                                                               : MultiplayerConfig::outsideAllowedAreaMaxTimeSec;
  return std::max(limit - float(DateTime::UtcNow().SecondsSince(player.startTimeOutsideAllowedArea)), 0.0f);
}

void MultiplayerGame::CheckPlayersOutsideAllowedArea() {
  const MultiplayerPlayer* local = GetLocalPlayer();
  if (!gameStarted || !local || Is(eMultiGameType::eMultiGameTypeBattleships)) return;
  for (const auto& player : players) {
    Ship* ship = GetPlayerControlledShip(player->networkNum);
    DateTime& since = player->startTimeOutsideAllowedArea;
    const bool inPlay = ship && ship->IsAlive() && !IsPlayerVictoryDefeatOrDraw(player.get());
    // The clock stops only 10 m inside the border and starts only 10 m beyond it. Between the two
    // it keeps its state, so a ship sailing along the line does not restart it again and again.
    if (!inPlay || !IsPointOutsideAllowedArea(ship->object->Position(), kBorderBand)) {
      since = kInside;
    } else if (since == kInside && IsPointOutsideAllowedArea(ship->object->Position(), -kBorderBand)) {
      since = DateTime::UtcNow();
    }

    // A value here means that the first branch was not taken, so ship is set and alive below. The
    // local player's clock is kept here too, but CheckLocalPlayerOutsideAllowedArea acts on it.
    const std::optional<float> left = SecondsLeftOutside(*player);
    if (!left || player.get() == local || Time::Now() - player->lastSendOutsideAllowedAreaTime <= kReportInterval)
      continue;
    player->lastSendOutsideAllowedAreaTime = Time::Now();
    Send<NetMessage::eMsg_SetOutsideAllowedArea>(player->networkNum, *left);
    // One of those who watch her go does it, or she would be sunk once for each.
    if (*left == 0 && player->isPaused && Mission_Multiplayer::CanCheckVictoryConditions())
      ship->HitHull(ShipRules::kFatalDamage, local->party, false);
  }
}

void MultiplayerGame::Receive_SetOutsideAllowedArea(float secondsLeft) {
  // A ship that has just respawned is still reported from where she sank.
  const Ship* ship = GetLocalShipInPlay();
  if (secondsLeft < 0 || !ship || !IsPointOutsideAllowedArea(ship->object->Position(), kBorderBand)) return;
  // Several devices may report, so the shortest time wins: with 12 held, 9 gives 9, a later 15
  // changes nothing, and 0 is raised to 1. A negative value means that no report is held.
  float& held = receivedOutsideAllowedAreaLeftTime;
  // The others can warn him. To sink him for it, his own device must have seen him out there.
  held = std::max(held < 0 ? secondsLeft : std::min(held, secondsLeft), 1.0f);
  receivedOutsideAllowedAreaLastTime = Time::Now();
}

// A ship returned from here also means that GetLocalPlayer is not null, which the callers rely on.
Ship* MultiplayerGame::GetLocalShipInPlay() const {
  Ship* ship = gameStarted && GetLocalPlayer() ? ShipControl::GetShip() : nullptr;
  return ship && ship->IsAlive() && !IsLocalPlayerLostShipsVictoryDefeatOrDraw() ? ship : nullptr;
}

void MultiplayerGame::CheckLocalPlayerOutsideAllowedArea() {
  if (Is(eMultiGameType::eMultiGameTypeBattleships)) return;
  float& reported = receivedOutsideAllowedAreaLeftTime;
  if (Time::Now() - receivedOutsideAllowedAreaLastTime > kReportLifetime) reported = -1;

  Ship* ship = GetLocalShipInPlay();
  // His own clock comes first, and a report from others counts only when it is not running.
  // Without a ship the result is -1, so the zero branch below can use ship unchecked.
  const float left = ship ? SecondsLeftOutside(*GetLocalPlayer()).value_or(reported) : -1;
  if (left > 0) {
    showingOutsideAreaWarning = true;
    Mission_UI::ShowMultiplayerWarningMessage(Trl::GetFormat("tNetPlayerOutsideAllowedArea", RoundToInt(left)));
  } else if (left == 0) {
    // Clock and report are cleared before the blow, so that the same stay outside cannot strike
    // twice.
    GetLocalPlayer()->startTimeOutsideAllowedArea = kInside;
    reported = -1;
    ship->HitHull(ShipRules::kFatalDamage, eParty::num, false);
  } else if (std::exchange(showingOutsideAreaWarning, false)) {
    Mission_UI::HideMultiplayerWarningMessage();
  }
}
