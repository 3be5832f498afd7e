#pragma once

#include "engine/Engine.h"

/// The depth at which the eye gives out: a plane in the colour of deep water, under the translucent surface.
/// Sand, reefs and keels fade towards it, which is what makes the shallows turquoise.
class SeaBottom : public Component {
public:
  static inline Ref<Object> t;

  /// In a storm it stays below the troughs.
  static void UpdateY(float y);

private:
  void OnCreated() override { t = object; }
  void OnDisabled() override;
  void Update() override;
};
