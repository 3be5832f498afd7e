#pragma once

#include "lobby/menu/MultiplayerScreen.h"

/// The first screen of the multiplayer menu: one button for each thing to do there.
class MultiplayerStartScreen : public MultiplayerScreen {
public:
  /// Who the others take the player for.
  Ref<Text> captainText;

  void OnQuickPlayGame();
  void OnCreateSession();
  void OnJoinSession();
  void OnShowPlayerScore();
  void OnShowLeaderboards();
  void OnShowTournaments();
  void OnShowSettings();
  void OnOpenGlobalChat();
  void OnShowGameRulesScreen();
  void OnShowClan();
  void OnBack() override;

private:
  /// The clan can change under this screen, when an invitation is accepted.
  void Update() override;
  void Choose(void (MultiplayerSession::*activity)()) const;

  bool exiting = false;
};
