#pragma once

#include "lobby/menu/MultiplayerScreen.h"

class MUI_InputText;
enum class UIState;

/// Where a clan's leader invites a player, by e-mail address or account code.
class MultiplayerClanInviteScreen : public MultiplayerScreen {
public:
  Ref<Text> titleText;
  Ref<MUI_InputText> emailInput;

  void Init(UIState backScreen) { backToScreen = backScreen; }

  void OnSendInvitation();
  void OnBack() override;

private:
  void OnEnabled() override;

  UIState backToScreen{};
  /// Keeps a second click from sending a second invitation.
  std::string lastSendEmail;
};
