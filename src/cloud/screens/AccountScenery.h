#pragma once

#include "engine/Engine.h"

/// Raises the sea behind the account screens. Most starts only pass through their scene, and are
/// spared the building of it.
class AccountScenery : public Component {
public:
  Ref<Object> backdrop;
  /// Stands in for the backdrop.
  Ref<Object> cover;

private:
  void Start() override;
};
