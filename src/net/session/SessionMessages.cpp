// The menu's two boxes, and the server's messages that they show.
#include <utility>

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/core/SecondsAgo.h"
#include "engine/render/Text.h"
#include "net/ParseId.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/MultiplayerWWW.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

namespace {

using Buttons = MultiMessageBoxButtons;

// Runs the menu's message box and info box, and feeds the message box from a queue of server
// messages. UpdateGetPlayerMessages polls the server and fills playerMessages;
// StepShowPlayerMessages takes one message from the front when the start screen is free, reports
// it as received and shows it. An invitation asks for yes or no, and the answer goes to the server
// while an info box is up. The poll and the answer both keep their request in requestMessages, and
// no poll starts while that tests true.
constexpr double kPollIntervalSeconds = 120;

void ShowButton(Text& caption, bool shown, const char* key) {
  // The caption's parent is switched, so what surrounds the caption comes and goes with it.
  caption.object->Parent()->SetActive(shown);
  UI::SetKey(&caption, key);
}

void LogFailure(const char* request, MultiplayerWWWErrorCode error) {
  Log::Info("{}CallbackError: {}", request, EnumName(error));
}

std::string ClanTagOf(const PlayerMessage& message) {
  // Holds for removals and invitations, whose second parameter is the clan's tag. In an
  // inviteToClanReply the same place carries the answer instead.
  return MultiplayerConfig::ClanTag(message.parameters.size() < 2 ? "???" : message.parameters[1]);
}

const char* ReplyKey(int answer) {
  // The sign decides: 0 is a refusal, 1 an acceptance, and -1 an acceptance that could not be
  // carried out.
  if (answer == 0) return "tNetInviteToClanReplyRefused";
  return answer > 0 ? "tNetInviteToClanReplyAccepted" : "tNetInviteToClanReplyCannotBeAccepted";
}

std::string OutcomeOfAnswer(WWWReplyResult result, const std::string& clanTag) {
  switch (result) {
    case WWWReplyResult::OK: return Trl::Get("tNetWWWRequestResultGenericOK");
    case WWWReplyResult::InviteToClanReply_ClanNotFound:
      return Trl::GetFormat("tNetMessageCantAcceptInviteClanNotFound", clanTag);
    case WWWReplyResult::InviteToClanReply_ReachedMaximumNumberOfMembers:
      return Trl::GetFormat("tNetMessageCantAcceptInviteMaxPlayersReached",
                            MultiplayerConfig::GetMaxClanMembersCount());
    // A request that failed altogether also ends here, since its failure callback passes Unknown.
    default: return Trl::Get("tNetWWWRequestResultGenericError");
  }
}

}  // namespace

// The boxes.

void MultiplayerSession::ShowMessageBox(const std::string& msg, Buttons buttons,
                                        std::function<void(bool)> resultCallback, bool leftSide) {
  messageBoxScreen->SetActive(true);
  SetActive(messageBoxText, !leftSide);
  SetActive(messageBoxTextL, leftSide);
  UI::SetText(leftSide ? messageBoxTextL : messageBoxText, msg);

  const bool yesNo = buttons == Buttons::Yes_No;
  // Only Yes_No and OK_Cancel use the pair of answer buttons. Every other kind shows the single
  // close button, which reads tOK for Buttons::OK.
  const bool asks = yesNo || buttons == Buttons::OK_Cancel;
  ShowButton(*messageBoxTextOK, asks, yesNo ? "tYes" : "tOK");
  ShowButton(*messageBoxTextCancel, asks, yesNo ? "tNo" : "tCancel");
  ShowButton(*messageBoxTextClose, !asks, buttons == Buttons::OK ? "tOK" : "tClose");
  // There is one box and one callback. A call while the box is open replaces both, and the earlier
  // callback is then not called.
  messageBoxResultCallback = std::move(resultCallback);
}

// The callback is taken out first, for it may open the next box.
void MultiplayerSession::CloseMessageBox(bool answer) {
  messageBoxScreen->SetActive(false);
  if (const auto callback = std::exchange(messageBoxResultCallback, nullptr)) callback(answer);
}

int MultiplayerSession::ShowInfoBox(const std::string& msg) {
  infoBoxScreen->SetActive(true);
  UI::SetText(infoBoxText, msg);
  // The new number makes older ids stale. If boxes 4 and 5 were shown in turn, HideInfoBox(4) does
  // nothing and HideInfoBox(5) closes the box, so a late reply cannot hide a newer text.
  return ++currInfoBoxId;
}

void MultiplayerSession::HideInfoBox(int id) {
  if (id == currInfoBoxId) infoBoxScreen->SetActive(false);
}

// The server's messages. Requests outlive the menu, so their callbacks hold it by a Ref.

void MultiplayerSession::UpdateGetPlayerMessages() {
  const DateTime now = DateTime::UtcNow();
  if (requestMessages || SecondsAgo(lastRequestPlayerMessages, now) < kPollIntervalSeconds) return;
  // Stamped when the request starts, so a failed poll also waits the full interval before the next
  // one.
  lastRequestPlayerMessages = now;
  requestMessages = MultiplayerWWW::GetPlayerMessages(
      [menu = Ref<MultiplayerSession>(this)](const std::vector<PlayerMessage>& messages) {
        if (menu) menu->GetPlayerMessagesCallbackResult(messages);
      },
      [](MultiplayerWWWErrorCode error) { LogFailure("GetPlayerMessages", error); });
}

void MultiplayerSession::GetPlayerMessagesCallbackResult(const std::vector<PlayerMessage>& messages) {
  for (const PlayerMessage& message : messages) {
    // Compares only with messages still in the queue. As each one is added before the next is
    // checked, a repeat within the same reply is dropped too.
    if (std::ranges::count(playerMessages, message.id, &PlayerMessage::id) == 0) playerMessages.push_back(message);
  }
}

void MultiplayerSession::StepShowPlayerMessages() {
  // A message waits in the queue until both boxes are closed, the start screen is up and no
  // session is under way. One is shown per call, for a second would overwrite the first in the
  // box.
  if (playerMessages.empty() || messageBoxScreen->IsActiveSelf() || infoBoxScreen->IsActiveSelf()) return;
  if (currUIState != UIState::startScreen || currSessionState != MultiSessionState::nothing) return;
  // Copied, because the erase destroys the element in the queue.
  const PlayerMessage message = playerMessages.front();
  playerMessages.erase(playerMessages.begin());
  // Receipt is reported before the player has answered, and a failure is only logged: the message
  // does not go back into the queue.
  MultiplayerWWW::SetReceivedPlayerMessage(
      message.id,
      [](WWWReplyResult result) { Log::Info("SetReceivedPlayerMessageCallbackResult: {}", EnumName(result)); },
      [](MultiplayerWWWErrorCode error) { LogFailure("SetReceivedPlayerMessage", error); });
  ShowPlayerMessage(message);
}

void MultiplayerSession::ShowPlayerMessage(const PlayerMessage& message) {
  const std::string& sender = message.sender_name;
  const bool complete = message.parameters.size() >= 2;
  if (message.type == PlayerMessage::removedFromClan) {
    ShowMessageBox(Trl::Format(Trl::Get("tNetRemoveFromClanByLeader"), {ClanTagOf(message), sender}), Buttons::Close);
  } else if (message.type == PlayerMessage::inviteToClanReply && complete) {
    ShowMessageBox(Trl::Format(Trl::Get(ReplyKey(Str::ParseInt(message.parameters[1]).value_or(0))), {sender}),
                   Buttons::Close);
  } else if (message.type == PlayerMessage::inviteToClan && complete && CloudSave_UserSession::logged_clan_id == 0) {
    // The box is answered after this method has returned, so the callback keeps its own copy of
    // the message. An invitation that reaches a player already in a clan shows no box.
    ShowMessageBox(Trl::Format(Trl::Get("tNetInviteToClanReceivedMessage"), {ClanTagOf(message), sender}),
                   Buttons::Yes_No,
                   [this, message](bool accept) { InviteToClanReceivedMessageCallback(message, accept); });
  }
}

void MultiplayerSession::InviteToClanReceivedMessageCallback(const PlayerMessage& invitation, bool accept) {
  // ShowPlayerMessage has made sure of two parameters, so the first exists. If it is not a
  // readable id, no answer is sent.
  const std::optional<uint32_t> clanId = ParseId(invitation.parameters.front());
  if (!clanId) return;
  infoBoxId = ShowInfoBox(Trl::Get("tNetClanProcessingWWWRequest"));
  const auto finish = [menu = Ref<MultiplayerSession>(this), tag = ClanTagOf(invitation),
                       accept](WWWReplyResult result) {
    if (menu) menu->InviteToClanReplyCallbackResult(result, tag, accept);
  };
  // A failure goes through finish as well, so the info box is closed on either path.
  const auto fail = [finish](MultiplayerWWWErrorCode error) {
    LogFailure("InviteToClanReply", error);
    finish(WWWReplyResult::Unknown);
  };
  requestMessages = MultiplayerWWW::InviteToClanReply(accept, *clanId, invitation.sender_id, finish, fail);
}

void MultiplayerSession::InviteToClanReplyCallbackResult(WWWReplyResult result, const std::string& clanTag,
                                                         bool accepted) {
  HideInfoBox(infoBoxId);
  // A refusal that the server took without trouble needs no box; an acceptance always gets one.
  if (accepted || result != WWWReplyResult::OK) ShowMessageBox(OutcomeOfAnswer(result, clanTag), Buttons::Close);
}
