#pragma once

#include "engine/Engine.h"
#include "state/factions/eParty.h"

/// Oil burning on the sea. Every second it scorches the nearest ship within reach, whoever spilt it.
class FireOnWater : public Component {
public:
  float range = 20;
  float sailDamage = 1;
  float hullDamage = 0.5f;
  float burnSeconds = 40;
  eParty party = eParty::num;

  void InitParty(eParty spiller) { party = spiller; }

private:
  void Start() override;
  Task Burn();
  void DieDown();
};
