/*
 * Builds objects from blueprints in two passes. Shape and AddChildren call each other down the
 * tree, creating sleeping objects and components and noting each component with its XML element in
 * `unread`. ReadFields then fills the fields once every object exists. Activation is a separate
 * step that the caller takes afterwards.
 */
#include "engine/scene/SceneFile.h"

#include "engine/core/Log.h"
#include "engine/scene/Parameters.h"
#include "engine/scene/Reflection.h"

std::vector<Object*> SceneFile::BuildScene(const Blueprint& scene) {
  SceneFile file;
  std::vector<Object*> roots = file.AddChildren(nullptr, scene);
  file.ReadFields();
  return roots;
}

void SceneFile::BuildInto(Object& root, const Blueprint& blueprint) {
  SceneFile file;
  file.Shape(root, blueprint);
  file.ReadFields();
}

void SceneFile::Activate(const std::vector<Object*>& roots) { Object::RefreshActive(roots); }

std::vector<Object*> SceneFile::AddChildren(Object* parent, const Blueprint& blueprint) {
  std::vector<Object*> added;
  for (const Blueprint& child : blueprint.children) {
    // Slots and spaces yield no object, and their own children are not visited either.
    if (child.kind == Blueprint::Kind::slot || child.kind == Blueprint::Kind::space) continue;
    added.push_back(Object::CreateAsleep("", parent));
    Shape(*added.back(), child);
  }
  return added;
}

void SceneFile::Shape(Object& object, const Blueprint& blueprint) {
  object.name = blueprint.name;
  object.tag = blueprint.tag;
  // Without a layer in the blueprint, the object keeps the one it has.
  object.layer = blueprint.layer.value_or(object.layer);
  object.activeSelf = blueprint.active;
  object.localPosition = blueprint.position;
  object.localRotation = blueprint.rotation;
  object.localScale = blueprint.scale;
  for (const XmlElement& element : blueprint.components) {
    const ClassInfo* type = ClassInfo::FindComponent(element.name);
    // An unknown component costs only itself: the rest of the object and its children are still
    // built.
    if (!type) {
      Log::Error("{}: there is no component \"{}\"", element.place.ToString(), element.name);
      continue;
    }
    Component* component = object.AddAsleep(*type);
    component->place = element.place;
    // Points into the blueprint, which must therefore outlive ReadFields.
    unread.emplace_back(component, &element);
  }
  AddChildren(&object, blueprint);
}

void SceneFile::ReadFields() {
  for (auto [component, element] : unread) {
    XmlElement fieldsOnly;
    // `enabled` belongs to the component's base, not to the fields its class reads, so it is
    // handled here and removed. The blueprint is const and may be used again, so the removal is
    // done on a copy.
    if (element->Find("enabled")) {
      component->enabledSelf = Parameters::IsTrue(element->Get("enabled"));
      fieldsOnly = *element;
      std::erase_if(fieldsOnly.attributes, [](const auto& attribute) { return attribute.name == "enabled"; });
      element = &fieldsOnly;
    }
    try {
      component->Class().Read(component, *element, component->object);
    } catch (const ContentError& problem) {
      // A bad field is reported and the loop moves on to the next component.
      Log::Error("{} (on {})", problem.what(), component->object->Path());
    }
  }
}
