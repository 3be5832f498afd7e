#pragma once

#include <memory>
#include <optional>

#include "engine/physics/Physics.h"

class btCollisionShape;
class TriangleTree;

/// A collider's shape, measured in world units and placed in the world. What is dear to build is built
/// when first needed, and kept for as long as the form stays the same.
class Shape {
public:
  enum class Kind { box, sphere, mesh };

  struct Form {
    Kind kind = Kind::box;
    /// A box's half size, or a mesh's scale.
    Vec3 extent;
    float radius = 0;
    std::shared_ptr<const Mesh> mesh;
    int meshRevision = 0;

    bool operator==(const Form&) const = default;
  };

  Vec3 position;
  Quat rotation;

  void SetForm(const Form& newForm);
  const Form& GetForm() const { return form; }
  Bounds WorldBounds() const;

  /// Where a sphere that travels along the ray first touches; at distance 0 if it does from the start.
  /// Leaves the hit's collider and object empty.
  std::optional<RayHit> Sweep(const Ray& ray, float radius, float maxDistance) const;
  bool Overlaps(const Shape& other) const;
  /// For Bullet's solver; empty for a mesh without triangles.
  std::shared_ptr<btCollisionShape> Solid() const;

private:
  bool IsMesh() const { return form.kind == Kind::mesh; }
  std::shared_ptr<btCollisionShape> BuildSolid() const;
  TriangleTree* Triangles() const;

  Form form;
  mutable std::shared_ptr<btCollisionShape> solid;
  mutable std::shared_ptr<TriangleTree> triangles;
};
