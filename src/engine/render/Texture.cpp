/*
 * Keeps pictures as RGBA bytes in memory, which come from a file, encoded bytes, a named generator
 * or the graphics card. `Load` shares textures by lower-case name and reads only the size of a
 * file; its texels follow when `Texels` is first called, and reading and writing pixels both go
 * through that. `SetPixel` changes just the copy in memory, so a caller finishes its changes with
 * `Apply`.
 */
#include "engine/render/Texture.h"

#include <png.h>
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include <map>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Str.h"
#include "engine/render/gl/GpuTexture.h"

namespace {

constexpr int kChannels = 4;
constexpr std::string_view kIconPrefix = "icon:";
/// Downloaded pictures are not trusted with more memory than this allows.
constexpr int kMaxDecodedSide = 8192;

using Generator = std::function<std::shared_ptr<Texture>()>;
using Decoded = std::unique_ptr<stbi_uc, void (*)(void*)>;

// The map lives inside a function because generators register while file-scope objects are being
// constructed, in an order that C++ does not fix between files. It is thus made on first use.
std::map<std::string, Generator>& Generators() {
  static std::map<std::string, Generator> generators;
  return generators;
}

/// Files keep the top row first, textures the bottom one.
std::vector<uint8_t> FlipRows(const uint8_t* texels, int width, int height) {
  const size_t row = size_t(width) * kChannels;
  std::vector<uint8_t> flipped;
  flipped.reserve(row * height);
  for (int y = height - 1; y >= 0; --y) flipped.insert(flipped.end(), texels + y * row, texels + (y + 1) * row);
  return flipped;
}

/// With libpng, which is some three times as fast as stb and needs no second copy of the picture.
bool ReadPng(const std::string& file, int width, int height, std::span<uint8_t> texels) {
  png_image image{.version = PNG_IMAGE_VERSION};
  // Releases what libpng holds on every way out, the early returns included.
  const std::unique_ptr<png_image, void (*)(png_image*)> reading(&image, png_image_free);
  if (!png_image_begin_read_from_file(&image, file.c_str())) return false;
  // `texels` was sized from an earlier look at the header. If the file has changed since, its rows
  // would not fit.
  if (int(image.width) != width || int(image.height) != height) return false;
  image.format = PNG_FORMAT_RGBA;
  // A negative stride makes libpng store the rows from the bottom up: for a width of 256 it is
  // -1024 bytes.
  const int bottomRowFirst = -width * kChannels;
  return png_image_finish_read(&image, nullptr, texels.data(), bottomRowFirst, nullptr);
}

// At size 4, index 5 becomes 1 when repeating and 3 when clamped.
int Wrap(int index, int size, bool repeat) { return repeat ? Modulo(index, size) : Clamp(index, 0, size - 1); }

}  // namespace

TextureGenerator::TextureGenerator(std::string_view name, Generator make) {
  // `emplace` keeps the first generator of a name and drops later ones. The lower case matches the
  // keys of `Load`.
  Generators().emplace(Str::ToLower(name), std::move(make));
}

Texture::Texture(Kind kind, int width, int height)
    : kind(kind), width(std::max(width, 1)), height(std::max(height, 1)) {}

Texture::Texture(int width, int height, Color fill) : Texture(Kind::picture, width, height) {
  // This call also allots the texels, so it must come before the loop, which then copies each byte
  // from the texel before it.
  SetPixel(0, 0, fill);
  for (size_t i = kChannels; i < texels.size(); ++i) texels[i] = texels[i - kChannels];
}

std::shared_ptr<Texture> Texture::Load(std::string_view path) {
  static std::map<std::string, std::shared_ptr<Texture>> loaded;
  const std::string key = Str::ToLower(path);
  if (const auto known = loaded.find(key); known != loaded.end()) return known->second;

  std::shared_ptr<Texture> texture;
  const bool icon = key.starts_with(kIconPrefix);
  int width = 0, height = 0;
  // A generator goes before a file of the same name.
  if (const auto generator = Generators().find(key); generator != Generators().end()) {
    texture = generator->second();
  } else if (const auto file =
                 Content::Locate((icon ? "icons/" + key.substr(kIconPrefix.size()) : "art/" + key) + ".png");
             file && stbi_info(file->c_str(), &width, &height, nullptr)) {
    // `make_shared` cannot reach the protected constructor, so a temporary is made here and
    // copied.
    texture = std::make_shared<Texture>(Texture(Kind::picture, width, height));
    texture->source = *file;
    texture->repeat = !icon;
  }
  // A failure is not remembered, so the next call for this name searches again.
  if (!texture) return nullptr;
  texture->name = path;
  return loaded[key] = texture;
}

std::shared_ptr<Texture> Texture::Decode(std::string_view bytes) {
  const auto* data = reinterpret_cast<const stbi_uc*>(bytes.data());
  const int size = int(bytes.size());
  int width = 0, height = 0;
  // Checks the signature first because stb_image would accept other formats too.
  if (!bytes.starts_with("\x89PNG") && !bytes.starts_with("\xFF\xD8")) return nullptr;
  if (!stbi_info_from_memory(data, size, &width, &height, nullptr)) return nullptr;
  // The size comes from the header alone, so a picture that is too large is refused before it is
  // decoded.
  if (std::max(width, height) > kMaxDecodedSide) return nullptr;
  const Decoded decoded(stbi_load_from_memory(data, size, &width, &height, nullptr, kChannels), stbi_image_free);
  if (!decoded) return nullptr;
  auto texture = std::make_shared<Texture>(Texture(Kind::picture, width, height));
  texture->texels = FlipRows(decoded.get(), width, height);
  return texture;
}

std::span<uint8_t> Texture::Texels() const {
  // Both sides are at least 1, so an empty buffer can only mean that nothing has been fetched yet.
  if (!texels.empty()) return texels;
  // The buffer is filled with zeros and stays allotted if reading fails, so callers still get
  // texels to index and the error is logged once.
  texels.resize(size_t(width) * height * kChannels * (kind == Kind::cube ? CubeMap::kFaceCount : 1));
  if (!source.empty() && !ReadPng(source, width, height, texels)) Log::Error("The picture {} is damaged", source);
  if (kind == Kind::cube) GpuTexture::ReadBack(*this);
  return texels;
}

Color Texture::ReadTexel(size_t index) const {
  const uint8_t* texel = &Texels()[index * kChannels];
  return Color(texel[0], texel[1], texel[2], texel[3]) / 255.0f;
}

void Texture::WriteTexel(size_t index, Color color) {
  uint8_t* texel = &Texels()[index * kChannels];
  // Values outside 0..1 are clamped before they are narrowed to a byte: 1.5 is stored as 255 and
  // 0.2 as 51.
  for (int channel = 0; channel < kChannels; ++channel)
    texel[channel] = uint8_t(RoundToInt(Clamp01(color[channel]) * 255));
}

size_t Texture::IndexOf(int x, int y, int face) const {
  // Faces follow one another, each row by row: on a cube of size 4, face 2, x 1, y 3 is texel (2 *
  // 4 + 3) * 4 + 1 = 45. The face is clamped even if the texture repeats.
  return (size_t(Wrap(face, CubeMap::kFaceCount, false)) * height + Wrap(y, height, repeat)) * width +
         Wrap(x, width, repeat);
}

Color Texture::GetPixel(int x, int y) const { return ReadTexel(IndexOf(x, y)); }

void Texture::SetPixel(int x, int y, Color color) { WriteTexel(IndexOf(x, y), color); }

Color Texture::Sample(float u, float v) const {
  // Texel centres lie at halves, hence the shift: at a width of 4, u = 0.5 becomes 1.5, midway
  // between texels 1 and 2. Neighbours beyond the edge are wrapped or clamped by `IndexOf`.
  const Vec2 at = Vec2(u * width, v * height) - 0.5f;
  const int x = FloorToInt(at.x), y = FloorToInt(at.y);
  const auto row = [&](int line) { return Lerp(GetPixel(x, line), GetPixel(x + 1, line), at.x - x); };
  return Lerp(row(y), row(y + 1), at.y - y);
}

bool Texture::SavePng(const std::string& file) const {
  return stbi_write_png(file.c_str(), width, height, kChannels, FlipRows(Texels().data(), width, height).data(), 0);
}

RenderTexture::RenderTexture(int width, int height) : Texture(Kind::renderTarget, width, height) {
  repeat = false;
  mipmaps = false;
}

// `Texels` fetches by itself only for cubes, so for a render target the caller has to ask before
// reading pixels.
bool RenderTexture::ReadBack() { return GpuTexture::ReadBack(*this); }

CubeMap::CubeMap(int size) : Texture(Kind::cube, size, size) {
  repeat = false;
  mipmaps = false;
}

Color CubeMap::GetPixel(int face, int x, int y) const { return ReadTexel(IndexOf(x, y, face)); }

void CubeMap::SetPixel(int face, int x, int y, Color color) { WriteTexel(IndexOf(x, y, face), color); }
