#pragma once

#include "engine/Engine.h"

/// The window on today's challenge and the player's rubies.
class Window_ChallangeOfTheDay : public Component {
public:
  Ref<Text> textInfo;
  Ref<Text> rubyCountInfo;
  /// Shown only to a player who is logged in.
  Ref<Object> leaderboardButton;
  Ref<Object> setPlayerNameButton;

private:
  void OnEnabled() override { Update(); }
  void Update() override;  ///< At midnight it changes.
};
