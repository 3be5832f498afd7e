// What drifts or lies in the open sea: crates, castaways, wrecks and reefs. The waterline is at y = 0.
#include "engine/Engine.h"
#include "engine/render/MeshBuilder.h"
#include "models/land/Masonry.h"

namespace {

// Meshes for things met at sea are built here from boxes, tubes and curved sheets, and tied to
// names by static generators. The raft and the boat share a signal, while the boat and the wreck
// take their curves from OpenHull, which turns a place along and up the side into a point. Wreck
// and reef draw from streams with fixed seeds, so a rebuilt mesh has the same shape, as long as
// the order of the draws is kept.
constexpr Color kDeal = Hex(0xB98F58);
constexpr Color kOak = Hex(0x7A5533);
constexpr Color kDriftwood = Hex(0x6F6558);
constexpr Color kWeed = Hex(0x3C4A30);
constexpr Color kCanvas = Hex(0xE4D9BF);
constexpr Color kRock = Hex(0x968B78);
constexpr Color kCoral = Hex(0xB0976A);
constexpr Color kBluePaint = Hex(0x3A5A86);

// The product scales alpha along with the colour, so alpha is put back to 1.
Color Shaded(Color color, float light) { return WithAlpha(color * light, 1); }

/// Boards on a frame, 2 across.
void AddCrate(MeshBuilder& mesh) {
  constexpr int kBoards = 4;
  for (int board = 0; board < kBoards; ++board) {
    // Boards lie 0.5 apart and are 0.47 high, which leaves a dark gap of 0.03 between them.
    const float y = -0.75f + 0.5f * float(board);
    mesh.Paint(Shaded(kDeal, board % 2 ? 1 : 0.88f)).Box({0, y, 0}, {1.9f, 0.47f, 1.9f});
  }
  mesh.Paint(kOak);
  for (float a : {-0.92f, 0.92f}) {
    for (float b : {-0.92f, 0.92f}) {
      // One box along each axis for each of the four pairs of signs: together the crate's twelve
      // edges.
      mesh.Box({a, 0, b}, {0.22f, 2.04f, 0.22f}).Box({a, b, 0}, {0.2f, 0.2f, 2}).Box({0, a, b}, {2, 0.2f, 0.2f});
    }
    // The braces cross the four upright sides, just outside the boards; top and bottom have none.
    mesh.Beam({-0.9f, -0.9f, a * 1.04f}, {0.9f, 0.9f, a * 1.04f}, {0.1f, 0.2f});
    mesh.Beam({a * 1.04f, -0.9f, -0.9f}, {a * 1.04f, 0.9f, 0.9f}, {0.1f, 0.2f});
  }
}

/// A shirt on an oar, to be seen from afar.
void AddSignal(MeshBuilder& mesh, Vec3 foot) {
  const Vec3 top = foot + Vec3(0.1f, 3.6f, -0.2f);
  mesh.Paint(kOak).Tube(foot, top, 0.06f, 0.04f, 4);
  mesh.Paint(kCanvas).Grid(4, 1, [&](float u, float v) {
    // At u = 0 the cloth hangs straight down 1 m from the oar's top. Towards the free end it
    // narrows to 0.6, sags by 0.35 and sways sideways.
    return top + Vec3(0.2f * std::sin(u * 6), (v - 1) * (1 - 0.4f * u) - 0.35f * u, -1.5f * u);
  });
}

/// The lines of a plain double-ended hull.
struct OpenHull {
  float length;
  float beam;
  float keel;
  float rail;

  /// `along` runs from stern to bow and `up` from keel to rail, both 0 to 1; `side` is 1 or -1.
  Vec3 At(float along, float up, float side) const {
    // Runs from -1 at the stern to 1 at the bow. The width vanishes at both, but the smaller
    // exponent makes the bow finer: halfway to the end it has 0.81 of the full width, the stern
    // 0.94.
    const float ends = 2 * along - 1;
    const float fullness = 1 - std::pow(std::abs(ends), ends > 0 ? 2.4f : 4.0f);
    // Lifts the rail at the ends by 0.3 of the hull's depth. Amidships and along the keel it is
    // zero.
    const float sheer = 0.3f * (rail - keel) * ends * ends * up;
    // The side only scales the width, so callers also pass fractions: 0.88 gives a point just
    // inside the planking.
    return {side * beam / 2 * fullness * std::sin(std::pow(up, 0.6f) * kPi / 2), Lerp(keel, rail, up) + sheer,
            ends * length / 2 * (0.88f + 0.12f * up)};
  }

  void AddStrake(MeshBuilder& mesh, Vec2 along, Vec2 up, float side) const {
    mesh.Grid(10, 1, [&](float u, float v) { return At(Lerp(along.x, along.y, u), Lerp(up.x, up.y, v), side); });
  }
};

const MeshGenerator crate("flotsam/crate", [] {
  MeshBuilder mesh;
  AddCrate(mesh);
  return mesh.Build();
});

/// A dashed circle 1 across, a little above the water. As geometry it spares a huge, nearly empty sheet of pixels.
const MeshGenerator ring("flotsam/ring", [] {
  constexpr int kDashes = 60;
  const auto point = [](float dash, float radius) {
    return Euler(0, 360 * dash / kDashes, 0) * Vec3(0, 0.25f, radius);
  };
  MeshBuilder mesh;
  for (int dash = 0; dash < kDashes; ++dash) {
    const float from = float(dash);
    // A dash fills 0.65 of its step of 6 degrees, so it spans 3.9 and the rest is gap.
    const float to = from + 0.65f;
    mesh.Quad(point(from, 0.49f), point(from, 0.5f), point(to, 0.5f), point(to, 0.49f), Vec2(0.5f), Vec2(0.5f));
  }
  return mesh.Build();
});

/// A hatch cover on two spars.
const MeshGenerator raft("flotsam/raft", [] {
  MeshBuilder mesh;
  for (int plank = -2; plank <= 2; ++plank) {
    // For odd negative planks the remainder is -1, which still counts as true, so the two shades
    // alternate across zero.
    mesh.Paint(Shaded(kDeal, plank % 2 ? 0.7f : 0.85f));
    mesh.Box({0.42f * float(plank), 0.4f, 0.12f * float(plank * plank % 3)}, {0.39f, 0.22f, 3.1f});
  }
  mesh.Paint(kOak).Tube({-1.5f, 0.25f, 1}, {1.4f, 0.25f, 1.1f}, 0.22f, 0.2f, 6);
  mesh.Tube({-1.3f, 0.25f, -0.9f}, {1.6f, 0.25f, -1}, 0.22f, 0.2f, 6).Box({0, 0.7f, -0.1f}, {0.8f, 0.4f, 0.5f});
  AddSignal(mesh, {-0.6f, 0.4f, -1});
  return mesh.Build();
});

/// A ship's boat.
const MeshGenerator boat("flotsam/boat", [] {
  constexpr OpenHull hull{7, 2.3f, -0.1f, 1.15f};
  constexpr int kStrakes = 5;
  MeshBuilder mesh;
  for (float side : {-1.0f, 1.0f}) {
    for (int strake = 0; strake < kStrakes; ++strake) {
      mesh.Paint(strake == kStrakes - 1 ? kBluePaint : Shaded(kCanvas, strake % 2 ? 0.95f : 0.82f));
      hull.AddStrake(mesh, {0, 1}, Vec2(strake, strake + 1) / float(kStrakes), side);
    }
    mesh.Paint(kDeal).Tube({side * 0.3f, 1.3f, 0.4f}, {side * 3, 0.25f, -0.6f}, 0.04f, 0.07f, 4);
  }
  // Here v sweeps the side from -1 to 1, so the floor follows the hull's width at that height.
  mesh.Paint(kOak).Grid(8, 1, [&](float u, float v) { return hull.At(u, 0.42f, 2 * v - 1); });
  for (int thwart = 0; thwart < 4; ++thwart) {
    // The point lies just inside the hull, and its x is half the width there, so a box of twice
    // that, centred on x = 0, spans the boat.
    const Vec3 seat = hull.At(0.22f + 0.17f * float(thwart), 0.72f, 0.88f);
    mesh.Paint(kDeal).Box(WithX(seat, 0), {2 * seat.x, 0.08f, 0.36f});
  }
  AddSignal(mesh, {0, 0.4f, 2.6f});
  return mesh.Build();
});

constexpr OpenHull kWreckHull{34, 9, -2.5f, 5};

/// The stern keeps its planks; towards the bow the sea has stripped her to the ribs.
void AddWreckSide(MeshBuilder& mesh, RandomStream& chance, float side) {
  constexpr int kStrakes = 11;
  constexpr int kRibs = 20;
  for (int strake = 0; strake < kStrakes; ++strake) {
    const Vec2 up = Vec2(strake, strake + 1) / float(kStrakes);
    const Color timber = strake == 7 ? kCoral : Lerp(kWeed, kDriftwood, up.x * 2.5f - 0.4f);
    mesh.Paint(Shaded(timber, chance.Range(0.75f, 1.15f)));
    // The lowest strake is capped at the full length. The uppermost has 0.73 taken off and ends
    // between 0.32 and 0.52 of the way to the bow, which bares the ribs there.
    kWreckHull.AddStrake(mesh, {0, std::min(chance.Range(1.05f, 1.25f) - 0.8f * up.x, 1.0f)}, up, side);
  }
  mesh.Paint(Shaded(kDriftwood, 0.7f));
  // The first and last positions are skipped, since the hull has no width at its ends.
  for (int rib = 1; rib < kRibs; ++rib) {
    const float height = chance.Range(0.8f, 1.0f);
    std::vector<Vec3> path;
    for (float up : {0.05f, 0.25f, 0.5f, 0.75f, 1.0f}) {
      path.push_back(kWreckHull.At(float(rib) / kRibs, up * height, side * 0.88f));
    }
    mesh.Tube(path, 0.26f, 0.15f, 4);
  }
}

void AddWreckTopsides(MeshBuilder& mesh, RandomStream& chance) {
  for (int plank = 1; plank < 17; ++plank) {
    const Vec3 edge = kWreckHull.At(0.025f * float(plank), 0.86f, 0.97f);
    mesh.Paint(Shaded(kDeal, chance.Range(0.55f, 0.75f)));
    // Planks 6 and 13 are missing. Their shade is drawn all the same, so a change to the gaps
    // doesn't disturb later draws.
    if (plank % 7 != 6) mesh.Box(WithX(edge, 0), {2 * edge.x, 0.15f, 0.78f});
  }
  const Vec3 hounds{0.4f, 15, -4.8f};
  const Vec3 yardArm{6, 11.4f, -3.6f};
  const Vec3 otherArm{-5, 13.8f, -5.2f};
  mesh.Paint(kOak).Tube({0, 0, -4}, hounds, 0.45f, 0.3f, 6).Tube(otherArm, yardArm, 0.16f, 0.16f, 5);
  mesh.Tube({0, 0, 7}, {-0.4f, 7, 7.6f}, 0.42f, 0.36f, 6).Tube({-0.4f, 6.8f, 7.6f}, {-11, 0, 12}, 0.34f, 0.2f, 6);
  mesh.Tube(kWreckHull.At(1, 0.1f, 1), kWreckHull.At(1, 1, 1), 0.35f, 0.25f, 4);
  mesh.Paint(Shaded(kDriftwood, 0.5f));
  for (float along : {0.26f, 0.32f, 0.38f}) {
    for (float side : {-1.0f, 1.0f}) mesh.Tube(kWreckHull.At(along, 1, side), hounds, 0.05f, 0.05f, 3, false);
  }
  for (int rag = 0; rag < 7; ++rag) {
    const float drop = chance.Range(1.5f, 6.0f);
    mesh.Paint(Shaded(kCanvas, chance.Range(0.75f, 0.95f))).Grid(1, 3, [&](float u, float v) {
      // Rags are centred at eighths of the yard. Each is 1.05 steps wide at the yard, where they
      // just overlap, and tapers to 0.35 at the hem.
      const float across = (float(rag) + 1 + (u - 0.5f) * (0.35f + 0.7f * v)) / 8;
      return Lerp(otherArm, yardArm, across) + Vec3(0, (v - 1) * drop, 0.3f + 0.25f * drop * Square(1 - v));
    });
  }
}

/// A hulk, upright; whoever strands her heels her over.
const MeshGenerator wreck("flotsam/wreck", [] {
  RandomStream chance(11);
  MeshBuilder mesh;
  // Both sides draw from the same stream in turn, so their damage differs.
  AddWreckSide(mesh, chance, 1);
  AddWreckSide(mesh, chance, -1);
  AddWreckTopsides(mesh, chance);
  return mesh.Build();
});

/// A boulder that stands at `foot` and is `size` to each side of it, and as high. Weeds grow as far up as the sea
/// comes.
void AddRock(MeshBuilder& mesh, Vec3 foot, Vec3 size) {
  constexpr float kWeedy = 4, kWashed = 7.5f, kPictureShade = 0.6f;
  // Vertices before this index belong to earlier rocks and must stay as they are.
  const size_t first = size_t(mesh.VertexCount());
  Masonry::Boulder(mesh, foot, size, kWhite);
  Mesh& draft = mesh.Draft();
  Vec3 reach;
  for (size_t i = first; i < draft.vertices.size(); ++i) {
    const Vec3 out = draft.vertices[i] - foot;
    // Height is taken with its sign, so parts below the foot don't count towards it.
    reach = glm::max(reach, Vec3(std::abs(out.x), out.y, std::abs(out.z)));
  }
  for (size_t i = first; i < draft.vertices.size(); ++i) {
    // Stretches the boulder to the size asked for: one that reaches 5 where 5.5 is wanted grows by
    // 1.1. The weed below depends on the new height, so the vertex must be moved first.
    draft.vertices[i] = foot + (draft.vertices[i] - foot) * size / reach;
    const Color stone = Lerp(kWeed, kRock, SmoothStep(kWeedy, kWashed, draft.vertices[i].y));
    // The boulder was painted white, so the colours it left behind hold just its own shading,
    // which is multiplied into the stone here.
    draft.colors[i] = Shaded(stone * draft.colors[i], 1 / kPictureShade);
  }
}

/// A ridge of rocks, 8 high at most, standing on y = 0. The argument picks the shape.
const MeshGenerator reef("flotsam/reef", [](std::string_view arguments) {
  // An argument that isn't a number counts as shape 1. The shape is also the seed and adds to the
  // number of rocks: shape 1 has five around the central one.
  const int shape = Str::ParseInt(arguments).value_or(1);
  RandomStream chance(shape * 97);
  const float length = chance.Range(8.0f, 18.0f);
  MeshBuilder mesh;
  AddRock(mesh, kZero, {5.5f, 8, 4.5f});
  for (int rock = 0; rock < 4 + shape; ++rock) {
    const float x = chance.Range(-length, length);
    const float z = chance.Range(-7.0f, 7.0f);
    const float girth = chance.Range(2.5f, 4.5f);
    const float height = chance.Range(5.0f, 7.8f);
    AddRock(mesh, {x, 0, z}, {girth, height, girth});
  }
  // Keeps a single submesh and drops the others, so geometry added to another one would not be
  // drawn.
  mesh.Draft().submeshes = {mesh.Draft().submeshes.at(Masonry::kPlants)};
  return mesh.Build();
});

}  // namespace
