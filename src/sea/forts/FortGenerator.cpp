/*
 * Draws a place, turn, height and model for the islet, from the match's random numbers when there
 * is a match and otherwise from a stream seeded with the area number. Init then moves and
 * stretches the islet and clones the chosen model at the pivot.
 */
#include "sea/forts/FortGenerator.h"

#include "engine/render/Renderer.h"
#include "match/MultiplayerGame.h"
#include "state/Player.h"

COMPONENT(FortGenerator, FIELDS(pivot, growth, fort), MESSAGES(Init));

namespace {

struct Site {
  Vec3 position;
  float yaw = 0;
  int height = 0;  ///< These two choose among the few there are.
  int model = 0;
};

Site DrawForMatch(MultiplayerGame& match) {
  Site site;
  site.position.x = match.Rand0_1() * 1000 - 500;
  site.position.y = match.Rand0_1() * 4 - 8;
  site.position.z = match.Rand0_1() * 100 + 600;
  site.yaw = match.Rand0_1() * 360;
  site.height = match.Rand();
  site.model = match.Rand();
  return site;
}

Site DrawForArea(int area) {
  RandomStream random(area);
  Site site;
  site.position.x = random.Range(-350.0f, 350.0f);
  site.position.y = random.Range(-8.0f, -4.0f);
  site.position.z = random.Range(600.0f, 700.0f);
  site.yaw = float(random.Range(0, 360));
  // The sign is dropped so that the remainders in Init cannot be negative: area -7 becomes 7, 7 %
  // 4 is 3, and the height 3 * 0.7 + 0.9 = 3.
  site.height = site.model = std::abs(area);
  return site;
}

}  // namespace

void FortGenerator::Init() {
  pivot->SetActive(false);
  for (Object* model : fort) model->SetActive(false);

  const Site site = MultiplayerGame::instance ? DrawForMatch(*MultiplayerGame::instance) : DrawForArea(Player::area);
  object->SetPosition(site.position);
  object->Rotate(0, site.yaw, 0);
  const Vec3 stretch(3, float(site.height % 4) * 0.7f + 0.9f, 3);
  object->SetLocalScale(stretch);
  // The inverse scale cancels the stretch. The mesh is picked by height instead, so a change to
  // the height formula asks for meshes of other names.
  growth->object->SetLocalScale(kOne / stretch);
  growth->mesh = Mesh::Load(fmt::format("fort_islet_growth {}", stretch.y));

  Object* raised = fort.at(size_t(site.model) % fort.size())->Clone(pivot->Position(), pivot->Rotation());
  raised->name = "Fort";
  raised->SetActive(true);
}
