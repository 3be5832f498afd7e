/*
 * Ties the bar to the scene's fort once FindFort has waited, or removes it in a town. Until then,
 * and for good where there is no fort, it stays hidden far below the water. Afterwards Update sets
 * the fill and turns the bar to the camera ten times a second, and destroys it when the fort is
 * gone.
 */
#include "sea/forts/Fort_Info.h"

#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "sea/forts/Fort.h"
#include "state/Player.h"

COMPONENT(Fort_Info);

namespace {

constexpr float kFindDelay = 2.9f;  // Seconds.
constexpr float kFirstRefresh = 3;
constexpr float kRefreshPeriod = 0.1f;
constexpr float kHeightOverFort = 55;
constexpr float kOutOfSight = -100;

}  // namespace

void Fort_Info::OnCreated() {
  // Runs out 0.1 s after FindFort looks for the fort, so a bar just placed is soon filled.
  time = Time::Now() + kFirstRefresh;
  r = object->GetInChildren<Renderer>();
  r->OwnMaterial()->SetFloat("_progress", 1);
  object->SetPosition(WithY(object->Position(), kOutOfSight));
}

Task Fort_Info::FindFort() {
  co_await Seconds(kFindDelay);
  // Not asked sooner: on the scene's first frame the table of places may still be empty.
  if (Player::IsInTown()) {
    object->Destroy();
    co_return;
  }
  fort = Fort::instance;
  if (fort) object->SetPosition(fort->object->Position() + kUp * kHeightOverFort);
}

void Fort_Info::Update() {
  if (!fort || Time::Now() < time) return;
  time = Time::Now() + kRefreshPeriod;
  if (!fort->exist) return object->Destroy();
  r->OwnMaterial()->SetFloat("_progress", fort->GetHPp());
  if (CameraMovement::t) object->LookAt(CameraMovement::t->Position());
}
