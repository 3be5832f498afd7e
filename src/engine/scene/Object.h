#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/scene/Argument.h"
#include "engine/scene/Component.h"

/// A named node of the scene tree: a placement, children in a stable order, and the components that
/// give it looks and behaviour. The scene owns it; see `Ref` for how to hold on to one.
class Object : public Referable {
public:
  std::string name;
  std::string tag;

  // Making and destroying.

  /// An empty, active object at its parent's origin, on its parent's layer.
  static Object* Create(std::string name, Object* parent = nullptr);
  /// A deep copy of this template or live object, with its name, local placement and own active state.
  /// Registered fields are copied, and references into the original now lead into the copy.
  /// `OnCreated` and `OnEnabled` have run when this returns, if the copy is active.
  Object* Clone(Object* parent = nullptr) const;
  /// The same, placed in the world before any hook runs.
  Object* Clone(Vec3 position, Quat rotation = kNoRotation, Object* parent = nullptr) const;
  /// With all below it, late in this frame or in the first one after some scaled seconds.
  void Destroy(float afterSeconds = 0);
  /// Destruction is due in this frame.
  bool IsDoomed() const { return doomed; }
  /// Lets the root of this object outlive scene loads.
  void KeepAcrossScenes();

  // Active state. Hooks run at once, for the descendants too.

  void SetActive(bool on);
  bool IsActiveSelf() const { return activeSelf; }
  /// It and all its ancestors are switched on.
  bool IsActive() const { return active; }

  int Layer() const { return layer; }
  void SetLayer(int index);
  void SetLayerOfTree(int index);

  // The tree.

  Object* Parent() const { return parent; }
  Object* Root();
  /// Walk a copy of this if the loop may add or move children.
  const std::vector<Object*>& Children() const { return children; }
  int ChildCount() const { return int(children.size()); }
  /// Null when there is no such child.
  Object* Child(int index) const;
  /// Becomes the last child, keeping its placement in the world. Null makes it a root.
  void SetParent(Object* newParent);
  /// Becomes the last child, keeping its local placement.
  void Attach(Object* newParent);
  /// True for the object itself too.
  bool IsInside(const Object* ancestor) const;
  /// Follows "Body/Name", "../Other", "Rows/[2]" or ".", through inactive objects too. A leading "/" starts at the
  /// roots, and a leading "~Name" at the nearest object of that name: an ancestor, or else the first
  /// one below this object, below its parent, and so on outward.
  Object* Find(std::string_view path);
  /// The first object of that name at any depth below, active or not.
  Object* FindDescendant(std::string_view descendantName);
  /// This object and all below it, parents first.
  std::vector<Object*> Subtree(bool includeInactive = false);
  /// "Root/Child/Name"
  std::string Path() const;

  // Placement relative to the parent.

  Vec3 LocalPosition() const { return localPosition; }
  Quat LocalRotation() const { return localRotation; }
  Vec3 LocalEuler() const { return ToEuler(localRotation); }
  Vec3 LocalScale() const { return localScale; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalEuler(Vec3 pitchYawRoll) { SetLocalRotation(Euler(pitchYawRoll)); }
  void SetLocalScale(Vec3 scale);

  // Placement in the world.

  Vec3 Position() const;
  Quat Rotation() const;
  Vec3 EulerAngles() const { return ToEuler(Rotation()); }
  /// The product of the local scales up to the root.
  Vec3 WorldScale() const;
  const Mat4& WorldMatrix() const;
  Vec3 Forward() const;
  Vec3 Right() const;
  Vec3 Up() const;
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetEulerAngles(Vec3 pitchYawRoll) { SetRotation(Euler(pitchYawRoll)); }
  /// Along the world's axes.
  void Move(Vec3 offset);
  /// About its own axes.
  void Rotate(float pitch, float yaw, float roll);
  void RotateInWorld(Vec3 axis, float degrees);
  void LookAt(Vec3 target, Vec3 up = kUp);
  Vec3 ToWorld(Vec3 localPoint) const;
  Vec3 ToLocal(Vec3 worldPoint) const;

  // Components. A search finds derived classes too, and gives null when there is none.

  /// On an active object its `OnCreated` and `OnEnabled` run at once.
  template <class T>
  T* Add() {
    return static_cast<T*>(AddComponent(typeid(T)));
  }
  template <class T>
  T* Get() const {
    return static_cast<T*>(FindComponent(Is<T>));
  }
  /// Where its absence would be a fault of the content: ends the running hook with an error.
  template <class T>
  T& Require() const {
    return static_cast<T&>(RequireComponent(Is<T>, typeid(T)));
  }
  /// Starts with this object.
  template <class T>
  T* GetInParents() const {
    return static_cast<T*>(FindInParents(Is<T>));
  }
  /// Starts with this object, whatever its state; below it, skips what is switched off.
  template <class T>
  T* GetInChildren(bool includeInactive = false) const {
    return static_cast<T*>(FindInChildren(Is<T>, includeInactive));
  }
  template <class T>
  std::vector<T*> GetAllInChildren(bool includeInactive = false) const {
    return Downcast<T>(CollectInChildren(Is<T>, includeInactive));
  }
  const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

  // Messages by name, to the methods that components list in MESSAGES. An inactive object gets none.

  /// Tells whether any component of this object took it.
  bool Send(std::string_view message, const Argument& argument = {});
  /// Logs an error when an active object has no receiver.
  void SendRequired(std::string_view message, const Argument& argument = {});
  /// To this object and its active descendants.
  bool Broadcast(std::string_view message, const Argument& argument = {});
  bool Understands(std::string_view message) const;

  ~Object() override;

private:
  friend class Component;
  friend class Scene;
  friend class SceneFile;
  friend class Templates;
  friend class ObjectCopier;
  using Test = bool (*)(const Component*);

  template <class T>
  static bool Is(const Component* component) {
    return dynamic_cast<const T*>(component);
  }
  template <class T>
  static std::vector<T*> Downcast(const std::vector<Component*>& found) {
    std::vector<T*> typed;
    for (Component* component : found) typed.push_back(static_cast<T*>(component));
    return typed;
  }

  Object() = default;
  /// Linked into the tree but asleep: no hook runs until `RefreshActive`.
  static Object* CreateAsleep(std::string name, Object* parent);
  void Link(Object* newParent);
  void Unlink();
  void RefreshActive();
  static void RefreshActive(const std::vector<Object*>& tops);
  void SpreadActive(std::vector<Component*>& affected);
  void MarkMoved();
  void NotifyMoved();
  void RefreshWorld() const;

  Component* AddComponent(const std::type_info& type);
  Component* AddAsleep(const ClassInfo& type);
  Component* FindComponent(Test test) const;
  Component& RequireComponent(Test test, const std::type_info& type) const;
  Component* FindInParents(Test test) const;
  Component* FindInChildren(Test test, bool includeInactive) const;
  std::vector<Component*> CollectInChildren(Test test, bool includeInactive) const;

  Object* parent = nullptr;
  std::vector<Object*> children;
  std::vector<std::unique_ptr<Component>> components;
  size_t storeIndex = 0;

  Vec3 localPosition;
  Quat localRotation;
  Vec3 localScale = kOne;
  mutable Mat4 worldMatrix;
  mutable Quat worldRotation;
  mutable bool worldStale = true;

  int layer = 0;
  bool activeSelf = true;
  bool active = false;
  bool doomed = false;
  bool persistent = false;
  bool isTemplate = false;  ///< A root that lies outside the scene.
  bool movementWatched = false;
};

/// Switches an optional object: does nothing for null.
void SetActive(Object* object, bool on);
/// The same, for the object of an optional component.
void SetActive(Component* component, bool on);
