// An object's life, its place in the tree, its components and its messages.
#include "engine/scene/Object.h"

#include <unordered_map>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Str.h"
#include "engine/scene/Hooks.h"
#include "engine/scene/Reflection.h"
#include "engine/scene/Scene.h"

/// Makes the deep copy: first the whole tree, then the fields, so that references can be led into it.
class ObjectCopier final : CopyMap {
public:
  Object* CopyAsleep(const Object& original, Object* parent) {
    // Until it is linked below, the copy is a root of the scene. Were it hung under a parent
    // inside the original from the start, CopyTree would come upon the copy among the children it
    // is still walking.
    Object* copy = CopyTree(original, nullptr);
    for (const auto& [from, to] : components) from->Class().Copy(to, from, *this);
    // Linked last, for the parent may lie inside the original.
    if (parent) copy->Link(parent);
    return copy;
  }

private:
  // Copies the subtree without running hooks, and notes each pair for the field copy that follows.
  // The template and persistent flags are not carried over, so a copy of a template can become
  // active.
  Object* CopyTree(const Object& original, Object* parent) {
    Object* copy = Object::CreateAsleep(original.name, parent);
    copy->tag = original.tag;
    copy->layer = original.layer;
    copy->activeSelf = original.activeSelf;
    copy->localPosition = original.localPosition;
    copy->localRotation = original.localRotation;
    copy->localScale = original.localScale;
    counterparts[&original] = copy;
    for (const auto& component : original.components) {
      Component* twin = copy->AddAsleep(component->Class());
      twin->enabledSelf = component->enabledSelf;
      twin->place = component->place;
      counterparts[component.get()] = twin;
      components.emplace_back(component.get(), twin);
    }
    for (const Object* child : original.children) {
      // A doomed child gets no counterpart, so references to it still lead to the original.
      if (!child->doomed) CopyTree(*child, copy);
    }
    return copy;
  }

  // Whatever lies outside the copied tree, null included, is returned unchanged.
  Referable* Counterpart(Referable* original) const override {
    const auto found = counterparts.find(original);
    return found == counterparts.end() ? original : found->second;
  }

  std::unordered_map<const Referable*, Referable*> counterparts;
  std::vector<std::pair<const Component*, Component*>> components;
};

namespace {

Object* Named(const std::vector<Object*>& objects, std::string_view name) {
  const auto found = std::ranges::find(objects, name, &Object::name);
  return found == objects.end() ? nullptr : *found;
}

Object* FindInTree(Object& top, std::string_view name) { return top.name == name ? &top : top.FindDescendant(name); }

// Tries the object and its ancestors first. Then it climbs again from the object, looking at each
// level through the direct children before the deeper ones, and turns to the other roots last.
Object* FindNearest(Object& from, std::string_view name, const std::vector<Object*>& otherRoots) {
  for (Object* above = &from; above; above = above->Parent()) {
    if (above->name == name) return above;
  }
  const Object* searched = nullptr;
  // The branch just climbed out of has been searched already and is skipped. After the loop this
  // is the topmost ancestor, which the last loop skips among the roots.
  for (Object* above = &from; above; searched = above, above = above->Parent()) {
    if (Object* child = Named(above->Children(), name)) return child;
    for (Object* child : above->Children()) {
      if (Object* found = child == searched ? nullptr : child->FindDescendant(name)) return found;
    }
  }
  for (Object* root : otherRoots) {
    if (Object* found = root == searched ? nullptr : FindInTree(*root, name)) return found;
  }
  return nullptr;
}

/// Depth first, parents before children, until `visit` answers true.
template <class Visit>
bool Walk(const Object& top, bool includeInactive, const Visit& visit) {
  // The top is visited whatever its state; a child that is switched off hides its whole subtree
  // unless inactive ones are included. The children are walked in place, so a visitor must not add
  // or remove any.
  if (visit(top)) return true;
  for (const Object* child : top.Children()) {
    if ((includeInactive || child->IsActiveSelf()) && Walk(*child, includeInactive, visit)) return true;
  }
  return false;
}

}  // namespace

Object::~Object() = default;

Object* Object::CreateAsleep(std::string name, Object* parent) {
  // The constructor is private and out of reach of make_unique; a local class may use it and has a
  // public one of its own.
  struct Constructible : Object {};
  Object* object = Scene::Adopt(std::make_unique<Constructible>());
  object->name = std::move(name);
  object->parent = parent;
  object->layer = parent ? parent->layer : 0;
  (parent ? parent->children : Scene::MutableRoots()).push_back(object);
  return object;
}

Object* Object::Create(std::string name, Object* parent) {
  Object* object = CreateAsleep(std::move(name), parent);
  object->RefreshActive();
  return object;
}

Object* Object::Clone(Object* newParent) const {
  Object* copy = ObjectCopier().CopyAsleep(*this, newParent);
  copy->RefreshActive();
  return copy;
}

Object* Object::Clone(Vec3 position, Quat rotation, Object* newParent) const {
  Object* copy = ObjectCopier().CopyAsleep(*this, newParent);
  copy->SetPosition(position);
  copy->SetRotation(rotation);
  copy->RefreshActive();
  return copy;
}

void Object::Destroy(float afterSeconds) { Scene::Doom(*this, afterSeconds); }

// Only the root of the moment is marked; moving this object under another root later does not take
// the mark along.
void Object::KeepAcrossScenes() { Root()->persistent = true; }

void Object::SetActive(bool on) {
  if (activeSelf == on) return;
  activeSelf = on;
  RefreshActive();
}

void Object::RefreshActive() { RefreshActive({this}); }

// The flags of the whole tree change before any hook runs, and each hook looks at the flags again, so a
// hook may switch any object, its own included.
void Object::RefreshActive(const std::vector<Object*>& tops) {
  std::vector<Component*> affected;
  for (Object* top : tops) top->SpreadActive(affected);
  // Two passes, so that OnCreated has been called on the affected components before the second
  // pass enables the first of them. A component that a hook has put to sleep meanwhile is skipped
  // by Create.
  for (Component* component : affected) Hooks::Create(*component);
  for (Component* component : affected) Hooks::Reconcile(*component);
}

void Object::SpreadActive(std::vector<Component*>& affected) {
  // A root counts as having an active parent unless it is a template. Switching on a child of an
  // inactive parent therefore changes nothing yet.
  const bool nowActive = activeSelf && (parent ? parent->active : !isTemplate);
  // The descendants depend on this flag and their own switches, so if it stays the same the walk
  // can end here.
  if (active == nowActive) return;
  active = nowActive;
  for (const auto& component : components) {
    if (!active) component->StopAllTasks();
    affected.push_back(component.get());
  }
  for (Object* child : children) child->SpreadActive(affected);
}

void Object::SetLayer(int index) {
  if (layer == index) return;
  layer = index;
  // Colliders take their layer when they take their placement.
  NotifyMoved();
}

void Object::SetLayerOfTree(int index) {
  for (Object* each : Subtree(true)) each->SetLayer(index);
}

Object* Object::Root() { return parent ? parent->Root() : this; }
Object* Object::Child(int index) const { return index >= 0 && index < ChildCount() ? children[index] : nullptr; }
bool Object::IsInside(const Object* ancestor) const {
  return this == ancestor || (parent && parent->IsInside(ancestor));
}
std::string Object::Path() const { return parent ? parent->Path() + "/" + name : name; }

void Object::Unlink() {
  std::vector<Object*>& siblings = parent ? parent->children : Scene::MutableRoots();
  // The newest are the likeliest to go.
  const auto self = std::find(siblings.rbegin(), siblings.rend(), this);
  // The base of a reverse iterator lies one past its element: in a, b, c the base for b points at
  // c, and one less is b.
  if (self != siblings.rend()) siblings.erase(self.base() - 1);
  parent = nullptr;
}

void Object::Link(Object* newParent) {
  // Checked before anything changes, so a refused move leaves the tree as it was. IsInside holds
  // for the object itself too, which rules out being its own parent.
  if (newParent && newParent->IsInside(this)) throw std::logic_error(Path() + " cannot become its own descendant");
  Unlink();
  parent = newParent;
  (parent ? parent->children : Scene::MutableRoots()).push_back(this);
  MarkMoved();
}

void Object::Attach(Object* newParent) {
  Link(newParent);
  RefreshActive();
}

void Object::SetParent(Object* newParent) {
  // Read before linking, because afterwards these would be worked out from the new parent.
  const Vec3 position = Position(), scale = WorldScale();
  const Quat rotation = Rotation();
  Link(newParent);
  SetPosition(position);
  SetRotation(rotation);
  const Vec3 above = parent ? parent->WorldScale() : kOne;
  // Dividing by the parent's scale keeps the size in the world: 2 under a parent of 4 becomes a
  // local 0.5. If an axis above is zero there is no such value, and the local scale stays as it
  // is.
  if (above.x * above.y * above.z != 0) SetLocalScale(scale / above);
  // Hooks run last, so they see the final placement.
  RefreshActive();
}

Object* Object::Find(std::string_view path) {
  const std::vector<Object*> none;
  // Inside a template the scene's roots are hidden, so neither a leading "/" nor the outward
  // search can leave it.
  const std::vector<Object*>& roots = Root()->isTemplate ? none : Scene::MutableRoots();
  const bool fromRoots = path.starts_with('/');
  Object* at = this;
  bool first = true;
  for (const std::string& step : Str::Words(path, "/")) {
    // The exchange stands first in the condition so that the flag is cleared by the first step,
    // whatever kind of path it is.
    if (std::exchange(first, false) && fromRoots) {
      at = Named(roots, step);
    } else if (step.starts_with('~')) {
      at = FindNearest(*at, std::string_view(step).substr(1), roots);
    } else if (step.starts_with('[') && step.ends_with(']')) {
      // The brackets are cut off, so "[2]" asks for child 2. Text that is no number becomes -1,
      // for which Child gives null.
      at = at->Child(Str::ParseInt(step.substr(1, step.size() - 2)).value_or(-1));
    } else if (step != ".") {
      at = step == ".." ? at->parent : Named(at->children, step);
    }
    if (!at) break;
  }
  return at;
}

// Goes depth first: a match deep below the first child wins over the second child itself.
Object* Object::FindDescendant(std::string_view descendantName) {
  for (Object* child : children) {
    if (Object* found = FindInTree(*child, descendantName)) return found;
  }
  return nullptr;
}

std::vector<Object*> Object::Subtree(bool includeInactive) {
  std::vector<Object*> all;
  Walk(*this, includeInactive, [&](const Object& each) {
    all.push_back(const_cast<Object*>(&each));
    return false;
  });
  return all;
}

// Runs no hook. The caller must reconcile the component, or refresh the object's active state,
// before it comes to life.
Component* Object::AddAsleep(const ClassInfo& type) {
  Component* component = components.emplace_back(type.create()).get();
  component->object = this;
  component->classInfo = &type;
  return component;
}

Component* Object::AddComponent(const std::type_info& type) {
  Component* component = AddAsleep(ClassInfo::Of(type));
  // On an active object this runs OnCreated and then OnEnabled. On an inactive one it does
  // nothing, and the component is picked up when SpreadActive reaches the object.
  Hooks::Reconcile(*component);
  return component;
}

Component* Object::FindComponent(Test test) const {
  for (const auto& component : components) {
    if (test(component.get())) return component.get();
  }
  return nullptr;
}

Component& Object::RequireComponent(Test test, const std::type_info& type) const {
  if (Component* component = FindComponent(test)) return *component;
  throw ContentError(fmt::format("{} has no {}", Path(), Reflection::TypeName(type)));
}

Component* Object::FindInParents(Test test) const {
  Component* own = FindComponent(test);
  return own || !parent ? own : parent->FindInParents(test);
}

Component* Object::FindInChildren(Test test, bool includeInactive) const {
  Component* found = nullptr;
  // Each visit overwrites the result, so a walk without a match ends with null.
  Walk(*this, includeInactive, [&](const Object& each) { return (found = each.FindComponent(test)) != nullptr; });
  return found;
}

std::vector<Component*> Object::CollectInChildren(Test test, bool includeInactive) const {
  std::vector<Component*> found;
  Walk(*this, includeInactive, [&](const Object& each) {
    for (const auto& component : each.components) {
      if (test(component.get())) found.push_back(component.get());
    }
    return false;
  });
  return found;
}

// Once begun, delivery reaches every receiver, even if an earlier one hides the object: a close button
// must still do the rest of its work.
bool Object::Send(std::string_view message, const Argument& argument) {
  if (!active) return false;
  bool taken = false;
  // Components added by a receiver lie beyond the fixed count and do not get this message.
  for (size_t i = 0, count = components.size(); i < count; ++i) {
    Component& component = *components[i];
    const MessageInfo* receiver = component.Class().FindMessage(message);
    if (!receiver || component.destroyed) continue;
    // Set before delivery, so a receiver that fails still counts as having taken the message.
    taken = true;
    try {
      // A message sent from another component's OnCreated can arrive before this one's turn, so
      // its own OnCreated is run first.
      Hooks::Create(component);
      // A refused argument is thrown so that it is reported in the same way as a failing receiver.
      if (!receiver->deliver(*receiver, component, argument)) throw std::logic_error("the argument does not suit it");
    } catch (const std::exception& problem) {
      component.ReportProblem(fmt::format("{}: {}", message, problem.what()));
    }
  }
  return taken;
}

void Object::SendRequired(std::string_view message, const Argument& argument) {
  if (active && !Send(message, argument)) Log::Error("{} has no receiver for \"{}\"", Path(), message);
}

bool Object::Broadcast(std::string_view message, const Argument& argument) {
  bool taken = false;
  // The list is complete before the first delivery, so receivers may rearrange the tree. Send
  // checks the active flag each time, so an object hidden by an earlier one gets nothing.
  for (Object* each : Subtree()) taken |= each->Send(message, argument);
  return taken;
}

bool Object::Understands(std::string_view message) const {
  // Looks only at the classes: unlike Send, it also counts inactive objects and destroyed
  // components.
  return std::ranges::any_of(components, [&](const auto& each) { return each->Class().FindMessage(message); });
}

void SetActive(Object* object, bool on) {
  if (object) object->SetActive(on);
}

void SetActive(Component* component, bool on) {
  if (component) component->object->SetActive(on);
}
