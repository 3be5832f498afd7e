/*
 * Runs the skill tree and its panel around one remembered node, `shown`. The panel's text and
 * buttons are worked out from that node and the captain's state, and the same tests are made again
 * when a button is pressed. Learning and giving up share SetLearnt, which moves the point, sets
 * the skill, refreshes the panel and returns to the tree.
 */
#include "harbour/skills/Ship_UI_Skills.h"

#include "engine/render/Text.h"
#include "harbour/NodeTree.h"
#include "harbour/skills/Ship_UI_SkillButton.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_Skills,
          FIELDS(title, skillPoints, progress, buttons, descriptionWindow, descriptionTitle, descriptionText, icon,
                 picture, upgradeButton, cancelButton, buySPButton),
          MESSAGES(ShowTree, UpgradeNow, CancelUpgrade));

namespace {

std::string Obstacle(const Ship_UI_SkillButton& node) {
  if (Player::upgrade.Has(node.id) || node.CanLearn()) return "";
  // CanLearn has failed although the skill is new and its prerequisite is learnt, so only the
  // points can be lacking.
  if (Player::upgrade.Has(node.previous)) return Trl::Get("tNotEnoughSkillPoints");
  return fmt::format("{} {}", Trl::Get("tNeedSkill"), Ship_UI_Skills::NameOf(node.previous));
}

/// Points that gold has bought are the first to go into skills, and the first to come back.
void MoveBoughtPoint(bool intoSkill) {
  // With 2 bought points at hand, learning a skill leaves 1 there and counts 1 in skills; giving
  // up any skill brings it back. If there is none to move, both counts stay and the point is an
  // earned one. The total is not touched here, but in SetLearnt.
  const eSpecial from = intoSkill ? eSpecial::boughtSkillPoints : eSpecial::boughtSkills;
  const eSpecial to = intoSkill ? eSpecial::boughtSkills : eSpecial::boughtSkillPoints;
  if (!Player::special.Has(from)) return;
  Player::special.Add(from, -1);
  Player::special.Add(to, 1);
}

}  // namespace

std::string Ship_UI_Skills::NameOf(eSkill id) { return Trl::Get(fmt::format("tSkill{}", int(id))); }

void Ship_UI_Skills::Verify() const { VerifyTree<Ship_UI_SkillButton>(*this, *buttons, "tSkill"); }

void Ship_UI_Skills::ShowTree() {
  descriptionWindow->SetActive(false);
  buttons->SetActive(true);
  // Level, experience and points are written on each return to the tree, so a point just spent
  // shows at once.
  UpdateText();
}

void Ship_UI_Skills::UpdateText() {
  const int level = Player::GetLevel();
  UI::SetText(title, fmt::format("{}: {}\n{}: {} / {}", Trl::Get("tLevel"), level, Trl::Get("tExp"),
                                 Player::GetExperience(), Player::ExpPerLevel(level + 1)));
  UI::SetText(skillPoints, std::to_string(Player::GetSkillPoints()));
  UI::SetProgress(progress, Player::ExpProgress());
}

void Ship_UI_Skills::OpenDescripion(Ship_UI_SkillButton& node) {
  shown = &node;
  icon->SetMaterial(node.object->Require<Renderer>().SharedMaterial());
  picture->SetMaterial(node.picture->SharedMaterial());
  buttons->SetActive(false);
  descriptionWindow->SetActive(true);
  UpdateDescription();
}

void Ship_UI_Skills::UpdateDescription() {
  // `shown` must be set: OpenDescripion sets it, and the two actions test it before they get here.
  UI::SetText(descriptionTitle, NameOf(shown->id));
  UI::SetText(descriptionText,
              fmt::format("{}\n\n{}", Trl::Get(fmt::format("tSkillD{}", int(shown->id))), Obstacle(*shown)));
  SetActive(upgradeButton, shown->CanLearn());
  SetActive(cancelButton, CanGiveUp());
  for (const Ref<Object>& offer : buySPButton)
    SetActive(offer, Player::GetSkillPoints() < 1 && Player::IsInBaseOrTown());
}

bool Ship_UI_Skills::CanGiveUp() const {
  // A skill that a learnt one rests on has to stay, so a branch is given up from its tip.
  return Player::upgrade.Has(shown->id) &&
         !IsAnyDescendantUpgraded<Ship_UI_SkillButton>(*buttons, shown->id, Player::upgrade);
}

void Ship_UI_Skills::UpgradeNow() {
  if (shown && shown->CanLearn()) SetLearnt(true);
}

void Ship_UI_Skills::CancelUpgrade() {
  if (shown && CanGiveUp()) SetLearnt(false);
}

void Ship_UI_Skills::SetLearnt(bool learnt) {
  // The callers have made the tests already. Both point counts and the skill must change before
  // UpdateDescription, which reads them to choose the buttons.
  MoveBoughtPoint(learnt);
  Player::AddSkillPoints(learnt ? -1 : 1);
  Player::upgrade.SetVal(int(shown->id), learnt);
  Player::RaiseChangesCounter();
  UpdateDescription();
  ShowTree();
}
