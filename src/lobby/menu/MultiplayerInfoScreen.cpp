/*
 * Switches the screen on with the text it is given, and leaves it to the session where Back leads.
 */
#include "lobby/menu/MultiplayerInfoScreen.h"

#include "engine/render/Text.h"
#include "net/session/MultiplayerSession.h"
#include "ui/UI.h"

COMPONENT(MultiplayerInfoScreen, BASE(MultiplayerScreen), FIELDS(infoText));

void MultiplayerInfoScreen::Show(const std::string& text) {
  object->SetActive(true);
  UI::SetText(infoText, text);
}

void MultiplayerInfoScreen::OnBack() { session->OnBackFromInfoScreen(); }
