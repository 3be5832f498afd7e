#include "lobby/chat/ChatScreenKeyboard.h"

COMPONENT(ChatScreenKeyboard, BASE(MUI_ScreenKeyboard));

void ChatScreenKeyboard::OnReceivedMultiplayerChat() {
  // TODO
}

void ChatScreenKeyboard::PrepareWrappedChatLines(Text*, int, const std::vector<std::string>&, const std::vector<bool>&,
                                                 std::vector<std::string>&, std::vector<bool>&) {
  // TODO
}
