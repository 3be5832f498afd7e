/*
 * Enters each marked part in the builder above it and hangs it from its carrier. The start task
 * finds the builder, removes a part whose upgrade the ship lacks, registers the rest, and a frame
 * later asks for the carrier. The comparing methods work on marks alone and serve the builder's
 * searches.
 */
#include "ships/rigging/RigElement.h"

#include "ships/Ship.h"
#include "ships/rigging/RigBuilder.h"
#include "state/fleet/Manifest.h"

COMPONENT(RigElement, FIELDS(segment, level, type, sailType, hook, girth, upgrade));

// A sail with a `sailType` carries nothing. A mast section carries the section one level above it;
// all other pairs must share a level.
bool RigElement::IsParentOf(const RigElement& other) const {
  if (sailType != SailType::none || segment != other.segment) return false;
  if (type == RigType::mast && other.type == RigType::mast) return int(other.level) == int(level) + 1;
  if (level != other.level) return false;
  const auto isSail = [&](SailType kind) { return other.type == RigType::sail && other.sailType == kind; };
  switch (type) {
    case RigType::yard: return isSail(SailType::square) || isSail(SailType::trapez);
    case RigType::backyard: return isSail(SailType::gafel) || isSail(SailType::latin);
    // Other mast sections were dealt with above. Of the sails, only a `fok` hangs from the mast
    // itself; the rest need a yard or backyard.
    case RigType::mast: return other.type != RigType::sail || isSail(SailType::fok);
    default: return false;
  }
}

bool RigElement::IsEqual(RigSegment s, RigLevel l, RigType t, SailType sail) const {
  return segment == s && level == l && type == t && sailType == sail;
}

bool RigElement::IsEqualHook(RigSegment s, RigLevel l, RigType t, RopeHook h) const {
  return segment == s && level == l && type == t && GetHook(h);
}

Object* RigElement::GetHook(RopeHook which) const {
  return size_t(which) < hook.size() ? hook[size_t(which)].get() : nullptr;
}

// Needs `rb`, so it may be asked only after the builder is found. A ship without a manifest counts
// as lacking the upgrade.
bool RigElement::IsFitted() const {
  if (upgrade == eUpgrade::none) return true;
  const Ship* ship = rb->object->GetInParents<Ship>();
  return ship && ship->manifest && ship->manifest->upgrade.Has(upgrade);
}

bool RigElement::Moves() const { return type != RigType::mast && type != RigType::shrouds && type != RigType::other; }

Task RigElement::StartYielded() {
  rb = object->Parent() ? object->Parent()->GetInParents<RigBuilder>() : nullptr;
  if (!rb) {
    DestroyComponent();
    co_return;
  }
  if (!IsFitted()) {
    // Off at once, so that a sail that has not started yet is never counted among the ship's.
    object->Destroy();
    object->SetActive(false);
    co_return;
  }
  for (Object* node : hook) SetActive(node, false);
  rb->Register(*this);
  // Gives the other parts a frame to register, or the carrier might not be found.
  co_await NextFrame();

  const RigElement* carrier = rb->GetParent(*this);
  // Without a carrier the part stays where the model has it.
  if (carrier && object->Parent() != carrier->object) object->SetParent(carrier->object);
  if (Moves()) object->name = "x";  // keeps it out of the merged mesh
}
