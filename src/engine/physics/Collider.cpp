/*
 * Turns collider components into the forms that physics measures. Setters and movement only mark
 * the collider stale in the shared index, which calls `Outline` at its next refresh; `WorldBounds`
 * measures afresh, so it needs no index entry.
 */
#include "engine/physics/Collider.h"

#include "engine/Engine.h"
#include "engine/physics/ColliderIndex.h"
#include "engine/render/Mesh.h"

RECORD(Collider, FIELDS(trigger, center));
COMPONENT(BoxCollider, BASE(Collider), FIELDS(size));
COMPONENT(SphereCollider, BASE(Collider), FIELDS(radius));
COMPONENT(MeshCollider, BASE(Collider), FIELDS(mesh));

void Collider::SetCenter(Vec3 localCenter) {
  center = localCenter;
  ShapeChanged();
}

Bounds Collider::WorldBounds() const { return ColliderIndex::ShapeOf(*this).WorldBounds(); }

void Collider::ShapeChanged() { ColliderIndex::Shared().MarkStale(*this); }

void Collider::OnEnabled() {
  WatchMovement();
  ColliderIndex::Shared().Add(*this);
}

void Collider::OnDisabled() { ColliderIndex::Shared().Remove(*this); }

void BoxCollider::SetSize(Vec3 localSize) {
  size = localSize;
  ShapeChanged();
}

void BoxCollider::Outline(Shape& shape) const {
  // The absolute value keeps the half size positive on a mirrored object: size 2 at scale -3 gives
  // 3.
  shape.SetForm({.kind = Shape::Kind::box, .extent = glm::abs(size * object->WorldScale()) / 2.0f});
}

void SphereCollider::Outline(Shape& shape) const {
  const Vec3 scale = glm::abs(object->WorldScale());
  shape.SetForm({.kind = Shape::Kind::sphere, .radius = radius * std::max({scale.x, scale.y, scale.z})});
}

void MeshCollider::SetMesh(std::shared_ptr<Mesh> newMesh) {
  mesh = std::move(newMesh);
  // The pointer may be the same while the mesh's contents changed; the new revision makes the form
  // compare unequal, so the triangles are built again.
  ++revision;
  ShapeChanged();
}

void MeshCollider::Outline(Shape& shape) const {
  shape.SetForm({.kind = Shape::Kind::mesh, .extent = object->WorldScale(), .mesh = mesh, .meshRevision = revision});
}
