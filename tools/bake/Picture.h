#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

/// An RGBA picture with straight alpha, top row first, on its way to a PNG file.
struct Picture {
  using Pixel = std::array<std::uint8_t, 4>;

  Picture(int width, int height) : width(width), height(height), pixels(width * height) {}

  /// Draws an SVG document at its own width and height.
  static Picture FromSvg(const std::string& svg);

  Pixel& At(int x, int y) { return pixels[y * width + x]; }
  void Save(const std::filesystem::path& file) const;

  int width;
  int height;
  std::vector<Pixel> pixels;

private:
  void BleedColors();
};
