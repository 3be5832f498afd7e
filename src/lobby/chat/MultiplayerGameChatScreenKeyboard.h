#pragma once

#include "lobby/chat/ChatScreenKeyboard.h"

/// The chat of a room, in the lobby and during the match.
class MultiplayerGameChatScreenKeyboard : public ChatScreenKeyboard {};
