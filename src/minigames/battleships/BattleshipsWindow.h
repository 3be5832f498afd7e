#pragma once

#include "engine/Engine.h"

/// The window in which a battleships match is played.
class BattleshipsWindow : public Component {
public:
  Ref<Object> chatButton;
};
