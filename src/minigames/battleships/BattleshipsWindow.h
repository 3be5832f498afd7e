#pragma once

#include "engine/Engine.h"

/// The window in which a battleships match is played.
class BattleshipsWindow : public Component {
public:
  Ref<Object> chatButton;

  void ReceiveBattleshipsPacket(int fromPlayerID, int p1, int p2, int p3, int p4, const std::string& p5);
};
