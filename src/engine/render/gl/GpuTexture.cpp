#include "engine/render/gl/GpuTexture.h"

#include <utility>

#include "engine/render/Graphics.h"

namespace {

constexpr float kAnisotropy = 8;

void AddRenderbuffer(GLuint buffer, GLenum attachment, GLenum format, int samples, const Texture& texture) {
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, texture.Width(), texture.Height());
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
}

}  // namespace

GLenum GpuTexture::Target(const Texture& texture) {
  return texture.kind == Texture::Kind::cube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
}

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
    texture.gpu.stale = true;
  }
  if (std::exchange(texture.gpu.stale, false)) copy->Upload(texture);
  return *copy;
}

void GpuTexture::Upload(const Texture& texture) {
  const bool blank = texture.kind != Texture::Kind::picture && texture.texels.empty();
  const std::span<uint8_t> texels = blank ? std::span<uint8_t>() : texture.Texels();
  glBindTexture(Target(texture), name);
  for (int face = 0; face < FaceCount(texture); ++face) {
    glTexImage2D(FaceTarget(texture, face), 0, GL_RGBA8, texture.width, texture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 texels.data() + texels.size() / FaceCount(texture) * face);
  }
  if (!texture.mipmaps) return;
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
  const GLint minFilter = !texture.smooth ? GL_NEAREST : texture.mipmaps ? mipFilter : GL_LINEAR;
  if (std::exchange(copy.minFilter, minFilter) != minFilter) {
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, minFilter);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, texture.smooth ? GL_LINEAR : GL_NEAREST);
  }
}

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
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, FaceTarget(texture, face), copy.name, 0);
  if (samples > 0) glBindFramebuffer(GL_FRAMEBUFFER, copy.surface->multisampledFramebuffer);
  if (texture.kind == Texture::Kind::cube) texture.texels = {};
}

void GpuTexture::EndDrawing(const Texture& texture) {
  const GpuTexture& copy = Of(texture);
  glDisable(GL_SCISSOR_TEST);
  if (copy.surface->samples > 0) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, copy.surface->multisampledFramebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copy.surface->framebuffer);
    glBlitFramebuffer(0, 0, texture.width, texture.height, 0, 0, texture.width, texture.height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
  }
  glBindFramebuffer(GL_READ_FRAMEBUFFER, copy.surface->framebuffer);
  if (texture.mipmaps) {
    glBindTexture(Target(texture), copy.name);
    glGenerateMipmap(Target(texture));
  }
}

bool GpuTexture::ReadBack(const Texture& texture) {
  const GpuTexture* copy = texture.gpu.resource.get();
  if (!copy || !copy->name.IsAlive() || !copy->surface) return false;
  const std::span<uint8_t> texels = texture.Texels();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, copy->surface->framebuffer);
  for (int face = 0; face < FaceCount(texture); ++face) {
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, FaceTarget(texture, face), copy->name, 0);
    glReadPixels(0, 0, texture.width, texture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                 texels.data() + texels.size() / FaceCount(texture) * face);
  }
  return true;
}
