/*
 * Holds the running scene in one global store and changes it at set points of the frame. Loading
 * and dooming only leave requests: FinishPendingLoad counts a load down and then calls Replace,
 * while DestroyDoomed empties the queues that Doom fills. Both end in DestroyNow, which runs the
 * hooks, clears the references and only then frees memory. Searches start from the roots and
 * return fresh lists, so a caller may change the scene while it walks a result.
 */
#include "engine/scene/Scene.h"

#include <fmt/core.h>

#include <filesystem>
#include <unordered_set>
#include <utility>

#include "engine/core/Content.h"
#include "engine/core/Immortal.h"
#include "engine/core/TimeControl.h"
#include "engine/scene/Hooks.h"
#include "engine/scene/RunningTask.h"
#include "engine/scene/SceneFile.h"

namespace {

/// An asynchronous load shows its screen, reads the files, shows the full bar, and then switches.
constexpr int kAsyncLoadFrames = 4;
// Counted in calls of FinishPendingLoad since the request, so it must stay below kAsyncLoadFrames
// for the read to come before the switch.
constexpr int kAsyncReadFrame = 2;

struct TimedDoom {
  Ref<Object> object;
  double at;
};

// At most one load waits at a time; framesLeft is the number of FinishPendingLoad calls until the
// switch.
struct PendingLoad {
  std::string file;
  int framesLeft;
};

// `objects` owns every adopted object, while `roots` only points at some of them. The queues hold
// Refs because what is queued may be destroyed before its turn, and each entry is tested before
// use.
struct World {
  std::vector<std::unique_ptr<Object>> objects;
  std::vector<Object*> roots;
  std::vector<Ref<Object>> doomedObjects;
  std::vector<Ref<Component>> doomedComponents;
  std::vector<TimedDoom> timedDooms;
  std::string sceneName;
  std::optional<PendingLoad> pendingLoad;
};

Immortal<World> world;

std::string FileOf(std::string_view scene) { return fmt::format("scenes/{}.xml", scene); }

std::vector<Object*> ActiveObjects() {
  std::vector<Object*> all;
  for (Object* root : world->roots) {
    if (!root->IsActive()) continue;
    const std::vector<Object*> tree = root->Subtree();
    all.insert(all.end(), tree.begin(), tree.end());
  }
  return all;
}

// Goes by index and reads the size anew each time, since a visit may run hooks that append
// components.
template <class Visit>
void ForEachComponent(const std::vector<Object*>& objects, Visit visit) {
  for (Object* object : objects) {
    for (size_t i = 0; i < object->Components().size(); ++i) visit(*object->Components()[i]);
  }
}

}  // namespace

void Scene::Load(std::string_view name) { world->pendingLoad = {FileOf(name), 1}; }
void Scene::LoadAsync(std::string_view name) { world->pendingLoad = {FileOf(name), kAsyncLoadFrames}; }
bool Scene::Exists(std::string_view name) { return Content::Exists(FileOf(name)); }
const std::string& Scene::Name() { return world->sceneName; }
std::vector<Object*> Scene::Roots() { return world->roots; }
std::vector<Object*>& Scene::MutableRoots() { return world->roots; }

// With four frames, 4, 3, 2 and 1 left give 0, 1/3, 2/3 and 1. It is also 1 when nothing is
// pending.
float Scene::LoadProgress() {
  return world->pendingLoad ? InverseLerp(kAsyncLoadFrames, 1, float(world->pendingLoad->framesLeft)) : 1;
}

// For "A/B" the name is "A" and the object is asked for "./B"; for plain "A" the rest is empty and
// it is asked for ".". When the rest is not found, or is inactive, the search goes on with the
// next object of that name.
Object* Scene::Find(std::string_view nameOrPath) {
  const size_t slash = std::min(nameOrPath.find('/'), nameOrPath.size());
  const std::string_view name = nameOrPath.substr(0, slash);
  for (Object* object : ActiveObjects()) {
    if (object->name != name) continue;
    Object* found = object->Find(fmt::format(".{}", nameOrPath.substr(slash)));
    if (found && found->IsActive()) return found;
  }
  return nullptr;
}

Object* Scene::FindWithTag(std::string_view tag) {
  const std::vector<Object*> tagged = FindAllWithTag(tag);
  return tagged.empty() ? nullptr : tagged.front();
}

std::vector<Object*> Scene::FindAllWithTag(std::string_view tag) {
  std::vector<Object*> tagged = ActiveObjects();
  std::erase_if(tagged, [&](const Object* object) { return object->tag != tag; });
  return tagged;
}

std::vector<Component*> Scene::Collect(Object::Test test, bool includeInactive) {
  std::vector<Component*> all;
  for (const Object* root : world->roots) {
    if (!includeInactive && !root->IsActive()) continue;
    const std::vector<Component*> found = root->CollectInChildren(test, includeInactive);
    all.insert(all.end(), found.begin(), found.end());
  }
  return all;
}

// The index recorded here lets DestroyNow take the object out without a search, so it must be kept
// right whenever the store is reordered.
Object* Scene::Adopt(std::unique_ptr<Object> object) {
  object->storeIndex = world->objects.size();
  return world->objects.emplace_back(std::move(object)).get();
}

// The flag keeps an object from being queued twice. A delayed doom does not set it, so the object
// can still be destroyed sooner; its timed entry is then dropped. A delay of zero or less counts
// as none.
void Scene::Doom(Object& object, float afterSeconds) {
  if (afterSeconds > 0) {
    world->timedDooms.push_back({&object, Time::Now() + afterSeconds});
  } else if (!std::exchange(object.doomed, true)) {
    world->doomedObjects.emplace_back(&object);
  }
}

void Scene::Doom(Component& component) { world->doomedComponents.emplace_back(&component); }

void Scene::DestroyDoomed() {
  std::erase_if(world->timedDooms, [](const TimedDoom& doom) {
    if (doom.object && doom.at > Time::Now()) return false;
    if (doom.object) doom.object->Destroy();
    return true;
  });
  // The hooks of what is destroyed may doom more.
  while (!world->doomedObjects.empty() || !world->doomedComponents.empty()) {
    // The exchange empties the queue first, so hooks can add to it without disturbing this loop;
    // the outer loop picks up what they add. An entry is null if an earlier one in the batch took
    // it along.
    for (Component* component : std::exchange(world->doomedComponents, {})) {
      if (component) DestroyNow(*component);
    }
    for (Object* object : std::exchange(world->doomedObjects, {})) {
      if (object) DestroyNow({object});
    }
  }
  // Comes last, so that tasks whose owners have just been destroyed go in the same call.
  RunningTask::Sweep();
}

// The hooks run while the component is still whole and attached. References are cleared before the
// erase, which frees it, so that none is left pointing at freed memory.
void Scene::DestroyNow(Component& component) {
  Hooks::Retire(component);
  Hooks::Destroy(component);
  component.ForgetRefs();
  std::erase_if(component.object->components, [&](const auto& each) { return each.get() == &component; });
}

void Scene::DestroyNow(const std::vector<Object*>& tops) {
  // Hooks may add to the trees, so go round until nothing new turns up. What they move elsewhere goes
  // all the same: its components have been retired.
  std::vector<Object*> all;
  // Keeps an object from being listed twice, as when one top lies beneath another, and later tells
  // whether a parent goes too.
  std::unordered_set<const Object*> listed;
  const auto list = [&](Object* object) {
    if (listed.insert(object).second) all.push_back(object);
  };
  for (Object* top : tops) std::ranges::for_each(top->Subtree(true), list);
  // A round that meets a component not yet destroyed asks for another, since its hooks may have
  // added objects or components. The loop ends after a round that finds only destroyed ones.
  for (bool hooksRan = true; std::exchange(hooksRan, false);) {
    // The list grows while it is walked, so children added by hooks are reached at any depth.
    for (size_t i = 0; i < all.size(); ++i) {
      all[i]->doomed = true;
      std::ranges::for_each(all[i]->children, list);
    }
    ForEachComponent(all, [&](Component& component) {
      hooksRan |= !component.destroyed;
      Hooks::Retire(component);
    });
    ForEachComponent(all, Hooks::Destroy);
  }

  ForEachComponent(all, [](Component& component) { component.ForgetRefs(); });
  for (Object* object : all) object->ForgetRefs();
  // Only the tops of what goes need unlinking, as the rest vanish with their parents. A root has a
  // null parent, which is never listed, so it is unlinked as well.
  for (auto object = all.rbegin(); object != all.rend(); ++object) {
    if (!listed.contains((*object)->parent)) (*object)->Unlink();
  }
  // All components go before the first object is freed, so their destructors run while every
  // object of the group still exists.
  for (Object* object : all) object->components.clear();
  // Fills the gap with the last object. Of five, removing index 1 gives the object at 4 the index
  // 1, swaps it there and pops the end. The index is written before the swap, while the last
  // object is still at the back.
  for (const Object* object : all) {
    auto& place = world->objects[object->storeIndex];
    world->objects.back()->storeIndex = object->storeIndex;
    std::swap(place, world->objects.back());
    world->objects.pop_back();
  }
}

void Scene::FinishPendingLoad() {
  if (!world->pendingLoad) return;
  // A plain load goes from 1 to 0 and switches on the first call. An asynchronous one passes 3, 2,
  // 1 and 0: it reads the blueprint at 2 and switches at 0. The request is taken out before
  // Replace runs, so a load asked for by the new scene's hooks is kept.
  const int framesLeft = --world->pendingLoad->framesLeft;
  if (framesLeft == kAsyncLoadFrames - kAsyncReadFrame) Blueprint::OfScene(world->pendingLoad->file);
  if (framesLeft == 0) Replace(std::exchange(world->pendingLoad, std::nullopt)->file);
}

// The blueprint is fetched before anything is cleared, so an exception from there would leave the
// old scene standing. The name is set before activation, so that hooks already see the new one.
void Scene::Replace(const std::string& file) {
  const Blueprint& blueprint = Blueprint::OfScene(file);
  ClearRoots(false);
  Time::BeginScene();
  world->sceneName = std::filesystem::path(*Content::Locate(file)).stem();
  SceneFile::Activate(SceneFile::BuildScene(blueprint));
  Hooks::SceneLoaded(world->sceneName);
}

void Scene::ClearRoots(bool persistentToo) {
  // What the last hooks of a scene spawn goes with it.
  for (;;) {
    // A copy, because DestroyNow unlinks roots from the original list.
    std::vector<Object*> going = world->roots;
    std::erase_if(going, [&](const Object* root) { return root->persistent && !persistentToo; });
    if (going.empty()) return;
    DestroyNow(going);
    DestroyDoomed();
  }
}

void Scene::Clear() {
  // Goes before the reset, so that a load requested by the last hooks is dropped too.
  ClearRoots(true);
  world->pendingLoad.reset();
  world->sceneName.clear();
}
