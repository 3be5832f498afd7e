/*
 * Keeps one tree of bounds for each layer and answers which colliders may reach into a region.
 * Changes only queue serials; `Refresh` then measures those shapes, finds their bodies and places
 * them in the trees. Colliders, leaves and `tangible` hold plain pointers to the entries, which
 * stay good until `Remove` because the map never moves its elements.
 */
#include "engine/physics/ColliderIndex.h"

#include "engine/Engine.h"
#include "engine/physics/Bullet.h"

namespace {

/// A body's colliders may move this far before their places in the tree must change.
constexpr float kBodySlack = 1;
/// Covers the rounding between a flat collider and a ray that just reaches it.
constexpr float kStillSlack = 0.001f;

btDbvtVolume ToVolume(const Bounds& bounds) { return btDbvtVolume::FromMM(ToBullet(bounds.min), ToBullet(bounds.max)); }

struct Collector : btDbvt::ICollide {
  explicit Collector(std::vector<IndexedCollider*>& found) : found(found) {}
  using ICollide::Process;
  void Process(const btDbvtNode* leaf) override { found.push_back(static_cast<IndexedCollider*>(leaf->data)); }

  std::vector<IndexedCollider*>& found;
};

}  // namespace

ColliderIndex& ColliderIndex::Shared() {
  static ColliderIndex index;
  return index;
}

Shape ColliderIndex::ShapeOf(const Collider& collider) {
  Shape shape;
  Measure(collider, shape);
  return shape;
}

void ColliderIndex::Measure(const Collider& collider, Shape& shape) {
  shape.position = collider.object->ToWorld(collider.center);
  shape.rotation = collider.object->Rotation();
  collider.Outline(shape);
}

void ColliderIndex::Add(Collider& collider) {
  ++lastSerial;
  collider.indexed = &(entries[lastSerial] = {.collider = &collider, .serial = lastSerial});
  MarkStale(collider);
}

void ColliderIndex::Remove(Collider& collider) {
  const int serial = collider.indexed->serial;
  // Must come before the entry is erased, as the leaf and `tangible` still point to it.
  Unplace(*collider.indexed);
  collider.indexed = nullptr;
  entries.erase(serial);
}

void ColliderIndex::MarkStale(Collider& collider) {
  // The flag queues a collider once, however often it changes before the next refresh. A disabled
  // one has no entry, and is marked when it is enabled again.
  if (!collider.indexed || collider.indexed->stale) return;
  collider.indexed->stale = true;
  staleSerials.push_back(collider.indexed->serial);
}

void ColliderIndex::Add(Body& body) {
  bodies.push_back(&body);
  bodyOfObject[body.object] = &body;
  MarkCollidersStale(body);
}

void ColliderIndex::Remove(Body& body) {
  std::erase(bodies, &body);
  bodyOfObject.erase(body.object);
  // The colliders below may now belong to a body further up, or to none.
  MarkCollidersStale(body);
}

void ColliderIndex::MarkCollidersStale(const Body& body) {
  for (Collider* collider : body.object->GetAllInChildren<Collider>()) MarkStale(*collider);
}

void ColliderIndex::Refresh() {
  // A collider removed after it was marked leaves its serial here. Serials only count up, so the
  // lookup finds nothing and passes on.
  for (const int serial : staleSerials)
    if (const auto entry = entries.find(serial); entry != entries.end()) Update(entry->second);
  staleSerials.clear();
}

void ColliderIndex::Update(IndexedCollider& entry) {
  const Object& object = *entry.collider->object;
  Measure(*entry.collider, entry.shape);
  entry.body = BodyOf(&object);
  entry.stale = false;

  const Bounds bounds = entry.shape.WorldBounds();
  const bool isSomewhere = IsFinite(bounds.min) && IsFinite(bounds.max);
  // Unplacing looks up the tree by the old layer, so it has to happen before `layer` is set. A
  // collider with infinite or undefined bounds stays out of the trees until a later change gives
  // it finite ones.
  if (entry.layer != object.Layer() || !isSomewhere) Unplace(entry);
  if (!isSomewhere) return;

  entry.layer = object.Layer();
  btDbvt& tree = treeOfLayer[entry.layer];
  btDbvtVolume volume = ToVolume(bounds);
  const float slack = entry.body ? kBodySlack : kStillSlack;
  if (entry.leaf) {
    // Does nothing while the new bounds still fit in the leaf's widened volume; otherwise the leaf
    // is widened by the slack again and moved.
    tree.update(entry.leaf, volume, slack);
    return;
  }
  volume.Expand({slack, slack, slack});
  entry.leaf = tree.insert(volume, &entry);
  if (!Layers::ContactMask(entry.layer).IsEmpty()) tangible[entry.serial] = &entry;
}

void ColliderIndex::Unplace(IndexedCollider& entry) {
  if (entry.leaf) treeOfLayer[entry.layer].remove(entry.leaf);
  entry.leaf = nullptr;
  tangible.erase(entry.serial);
}

Body* ColliderIndex::BodyOf(const Object* object) const {
  for (; object; object = object->Parent())
    if (const auto body = bodyOfObject.find(object); body != bodyOfObject.end()) return body->second;
  return nullptr;
}

const std::vector<IndexedCollider*>& ColliderIndex::Near(const Bounds& region, LayerMask layers) {
  found.clear();
  Collector collector(found);
  for (int layer = 0; layer < int(treeOfLayer.size()); ++layer) {
    const btDbvt& tree = treeOfLayer[layer];
    if (layers.Has(layer) && tree.m_root) tree.collideTV(tree.m_root, ToVolume(region), collector);
  }
  // The order in a tree depends on how it was built up; sorting makes the results repeatable.
  std::ranges::sort(found, {}, &IndexedCollider::serial);
  return found;
}

Bounds SweptBounds(const Bounds& start, Vec3 travel) {
  // Only the side that the box moves towards is pushed out: a travel of (3, 0, -2) adds 3 to the
  // maximum x and takes 2 from the minimum z.
  return {start.min + glm::min(travel, kZero), start.max + glm::max(travel, kZero)};
}
