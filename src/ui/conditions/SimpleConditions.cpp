/*
 * Components that show, hide or destroy an object according to the player's location, the rules
 * version, the time scale or the ship's upgrades. Those derived from LateCondition wait a frame in
 * a task and then call Decide once; the others act straight from Start, OnCreated or Update. A
 * deactivated object can be activated again, while a destroyed one is gone.
 */
#include "ui/conditions/SimpleConditions.h"

#include "engine/render/Renderer.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"

COMPONENT(HideInBase);
COMPONENT(HideInBaseOrTown);
COMPONENT(HideOnMission);
COMPONENT(HideWhenNoRepairKit);
COMPONENT(HideNotInBase);
COMPONENT(HideNotInTown);
COMPONENT(HideWhenCreated);
COMPONENT(HideInPauseMode, FIELDS(objectToHide));
COMPONENT(DeleteWhenRulesBelow, FIELDS(rulesVersion));
COMPONENT(ShowWhenNoMortar, FIELDS(pulse));

namespace {

constexpr float kMortarCheckSeconds = 1.5f;
constexpr float kPulseRadiansPerSecond = 3;
constexpr float kPulseMeanScale = 1.1f;
constexpr float kPulseSwing = 0.2f;

bool NeedsMortar() {
  if (Player::task != eTask::attackTown || !Player::IsInBaseOrTown()) return false;
  const Ship* ship = ShipControl::GetShip();
  // Without a ship the answer is no, so the mark stays hidden.
  return ship && !ship->manifest->upgrade.Has(eUpgrade::mortar1);
}

}  // namespace

Task LateCondition::DecideNextFrame() {
  co_await NextFrame();
  Decide();
}

void HideInBase::Decide() {
  if (Player::IsInBase()) object->SetActive(false);
}

void HideInBaseOrTown::Decide() {
  if (Player::IsInBaseOrTown()) object->SetActive(false);
}

void HideOnMission::Decide() {
  if (!Player::IsInBaseOrTown()) object->Destroy();
}

void HideWhenNoRepairKit::Decide() {
  if (Player::IsInBaseOrTown()) object->Destroy();
}

void HideNotInBase::Start() {
  if (!Player::IsInBase()) object->Destroy();
}

void HideNotInTown::Start() {
  if (!Player::IsInTown()) object->Destroy();
}

void HideWhenCreated::OnCreated() { object->Require<Renderer>().Enable(false); }

void HideInPauseMode::Update() { SetActive(objectToHide, Time::Scale() > 0); }

void DeleteWhenRulesBelow::Start() {
  if (Player::special.GetGameRulesVersion() < rulesVersion) object->Destroy();
}

void ShowWhenNoMortar::OnCreated() {
  scale = object->LocalScale();
  time = Time::Now();
  object->Require<Renderer>().Enable(false);
}

void ShowWhenNoMortar::Update() {
  // The first check comes 1.5 seconds after creation, and the renderer stays off until then.
  if (Time::Now() - time > kMortarCheckSeconds) {
    time = Time::Now();
    show = NeedsMortar();
    object->Require<Renderer>().Enable(show);
  }
  if (!pulse || !show) return;
  // Dividing by the scale keeps the pulse at one pace at any game speed; at scale 0 the phase
  // holds still instead of dividing by zero.
  if (Time::Scale() > 0) timer += Time::Delta() / Time::Scale() * kPulseRadiansPerSecond;
  // It starts from the size stored at creation, so the factor, between 0.9 and 1.3, never builds
  // up.
  object->SetLocalScale(scale * (kPulseMeanScale + std::sin(timer) * kPulseSwing));
}
