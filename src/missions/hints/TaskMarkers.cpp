/*
 * Shows and hides tutorial objects by asking `IsWanted` about twice a second. The base class does
 * the timing and switching; a marker adds its step, the place, the screen fade and its parent
 * button to the question, and pulses while visible. Only the renderer and the collider are
 * switched, so the component keeps looking and can show the object again.
 */
#include "missions/hints/TaskMarkers.h"

#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "state/Player.h"
#include "ui/conditions/ShowGameCondition.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(ShowWhenTask, FIELDS(task, subTask, townOnly, pulse));
COMPONENT(ShowWhenTasks, FIELDS(task, townOnly, pulse));
COMPONENT(HideWhenTasks, FIELDS(task));

namespace {

constexpr float kLookSeconds = 0.5f;
constexpr float kPulseRate = 3;  ///< Radians a second.

bool IsCurrent(const std::vector<eTask>& steps) { return std::ranges::find(steps, Player::task) != steps.end(); }

}  // namespace

void TaskVisibility::OnCreated() {
  r = object->Get<Renderer>();
  box = object->Get<BoxCollider>();
}

void TaskVisibility::Update() {
  if (Time::Now() - time <= kLookSeconds) return;
  time = Time::Now();
  Show(IsWanted());
}

void TaskVisibility::Show(bool on) {
  visible = on;
  if (r) r->Enable(on);
  if (box) box->Enable(on);
}

// Takes the scale before any pulse has changed it, and stays hidden until the first look.
void TaskMarker::OnCreated() {
  TaskVisibility::OnCreated();
  scale = object->LocalScale();
  Show(false);
}

void TaskMarker::Update() {
  TaskVisibility::Update();
  if (!visible || !pulse) return;
  // Dividing by the time scale keeps the pulse at one speed when the game runs faster or slower. A
  // scale of 0 would divide by zero, so the pulse rests.
  if (Time::Scale() > 0) timer += Time::Delta() * kPulseRate / Time::Scale();
  // Swings between 0.9 and 1.3 times the original size.
  object->SetLocalScale(scale * (1.1f + 0.2f * std::sin(timer)));
}

bool TaskMarker::IsWanted() const {
  if (!IsItsStep() || (townOnly && !Player::IsInBaseOrTown()) || MUI_Fade::IsFading()) return false;
  const auto* markedButton = object->GetInParents<ShowGameCondition>();
  return !markedButton || markedButton->IsShown();
}

bool ShowWhenTask::IsItsStep() const { return Player::task == task && Player::subTask == subTask; }

bool ShowWhenTasks::IsItsStep() const {
  // The lesson in trade sends the player to a town, not to the shop of his own base.
  const Object* parent = object->Parent();
  const bool ownShop = Player::task == eTask::towns && Player::area == 0 && parent && parent->name == "CargoShop";
  return IsCurrent(task) && !ownShop;
}

bool HideWhenTasks::IsWanted() const { return !IsCurrent(task); }
