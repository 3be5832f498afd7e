#pragma once

#include "engine/Engine.h"

/// The door to multiplayer, in port. It says what lies behind, and stays shut to a player who is banned or has not
/// logged in.
class MultiplayerDescriptionWindow : public Component {
public:
  Ref<Text> description;
  Ref<Object> buttonClose, buttonEnter, buttonCloseNotAvailable;

  /// Why the player may not enter; empty if he may.
  static std::string Refusal();

private:
  void OnEnabled() override;
};
