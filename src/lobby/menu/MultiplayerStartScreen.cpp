/*
 * Hands the buttons of the multiplayer menu's first screen on to the matching methods of the
 * session controller. The handlers all pass through Choose, which goes quiet once the player has
 * pressed back. The caption with the player's name is written anew in each Update.
 */
#include "lobby/menu/MultiplayerStartScreen.h"

#include "engine/render/Text.h"
#include "lobby/menu/PlayerNames.h"
#include "net/session/MultiplayerSession.h"
#include "ui/UI.h"

COMPONENT(MultiplayerStartScreen, BASE(MultiplayerScreen), FIELDS(captainText),
          MESSAGES(OnQuickPlayGame, OnCreateSession, OnJoinSession, OnShowPlayerScore, OnShowLeaderboards,
                   OnShowTournaments, OnShowSettings, OnOpenGlobalChat, OnShowGameRulesScreen, OnShowClan));

void MultiplayerStartScreen::Update() { UI::SetText(captainText, PlayerNames::OwnWithClan()); }

// `activity` points to a method of the session controller and is called on `session`. Once
// `exiting` is set, a late press on a button starts nothing.
void MultiplayerStartScreen::Choose(void (MultiplayerSession::*activity)()) const {
  if (!exiting) (*session.*activity)();
}

void MultiplayerStartScreen::OnQuickPlayGame() { Choose(&MultiplayerSession::OnQuickPlayGameFromStartScreen); }
void MultiplayerStartScreen::OnCreateSession() { Choose(&MultiplayerSession::OnCreateSessionFromStartScreen); }
void MultiplayerStartScreen::OnJoinSession() { Choose(&MultiplayerSession::OnJoinSessionFromStartScreen); }
void MultiplayerStartScreen::OnShowPlayerScore() { Choose(&MultiplayerSession::OnShowPlayerScoreScreen); }
void MultiplayerStartScreen::OnShowLeaderboards() { Choose(&MultiplayerSession::OnShowLeaderboardsScreen); }
void MultiplayerStartScreen::OnShowTournaments() { Choose(&MultiplayerSession::OnShowTournamentsScreen); }
void MultiplayerStartScreen::OnShowSettings() { Choose(&MultiplayerSession::OnShowSettingsScreen); }
void MultiplayerStartScreen::OnOpenGlobalChat() { Choose(&MultiplayerSession::OnOpenGlobalChat); }
void MultiplayerStartScreen::OnShowGameRulesScreen() { Choose(&MultiplayerSession::OnShowGameRulesScreen); }
void MultiplayerStartScreen::OnShowClan() { Choose(&MultiplayerSession::OnShowClanScreen); }

void MultiplayerStartScreen::OnBack() {
  Choose(&MultiplayerSession::OnBackFromStartScreen);
  // Set after the call, because Choose would otherwise swallow the back request itself. Nothing in
  // this class clears it.
  exiting = true;
}
