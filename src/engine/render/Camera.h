#pragma once

#include <memory>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Math.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

/// What a camera wipes before it draws: colour and depth, depth alone, or nothing.
ENUM(ClearMode, color, depth, nothing);

/// Draws what lies ahead of its object, every frame while it is enabled.
/// Screen points are pixels from the bottom left of the screen, or of `target` if there is one.
class Camera : public Component {
public:
  bool orthographic = false;   ///< Also means a fixed daylight without haze, whatever the weather.
  float fieldOfView = 60;      ///< Vertical, in degrees.
  float orthographicSize = 5;  ///< Half the height of the view.
  float nearClip = 0.3f;
  float farClip = 1000;
  LayerMask layers = LayerMask::All();
  /// Cameras draw in rising order of depth.
  float depth = 0;
  /// In fractions of the screen.
  Rect viewport{0, 0, 1, 1};
  ClearMode clear = ClearMode::color;
  Color background = kBlack;
  /// Draws into this instead of the screen.
  std::shared_ptr<RenderTexture> target;

  /// The enabled camera tagged "MainCamera", or null.
  static Camera* Main();
  /// The enabled cameras in drawing order.
  static std::vector<Camera*> All();

  Rect PixelRect() const;
  float Aspect() const;
  /// Starts on the near plane.
  Ray ScreenPointToRay(Vec2 point) const;
  /// In these three, z is the distance ahead of the camera: negative behind it.
  Vec3 ScreenToWorld(Vec3 point) const;
  Vec3 WorldToScreen(Vec3 point) const;
  Vec3 WorldToViewport(Vec3 point) const;
  /// Whether any of the box may be in view.
  bool Sees(const Bounds& bounds) const;
  Mat4 Projection(float aspect) const;

  // These draw at once, also when the camera is disabled, and do nothing when drawing is off.

  /// Draws into `target`.
  void Render();
  /// Bit k of the mask selects face k.
  void RenderToCube(CubeMap& cube, int faceMask = 63);

private:
  void OnEnabled() override;
  void OnDisabled() override;
  Vec2 HalfViewAt(float distance) const;
};
