/*
 * Keeps enabled listeners in order of enabling, and expresses world points relative to the last.
 */
#include "engine/audio/SoundListener.h"

#include "engine/Engine.h"

COMPONENT(SoundListener);

namespace {
std::vector<SoundListener*> listeners;
}

Vec3 SoundListener::Relative(Vec3 worldPoint) {
  // With no listener, world coordinates pass through unchanged.
  if (listeners.empty()) return worldPoint;
  const Object& ears = *listeners.back()->object;
  return Inverse(ears.Rotation()) * (worldPoint - ears.Position());
}

void SoundListener::OnEnabled() { listeners.push_back(this); }
void SoundListener::OnDisabled() { std::erase(listeners, this); }
