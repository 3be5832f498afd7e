// "townsfolk", who stand about in a crowd.
#include "models/figures/Sculptor.h"

namespace {

/// In talk, or waiting, or with something in the hands.
constexpr Pose kAtLeisure[] = {
    {"talk", {0, 0.9f, 0}, {0, 1.44f, 0}, {0.3f, 1.16f, 0.04f}, {0.26f, 1.2f, 0.3f}, 0.16f},
    {"wait", {0, 0.9f, 0}, {0, 1.44f, 0}, {0.33f, 1.15f, -0.04f}, {0.2f, 0.94f, 0.06f}, 0.06f},
    {"show", {0, 0.89f, 0}, {0, 1.42f, 0.03f}, {0.27f, 1.13f, 0.1f}, {0.08f, 1.08f, 0.3f}, 0.2f},
};

constexpr uint32_t kSkins[] = {0xD9A57C, 0x8A5A3A, 0xC98F66, 0x5E3B26, 0xE0B08C};
constexpr uint32_t kShirts[] = {0xF0E8D8, 0xE6DCC0, 0xA8362C, 0x8FA6B8, 0xF4EEE0, 0xC9A25A};
constexpr uint32_t kCloths[] = {0x2F5584, 0x6B4A32, 0xA8362C, 0x47704A, 0xD9A441, 0x4A3B52, 0xCFC4A6};

// The length of the palette comes from its type, so a colour can be added without a change here.
// Range must leave out its upper bound, or the index would run past the end.
template <size_t N>
Color Draw(const uint32_t (&colours)[N], RandomStream& random) {
  return Finish(Hex(colours[size_t(random.Range(0, int(N)))]));
}

// Each draw moves the shared stream on, so one more draw here, or another order, changes everyone
// who comes after. The skirt is drawn before the hat because the hat depends on it.
Wardrobe DressTownsman(RandomStream& random) {
  Wardrobe clothes;
  clothes.skirt = random.Value() < 0.4f;
  clothes.skin = Draw(kSkins, random);
  clothes.shirt = Draw(kShirts, random);
  clothes.trousers = Draw(kCloths, random);
  // One draw settles the hat: 0.5 gives a bonnet with a skirt, but a straw hat without.
  const float luck = random.Value();
  clothes.hat = clothes.skirt ? (luck < 0.6f ? Hat::bonnet : Hat::straw)
                : luck < 0.4f ? Hat::tricorn
                : luck < 0.8f ? Hat::straw
                              : Hat::kerchief;
  clothes.headgear = clothes.hat == Hat::tricorn ? Finish(Hex(0x2A2624))
                     : clothes.hat == Hat::straw ? Finish(Hex(0xDDBF7C))
                                                 : Finish(Hex(0xF2E6C6));
  return clothes;
}

/// How much of the street lamps' light falls on a point. The nearest stands at `lamp`, and others beside it along x.
float Lamplight(Vec3 point, Vec3 normal, Vec2 lamp) {
  constexpr float kBetweenLamps = 30, kLampHeight = 4.3f, kReachMetres = 15, kGlimmer = 0.16f, kBrightness = 1.8f;
  float light = kGlimmer;
  // The lamps are 30 metres apart and reach 15, so no point is lit by two of them.
  for (const float along : {-kBetweenLamps, 0.0f, kBetweenLamps}) {
    const Vec3 way = Vec3(lamp.x + along, kLampHeight, lamp.y) - point;
    // At 7.5 metres this is 1 - 0.25 = 0.75, and its square 0.56. Without the floor at zero, the
    // square would light up what is out of reach.
    const float nearness = std::max(0.0f, 1 - Square(Length(way) / kReachMetres));
    light += kBrightness * Square(nearness) * std::max(0.0f, 0.3f + 0.7f * Dot(normal, Normalize(way)));
  }
  return light;
}

/// Their clothes have no pattern, so that the place on it is free for the light on them.
void Illuminate(Mesh& people, Vec2 lamp) {
  // Needs vertices where they finally stand, so it runs after all people are appended. It
  // overwrites every uv there is.
  for (size_t i = 0; i < people.uv.size(); ++i)
    people.uv[i] = Vec2(Lamplight(people.vertices[i], people.normals[i], lamp), 0);
}

/// The shade that people stand in, for a material of its own.
void AddShades(MeshBuilder& crowd, const std::vector<Vec3>& places) {
  // Comes after Illuminate, which would otherwise overwrite the uv of these quads too.
  crowd.submesh = 1;
  for (const Vec3& foot : places) {
    const Vec3 middle = foot + kUp * 0.03f, along = kRight * 0.8f, across = kForward * 0.8f;
    crowd.Paint(kWhite).Quad(middle - along - across, middle - along + across, middle + along + across,
                             middle + along - across);
  }
}

// Nothing drawn from the stream depends on detail or roundness, so one seed gives the same people
// in the same places at every level of detail.
std::shared_ptr<Mesh> Crowd(Detail detail, float roundness, int count, Vec2 reach, int seed, Vec2 lamp) {
  constexpr float kTalkingMetres = 1.2f;
  RandomStream random(seed);
  MeshBuilder crowd;
  std::vector<Vec3> places;
  Vec3 place;
  float heading = 0;
  const auto ahead = [&] { return place + Euler(0, heading, 0) * kForward * kTalkingMetres; };
  for (int i = 0; i < count; ++i) {
    // Number 1 faces number 0, 4 faces 3, and 2 and 5 stand by themselves. Number 0 takes the
    // other branch, so there is someone to face.
    if (i % 3 == 1) {  // He talks with the last one.
      // The place must be found before the heading turns, or he would stand behind the other's
      // back.
      place = ahead();
      heading += 180;
    } else {
      place.x = random.Range(-reach.x, reach.x);
      place.z = random.Range(-reach.y, reach.y);
      heading = random.Range(0.0f, 360.0f);
      // Keeps room for the partner: with a reach of 5, one at x = 4.5 who looks along +x would put
      // him at 5.7, and turned about puts him at 3.3.
      if (std::abs(ahead().x) > reach.x || std::abs(ahead().z) > reach.y) heading += 180;
    }
    places.push_back(place);
    const Pose& pose = kAtLeisure[random.Range(0, int(std::size(kAtLeisure)))];
    const Wardrobe clothes = DressTownsman(random);
    crowd.Append(*Sculptor(detail, clothes, roundness).Figure(pose).Enliven(i).Build(),
                 Compose(place, Euler(0, heading, 0), Vec3(1.05f)));
  }
  Illuminate(crowd.Draft(), lamp);
  if (detail == Detail::closeUp) AddShades(crowd, places);
  return crowd.Build();
}

/// "townsfolk COUNT REACH-ALONG REACH-ACROSS SEED LAMP-ALONG LAMP-ACROSS".
const MeshGenerator townsfolk("townsfolk", [](std::string_view arguments) {
  constexpr float kSpecksBeyondMetres = 50, kAmongThemMetres = 14;
  std::array<float, 6> plan{};
  Reflection::ReadList(plan, arguments, nullptr);
  const auto gather = [&](Detail detail, float roundness) {
    return Crowd(detail, roundness, int(plan[0]), {plan[1], plan[2]}, int(plan[3]), {plan[4], plan[5]});
  };
  // Built from the farthest to the nearest, as each link takes the coarser crowd already made.
  std::shared_ptr<Mesh> crowd = gather(Detail::coarse, 1);
  crowd = Joinery::Link(gather(Detail::fine, 1), kSpecksBeyondMetres, crowd);
  crowd = Joinery::Link(gather(Detail::closeUp, 1), Sculptor::kPortraitWithinMetres, crowd);
  return Joinery::Link(gather(Detail::closeUp, Sculptor::kShipmateRoundness), kAmongThemMetres, crowd);
});

}  // namespace
