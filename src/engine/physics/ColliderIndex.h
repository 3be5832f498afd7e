#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <array>
#include <map>
#include <unordered_map>
#include <vector>

#include "engine/physics/Shape.h"

/// An enabled collider as physics last saw it.
struct IndexedCollider {
  Collider* collider = nullptr;
  /// Rises in the order of enabling. It settles ties, so that the same scene always plays out alike.
  int serial = 0;
  Shape shape;
  Body* body = nullptr;
  int layer = 0;
  btDbvtNode* leaf = nullptr;
  bool stale = false;
};

/// Knows where every collider is. A change only marks its collider, and is looked at when the next cast
/// or step needs it; so colliders that stand still, such as those of the screens, cost nothing.
class ColliderIndex {
public:
  static ColliderIndex& Shared();
  static Shape ShapeOf(const Collider& collider);

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void MarkStale(Collider& collider);
  void Add(Body& body);
  void Remove(Body& body);

  /// Catches up with all changes. What follows is as of the last call.
  void Refresh();
  /// Those whose bounds may reach into the region, by serial. Good until the next call.
  const std::vector<IndexedCollider*>& Near(const Bounds& region, LayerMask layers);
  /// Those on layers that meet any other, by serial.
  const std::map<int, IndexedCollider*>& Tangible() const { return tangible; }
  /// In the order of enabling.
  const std::vector<Body*>& Bodies() const { return bodies; }

private:
  static void Measure(const Collider& collider, Shape& shape);
  void Update(IndexedCollider& entry);
  void Unplace(IndexedCollider& entry);
  void MarkCollidersStale(const Body& body);
  Body* BodyOf(const Object* object) const;

  std::unordered_map<int, IndexedCollider> entries;
  std::vector<int> staleSerials;
  std::map<int, IndexedCollider*> tangible;
  std::array<btDbvt, 32> treeOfLayer;
  std::vector<IndexedCollider*> found;
  int lastSerial = 0;

  std::vector<Body*> bodies;
  std::unordered_map<const Object*, Body*> bodyOfObject;
};

/// The region that a box passes through on its way.
Bounds SweptBounds(const Bounds& start, Vec3 travel);
