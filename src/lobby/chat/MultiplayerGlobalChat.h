#pragma once

#include "engine/Engine.h"

class MultiplayerGlobalChatScreenKeyboard;
class MultiplayerSession;

/// The chat room that is open to everybody in the multiplayer menu. Its lines last from one opening to the next.
class MultiplayerGlobalChat : public Component {
public:
  Ref<MultiplayerSession> session;
  Ref<MultiplayerGlobalChatScreenKeyboard> chatKeyboard, chatInputKeyboard;

  void OpenChat();
  void CloseChat();
  void SendChat(const std::string& text);
  const std::vector<std::string>& GetChatLines() const { return chatLines; }
  int GetPlayersOnChatCount() const { return playersOnChatCount; }

private:
  void ChangedPlayersCallback(int port, int count);
  void ChatCallback(int port, uint32_t playerId, const std::string& playerName, const std::string& text);
  void AddLine(const std::string& playerName, const std::string& text);
  /// Null while the chat is closed.
  MultiplayerGlobalChatScreenKeyboard* ShownKeyboard() const;

  int currentRoomPort = 0;
  std::vector<std::string> chatLines;
  int playersOnChatCount = 0;
};
