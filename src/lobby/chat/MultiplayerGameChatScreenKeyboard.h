#pragma once

#include "lobby/chat/ChatScreenKeyboard.h"

class CloudSave_Checkbox;

/// The chat of a room, in the lobby and during the match. A player with team mates can speak to them alone.
class MultiplayerGameChatScreenKeyboard : public ChatScreenKeyboard {
public:
  Ref<Object> buttonSwitchSelectTarget, selectTargetWindow;
  Ref<CloudSave_Checkbox> switchAll, switchTeam;
  /// Only at sea.
  Ref<CloudSave_Checkbox> showOnScreen;

  void CloseChat();
  void ShowSelectTarget();
  void OnChatTargetAll() { ChooseTarget(true); }
  void OnChatTargetTeam() { ChooseTarget(false); }
  void OnShowChatOnScreen();

private:
  void OnEnabled() override;
  void SendChat(const std::string& text) override;
  std::vector<std::string> GetChatLines() const override;
  std::vector<bool> GetChatLinesForTeamOnly() const override;

  void ChooseTarget(bool all);
  void SetTarget(bool all);
};
