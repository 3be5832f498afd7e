#pragma once

#include "engine/Engine.h"

/// Swaps a picture for its Chinese version while the game speaks Chinese, in the build whose shop
/// sells for gold.
class ReplaceTextureForInappsForGoldCH : public Component {
public:
  std::shared_ptr<Texture> texCH;

private:
  void OnCreated() override;
  void Update() override;

  std::shared_ptr<Texture> texOrg;
  bool currentOrg = true;
};
