#pragma once

#include "ui/widgets/MUI_ScreenKeyboard.h"

/// A chat: its newest lines over a text field. Each chat comes in two variants, with the game's own keys and as a
/// bare input line; Enter sends and leaves it open.
class ChatScreenKeyboard : public MUI_ScreenKeyboard {
public:
  /// The variant that the player last chose.
  static inline bool showInputOnlyKeyboard = false;

  /// Top to bottom. The first one wraps, and measures for all.
  std::vector<Ref<Text>> chatLines;
  bool inputLineOnly = false;
  Ref<ChatScreenKeyboard> switchToKeyboard;
  Color textColorTeam = kWhite;

  void CloseKeyboard() override;
  void OnSwitchInputOnlyChat();
  void OnReceivedMultiplayerChat() { FillChatLines(); }

  /// The newest `maxLines` rows of a chat as `textLB` wraps them, each with its team flag. Missing flags are false.
  static void PrepareWrappedChatLines(Text* textLB, int maxLines, const std::vector<std::string>& chatLines,
                                      const std::vector<bool>& chatLinesForTeamOnly,
                                      std::vector<std::string>& wrappedLines,
                                      std::vector<bool>& wrappedLinesForTeamOnly);

protected:
  void OnCreated() override;
  void OnEnabled() override;

  virtual void SendChat(const std::string&) {}
  /// Oldest first.
  virtual std::vector<std::string> GetChatLines() const { return {}; }
  virtual std::vector<bool> GetChatLinesForTeamOnly() const { return {}; }

private:
  void FillChatLines();

  Color textColorNormal = kWhite;
};
