// What stands on a tavern's dice table. Each piece rests on y = 0.
#include "engine/Engine.h"
#include "engine/render/MeshBuilder.h"

namespace {

// Pairs each piece's name with a lambda that builds its mesh when the generator runs it. The
// lambdas share nothing but the colours and kRound, the number of sides given to round pieces.
// Most of the shapes are profiles of radius and height spun by Lathe, with tubes and spheres
// added, and Paint and submesh apply to whatever is drawn after them. The die is the exception:
// AddDieFace lays its vertices by hand.
constexpr Color kBrass = Hex(0xC9A24B);
constexpr Color kGold = Hex(0xF0C04A);
constexpr Color kPewter = Hex(0x8E9196);
constexpr Color kWax = Hex(0xFFF0CC);
constexpr Color kAle = Hex(0xE9D3A0);
constexpr Color kLeather = Hex(0x6B3520);
constexpr int kRound = 24;

/// One side of a die 1 across, with rounded edges. Its picture is in the lower row of the strip of faces.
void AddDieFace(MeshBuilder& mesh, int face, Vec3 outward, Vec3 up) {
  // The steps crowd into the outer 0.11 of each edge, where the curve is, and leave a single flat
  // quad from -0.39 to 0.39 between them.
  constexpr float kRadius = 0.11f;
  constexpr float kFlat = 0.5f - kRadius;
  constexpr float kSteps[] = {-0.5f, -0.44f, -kFlat, kFlat, 0.44f, 0.5f};
  constexpr int kRow = int(std::size(kSteps));
  const Vec3 right = Cross(outward, up);
  const int first = mesh.VertexCount();
  for (const float y : kSteps) {
    for (const float x : kSteps) {
      const Vec3 onCube = outward * 0.5f + right * x + up * y;
      // Clamping to an inner cube and pushing back out by the radius rounds edges and corners
      // alike. With x = 0.5 and y = 0 the core is 0.39 along both axes, the normal leans 45
      // degrees, and the vertex lands at about 0.468 on each. The neighbouring face works out the
      // same point, so no seam opens. The clamp works axis by axis, so outward and up must be unit
      // vectors along the axes.
      const Vec3 core = glm::clamp(onCube, -kFlat, kFlat);
      const Vec3 normal = Normalize(onCube - core);
      // The strip has eight cells, and face n reads cell n. The 0.88 keeps a margin of 0.06 of a
      // cell on each side, so face 1 spans u from 0.1325 to 0.2425 and does not bleed into its
      // neighbours.
      mesh.Vertex(core + normal * kRadius, normal, {(float(face) + 0.5f + x * 0.88f) / 8, (0.5f + y * 0.88f) / 2});
    }
  }
  for (int row = 0; row + 1 < kRow; ++row) {
    for (int column = 0; column + 1 < kRow; ++column) {
      // Indices start from first because the mesh already holds the faces added before this one.
      const int corner = first + row * kRow + column;
      mesh.Face(corner, corner + kRow, corner + kRow + 1, corner + 1);
    }
  }
}

const MeshGenerator die("tavern/die", [] {
  MeshBuilder mesh;
  // Opposite faces add up to seven. The top and bottom take kForward as their up, since kUp is
  // parallel to their outward direction and the cross product would vanish.
  for (const float side : {1.0f, -1.0f}) {
    AddDieFace(mesh, side > 0 ? 1 : 6, kUp * side, kForward);
    AddDieFace(mesh, side > 0 ? 5 : 2, kRight * side, kUp);
    AddDieFace(mesh, side > 0 ? 3 : 4, kForward * side, kUp);
  }
  return mesh.Build();
});

/// The moulded rim of a tray whose floor is 4 across, with brass studs. The wood is sub-mesh 0.
const MeshGenerator rim("tavern/rim", [] {
  constexpr Vec2 kMoulding[] = {{2, 0}, {2, 0.26f}, {2.04f, 0.32f}, {2.17f, 0.32f}, {2.22f, 0.26f}, {2.26f, 0}};
  MeshBuilder mesh;
  for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
    // The studs leave the sub-mesh at 1, so each side has to set it back to 0 before its wood is
    // drawn.
    mesh.Place(kZero, {0, yaw, 0}).Paint(kWhite).submesh = 0;
    for (size_t i = 0; i + 1 < std::size(kMoulding); ++i) {
      const Vec2 in = kMoulding[i], out = kMoulding[i + 1];
      // A profile point's distance from the centre serves as both its z and its half-length, so a
      // strip ends on the diagonal and meets the next side in a mitre.
      mesh.Quad({-in.x, in.y, in.x}, {-out.x, out.y, out.x}, {out.x, out.y, out.x}, {in.x, in.y, in.x}, {0, 0.03f},
                {0.7f, 0.07f});
    }
    mesh.Paint(kBrass).submesh = 1;
    // Three studs a side, with none at x = 2.105: the neighbouring side puts one on that corner.
    // 2.105 is the middle of the flat top, which runs from 2.04 to 2.17.
    for (const float x : {-2.105f, -0.7f, 0.7f}) mesh.Sphere({x, 0.32f, 2.105f}, {0.05f, 0.03f, 0.05f}, 8);
  }
  return mesh.Build();
});

/// In its stick. The wax is sub-mesh 1, and the wick ends at y = 1.3.
const MeshGenerator candle("tavern/candle", [] {
  MeshBuilder mesh;
  mesh.Paint(kBrass).Lathe({{0.44f, 0},
                            {0.5f, 0.09f},
                            {0.46f, 0.1f},
                            {0.38f, 0.05f},
                            {0.16f, 0.06f},
                            {0.07f, 0.16f},
                            {0.12f, 0.26f},
                            {0.07f, 0.36f},
                            {0.16f, 0.44f},
                            {0.22f, 0.54f},
                            {0, 0.54f}},
                           kRound);
  mesh.Paint(kBlack).Tube({0, 1.15f, 0}, {0.01f, 1.3f, 0}, 0.012f, 0.01f, 5);
  mesh.Paint(kWax).submesh = 1;
  // The top dips from 1.2 at the lip to 1.17 in the middle, which hides the foot of the wick at
  // 1.15.
  mesh.Lathe({{0.125f, 0.54f}, {0.12f, 1.17f}, {0.1f, 1.2f}, {0, 1.17f}}, kRound);
  for (int drip = 0; drip < 5; ++drip) {
    // The remainders run 0, 3, 2, 1, 0, so the lengths are 0.08, 0.23, 0.18, 0.13 and 0.08, and
    // neighbours differ.
    const float length = 0.08f + 0.05f * float(drip * 3 % 4);
    const Vec3 side = Euler(0, float(drip) * 77, 0) * kForward * 0.115f;
    mesh.Sphere(side + kUp * (1.19f - length), {0.032f, length, 0.032f}, 8);
  }
  return mesh.Build();
});

const MeshGenerator tankard("tavern/tankard", [] {
  MeshBuilder mesh;
  mesh.Paint(kPewter).Lathe({{0.48f, 0},
                             {0.48f, 0.08f},
                             {0.43f, 0.13f},
                             {0.42f, 0.28f},
                             {0.44f, 0.31f},
                             {0.41f, 0.34f},
                             {0.38f, 0.76f},
                             {0.4f, 0.79f},
                             {0.37f, 0.82f},
                             {0.39f, 1},
                             {0.35f, 1},
                             {0.34f, 0.86f}},
                            kRound);
  std::vector<Vec3> handle;
  for (int step = 0; step <= 10; ++step) {
    // A half ellipse from (0.37, 0.84) out to (0.73, 0.54) and back to (0.37, 0.24), so that both
    // ends meet the body.
    const float angle = kPi * float(step) / 10;
    handle.emplace_back(0.37f + 0.36f * std::sin(angle), 0.54f + 0.3f * std::cos(angle), 0);
  }
  mesh.Tube(handle, 0.06f, 0.045f, 8);
  // The froth starts slightly wider than the inner wall at that height, and the ale below runs out
  // to 0.27, under the froth's inner edge at 0.26, so neither joint shows a gap.
  mesh.Paint(kAle).Lathe({{0.345f, 0.88f}, {0.3f, 0.91f}, {0.26f, 0.89f}}, kRound);
  mesh.Paint(Hex(0x7A4312)).Lathe({{0.27f, 0.89f}, {0, 0.89f}}, kRound);
  return mesh.Build();
});

const MeshGenerator cup("tavern/cup", [] {
  MeshBuilder mesh;
  mesh.Paint(kLeather).Lathe({{0.3f, 0}, {0.31f, 0.1f}, {0.37f, 0.74f}, {0.33f, 0.78f}, {0.32f, 0.72f}}, kRound);
  // The lining starts on the ring where the leather ended, so the colour changes without a gap.
  mesh.Paint(Hex(0x24110A)).Lathe({{0.32f, 0.72f}, {0.27f, 0.08f}, {0, 0.08f}}, kRound);
  mesh.Paint(kBrass).Lathe({{0.36f, 0.62f}, {0.38f, 0.65f}, {0.365f, 0.68f}}, kRound);
  return mesh.Build();
});

/// Three stacks, and some that have slid off them.
const MeshGenerator coins("tavern/coins", [] {
  constexpr float kThick = 0.04f;
  const std::pair<Vec2, int> stacks[] = {{{0, 0}, 9},          {{0.36f, -0.12f}, 5}, {{0.05f, -0.39f}, 3},
                                         {{-0.36f, -0.5f}, 1}, {{0.42f, -0.66f}, 1}, {{-0.05f, -0.92f}, 1}};
  RandomStream lot(3);
  MeshBuilder mesh;
  for (const auto& [place, count] : stacks) {
    for (int coin = 0; coin < count; ++coin) {
      // Each coin draws its slip first and its shade second from one seeded stream, so a change in
      // the order or number of draws rearranges the heap.
      const float slip = lot.Range(-0.02f, 0.02f);
      mesh.Place({place.x + slip, float(coin) * kThick, place.y - slip});
      // The multiplication dims the alpha too, so it is put back to 1.
      mesh.Paint(WithAlpha(kGold * lot.Range(0.75f, 1.0f), 1));
      mesh.Lathe({{0.15f, 0},
                  {0.165f, kThick / 2},
                  {0.155f, kThick},
                  {0.13f, kThick},
                  {0.12f, 0.028f},
                  {0.07f, 0.028f},
                  {0.05f, kThick},
                  {0, kThick}},
                 14);
    }
  }
  return mesh.Build();
});

}  // namespace
