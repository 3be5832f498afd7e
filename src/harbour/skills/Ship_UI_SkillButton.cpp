/*
 * Colours the nodes of the skill tree by what the captain has and can learn, and passes a click to
 * the Ship_UI_Skills above. A node's look is set only on enabling, so the tree is switched off and
 * on to show a change. A separate mark polls for unspent points.
 */
#include "harbour/skills/Ship_UI_SkillButton.h"

#include "engine/render/Text.h"
#include "harbour/skills/Ship_UI_Skills.h"
#include "state/Player.h"
#include "ui/UI.h"

COMPONENT(Ship_UI_SkillButton, FIELDS(id, previous, materialReady, materialOK, materialDisabled, title, picture),
          MESSAGES(Click));
COMPONENT(ShowWhenSkillPoints);

namespace {

constexpr float kSecondsBetweenLooks = 0.5f;

}  // namespace

bool Ship_UI_SkillButton::CanLearn() const {
  return !Player::upgrade.Has(id) && Player::upgrade.Has(previous) && Player::GetSkillPoints() > 0;
}

void Ship_UI_SkillButton::OnEnabled() {
  UI::SetText(title, Ship_UI_Skills::NameOf(id));
  object->Require<Renderer>().SetMaterial(Player::upgrade.Has(id) ? materialOK
                                          : CanLearn()            ? materialReady
                                                                  : materialDisabled);
}

void Ship_UI_SkillButton::Click() { object->GetInParents<Ship_UI_Skills>()->OpenDescripion(*this); }

void ShowWhenSkillPoints::OnCreated() {
  object->Require<Renderer>().Enable(false);
  time = Time::Now() + kSecondsBetweenLooks;
}

void ShowWhenSkillPoints::Update() {
  // Looks twice a second and not in every frame, so the mark may follow a change up to about half
  // a second late.
  if (Time::Now() < time) return;
  time = Time::Now() + kSecondsBetweenLooks;
  object->Require<Renderer>().Enable(Player::IsInBaseOrTown() && Player::GetSkillPoints() > 0);
}
