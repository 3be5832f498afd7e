#pragma once

#include "engine/Engine.h"

class Ship;
enum class eAI;

/// Advice on the ships that the captain does not sail himself, while he can still save them.
namespace Consorts {

/// For a whole scene at sea. `ring` lies round the button of their orders until he has seen `orders`.
Task Watch(Ref<Object> ring, Ref<Object> orders);
/// So badly that the next broadsides may sink a small ship.
bool IsHoled(const Ship& ship);
/// Says so of a consort that is, until he gives her other orders, and tells whether it did.
bool WarnIfHoled(Ship& ship, const char* text);
/// Whether any of them has these orders.
bool Have(eAI orders);

}  // namespace Consorts
