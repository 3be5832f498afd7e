/*
 * Moves bodies that have solid colliders through Bullet's solver, and tells their objects what
 * they touched. In a step, `Move` first gathers a `Piece` for each free body and for the still
 * colliders around it, then runs the strides, passing velocities to Bullet and back, and only then
 * places the objects. Contacts are kept by pairs of serials, and a look at the step before tells
 * new ones from lasting ones. `ReportContacts` speaks of the latest `Move`. Bodies without a piece
 * fly on their own.
 */
#include "engine/physics/Solids.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <btBulletDynamicsCommon.h>

#include <utility>

#include "engine/Engine.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/ColliderIndex.h"
#include "engine/scene/Hooks.h"

namespace {

// The longest stride of the solver, in seconds: dice need much finer ones than ships.
constexpr float kTumblingStride = 1.0f / 200;
constexpr float kSlidingStride = 1.0f / 25;
constexpr int kMaxStrides = 24;
/// How far around its way a body looks for things that stand still.
constexpr float kLookAround = 1;

/// A collider in Bullet's world.
struct Part {
  Ref<Collider> collider;
  int serial = 0;
  int layer = 0;
  std::shared_ptr<btCollisionShape> shape;

  static Part Of(const IndexedCollider& entry) {
    return {entry.collider, entry.serial, entry.layer, entry.shape.Solid()};
  }
  // A shape keeps its Bullet object until its form changes, so comparing pointers is enough:
  // moving a collider keeps the piece, while resizing it or changing its layer does not. The
  // part's share in the old object keeps its address from being used again.
  bool Is(const IndexedCollider& entry) const { return shape == entry.shape.Solid() && layer == entry.layer; }
};

/// A body with its solid colliders, or one collider that stands still. It is in the world while it lives.
class Piece {
public:
  Piece(btDynamicsWorld& world, Body* body, const std::vector<IndexedCollider*>& entries) : body(body), world(world) {
    LayerMask group;
    for (const IndexedCollider* entry : entries) {
      parts.push_back(Part::Of(*entry));
      if (body) compound.addChildShape(btTransform::getIdentity(), parts.back().shape.get());
      group = group | LayerMask(1u << entry->layer);
      meets = meets | Layers::ContactMask(entry->layer);
    }
    rigid.setCollisionShape(body ? &compound : parts[0].shape.get());
    // Mass 0 makes a still piece static for Bullet. The 1 only marks the other as movable until
    // `ReadBody` sets the body's mass.
    rigid.setMassProps(body ? 1 : 0, {0, 0, 0});
    rigid.setUserPointer(this);
    // Switches off the gyroscopic forces that Bullet turns on by default.
    rigid.setFlags(0);
    // Bullet multiplies these with the body's own.
    rigid.setFriction(1);
    rigid.setRestitution(1);
    // Bullet would otherwise put a slow body to sleep and ignore the velocities set on it later.
    if (body) rigid.setActivationState(DISABLE_DEACTIVATION);
    world.addRigidBody(&rigid, int(group.bits), int(meets.bits));
  }
  // Runs before the members go, so the world never holds a body whose shape is gone.
  ~Piece() { world.removeRigidBody(&rigid); }

  static const Piece& Of(const btCollisionObject* object) {
    return *static_cast<const Piece*>(object->getUserPointer());
  }

  bool IsMadeOf(const std::vector<IndexedCollider*>& entries) const {
    return std::ranges::equal(parts, entries,
                              [](const Part& part, const IndexedCollider* entry) { return part.Is(*entry); });
  }

  /// Takes over what the game has done to the body since the last step.
  void ReadBody(const std::vector<IndexedCollider*>& entries) {
    const Vec3 position = body->object->Position();
    const Quat rotation = body->object->Rotation();
    const Quat toLocal = glm::conjugate(rotation);
    // Children are matched by position in the list, which holds because the piece was either just
    // made from these entries or found equal to them.
    for (int i = 0; const IndexedCollider* entry : entries) {
      const Shape& shape = entry->shape;
      compound.updateChildTransform(i++, ToBullet(toLocal * (shape.position - position), toLocal * shape.rotation),
                                    false);
    }
    compound.recalculateLocalAabb();

    btVector3 inertia;
    // Depends on where the children are, so it comes after they are placed.
    compound.calculateLocalInertia(body->mass, inertia);
    rigid.setMassProps(body->mass, inertia);
    rigid.setCenterOfMassTransform(ToBullet(position, rotation));
    // Keeps pushes from the solver from lifting or sinking the body; `Accelerate` only clears the
    // velocity that it had before.
    rigid.setLinearFactor({1, body->freezeHeight ? 0.0f : 1.0f, 1});
    rigid.setAngularFactor(body->freezeRotation ? 0 : 1);
    rigid.setFriction(body->friction);
    rigid.setRestitution(body->bounciness);
    // With this flag Bullet calls `LevelContact` for the contacts of this body; others keep theirs
    // as found.
    rigid.setCollisionFlags(body->freezeHeight ? btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK : 0);
  }

  void WriteBody() const {
    body->object->SetPosition(FromBullet(rigid.getCenterOfMassPosition()));
    // A frozen rotation is left exactly as it was, rather than rounded on its way through Bullet.
    if (!body->freezeRotation) body->object->SetRotation(FromBullet(rigid.getOrientation()));
  }

  Bounds Surroundings(float seconds) const {
    btVector3 low, high;
    rigid.getAabb(low, high);
    return SweptBounds({FromBullet(low) - kLookAround, FromBullet(high) + kLookAround}, body->velocity * seconds);
  }

  /// For a still piece the index is that of a triangle.
  const Part& PartAt(int index) const { return body && size_t(index) < parts.size() ? parts[index] : parts[0]; }
  // The collider of a kinematic body is a still piece too, so it counts as standing still however
  // the game moves it.
  Vec3 Velocity() const { return body ? body->velocity : kZero; }

  Body* const body;
  LayerMask meets;
  btRigidBody rigid{0, nullptr, nullptr};
  /// It was needed in this step.
  bool wanted = true;

private:
  btDynamicsWorld& world;
  std::vector<Part> parts;
  btCompoundShape compound{false};
};

/// The way down a slope, or out of a wall: zero unless the shape is a triangle of a mesh.
btVector3 OutwardOfGround(const btCollisionObjectWrapper& wrapper, const btVector3& roughlyOutward) {
  constexpr float kWallSlope = 0.2f;
  if (wrapper.getCollisionShape()->getShapeType() != TRIANGLE_SHAPE_PROXYTYPE) return {0, 0, 0};
  btVector3 face;
  static_cast<const btTriangleShape*>(wrapper.getCollisionShape())->calcNormal(face);
  face = wrapper.getWorldTransform().getBasis() * face;
  // Gentler faces are turned upwards, so that their level part points downhill: both (0.6, 0.8, 0)
  // and its reverse give (0.6, 0.8, 0), a push towards +x. Steep ones, with y up to 0.2, follow
  // the contact's normal, as up and down say little there.
  return face * Sign(std::abs(face.y()) > kWallSlope ? face.y() : face.dot(roughlyOutward));
}

/// A beach pushes mostly upwards, which does nothing to a body afloat: it would sail into the land.
/// So every contact of such a body is turned level, as if the shore were a smooth wall.
bool LevelContact(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                  const btCollisionObjectWrapper* b, int, int) {
  constexpr float kLeastSideways = 0.02f;
  const btTransform& placeA = a->getCollisionObject()->getWorldTransform();
  const btTransform& placeB = b->getCollisionObject()->getWorldTransform();
  const btVector3 normal = point.m_normalWorldOnB;
  // Bullet's normal points from B to A. Outward from B does so too, but outward from A points the
  // other way and is subtracted.
  const btVector3 ground = OutwardOfGround(*b, normal) - OutwardOfGround(*a, -normal);
  // Takes the first direction with enough of a level part: the ground's, the contact's, then the
  // line between the centres. Flat ground, (0, 1, 0), has none and is passed over. If all three
  // fail, the normal stays as it was.
  for (const btVector3& choice : {ground, normal, placeA.getOrigin() - placeB.getOrigin()}) {
    const btVector3 level(choice.x(), 0, choice.z());
    if (!(level.length() >= kLeastSideways)) continue;
    point.m_normalWorldOnB = level.normalized();
    break;
  }
  // Bullet later works out the depth again from the two local points along the normal, so B's
  // point must move to keep the depth the same along the new one.
  point.m_positionWorldOnB = point.m_positionWorldOnA - point.m_normalWorldOnB * point.getDistance();
  point.m_localPointB = placeB.invXform(point.m_positionWorldOnB);
  point.m_combinedFriction = 0;
  return true;
}

/// A contact as its first collider sees it, to be reported once hooks can do no harm.
struct Touching {
  Ref<Collider> first, second;
  Ref<Body> firstBody, secondBody;
  Contact contact;
};

void Tell(Collider* own, Body* ownBody, Collider* other, Contact contact, bool isNew) {
  // Either collider may be gone since the contact was noted, for instance through a hook called
  // just before.
  if (!own || !other) return;
  contact.own = own;
  contact.other = other;
  const auto hook = isNew ? Hooks::ContactEnter : Hooks::ContactStay;
  hook(*own->object, contact);
  // The body's object hears of it as well, but not twice when the collider sits on that same
  // object.
  if (ownBody && ownBody->object != own->object) hook(*ownBody->object, contact);
}

}  // namespace

class Solids::World {
public:
  World() {
    // `Body::Accelerate` applies gravity, with each body's own share.
    dynamics.setGravity({0, 0, 0});
    // This is one global for all of Bullet, but it is called only for bodies that carry the
    // callback flag.
    gContactAddedCallback = LevelContact;
  }

  void Move(float seconds) {
    GatherBodies();
    GatherSurroundings(seconds);
    // Done even when nothing moves, so that contacts do not outlive the step in which they were
    // last seen.
    touchedBefore = std::exchange(touching, {});
    if (moving.empty()) return;

    const bool tumbling = std::ranges::any_of(order, [](const Piece* piece) { return !piece->body->freezeRotation; });
    // One body that can turn sets the pace for all. A frame of 1/60 s then takes 4 strides, and
    // otherwise 1. From 0.12 s on, the limit of 24 makes tumbling strides longer instead of more
    // numerous.
    const int strides = Clamp(CeilToInt(seconds / (tumbling ? kTumblingStride : kSlidingStride)), 1, kMaxStrides);
    for (int i = 0; i < strides; ++i) Stride(seconds / float(strides));
    for (const Piece* piece : order) piece->WriteBody();
  }

  bool Holds(const Body* body) const { return moving.contains(body); }

  void ReportContacts() const {
    for (const auto& [pair, touch] : touching) {
      const bool isNew = !touchedBefore.contains(pair);
      const Contact& seen = touch.contact;
      Tell(touch.first, touch.firstBody, touch.second, seen, isNew);
      // Seen from the other side, the normal and the relative velocity turn round.
      Tell(touch.second, touch.secondBody, touch.first,
           {.point = seen.point, .normal = -seen.normal, .relativeVelocity = -seen.relativeVelocity}, isNew);
    }
  }

private:
  static bool IsSolid(const IndexedCollider& entry) { return !entry.collider->trigger && entry.shape.Solid(); }
  static bool IsFree(const IndexedCollider& entry) { return entry.body && !entry.body->kinematic; }

  /// Keeps the piece if it still fits, for it remembers its contacts.
  Piece& Renew(std::unique_ptr<Piece>& piece, Body* body, const std::vector<IndexedCollider*>& entries) {
    if (!piece || !piece->IsMadeOf(entries)) piece = std::make_unique<Piece>(dynamics, body, entries);
    piece->wanted = true;
    return *piece;
  }

  static void DropUnwanted(auto& pieces) {
    // Reads the mark and clears it in one go, so a piece lives on only if it was renewed since the
    // last call.
    std::erase_if(pieces, [](const auto& piece) { return !std::exchange(piece.second->wanted, false); });
  }

  void GatherBodies() {
    std::unordered_map<const Body*, std::vector<IndexedCollider*>> solidsOf;
    // This runs by serial, so a body's parts come in the same order in each step, as `IsMadeOf`
    // needs.
    for (const auto& [serial, entry] : index.Tangible())
      if (IsFree(*entry) && IsSolid(*entry)) solidsOf[entry->body].push_back(entry);

    order.clear();
    for (Body* body : index.Bodies()) {
      const auto solids = solidsOf.find(body);
      // A body with an infinite or undefined velocity gets no piece, and `DropUnwanted` removes
      // the one it had.
      if (solids == solidsOf.end() || !IsFinite(body->velocity)) continue;
      order.push_back(&Renew(moving[body], body, solids->second));
      order.back()->ReadBody(solids->second);
    }
    DropUnwanted(moving);
  }

  void GatherSurroundings(float seconds) {
    // A still collider near several bodies is met more than once, but its serial leads to the same
    // piece.
    for (const Piece* piece : order)
      for (IndexedCollider* entry : index.Near(piece->Surroundings(seconds), piece->meets))
        if (!IsFree(*entry) && IsSolid(*entry))
          Renew(still[entry->serial], nullptr, {entry})
              .rigid.setWorldTransform(ToBullet(entry->shape.position, entry->shape.rotation));
    DropUnwanted(still);
  }

  void Stride(float seconds) {
    for (Piece* piece : order) {
      piece->body->Accelerate(seconds);
      piece->rigid.setLinearVelocity(ToBullet(piece->body->velocity));
      piece->rigid.setAngularVelocity(ToBullet(piece->body->angularVelocity));
    }
    // With 0 substeps Bullet takes the given time as a single step, instead of dividing it into
    // fixed ones of its own.
    dynamics.stepSimulation(seconds, 0);
    // Comes before the velocities are read back, so the bodies still hold those from before the
    // strike, which the contact reports.
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) NoteContacts(*dispatcher.getManifoldByIndexInternal(i));
    for (Piece* piece : order) {
      piece->body->velocity = FromBullet(piece->rigid.getLinearVelocity());
      piece->body->angularVelocity = FromBullet(piece->rigid.getAngularVelocity());
    }
  }

  /// A contact begins with a push, and lasts until the two have clearly parted.
  void NoteContacts(const btPersistentManifold& manifold) {
    const Piece& a = Piece::Of(manifold.getBody0());
    const Piece& b = Piece::Of(manifold.getBody1());
    for (int i = 0; i < manifold.getNumContacts(); ++i) {
      const btManifoldPoint& point = manifold.getContactPoint(i);
      const Part& first = a.PartAt(point.m_index0);
      const Part& second = b.PartAt(point.m_index1);
      // Sorted, so the pair has one key whichever of the two Bullet names first.
      const std::pair<int, int> pair = std::minmax(first.serial, second.serial);
      // Bullet keeps points for pairs that are slightly apart. Such a point counts only if it
      // pushed, or if the pair was already touching in the last step; that keeps a resting contact
      // from ending and beginning again.
      if (point.getDistance() > 0 && point.getAppliedImpulse() <= 0 && !touchedBefore.contains(pair)) continue;
      const Contact contact{.point = FromBullet(point.getPositionWorldOnB()),
                            .normal = FromBullet(point.m_normalWorldOnB),
                            .relativeVelocity = b.Velocity() - a.Velocity()};
      // The first point noted for a pair stays through the later strides, and with it the velocity
      // before the first strike.
      touching.try_emplace(pair, Touching{first.collider, second.collider, a.body, b.body, contact});
    }
  }

  ColliderIndex& index = ColliderIndex::Shared();
  btDefaultCollisionConfiguration configuration{SmallPools()};
  btCollisionDispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btSequentialImpulseConstraintSolver solver;
  btDiscreteDynamicsWorld dynamics{&dispatcher, &broadphase, &solver, &configuration};

  // Declared after `dynamics`, and so destroyed before it: each piece takes itself out of that
  // world as it goes.
  std::unordered_map<const Body*, std::unique_ptr<Piece>> moving;
  /// The same pieces, in the order in which their bodies were enabled.
  std::vector<Piece*> order;
  /// By the collider's serial.
  std::map<int, std::unique_ptr<Piece>> still;
  /// By the two colliders' serials.
  std::map<std::pair<int, int>, Touching> touching, touchedBefore;
};

Solids::Solids() : world(std::make_unique<World>()) {}
Solids::~Solids() = default;

void Solids::Move(float seconds) {
  world->Move(seconds);
  for (Body* body : ColliderIndex::Shared().Bodies()) {
    // Cleared for every body, so that one which does not fly in this step keeps no flight from an
    // earlier one.
    body->flight = kZero;
    if (!body->kinematic && !world->Holds(body) && IsFinite(body->velocity)) body->Fly(seconds);
  }
}

void Solids::ReportContacts() { world->ReportContacts(); }
