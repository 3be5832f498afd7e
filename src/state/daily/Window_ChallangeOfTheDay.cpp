/*
 * Refills the texts and button states from the challenge, the player and the login session, on
 * enabling and at every update, so a login or a new ruby shows while the window is open.
 */
#include "state/daily/Window_ChallangeOfTheDay.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "state/Player.h"
#include "state/daily/ChallangeOfTheDay.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Window_ChallangeOfTheDay, FIELDS(textInfo, rubyCountInfo, leaderboardButton, setPlayerNameButton));

void Window_ChallangeOfTheDay::Update() {
  // Without an instance the text is blanked, so no earlier challenge stays on view.
  UI::SetText(textInfo, ChallangeOfTheDay::instance ? ChallangeOfTheDay::instance->GetWindowChallangeInfo() : "");
  UI::SetText(rubyCountInfo, Trl::GetFormat("tChallangeWindowRubyCountInfo", Player::GetRubyCount(),
                                            Player::GetTotalReceivedRubyCount()));
  SetActive(leaderboardButton, CloudSave_UserSession::IsLoggedIn());
  SetActive(setPlayerNameButton, CloudSave_UserSession::IsLoggedIn());
}
