#pragma once

#include "ui/widgets/MUI_ScreenKeyboard.h"

/// A chat: its last lines above a keyboard or an input line.
class ChatScreenKeyboard : public MUI_ScreenKeyboard {
public:
  static inline bool showInputOnlyKeyboard = false;

  void OnReceivedMultiplayerChat();
  /// The newest `maxLines` rows of a chat as `textLB` wraps them, each with its team flag.
  static void PrepareWrappedChatLines(Text* textLB, int maxLines, const std::vector<std::string>& chatLines,
                                      const std::vector<bool>& chatLinesForTeamOnly,
                                      std::vector<std::string>& wrappedLines,
                                      std::vector<bool>& wrappedLinesForTeamOnly);
};
