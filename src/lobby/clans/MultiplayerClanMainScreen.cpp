/*
 * Shows one clan's tag, name and links, with the buttons that suit the player looking at it. Init
 * has to set the clan before the screen is enabled; OnEnabled draws what is known and asks the
 * server only if no record was given, after which ShowClan draws again. The private link and the
 * leave button depend on whether the clan's id equals the logged-in one, the manage button on who
 * owns the clan. The buttons do nothing while a request is pending.
 */
#include "lobby/clans/MultiplayerClanMainScreen.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "frame/platform/Platform.h"
#include "lobby/clans/ClanRules.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/MultiplayerWWW.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerClanMainScreen, BASE(MultiplayerScreen),
          FIELDS(tagValue, nameValue, publicWWWValue, publicWWWUnderscore, privateWWWValue, privateWWWUnderscore,
                 privateWWWLabel, leaveClanButton, manageClanButton),
          MESSAGES(OnManageClan, OnLeaveClan, OnClickPublicWWW, OnClickPrivateWWW, OnShowMembersList));

namespace {

/// Underlines a link with a second text that lies over it.
void FillUnderscore(const Text& link, Text& underscore) {
  const float width = link.Measure(link.text) * link.object->LocalScale().x;
  // A link 95 wide under marks 10 wide gets ceil(9.5) = 10 of them. The cap of three marks for
  // each character keeps a very narrow mark from making a huge string, and leaves an empty link
  // without a line.
  const int count = std::min(int(std::ceil(width / underscore.Measure("_"))), 3 * Str::Length(link.text));
  underscore.text = std::string(count, '_');
}

}  // namespace

void MultiplayerClanMainScreen::Init(uint32_t clanId, const std::optional<ClanInfo>& record, UIState backScreen) {
  clan_id = clanId;
  clanInfo = record;
  backToScreen = backScreen;
}

bool MultiplayerClanMainScreen::IsOwnClan() const { return clan_id == CloudSave_UserSession::logged_clan_id; }

void MultiplayerClanMainScreen::OnEnabled() {
  SetActive(leaveClanButton, IsOwnClan());
  SetActive(privateWWWLabel, IsOwnClan());
  ShowClan();
  if (clanInfo) return;

  const auto onClan = [this](WWWReplyResult result, const std::optional<ClanInfo>& clan) {
    StopWaiting();
    // An OK without a record counts as a failure too. clanInfo then stays empty, and the links and
    // the members list do not react.
    if (result != WWWReplyResult::OK || !clan) return TellFailed();
    clanInfo = clan;
    ShowClan();
  };
  WaitBehindBoxFor(MultiplayerWWW::GetClanInfo(clan_id, "", onClan, TellOnFailure()));
}

void MultiplayerClanMainScreen::ShowClan() {
  // Until the record arrives, a blank one stands in, so the texts of a clan shown earlier are
  // wiped.
  const ClanInfo clan = clanInfo.value_or(ClanInfo());
  UI::SetText(tagValue, clanInfo ? MultiplayerConfig::ClanTag(clan.tag) : "");
  UI::SetText(nameValue, clan.name);
  UI::SetText(publicWWWValue, clan.public_www);
  UI::SetText(privateWWWValue, IsOwnClan() ? clan.private_www : "");
  FillUnderscore(*publicWWWValue, *publicWWWUnderscore);
  FillUnderscore(*privateWWWValue, *privateWWWUnderscore);
  // The owner is not known without a record, so the button stays hidden until there is one.
  SetActive(manageClanButton, clanInfo && clan.owner_id == CloudSave_UserSession::logged_account_id);
}

void MultiplayerClanMainScreen::OnBack() {
  if (!IsWaiting()) session->OnBackFromClanMainScreen(backToScreen);
}

void MultiplayerClanMainScreen::OnManageClan() {
  if (!IsWaiting()) session->OnShowSetupClanScreen();
}

void MultiplayerClanMainScreen::OnShowMembersList() {
  // Passes on where this page leads back to, since the members screen hands it back together with
  // the record.
  if (!IsWaiting() && clanInfo) session->ShowClanMembersListScreen(*clanInfo, backToScreen);
}

void MultiplayerClanMainScreen::OnLeaveClan() {
  if (!IsWaiting()) Ask(Trl::Get("tNetLeaveClanQuestion"), [this] { LeaveClan(); });
}

void MultiplayerClanMainScreen::LeaveClan() {
  const auto onResult = [this](WWWReplyResult result) {
    StopWaiting();
    // If the server finds no clan, the player is already out of it. That ends on the start screen
    // like a normal leave, with a different message.
    const bool dismissed = result == WWWReplyResult::LeaveClan_ClanNotFound;
    if (result != WWWReplyResult::OK && !dismissed) return TellFailed();
    session->OnBackToStartScreen();
    dismissed ? Tell(Trl::Get("tNetAlreadyOutOfClan")) : TellDone();
  };
  WaitBehindBoxFor(MultiplayerWWW::LeaveClan(onResult, TellOnFailure()));
}

void MultiplayerClanMainScreen::OnClickPublicWWW() {
  if (clanInfo) OpenLink(clanInfo->public_www);
}

void MultiplayerClanMainScreen::OnClickPrivateWWW() {
  if (clanInfo && IsOwnClan()) OpenLink(clanInfo->private_www);
}

void MultiplayerClanMainScreen::OpenLink(const std::string& link) const {
  if (IsWaiting() || (Platform::linuxStandalone && Platform::steam)) return;
  // Links are text written by players, so whatever WebAddress does not accept is not opened.
  if (const std::optional<std::string> address = ClanRules::WebAddress(link)) Platform::OpenUrl(*address);
}
