#pragma once

#include "engine/Engine.h"

/// A label with the size at which the sea is drawn. It stays as it is in a scene without a sea.
class ResolutionText : public Component {
private:
  void OnEnabled() override;
  void Update() override;

  std::string prevText;
};
