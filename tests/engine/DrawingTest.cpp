// These draw for real, without a display, and look at the pixels.

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/MeshBuilder.h"
#include "engine/render/Screen.h"
#include "engine/render/Text.h"
#include "engine/render/Texture.h"
#include "support/EngineTest.h"

namespace {

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

// Compares all four channels, alpha included, as one distance. The result carries the color that
// was found, so a failed check tells what the pixel showed.
testing::AssertionResult HasColor(Color actual, Color expected) {
  if (glm::distance(actual, expected) < 0.03f) return testing::AssertionSuccess();
  return testing::AssertionFailure() << fmt::format("shows {} {} {} {}", actual.r, actual.g, actual.b, actual.a);
}

/// A black screen of 100 x 100 pixels that shows the world from -5 to 5.
class DrawingTest : public EngineTest {
protected:
  DrawingTest() : EngineTest(App::Display::offscreen) {
    Screen::SetResolution(100, 100, false);
    // This setting is shared by the tests, so it is reset for each one. Without smoothing, pixels
    // near an edge keep their pure color.
    Graphics::antiAliasing = false;
    camera = Build(R"(<Object name="Eye" pos="0 0 -10"><Camera orthographic="true"/></Object>)")->Get<Camera>();
  }

  // Draws a new frame on each call, so changes made since the last check are seen. At 10 pixels
  // per unit, (-3, 0) reads pixel (20, 50), and y grows upwards.
  Color At(float x, float y) {
    const Vec3 pixel = camera->WorldToScreen({x, y, 0});
    return Graphics::Capture()->GetPixel(int(pixel.x), int(pixel.y));
  }

  // The first text goes into the attributes of the object, the second into those of its renderer.
  Renderer* Quad(std::string_view placement, std::string_view look) {
    return Build(fmt::format(R"(<Object name="Quad" {}><Renderer mesh="quad" {}/></Object>)", placement, look))
        ->Get<Renderer>();
  }

  // The counter belongs to the last frame drawn, so a frame has to be drawn before it is read.
  int DrawCalls() {
    Graphics::Capture();
    return Graphics::LastFrame().drawCalls;
  }

  Camera* camera;
};

class Curtain : public Component {
  // Covers the lower left quarter of the 100 x 100 screen. The rectangle is in pixels, not in
  // world units.
  void OnOverlay() override { Graphics::DrawRect({0, 0, 50, 50}, kGreen); }
};

}  // namespace

COMPONENT(Curtain);

TEST_F(DrawingTest, MirroredThingsKeepTheirFrontAloneAndInABatch) {
  // A negative scale reverses the order of the corners, which would make the front look like a
  // back and vanish. It is checked alone first, since batching takes the object through other
  // steps.
  Quad(R"(pos="-3 0" scale="-2 2 1")", R"(material="unlit" color="1 0 0")");
  EXPECT_TRUE(HasColor(At(-3, 0), kRed));
  Quad(R"(pos="0 0" scale="2")", R"(material="unlit" color="0 1 0")");
  // Turned by half a circle, this one shows its back and must stay invisible, though it shares the
  // single draw call.
  Quad(R"(pos="3 0" scale="2" rot="0 180 0")", R"(material="unlit")");
  EXPECT_TRUE(HasColor(At(-3, 0), kRed));
  EXPECT_TRUE(HasColor(At(0, 0), kGreen));
  EXPECT_TRUE(HasColor(At(3, 0), kBlack));
  EXPECT_EQ(DrawCalls(), 1);
}

TEST_F(DrawingTest, TransparentThingsStackByDepthThenByAge) {
  // The camera looks along +z from -10, so -0.01 is slightly nearer. Red therefore stays above the
  // green quad that was created after it.
  Quad(R"(pos="-2 0 -0.01" scale="2")", R"(color="1 0 0")");
  Quad(R"(scale="8")", R"(color="0 1 0")");
  Quad(R"(pos="2 0" scale="2")", R"(material="ui/bar" color="0 0 1")");
  // White has the same look as the green quad but is younger than the bar between them. Joining
  // green's batch would draw it too early, and the bar would cover it.
  Quad(R"(pos="2.5 0")", R"(color="1 1 1")");
  EXPECT_TRUE(HasColor(At(-2, 0), kRed));
  EXPECT_TRUE(HasColor(At(1.5f, 0), kBlue));
  EXPECT_TRUE(HasColor(At(2.5f, 0), kWhite)) << "it must not join the batch under the bar";
}

TEST_F(DrawingTest, AClippedListOfLabelledRowsTakesFewCalls) {
  for (int row = 0; row < 20; ++row) {
    Object* plate = Quad(fmt::format(R"(pos="0 {}" scale="4 0.8 1")", row - 10), R"(color="1 0 0")")->object;
    Object* label = Build(fmt::format(R"(<Object name="Label" pos="-1 {}"><Text text="row"/></Object>)", row - 10));
    for (Object* each : {plate, label}) {
      // Every plate and label gets a material of its own, 40 in all. They must still be batched,
      // because the clip values are equal.
      Material& material = *each->Get<Renderer>()->OwnMaterial();
      for (const char* low : {"_ClipMinX", "_ClipMinY"}) material.SetFloat(low, -3);
      for (const char* high : {"_ClipMaxX", "_ClipMaxY"}) material.SetFloat(high, 3);
    }
  }
  // The plate at y = 3 reaches from 2.6 to 3.4 and is cut at 3, so 2.8 shows it and 3.2 does not.
  // The plate at -4 lies outside altogether.
  EXPECT_TRUE(HasColor(At(1, 2.8f), kRed));
  EXPECT_TRUE(HasColor(At(1, 3.2f), kBlack));
  EXPECT_TRUE(HasColor(At(1, -4), kBlack));
  EXPECT_LE(DrawCalls(), 4);
}

TEST_F(DrawingTest, TexturesStandUprightAndShowTheirChanges) {
  const auto texture = std::make_shared<Texture>(2, 2, kBlue);
  // Keeps the four texels from blending, so that the check reads a pure color.
  texture->smooth = false;
  // Row 1 is the upper one, so this texel must appear at the top left.
  texture->SetPixel(0, 1, kRed);
  Quad(R"(scale="10")", "")->OwnMaterial()->SetTexture("_MainTex", texture);
  EXPECT_TRUE(HasColor(At(-2, 2), kRed));
  texture->SetPixel(0, 1, kGreen);
  // The texture has been drawn already, so the changed pixel has to be handed over once more.
  texture->Apply();
  EXPECT_TRUE(HasColor(At(-2, 2), kGreen));
}

TEST_F(DrawingTest, FineStripesBlendFromAfarAndStayWhereTheyAre) {
  // Of an odd height, which cannot be halved exactly.
  const auto texture = std::make_shared<Texture>(400, 301, kBlue);
  // Stripes fill the upper half. The quad is 40 pixels wide for 400 texels, so ten columns fall on
  // one pixel and should mix evenly. The lower half stays blue unless the reduced picture shifts.
  for (int y = 150; y < 301; ++y) {
    for (int x = 0; x < 400; ++x) texture->SetPixel(x, y, x % 2 ? kRed : kGreen);
  }
  Quad(R"(scale="4")", "")->OwnMaterial()->SetTexture("_MainTex", texture);
  EXPECT_TRUE(HasColor(At(1, 1), Lerp(kRed, kGreen, 0.5f)));
  EXPECT_TRUE(HasColor(At(1, -1), kBlue));
}

TEST_F(DrawingTest, APictureFromAFileStandsUprightAndCanBeReadAfterItIsDrawn) {
  const std::shared_ptr<Texture> loaded = Texture::Load("icon:anchor");
  Quad("", "")->OwnMaterial()->SetTexture("_MainTex", loaded);
  Graphics::Capture();
  // A second copy that is never drawn serves as the reference. Comparing a whole column also
  // reveals a picture that was turned upside down after loading.
  const std::shared_ptr<Texture> decoded = Texture::Decode(Content::Read("icons/anchor.png"));
  for (int y = 0; y < loaded->Height(); ++y) ASSERT_EQ(loaded->GetPixel(40, y), decoded->GetPixel(40, y)) << y;
}

TEST_F(DrawingTest, TextIsInkedInsideItsBoundsInEveryScript) {
  Text* text = Build(R"(<Object name="T"><Text size="4" anchor="bottomLeft"/></Object>)")->Get<Text>();
  for (const char* letter : {"H", "Ж", "船"}) {
    text->text = letter;
    const Bounds bounds = text->WorldBounds();
    const std::shared_ptr<Texture> picture = Graphics::Capture();
    int inside = 0, outside = 0;
    for (int i = 0; i < 100 * 100; ++i) {
      const int x = i % 100, y = i / 100;
      // Takes the centre of the pixel and moves it into the plane of the text, as a point at
      // another depth would fall outside the flat bounds.
      const Vec3 point = WithZ(camera->ScreenToWorld({x + 0.5f, y + 0.5f, 0}), 0);
      (bounds.Contains(point) ? inside : outside) += picture->GetPixel(x, y).r > 0.5f;
    }
    EXPECT_GT(inside, 80) << letter;
    EXPECT_EQ(outside, 0) << letter;
  }
}

TEST_F(DrawingTest, ARenderTextureReadsBackAndTheOverlayLiesOnTheScreen) {
  Quad(R"(pos="2.5 2.5" scale="5")", R"(color="1 0 0")");
  camera->object->Add<Curtain>();
  // Gives the new component a frame to come to life before the overlay is checked.
  RunFrames();
  EXPECT_TRUE(HasColor(At(-2, -2), kGreen));

  camera->target = std::make_shared<RenderTexture>(32, 32);
  camera->Render();
  // The pixels have to be fetched from the target before GetPixel can return them.
  ASSERT_TRUE(camera->target->ReadBack());
  EXPECT_TRUE(HasColor(camera->target->GetPixel(24, 24), kRed));
  // The curtain would cover this corner, so black shows that the overlay is left out of a render
  // texture.
  EXPECT_TRUE(HasColor(camera->target->GetPixel(8, 8), kBlack));
}

TEST_F(DrawingTest, EachCubeFaceShowsItsDirection) {
  const auto direction = [](int face, float r, float a) {
    // The faces run +x, -x, +y, -y, +z, -z. Across a face r and a go from -1 to 1, and the result
    // points from the cube's centre to that spot.
    return std::array<Vec3, 6>{{{1, -a, -r}, {-1, -a, r}, {r, 1, a}, {r, -1, -a}, {r, -a, 1}, {-r, -a, -1}}}[face];
  };
  const auto colorOf = [](int face) { return Color(1, face / 5.0f, 0, 1); };
  for (int face = 0; face < CubeMap::kFaceCount; ++face) {
    Renderer* mark = Quad("", R"(material="unlit")");
    // Off centre on purpose, so that a turned or mirrored face is noticed. With 32 pixels, (8, 20)
    // lies at about (-0.47, 0.28), inside the mark, while (8, 12) is its mirror image at -0.22 and
    // must be black.
    mark->object->SetPosition(camera->object->Position() + 4.0f * direction(face, -0.5f, 0.25f));
    mark->object->SetRotation(LookRotation(direction(face, 0, 0)));
    mark->OwnMaterial()->SetColor(colorOf(face));
  }
  CubeMap cube(32);
  camera->RenderToCube(cube);
  for (int face = 0; face < CubeMap::kFaceCount; ++face) {
    EXPECT_TRUE(HasColor(cube.GetPixel(face, 8, 20), colorOf(face))) << face;
    EXPECT_TRUE(HasColor(cube.GetPixel(face, 8, 12), kBlack)) << face;
  }
}

TEST_F(DrawingTest, FarThingsGrowCoarseUnlessZoomedAndUnseenOnesCostNothing) {
  camera->orthographic = false;
  Renderer* ball = Quad(R"(pos="0 0 200")", R"(material="lit")");
  ball->mesh = MeshBuilder().Sphere(kZero, kOne).Build();
  // A cube has 12 triangles, which tells the two meshes apart in the frame's count. The ball is
  // beyond the coarse distance of 100.
  ball->mesh->coarse = Mesh::Load("cube");
  ball->mesh->coarseDistance = 100;
  Graphics::Capture();
  EXPECT_EQ(Graphics::LastFrame().triangles, 12);
  // The narrow view enlarges the ball, so the distance alone may not decide and the full mesh is
  // expected.
  camera->fieldOfView = 10;
  Graphics::Capture();
  EXPECT_EQ(Graphics::LastFrame().triangles, ball->mesh->TriangleCount());
  // With 10 degrees the view reaches about 18 units to the side at this depth, so at 100 the ball
  // is well outside.
  ball->object->SetPosition({100, 0, 200});
  EXPECT_EQ(DrawCalls(), 0);
}

TEST_F(DrawingTest, AntiAliasingSoftensASlantingEdgeAndNothingElse) {
  Graphics::antiAliasing = true;
  camera->orthographic = false;
  Quad(R"(scale="6" rot="0 0 30")", R"(material="unlit")");
  const std::shared_ptr<Texture> picture = Graphics::Capture();
  int grey = 0;
  // Counts pixels between 0.1 and 0.9, which belong to neither the white quad nor the black
  // ground. The upper limit below would catch a blur over the whole picture.
  for (int i = 0; i < 100 * 100; ++i) grey += std::abs(picture->GetPixel(i % 100, i / 100).r - 0.5f) < 0.4f;
  EXPECT_GT(grey, 50);
  EXPECT_LT(grey, 500);
  EXPECT_TRUE(HasColor(picture->GetPixel(50, 50), kWhite));
}
