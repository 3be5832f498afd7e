#pragma once

#include "engine/Engine.h"

class Fort;

/// The health bar that hangs over the fort for as long as it stands.
class Fort_Info : public Component {
public:
  Ref<Fort> fort;

private:
  void OnCreated() override;
  void Start() override { StartTask(FindFort()); }
  void Update() override;
  Task FindFort();

  Ref<Renderer> r;
  double time = 0;  ///< Of the next refresh.
};
