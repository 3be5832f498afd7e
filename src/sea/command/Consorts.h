#pragma once

#include "engine/Engine.h"

class Ship;
enum class eAI;

/// Advice on the ships that the captain does not sail himself, while he can still save them.
namespace Consorts {

/// For a whole scene at sea. `ring` lies round the button of their orders until he has seen `orders`.
Task Watch(Ref<Object> ring, Ref<Object> orders);
/// Says once a minute of a consort that is badly holed, and not called off yet, that she is.
void WarnIfHoled(Ship& ship, const char* text);
/// Names all who are to attack without shot, if she is one of them and he has not been told for so many seconds.
void WarnIfOutOfShot(const Ship& ship, float secondsSince);
/// Whether any of them has these orders.
bool Have(eAI orders);

}  // namespace Consorts
