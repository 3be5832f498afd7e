#pragma once

#include "engine/Engine.h"
#include "state/player/eSkill.h"

class Ship_UI_SkillButton;

/// The captain's skill tree. A node opens a panel in place of the tree, where the skill is learnt for one point, or
/// given up for that point once no other rests on it.
class Ship_UI_Skills : public Component {
public:
  Ref<Text> title, skillPoints;
  Ref<Object> progress;  ///< The experience bar.
  Ref<Object> buttons;   ///< The tree.
  Ref<Object> descriptionWindow;
  Ref<Text> descriptionTitle, descriptionText;
  Ref<Renderer> icon, picture;
  Ref<Object> upgradeButton, cancelButton;
  std::vector<Ref<Object>> buySPButton;

  static std::string NameOf(eSkill id);

  void OpenDescripion(Ship_UI_SkillButton& node);
  void ShowTree();
  void UpgradeNow();
  void CancelUpgrade();

private:
  void Verify() const override;
  void OnEnabled() override { ShowTree(); }
  bool CanGiveUp() const;
  void SetLearnt(bool learnt);
  void UpdateText();
  void UpdateDescription();

  Ref<Ship_UI_SkillButton> shown;  ///< The node on the panel.
};
