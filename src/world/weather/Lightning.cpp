/*
 * Draws a bolt as random zigzag lines once, at the start, then fades them all together by age. The
 * same glow goes with the bolt's position into the global _Flash, which is cleared when the bolt
 * is disabled so that no light lingers.
 */
#include "world/weather/Lightning.h"

#include "engine/render/Graphics.h"
#include "engine/render/Line.h"

COMPONENT(Lightning, FIELDS(trunk, forks, brightness));

namespace {

constexpr float kCloudBaseMetres = 190;
constexpr int kTrunkSteps = 30, kForkSteps = 9;
constexpr float kStepMetres = kCloudBaseMetres / kTrunkSteps;

std::vector<Vec3> Zigzag(Vec3 from, int steps, float lean, RandomStream& random) {
  std::vector<Vec3> points{from};
  const Vec3 drift = Euler(0, random.Range(0.0f, 360.0f), 0) * kForward * lean;
  for (int i = 0; i < steps; ++i) {
    const float x = random.Range(-0.8f, 0.8f);
    const float z = random.Range(-0.8f, 0.8f);
    points.push_back(points.back() + (Vec3(x, -1, z) + drift) * kStepMetres);
  }
  return points;
}

}  // namespace

void Lightning::Start() {
  RandomStream random(Time::Frame());
  // Measured from the object: at height 70 the trunk starts 120 above it and falls 190 metres to
  // height 0.
  trunk->points = Zigzag(kUp * (kCloudBaseMetres - object->Position().y), kTrunkSteps, 0.2f, random);
  for (Line* fork : forks) {
    // A root at step 20 plus 9 steps ends at step 29, still above the trunk's foot.
    const Vec3 root = trunk->points[random.Range(2, kTrunkSteps - kForkSteps)];
    fork->points = Zigzag(root, kForkSteps, 1, random);
  }
}

void Lightning::Update() {
  age += Time::Delta();
  const float glow = brightness.Evaluate(age);
  for (Line* line : object->GetAllInChildren<Line>()) line->OwnMaterial()->SetColor(WithAlpha(kWhite, glow));
  Graphics::globals.SetVector("_Flash", Vec4(object->Position(), glow));
}

void Lightning::OnDisabled() { Graphics::globals.SetVector("_Flash", {}); }
