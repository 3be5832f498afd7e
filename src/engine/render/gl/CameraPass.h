#pragma once

#include "engine/Forward.h"
#include "engine/render/gl/View.h"

/// Draws what one camera sees. Needs the graphics to be open.
namespace CameraPass {

void Draw(const Camera& camera, const RenderTexture& target);
void DrawCubeFace(const Camera& camera, const CubeMap& cube, int face);

/// Binds a target for drawing, multisampled where the machine can afford it.
void Begin(const RenderTexture& target);
/// Draws into the target that was begun; several cameras may, before it is ended.
void DrawInto(const Camera& camera, const RenderTexture& target);
/// A flat view of a whole target, whose coordinates run from zero at the bottom left to `extent`.
View FlatView(const Texture& target, Vec2 extent);

/// The light of a clear day, as shader properties.
const Properties& Daylight();

}  // namespace CameraPass
