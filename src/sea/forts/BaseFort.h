#pragma once

#include "engine/Engine.h"

/// The fort of the player's base, shown as the model of its level.
class BaseFort : public Component {
public:
  static inline Ref<BaseFort> instance;

  std::vector<Ref<Object>> fort;  ///< Level 1 first.

  static void UpdateFort();
  static void DemolishFort() { UpdateFort(); }

private:
  void Start() override;
  void Update() override;
};
