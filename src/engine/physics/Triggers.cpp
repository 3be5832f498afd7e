/*
 * Compares which colliders each trigger meets after a move with those it met before, and turns the
 * difference into enter, stay and exit hooks. Detect sets the last result aside and probes the
 * triggers in the index; Report then tells the exits first and the rest in the order found,
 * nearest first for each trigger. Report calls the hooks on whatever Detect stored last, so Detect
 * has to run between two reports.
 */
#include "engine/physics/Triggers.h"

#include "engine/Engine.h"
#include "engine/physics/ColliderIndex.h"
#include "engine/scene/Hooks.h"

namespace {

/// How far along the trigger's flight it met the other, if it did.
std::optional<float> Meet(const Shape& trigger, Vec3 flight, const Shape& other) {
  const float length = Length(flight);
  if (length > 0) {
    // The move is already over, so the sweep starts one flight behind the present position: at z
    // 10 after a flight of 4 along z, it runs from z 6 for a length of 4.
    const Ray way{trigger.position - flight, flight / length};
    if (const std::optional<RayHit> hit = other.Sweep(way, trigger.GetForm().radius, length)) return hit->distance;
    return std::nullopt;
  }
  return trigger.Overlaps(other) ? std::optional(0.0f) : std::nullopt;
}

}  // namespace

/// Zero for all but flying spheres, the only triggers that are swept.
Vec3 Triggers::FlightOf(const IndexedCollider& entry) {
  const bool swept = entry.body && entry.collider->trigger && entry.shape.GetForm().kind == Shape::Kind::sphere;
  return swept ? entry.body->flight : kZero;
}

void Triggers::Detect() {
  earlierMeetings = std::exchange(meetings, {});
  order.clear();
  for (const auto& [serial, entry] : ColliderIndex::Shared().Tangible())
    if (entry->collider->trigger) Probe(*entry);
}

void Triggers::Probe(const IndexedCollider& trigger) {
  const Vec3 flight = FlightOf(trigger);
  const Bounds region = SweptBounds(trigger.shape.WorldBounds(), -flight);
  std::vector<std::pair<float, Pair>> met;
  for (const IndexedCollider* other : ColliderIndex::Shared().Near(region, Layers::ContactMask(trigger.layer))) {
    if (other->body == trigger.body) continue;
    // With the serials in order, a pair has the same key whichever of its colliders is probed,
    // which lets Report match it between moves.
    const Pair pair = std::minmax(trigger.serial, other->serial);
    // Of two triggers the faster looks for the other.
    const auto rank = [](const IndexedCollider& entry) {
      // At equal speed the lower serial wins: (0, -3) ranks above (0, -7), so a meeting of two
      // triggers is recorded once.
      return std::pair(LengthSquared(FlightOf(entry)), -entry.serial);
    };
    if (other->collider->trigger && rank(*other) > rank(trigger)) continue;

    const std::optional<float> distance = Meet(trigger.shape, flight, other->shape);
    if (!distance) continue;
    // A flight of 4 that met something after 1 gives a rewind of 3 back along the path.
    meetings[pair] = {trigger.collider, other->collider, trigger.body, other->body,
                      Normalize(flight) * *distance - flight};
    met.emplace_back(*distance, pair);
  }
  // Equal distances fall back on the serials, which keeps the order of the hooks repeatable.
  std::ranges::sort(met);
  for (const auto& [distance, pair] : met) order.push_back(pair);
}

void Triggers::Report() {
  for (const auto& [pair, meeting] : earlierMeetings)
    if (!meetings.contains(pair)) Tell(meeting, Hooks::TriggerExit);
  for (const Pair& pair : order) {
    if (earlierMeetings.contains(pair))
      Tell(meetings[pair], Hooks::TriggerStay);
    else
      Enter(meetings[pair]);
  }
}

/// A ball is put back where it struck while the hooks run, and strikes nothing after they have ended it.
void Triggers::Enter(const Meeting& meeting) {
  if (meeting.rewind == kZero || !meeting.triggerBody) return Tell(meeting, Hooks::TriggerEnter);
  Object& flier = *meeting.triggerBody->object;
  if (flier.IsDoomed()) return;
  flier.Move(meeting.rewind);
  Tell(meeting, Hooks::TriggerEnter);
  if (!flier.IsDoomed()) flier.Move(-meeting.rewind);
}

void Triggers::Tell(const Meeting& meeting, void (*hook)(Object&, Collider&)) {
  const auto tell = [hook](Collider& own, const Body* ownBody, Collider& other) {
    hook(*own.object, other);
    // A collider may sit on another object than its body; the check keeps one that shares the
    // body's object from being told twice.
    if (ownBody && ownBody->object != own.object) hook(*ownBody->object, other);
  };
  // Either collider may have gone since it was recorded, for instance through an earlier hook.
  if (!meeting.trigger || !meeting.other) return;
  tell(*meeting.trigger, meeting.triggerBody, *meeting.other);
  tell(*meeting.other, meeting.otherBody, *meeting.trigger);
}
