#include "lobby/rooms/MultiplayerManualLaunchSessionScreen.h"

#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerManualLaunchSessionScreen);

void MultiplayerManualLaunchSessionScreen::OnGameChangedPlayers() {
  // TODO
}

void MultiplayerManualLaunchSessionScreen::OnBackFromCargoShop() {
  // TODO
}

void MultiplayerManualLaunchSessionScreen::BlinkChatButton() {
  // TODO
}

void MultiplayerManualLaunchSessionScreen::OnEnabled() {
  // TODO
}

void MultiplayerManualLaunchSessionScreen::Update() {
  // TODO
}
