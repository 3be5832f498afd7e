#pragma once

#include "engine/Engine.h"

class NetSessionInfo;

/// One room in the list of rooms.
class MultiplayerManualSessionLine : public Component {
public:
  /// The host and his ship; the game and its settings; the time and the places taken.
  Ref<Text> line1, line2, line3;

  void Show(const NetSessionInfo& info);
};
