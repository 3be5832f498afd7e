#pragma once

#include "engine/core/Math.h"
#include "engine/render/Properties.h"
#include "engine/render/TextStyle.h"

#include <string>

/// Draws the frame: every enabled camera in order of depth, then the overlay.
/// Until it is opened nothing is drawn, and all else in this folder works as usual.
class Graphics {
public:
  struct Options {
    std::string title;
    /// Draw without showing a window, as the pilot and tests do.
    bool headless = false;
  };

  struct Statistics {
    int drawCalls = 0;
    int triangles = 0;
    int renderers = 0;  ///< that were in view
  };

  /// Shader properties for materials that lack them. Until a scene sets "_SunDir", "_ColorSun",
  /// "_ColorSky", "_ColorWater", "_ColorFog", "_ColorFogSun", "_FogStart" and "_FogLength", they
  /// describe a clear day.
  static Properties globals;
  /// "_ColorAmbient" to shaders.
  static inline Color ambientLight{0.46f, 0.47f, 0.5f, 1};
  static inline bool antiAliasing = true;
  /// Multiplies the distances at which meshes grow coarse.
  static inline float detailDistanceScale = 1;

  /// Opens the window at the size that `Screen` has. Throws, with one sentence for the player.
  static void Open(const Options& options);
  static void Close();
  static bool IsOpen();
  /// Whether the processor does the drawing, for want of a graphics card.
  static bool IsSoftware();

  /// Draws the cameras, runs the `OnOverlay` hooks, and shows the result. Nothing unless open.
  static void RenderFrame();
  static const Statistics& LastFrame();

  // The overlay lies over all cameras and is drawn anew each frame, from `OnOverlay`.
  // Areas are screen pixels from the bottom left.

  static void DrawRect(const Rect& area, Color color, std::shared_ptr<Texture> texture = {});
  /// Wraps the text to the area's width; the style's anchor places it in the area.
  static void DrawText(const Rect& area, std::string_view text, const TextStyle& style);

  /// Draws a frame of the scene as it stands, at `scale` times the screen's size. Empty unless open.
  static std::shared_ptr<Texture> Capture(float scale = 1);
  static bool SaveScreenshot(const std::string& file, float scale = 1);

  /// Compiles the shader of every material, logging what fails. Needs `Open`.
  static void CheckShaders();
};
