/*
 * Decides whether the player may enter multiplayer and sets the window to match: the welcome with
 * its two buttons, or the reason for refusal with a button of its own.
 */
#include "lobby/menu/MultiplayerDescriptionWindow.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerDescriptionWindow, FIELDS(description, buttonClose, buttonEnter, buttonCloseNotAvailable));

std::string MultiplayerDescriptionWindow::Refusal() {
  const std::string& ban = CloudSave_UserSession::logged_ban_info;
  // Checked before the login, so a ban is named even to a player who is logged out.
  if (!ban.empty()) return Trl::GetFormat("tNetInfoBannedFromMultiplayer", ban);
  return CloudSave_UserSession::IsLoggedIn() ? "" : Trl::Get("tNetInfoMustBeLoggedInToEnterMultiplayer");
}

void MultiplayerDescriptionWindow::OnEnabled() {
  const std::string refusal = Refusal();
  const bool welcome = refusal.empty();
  UI::SetText(description, welcome ? Trl::Get("tNetDescription") : refusal);
  SetActive(buttonClose, welcome);
  SetActive(buttonEnter, welcome);
  SetActive(buttonCloseNotAvailable, !welcome);
}
