// How the globe is laid flat. The chart, the open world and the bake of their coastlines all measure by this.
#pragma once

namespace ChartProjection {

/// In degrees, on the chart or on the coast texture, as its name says; x runs east and y north.
struct Point {
  float x = 0, y = 0;
};

inline constexpr float mileMul = 50.6f;  ///< Miles to a chart unit.
inline constexpr float kMilesPerDegreeNorth = 69.05f;

/// Two towns pin the coast texture to the globe. The first is also the origin of the chart.
struct Pin {
  int area;
  Point degrees;
  Point uv;
};
inline constexpr Pin kNewOrleans{190, {-89.39f, 30.09f}, {330 / 1024.0f, 682 / 1024.0f}};
inline constexpr Pin kRecife{139, {-34.80f, -8.06f}, {997 / 1024.0f, 209 / 1024.0f}};

inline constexpr Point kUvPerDegree{(kRecife.uv.x - kNewOrleans.uv.x) / (kRecife.degrees.x - kNewOrleans.degrees.x),
                                    (kRecife.uv.y - kNewOrleans.uv.y) / (kRecife.degrees.y - kNewOrleans.degrees.y)};
/// The side of the square coast texture.
inline constexpr float kTextureMiles = kMilesPerDegreeNorth / kUvPerDegree.y;
inline constexpr float kTextureUnits = kTextureMiles / mileMul;

/// The corners of the chart's sheet, in chart units, as the template "chart/Sheet" lays it out.
inline constexpr Point kSheetMin{-17, -74.7f}, kSheetMax{76, 22.9f};

constexpr Point ToTexture(Point degrees) {
  return {kNewOrleans.uv.x + (degrees.x - kNewOrleans.degrees.x) * kUvPerDegree.x,
          kNewOrleans.uv.y + (degrees.y - kNewOrleans.degrees.y) * kUvPerDegree.y};
}

constexpr Point ToChart(Point degrees) {
  const Point uv = ToTexture(degrees);
  return {(uv.x - kNewOrleans.uv.x) * kTextureUnits, (uv.y - kNewOrleans.uv.y) * kTextureUnits};
}

constexpr float ToLatitude(float chartNorth) {
  return kNewOrleans.degrees.y + chartNorth / (kTextureUnits * kUvPerDegree.y);
}

}  // namespace ChartProjection
