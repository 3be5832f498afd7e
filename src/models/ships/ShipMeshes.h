// The meshes of a ship's body, each in the ship's own space unless it says otherwise.
#pragma once

#include "models/ships/ShipLayout.h"

namespace ShipMeshes {

/// The starboard half of the hull, with its decks and head.
std::shared_ptr<Mesh> HalfHull(const ShipLayout& ship);
/// The windows, galleries and carved work of the stern.
std::shared_ptr<Mesh> Cabin(const ShipLayout& ship);
/// Where the light of the stern lanterns comes from.
Vec3 LanternPlace(const HullShape& hull);
/// The tip of the head, where the figurehead stands.
Vec3 HeadTip(const HullShape& hull);

/// Hatches, boats, ladders, funnel, figurehead: all that stands about and is never repainted.
std::shared_ptr<Mesh> Furniture(const ShipLayout& ship);
/// The deckhouse or pagoda.
std::shared_ptr<Mesh> House(const ShipLayout& ship);

/// About its hinge on the waterline.
std::shared_ptr<Mesh> Rudder(const HullShape& hull);
/// Both anchors at the bow, or only the port one, with a cable leading down to the other.
std::shared_ptr<Mesh> Anchors(const HullShape& hull, bool letGo);
std::shared_ptr<Mesh> Ram(const HullShape& hull);
/// About its thole, reaching along x.
std::shared_ptr<Mesh> Oar(float length, Color blade);
/// Flat on the water, on both sides.
std::shared_ptr<Mesh> Wash(const HullShape& hull);
/// About their axle.
std::shared_ptr<Mesh> PaddleWheels(const ShipLayout& ship);
Vec3 PaddleAxle(const ShipLayout& ship);
Vec3 FunnelTop(const ShipLayout& ship);

}  // namespace ShipMeshes
