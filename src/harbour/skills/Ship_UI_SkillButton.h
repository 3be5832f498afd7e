#pragma once

#include "engine/Engine.h"
#include "state/player/eSkill.h"

/// One node of the skill tree. Its look says whether the captain has the skill, could learn it now, or not yet.
class Ship_UI_SkillButton : public Component {
public:
  eSkill id = eSkill::none;
  eSkill previous = eSkill::none;  ///< What must be learnt first.
  std::shared_ptr<Material> materialReady, materialOK, materialDisabled;
  Ref<Text> title;
  Ref<Renderer> picture;

  bool CanLearn() const;
  void Click();

private:
  void OnEnabled() override;
};

/// A mark that shows in port while the captain has skill points to spend.
class ShowWhenSkillPoints : public Component {
  void OnCreated() override;
  void Update() override;

  double time = 0;  ///< Of the next look.
};
