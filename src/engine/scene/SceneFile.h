#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/scene/Blueprint.h"

/// Turns blueprints into objects: first the whole tree, then the fields, so that a reference may lead
/// anywhere. What it builds is asleep until it is activated.
class SceneFile {
public:
  /// Returns the new roots.
  static std::vector<Object*> BuildScene(const Blueprint& scene);
  static void BuildInto(Object& root, const Blueprint& blueprint);
  /// Runs every `OnCreated`, then every `OnEnabled`.
  static void Activate(const std::vector<Object*>& roots);

private:
  std::vector<Object*> AddChildren(Object* parent, const Blueprint& blueprint);
  void Shape(Object& object, const Blueprint& blueprint);
  void ReadFields();

  std::vector<std::pair<Component*, const XmlElement*>> unread;
};
