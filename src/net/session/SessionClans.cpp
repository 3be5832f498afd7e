// The ways between the clan screens, and the filter for what players write.
#include "cloud/account/CloudSave_UserSession.h"
#include "engine/services/ProfanityFilter.h"
#include "lobby/clans/MultiplayerClanInviteScreen.h"
#include "lobby/clans/MultiplayerClanMainScreen.h"
#include "lobby/clans/MultiplayerClanMembersScreen.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "state/Player.h"
#include "ui/text/Trl.h"

// Moves the player between the start screen, the clan screens and the premium shop, and checks the
// text that players write. The main, members and invite screens each get their data through Init
// before Open shows them. The backToScreen given on the way in is kept by the screen's Init, and
// the OnBackFrom methods choose the next screen from such a value. The three filters at the end
// only ask ProfanityFilter and change nothing in the session.
void MultiplayerSession::OnShowClanScreen() {
  if (const uint32_t clanId = CloudSave_UserSession::logged_clan_id) {
    ShowClanMainScreen(clanId, std::nullopt, UIState::startScreen);
  } else if (Player::special.HasPremiumClanLeader() ||
             Player::GetLevel() >= MultiplayerConfig::freeCreateClanExpLevel) {
    // Either condition is enough: a premium clan leader gets here at any level, and others once
    // their level equals freeCreateClanExpLevel.
    OnShowSetupClanScreen();
  } else {
    ShowMessageBox(Trl::GetFormat("tNetInfoCreateClanRequirements", MultiplayerConfig::freeCreateClanExpLevel),
                   MultiMessageBoxButtons::OK, [this](bool) { CallbackInfoCreateClanRequirements(); });
  }
}

void MultiplayerSession::CallbackInfoCreateClanRequirements() {
  Open(nullptr, UIState::premiumShop);
  windowShopPremium->SetActive(true);
  windowShopPremium->Broadcast("SetMultiplayerSessionBackToStartScreen");
}

void MultiplayerSession::ShowClanMainScreen(uint32_t clanId, const std::optional<ClanInfo>& clanInfo,
                                            UIState backToScreen) {
  clanMainScreen->Init(clanId, clanInfo, backToScreen);
  Open(clanMainScreen->object, UIState::clanMainScreen);
}

void MultiplayerSession::OnBackFromClanMainScreen(UIState backToScreen) {
  if (backToScreen == UIState::leaderboardsScreen) {
    OnShowLeaderboardsScreen();
  } else if (backToScreen == UIState::startScreen) {
    SwitchToStartScreen();
  } else {
    // Nothing is opened for another state, so a new caller of ShowClanMainScreen with a new
    // backToScreen needs its own branch here.
    Log::Error("OnBackFromClanMainScreen - unknown backToScreen={}", EnumName(backToScreen));
  }
}

void MultiplayerSession::ShowClanMembersListScreen(const ClanInfo& clanInfo, UIState backToScreen) {
  clanMembersScreen->Init(clanInfo, backToScreen);
  Open(clanMembersScreen->object, UIState::clanMembersScreen);
}

void MultiplayerSession::ShowInviteToClanScreen(UIState backToScreen) {
  clanInviteScreen->Init(backToScreen);
  Open(clanInviteScreen->object, UIState::clanInviteScreen);
}

void MultiplayerSession::OnBackFromClanInviteScreen(UIState backToScreen) {
  // Any other state is ignored without a log. The members screen is reopened without a new Init.
  if (backToScreen == UIState::clanMembersScreen) Open(clanMembersScreen->object, backToScreen);
}

bool MultiplayerSession::FilterBadWordPlayerName(const std::string& text) {
  // True means that the name may be used, so both checks must find nothing.
  return !ProfanityFilter::HasBadWord(text) && !ProfanityFilter::HasRunOfMarks(text);
}

// True means acceptable here too, but a run of marks, which would fail a name, is let through.
bool MultiplayerSession::FilterBadWordClanWWW(const std::string& text) { return !ProfanityFilter::HasBadWord(text); }

std::string MultiplayerSession::FilterBadWordChat(const std::string& text) { return ProfanityFilter::Mask(text); }
