// Where an object stands. The world placement is worked out when it is read, and a stale object's
// descendants are always stale too, so moving a ship twice in a frame walks its rigging once.
#include "engine/scene/Object.h"

// Once stale, an object hears of no further move until something reads its world placement, so
// OnMoved runs for the first change after a read and not for each setter call. The object is told
// before its children.
void Object::MarkMoved() {
  if (worldStale) return;
  worldStale = true;
  NotifyMoved();
  for (Object* child : children) child->MarkMoved();
}

void Object::NotifyMoved() {
  if (!movementWatched) return;
  for (const auto& component : components) {
    if (component->watchesMovement && !component->destroyed) component->OnMoved();
  }
}

void Object::RefreshWorld() const {
  if (!worldStale) return;
  worldStale = false;
  worldMatrix = Compose(localPosition, localRotation, localScale);
  worldRotation = localRotation;
  if (!parent) return;
  // WorldMatrix() refreshes the parent too, so this must come before the next line, which reads
  // parent->worldRotation directly. The refresh works up to the root, which leaves no fresh object
  // under a stale one.
  worldMatrix = parent->WorldMatrix() * worldMatrix;
  worldRotation = parent->worldRotation * localRotation;
}

void Object::SetLocalPosition(Vec3 position) {
  if (position == localPosition) return;
  localPosition = position;
  MarkMoved();
}

void Object::SetLocalRotation(Quat rotation) {
  localRotation = glm::normalize(rotation);
  MarkMoved();
}

void Object::SetLocalScale(Vec3 scale) {
  if (scale == localScale) return;
  localScale = scale;
  MarkMoved();
}

const Mat4& Object::WorldMatrix() const {
  RefreshWorld();
  return worldMatrix;
}

Quat Object::Rotation() const {
  RefreshWorld();
  return worldRotation;
}

Vec3 Object::Position() const { return Vec3(WorldMatrix()[3]); }
Vec3 Object::WorldScale() const { return parent ? parent->WorldScale() * localScale : localScale; }
Vec3 Object::Forward() const { return Rotation() * kForward; }
Vec3 Object::Right() const { return Rotation() * kRight; }
Vec3 Object::Up() const { return Rotation() * kUp; }
Vec3 Object::ToWorld(Vec3 localPoint) const { return TransformPoint(WorldMatrix(), localPoint); }

// Undoes the placements from the root down, each by subtracting, turning back and dividing. For an
// unrotated root at (10, 0, 0) with scale 2, the world point (14, 0, 0) gives (14 - 10) / 2 = 2 on
// x. An axis scaled to 0 gives 0 instead of a division by zero.
Vec3 Object::ToLocal(Vec3 worldPoint) const {
  const Vec3 inParent = parent ? parent->ToLocal(worldPoint) : worldPoint;
  Vec3 local = Inverse(localRotation) * (inParent - localPosition);
  for (int axis = 0; axis < 3; ++axis) local[axis] = localScale[axis] == 0 ? 0 : local[axis] / localScale[axis];
  return local;
}

void Object::SetPosition(Vec3 position) { SetLocalPosition(parent ? parent->ToLocal(position) : position); }
void Object::SetRotation(Quat rotation) {
  SetLocalRotation(parent ? Inverse(parent->Rotation()) * rotation : rotation);
}
void Object::Move(Vec3 offset) { SetPosition(Position() + offset); }
void Object::Rotate(float pitch, float yaw, float roll) { SetLocalRotation(localRotation * Euler(pitch, yaw, roll)); }
// The turn goes on the left of the world rotation, so it is about a world axis. Rotate puts it on
// the right of the local rotation and turns about the object's own axes.
void Object::RotateInWorld(Vec3 axis, float degrees) { SetRotation(AngleAxis(degrees, axis) * Rotation()); }

void Object::LookAt(Vec3 target, Vec3 up) {
  const Vec3 direction = Normalize(target - Position());
  if (direction != kZero) SetRotation(LookRotation(direction, up));
}
