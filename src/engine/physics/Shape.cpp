/*
 * Measures shapes: their bounds, where a moving sphere first touches them, and whether two
 * overlap. A sweep is turned into the shape's own space, where `Approach` walks the sphere up to a
 * box, a sphere or each triangle in question, and the hit is turned back. Overlap is a sweep of no
 * length if either shape is a sphere, and Bullet's pair test otherwise. The triangle tree and
 * Bullet's shapes are built on demand, and dropped when the form changes.
 */
#include "engine/physics/Shape.h"

#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>
#include <btBulletCollisionCommon.h>

#include "engine/Engine.h"
#include "engine/physics/Bullet.h"
#include "engine/render/Mesh.h"

/// A mesh's triangles, scaled, with Bullet's search tree over them.
class TriangleTree {
public:
  TriangleTree(const Mesh& mesh, Vec3 scale) {
    for (const Vec3& vertex : mesh.vertices) vertices.push_back(vertex * scale);
    for (const std::vector<int>& submesh : mesh.submeshes)
      indices.insert(indices.end(), submesh.begin(), submesh.end());
    // Bullet keeps these pointers and copies nothing, so both vectors must be complete by now and
    // stay unchanged. They are declared before `arrays` and `shape`, and so outlive them.
    arrays.emplace(int(indices.size() / 3), indices.data(), 3 * sizeof(int), int(vertices.size()), &vertices[0].x,
                   sizeof(Vec3));
    shape.emplace(&*arrays, true);
  }

  std::vector<Vec3> vertices;
  std::vector<int> indices;
  std::optional<btTriangleIndexVertexArray> arrays;
  std::optional<btBvhTriangleMeshShape> shape;
};

namespace {

/// Bullet's boxes cannot be quite flat.
constexpr float kThinnestHalfSize = 0.005f;

/// Moves a sphere up to a convex shape, of which it needs only the point nearest to any other. Each
/// stride ends on a plane that has the whole shape behind it, so none can step over the shape.
///
/// Bullet's own casts settle for errors that are larger than the gap between two layers of a screen,
/// and lose spheres as wide as a harbour.
template <class NearestPoint>
std::optional<RayHit> Approach(const Ray& ray, float radius, float maxDistance, NearestPoint nearest) {
  constexpr int kMaxStrides = 24;
  constexpr float kTouchingGap = 2e-5f;
  constexpr float kRoundingPerUnit = 5e-7f;
  Vec3 normal = -ray.direction;
  float distance = 0;
  for (int stride = 0; stride < kMaxStrides && distance <= maxDistance; ++stride) {
    const Vec3 center = ray.origin + ray.direction * distance;
    const Vec3 point = nearest(center);
    const float separation = glm::length(center - point);
    // Rounding grows with the distance: a ray 100 units out is allowed a gap of 7e-5, one at its
    // start 2e-5.
    const float tolerance = kTouchingGap + kRoundingPerUnit * (distance + radius);
    // With almost no separation the direction would be mere rounding noise, so the normal of the
    // stride before is kept, or the reverse of the ray at the start.
    if (separation > tolerance) normal = (center - point) / separation;
    if (separation - radius <= tolerance) return RayHit{.point = point, .normal = normal, .distance = distance};
    const float closing = -glm::dot(normal, ray.direction);
    // The sphere moves along the plane or away from it and can never touch. Written this way, the
    // test also stops on an undefined number.
    if (!(closing > 0)) break;
    // Brings the sphere just up to the plane through the nearest point: 5 above it, with radius 1
    // and falling at 45 degrees, it goes 4 / 0.707 = 5.66.
    distance += (separation - radius) / closing;
  }
  return std::nullopt;
}

struct TriangleSweep : btTriangleCallback {
  TriangleSweep(const Ray& ray, float radius, float reach) : ray(ray), radius(radius), reach(reach) {}

  void processTriangle(btVector3* corners, int, int) override {
    // Measured from the first corner, where floats are finest.
    const Vec3 corner = FromBullet(corners[0]);
    const auto nearest = [&](Vec3 point) {
      btSubSimplexClosestResult result;
      solver.closestPtPointTriangle(ToBullet(point), {0, 0, 0}, corners[1] - corners[0], corners[2] - corners[0],
                                    result);
      return FromBullet(result.m_closestPointOnSimplex);
    };
    const std::optional<RayHit> hit = Approach({ray.origin - corner, ray.direction}, radius, reach, nearest);
    if (!hit) return;
    first = hit;
    first->point += corner;
    // Later triangles now count only if they are no farther than this one.
    reach = hit->distance;
    // A sphere may strike an edge or a corner, where the direction to its centre is the right
    // normal. A ray takes the normal of the face, turned against the ray whichever way the
    // triangle is wound.
    if (radius > 0) return;
    const Vec3 face = Normalize(FromBullet((corners[1] - corners[0]).cross(corners[2] - corners[0])));
    first->normal = face * -Sign(Dot(face, ray.direction));
  }

  Ray ray;
  float radius;
  float reach;
  std::optional<RayHit> first;
  btVoronoiSimplexSolver solver;
};

std::optional<RayHit> SweepTriangles(btBvhTriangleMeshShape& mesh, const Ray& ray, float radius, float maxDistance) {
  TriangleSweep sweep(ray, radius, maxDistance);
  const btVector3 from = ToBullet(ray.origin);
  const btVector3 extent(radius, radius, radius);
  // A cast of no length has no direction to follow through the tree, so the triangles in the box
  // around the sphere are looked up instead.
  if (maxDistance > 0)
    mesh.performConvexcast(&sweep, from, ToBullet(ray.At(maxDistance)), -extent, extent);
  else
    mesh.processAllTriangles(&sweep, from - extent, from + extent);
  return sweep.first;
}

/// A box is a core without a skin; a sphere is a skin around a point.
std::optional<RayHit> SweepRounded(const Shape::Form& form, const Ray& ray, float radius, float maxDistance) {
  const auto nearest = [&](Vec3 point) { return glm::clamp(point, -form.extent, form.extent); };
  std::optional<RayHit> hit = Approach(ray, radius + form.radius, maxDistance, nearest);
  // For a sphere the point found is its centre, and this takes it out to the surface. A box has
  // radius 0 and keeps its point.
  if (hit) hit->point += hit->normal * form.radius;
  return hit;
}

struct OverlapTest : btCollisionWorld::ContactResultCallback {
  btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                           const btCollisionObjectWrapper*, int, int) override {
    // Bullet also reports points that are close but still apart, with a positive distance.
    overlap |= point.getDistance() <= 0;
    return 0;
  }

  bool overlap = false;
};

bool SolidsOverlap(const Shape& a, const Shape& b) {
  static btDefaultCollisionConfiguration configuration(SmallPools());
  static btCollisionDispatcher dispatcher(&configuration);
  // Holds no objects; it only lends its dispatcher to the pair test, which needs no broadphase.
  static btCollisionWorld emptyWorld(&dispatcher, nullptr, &configuration);
  if (!a.Solid() || !b.Solid()) return false;

  btCollisionObject first, second;
  first.setCollisionShape(a.Solid().get());
  first.setWorldTransform(ToBullet(a.position, a.rotation));
  second.setCollisionShape(b.Solid().get());
  second.setWorldTransform(ToBullet(b.position, b.rotation));
  OverlapTest test;
  emptyWorld.contactPairTest(&first, &second, test);
  return test.overlap;
}

}  // namespace

void Shape::SetForm(const Form& newForm) {
  // Position and rotation are not part of the form, so a collider that merely moves keeps what was
  // built for it.
  if (form == newForm) return;
  form = newForm;
  solid = nullptr;
  triangles = nullptr;
}

Bounds Shape::WorldBounds() const {
  Vec3 center = position;
  Vec3 half = form.extent;
  if (IsMesh()) {
    const Bounds local = form.mesh ? form.mesh->bounds : Bounds{};
    center += rotation * (local.Center() * form.extent);
    half = glm::abs(local.Size() * form.extent) / 2.0f;
  }
  const glm::mat3 axes = glm::mat3_cast(rotation);
  // Each column is one of the shape's axes in the world, and their absolute parts add up to the
  // box around the turned shape: half sizes (2, 1, 1) turned 90 degrees about y reach (1, 1, 2).
  const Vec3 reach = glm::abs(axes[0]) * half.x + glm::abs(axes[1]) * half.y + glm::abs(axes[2]) * half.z + form.radius;
  return {center - reach, center + reach};
}

std::optional<RayHit> Shape::Sweep(const Ray& ray, float radius, float maxDistance) const {
  const Quat toLocal = glm::conjugate(rotation);
  const Ray local{toLocal * (ray.origin - position), toLocal * ray.direction};
  std::optional<RayHit> hit;
  if (!IsMesh())
    hit = SweepRounded(form, local, radius, maxDistance);
  else if (TriangleTree* tree = Triangles())
    hit = SweepTriangles(*tree->shape, local, radius, maxDistance);
  if (hit) {
    // The distance needs no such change: scale is already in the form, and turning keeps lengths.
    hit->point = position + rotation * hit->point;
    hit->normal = rotation * hit->normal;
  }
  return hit;
}

bool Shape::Overlaps(const Shape& other) const {
  // With a longest distance of 0, only the starting place is tested: any stride forward ends the
  // search.
  if (form.kind == Kind::sphere) return other.Sweep({position}, form.radius, 0).has_value();
  if (other.form.kind == Kind::sphere) return other.Overlaps(*this);
  return WorldBounds().Intersects(other.WorldBounds()) && SolidsOverlap(*this, other);
}

std::shared_ptr<btCollisionShape> Shape::Solid() const {
  if (!solid) solid = BuildSolid();
  return solid;
}

std::shared_ptr<btCollisionShape> Shape::BuildSolid() const {
  if (IsMesh() && !Triangles()) return nullptr;
  switch (form.kind) {
    // Only Bullet sees the thickened box; sweeps and bounds keep the true size.
    case Kind::box: return std::make_shared<btBoxShape>(ToBullet(glm::max(form.extent, kThinnestHalfSize)));
    case Kind::sphere: return std::make_shared<btSphereShape>(form.radius);
    case Kind::mesh: break;
  }
  // Points to the shape but shares ownership of the whole tree, so the vertices that Bullet reads
  // live as long as the shape is held.
  return {triangles, &*triangles->shape};
}

TriangleTree* Shape::Triangles() const {
  if (!triangles && form.mesh && form.mesh->TriangleCount() > 0)
    triangles = std::make_shared<TriangleTree>(*form.mesh, form.extent);
  return triangles.get();
}
