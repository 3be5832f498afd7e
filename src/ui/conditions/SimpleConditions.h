// Components that each remove or hide their object for one reason.
#pragma once

#include "engine/Engine.h"

/// Decides one frame after its start, when the area is known.
class LateCondition : public Component {
  void Start() override { StartTask(DecideNextFrame()); }
  Task DecideNextFrame();
  virtual void Decide() = 0;
};

class HideInBase : public LateCondition {
  void Decide() override;
};

class HideInBaseOrTown : public LateCondition {
  void Decide() override;
};

/// Destroys its object at sea.
class HideOnMission : public LateCondition {
  void Decide() override;
};

/// Destroys its object in port, where repair kits are not used.
class HideWhenNoRepairKit : public LateCondition {
  void Decide() override;
};

class HideNotInBase : public Component {
  void Start() override;
};

class HideNotInTown : public Component {
  void Start() override;
};

/// For markers that only a designer should see.
class HideWhenCreated : public Component {
  void OnCreated() override;
};

class HideInPauseMode : public Component {
public:
  Ref<Object> objectToHide;

private:
  void Update() override;
};

/// Keeps newer features out of careers that began under older rules.
class DeleteWhenRulesBelow : public Component {
public:
  int rulesVersion = 1;

private:
  void Start() override;
};

/// A pulsing mark on the mortar upgrade, while the player's task is to fit one.
class ShowWhenNoMortar : public Component {
public:
  bool pulse = true;

private:
  void OnCreated() override;
  void Update() override;

  Vec3 scale;
  double time = 0;
  float timer = 0;
  bool show = false;
};
