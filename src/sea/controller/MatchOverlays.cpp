// What the scene controller lays over the sea during a match: warnings, the clock, the race and the chat.
#include <utility>

#include "engine/render/Text.h"
#include "lobby/chat/MultiplayerGameChatScreenKeyboard.h"
#include "sea/MatchQueries.h"
#include "sea/controller/Blink.h"
#include "sea/controller/Mission_UI.h"
#include "ui/UI.h"
#include "ui/hints/IngameUI.h"

namespace {

constexpr float kStandingsMargin = 0.3f;
constexpr float kStandingsGap = 0.15f;  // Under the title.

/// The match sends its texts again and again; tells whether this one is new.
bool Retext(Text& label, const std::string& text) {
  if (label.text == text) return false;
  UI::SetText(&label, text);
  return true;
}

bool IsOpen(const Object* window) { return window && window->IsActive(); }

std::vector<MultiplayerGameChatScreenKeyboard*> OpenKeyboards(const Mission_UI& ui) {
  // A missing keyboard is passed over like a hidden one. The list is complete before the callers
  // act on it, so they may close keyboards while going through it.
  std::vector<MultiplayerGameChatScreenKeyboard*> open;
  for (MultiplayerGameChatScreenKeyboard* keyboard : {ui.chatKeyboard, ui.chatInputKeyboard}) {
    if (keyboard && keyboard->object->IsActive()) open.push_back(keyboard);
  }
  return open;
}

// The two lists run in parallel and must always be shortened together. They must not be empty;
// both callers make sure of that.
void DropOldest(std::vector<std::string>& lines, std::vector<bool>& teamOnly) {
  lines.erase(lines.begin());
  teamOnly.erase(teamOnly.begin());
}

}  // namespace

void Mission_UI::ShowMultiplayerWarningMessage(const std::string& msg) {
  if (!inst) return;
  inst->multiplayerWarningWindowVisible = true;
  // An in-game message keeps the warning out of sight. The flag above records that it is still
  // wanted, and the text is set even while the window is hidden.
  inst->MultiplayerWarningWindow->SetActive(!inst->IngameMessageWindow->IsActiveSelf());
  Retext(*inst->MultiplayerWarningText, msg);
}

void Mission_UI::HideMultiplayerWarningMessage() {
  if (!inst) return;
  inst->multiplayerWarningWindowVisible = false;
  inst->MultiplayerWarningWindow->SetActive(false);
}

void Mission_UI::ShowTimeLimit(bool show, const std::string& msg, bool blink) {
  if (!inst) return;
  const bool fort = IsMatchOfType(eMultiGameType::eMultiGameTypePortAttack);
  Object& item = *(fort ? inst->timeLimitFortItem : inst->timeLimitItem);
  item.SetActive(show);
  (fort ? inst->timeLimitFortText : inst->timeLimitText)->text = msg;
  // The item is told only of a change, not with every new text of the clock. While it is hidden
  // the exchange is not reached, and the remembered state stays as it was.
  if (show && std::exchange(inst->timeLimitBlinking, blink) != blink) item.Send(blink ? "StartBlink" : "StopBlink");
}

// Racing.

void Mission_UI::ShowRacingInfo(bool show, const std::string& msg) {
  if (!inst) return;
  inst->racingInfoItem->SetActive(show);
  Retext(*inst->racingInfoText, msg);
}

void Mission_UI::ShowRacingScore(bool show, const std::string& title, const std::string& msg) {
  if (!inst) return;
  inst->racingScoreWindow->SetActive(show);
  // Kept in two variables on purpose: joined directly with ||, a new title would keep the new
  // standings from being written.
  const bool newTitle = Retext(*inst->racingScoreTitle, title);
  const bool newStandings = Retext(*inst->racingScoreText, msg);
  if (newTitle || newStandings) UpdateRacingScoreBkg();
}

void Mission_UI::OnSwithShowMultiRacingScore() {
  showMultiRacingScore = !showMultiRacingScore;
  UpdateRacingScoreBkg();
}

void Mission_UI::UpdateRacingScoreBkg() {
  if (!inst) return;
  Object& plate = *inst->racingScoreBkg;
  // The plate is laid out only while it is active. Otherwise the flag records that the layout is
  // still owed.
  inst->updateRacingScoreBkg = !plate.IsActive();
  if (inst->updateRacingScoreBkg) return;

  Object& standings = *inst->racingScoreText->object;
  // Measured before the next lines may hide the standings.
  const Vec3 text = inst->racingScoreText->LocalBounds().Size();
  const float titleHeight = inst->racingScoreTitle->LocalBounds().Size().y;
  standings.SetActive(inst->showMultiRacingScore);

  const Vec3 folded = inst->racingScoreBkgInitScale;
  // Starts from the present width and the folded height, so folding takes away the height but
  // leaves the width.
  Vec3 size = WithY(plate.LocalScale(), folded.y);
  if (inst->showMultiRacingScore) {
    // Never smaller than the folded plate. A text 4 wide and 2 high under a title 0.5 high asks
    // for 4.3 by 2.95.
    size.x = std::max(text.x + kStandingsMargin, folded.x);
    size.y = std::max(titleHeight + kStandingsGap + text.y + kStandingsMargin, folded.y);
  }
  // It grows to the left and downward.
  const Vec3 place = inst->racingScoreBkgInitPos - WithZ(size - folded, 0) / 2.0f;
  // The plate is scaled about its centre, so moving that by half the growth keeps the right and
  // top edges in place. If it grows from 3 to 5 in width, the centre goes 1 to the left.
  plate.SetLocalScale(size);
  plate.SetLocalPosition(place);
  // Half the text's width left of the plate's centre, so that it is centred when it runs from its
  // own left edge.
  standings.SetLocalPosition(WithX(standings.LocalPosition(), place.x - text.x / 2));
  plate.Send("Calculate");
}

// Chat.

void Mission_UI::OnShowMultiplayerChat(int fromFinishMissionWindow) {
  std::vector<Ref<Object>> covered;
  // The windows that the keyboard hides while it is open. Over the battleships window the list
  // stays empty. Both keyboards receive it, since which of them opens is decided only at the end.
  if (!IsOpen(windowMultiBattleships))
    covered.push_back(fromFinishMissionWindow ? MultiplayerFinishMissionWindow : IngameUI::go);
  for (MultiplayerGameChatScreenKeyboard* keyboard : {chatKeyboard, chatInputKeyboard}) {
    if (keyboard) keyboard->hideShowWindows = covered;
  }
  SetActive(ChatScreenKeyboard::showInputOnlyKeyboard ? chatInputKeyboard : chatKeyboard, true);
}

void Mission_UI::HideMultiplayerChat() {
  if (!inst) return;
  for (auto* keyboard : OpenKeyboards(*inst)) keyboard->CancelKeyboard();
}

void Mission_UI::OnReceivedMultiplayerChat(const std::string& chat, bool teamOnly) {
  if (!inst) return;
  Mission_UI& ui = *inst;
  const auto keyboards = OpenKeyboards(ui);
  for (auto* keyboard : keyboards) keyboard->OnReceivedMultiplayerChat();

  if (const size_t rows = ui.chatLines.size(); rows > 0 && ui.showChatOnScreen) {
    // Empty lines above it put the new one in the bottom row.
    if (ui.scrolledChatLines.size() >= rows) DropOldest(ui.scrolledChatLines, ui.scrolledChatLinesForTeamOnly);
    // With 5 rows and 2 lines held, the list is filled up to 4 and the new line becomes the fifth.
    // A full list has just lost its oldest line, so it never exceeds the number of rows.
    ui.scrolledChatLines.resize(rows - 1);
    ui.scrolledChatLinesForTeamOnly.resize(rows - 1);
    ui.scrolledChatLines.push_back(chat);
    ui.scrolledChatLinesForTeamOnly.push_back(teamOnly);
    // Only marked here; StepChat writes the rows once they are in sight.
    ui.updateChatLines = true;
  }

  const bool unseen =
      !ui.showChatOnScreen || IsOpen(ui.MultiplayerFinishMissionWindow) || IsOpen(ui.windowMultiBattleships);
  if (keyboards.empty() && unseen) {
    // Each unseen line starts the count over, but the time is set only if no blinking is under
    // way. A burst of messages therefore cannot keep putting off the next flip.
    ui.blinkMultiplayerShowChatButtonsCount = kChatBlinks;
    if (ui.blinkMultiplayerShowChatButtonsTime == 0) ui.blinkMultiplayerShowChatButtonsTime = NextBlink(true);
  }
}

void Mission_UI::BlinkChatButtons() {
  if (blinkMultiplayerShowChatButtonsCount <= 0 || Time::Now() <= blinkMultiplayerShowChatButtonsTime) return;
  bool visible = true;
  for (Renderer* icon : MultiplayerFinishShowChatButtonItems) {
    if (!icon) continue;
    visible = !icon->IsEnabled();
    icon->Enable(visible);
  }
  // Counted when the icons come back, so the blinking ends with them visible. A time of 0 means
  // that nothing blinks, which OnReceivedMultiplayerChat relies on.
  if (visible) --blinkMultiplayerShowChatButtonsCount;
  blinkMultiplayerShowChatButtonsTime = blinkMultiplayerShowChatButtonsCount > 0 ? NextBlink(visible) : 0;
}

void Mission_UI::StepChat() {
  BlinkChatButtons();
  if (scrolledChatLines.empty() || chatLines.empty()) return;
  // The first row answers for all of them.
  const bool inSight = chatLines.front()->object->IsActive();
  if (updateChatLines && inSight) {
    updateChatLines = false;
    FillChatLines();
    // A new line restarts the wait, so it has a full interval on the screen before the rows move
    // up.
    lastChatScrollSpeedTime = Time::Now();
  }
  if (Time::Now() - lastChatScrollSpeedTime <= chatScrollSpeed) return;
  // chatScrollSpeed is an interval, not a rate. It starts over even out of sight, but lines are
  // dropped only in sight, so none disappears while the chat is covered.
  lastChatScrollSpeedTime = Time::Now();
  if (inSight) {
    DropOldest(scrolledChatLines, scrolledChatLinesForTeamOnly);
    FillChatLines();
  }
}

void Mission_UI::FillChatLines() {
  if (!MultiplayerGame::instance || chatLines.empty()) return;
  std::vector<std::string> wrapped;
  std::vector<bool> teamOnly;
  ChatScreenKeyboard::PrepareWrappedChatLines(chatLines.front(), int(chatLines.size()), scrolledChatLines,
                                              scrolledChatLinesForTeamOnly, wrapped, teamOnly);
  // Brought to exactly one entry per row: the loop below indexes by row, and rows without a line
  // must be blanked.
  wrapped.resize(chatLines.size());
  teamOnly.resize(chatLines.size());
  for (size_t i = 0; i < chatLines.size(); ++i) {
    chatLines[i]->text = wrapped[i];
    chatLines[i]->color = teamOnly[i] ? chatTextColorTeam : chatTextColorNormal;
  }
}
