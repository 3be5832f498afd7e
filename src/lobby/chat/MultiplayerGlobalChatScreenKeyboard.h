/*
 * Shows the global chat's lines and player count and passes on what is typed, while the chat
 * component holds the room's state.
 */
#pragma once

#include "lobby/chat/ChatScreenKeyboard.h"

class MultiplayerGlobalChat;

/// The window of the global chat room.
class MultiplayerGlobalChatScreenKeyboard : public ChatScreenKeyboard {
public:
  Ref<MultiplayerGlobalChat> globalChat;
  Ref<Text> playersCount;

  void UpdatePlayersCount();

private:
  void OnEnabled() override;
  void SendChat(const std::string& text) override;
  std::vector<std::string> GetChatLines() const override;
};
