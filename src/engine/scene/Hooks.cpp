/*
 * Takes components through creation, enabling, start and the phases of a frame, and hands them
 * physics and application events. Reconcile brings the live flag into line with a component's
 * state; one that has yet to start waits in awaitingStart until StartNewComponents enters it in
 * the phase lists and starts it. RunPhase walks these lists. A leaving member only blanks its
 * entry, and EndOfFrame closes the gaps last, so indices hold still during a walk.
 */
#include "engine/scene/Hooks.h"

#include <utility>

#include "engine/core/Immortal.h"
#include "engine/scene/Scene.h"

namespace {

// A component's hookSlots hold its index in each phase list or one of these negative marks.
// JoinPhases fills only slots marked kNotListed, so kDeclined outlasts later disabling and
// enabling.
constexpr int kNotListed = -1;
constexpr int kDeclined = -2;

/// Leaving a list leaves a hole, so that it can be walked while its members come and go.
struct PhaseList {
  std::vector<Component*> members;
  bool hasHoles = false;
};

// One list per Hooks::Phase; the size must follow phaseCount, which is private to Hooks.
Immortal<std::array<PhaseList, 5>> phaseLists;
Immortal<std::vector<Ref<Component>>> awaitingStart;

template <class... Parameters, class... Values>
void Call(Component& component, void (Component::*hook)(Parameters...), Values&&... values) {
  try {
    (component.*hook)(values...);
  } catch (const std::exception& problem) {
    component.ReportProblem(problem.what());
  }
}

template <class Parameter, class Value>
void CallOnObject(Object& object, void (Component::*hook)(Parameter), Value& value) {
  // Size and active state are read anew at each step: components added by a hook are reached, and
  // a hook that hides the object ends the round.
  for (size_t i = 0; i < object.Components().size() && object.IsActive(); ++i) {
    Call(*object.Components()[i], hook, value);
  }
}

template <class... Parameters, class... Values>
void CallEverywhere(void (Component::*hook)(Parameters...), const Values&... values) {
  for (Component* component : Scene::FindComponents<Component>()) {
    if (component->IsActiveAndEnabled()) Call(*component, hook, values...);
  }
}

}  // namespace

void Hooks::StartNewComponents() {
  while (!awaitingStart->empty()) {
    // Taking the batch out lets Start enable further components without disturbing this loop; the
    // outer loop starts those in the same call.
    for (Component* component : std::exchange(*awaitingStart, {})) {
      // A component switched on, off and on again before its start is queued twice, and the
      // started flag drops the second entry. One that is off now is queued again by Reconcile when
      // it comes back.
      if (!component || !component->live || component->started) continue;
      component->started = true;
      JoinPhases(*component);
      Call(*component, &Component::Start);
    }
  }
}

void Hooks::Update() {
  RunPhase(firstUpdate, &Component::Update);
  RunPhase(update, &Component::Update);
}

void Hooks::LateUpdate() { RunPhase(lateUpdate, &Component::LateUpdate); }
void Hooks::Overlay() { RunPhase(overlay, &Component::OnOverlay); }

void Hooks::EndOfFrame() {
  RunPhase(endOfFrame, &Component::OnEndOfFrame);
  for (int phase = 0; phase < phaseCount; ++phase) CloseHoles(Phase(phase));
}

void Hooks::ContactEnter(Object& object, const Contact& contact) {
  CallOnObject(object, &Component::OnContactEnter, contact);
}
void Hooks::ContactStay(Object& object, const Contact& contact) {
  CallOnObject(object, &Component::OnContactStay, contact);
}
void Hooks::TriggerEnter(Object& object, Collider& other) { CallOnObject(object, &Component::OnTriggerEnter, other); }
void Hooks::TriggerStay(Object& object, Collider& other) { CallOnObject(object, &Component::OnTriggerStay, other); }
void Hooks::TriggerExit(Object& object, Collider& other) { CallOnObject(object, &Component::OnTriggerExit, other); }

void Hooks::FocusChanged(bool focused) { CallEverywhere(&Component::OnFocusChanged, focused); }
void Hooks::PauseChanged(bool paused) { CallEverywhere(&Component::OnPauseChanged, paused); }
void Hooks::Quitting() { CallEverywhere(&Component::OnQuitting); }
void Hooks::SceneLoaded(const std::string& scene) { CallEverywhere(&Component::OnSceneLoaded, scene); }

void Hooks::Create(Component& component) {
  if (component.created || component.destroyed || !component.object->IsActive()) return;
  component.created = true;
  Call(component, &Component::OnCreated);
}

void Hooks::Reconcile(Component& component) {
  Create(component);
  const bool live = component.enabledSelf && !component.destroyed && component.object->IsActive();
  if (live == component.live) return;
  // Set before the hook below runs, so that a nested call from it compares with the new state.
  component.live = live;
  if (!live) {
    for (int phase = 0; phase < phaseCount; ++phase) Leave(component, Phase(phase));
  } else if (component.started) {
    JoinPhases(component);
  } else {
    awaitingStart->emplace_back(&component);
  }
  Call(component, live ? &Component::OnEnabled : &Component::OnDisabled);
}

void Hooks::Retire(Component& component) {
  component.destroyed = true;
  component.StopAllTasks();
  Reconcile(component);
}

void Hooks::Destroy(Component& component) {
  if (std::exchange(component.created, false)) Call(component, &Component::OnDestroyed);
}

void Hooks::RunPhase(Phase phase, void (Component::*hook)()) {
  const std::vector<Component*>& members = (*phaseLists)[phase].members;
  // The count is fixed first, so members joining during the walk wait for this phase's next run.
  // Indexing survives the growth of the vector.
  for (size_t i = 0, count = members.size(); i < count; ++i) {
    if (Component* component = members[i]) Call(*component, hook);
  }
}

void Hooks::JoinPhases(Component& component) {
  for (Phase phase : {component.UpdatesFirst() ? firstUpdate : update, lateUpdate, overlay, endOfFrame}) {
    if (component.hookSlots[phase] != kNotListed) continue;
    std::vector<Component*>& members = (*phaseLists)[phase].members;
    component.hookSlots[phase] = int(members.size());
    members.push_back(&component);
  }
}

void Hooks::Leave(Component& component, Phase phase) {
  int& slot = component.hookSlots[phase];
  if (slot < 0) return;
  PhaseList& list = (*phaseLists)[phase];
  list.members[std::exchange(slot, kNotListed)] = nullptr;
  list.hasHoles = true;
}

void Hooks::Decline(Component& component, Phase phase) {
  // Leaving comes first: with the slot already negative, Leave would return early and the pointer
  // would stay listed.
  Leave(component, phase);
  component.hookSlots[phase] = kDeclined;
}

void Hooks::CloseHoles(Phase phase) {
  PhaseList& list = (*phaseLists)[phase];
  if (!std::exchange(list.hasHoles, false)) return;
  // Entries before the first hole keep their slots. With A, null, B, C the first hole is 1, so B
  // and C move to slots 1 and 2.
  const size_t firstHole = std::ranges::find(list.members, nullptr) - list.members.begin();
  std::erase(list.members, nullptr);
  for (size_t i = firstHole; i < list.members.size(); ++i) list.members[i]->hookSlots[phase] = int(i);
}
