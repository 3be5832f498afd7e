#pragma once

#include <string>

#include "engine/Forward.h"

/// How the engine calls into components. A hook that throws is logged, and the frame goes on.
class Hooks {
public:
  // The phases of a frame.

  static void StartNewComponents();
  static void Update();
  static void LateUpdate();
  static void Overlay();
  static void EndOfFrame();

  // Physics events, for every component of an active object.

  static void ContactEnter(Object& object, const Contact& contact);
  static void ContactStay(Object& object, const Contact& contact);
  static void TriggerEnter(Object& object, Collider& other);
  static void TriggerStay(Object& object, Collider& other);
  static void TriggerExit(Object& object, Collider& other);

  // Application events, for every enabled component.

  static void FocusChanged(bool focused);
  static void PauseChanged(bool paused);
  static void Quitting();
  static void SceneLoaded(const std::string& scene);

  // A component's life.

  static void Create(Component& component);
  /// Enables or disables it, to agree with its own switch and its object.
  static void Reconcile(Component& component);
  /// Disables it for good: the first half of its destruction.
  static void Retire(Component& component);
  static void Destroy(Component& component);

private:
  friend class Component;
  enum Phase { firstUpdate, update, lateUpdate, overlay, endOfFrame, phaseCount };

  static void RunPhase(Phase phase, void (Component::*hook)());
  static void JoinPhases(Component& component);
  static void Leave(Component& component, Phase phase);
  /// The component does not override the hook: it is never called for it again.
  static void Decline(Component& component, Phase phase);
  static void CloseHoles(Phase phase);
};
