/*
 * Small components that each act on their object at one moment of its life: creation, start, being
 * switched on or being switched off.
 */
#include "frame/components/SceneHelpers.h"

#include "engine/render/Renderer.h"

COMPONENT(CallbackOnEnable, FIELDS(callbackTarget, callbackFunction, callbackParam));
COMPONENT(ChangeParentPosition, FIELDS(parentObject, delay));
COMPONENT(ScaleWhenCreated, FIELDS(scale));
COMPONENT(disableAlert);

void HideMarker(const Object* marker) {
  if (auto* renderer = marker ? marker->Get<Renderer>() : nullptr) renderer->Enable(false);
}

void CallbackOnEnable::OnEnabled() {
  // The component passes itself, so the receiver can read callbackParam from it.
  if (callbackTarget && !callbackFunction.empty()) callbackTarget->Send(callbackFunction, this);
}

void ChangeParentPosition::Start() { StartTask(Move()); }

Task ChangeParentPosition::Move() {
  if (delay > 0) co_await Seconds(delay);
  // An explicit parentObject wins over the real parent. With neither, nothing is moved and the
  // marker still goes.
  if (Object* moved = parentObject ? parentObject.get() : object->Parent()) moved->SetPosition(object->Position());
  object->Destroy();
}

void ScaleWhenCreated::OnCreated() { object->SetLocalScale(Vec3(scale)); }

void disableAlert::OnDisabled() { Log::Info("===Iam disabled {}", object->name); }
