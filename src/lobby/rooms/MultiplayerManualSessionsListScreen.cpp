#include "lobby/rooms/MultiplayerManualSessionsListScreen.h"

#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerManualSessionsListScreen);

void MultiplayerManualSessionsListScreen::OnRoomListUpdate(const std::vector<RoomInfo>&) {
  // TODO
}

void MultiplayerManualSessionsListScreen::OnLeftLobby() {
  // TODO
}

void MultiplayerManualSessionsListScreen::OnDisconnected(DisconnectCause) {
  // TODO
}

void MultiplayerManualSessionsListScreen::OnEnabled() {
  // TODO
}

void MultiplayerManualSessionsListScreen::OnDisabled() {
  // TODO
}

void MultiplayerManualSessionsListScreen::Update() {
  // TODO
}
