#pragma once

#include "engine/render/gl/DrawList.h"
#include "engine/render/gl/ShadowMap.h"

class RenderTexture;
class SunShadows;
class WaterMirror;

/// What the main camera draws before its own picture: the sun's shadows, and the world as the water mirrors it.
class SidePasses {
public:
  /// Draws those that the scene asks for, and hands them to the shaders of `view`. Leaves another target bound.
  void Draw(View& view, DrawList& list);
  bool IsAlive() const { return moving.IsAlive(); }

private:
  void DrawStillShadows(const SunShadows& shadows, Vec3 sun, View& view, DrawList& list);
  void DrawMovingShadows(const SunShadows& shadows, Vec3 sun, View& view, DrawList& list);

  /// When a pass was last drawn, and from where.
  struct Moment {
    int frame = -1000;
    Vec3 eye = kZero;
  };
  bool IsDue(const Moment& last, const View& view, int everyFrames) const;

  void DrawMirror(const WaterMirror& water, const View& view, DrawList& list);

  /// Made when there first is something to draw into it.
  std::optional<ShadowMap> still;
  ShadowMap moving{"_MovingShadows", 768};
  std::shared_ptr<RenderTexture> mirror;
  Mat4 mirrorLens{1};
  Moment mirrorDrawn, movingDrawn;
  /// Where the still map was drawn, and a digest of what.
  Vec3 stillMiddle = kZero;
  uint64_t stillDigest = 0;
};
