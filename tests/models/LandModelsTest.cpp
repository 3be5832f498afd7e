/*
 * Judges models by their triangles and poses, without drawing them. The helpers walk a mesh's
 * submeshes, where every three corner indices make one triangle, and report which heights are
 * filled or whether a spot is taken. The tests apply them to the town's crowds and to the coarser
 * meshes that stand in for a model far away. The last one follows a walker's feet frame by frame.
 */
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "support/EngineTest.h"

namespace {

/// The heights, in whole metres, at which a mesh has anything to show.
std::set<int> Storeys(const Mesh& mesh) {
  std::set<int> storeys;
  for (const std::vector<int>& corners : mesh.submeshes) {
    for (size_t i = 0; i < corners.size(); i += 3) {
      const auto [low, high] =
          std::minmax({mesh.vertices[corners[i]].y, mesh.vertices[corners[i + 1]].y, mesh.vertices[corners[i + 2]].y});
      // A triangle from 0.4 to 2.0 fills storeys 0 and 1. One that lies flat at exactly 2.0 fills
      // none.
      for (int storey = FloorToInt(low); float(storey) < high; ++storey) storeys.insert(storey);
    }
  }
  return storeys;
}

/// Whether anything that is as high as a person, such as a cask or a trunk, comes within reach of someone's elbows.
bool IsBuiltOver(const Mesh& mesh, Vec3 place) {
  constexpr float kElbows = 0.5f, kKnees = 0.3f, kHead = 1.7f;
  constexpr int kSamples = 16;
  for (const std::vector<int>& corners : mesh.submeshes) {
    for (size_t i = 0; i < corners.size(); i += 3) {
      // Corners are taken relative to the place, so that heights count from the feet and distances
      // from the body's axis.
      const Vec3 a = mesh.vertices[corners[i]] - place, b = mesh.vertices[corners[i + 1]] - place,
                 c = mesh.vertices[corners[i + 2]] - place;
      if (std::max({a.y, b.y, c.y}) < kKnees || std::min({a.y, b.y, c.y}) > kHead) continue;
      // Tries a grid of 153 points on the triangle, since a large one can pass the body with all
      // its corners far away. A side of 4 metres is sampled every 0.25, well within the reach of
      // 0.5.
      for (int u = 0; u <= kSamples; ++u) {
        for (int v = 0; u + v <= kSamples; ++v) {
          const Vec3 point = a + ((b - a) * float(u) + (c - a) * float(v)) / float(kSamples);
          if (point.y > kKnees && point.y < kHead && Length(WithY(point, 0)) < kElbows) return true;
        }
      }
    }
  }
  return false;
}

}  // namespace

TEST_F(EngineTest, TownsfolkStandClearOfGoodsAndTrees) {
  Object& town = *Build(R"(<Use template="land/Town"/>)");
  int people = 0;
  for (const char* street : {"Generator/Quays", "Generator/Terraces"}) {
    for (Object* piece : town.Find(street)->Children()) {
      const Object* crowd = piece->Find("x");
      const Mesh& folk = *crowd->Get<Renderer>()->mesh;
      // The second material is for the shade at their feet, a square for each.
      const std::vector<int>& shades = folk.submeshes.at(1);
      // Six indices make one square of two triangles. Its four vertices have to follow one
      // another, so that the first and the one two after it are opposite corners and their
      // midpoint is where the person stands.
      for (size_t i = 0; i < shades.size(); i += 6) {
        const Vec3 foot = (folk.vertices[shades[i]] + folk.vertices[shades[i] + 2]) / 2.0f;
        // The crowd's vertices are relative to the crowd, so its position is added to compare them
        // with the piece's mesh.
        EXPECT_FALSE(IsBuiltOver(*piece->Get<Renderer>()->mesh, crowd->LocalPosition() + foot))
            << piece->name << ' ' << people << " at " << foot.x << ' ' << foot.z;
        ++people;
      }
    }
  }
  // Without people to check, the loops above would pass in silence.
  EXPECT_GT(people, 30);
}

TEST_F(EngineTest, NothingHangsInTheAirFarAway) {
  for (const char* recipe :
       {"flagstaff 21", "race_buoy 1", "border_buoy 0", "palm 1", "fort 4 38 10", "lighthouse 21"}) {
    const std::shared_ptr<Mesh> whole = Mesh::Load(recipe);
    ASSERT_TRUE(whole) << recipe;
    // Starts with the full mesh and goes on to ever coarser ones until there is none.
    for (const Mesh* mesh = whole.get(); mesh; mesh = mesh->coarse.get()) {
      const std::set<int> storeys = Storeys(*mesh);
      // Storeys 0, 1 and 3 are three in number but span four, which gives away the gap.
      EXPECT_EQ(int(storeys.size()), *storeys.rbegin() - *storeys.begin() + 1) << recipe << " has a gap";
      EXPECT_LE(*storeys.begin(), *Storeys(*whole).begin()) << recipe << " has lost its foot";
    }
  }
}

TEST_F(EngineTest, AFootThatIsDownStaysWhereItIs) {
  constexpr float kMetresASecond = 3.42f;  // On a treasure island, where he is drawn 1.9 times as large.
  Object& walker = *Build(R"(<Use template="Sailors/Walker"/>)");
  RunFrames(2);
  walker.Send("Walk");
  RunSeconds(0.5f);
  int framesDown = 0;
  std::map<const Object*, Vec3> tracks;
  for (int frame = 0; frame < 60; ++frame) {
    RunFrames();
    // The walk only moves the limbs; the body is carried forward here, and the two speeds have to
    // match for a foot to stay put.
    walker.Move(kForward * (kMetresASecond * float(kFrameSeconds)));
    for (const char* leg : {"Body/LegRight/Shin", "Body/LegLeft/Shin"}) {
      const Object* shin = walker.Find(leg);
      // The sole lies 0.46 below the shin's own origin, so it follows every bend of the leg.
      const Vec3 sole = shin->ToWorld({0, -0.46f, 0});
      if (sole.y > 0.03f) {
        tracks.erase(shin);
      } else if (const auto [track, landed] = tracks.try_emplace(shin, sole); !landed) {
        // The place is stored in the frame in which the foot lands and is kept until it lifts.
        // Later frames are measured against that place, so a slow creep adds up and is noticed.
        ++framesDown;
        EXPECT_LT(Distance(sole, track->second), 0.08f) << leg << " slides in frame " << frame;
      }
    }
  }
  // Makes sure that feet were down often enough for the check to mean something.
  EXPECT_GT(framesDown, 20);

  walker.Send("Stop");
  RunSeconds(1);
  for (const char* leg : {"Body/LegRight/Shin", "Body/LegLeft/Shin"})
    EXPECT_LT(walker.Find(leg)->ToWorld({0, -0.46f, 0}).y, 0.03f) << leg << " is still up";
}
