#pragma once

#include <memory>

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

template <class T>
struct Describe;
class Shape;

/// The shape that casts and bodies meet, in its object's space and on its object's layer; `layers.xml`
/// says which layers meet. It belongs to the nearest `Body` on or above its object, or else stands still.
class Collider : public Component {
public:
  /// A trigger stops nothing. It and whatever enters it get `OnTriggerEnter`, if one of the two has a
  /// body. A sphere trigger on a flying body misses nothing on its way, however thin.
  bool trigger = false;

  Vec3 Center() const { return center; }
  void SetCenter(Vec3 localCenter);
  /// Right also while the collider is switched off.
  Bounds WorldBounds() const;

protected:
  void ShapeChanged();

private:
  friend struct Describe<Collider>;
  friend class ColliderIndex;

  /// Its shape in the world as it is now.
  virtual void Outline(Shape& shape) const = 0;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnMoved() override { ShapeChanged(); }

  Vec3 center;
  struct IndexedCollider* indexed = nullptr;
};

/// It may be flat, as a button's is.
class BoxCollider : public Collider {
public:
  Vec3 Size() const { return size; }
  void SetSize(Vec3 localSize);

private:
  friend struct Describe<BoxCollider>;
  void Outline(Shape& shape) const override;

  Vec3 size = kOne;
};

/// It grows with the largest of its object's scales.
class SphereCollider : public Collider {
public:
  float Radius() const { return radius; }

private:
  friend struct Describe<SphereCollider>;
  void Outline(Shape& shape) const override;

  float radius = 0.5f;
};

/// The triangles of a mesh, for land and buildings. Without a mesh it meets nothing.
class MeshCollider : public Collider {
public:
  /// Call it again after changing the mesh.
  void SetMesh(std::shared_ptr<Mesh> newMesh);

private:
  friend struct Describe<MeshCollider>;
  void Outline(Shape& shape) const override;

  std::shared_ptr<Mesh> mesh;
  /// Counts the calls of `SetMesh`.
  int revision = 0;
};
