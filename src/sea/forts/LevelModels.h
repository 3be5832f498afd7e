#pragma once

#include "engine/Engine.h"

enum class eBuilding;

/// For the buildings of a base that have a model for each level, the first for level 1.
namespace LevelModels {

/// Level 0 shows none, and a level beyond the models the last.
void Show(const std::vector<Ref<Object>>& models, int level);
/// Keeps the town camera on the models while it is turned to that kind of building.
void HoldCamera(const std::vector<Ref<Object>>& models, eBuilding kind);

}  // namespace LevelModels
