/*
 * Builds a town from its seed in one pass: quay, terraces, a front row of blocks that may hold a
 * church, then the rows behind. The steps share the global random stream, so their order is part
 * of the result, and moving one changes the towns. Early steps also leave figures in members, such
 * as the street width, the storeys and the current row, which later ones read.
 */
#include "world/towns/TownGenerator.h"

#include "match/MultiplayerGame.h"
#include "ui/settings/MUI_data.h"
#include "world/areas/Location_GenerateTownIsland.h"
#include "world/areas/Soundings.h"
#include "world/map/Map.h"
#include "world/towns/HouseGenerator.h"

COMPONENT(TownGenerator,
          FIELDS(block, seed, scaleRange, root, flag, bank, wall, church, side, bankSize, streetWidth, floorMin,
                 floorMax, posZ, posZh, size),
          MESSAGES(Init, InitRandom));

namespace {

constexpr float kQuayHeight = 6.5f;
constexpr Vec3 kFlagPosition{0, 25, 13};
constexpr int kMiddleQuayKinds = 3;
constexpr float kSparseBelowQuality = 0.3f, kLavishAboveQuality = 0.9f;

/// A block ends when no more than this is left of its length.
constexpr float kLeastFrontage = 6;

constexpr int kFront = HouseGenerator::kFront, kRightSide = HouseGenerator::kRightSide;
constexpr float kHalfWidth = HouseGenerator::kHalfWidth, kHalfDepth = HouseGenerator::kHalfDepth;

float Quality() { return MUI_data::GetFloat(eSlider::graphicsQuality); }

}  // namespace

void TownGenerator::Start() { StartTask(StartYielded()); }

Task TownGenerator::StartYielded() {
  seed = Location_GenerateTownIsland::SeedFor(*object);
  if (const Location* place = Map::GetLocation(seed)) size = place->size;
  co_await NextFrame();
  Init();
}

void TownGenerator::InitRandom() {
  // Only the draws change: the size, and the choice between a wide and a deep layout, stay as they
  // were.
  ++seed;
  Init();
}

void TownGenerator::Init() {
  // The town's seed must not decide what is drawn after it, or every visit would go the same way.
  const RandomStream visit = Random::State();
  Random::Seed(seed);
  ClearSite();

  const Extent extent = ApplySize();
  const float width = bankSize * float(extent.count);
  // At medium quality a capital has 9 quay pieces of 30 m and streets of 29, so 270 is divided by
  // 49 to 64, which gives 4 or 5 blocks.
  const int blocks = int(width / (Random::Range(20.0f, 35.0f) + streetWidth));
  LayQuay(extent.count);
  const std::array<float, 3> heights = LayTerraces(extent);
  BuildFrontRow(width, blocks);

  if (blocks > 0) {
    const int behind = std::max(blocks - 1, 1);
    const float length = width / float(behind) - streetWidth;
    BuildBackRow(1, heights[1], behind, length, 0, streetWidth);
    if (extent.rows == 3) {
      // The top row stands a storey taller. ApplySize sets both limits afresh at the next Init, so
      // the rise does not add up.
      ++floorMin;
      ++floorMax;
      const float indent = behind > 1 ? std::trunc(length / 2) : 0;
      BuildBackRow(2, heights[2], std::max(behind - 1, 1), length, indent, 1.5f * streetWidth);
    }
  }

  // Everything was laid rightwards from the object's x, so half the width brings the middle of the
  // town back to it. Merging waits until the containers are full.
  for (Object* container : {rootW.get(), rootB.get()}) {
    container->Move(-kRight * (width / 2));
    container->Send("MergeMeshNow");
  }
  Random::Restore(visit);
}

int TownGenerator::R(int i) {
  // With a single choice a second draw could not differ from the first, and the loop below might
  // not end.
  if (i < 2) return Random::Range(0, std::max(i, 0));
  // All callers share lastR, so two calls of R(2) in a row give 0 and 1 in one order or the other.
  int drawn = Random::Range(0, i);
  while (drawn == lastR) drawn = Random::Range(0, i);
  return lastR = drawn;
}

float TownGenerator::S() const { return Random::Range(scaleRange.x, scaleRange.y); }

float TownGenerator::GetY(Vec3 pos) {
  // The ray covers heights from 200 down to -155; where it meets nothing, 0 counts as the ground.
  const std::optional<RayHit> ground = Soundings::Below(WithY(pos, 200), 355);
  return ground ? ground->point.y : 0;
}

// The ground works.

void TownGenerator::ClearSite() {
  for (const auto* patterns : {&church, &bank, &wall, &side})
    for (Object* pattern : *patterns) pattern->SetActive(false);
  block->SetActive(false);
  root->SetActive(false);

  for (Ref<Object>* container : {&rootW, &rootB}) {
    if (*container) {
      (*container)->SetActive(false);
      (*container)->Destroy();
    }
    *container = root->Clone(object);
    (*container)->SetActive(true);
  }
  flag->SetLocalPosition(kFlagPosition);
}

TownGenerator::Extent TownGenerator::ApplySize() {
  const auto settle = [this](int fewestFloors, int mostFloors, Extent extent) {
    floorMin = fewestFloors;
    floorMax = mostFloors;
    return extent;
  };
  Extent extent;
  if (size == eLocSize::small) extent = settle(0, 0, {3, 2});
  const bool wide = Location_GenerateTownIsland::SeedFor(*object) % 2 == 0;
  if (size == eLocSize::med) extent = settle(0, 1, wide ? Extent{5, 2} : Extent{4, 3});
  if (size == eLocSize::big) extent = settle(0, 2, {6, 3});
  if (size == eLocSize::capital) extent = settle(1, 3, {9, 3});

  // From 23 in a small town to 29 in a capital. It is set before quality alters the count, so the
  // streets are equally wide at any setting.
  streetWidth = float(extent.count + 20);
  // The quay is solid, so in a match it must be as long for one player as for the next.
  if (MultiplayerGame::instance) return extent;
  // A capital drops from 9 pieces to 7, while a small town stays at 3.
  if (Quality() < kSparseBelowQuality) extent.count = std::max(3, extent.count - 2);
  if (Quality() > kLavishAboveQuality) ++extent.count;
  return extent;
}

void TownGenerator::LayPiece(const Object& pattern, Vec3 pos) {
  pattern.Clone(pos, kNoRotation, rootW)->SetActive(true);
}

void TownGenerator::LayQuay(int count) {
  const auto place = [this](float slot) { return Vec3(object->Position().x + slot * bankSize, kQuayHeight, posZ[0]); };
  LayPiece(*side[0], place(-0.5f));
  for (int i = 0; i < count; ++i) {
    // Slots 3 to 6 of a quay of 9; a quay of 3 is middle throughout. `bank` must hold at least
    // three pieces for this draw.
    const bool middle = i >= count / 2 - 1 && i <= count / 2 + 2;
    LayPiece(*bank[R(middle ? kMiddleQuayKinds : int(bank.size()))], place(float(i)));
  }
  LayPiece(*side[1], place(float(count) - 0.5f));
}

std::array<float, 3> TownGenerator::LayTerraces(Extent extent) {
  std::array<float, 3> heights{kQuayHeight, 0, 0};
  for (int row = 1; row < extent.rows; ++row) {
    // One reading at x 0 serves the whole row, which keeps it level, and no row lies lower than
    // the one before it.
    heights[row] = std::max(heights[row - 1], GetY({0, 0, posZ[row]}));
    for (int i = 0; i < extent.count; ++i)
      LayPiece(*wall[R(int(wall.size()))], {object->Position().x + float(i) * bankSize, heights[row], posZ[row]});
  }
  return heights;
}

// The buildings.

void TownGenerator::BuildFrontRow(float width, int blocks) {
  // Of 5 blocks, this picks one of the middle three. Of 2 it picks the second, and a lone block
  // gets no church, as the index is then 1.
  const int churchBlock = R(blocks - 2) + 1;
  buildingRow = 0;
  for (int i = 0; i < blocks; ++i) {
    // Blocks repeat at a fifth of a street less than an even share, so the row stops short of the
    // quay's end. With 270 m, 5 blocks and streets of 29, a block is 19.2 long and the next starts
    // 48.2 on.
    const float length = width / float(blocks) - 1.2f * streetWidth;
    const Vec3 start(object->Position().x + (length + streetWidth) * float(i), kQuayHeight, posZh[0]);
    if (i == churchBlock && size != eLocSize::small) {
      CreateChurch(start, length);
    } else {
      CreateBlock(start, length, true);
    }
  }
}

void TownGenerator::BuildBackRow(int row, float height, int blocks, float length, float indent, float street) {
  buildingRow = row;
  // Only x is set anew for a block. Its depth carries on from where the last one ended, so the row
  // is not quite straight.
  Vec3 end(0, height, posZh[row]);
  for (int i = 0; i < blocks; ++i)
    end = CreateBlock(WithX(end, indent + object->Position().x + (length + street) * float(i)), length, false);
}

Vec3 TownGenerator::CreateChurch(Vec3 pos, float length) {
  church[R(int(church.size()))]->Clone(pos + kRight * (length / 2), object->Rotation(), rootB)->SetActive(true);
  return pos + kRight * length;
}

Vec3 TownGenerator::CreateBlock(Vec3 pos, float length, bool full) {
  // A turned house shows the sea its long right side, and the street to its left its front.
  const Quat forward = LookRotation(object->Forward()), turned = LookRotation(-object->Right());
  const bool corners = full && Quality() >= kSparseBelowQuality;

  // Drawn even if the corner house is left out, because the next house is placed from it.
  const float firstCorner = S();
  if (corners) CreateHouse(pos, forward, firstCorner, HouseGenerator::kLeftSide);
  float scale = S();
  // The second house lies across the front of the first, left edges flush and its rear against the
  // other's front. With both at scale 1.4, its middle is 2.1 to the right and 11.9 forward.
  Vec3 cursor =
      pos + Vec3(kHalfDepth * scale - kHalfWidth * firstCorner, 0, kHalfDepth * firstCorner + kHalfWidth * scale);
  CreateHouse(cursor, turned, scale, kFront | kRightSide);
  cursor.x += kHalfDepth * scale + 0.5f;

  float halfDepth = kHalfDepth;
  // With 19.2 to fill at scale 1.4, a turned house takes 14 and leaves 5.2, which ends the row; a
  // straight one takes 9.8, and a second straight one fills the rest.
  for (float rest = length; rest > kLeastFrontage;) {
    scale = S();
    // A turned house needs room for its long side. As R does not repeat itself, turned and
    // straight houses alternate while there is room.
    const bool turn = rest >= 2 * kHalfDepth * scale && R(2) == 0;
    const float halfFrontage = (turn ? kHalfDepth : kHalfWidth) * scale;
    rest -= 2 * halfFrontage;
    int faces = turn ? kRightSide : kFront;
    // Near the end of the row the right-hand end is exposed too, and on a turned house that is its
    // back.
    if (rest <= kLeastFrontage * scale) faces |= turn ? HouseGenerator::kBack : kRightSide;
    cursor.x += halfFrontage;
    CreateHouse(cursor, turn ? turned : forward, scale, faces);
    cursor.x += halfFrontage;
    halfDepth = turn ? kHalfWidth : kHalfDepth;
  }

  const float lastCorner = S();
  // From the row's centre line back past the last house, whose scale is still in `scale`, so that
  // the corner house touches its rear. With equal scales of 1.4, a block ending in a turned house
  // returns to its starting depth, and one ending in a straight house lies 2.1 farther back.
  cursor.z -= scale * halfDepth + kHalfDepth * lastCorner;
  if (corners) CreateHouse(cursor - kRight * (kHalfWidth * lastCorner), forward, lastCorner, kRightSide);
  return cursor + kRight * (1.5f * lastCorner);
}

void TownGenerator::CreateHouse(Vec3 pos, Quat rot, float scale, int faces) {
  Object* copy = block->Clone(pos);
  copy->SetActive(true);
  auto& house = copy->Require<HouseGenerator>();
  // A capital's third row, raised to between 2 and 4 storeys, just reaches both caps.
  house.floorMin = std::min(floorMin, 2);
  house.floorMax = std::min(floorMax, 4);
  house.side = faces;
  house.scale = scale;
  house.balcony = buildingRow == 0;
  house.doors = buildingRow <= 1;
  // Init needs the settings above, and the turn must wait until it has built the house unrotated.
  house.Init();
  copy->SetRotation(rot);
  copy->SetParent(rootB);
}
