#pragma once

#include "engine/Engine.h"

/// The lighthouse of the player's base, shown as the model of its level.
class BaseLighthouse : public Component {
public:
  static inline Ref<BaseLighthouse> instance;

  std::vector<Ref<Object>> lighthouse;  ///< Level 1 first.

  static void UpdateLighthouse();
  static void DemolishLighthouse() { UpdateLighthouse(); }

private:
  void Start() override;
  void Update() override;
};
