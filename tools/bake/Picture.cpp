/*
 * Renders SVG text into straight-alpha pixels and writes pictures as PNG files. FromSvg lets
 * librsvg draw on a cairo surface, undoes the premultiplied alpha of each pixel and then spreads
 * the visible colours into the transparent ones. The C objects sit in owning pointers, so they are
 * released when a step throws as well.
 */
#include "Picture.h"

#include <librsvg/rsvg.h>
#include <stb/stb_image_write.h>

#include <cmath>
#include <cstring>
#include <memory>
#include <stdexcept>

namespace {

// The release function is part of the deleter's type, so the pointer needs no deleter argument.
template <class T, auto release>
using Owned = std::unique_ptr<T, std::integral_constant<decltype(release), release>>;

// Takes over the error, and frees it once the exception has copied its message.
[[noreturn]] void Fail(GError* error) {
  const Owned<GError, g_error_free> owned(error);
  throw std::runtime_error(error->message);
}

// Divides each colour by alpha, rounding to the nearest: 64 at alpha 128 becomes (64 * 255 + 64) /
// 128 = 128.
Picture::Pixel Unpremultiply(std::uint32_t argb) {
  const unsigned alpha = argb >> 24;
  if (alpha == 0) return {};
  const auto channel = [&](int shift) {
    return std::uint8_t(std::min(255u, (((argb >> shift) & 0xFF) * 255 + alpha / 2) / alpha));
  };
  return {channel(16), channel(8), channel(0), std::uint8_t(alpha)};
}

}  // namespace

Picture Picture::FromSvg(const std::string& svg) {
  GError* error = nullptr;
  const Owned<RsvgHandle, g_object_unref> document(
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
  if (!document) Fail(error);
  RsvgRectangle page{};
  if (!rsvg_handle_get_intrinsic_size_in_pixels(document.get(), &page.width, &page.height) || page.width < 1 ||
      page.height < 1)
    throw std::runtime_error("the <svg> element needs a width and a height in pixels");

  Picture picture(int(std::lround(page.width)), int(std::lround(page.height)));
  const Owned<cairo_surface_t, cairo_surface_destroy> surface(
      cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width, picture.height));
  const Owned<cairo_t, cairo_destroy> canvas(cairo_create(surface.get()));
  if (!rsvg_handle_render_document(document.get(), canvas.get(), &page, &error)) Fail(error);
  cairo_surface_flush(surface.get());

  const unsigned char* drawn = cairo_image_surface_get_data(surface.get());
  // Cairo's rows of 32-bit pixels have no padding, so one pointer can run through the whole
  // surface.
  for (Pixel& pixel : picture.pixels) {
    std::uint32_t argb = 0;
    std::memcpy(&argb, drawn, sizeof argb);
    drawn += sizeof argb;
    pixel = Unpremultiply(argb);
  }
  picture.BleedColors();
  return picture;
}

/// Gives every transparent pixel the colour of a nearest visible one. Filtering mixes them in, and
/// left black they would draw a dark fringe round every shape.
void Picture::BleedColors() {
  std::vector<bool> colored(pixels.size());
  std::vector<int> front;
  for (int i = 0; i < width * height; ++i)
    if (pixels[i][3] > 0) {
      colored[i] = true;
      front.push_back(i);
    }
  // A breadth-first search from all visible pixels at once: the list grows as it is read, so
  // nearer pixels are coloured first. With nothing visible it ends at once.
  for (std::size_t next = 0; next < front.size(); ++next) {
    const int from = front[next];
    const auto spread = [&](bool inside, int to) {
      // `inside` must be tested first, as `to` may lie outside the picture.
      if (!inside || colored[to]) return;
      colored[to] = true;
      pixels[to] = {pixels[from][0], pixels[from][1], pixels[from][2], 0};
      front.push_back(to);
    };
    spread(from % width > 0, from - 1);
    spread(from % width < width - 1, from + 1);
    spread(from / width > 0, from - width);
    spread(from / width < height - 1, from + width);
  }
}

void Picture::Save(const std::filesystem::path& file) const {
  if (!stbi_write_png(file.c_str(), width, height, sizeof(Pixel), pixels.data(), 0))
    throw std::runtime_error("cannot write " + file.string());
}
