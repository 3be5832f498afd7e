#pragma once

#include "engine/Engine.h"

/// The sign over a floating barrel or pickup; drawn only while the helpers option is on.
class WarningSign : public Component {
public:
  /// Stands the sign upright over its parent, however that has landed.
  void Init();

private:
  void OnCreated() override;
  void Update() override;

  Ref<Renderer> r;
  double time = 0;  ///< Of the next look at the option.
};
