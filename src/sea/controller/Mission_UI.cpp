// The scene controller's life, its messages, the results and the map button.
#include "sea/controller/Mission_UI.h"

#include <utility>

#include "engine/render/Text.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "lobby/chat/MultiplayerGameChatScreenKeyboard.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/Window_Quest.h"
#include "sea/MatchQueries.h"
#include "sea/camera/LockGameInput.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/MessageBoxView.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "store/shop/GameIAPShop.h"
#include "ui/UI.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/MUI_setup_TextArea.h"
#include "ui/text/Trl.h"

// Handlers under MESSAGES are reached by name. MessageBoxView::Dismiss sends its answer to this
// object as such a name, so renaming a handler means changing its senders too.
COMPONENT(Mission_UI,
          FIELDS(mapButton, noMapButton, noMapPortButton, VictoryWindow, DefeatWindow, MessageBoxWindow,
                 IngameMessageWindow, victoryText, windowsToHide, windowQuest, windowSettingsCustomColorFX,
                 iapShopScript, freeBonusItemText, freeBonusItemIconText, freeBonusItemIcon, windowFreeIAPItemInfo),
          FIELDS(MultiplayerFinishMissionWindow, MultiplayerLostShipsWindow, windowMultiBattleships,
                 MultiplayerFinishMissionTexts, MultiplayerFinishMissionVictoryLabels,
                 MultiplayerFinishShowChatButtonItems, MultiplayerFinishButtonClose, MultiplayerFinishButtonClose2,
                 MultiplayerFinishButtonRevenge, MultiplayerFinishButtonShop, MultiplayerFinishButtonRevengeText,
                 MultiplayerFinishButtonRevengeReady),
          FIELDS(MultiplayerWarningWindow, MultiplayerWarningText, timeLimitItem, timeLimitText, timeLimitFortItem,
                 timeLimitFortText, racingInfoItem, racingInfoText, racingScoreWindow, racingScoreBkg, racingScoreTitle,
                 racingScoreText, chatKeyboard, chatInputKeyboard, chatLines, chatScrollSpeed, chatTextColorTeam),
          MESSAGES(OnClickMessageBoxClose, OnClickMessageBoxYes, OnClickMessageBoxNo, OnClickInfoMessage, OnClickNoMap,
                   BackFromMissionToBase, RestartMission, StartMulti, OnDeleteSave, OnClickMultiplayerFinishMission,
                   OnClickMultiplayerFinishRevenge, OnClickMultiplayerReadyRevenge, OnClickMultiplayerLostShips,
                   OnSwithShowMultiRacingScore, OnShowMultiplayerChat, OnClickRewardForViewAds, OnClickShowOfferWall,
                   OnClickMessageFreeBonusItem, ShowIAPShopCallback, OnShowFreeCameraHelpTouch, OnShowFreeCameraHelpKbd,
                   ShowAdsConsentWindow, OnManagePrivacy),
          MESSAGES(GameCondition_CanShowRewardForViewAds, GameCondition_CanShowOfferWall,
                   GameCondition_CanShowFreeBonusItem, GameCondition_CanShowScreenshotButton,
                   GameCondition_CanShowWindowCustomColorFXInScreenshotButton, GameCondition_CanShowWindowCustomColorFX,
                   GameCondition_CanShowGiftGiver, GameCondition_CanShowNoGiftGiverInfo, GameCondition_CanShowJobButton,
                   GameCondition_CanShowTavernButton, GameCondition_IsShowUITips, GameCondition_IsInappsForGold,
                   GameCondition_IsInappsForMoney, GameCondition_CanShowEditAdsConsentWindow,
                   GameCondition_CanShowPCAccelerometer));

namespace {

constexpr float kEmptyScreenPoll = 0.2f;  // Seconds.
constexpr float kOffersDelay = 0.5f;
// Added to the whole width and height of the text, so half of it falls on each side.
constexpr Vec2 kInfoPadding{0.7f, 0.3f};

// A missing object counts as off.
bool IsOn(const Object* object) { return object && object->IsActiveSelf(); }

/// A side quest may tell of its own failure, in place of the defeat window.
bool SideQuestTakesDefeat() {
  // The job type is tested first, so that the quest is told of the defeat only when a side quest
  // is the active job.
  return Player::job.type == eJob::sideQuest && SideQuestsManager::ActiveQuestJob_OnDefeat();
}

/// Nothing that was being read or asked may cover the news, and a question about leaving is no longer true.
void CloseWindowsOfMatch(Mission_UI& ui) {
  if (ui.MessageBoxWindow->IsActiveSelf()) {
    // Withdraw sends no answer, so the No has to be given by hand; otherwise the callback would
    // stay stored, waiting for a box that is gone.
    ui.MessageBoxWindow->Require<MessageBoxView>().Withdraw();
    ui.OnClickMessageBoxNo();
  }
  // The search starts at the parent of the finish window and so reaches that window's neighbours
  // too. It has to run before a result window is opened, not after.
  for (LockGameInput* window : ui.MultiplayerFinishMissionWindow->Parent()->GetAllInChildren<LockGameInput>()) {
    window->object->SetActive(false);
  }
}

void WriteInfoLine(Object& line, const std::string& message) {
  // Units below the top of the screen. The boards of battleships leave room only above their letters. A captain alone
  // has advice to read as well, which takes up to five lines, but room below for the fates of a whole fleet.
  constexpr float kOverTheSea = 3.6f, kOverTheBoards = 1.2f, kUnderAdvice = 5.6f;
  constexpr float kUsualHeight = 1.4f, kFleetHeight = 2.8f;
  const bool alone = !MultiplayerGame::instance;
  // Battleships is tested first, so its boards decide the depth whether or not there is a match
  // instance.
  const float depth = IsBattleshipsMatch() ? kOverTheBoards : alone ? kUnderAdvice : kOverTheSea;
  Text& label = line.Find("Text")->Require<Text>();
  // The height of the area is set before the text is, and the text is measured only after both.
  label.object->Require<MUI_setup_TextArea>().H = alone ? kFleetHeight : kUsualHeight;
  UI::SetText(&label, message);
  const Vec2 text(label.LocalBounds().Size() * label.object->LocalScale());
  // Keeps the top edge in place as the text grows beyond the usual height. Over the sea, text 1.4
  // high is centred at -3.6 and text 2.4 high at -4.1; both start at -2.9. Shorter text stays
  // centred at the plain depth.
  const float middle = -depth - std::max(text.y - kUsualHeight, 0.0f) / 2;
  for (Object* part : line.Children()) part->SetLocalPosition(WithY(part->LocalPosition(), middle));
  const Vec3 size(text + kInfoPadding, 1);
  line.Find("Skip")->SetLocalScale(size);
  line.Find("Plate")->SetLocalScale(size);
  line.Find("Plate")->Send("Calculate");
}

}  // namespace

void Mission_UI::OnCreated() {
  // The static methods of this class work through inst and do nothing, or report failure, while it
  // is null.
  inst = this;
  mapButton->SetActive(true);
  for (Object* window :
       {VictoryWindow, DefeatWindow, MultiplayerFinishMissionWindow, MultiplayerLostShipsWindow,
        MultiplayerWarningWindow, timeLimitItem, timeLimitFortItem, racingInfoItem, racingScoreWindow}) {
    window->SetActive(false);
  }
  // The colour is taken here because StartYielded may destroy the rows later.
  if (!chatLines.empty()) chatTextColorNormal = chatLines.front()->color;
  // Position and scale as laid out in the scene, kept as the starting point before anything
  // resizes the background.
  racingScoreBkgInitPos = racingScoreBkg->LocalPosition();
  racingScoreBkgInitScale = racingScoreBkg->LocalScale();
}

Task Mission_UI::StartYielded() {
  if (!MultiplayerGame::instance) {
    // Without a match there is no one to chat with. The list is emptied before the rows are
    // destroyed, so FillChatLines below finds no dead rows in it.
    for (Text* row : std::exchange(chatLines, {})) row->object->Destroy();
  }
  FillChatLines();
  startTime = Time::Now();
  co_await NextFrame();

  FillFreeBonusItem();
  if (IsBattleshipsMatch()) {
    IngameUI::Hide();
    SetActive(windowMultiBattleships, true);
  }
  co_await Seconds(kOffersDelay);

  // The offers belong to base and town; at sea the start ends here.
  if (!Player::IsInBaseOrTown()) co_return;
  StartTask(ShowRewardFromAdNetworkOfferWall());
  StartTask(ShowIAPFreeBonusItemInfo());
}

void Mission_UI::Update() {
  // A hide time of 0 means no limit, so such a message stays until it is replaced or hidden.
  if (messageInfoHideTime > 0 && Time::Now() > messageInfoHideTime) MessageInfo("");
  StepChat();
  UpdateMultiplayerFinishWindow();
  // A reload asked for during a dialog waits until the HUD is back. The flag is cleared first, so
  // that one request gives one reload.
  if (reloadGameLevelAFterDialogs && IngameUI::IsVisible()) {
    reloadGameLevelAFterDialogs = false;
    ReloadGameLevel();
  }
}

void Mission_UI::LateUpdate() {
  if (updateRacingScoreBkg) UpdateRacingScoreBkg();
}

// The message box.

void Mission_UI::MessageBox(const std::string& text, bool yesno, Answer callback) {
  MessageBoxNoTranslate(Trl::Get(text), yesno, std::move(callback));
}

void Mission_UI::MessageBoxNoTranslate(const std::string& text, bool yesno, Answer callback, bool waitForEmptyScreen,
                                       bool hideWindowsToHide) {
  // Without a controller the question is dropped and the callback is not called.
  if (inst) inst->MessageBoxNoTranslate2(text, yesno, std::move(callback), waitForEmptyScreen, hideWindowsToHide);
}

void Mission_UI::MessageBoxNoTranslate2(const std::string& text, bool yesno, Answer callback, bool waitForEmptyScreen,
                                        bool hideWindowsToHide) {
  StartTask(MessageBoxNoTranslate3(text, yesno, std::move(callback), waitForEmptyScreen, hideWindowsToHide, false,
                                   false, true));
}

// Text and callback are taken by value: the task may wait for many frames, long after the caller's
// own string is gone.
Task Mission_UI::MessageBoxNoTranslate3(std::string text, bool yesno, Answer callback, bool waitForEmptyScreen,
                                        bool hideWindowsToHide, bool yesnoreplaced, bool textok, bool textCenter) {
  // The task may be hosted by an object that outlives the scene.
  const Ref<Mission_UI> self = this;
  while (waitForEmptyScreen && self && !closingGame && !IngameUI::IsVisible()) co_await Seconds(kEmptyScreenPoll);
  // The wait also ends when the scene is gone or the game is closing. No box is shown then, and
  // the callback goes unanswered.
  if (!self || closingGame) co_return;

  if (ShipControl::instance) ShipControl::instance->ZoomOff();
  auto& box = MessageBoxWindow->Require<MessageBoxView>();
  // Windows are covered before the box appears, and only on request. The same flag picks the
  // buttons meant for a hidden HUD.
  if (hideWindowsToHide) box.Cover(windowsToHide);
  // There is one slot for the callback, so a new box takes the place of an earlier question that
  // is still open.
  messageBoxCallback = std::move(callback);
  box.Show(text, {.question = yesno,
                  .hudHidden = hideWindowsToHide,
                  .swapped = yesnoreplaced,
                  .ok = textok,
                  .centred = textCenter});
}

// Closing a plain message counts as yes, so a callback on a box with one button receives true.
void Mission_UI::OnClickMessageBoxClose() { AnswerMessageBox(true); }

void Mission_UI::OnClickMessageBoxYes() { AnswerMessageBox(true); }

void Mission_UI::OnClickMessageBoxNo() { AnswerMessageBox(false); }

void Mission_UI::AnswerMessageBox(bool answer) {
  // The slot is emptied before the call, since the callback may open another box and store its own
  // callback; clearing afterwards could wipe that one. A second answer to the same box finds
  // nothing to call.
  if (const Answer callback = std::exchange(messageBoxCallback, nullptr)) callback(answer);
}

// The info line.

void Mission_UI::MessageInfo(const std::string& text, float showtime, bool canBeSkipped) {
  // While the game closes, new messages are refused, but an empty text still gets through so that
  // the line can be hidden.
  if (!inst || (inst->closingGame && !text.empty())) return;
  const bool shown = !text.empty();
  // At time 100 a showtime of 6 gives 106, which Update compares with the clock. An empty text or
  // a showtime of 0 or less gives 0, no limit.
  inst->messageInfoHideTime = shown && showtime > 0 ? Time::Now() + showtime : 0;
  inst->ingameMessageCanBeSkipped = shown && canBeSkipped;
  if (!shown) return inst->HideInfoMessage();

  inst->IngameMessageWindow->SetActive(true);
  WriteInfoLine(*inst->IngameMessageWindow->Find("Anchor Upper_Center"), text);
  // The warning gives way to the message. Its wish to be seen stays in
  // multiplayerWarningWindowVisible, and HideInfoMessage brings it back from there.
  inst->MultiplayerWarningWindow->SetActive(false);
}

void Mission_UI::OnClickInfoMessage() {
  // The hide time is left running; when it is reached, Update calls MessageInfo with an empty
  // text, which clears it.
  if (ingameMessageCanBeSkipped) HideInfoMessage();
}

void Mission_UI::HideInfoMessage() {
  IngameMessageWindow->SetActive(false);
  if (multiplayerWarningWindowVisible) MultiplayerWarningWindow->SetActive(true);
}

// Results.

bool Mission_UI::ClearScreenForResult() {
  // False tells the caller to stop. After true, inst is known to be set, and callers use it
  // without a test of their own.
  if (!inst || inst->closingGame) return false;
  if (ShipControl::instance) ShipControl::instance->ZoomOff();
  HideMultiplayerChat();
  inst->MultiplayerLostShipsWindow->SetActive(false);
  if (MultiplayerGame::instance) CloseWindowsOfMatch(*inst);
  // Unlike the windows covered by a message box, these are not remembered, and nothing here opens
  // them again.
  for (Object* window : inst->windowsToHide) SetActive(window, false);
  return true;
}

void Mission_UI::Victory() {
  if (!ClearScreenForResult()) return;
  // In a match the finish window carries the result; the victory window and the map button are for
  // a captain alone.
  if (MultiplayerGame::instance) {
    ShowMultiplayerFinishMissionWindow(true, false);
  } else {
    inst->VictoryWindow->SetActive(true);
    ShowMap();
  }
  SoundManager::Play(eSoundFX::mission_succeed);
}

void Mission_UI::Defeat() { Fail(false); }

void Mission_UI::Draw() { Fail(true); }

void Mission_UI::Fail(bool draw) {
  if (!ClearScreenForResult()) return;
  if (MultiplayerGame::instance) {
    ShowMultiplayerFinishMissionWindow(false, draw);
  } else {
    // A draw never goes to the side quest. If the quest takes the defeat, both the window and the
    // sound are left out, though the screen has already been cleared.
    if (!draw && SideQuestTakesDefeat()) return;
    inst->DefeatWindow->SetActive(true);
  }
  SoundManager::Play(eSoundFX::mission_failed);
}

void Mission_UI::SetVictoryText(const std::string& t) {
  if (!inst) return;
  // The given text comes first and each loss follows on a line of its own; without losses the text
  // stands alone.
  std::vector<std::string> lines = Player::TakeLosses();
  lines.insert(lines.begin(), t);
  UI::SetText(inst->victoryText, Str::Join(lines, "\n"));
}

// The map button.

void Mission_UI::ShowMap() {
  if (inst) inst->mapButton->SetActive(true);
}

void Mission_UI::HideMap() {
  if (inst) inst->mapButton->SetActive(false);
}

void Mission_UI::DisableMap() {
  // The map button itself is left as it is. The closed sign is a separate object, and
  // IsMapAvailable looks at both.
  if (inst) SetActive(inst->noMapButton, true);
}

void Mission_UI::EnableMap() {
  // Leaves early if the map was not closed, so that the Hide below does not take away a message
  // about something else.
  if (!inst || !IsOn(inst->noMapButton)) return;
  SetActive(inst->noMapButton, false);
  Message::Hide();  // He may have read why it was closed.
}

void Mission_UI::OnClickNoMap() {
  constexpr float kSeconds = 6;
  // The distance of enemies is asked about only outside a match; in a match the general reason is
  // given.
  const bool enemyNear = !MultiplayerGame::instance && !ShipsManager::CanOpenMap();
  Message::Show(Trl::Get(enemyNear ? "tMsgEnemyTooNear" : "tHudNoMap"), kSeconds);
}

bool Mission_UI::IsMapAvailable() {
  // The map button being on is not enough: neither of the two signs that close the map may be
  // showing. Without a controller the map is not available.
  return inst && IsOn(inst->mapButton) && !IsOn(inst->noMapButton) && !IsOn(inst->noMapPortButton);
}
