#pragma once

#include "engine/Engine.h"

class Ship;

/// Advice on the ships that the captain does not sail himself, while he can still save them.
namespace Consorts {

/// From the start of a scene at sea to its end. `ring` lies round the button of their orders until he has seen
/// `orders`.
Task Watch(Ref<Object> ring, Ref<Object> orders);
/// So badly that the next broadsides may sink a small ship.
bool IsHoled(const Ship& ship);
/// Says so of a consort that is, until he gives her other orders, and tells whether it did. The text takes her type and
/// her name.
bool WarnIfHoled(Ship& ship, const char* text);
/// Whether the chart stays closed because one of them will not let an enemy go.
bool IsAnyChasing();

}  // namespace Consorts
