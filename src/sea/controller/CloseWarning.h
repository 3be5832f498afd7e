#pragma once

#include "engine/Engine.h"

/// The question between a captain at sea and the end of the game, when he closes its window. Whoever closes it again
/// means it.
class CloseWarning : public Component {
public:
  Ref<Object> question;

private:
  void OnEnabled() override;
  bool Ask();
};
