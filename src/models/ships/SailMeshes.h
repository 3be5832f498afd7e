// Canvas, cut to size and fully drawing. `Sail` furls and flutters it by scaling, so each shape has
// its origin where the cloth gathers and its belly along the axis that is scaled for it.
#pragma once

#include "engine/Engine.h"

namespace SailMeshes {

/// Hangs from the middle of its yard and bellies along z. A `loose` foot has no yard under it.
std::shared_ptr<Mesh> Square(float headWidth, float footWidth, float drop, bool loose);
/// A jib, a lateen or a gaff topsail. `tack` and `head` are the ends of its laced edge; it bellies towards `lee`.
std::shared_ptr<Mesh> Triangle(Vec3 tack, Vec3 head, Vec3 clew, Vec3 lee);
/// From its tack at the origin; it bellies towards -x.
std::shared_ptr<Mesh> Gaff(Vec3 clew, Vec3 throat, Vec3 peak);
/// A junk's sail with its battens, rising from the origin and bellying towards +x.
std::shared_ptr<Mesh> Lug(float width, float height);

}  // namespace SailMeshes
