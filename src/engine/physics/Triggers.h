#pragma once

#include <map>
#include <utility>
#include <vector>

#include "engine/physics/Physics.h"

struct IndexedCollider;

/// Finds out what has entered, stayed in and left each trigger.
class Triggers {
public:
  /// Looks at the last move, and calls no hook.
  void Detect();
  void Report();

private:
  /// Two colliders' serials, the lower first.
  using Pair = std::pair<int, int>;

  struct Meeting {
    Ref<Collider> trigger, other;
    Ref<Body> triggerBody, otherBody;
    /// From where the trigger's flight has ended back to where they met.
    Vec3 rewind;
  };

  static Vec3 FlightOf(const IndexedCollider& entry);
  void Probe(const IndexedCollider& trigger);
  static void Enter(const Meeting& meeting);
  static void Tell(const Meeting& meeting, void (*hook)(Object&, Collider&));

  std::map<Pair, Meeting> meetings, earlierMeetings;
  /// Each trigger's meetings in the order in which it came upon them.
  std::vector<Pair> order;
};
