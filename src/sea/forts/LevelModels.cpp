/*
 * Shows one model out of a list by level, and moves the town camera's target to the first model.
 */
#include "sea/forts/LevelModels.h"

#include "sea/camera/CameraMovement.h"

void LevelModels::Show(const std::vector<Ref<Object>>& models, int level) {
  const int count = int(models.size());
  // With three models, level 5 is cut to 3 and shows index 2; level 0 matches no index.
  for (int i = 0; i < count; ++i) SetActive(models[i], i + 1 == std::min(level, count));
}

void LevelModels::HoldCamera(const std::vector<Ref<Object>>& models, eBuilding kind) {
  if (CameraMovement::lookAtBuilding == kind && CameraMovement::town && !models.empty()) {
    CameraMovement::town->SetPosition(models.front()->Position());
  }
}
