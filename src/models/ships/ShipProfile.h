#pragma once

#include "engine/Forward.h"

/// A ship type drawn from abeam in ink and wash, for the windows that speak of her. It is flat, 1 wide and at
/// most 0.8 high around its origin, and is drawn from the same design as her model.
namespace ShipProfile {

void Show(Renderer* picture, int typeID);

}  // namespace ShipProfile
