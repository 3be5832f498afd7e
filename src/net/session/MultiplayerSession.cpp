// The menu's life and its screens. The other Session*.cpp files hold rooms, the ship choice, messages and clans.
#include "net/session/MultiplayerSession.h"

#include <utility>

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "frame/platform/Platform.h"
#include "frame/startup/LoadingLevel.h"
#include "harbour/fleet/Ship_UI_Ships.h"
#include "lobby/chat/MultiplayerGameChatScreenKeyboard.h"
#include "lobby/chat/MultiplayerGlobalChat.h"
#include "lobby/clans/MultiplayerClanInviteScreen.h"
#include "lobby/clans/MultiplayerClanMainScreen.h"
#include "lobby/clans/MultiplayerClanMembersScreen.h"
#include "lobby/menu/MultiplayerDescriptionWindow.h"
#include "lobby/menu/MultiplayerInfoScreen.h"
#include "lobby/rooms/MultiplayerManualLaunchSessionScreen.h"
#include "lobby/rooms/MultiplayerStartGameScreen.h"
#include "match/MultiplayerGame.h"
#include "net/rooms/NetSession.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerConfig.h"
#include "state/Player.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/map/VoyageChart.h"

COMPONENT(MultiplayerSession,
          FIELDS(infoScreen, startScreen, playerScoreScreen, leaderboardsScreen, tournamentsScreen, settingsScreen,
                 gameRulesScreen, startGameScreen, manualLaunchSessionScreen, manualSessionsListScreen,
                 selectShipsScreen, shopWindow, windowShopPremium, globalChat, sessionChatKeyboard,
                 sessionChatInputKeyboard, clanSetupScreen, clanMainScreen, clanMembersScreen, clanRulesScreen,
                 clanInviteScreen, multiplayerGamePrefab, messageBoxScreen, messageBoxText, messageBoxTextL,
                 messageBoxTextOK, messageBoxTextCancel, messageBoxTextClose, infoBoxScreen, infoBoxText),
          MESSAGES(OnMessageBoxOK, OnMessageBoxCancel, OnBackToStartScreen, OnBackFromCargoShop,
                   GameCondition_IsInappsForGold, GameCondition_IsInappsForMoney));

namespace {

// Used both for the fade and for the wait after it, so the level starts loading only when the fade
// has run its time.
constexpr float kFadeSeconds = 1;

/// The text key of what keeps the player's name from being used, if anything does.
const char* NameProblem() {
  const std::string& name = CloudSave_UserSession::logged_player_name;
  if (name.empty()) return "tNetInfoDefinePlayerName";
  // The marks are kept for AddClanToName. A player calling himself "Ann[SEA]" would look like Ann
  // of the clan SEA.
  const bool hasMarks =
      Str::Contains(name, MultiplayerConfig::clanTagMarkBeg) || Str::Contains(name, MultiplayerConfig::clanTagMarkEnd);
  return hasMarks ? "tNetInfoRemoveClanSignsFromName" : nullptr;
}

}  // namespace

void MultiplayerSession::OnCreated() {
  // The exchange stands first so that the flag is used up on every platform. Only the first menu
  // of a run makes this choice; later ones leave the keyboard setting as it is.
  if (std::exchange(initKbdInput, false) && (Platform::google_4_PC() || Platform::google_ChromeOS())) {
    ChatScreenKeyboard::showInputOnlyKeyboard = true;
  }
  // A second menu removes itself before it registers as a listener. Start and OnDestroyed compare
  // the instance with this object, so the duplicate neither opens screens nor tears down the first
  // menu's networking.
  if (instance) return object->Destroy();
  instance = this;
  RoomsClient::Shared().AddListener(this);
}

void MultiplayerSession::Start() {
  if (instance != this) return;
  Player::StepMultiplayerFairnessRating();
  MultiplayerConfig::SetupTidemarConfig();
  // Clearing the flag while reading it limits the skipped checks to this one opening. Otherwise a
  // refusal is looked for first and a name problem second, since a good name would not lift a
  // refusal.
  if (std::exchange(isComingBackFromMultiplayerMission, false)) {
    SwitchToStartScreen(false);
  } else if (const std::string refusal = MultiplayerDescriptionWindow::Refusal(); !refusal.empty()) {
    // Shares its UI state with the name problem below. OnBackFromInfoScreen tells the two apart by
    // asking for the refusal again.
    ShowInfoPlayerNameMessage(refusal);
  } else if (const char* problem = NameProblem()) {
    ShowInfoPlayerNameMessage(Trl::Get(problem));
  } else {
    SwitchToStartScreen(false);
  }
  // Comes last because the failure message must replace whichever screen was opened above.
  if (std::exchange(wasRemovedOnTheWayToSea, false)) ShowFailure("tNetInfoRemovedFromSessionByHost");
}

// A match that is loading its level keeps the networking. This object's handlers there end with it.
void MultiplayerSession::OnDestroyed() {
  // A duplicate menu never became the instance, so it has nothing to undo.
  if (instance != this) return;
  instance = nullptr;
  RoomsClient::Shared().RemoveListener(this);
  // With no match to take over the networking, nobody else would stop it once the menu is gone.
  if (!MultiplayerGame::instance) StopNetwork(true);
}

void MultiplayerSession::OnBackFromStartScreen() { StartTask(BackFromStartScreenYielded()); }

Task MultiplayerSession::BackFromStartScreenYielded() {
  // A second press during the fade ends here. Without the guard it would report the return to the
  // player's state twice and load the level twice.
  if (std::exchange(insideBackFromStartScreen, true)) co_return;
  Player::BackFromMulti(eBackFromMulti::BackFromSessionMenu, eMultiGameType::eMultiGameTypeNone);
  MUI_Fade::Out(kFadeSeconds);
  VoyageChart::UnrollAgain();
  co_await Seconds(kFadeSeconds);
  LoadingLevel::LoadLevel(LoadingLevel::levelGame, true);
  insideBackFromStartScreen = false;
}

// The exact opposite of the condition below, so one of the two holds at any time.
void MultiplayerSession::GameCondition_IsInappsForGold(GameConditionResult& r) { r.result = Platform::inappsForGold; }

void MultiplayerSession::GameCondition_IsInappsForMoney(GameConditionResult& r) { r.result = !Platform::inappsForGold; }

// Screens.

void MultiplayerSession::ShowScreen(Object* screen) {
  // A new screen has to be added to this list, or it stays visible when another one opens.
  Object* const screens[] = {infoScreen->object,
                             startScreen,
                             playerScoreScreen,
                             leaderboardsScreen,
                             tournamentsScreen,
                             settingsScreen,
                             startGameScreen->object,
                             manualLaunchSessionScreen->object,
                             manualSessionsListScreen,
                             selectShipsScreen->object,
                             shopWindow,
                             gameRulesScreen,
                             clanSetupScreen,
                             clanMainScreen->object,
                             clanMembersScreen->object,
                             clanRulesScreen,
                             clanInviteScreen->object};
  for (Object* other : screens) {
    // The requested screen is left out, so one that is already showing is not switched off and on
    // again.
    if (other != screen) SetActive(other, false);
  }
  // The room chat's keyboards are not in the list because OnOpenSessionChat turns one on by
  // itself, after hiding everything through this method.
  SetActive(sessionChatKeyboard, false);
  SetActive(sessionChatInputKeyboard, false);
  SetActive(screen, true);
}

// Leaves the session state alone, which suits a change of screen inside a room.
void MultiplayerSession::ShowScreen(Object* screen, UIState stateUI) {
  ShowScreen(screen);
  currUIState = stateUI;
}

void MultiplayerSession::ShowScreen(Object* screen, UIState stateUI, MultiSessionState stateSession) {
  ShowScreen(screen, stateUI);
  currSessionState = stateSession;
}

// Deliberately not Open, which would reset the session state to nothing while the player is still
// in the room.
void MultiplayerSession::ShowLobby() {
  ShowScreen(manualLaunchSessionScreen->object, UIState::manualLaunchSessionScreen);
}

// Stopping comes before Open, so the start screen and the state "nothing" are what remains at the
// end. Each arrival here also asks for the player's messages.
void MultiplayerSession::SwitchToStartScreen(bool stopNetwork) {
  if (stopNetwork) StopNetwork();
  Open(startScreen, UIState::startScreen);
  UpdateGetPlayerMessages();
}

void MultiplayerSession::SwitchToStartGameScreen(bool stopNetwork) {
  if (stopNetwork) StopNetwork();
  Open(startGameScreen->object, UIState::startGameScreen);
}

// False without a session. The three start screen buttons below ignore presses while this is true,
// so that no new room is begun while the old one is being taken down.
bool MultiplayerSession::IsSessionEnding() const { return session && session->IsAnyDestroying(); }

void MultiplayerSession::OnCreateSessionFromStartScreen() {
  if (!IsSessionEnding()) SwitchToStartGameScreen(false);
}

// Opens the same screen as creating a room does, but stops the networking first.
void MultiplayerSession::OnQuickPlayGameFromStartScreen() {
  if (!IsSessionEnding()) SwitchToStartGameScreen(true);
}

void MultiplayerSession::OnJoinSessionFromStartScreen() {
  if (!IsSessionEnding()) RequestManualSessionsList();
}

// The information screen.

void MultiplayerSession::SwitchToInfoScreen(UIState stateUI, const std::string& info) {
  // This state never reaches currUIState: it turns into failedInfo with an extra line of text. The
  // inner call passes failedInfo, so it goes only one level deep.
  if (stateUI == UIState::failedInfoMaxCCU) {
    return SwitchToInfoScreen(UIState::failedInfo, info + "\n" + Trl::Get("tNetMaxUsersReached"));
  }
  ShowScreen(infoScreen->object, stateUI);
  infoScreen->Show(info);
}

void MultiplayerSession::SwitchToInfoScreen(UIState stateUI, const std::string& info, MultiSessionState stateSession) {
  SwitchToInfoScreen(stateUI, info);
  // Set after the screen is shown, because the two-argument form does not touch the session state.
  currSessionState = stateSession;
}

void MultiplayerSession::ShowFailure(const char* key, bool maxCCU) {
  SwitchToInfoScreen(maxCCU ? UIState::failedInfoMaxCCU : UIState::failedInfo, Trl::Get(key),
                     MultiSessionState::nothing);
}

void MultiplayerSession::ShowInfoPlayerNameMessage(const std::string& text) {
  SwitchToInfoScreen(UIState::infoChangePlayerName, text, MultiSessionState::nothing);
}

void MultiplayerSession::OnBackFromInfoScreen() {
  // Has to be decided first, while currUIState still names the waiting screen; the branches below
  // may change it.
  if (currUIState == UIState::waitingForSessionsListInfo && TMGNet::instance) TMGNet::instance->LeaveSearchLobby();
  // Asked before the name state is looked at, because a refused player gets the same state and
  // would otherwise be sent to the settings.
  if (!MultiplayerDescriptionWindow::Refusal().empty()) {
    OnBackFromStartScreen();
  } else if (currUIState == UIState::infoChangePlayerName) {
    OnShowSettingsScreen();
  } else {
    // Stops the networking by default, so whatever is left of a failed attempt to enter a room
    // ends here.
    SwitchToStartScreen();
  }
}

void MultiplayerSession::OnBackFromSettingsNoPlayerName() {
  // The name is checked afresh, so one corrected in the settings leads on to the start screen.
  NameProblem() ? OnBackFromStartScreen() : SwitchToStartScreen(false);
}

// The two chats.

void MultiplayerSession::OnOpenGlobalChat() {
  // Null hides the listed screens. The global chat is not among them and is opened by its own
  // call.
  Open(nullptr, UIState::globalChat);
  globalChat->OpenChat();
}

void MultiplayerSession::OnOpenSessionChat() {
  // The form with one argument keeps currUIState on the lobby, which is how OnBackFromSessionChat
  // knows where to return.
  ShowScreen(nullptr);
  SetActive(ChatScreenKeyboard::showInputOnlyKeyboard ? sessionChatInputKeyboard : sessionChatKeyboard, true);
}

// If the state has moved away from the lobby while the chat was open, the way back leads to the
// start screen and stops the networking.
void MultiplayerSession::OnBackFromSessionChat() {
  if (currUIState == UIState::manualLaunchSessionScreen) {
    ShowLobby();
  } else {
    SwitchToStartScreen();
  }
}

// The text itself is not used; the call only signals that a line has arrived.
void MultiplayerSession::OnReceivedSessionChat(const std::string&) {
  for (ChatScreenKeyboard* keyboard : {sessionChatKeyboard.get(), sessionChatInputKeyboard.get()}) {
    // Either keyboard may be missing, and a hidden one is not told.
    if (keyboard && keyboard->object->IsActive()) keyboard->OnReceivedMultiplayerChat();
  }
  // Opening the chat hides the lobby, so the button blinks only for a player who is not reading
  // along.
  if (manualLaunchSessionScreen->object->IsActive()) manualLaunchSessionScreen->BlinkChatButton();
}
