#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/Forward.h"
#include "engine/core/Math.h"

/// Objects to be copied: balls, splashes, ships, whole areas. A template is built once, from
/// `content/templates/<path>.xml` or by a generator, and then lies outside the scene and is never
/// active, so none of its hooks run. Paths ignore case.
class Templates {
public:
  /// Null when there is none.
  static Object* Load(std::string_view path);
  /// A copy of the template in the scene. Throws ContentError when there is none.
  static Object* Spawn(std::string_view path, Object* parent = nullptr);
  static Object* Spawn(std::string_view path, Vec3 position, Quat rotation = kNoRotation, Object* parent = nullptr);

  /// Fills `root` for the given rest of the path, or answers false when it knows no such template.
  using Generator = std::function<bool(std::string_view name, Object& root)>;
  /// Serves the paths that begin with `prefix` and have no file. Returns true, so that a source file
  /// can register its generator in the initialiser of a constant.
  static bool AddGenerator(std::string prefix, Generator generator);

  /// Forgets every template; for the end of the program.
  static void Clear();
};
