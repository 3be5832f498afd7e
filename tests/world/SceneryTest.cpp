/*
 * Checks where palms stand, how plants and merged meshes are built, and what is hidden with
 * distance. The palm tests load a scene through Visit and compare a generator's lists with the
 * mesh made from them, while the merge tests build small groups of cubes. The fixture plants an
 * eye in the static CameraMovement::t, and LookFrom moves it and lets time pass, so renderers are
 * inspected after they had frames in which to react.
 */
#include "LandTest.h"
#include "sea/camera/CameraMovement.h"
#include "world/palms/PalmGenerator.h"
#include "world/palms/PalmGenerator_noshadow.h"

class SceneryTest : public LandTest {
protected:
  SceneryTest() { CameraMovement::t = Object::Create("Eye"); }

  // Visibility is not expected to change with the move itself, hence the 0.3 seconds before the
  // caller looks.
  void LookFrom(Vec3 eye) {
    CameraMovement::t->SetPosition(eye);
    RunSeconds(0.3f);
  }
};

TEST_F(SceneryTest, PalmsKeepToTheirHeightsAndAreThinnedAndHiddenWithDistance) {
  Visit("Town", 101);
  const auto& palms = *Scene::FindComponent<PalmGenerator>();
  ASSERT_GT(palms.palmPos.size(), 300u);
  for (size_t i = 0; i < palms.palmPos.size(); ++i) {
    const float height = palms.palmPos[i].y;
    // A palmSI y below 2 marks a grove, which stands at 20 or higher, while the other palms stay
    // at 35 or lower. Between the two limits both kinds may occur.
    ASSERT_TRUE(palms.palmSI[i].y < 2 ? height >= 20 : height <= 35);
  }
  // Rank is no plain cut-off: 152 is hidden, yet 302 and 801 are shown again, so far ranks are
  // thinned out until 1301 is dropped.
  for (const int rank : {149, 150, 151, 302, 801, 1300}) EXPECT_TRUE(PalmGenerator::IsShownAtRank(rank)) << rank;
  for (const int rank : {152, 301, 800, 1301}) EXPECT_FALSE(PalmGenerator::IsShownAtRank(rank)) << rank;

  const Mesh& mesh = MeshOf(palms.object);
  ASSERT_EQ(int(mesh.vertices.size()), 8 * palms.showNum);
  // The nearest entry of the sort order, index 0, is written last, so its corners are the final
  // eight vertices.
  EXPECT_LT(Distance(mesh.vertices[mesh.vertices.size() - 8], palms.palmPos[palms.palmSortedIdx[0]]), 0.2f);

  LookFrom({0, 0, 3000});
  EXPECT_FALSE(palms.object->Require<Renderer>().IsEnabled());
  LookFrom({0, 0, 300});
  EXPECT_TRUE(palms.object->Require<Renderer>().IsEnabled());
}

TEST_F(SceneryTest, AGroveStandsTheDeeperTheSteeperItsSlope) {
  Visit("Town", 101);
  const auto& palms = *Scene::FindComponent<PalmGenerator>();
  const std::vector<Vec3>& corners = MeshOf(palms.object).vertices;
  int groves = 0;
  size_t corner = 0;
  // The mesh holds eight vertices per shown palm, from the end of the sort order to its start.
  // Hidden palms have none, so corner must not advance for them.
  for (auto palm = palms.palmSortedIdx.rbegin(); palm != palms.palmSortedIdx.rend(); ++palm) {
    if (!palms.palmShow[*palm]) continue;
    const bool isGrove = palms.palmSI[*palm].y < 2;
    const Vec3 slope = palms.palmNormal[*palm];
    const float depth = palms.palmPos[*palm].y - corners.at(corner).y;
    // Horizontal over vertical part of the normal is the ground's fall per unit of distance. With
    // a normal of (0.6, 0.8, 0) and a width of 4, the ground drops 0.5 * 4 * 0.75 = 1.5 under the
    // edge of the leaves, and a grove must reach deeper.
    const float fallBelowLeaves = 0.5f * palms.palmSI[*palm].x * Length(WithY(slope, 0)) / slope.y;
    ASSERT_TRUE(isGrove ? depth > fallBelowLeaves : std::abs(depth) < 0.01f) << depth;
    groves += isGrove;
    corner += 8;
  }
  EXPECT_GT(groves, 50);
}

TEST_F(SceneryTest, PlantsAreWholeAtAnyDistance) {
  const std::shared_ptr<Mesh> quay = Mesh::Load("quay 2");
  const size_t plants = quay->submeshes.at(1).size();
  EXPECT_GT(plants, 300u);
  for (const Mesh* level = quay->coarse.get(); level; level = level->coarse.get())
    EXPECT_EQ(level->submeshes.at(1).size(), plants);
}

TEST_F(SceneryTest, PalmsWithoutShadowsTurnToTheCamera) {
  Visit("Multiplayer_0", 500);
  const Vec3 eye(500, 20, 300);
  LookFrom(eye);
  const auto& grove = *Scene::FindComponent<PalmGenerator_noshadow>();
  ASSERT_FALSE(grove.palms.empty());
  // The palms are sorted from far to near, so the first is the farthest.
  EXPECT_GT(Distance(grove.palms.front().foot, eye), Distance(grove.palms.back().foot, eye));
  const std::vector<Vec3>& corners = MeshOf(grove.object).vertices;
  // An edge of the first palm at right angles to the line of sight means that the palm faces the
  // eye.
  EXPECT_NEAR(Dot(Normalize(corners[0] - corners[1]), Normalize(grove.palms[0].foot - eye)), 0, 0.001f);
}

TEST_F(SceneryTest, AMergeTakesThousandsOfPieces) {
  Object* group = Build(R"(<Object><MergeMesh/><Object><Renderer mesh="cube"/></Object></Object>)");
  const Object& piece = *group->Children().front();
  for (int i = 1; i < 3000; ++i) piece.Clone(group);
  group->Send("MergeMeshNow");
  const Mesh& mesh = MeshOf(group);
  EXPECT_EQ(mesh.TriangleCount(), 3000 * 12);
  // The highest index must reach the last vertex. Indices cut to 16 bits could not, since there
  // are more than 65536 vertices.
  EXPECT_EQ(std::ranges::max(mesh.submeshes[0]), int(mesh.vertices.size()) - 1);
  EXPECT_GT(mesh.vertices.size(), 65536u);
}

TEST_F(SceneryTest, AMirroredGroupIsMergedFacingOutwardAndHiddenFromAfar) {
  const Object* group = Build(R"(<Object><LOD/>
      <Object><MirrorX/><Object pos="3 0 0"><Renderer mesh="cube"/></Object></Object>
      <Object name="x"><Renderer mesh="cube"/></Object>
    </Object>)");
  RunSeconds(0.2f);
  EXPECT_EQ(group->ChildCount(), 0);
  const Mesh& mesh = MeshOf(group);
  ASSERT_EQ(mesh.TriangleCount(), 24);
  // The cube at x = 3 is mirrored to x = -3 and reaches half a unit further.
  EXPECT_EQ(mesh.bounds.min.x, -3.5f);
  const std::vector<int>& corners = mesh.submeshes[0];
  for (size_t i = 0; i < corners.size(); i += 3) {
    const Vec3 a = mesh.vertices[corners[i]], b = mesh.vertices[corners[i + 1]], c = mesh.vertices[corners[i + 2]];
    // Mirroring reverses the order of a triangle's corners, so the merge has to turn it back for
    // the face to agree with its normal.
    EXPECT_GT(Dot(Cross(b - a, c - a), mesh.normals[corners[i]]), 0);
  }

  LookFrom({0, 0, 401});
  EXPECT_FALSE(group->Require<Renderer>().IsEnabled());
  LookFrom({0, 0, 399});
  EXPECT_TRUE(group->Require<Renderer>().IsEnabled());
}
