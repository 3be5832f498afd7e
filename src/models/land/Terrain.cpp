// The lie of the land: the height maps that islands are mixed from, and the fixed isles of the match maps.
#include "engine/render/MeshBuilder.h"
#include "engine/render/Texture.h"

namespace {

constexpr int kMapSize = 128;

/// About -1 to 1, with one hill to `wavelength`.
float Swell(Vec2 at, float wavelength, int seed) {
  return 2 * PerlinNoise(at.x / wavelength + 17.3f * float(seed) + 50, at.y / wavelength + 7.7f * float(seed) + 50) - 1;
}

/// About 0 to 1: sharp crests with spurs.
float Ridges(Vec2 at, float wavelength, int seed) {
  const auto crest = [&](float length, int salt) {
    return Square(1 - Clamp01(1.6f * std::abs(Swell(at, length, seed + salt))));
  };
  return 0.68f * crest(wavelength, 0) + 0.32f * crest(wavelength * 0.45f, 1);
}

Vec2 Warp(Vec2 at, float wavelength, float reach, int seed) {
  return at + Vec2(Swell(at, wavelength, seed), Swell(at, wavelength, seed + 1)) * reach;
}

/// 1 at the centre, falling to 0 at the radius.
float Cone(Vec2 at, Vec2 centre, float radius) { return Clamp01(1 - Distance(at, centre) / radius); }

/// Turns a cone into a shore: a wide shelf and beach, then ever steeper flanks cut by ridges.
float Relief(float inland, float ridges) {
  return 0.2f * SmoothStep(0, 0.42f, inland) + 0.8f * SmoothStep(0.22f, 1.05f, inland) * (0.5f + 0.5f * ridges);
}

/// `heights` gets points from -0.5 to 0.5.
std::shared_ptr<Texture> DrawMap(const std::function<Color(Vec2)>& heights) {
  auto map = std::make_shared<Texture>(kMapSize, kMapSize);
  map->repeat = false;
  for (int y = 0; y < kMapSize; ++y)
    for (int x = 0; x < kMapSize; ++x) map->SetPixel(x, y, heights((Vec2(x, y) + 0.5f) / float(kMapSize) - 0.5f));
  return map;
}

/// Red is the heart of the island and the others are three lobes, which a negative weight turns into bays. Each has
/// a summit that the rest leave alone, so that any mix with a positive weight has land.
Color WildIsland(Vec2 at) {
  const Vec2 bent = Warp(at, 0.17f, 0.075f, 1);
  const float ridges = Ridges(at, 0.2f, 3);
  const auto lobe = [&](Vec2 centre, float radius) { return Relief(Cone(bent, centre, radius), ridges); };
  return {lobe({0, 0}, 0.33f), lobe({-0.2f, 0.1f}, 0.24f), lobe({0.19f, 0.13f}, 0.24f), lobe({0.02f, -0.22f}, 0.23f)};
}

// Harbours are laid out in metres from the quay, with the sea towards +z. Red is the ground that people live on;
// the other channels are hills, which keep their distance from it.

struct Harbour {
  Vec2 size;
  float middleZ = 0;    ///< Where the middle of the map lies.
  float halfWidth = 0;  ///< Of the straight stretch of shore.
  float depth = 0;      ///< Of the built-up ground behind it.
  float headlands = 0;  ///< How far the arms of the bay reach out.
  int seed = 0;

  Vec2 InMetres(Vec2 share) const { return share * size + Vec2(0, middleZ); }

  /// 0 in the settlement, 1 well away from it.
  float Wildness(Vec2 at) const {
    return SmoothStep(0, 170, Length(Vec2(std::max(std::abs(at.x) - halfWidth, 0.0f), std::max(-at.y - depth, 0.0f))));
  }

  /// Metres behind the nearest shore.
  float Inland(Vec2 at) const {
    const float arm = SmoothStep(halfWidth, halfWidth + 170, std::abs(at.x));
    const float bay = -at.y + arm * (headlands * 0.75f + 55 * Swell(at, 150, seed));
    const Vec2 fromMiddle = glm::abs(at - Vec2(0, middleZ));
    const Vec2 toEdge = size / 2.0f - fromMiddle;
    return std::min({bay, toEdge.x - 170 + 90 * Swell(at, 240, seed + 1), toEdge.y - 90});
  }

  Vec3 Hills(Vec2 at) const {
    const Vec2 bent = Warp(at, 260, 70, seed + 2);
    const float ridges = Ridges(at, 330, seed + 4), room = Wildness(at) * SmoothStep(10, 170, Inland(at));
    const auto massif = [&](float x, float behind) {
      const float cone = Cone(bent, {x, -depth - behind}, 430);
      return room * (0.1f + 0.62f * cone) * (0.42f + 0.58f * ridges);
    };
    return {massif(-270, 190), massif(290, 170), massif(10, 270)};
  }
};

float Interpolate(std::initializer_list<Vec2> points, float x) {
  Vec2 last = *points.begin();
  for (const Vec2& next : points) {
    if (x < next.x) return Lerp(last.y, next.y, InverseLerp(last.x, next.x, x));
    last = next;
  }
  return last.y;
}

/// The water is deep at the quay; elsewhere the shore shelves gently.
float Shelf(const Harbour& harbour, Vec2 at, float inland) {
  return inland < 0 ? inland * Lerp(1, 0.45f, harbour.Wildness({at.x * 1.6f, 0})) : inland;
}

std::shared_ptr<Texture> DrawTown(float halfWidth, float headlands, int seed) {
  const Harbour harbour{{2000, 1500}, -520, halfWidth, 110, headlands, seed};
  return DrawMap([&](Vec2 share) {
    const Vec2 at = harbour.InMetres(share);
    const float inland = Shelf(harbour, at, harbour.Inland(at));
    const float slope = Interpolate({{-40, 0}, {0, 0.095f}, {25, 0.16f}, {88, 0.46f}, {230, 0.8f}}, inland);
    return Color(slope * (1 + 0.3f * harbour.Wildness(at) * Swell(at, 120, seed)), harbour.Hills(at));
  });
}

std::shared_ptr<Texture> DrawBase(float headlands, int seed) {
  // The island's full red is 40.5 m, and it lies 5 m deep: this puts the yard 5 m above the water.
  constexpr float kYard = 10 / 40.5f;
  const Harbour harbour{{1300, 1300}, -380, 190, 185, headlands, seed};
  return DrawMap([&](Vec2 share) {
    const Vec2 at = harbour.InMetres(share);
    const float inland = harbour.Inland(at), wildness = harbour.Wildness(at);
    const float yard = Interpolate({{-75, 0}, {-18, 0.5f}, {12, 1}}, inland) * kYard;
    const float upland = wildness * SmoothStep(0, 140, inland) * (0.55f + 0.3f * Swell(at, 130, seed));
    return Color(yard + upland, harbour.Hills(at));
  });
}

/// "isle SEED RADIUS HEIGHT". Height 0 is the sea, and the radius takes in the shelf.
std::shared_ptr<Mesh> BuildIsle(std::string_view arguments) {
  constexpr float kSeaBed = -5, kBeachTop = 6.5f, kCellMetres = 13;
  Vec3 plan;
  ReadValue(plan, arguments);
  const int seed = int(plan.x), cells = std::max(int(2 * plan.y / kCellMetres), 12);

  const auto ground = [&](float u, float v) {
    const Vec2 at(2 * u - 1, 2 * v - 1);
    const float inland = Cone(Warp(at, 0.7f, 0.3f, seed), {}, 0.9f) * SmoothStep(1, 0.8f, Length(at));
    const float hill = std::pow(InverseLerp(0.36f, 1, inland), 1.4f) * (0.6f + 0.5f * Ridges(at, 0.7f, seed));
    return Vec3(at.x * plan.y, Lerp(kSeaBed, kBeachTop, inland / 0.4f) + plan.z * hill, at.y * plan.y);
  };
  const std::shared_ptr<Mesh> isle = MeshBuilder().Grid(cells, cells, ground).Build();

  std::vector<int> kept;
  const std::vector<int>& all = isle->Triangles();
  for (auto corner = all.begin(); corner != all.end(); corner += 3) {
    if (std::any_of(corner, corner + 3, [&](int i) { return isle->vertices[i].y > kSeaBed + 0.5f; }))
      kept.insert(kept.end(), corner, corner + 3);
  }
  isle->Triangles() = kept;
  isle->Apply();
  return isle;
}

/// Treetops from above. Red and green are how a crown's surface leans along x and z, blue tells one tree from the
/// next, and alpha is how near the top it lies.
std::shared_ptr<Texture> DrawCanopy() {
  constexpr int kSize = 256, kTrees = 900;
  auto canopy = std::make_shared<Texture>(kSize, kSize, Color(0.5f, 0.5f, 0.3f, 0));
  RandomStream random;
  for (int tree = 0; tree < kTrees; ++tree) {
    const int middleX = random.Range(kSize, 2 * kSize);
    const int middleY = random.Range(kSize, 2 * kSize);
    const int radius = random.Range(6, 13);
    const float kind = random.Value();
    const float stature = random.Range(0.6f, 1.0f);
    for (int y = -radius; y <= radius; ++y) {
      for (int x = -radius; x <= radius; ++x) {
        const Vec2 lean = Vec2(x, y) / float(radius);
        const float height = stature * (1 - LengthSquared(lean)) + random.Range(-0.12f, 0.0f);
        const int u = (middleX + x) % kSize, v = (middleY + y) % kSize;
        if (height > canopy->GetPixel(u, v).a) canopy->SetPixel(u, v, {lean * 0.5f + 0.5f, kind, height});
      }
    }
  }
  return canopy;
}

const TextureGenerator kMaps[] = {
    {"land/canopy", DrawCanopy},
    {"land/mixed", [] { return DrawMap([](Vec2) { return kClear; }); }},
    {"land/wild", [] { return DrawMap(WildIsland); }},
    {"land/town0", [] { return DrawTown(230, 120, 10); }},
    {"land/town1", [] { return DrawTown(210, 170, 20); }},
    {"land/town2", [] { return DrawTown(260, 60, 30); }},
    {"land/town3", [] { return DrawTown(220, 150, 40); }},
    {"land/cove", [] { return DrawTown(190, 260, 50); }},
    {"land/base0", [] { return DrawBase(150, 60); }},
    {"land/base1", [] { return DrawBase(80, 70); }},
    {"land/base2", [] { return DrawBase(190, 80); }},
};
/// "track LENGTH": trodden earth along z, which fades into the grass at its edges and ends.
const MeshGenerator track("track", [](std::string_view arguments) -> std::shared_ptr<Mesh> {
  constexpr float kWidth = 15, kStep = 8;
  const std::optional<float> length = Str::ParseFloat(arguments);
  if (!length) return nullptr;
  const std::shared_ptr<Mesh> strip =
      MeshBuilder()
          .Grid(4, int(*length / kStep) + 2,
                [&](float u, float v) {
                  return Vec3((u - 0.5f) * kWidth + 3 * Swell({u * kWidth, v * *length}, 23, 1), 0, v * *length);
                })
          .Build();
  strip->colors.clear();
  for (const Vec2& uv : strip->uv) {
    const bool verge = uv.x == 0 || uv.x == 1 || uv.y == 0 || uv.y == 1;
    strip->colors.push_back(WithAlpha(kWhite, verge ? 0 : uv.x == 0.5f ? 0.9f : 0.6f));
  }
  strip->Apply();
  return strip;
});
const MeshGenerator isle("isle", BuildIsle);

}  // namespace
