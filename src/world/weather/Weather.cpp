/*
 * Turns the wind through one number, change: a task picks the turn by the kind of game, and Update
 * works it off a little in each frame while copying the new heading to the static values. The task
 * starts once, after the scene has settled, and not in a base or town. In a match, new turns come
 * only through the host's message.
 */
#include "world/weather/Weather.h"

#include "match/MultiplayerGame.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "world/map/Map.h"

COMPONENT(Weather);

namespace {

constexpr float kStormStrength = 1.2f;
constexpr int kSettlingFrames = 9;
constexpr int kGreatestTurn = 15;  // Degrees.
constexpr float kSecondsBetweenTurns = 60;
constexpr float kOpenWorldFirstSeconds = 5, kOpenWorldSeconds = 20;
/// In the open world a turn runs out this much faster than it is made, so the wind only leans the player's way.
constexpr float kOpenWorldDrain = 3;

}  // namespace

void Weather::SetStorm(bool on) {
  storm = on;
  windStrength = on ? kStormStrength : 1;
}

void Weather::SetWindDirection(Vec3 newDir) {
  // Negated, as the wind blows away from where it comes from; a zero direction has no heading and
  // is ignored.
  if (Normalize(newDir) != kZero) SetWind(LookRotation(-newDir));
}

void Weather::SetWind(Quat heading) {
  if (instance) instance->object->SetRotation(heading);
  windDir = heading * kForward;
  windAngle = ToEuler(heading).y;
}

void Weather::OnMultiplayerChangeWeatherWind(float setChange, int sender) {
  const MultiplayerGame* match = MultiplayerGame::instance;
  const bool fromHost = match && sender == match->serverPlayerNum;
  // Turns add up, so one that arrives early does not cut the last one short. A NaN fails the
  // comparison and is dropped too.
  if (instance && fromHost && std::abs(setChange) <= kGreatestTurn) instance->change += setChange;
}

float Weather::NextMatchTurn(uint32_t& holdRand) {
  constexpr uint32_t kDrawMask = 0x7FFF;
  holdRand = holdRand * 214013 + 2531011;
  // Fifteen bits of the state become a turn: 0 gives -15 degrees, 32767 gives 15.
  return (float(holdRand >> 16 & kDrawMask) / kDrawMask - 0.5f) * 2 * kGreatestTurn;
}

void Weather::OnCreated() {
  instance = this;
  SetWind(object->Rotation());
}

void Weather::Update() {
  if (change == 0) return;
  const float step = Time::Delta();
  object->Rotate(0, Clamp(change, -step, step), 0);
  // In the open world a change of 30 is used up in 10 seconds, having turned the wind by 10
  // degrees.
  change = MoveTowards(change, 0, Player::openWorld ? kOpenWorldDrain * step : step);
  SetWind(object->Rotation());
}

Task Weather::StartYielded() {
  co_await Frames(kSettlingFrames);
  if (!Player::IsInBaseOrTown()) co_await ChangeWind();
}

Task Weather::ChangeWind() {
  if (MultiplayerGame::instance) return VeerWithHost();
  return Player::openWorld ? VeerAsternOfPlayer() : VeerAtRandom();
}

/// Everybody draws, so that whoever becomes the host carries on the same sequence.
Task Weather::VeerWithHost() {
  // How many frames the scene takes to fill differs between devices, and this draw must come after all of those.
  while (MultiplayerGame::instance && !MultiplayerGame::instance->IsGameStarted()) co_await NextFrame();
  if (!MultiplayerGame::instance) co_return;
  auto holdRand = uint32_t(MultiplayerGame::instance->Rand());
  while (true) {
    co_await Seconds(kSecondsBetweenTurns);
    const float turn = NextMatchTurn(holdRand);
    MultiplayerGame* match = MultiplayerGame::instance;
    if (match && match->isServer) match->SendChangeWeatherWind(turn);
  }
}

Task Weather::VeerAsternOfPlayer() {
  co_await Seconds(kOpenWorldFirstSeconds);
  while (true) {
    const Vec3 back = Map::WayBackOntoChart();
    if (back != kZero) {
      // The shorter way round: from 350 to 10 degrees is 20, not -340. It replaces what was left
      // of the last turn.
      change = DeltaAngle(windAngle, ToEuler(LookRotation(back)).y);
    } else if (const Ship* ship = ShipControl::GetShip()) {
      change = DeltaAngle(windAngle, ship->object->EulerAngles().y);
    }
    co_await Seconds(kOpenWorldSeconds);
  }
}

Task Weather::VeerAtRandom() {
  while (true) {
    co_await Seconds(kSecondsBetweenTurns);
    change = float(Random::Range(-kGreatestTurn, kGreatestTurn));
  }
}
