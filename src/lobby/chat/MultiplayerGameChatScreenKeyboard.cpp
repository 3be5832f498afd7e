#include "lobby/chat/MultiplayerGameChatScreenKeyboard.h"

COMPONENT(MultiplayerGameChatScreenKeyboard, BASE(ChatScreenKeyboard));
