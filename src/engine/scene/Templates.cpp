/*
 * Builds templates on demand and keeps them by lower-case path. Load returns a known one, or else
 * builds it from its file, or else asks the generators whose prefix fits. Spawn clones what Load
 * finds and throws if there is nothing.
 */
#include "engine/scene/Templates.h"

#include <fmt/core.h>

#include <map>
#include <utility>

#include "engine/core/Content.h"
#include "engine/core/Str.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneFile.h"

namespace {

// A null entry means no template is at hand: a failed lookup leaves one, and the next Load tries
// again.
std::map<std::string, Ref<Object>> loaded;

// Created on first use, so generators can be registered while other source files initialise their
// constants, whatever the order.
std::map<std::string, Templates::Generator>& Generators() {
  static std::map<std::string, Templates::Generator> generators;
  return generators;
}

const Object& Require(std::string_view path) {
  if (const Object* found = Templates::Load(path)) return *found;
  throw ContentError(fmt::format("there is no template \"{}\"", path));
}

}  // namespace

Object* Templates::Load(std::string_view path) {
  const std::string key = Str::ToLower(path);
  if (Object* known = loaded[key]) return known;

  // It is known before it is filled, so templates may refer to each other in a ring.
  const auto makeRoot = [&] {
    Object* root = Object::CreateAsleep(std::string(path.substr(path.rfind('/') + 1)), nullptr);
    root->Unlink();
    root->isTemplate = true;
    loaded[key] = root;
    return root;
  };
  if (Content::Exists(Blueprint::TemplateFile(path))) {
    // Read before the root is made, so a failure here leaves no empty template behind as known.
    const Blueprint blueprint = Blueprint::OfTemplate(path);
    Object* root = makeRoot();
    SceneFile::BuildInto(*root, blueprint);
    return root;
  }
  for (const auto& [prefix, generate] : Generators()) {
    if (!key.starts_with(prefix)) continue;
    Object* root = makeRoot();
    // With the prefix "ships/", the path "Ships/Sloop" passes on "Sloop", in the caller's own
    // spelling.
    if (generate(path.substr(prefix.size()), *root)) return root;
    // A refusal discards the root and its entry, so the next matching generator starts with a
    // fresh one.
    root->Destroy();
    loaded[key] = nullptr;
  }
  return nullptr;
}

Object* Templates::Spawn(std::string_view path, Object* parent) { return Require(path).Clone(parent); }

Object* Templates::Spawn(std::string_view path, Vec3 position, Quat rotation, Object* parent) {
  return Require(path).Clone(position, rotation, parent);
}

bool Templates::AddGenerator(std::string prefix, Generator generator) {
  Generators()[Str::ToLower(prefix)] = std::move(generator);
  return true;
}

void Templates::Clear() {
  for (const auto& [path, root] : std::exchange(loaded, {})) {
    if (root) Scene::DestroyNow({root});
  }
}
