#pragma once

#include "engine/core/Math.h"
#include "engine/render/GpuCopy.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class GpuTexture;

/// A picture of 8-bit RGBA texels, open to reading and writing. Texel (0, 0) is at the bottom left.
class Texture {
public:
  std::string name;
  bool repeat = true;  ///< else coordinates are clamped to the edge
  bool smooth = true;  ///< else texels show as squares
  bool mipmaps = true;

  Texture(int width, int height, Color fill = Color(1));
  virtual ~Texture() = default;

  /// A shared texture: "ui/panel" is baked from `content/art/ui/panel.svg`, "icon:anchor" comes
  /// from the icon set, and other names from a `TextureGenerator`. Empty if there is none.
  static std::shared_ptr<Texture> Load(std::string_view path);
  /// Reads the bytes of a PNG or JPEG file. Empty if they are neither.
  static std::shared_ptr<Texture> Decode(std::string_view bytes);

  int Width() const { return width; }
  int Height() const { return height; }

  Color GetPixel(int x, int y) const;
  /// Bilinear, at coordinates where 0..1 spans the picture.
  Color Sample(float u, float v) const;
  void SetPixel(int x, int y, Color color);
  /// Has the changed texels drawn.
  void Apply() { gpu.stale = true; }

  bool SavePng(const std::string& file) const;

protected:
  enum class Kind { picture, renderTarget, cube };
  Texture(Kind kind, int width, int height);
  size_t IndexOf(int x, int y, int face = 0) const;
  Color ReadTexel(size_t index) const;
  void WriteTexel(size_t index, Color color);

private:
  friend class GpuTexture;
  std::span<std::uint8_t> Texels() const;

  Kind kind = Kind::picture;
  int width;
  int height;
  /// A baked file is decoded when its texels are first needed.
  std::string source;
  mutable std::vector<std::uint8_t> texels;
  mutable GpuCopy<GpuTexture> gpu;
};

/// A texture that a camera draws into (`Camera::target`).
class RenderTexture : public Texture {
public:
  RenderTexture(int width, int height);

  /// Fetches what was drawn, for `GetPixel` and `SavePng`. False if drawing is switched off.
  bool ReadBack();
};

/// Six square pictures around a point, in the order +x, -x, +y, -y, +z, -z; a `samplerCube` to
/// shaders. Texel (0, 0) of a side face is its top left as seen from inside.
class CubeMap : public Texture {
public:
  static constexpr int kFaceCount = 6;

  explicit CubeMap(int size);

  /// What `Camera::RenderToCube` drew is fetched on the first read.
  Color GetPixel(int face, int x, int y) const;
  void SetPixel(int face, int x, int y, Color color);
};

/// Gives a computed texture a name for `Texture::Load` and content. Define one at file scope.
struct TextureGenerator {
  TextureGenerator(std::string_view name, std::function<std::shared_ptr<Texture>()> make);
};
