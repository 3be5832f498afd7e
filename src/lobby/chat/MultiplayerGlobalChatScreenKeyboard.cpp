/*
 * Ties the base chat window to the global chat: typed text goes to its SendChat, and lines and
 * player count are read from it, so nothing is stored here.
 */
#include "lobby/chat/MultiplayerGlobalChatScreenKeyboard.h"

#include "engine/render/Text.h"
#include "lobby/chat/MultiplayerGlobalChat.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerGlobalChatScreenKeyboard, BASE(ChatScreenKeyboard), FIELDS(globalChat, playersCount));

void MultiplayerGlobalChatScreenKeyboard::OnEnabled() {
  ChatScreenKeyboard::OnEnabled();
  UpdatePlayersCount();
}

// Runs when the window opens and again when the chat receives a new count for its room.
void MultiplayerGlobalChatScreenKeyboard::UpdatePlayersCount() {
  UI::SetText(playersCount, Trl::GetFormat("tNetPlayersOnChatCountFormat", globalChat->GetPlayersOnChatCount()));
}

void MultiplayerGlobalChatScreenKeyboard::SendChat(const std::string& text) { globalChat->SendChat(text); }

std::vector<std::string> MultiplayerGlobalChatScreenKeyboard::GetChatLines() const {
  return globalChat->GetChatLines();
}
