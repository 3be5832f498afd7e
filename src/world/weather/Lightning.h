#pragma once

#include "engine/Engine.h"

/// A forked bolt from the clouds to the sea. While it flickers, it lights up sky and water.
class Lightning : public Component {
public:
  Ref<Line> trunk;
  std::vector<Ref<Line>> forks;
  Curve brightness;  ///< By the seconds since it struck.

private:
  void Start() override;
  void Update() override;
  void OnDisabled() override;

  float age = 0;
};
