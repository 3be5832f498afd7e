#pragma once

#include "lobby/menu/MultiplayerScreen.h"

class CloudSave_Checkbox;
class MUI_InputText;

/// The player's name, region and other multiplayer options. It also serves in port, without a session controller,
/// for the name on the daily challenge's leaderboard.
class MultiplayerSettingsScreen : public MultiplayerScreen {
public:
  Ref<MUI_InputText> playerNameInput;
  Ref<Text> serverText;
  Ref<CloudSave_Checkbox> useSelectedShips;
  Ref<Object> fixedServerNotRecommendedMessage, resetBannedPlayersButton, checkboxAutoTranslate;
  /// Shown again when the screen is left in port.
  Ref<Object> ingameBackWindow;

  void OnChangePlayerName();
  void OnScrollServer(int dir);
  void OnSwitchUseSelectedShips(bool on);
  void OnResetBannedPlayers();
  void OnBack() override;

  /// `best` tells that the region is chosen automatically.
  static std::string GetCurrentServerName(bool& best);

private:
  void OnEnabled() override;
  void OnDisabled() override;

  void RefuseName(const std::string& name, const std::string& reason);
  void ShowServer();

  /// What was in the field when a message took the screen's place.
  std::string nameBeforeInfo;
};
