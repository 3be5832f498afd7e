/*
 * Hides a tree by disabling its renderers and box colliders while noting each one, and shows it
 * again by enabling just those noted.
 */
#include "ui/conditions/Concealment.h"

#include <utility>

#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "ui/UI.h"
#include "ui/conditions/ShowGameCondition.h"

namespace {

void SwitchOff(const Object& object, std::vector<Ref<Component>>& switchedOff) {
  for (const std::unique_ptr<Component>& component : object.Components()) {
    const bool noticeable = dynamic_cast<Renderer*>(component.get()) || dynamic_cast<BoxCollider*>(component.get());
    // What was already off stays out of the list, so showing the object again will not turn it on.
    if (!noticeable || !component->IsEnabled()) continue;
    component->Enable(false);
    switchedOff.emplace_back(component.get());
  }
  for (const Object* child : object.Children()) {
    if (!child->Get<ShowGameCondition>()) SwitchOff(*child, switchedOff);
  }
}

}  // namespace

void Concealment::SetShown(Object& root, bool show) {
  if (std::exchange(currEnabled, show) == show) return;
  if (!show) return SwitchOff(root, switchedOff);
  // Taking the list out leaves it empty for the next hiding.
  for (Component* component : std::exchange(switchedOff, {})) {
    if (component) component->Enable(true);
  }
  UI::ContentsChanged(&root);
}
