/*
 * Ties the chat window to the running match: lines, team flags and the choice of audience are read
 * from and written to `MultiplayerGame`. The choice between all and team is offered only when the
 * player has team mates. The methods that send and list lines also work without a match, and then
 * do nothing or return empty lists.
 */
#include "lobby/chat/MultiplayerGameChatScreenKeyboard.h"

#include "frame/components/CloudSave_Checkbox.h"
#include "match/MultiplayerGame.h"
#include "net/session/MultiplayerSession.h"
#include "sea/MatchQueries.h"
#include "sea/controller/Mission_UI.h"
#include "ui/UI.h"

COMPONENT(MultiplayerGameChatScreenKeyboard, BASE(ChatScreenKeyboard),
          FIELDS(buttonSwitchSelectTarget, selectTargetWindow, switchAll, switchTeam, showOnScreen),
          MESSAGES(CloseChat, ShowSelectTarget, OnChatTargetAll, OnChatTargetTeam, OnShowChatOnScreen));

namespace {

/// Long enough to see the tick move.
constexpr float kTargetWindowSeconds = 0.7f;

bool HasTeamMates() {
  if (!IsMatchOfType(eMultiGameType::eMultiGameTypePvP)) return false;
  const MultiplayerPlayer* player = MultiplayerGame::instance->GetLocalPlayer();
  // The count has to exceed 1, since the player himself is in that team.
  return player && MultiplayerGame::instance->CountPlayersInTeam(player->team) > 1;
}

}  // namespace

void MultiplayerGameChatScreenKeyboard::OnEnabled() {
  ChatScreenKeyboard::OnEnabled();
  const bool hasChoice = HasTeamMates();
  SetActive(buttonSwitchSelectTarget, hasChoice);
  // Without team mates the target is set to all, which also overwrites a team choice left in the
  // match. With them, the earlier choice is kept.
  SetTarget(!hasChoice || MultiplayerGame::instance->sendChatToAll);
  // The checkbox is optional, and shows no tick while there is no mission display.
  if (showOnScreen) showOnScreen->SetChecked(Mission_UI::inst && Mission_UI::inst->IsShowChatOnScreen());
  SetActive(selectTargetWindow, false);
}

void MultiplayerGameChatScreenKeyboard::CloseChat() {
  CancelKeyboard();
  if (MultiplayerSession::instance) MultiplayerSession::instance->OnBackFromSessionChat();
}

void MultiplayerGameChatScreenKeyboard::SendChat(const std::string& text) {
  // The match takes a flag for team only, the opposite of the one it stores, hence the negation.
  if (MultiplayerGame* game = MultiplayerGame::instance) game->SendChat(text, !game->sendChatToAll);
}

std::vector<std::string> MultiplayerGameChatScreenKeyboard::GetChatLines() const {
  return MultiplayerGame::instance ? MultiplayerGame::instance->chatLines : std::vector<std::string>();
}

std::vector<bool> MultiplayerGameChatScreenKeyboard::GetChatLinesForTeamOnly() const {
  // Entries pair up by index with those of GetChatLines; a line without a flag is shown as meant
  // for all.
  return MultiplayerGame::instance ? MultiplayerGame::instance->chatLinesForTeamOnly : std::vector<bool>();
}

void MultiplayerGameChatScreenKeyboard::ShowSelectTarget() {
  selectTargetWindow->SetActive(!selectTargetWindow->IsActiveSelf());
}

void MultiplayerGameChatScreenKeyboard::ChooseTarget(bool all) {
  SetTarget(all);
  // The choice takes effect at once; only the closing of the window is delayed.
  CallAfter(kTargetWindowSeconds, [this] { SetActive(selectTargetWindow, false); });
}

void MultiplayerGameChatScreenKeyboard::SetTarget(bool all) {
  if (MultiplayerGame::instance) MultiplayerGame::instance->sendChatToAll = all;
  // Both ticks follow from one flag, so exactly one of them is set, whichever was tapped.
  switchAll->SetChecked(all);
  switchTeam->SetChecked(!all);
  UI::SetKey(buttonSwitchSelectTarget, all ? "tNetChatToAll" : "tNetChatToTeam");
}

void MultiplayerGameChatScreenKeyboard::OnShowChatOnScreen() {
  // The checkbox has already changed by itself, so its new state is simply passed on.
  if (Mission_UI::inst) Mission_UI::inst->SetShowChatOnScreen(showOnScreen->isChecked());
}
