// Meshes, textures, materials, text and effects, with drawing switched off.

#include "engine/render/Animation.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshBuilder.h"
#include "engine/render/Particles.h"
#include "engine/render/Text.h"
#include "engine/render/Texture.h"
#include "support/EngineTest.h"

namespace {

class RenderAssetsTest : public EngineTest {
protected:
  // Wraps the given markup in one object and returns the component found on that object, so child
  // objects may stand beside it.
  template <class T>
  T* Make(std::string_view inside) {
    return Build(fmt::format(R"(<Object name="Thing">{}</Object>)", inside))->Get<T>();
  }
};

/// For a convex shape around the origin.
bool FacesOutward(const Mesh& mesh) {
  // With the origin inside, a corner's position itself points outwards. The front given by the
  // corner order and the stored normal must both agree with it. A mesh without triangles fails, so
  // a builder that adds nothing is noticed.
  const std::vector<int>& triangles = mesh.submeshes.at(0);
  for (size_t i = 0; i < triangles.size(); i += 3) {
    const Vec3 a = mesh.vertices[triangles[i]];
    const Vec3 front = Cross(mesh.vertices[triangles[i + 1]] - a, mesh.vertices[triangles[i + 2]] - a);
    if (Dot(front, a) <= 0 || Dot(front, mesh.normals[triangles[i]]) <= 0) return false;
  }
  return !triangles.empty();
}

}  // namespace

TEST_F(RenderAssetsTest, EveryShapeFacesOutwardHoweverItIsPlaced) {
  // Grid and polygon are open surfaces and lie at z = -1, because a plane through the origin would
  // have no outward side to test.
  const std::map<std::string, std::function<void(MeshBuilder&)>> shapes{
      {"box",
       [](MeshBuilder& b) {
         b.Box(kZero, {1, 2, 3});
       }},
      {"beam",
       [](MeshBuilder& b) {
         b.Beam(-kUp, kUp, {1, 2});
       }},
      {"tube",
       [](MeshBuilder& b) {
         b.Tube({-1, 1, 0}, {1, -1, 0}, 0.5f, 0.2f);
       }},
      {"downward tube", [](MeshBuilder& b) { b.Tube(kUp, -kUp, 0.5f, 0); }},
      {"path",
       [](MeshBuilder& b) {
         b.Tube({-kForward, kZero, kForward}, 0.5f, 0.5f);
       }},
      {"sphere",
       [](MeshBuilder& b) {
         b.Sphere(kZero, {1, 2, 1});
       }},
      {"grid", [](MeshBuilder& b) { b.Grid(2, 2, [](float u, float v) { return Vec3(u, v, -1); }); }},
      {"polygon",
       [](MeshBuilder& b) {
         b.Polygon({{0, 0, -1}, {0, 1, -1}, {1, 1, -1}});
       }},
      {"appended", [](MeshBuilder& b) {
         // Mirrored by itself, so together with a mirrored placement it is reflected twice and its
         // corner order has to come out right again.
         b.Append(*Mesh::Load("cone"), Compose(kZero, kNoRotation, {1, -1, 1}));
       }}};
  for (const auto& [name, add] : shapes) {
    for (const bool smooth : {true, false}) {
      for (const float mirror : {1.0f, -1.0f}) {
        MeshBuilder builder;
        builder.smooth = smooth;
        // The placement must be set before the shape is added. It leaves the position at zero,
        // which keeps the origin inside as FacesOutward needs.
        add(builder.Place(kZero, {10, 20, 30}, {mirror, 2, 1}));
        EXPECT_TRUE(FacesOutward(*builder.Build())) << name << " smooth " << smooth << " mirror " << mirror;
      }
    }
  }
}

TEST_F(RenderAssetsTest, HiddenTextIsAtOnceAsWideAsItsCharacters) {
  Text* text = Make<Text>(R"(<Text size="0.5" anchor="topRight"/>)");
  text->object->SetLocalScale(Vec3(2));
  // Switched off, the text is not drawn, so its size has to be worked out when it is asked for.
  text->object->SetActive(false);
  // Leaves the sample in the text, so the bounds read later belong to the last sample measured.
  const auto width = [&](std::string sample) {
    text->text = std::move(sample);
    return text->WorldBounds().Size().x;
  };
  // Has pairs that kerning or ligatures would draw closer, and ends in a space. The sum of single
  // widths matches only if neither is applied and the space counts.
  const std::string line = "AVA To fi Ж船 ";
  float sum = 0;
  for (const char32_t character : Str::Decode(line)) sum += width(Str::Encode(character));
  EXPECT_NEAR(width(line), sum, 1e-4f);
  EXPECT_NEAR(width("a\n" + line), sum, 1e-4f);
  EXPECT_EQ(text->WorldBounds().max, kZero);
  EXPECT_FLOAT_EQ(text->WorldBounds().min.y, -2);
  EXPECT_GT(width(" "), 0);
  EXPECT_EQ(width(""), 0);

  for (const char32_t known : std::u32string(U"añЖ船한•")) EXPECT_TRUE(Text::HasGlyph(known)) << int(known);
  // A code point for private use, which the fonts are not expected to cover.
  EXPECT_FALSE(Text::HasGlyph(0x10FFF0));
}

TEST_F(RenderAssetsTest, OwnMaterialsTouchNeitherTheSharedOneNorAClone) {
  Renderer* original =
      Make<Renderer>(R"(<Renderer color="1 0 0" mesh="quad" material="ui/bar" set="_progress: 0.5"/>)");
  // Cloned before the change, so both renderers start from the same material with 0.5.
  Renderer* clone = original->object->Clone()->Get<Renderer>();
  original->OwnMaterial()->SetFloat("_progress", 0.25f);
  EXPECT_EQ(clone->SharedMaterial()->GetFloat("_progress"), 0.5f);
  EXPECT_EQ(clone->SharedMaterial()->GetColor(), Rgb(1, 0, 0));
  // The loaded material keeps its 1: neither the value set in the markup nor the later 0.25 may
  // reach it. The name is found regardless of case.
  EXPECT_EQ(Material::Load("UI/Bar")->GetFloat("_progress"), 1);
  EXPECT_TRUE(clone->SharedMaterial()->Has("_ClipMinX")) << "inherited from its base";
}

TEST_F(RenderAssetsTest, FaultyMaterialsAreReportedWithTheirLine) {
  AddContent("materials/faulty.xml", R"(<Materials>
    <Material name="a" base="lit" _MainTex="nowhere"/>
    <Material name="b" base="b"/></Materials>)");
  Material::Load("a");
  Material::Load("b");
  EXPECT_TRUE(TakeError("faulty.xml:2"));
  EXPECT_TRUE(TakeError("faulty.xml:3"));
}

TEST_F(RenderAssetsTest, TexturesSampleBilinearlyAndSurviveAFile) {
  Texture texture(2, 2, kBlack);
  texture.SetPixel(1, 0, kWhite);
  // The texel centres lie at 0.25 and 0.75, so 0.5 is halfway between black and white.
  EXPECT_FLOAT_EQ(texture.Sample(0.5f, 0.25f).r, 0.5f);
  // When repeating, -1 falls on the seam between the white texel and the next black one. Without
  // it the sample is held at the black edge.
  EXPECT_FLOAT_EQ(texture.Sample(-1, 0.25f).r, 0.5f);
  texture.repeat = false;
  EXPECT_FLOAT_EQ(texture.Sample(-1, 0.25f).r, 0);

  ASSERT_TRUE(texture.SavePng(DataFolder() + "/saved.png"));
  // The content reader finds the file only once its folder is mounted.
  Content::Mount(DataFolder());
  const std::string bytes = Content::Read("saved.png");
  EXPECT_EQ(Texture::Decode(bytes)->GetPixel(1, 0), kWhite);
  EXPECT_FALSE(Texture::Decode(bytes.substr(0, 40)));
  EXPECT_FALSE(Texture::Decode("<html>"));
}

TEST_F(RenderAssetsTest, ARayThroughAPointsPixelMeetsThePoint) {
  // The strip from 0.2 to 0.8 is still centred on the screen, so a point up and to the right of
  // the axis must land beyond 640 and 360.
  Camera* camera = Make<Camera>(R"(<Camera viewport="0.2 0 0.6 1"/>)");
  camera->object->SetEulerAngles({20, 70, 0});
  const Vec3 point = camera->object->ToWorld({2, 1, 30});
  for (const bool orthographic : {false, true}) {
    camera->orthographic = orthographic;
    const Vec3 pixel = camera->WorldToScreen(point);
    EXPECT_GT(pixel.x, 640);
    EXPECT_GT(pixel.y, 360);
    const Ray ray = camera->ScreenPointToRay(pixel);
    // Walking the exact distance from the ray's origin reaches the point only if the ray passes
    // through it and its direction has length 1.
    EXPECT_LT(Distance(ray.At(Distance(ray.origin, point)), point), 1e-3f);
  }
}

TEST_F(RenderAssetsTest, ParticlesKeepTheirRateStayBehindAndLeaveTheGamesDiceAlone) {
  Particles* wake = Make<Particles>(R"(<Particles lifetime="10" rotation="0 360"/>)");
  // A copy of the shared generator. If the random rotations drew from the shared one, its next
  // value would differ from the copy's below.
  RandomStream dice = Random::State();
  RunFrames(2);
  wake->rate = 2.5f;
  // 2.5 a second for 2.1 seconds makes 5.25, so 5 whole particles. They live for 10 seconds, so
  // none is lost before the count.
  RunSeconds(2.1f);
  wake->object->Move({100, 0, 0});
  ASSERT_EQ(wake->particles.size(), 5);
  // The emitter is now at x = 100, but what it has already sent out stays where it was.
  EXPECT_LT(wake->WorldBounds().max.x, 1);
  EXPECT_EQ(Random::Value(), dice.Value());
}

TEST_F(RenderAssetsTest, AnEffectEndsWithItsLastEmitter) {
  // The flash is over after 0.1 seconds, but the smoke in the child starts at 0.5 and lasts until
  // 1.5. The whole must still exist at 1.3 and be gone by 1.7.
  const Ref<Particles> flash = Make<Particles>(R"(<Particles burst="1" lifetime="0.1" destroyWhenDone="true"/>
      <Object name="Smoke"><Particles burst="3" delay="0.5" lifetime="1"/></Object>)");
  RunSeconds(1.3f);
  EXPECT_TRUE(flash);
  RunSeconds(0.4f);
  EXPECT_FALSE(flash);
}

TEST_F(RenderAssetsTest, ClipsCrossFadeFromTheRestPose) {
  // Keys are added to the rest position, so with the leg at y = 1 idle holds it at 1 and kick at
  // 3.
  Animation* animation = Make<Animation>(R"(<Object name="Leg" pos="0 1"/>
      <Animation>
        <clip name="idle"><track path="Leg" kind="position" keys="0 0 0"/></clip>
        <clip name="kick" length="2" loop="false"><track path="Leg" kind="position" keys="0 2 0"/></clip>
      </Animation>)");
  animation->Play("idle");
  RunFrames(2);
  animation->CrossFade("kick", 1);
  RunSeconds(0.5f);
  // Halfway through the fade of one second both clips weigh the same: (1 + 3) / 2 = 2.
  EXPECT_NEAR(animation->object->Child(0)->LocalPosition().y, 2, 0.05f);
  RunSeconds(2);
  // The clip does not loop and has passed its 2 seconds. It keeps its last pose although it no
  // longer plays.
  EXPECT_FLOAT_EQ(animation->object->Child(0)->LocalPosition().y, 3);
  EXPECT_FALSE(animation->IsPlaying());
}
