#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Object.h"

/// The one scene that is running, read from `content/scenes/<name>.xml`. Searches go through it in
/// tree order and see active objects only, unless told otherwise.
class Scene {
public:
  /// Replaces the scene once the current frame is over. Names ignore case; the last request wins.
  static void Load(std::string_view name);
  /// The same, but the running scene goes on for a few frames while the files are read.
  static void LoadAsync(std::string_view name);
  /// 0 to 1, for the load begun with `LoadAsync`.
  static float LoadProgress();
  static bool Exists(std::string_view name);
  /// As its file spells it.
  static const std::string& Name();

  /// Active or not.
  static std::vector<Object*> Roots();
  /// The first object of that name at any depth; a path may follow: "MUI_Camera/MainScreen".
  static Object* Find(std::string_view nameOrPath);
  static Object* FindWithTag(std::string_view tag);
  static std::vector<Object*> FindAllWithTag(std::string_view tag);

  template <class T>
  static T* FindComponent(bool includeInactive = false) {
    std::vector<Component*> found = Collect(Object::Is<T>, includeInactive);
    return found.empty() ? nullptr : static_cast<T*>(found.front());
  }
  template <class T>
  static std::vector<T*> FindComponents(bool includeInactive = false) {
    return Object::Downcast<T>(Collect(Object::Is<T>, includeInactive));
  }

  // For the frame loop.

  static void DestroyDoomed();
  static void FinishPendingLoad();
  /// Destroys everything, also what outlives scenes.
  static void Clear();

private:
  friend class Object;
  friend class Component;
  friend class Templates;

  static std::vector<Component*> Collect(Object::Test test, bool includeInactive);
  static std::vector<Object*>& MutableRoots();
  static Object* Adopt(std::unique_ptr<Object> object);
  static void Doom(Object& object, float afterSeconds);
  static void Doom(Component& component);
  static void DestroyNow(const std::vector<Object*>& tops);
  static void DestroyNow(Component& component);
  static void Replace(const std::string& file);
  static void ClearRoots(bool persistentToo);
};
