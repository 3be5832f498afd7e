/*
 * Arranges the props of the sky from an Ambient and then asks the cube map's object to paint them.
 * The sun goes first because the clouds are shaded by the light's direction, and the templates are
 * destroyed only after they have been cloned. Build therefore suits one call per scene: it uses up
 * the templates and the star field.
 */
#include "world/sky/SkyBuilder.h"

#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "world/sky/Ambient.h"

COMPONENT(SkyBuilder, FIELDS(cubemap, skyDome, sunHalo, sunLight, starField, cloudTemplate, cirrusTemplate,
                             cloudsGroups, cloudsNum, cloudsGroupPos, cloudsGroupSize, cloudsSize));

namespace {

constexpr float kSunDistance = 400;
constexpr float kSunScale = 1.2f, kMoonScale = 0.25f;
constexpr Vec2 kSunCell{0, 0.5f}, kMoonCell{0.5f, 0.5f};
constexpr int kStarFrames = 4;
constexpr float kCloudSeconds = 0.01f;
constexpr float kHeavyCloudGroups = 44;
constexpr int kAtlasCells = 4;  // Each way; the bottom row is not used.
constexpr int kCirrusReach = 700;
constexpr float kCirrusHeight = 350;

float Scatter(float reach) { return Random::Range(-reach, reach); }

// Range leaves out its upper end: from 1 the offsets are 0.25, 0.5 and 0.75, and from 0 there is
// also 0.
float RandomCell(int first) { return float(Random::Range(first, kAtlasCells)) / kAtlasCells; }

}  // namespace

void SkyBuilder::Build(const Ambient& amb, float sunYaw) {
  PlaceSun(amb, sunYaw);
  StartTask(GenerateStars(amb.stars));
  if (amb.clouds) GenerateClouds(amb);
  cloudTemplate->Destroy();
  cirrusTemplate->Destroy();
  // The colour must arrive first, as the camera takes it when RenderCube has it made.
  cubemap->SendRequired("SetBkgColor", amb.colorHorizon);
  cubemap->SendRequired("RenderCube", 0);
}

void SkyBuilder::RemoveDome() { skyDome->Destroy(); }

void SkyBuilder::PlaceSun(const Ambient& amb, float yaw) {
  Object& halo = *sunHalo->object;
  halo.SetPosition(Euler(-amb.sunAngleV, yaw, 0) * kForward * kSunDistance);
  halo.LookAt(cubemap->Position());
  halo.SetLocalScale(halo.LocalScale() * (amb.moon ? kMoonScale : kSunScale));
  sunHalo->OwnMaterial()->SetTextureOffset("_MainTex", amb.moon ? kMoonCell : kSunCell);

  sunLight->color = amb.colorLight;
  // The halo looks at the middle of the sky, so its forward is also the way the light travels.
  sunLight->object->SetRotation(halo.Rotation());
  Graphics::globals.SetVector("_SunDir", Vec4(halo.Forward(), 0));
}

Task SkyBuilder::GenerateStars(bool shown) {
  starField->SetActive(shown);
  // The field stays up a few frames for the painting; without stars it goes at once.
  if (shown) co_await Frames(kStarFrames);
  starField->Destroy();
}

void SkyBuilder::GenerateClouds(const Ambient& amb) {
  Object* root = Object::Create("Clouds");
  root->Destroy(kCloudSeconds);

  const float drawnGroups = Random::Range(cloudsGroups.x, cloudsGroups.y);
  const int groups = CeilToInt(amb.heavyClouds ? kHeavyCloudGroups : drawnGroups);
  // The cirrus hangs in the last group, or in the root if no group was made.
  Object* group = root;
  for (int i = 0; i < groups; ++i) {
    const float x = Scatter(cloudsGroupPos.x);
    const float z = Scatter(cloudsGroupPos.z);
    group = Object::Create("Group", root);
    group->SetPosition(cubemap->Position() + Vec3(x, cloudsGroupPos.y, z));
    for (int puffs = CeilToInt(Random::Range(cloudsNum.x, cloudsNum.y)); puffs > 0; --puffs)
      AddCloud(*group, amb.colorClouds);
  }
  AddCirrus(*group);
}

void SkyBuilder::AddCloud(Object& group, Color tint) {
  Vec3 offset;
  for (int axis = 0; axis < 3; ++axis) offset[axis] = Scatter(cloudsGroupSize[axis]);
  Object& cloud = *cloudTemplate->Clone(group.Position() + offset, kNoRotation, &group);
  cloud.SetActive(true);
  cloud.LookAt(cubemap->Position());
  cloud.Rotate(0, 0, float(Random::Range(0, 360)));

  Material& material = *cloud.Require<Renderer>().OwnMaterial();
  const float column = RandomCell(0);
  const float row = RandomCell(1);
  material.SetTextureOffset("_MainTex", {column, row});
  // The alpha tells the shader how nearly the sun stands behind the cloud.
  const float height = InverseLerp(-cloudsGroupSize.y, cloudsGroupSize.y, offset.y);
  // Both forwards point inwards, so a cloud in front of the sun gives a product near 1. From 60
  // degrees apart the result is 0; a product of 0.75 gives 0.5, and the square makes the alpha
  // 0.25.
  const float backlight = std::max(0.0f, (Dot(sunLight->object->Forward(), cloud.Forward()) - 0.5f) * 2);
  // From the bottom of a group to its top the tint brightens from 0.9 to 1.
  material.SetColor(WithAlpha(tint * (std::sqrt(height) / 10 + 0.9f), Square(backlight)));

  const float size = Random::Range(cloudsSize.x, cloudsSize.y);
  const float width = Random::Range(0.8f, 1.3f);
  const float tallness = Random::Range(0.8f, 1.3f);
  cloud.SetLocalScale(size * Vec3(width, tallness, 0.5f));
}

void SkyBuilder::AddCirrus(Object& parent) {
  // One heading for the lot keeps the streaks within 20 degrees of parallel.
  const int heading = Random::Range(0, 360);
  for (int count = Random::Range(2, 7); count > 0; --count) {
    const int x = Random::Range(-kCirrusReach, kCirrusReach);
    const int z = Random::Range(-kCirrusReach, kCirrusReach);
    Object& cirrus = *cirrusTemplate->Clone(Vec3(x, kCirrusHeight, z), Euler(-90, 0, 0), &parent);
    cirrus.SetActive(true);
    cirrus.Rotate(0, 0, float(heading) + Random::Range(0.0f, 20.0f));
    cirrus.Require<Renderer>().OwnMaterial()->SetTextureOffset("_MainTex", {0, RandomCell(1)});
    cirrus.SetLocalScale(float(Random::Range(190, 550)) * Vec3(4, 1, 1));
  }
}
