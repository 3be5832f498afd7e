/*
 * Turns a seed into an island's mesh. InitRandom seeds the shared generator, lets one of three
 * methods choose the measures and calls Init, which bakes the mixed heights into `tmpTex`, samples
 * them into a grid, smooths it, drops the sea bed and hands the mesh to renderer and collider.
 * Seed and height map must therefore be set before InitRandom, and whoever wants other random
 * numbers afterwards must seed again.
 */
#include "world/islands/IslandGenerator.h"

#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "ui/settings/MUI_data.h"
#include "world/meshes/Tangents.h"

COMPONENT(IslandGenerator,
          FIELDS(segmentX, segmentZ, sizeX, sizeZ, scale, scaleR, scaleG, scaleB, scaleA, displacement, square, myBase,
                 town, smooth, perlin, waves, perlinScale, tmpTex, hmap, seed, changeSeed, flipX),
          MESSAGES(SetSeed, SetHMap, InitRandom));
COMPONENT(RandomIsland);

namespace {

/// The weights of the green, blue and alpha hills. Towns use all of these, bases the first few.
constexpr Vec3 kHillMixes[] = {{1, 0, 0}, {0, 1, 0},     {0, 0, 1},     {1, 1, 0},    {0, 1, 1},
                               {1, 0, 1}, {-1, 1, 0.7f}, {0.7f, -1, 1}, {1, 0.7f, -1}};
constexpr int kTownMixes = 9;
constexpr int kBaseMixes = 5;
constexpr float kCellsPerMetre = 0.07f;
constexpr float kLowestLand = 0.1f;

// A crest is the fourth power of the mean of two sines, so it lies between 0 and 1, troughs rise
// like peaks, and the sum stays within 0 to 0.9.
float DuneHeight(float u, float v) {
  const auto crest = [](float x, float z) { return Square(Square((std::sin(x) + std::sin(z)) / 2)); };
  return 0.4f * crest(4 * kPi * u, kPi * v) + 0.3f * crest(6 * kPi * u + 0.5f, 2 * kPi * v) +
         0.2f * crest(8 * kPi * u, 3 * kPi * v);
}

}  // namespace

void IslandGenerator::SetGBAS(Vec4 v) {
  scaleG = v.x;
  scaleB = v.y;
  scaleA = v.z;
  scale = v.w;
}

// Choosing the measures.

void IslandGenerator::InitRandom() {
  if (changeSeed) ++seed;
  // All later draws follow from this seed, so adding, dropping or reordering one changes the
  // islands that existing seeds give.
  Random::Seed(seed);
  const float quality = MUI_data::GetFloat(eSlider::graphicsQuality);
  if (town) {
    ChooseTownShape();
  } else if (myBase) {
    ChooseBaseShape();
  } else {
    ChooseRandomShape(quality);
  }
  // At quality 0.5 a town's 48 by 36 cells become 36 by 27. The chosen shape sets both counts anew
  // each time, so repeated calls do not shrink the grid further.
  segmentX = int(float(segmentX) * Lerp(0.5f, 1, quality));
  segmentZ = int(float(segmentZ) * Lerp(0.5f, 1, quality));
  Init();
}

void IslandGenerator::ChooseTownShape() {
  segmentX = 48;
  segmentZ = 36;
  sizeX = 2000;
  sizeZ = 1500;
  const int mix = seed % kTownMixes;
  // Seed 15 gives 15 % 9 = 6, which is green -1, blue 1 and alpha 0.7. A negative seed leaves a
  // negative remainder, and then the weights stay as the fields have them.
  SetGBAS({mix < 0 ? Vec3(scaleG, scaleB, scaleA) : kHillMixes[mix], 110});
  scaleR = Random::Range(0.2f, 0.4f);
  flipX = Random::Range(0, 2) > 0;
  smooth = 0.5f;
}

void IslandGenerator::ChooseBaseShape() {
  segmentX = segmentZ = 45;
  sizeX = sizeZ = 1300;
  const int mix = seed % kBaseMixes;
  // For a negative seed only the red channel is left to shape the base.
  SetGBAS({mix < 0 ? kZero : kHillMixes[mix], 90});
  scaleR = 0.3f;
  smooth = 0.5f;
}

void IslandGenerator::ChooseRandomShape(float quality) {
  sizeX = float(Random::Range(800, 2000));
  sizeZ = sizeX * Random::Range(0.8f, 1.3f);
  scale = (sizeX + sizeZ) * Random::Range(0.03f, 0.06f);
  segmentX = int(sizeX * kCellsPerMetre);
  segmentZ = int(sizeZ * kCellsPerMetre);

  const std::array weights{&scaleR, &scaleG, &scaleB, &scaleA};
  for (float* weight : weights) *weight = Random::Range(-1.0f, 1.0f);
  // Red, green and blue never all add up: blue is turned to cut into the other two.
  if (scaleR > 0 && scaleG > 0 && scaleB > 0) {
    scaleB = -scaleB;
    scaleA = -scaleA;
  }
  const float total = scaleR + scaleA + scaleG + scaleB;
  if (total < 0.3f) {
    scaleR = Random::Range(0.5f, 1.0f);
  } else if (total > 2) {
    // Brings the sum back to 1, as high weights would make the island too tall for its scale: 1,
    // 0.8, -0.1 and 0.8 add up to 2.5 and become 0.4, 0.32, -0.04 and 0.32.
    for (float* weight : weights) *weight /= total;
  }
  scale *= Lerp(1, 0.8f, quality);
  smooth = 1;
}

// Building.

void IslandGenerator::Init() {
  // The working texture is needed even for Perlin noise, because PrepareTexture fills it in every
  // case.
  if (!tmpTex || (!hmap && !waves)) return ReportProblem("an island needs a working texture and a height map");
  PrepareTexture();
  LayGrid();
  if (smooth > 0) SmoothGrid();
  Triangulate();
  UpdateMesh();
  UpdateMeshCollider();
}

float IslandGenerator::MixedHeight(float u, float v) const {
  if (waves) return DuneHeight(u, v);
  Color texel = hmap->Sample(u, v);
  // Squared ahead of the weights, so that a negative weight still lowers the ground.
  if (square) texel *= texel;
  return texel.r * scaleR + texel.g * scaleG + texel.b * scaleB + texel.a * scaleA;
}

void IslandGenerator::PrepareTexture() {
  const int width = tmpTex->Width(), height = tmpTex->Height();
  for (int j = 0; j < height; ++j) {
    for (int i = 0; i < width; ++i)
      tmpTex->SetPixel(i, j, {MixedHeight(float(i) / float(width), float(j) / float(height)), 0, 0, 0});
  }
  tmpTex->Apply();
}

float IslandGenerator::HeightInGrid(float a, float b) const {
  const float cellsX = float(segmentX), cellsZ = float(segmentZ);
  if (!perlin) return tmpTex->Sample((flipX ? float(vertX) - a : a) / cellsX, b / cellsZ).r * scale;
  const float noise = PerlinNoise(perlinScale * a / cellsX, perlinScale * b / cellsZ) * scaleR;
  return (square ? Square(noise) : noise) * scale;
}

void IslandGenerator::LayGrid() {
  vertX = segmentX + 1;
  vertZ = segmentZ + 1;
  vertices.resize(size_t(vertX * vertZ));
  uv.resize(vertices.size());
  for (int i = 0; i < vertX; ++i) {
    for (int j = 0; j < vertZ; ++j) {
      const float a = float(i) + Random::Range(-displacement, displacement);
      const float b = float(j) + Random::Range(-displacement, displacement);
      const bool border = i == 0 || j == 0 || i == segmentX || j == segmentZ;
      // The border is held at 0 so that the land runs down to the sea bed at its edges. Dunes have
      // no such rim, and the extra 1 keeps their flats above kLowestLand, or Triangulate would cut
      // holes in them.
      const float y = waves ? HeightInGrid(a, b) + 1 : border ? 0 : HeightInGrid(a, b);
      const Vec2 share(a / float(segmentX), b / float(segmentZ));
      vertices[i + j * vertX] = {sizeX * (share.x - 0.5f), y, sizeZ * (share.y - 0.5f)};
      uv[i + j * vertX] = share;
    }
  }
}

// Works in place, so two of the four neighbours are already smoothed and the order of the loops
// shapes the result. With `smooth` at 0.5, a height of 10 among neighbours that average 6 becomes
// 8. The border is left alone.
void IslandGenerator::SmoothGrid() {
  const auto y = [this](int i, int j) -> float& { return vertices[i + j * vertX].y; };
  for (int i = 1; i < segmentX - 1; ++i) {
    for (int j = 1; j < segmentZ - 1; ++j)
      y(i, j) = (1 - smooth) * y(i, j) + smooth * 0.25f * (y(i + 1, j) + y(i - 1, j) + y(i, j + 1) + y(i, j - 1));
  }
}

void IslandGenerator::Triangulate() {
  triangles.clear();
  const auto y = [this](int corner) { return vertices[corner].y; };
  const auto addIfLand = [&](int a, int b, int c) {
    // One corner above the limit is enough, which keeps the slopes that run from the shore to the
    // bed.
    if (y(a) > kLowestLand || y(b) > kLowestLand || y(c) > kLowestLand) triangles.insert(triangles.end(), {a, b, c});
  };
  for (int i = 0; i < segmentX; ++i) {
    for (int j = 0; j < segmentZ; ++j) {
      const int p00 = i + j * vertX, p10 = p00 + 1, p01 = p00 + vertX, p11 = p01 + 1;
      // The more level diagonal follows the contour, which keeps ridges and shores from looking sawn.
      if (std::abs(y(p00) - y(p11)) > std::abs(y(p10) - y(p01))) {
        // With 5 and 9 at p00 and p11 but 6 at both others, 4 > 0 and the cut runs from p01 to
        // p10. All four triangles turn the same way round, which their normals depend on.
        addIfLand(p00, p01, p10);
        addIfLand(p01, p11, p10);
      } else {
        addIfLand(p00, p01, p11);
        addIfLand(p00, p11, p10);
      }
    }
  }
}

void IslandGenerator::UpdateMesh() {
  auto* renderer = object->Get<Renderer>();
  if (!renderer) return Log::Error("MeshFilter not found!");
  // Each build makes a new mesh and keeps it in `mesh`, where UpdateMeshCollider picks it up;
  // hence this runs first.
  renderer->mesh = mesh = std::make_shared<Mesh>();
  mesh->vertices = vertices;
  mesh->uv = uv;
  mesh->Triangles() = triangles;
  mesh->RecalculateNormals();
  CreateTangent(*mesh);
  mesh->Apply();
}

void IslandGenerator::UpdateMeshCollider() {
  auto* collider = object->Get<MeshCollider>();
  if (!collider) return Log::Error("MeshCollider not found!");
  collider->SetMesh(mesh);
}

void IslandGenerator::CreateTangent(Mesh& m) { SolveTangents(m); }

void RandomIsland::Start() {
  Vec3 size;
  size.x = Random::Range(0.5f, 1.5f);
  size.y = Random::Range(0.5f, 1.2f);
  size.z = Random::Range(0.5f, 1.5f);
  object->SetLocalScale(size);
  // Heading and depth add to those the object was placed with, whereas the scale replaces its own.
  object->Rotate(0, float(Random::Range(0, 300)), 0);
  object->Move(-kUp * float(Random::Range(0, 50)));
}
