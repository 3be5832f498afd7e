#pragma once

#include "engine/Engine.h"

/// Tells the player, in whatever scene he is, that his game could not be saved and why, and tries again until it is.
class SaveTrouble : public Component {
public:
  Ref<Object> notice;
  Ref<Text> text;

private:
  void OnCreated() override;
  void Update() override;
  void Tell(std::error_code trouble);

  static inline Ref<SaveTrouble> instance;
  std::error_code told;
  double nextTry = 0;
};
