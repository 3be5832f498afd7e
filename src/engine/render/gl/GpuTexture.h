#pragma once

#include <memory>

#include "engine/render/Texture.h"
#include "engine/render/gl/GlName.h"

/// A texture on the graphics card, and what it takes to draw into it.
class GpuTexture {
public:
  /// Binds the texture, brought up to date, to the active texture unit.
  static void Bind(const Texture& texture, bool clamp);

  /// Makes it what is drawn into. With `samples`, drawing goes to a multisampled buffer until `EndDrawing`.
  static void BeginDrawing(const Texture& texture, int face, int samples);
  /// Makes what was drawn visible to shaders, and leaves it bound for reading.
  static void EndDrawing(const Texture& texture);
  /// To be called after each picture that shaders will read. A software rasteriser that draws several at a time goes on
  /// taking them for unfinished, and would stop at each use of one until all else is drawn.
  static void AwaitDrawing();
  /// Copies what was drawn into the texture's own texels. False when nothing was.
  static bool ReadBack(const Texture& texture);

private:
  struct Surface {
    int samples = 0;
    GlName framebuffer{GlName::framebuffer};
    GlName depth{GlName::renderbuffer};
    GlName multisampledFramebuffer{GlName::framebuffer};
    GlName multisampledColor{GlName::renderbuffer};
  };

  static GpuTexture& Of(const Texture& texture);
  static GLenum Target(const Texture& texture);
  static GLenum FaceTarget(const Texture& texture, int face);
  static int FaceCount(const Texture& texture);
  void Upload(const Texture& texture);
  void MakeSurface(const Texture& texture, int samples);

  GlName name{GlName::texture};
  std::unique_ptr<Surface> surface;
  GLint wrap = 0;
  GLint minFilter = 0;
};
