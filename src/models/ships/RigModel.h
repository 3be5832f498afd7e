#pragma once

#include "models/ships/ShipLayout.h"

/// Puts a ship's rigging under her hull object: masts, yards, booms, sails, shrouds and flags, each
/// marked for the `RigBuilder` and given the hooks that its ropes end on.
///
/// Saved emblems refer to the sorted paths of the square sails: keep their names and parents as they are.
///
/// Returns the space that the canvas fills.
Bounds BuildRig(const ShipLayout& ship, const ShipDataElement& row, Object& hull);

/// A child that shows a mesh.
Renderer& AddPart(Object& parent, std::string name, std::shared_ptr<Mesh> mesh, std::string_view material);
