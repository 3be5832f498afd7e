/*
 * Keeps a list of plain pointers to the enabled lights, which a light joins and leaves through its
 * own hooks.
 */
#include "engine/render/Light.h"

#include "engine/scene/Reflection.h"

COMPONENT(Light, FIELDS(type, color, intensity, range, layers));

namespace {

std::vector<Light*> enabledLights;

}  // namespace

const std::vector<Light*>& Light::All() { return enabledLights; }

void Light::OnEnabled() { enabledLights.push_back(this); }

void Light::OnDisabled() { std::erase(enabledLights, this); }
