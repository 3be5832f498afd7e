/*
 * Keeps a copy of each texture on the graphics card, for sampling and for drawing into. `Of`
 * creates the copy or refreshes it when stale, and the other static methods, except `ReadBack`,
 * reach it that way. `BeginDrawing` and `EndDrawing` come as a pair around rendering: the first
 * sets up the `Surface`, the second resolves samples and renews mipmaps. `wrap` and `minFilter`
 * mirror the texture's GL state so that `Bind` sets only what changed.
 */
#include "engine/render/gl/GpuTexture.h"

#include <utility>

#include "engine/render/Graphics.h"

namespace {

constexpr int kChannels = 4;
constexpr float kAnisotropy = 8;

// Works on whichever framebuffer is bound. Zero samples gives ordinary storage.
void AddRenderbuffer(GLuint buffer, GLenum attachment, GLenum format, int samples, const Texture& texture) {
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, texture.Width(), texture.Height());
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
}

/// Where a texel of the next mipmap lies along one axis: after the texel `first`, `share` of 256 towards `second`.
struct Tap {
  int first, second, share;
};

// Each new texel's centre is mapped back onto the old row. Size 4 gives texels 0 and 1, then 2 and
// 3, each with share 128; size 5 gives 0 and 1 with share 192, then 3 and 4 with share 64. Size 1
// stays 1 and reads its only texel.
std::vector<Tap> HalvingTaps(int size) {
  const int half = std::max(size / 2, 1);
  std::vector<Tap> taps;
  for (int i = 0; i < half; ++i) {
    const int place = RoundToInt(256 * ((float(i) + 0.5f) * float(size) / float(half) - 0.5f));
    taps.push_back({place / 256, std::min(place / 256 + 1, size - 1), place % 256});
  }
  return taps;
}

/// Gives the bound picture the mipmaps that `glGenerateMipmap` would. A software rasteriser compiles a program for
/// that at every start of the game, which takes longer than all of this.
void UploadMipmaps(const uint8_t* texels, int width, int height) {
  std::vector<uint8_t> previous;
  // A side that reaches 1 stays there while the other goes on halving: 8 by 2 becomes 4 by 1, 2 by
  // 1, 1 by 1.
  for (int level = 1; width > 1 || height > 1; ++level) {
    const std::vector<Tap> columns = HalvingTaps(width), rows = HalvingTaps(height);
    std::vector<uint8_t> halved(columns.size() * rows.size() * kChannels);
    uint8_t* next = halved.data();
    for (const Tap y : rows) {
      const uint8_t* lower = texels + y.first * width * kChannels;
      const uint8_t* upper = texels + y.second * width * kChannels;
      for (const Tap x : columns) {
        for (int channel = 0; channel < kChannels; ++channel) {
          // Shares add up to 256 on each axis, so the blend is scaled by 65536; adding 0x8000
          // before the shift rounds to nearest.
          const auto along = [&](const uint8_t* row) {
            return row[x.first * kChannels + channel] * (256 - x.share) + row[x.second * kChannels + channel] * x.share;
          };
          *next++ = uint8_t((along(lower) * (256 - y.share) + along(upper) * y.share + 0x8000) >> 16);
        }
      }
    }
    width = int(columns.size());
    height = int(rows.size());
    // `texels` may still point into `previous` while `halved` is being filled, so the old level is
    // given up only now.
    previous = std::move(halved);
    texels = previous.data();
    glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, texels);
  }
}

}  // namespace

GLenum GpuTexture::Target(const Texture& texture) {
  return texture.kind == Texture::Kind::cube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
}

// The six cube face targets are consecutive numbers.
GLenum GpuTexture::FaceTarget(const Texture& texture, int face) {
  return texture.kind == Texture::Kind::cube ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + face : GL_TEXTURE_2D;
}

int GpuTexture::FaceCount(const Texture& texture) {
  return texture.kind == Texture::Kind::cube ? CubeMap::kFaceCount : 1;
}

GpuTexture& GpuTexture::Of(const Texture& texture) {
  std::shared_ptr<GpuTexture>& copy = texture.gpu.resource;
  if (!copy || !copy->name.IsAlive()) {
    copy = std::make_shared<GpuTexture>();
    // A new copy has no contents yet, whatever the flag said about the old one.
    texture.gpu.stale = true;
  }
  if (std::exchange(texture.gpu.stale, false)) {
    // Texels that are read from their file only to be drawn need not be kept twice.
    const bool unused = texture.texels.empty();
    copy->Upload(texture);
    // Assigning a new vector frees the memory, which `clear` would not.
    if (unused) texture.texels = std::vector<uint8_t>();
  }
  return *copy;
}

void GpuTexture::Upload(const Texture& texture) {
  // A blank texture passes a null pointer, which makes `glTexImage2D` reserve storage without
  // filling it.
  const bool blank = texture.kind != Texture::Kind::picture && texture.texels.empty();
  const std::span<uint8_t> texels = blank ? std::span<uint8_t>() : texture.Texels();
  glBindTexture(Target(texture), name);
  // Drivers guess from the filter whether to leave room for mipmaps, and move the texture when they guessed wrong.
  glTexParameteri(Target(texture), GL_TEXTURE_MIN_FILTER, texture.mipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
  // The filter was just set behind the cache's back. Zero equals no real filter, so the next
  // `Bind` sets both filters again.
  minFilter = 0;
  for (int face = 0; face < FaceCount(texture); ++face) {
    glTexImage2D(FaceTarget(texture, face), 0, GL_RGBA8, texture.width, texture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 texels.data() + texels.size() / FaceCount(texture) * face);
  }
  // Level 0 has to be in place first, because the mipmaps are derived from it.
  if (!texture.mipmaps) return;
  if (Graphics::IsSoftware() && texture.kind == Texture::Kind::picture)
    return UploadMipmaps(texels.data(), texture.width, texture.height);
  glGenerateMipmap(Target(texture));
  if (texture.smooth && !Graphics::IsSoftware() && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) {
    glTexParameterf(Target(texture), GL_TEXTURE_MAX_ANISOTROPY_EXT, kAnisotropy);
  }
}

void GpuTexture::Bind(const Texture& texture, bool clamp) {
  GpuTexture& copy = Of(texture);
  const GLenum target = Target(texture);
  glBindTexture(target, copy.name);
  const GLint wrap = texture.repeat && !clamp ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  if (std::exchange(copy.wrap, wrap) != wrap) {
    glTexParameteri(target, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(target, GL_TEXTURE_WRAP_T, wrap);
  }
  // Blending two levels doubles a software rasteriser's work, and a tiling pattern hides the step between them.
  const GLint mipFilter =
      Graphics::IsSoftware() && wrap == GL_REPEAT ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
  // A texture that is not smooth uses its full-size level even if it has mipmaps.
  const GLint minFilter = !texture.smooth ? GL_NEAREST : texture.mipmaps ? mipFilter : GL_LINEAR;
  if (std::exchange(copy.minFilter, minFilter) != minFilter) {
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, minFilter);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, texture.smooth ? GL_LINEAR : GL_NEAREST);
  }
}

// Depth belongs to the framebuffer that is drawn into, and must have as many samples as its
// colour. The texture itself is attached later, by `BeginDrawing`.
void GpuTexture::MakeSurface(const Texture& texture, int samples) {
  surface = std::make_unique<Surface>();
  surface->samples = samples;
  glBindFramebuffer(GL_FRAMEBUFFER, samples > 0 ? surface->multisampledFramebuffer : surface->framebuffer);
  AddRenderbuffer(surface->depth, GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, samples, texture);
  if (samples > 0) AddRenderbuffer(surface->multisampledColor, GL_COLOR_ATTACHMENT0, GL_RGBA8, samples, texture);
}

void GpuTexture::BeginDrawing(const Texture& texture, int face, int samples) {
  GpuTexture& copy = Of(texture);
  if (!copy.surface || copy.surface->samples != samples) copy.MakeSurface(texture, samples);
  glBindFramebuffer(GL_FRAMEBUFFER, copy.surface->framebuffer);
  // The face may differ from call to call, so it is attached each time. With samples, this
  // framebuffer is only where `EndDrawing` resolves to, and the multisampled one is bound last to
  // receive the drawing.
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, FaceTarget(texture, face), copy.name, 0);
  if (samples > 0) glBindFramebuffer(GL_FRAMEBUFFER, copy.surface->multisampledFramebuffer);
  if (texture.kind == Texture::Kind::cube) texture.texels = {};
}

void GpuTexture::EndDrawing(const Texture& texture) {
  AwaitDrawing();
  const GpuTexture& copy = Of(texture);
  // The scissor test would cut the blit below down to its rectangle.
  glDisable(GL_SCISSOR_TEST);
  if (copy.surface->samples > 0) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, copy.surface->multisampledFramebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copy.surface->framebuffer);
    // Equal sizes on both sides are required when a multisampled buffer is resolved.
    glBlitFramebuffer(0, 0, texture.width, texture.height, 0, 0, texture.width, texture.height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
  }
  glBindFramebuffer(GL_READ_FRAMEBUFFER, copy.surface->framebuffer);
  if (texture.mipmaps) {
    glBindTexture(Target(texture), copy.name);
    // Drawing changed level 0 alone, so the smaller levels are out of date.
    glGenerateMipmap(Target(texture));
  }
}

void GpuTexture::AwaitDrawing() {
  if (Graphics::IsSoftware()) glFinish();
}

// Takes the copy as it is, not through `Of`, which could upload texels over what was drawn.
// Without a surface nothing was ever drawn, and the texels stay untouched.
bool GpuTexture::ReadBack(const Texture& texture) {
  const GpuTexture* copy = texture.gpu.resource.get();
  if (!copy || !copy->name.IsAlive() || !copy->surface) return false;
  const std::span<uint8_t> texels = texture.Texels();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, copy->surface->framebuffer);
  for (int face = 0; face < FaceCount(texture); ++face) {
    // Reading takes one face at a time, each into its own equal stretch of the texels.
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, FaceTarget(texture, face), copy->name, 0);
    glReadPixels(0, 0, texture.width, texture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                 texels.data() + texels.size() / FaceCount(texture) * face);
  }
  return true;
}
