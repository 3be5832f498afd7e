#pragma once

#include "engine/Engine.h"

/// Stores the settings when its window closes, by whichever way.
class SaveSettingsOnClose : public Component {
private:
  void OnDisabled() override;
};
