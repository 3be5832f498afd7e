/*
 * Sends a clan invitation to the receiver typed in and reports the outcome in a box. OnEnabled
 * empties the field and forgets the last receiver. OnSendInvitation works out the receiver,
 * remembers it and waits behind a box until the reply or a failure comes.
 */
#include "lobby/clans/MultiplayerClanInviteScreen.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "lobby/menu/PlayerNames.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/MultiplayerWWW.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(MultiplayerClanInviteScreen, BASE(MultiplayerScreen), FIELDS(titleText, emailInput),
          MESSAGES(OnSendInvitation));

namespace {

std::string InvitationOutcome(WWWReplyResult result) {
  using enum WWWReplyResult;
  switch (result) {
    case OK: return Trl::Get("tNetWWWRequestResultGenericOK");
    case SendInviteToClan_NoClan: return Trl::Get("tNetAlreadyOutOfClan");
    case SendInviteToClan_PlayerNotFound: return Trl::Get("tNetInviteToClanResultPlayerNotFound");
    case SendInviteToClan_PlayerAlreadyInThisClan: return Trl::Get("tNetInviteToClanResultPlayerAlreadyInThisClan");
    case SendInviteToClan_PlayerAlreadyInOtherClan: return Trl::Get("tNetInviteToClanResultPlayerAlreadyInOtherClan");
    case SendInviteToClan_ReachedMaximumNumberOfMembers:
      return Trl::GetFormat("tNetMessageCantInviteMaxPlayersReached", MultiplayerConfig::GetMaxClanMembersCount());
    // Results without a text of their own, including any added to the enum later, are shown as a
    // general error.
    default: return Trl::Get("tNetWWWRequestResultGenericError");
  }
}

}  // namespace

void MultiplayerClanInviteScreen::OnEnabled() {
  UI::SetText(titleText, Trl::GetFormat("tNetInviteToClanTitle",
                                        MultiplayerConfig::ClanTag(CloudSave_UserSession::logged_clan_tag)));
  emailInput->SetText("");
  lastSendEmail.clear();
}

void MultiplayerClanInviteScreen::OnSendInvitation() {
  const std::string& typed = emailInput->GetText();
  // Text that does not convert to an account is sent just as it was typed.
  const std::string receiver = PlayerNames::ToAccount(typed).value_or(typed);
  if (IsWaiting() || receiver.empty() || receiver == lastSendEmail) return;
  // Set before the request leaves, so a repeated click finds the same receiver and stops. After a
  // reply it stays set, and the same receiver is ignored until another one is tried or the screen
  // is opened again.
  lastSendEmail = receiver;

  const auto onResult = [this](WWWReplyResult result) {
    StopWaiting();
    Tell(InvitationOutcome(result));
  };
  const auto allowRetry = [this] {
    // A failed request forgets the receiver, because otherwise the check in OnSendInvitation would
    // block a second try.
    lastSendEmail.clear();
    TellFailed();
  };
  WaitBehindBoxFor(MultiplayerWWW::SendInviteToClan(receiver, onResult, OnFailure(allowRetry)));
}

void MultiplayerClanInviteScreen::OnBack() {
  if (!IsWaiting()) session->OnBackFromClanInviteScreen(backToScreen);
}
