#pragma once

#include "engine/Engine.h"

/// What the account screens need of the game.
class CloudSave_GameInterface : public Component {
public:
  static inline Ref<CloudSave_GameInterface> instance;

  virtual std::string TranslateText(const std::string& trl);
};
