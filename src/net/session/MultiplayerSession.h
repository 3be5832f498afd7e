#pragma once

#include "engine/services/rooms/RoomsClient.h"
#include "net/NetConfig.h"
#include "net/rooms/SessionDestroyCause.h"
#include "net/session/MultiplayerGameConfig.h"
#include "net/web/WebRecords.h"

class Manifest;
class MultiplayerClanInviteScreen;
class MultiplayerClanMainScreen;
class MultiplayerClanMembersScreen;
class MultiplayerGameChatScreenKeyboard;
class MultiplayerGlobalChat;
class MultiplayerInfoScreen;
class MultiplayerManualLaunchSessionScreen;
class MultiplayerStartGameScreen;
class MultiplayerWWW;
class NetSession;
class NetSessionInfo;
class Ship_UI_Ships;
enum class NetError;
struct GameConditionResult;

/// Which screen the multiplayer menu is on. The ship choice, the shop and the room's chat have no state of their own.
ENUM(UIState, failedInfo, failedInfoMaxCCU, infoChangePlayerName, waitingForSessionsListInfo, creatingSession,
     joiningToSession, startScreen, playerScoreScreen, leaderboardsScreen, tournamentsScreen, settingsScreen,
     startGameScreen, manualLaunchSessionScreen, manualSessionsListScreen, globalChat, gameRulesScreen, clanSetupScreen,
     clanMainScreen, clanMembersScreen, clanRulesScreen, clanInviteScreen, premiumShop);

/// How far the player has come on the way into a room.
ENUM(MultiSessionState, nothing, waitingForSessionsListFromMaster, creatingSession, createdSession, joiningToSession,
     joinedSession);

/// The last two show a single button.
ENUM(MultiMessageBoxButtons, OK_Cancel, Yes_No, Close, OK);

/// The controller of the multiplayer menu. It shows one screen at a time, leads the player into a room, hands that
/// room to a new `MultiplayerGame`, and turns whatever goes wrong on the way into a message. It ends with the menu's
/// scene; the match and the networking go on without it.
class MultiplayerSession : public Component, private RoomsListener {
public:
  static constexpr int civilTierOffset = 10;

  static inline Ref<MultiplayerSession> instance;
  // Told by the match to the next menu.
  static inline bool isComingBackFromMultiplayerMission = false;
  static inline bool wasRemovedOnTheWayToSea = false;

  Ref<MultiplayerInfoScreen> infoScreen;
  Ref<Object> startScreen;
  Ref<Object> playerScoreScreen;
  Ref<Object> leaderboardsScreen;
  Ref<Object> tournamentsScreen;
  Ref<Object> settingsScreen;
  Ref<Object> gameRulesScreen;
  Ref<MultiplayerStartGameScreen> startGameScreen;
  Ref<MultiplayerManualLaunchSessionScreen> manualLaunchSessionScreen;  ///< The lobby of a room.
  Ref<Object> manualSessionsListScreen;                                 ///< The list of rooms.
  Ref<Ship_UI_Ships> selectShipsScreen;
  Ref<Object> shopWindow;
  Ref<Object> windowShopPremium;
  Ref<MultiplayerGlobalChat> globalChat;
  Ref<MultiplayerGameChatScreenKeyboard> sessionChatKeyboard;
  Ref<MultiplayerGameChatScreenKeyboard> sessionChatInputKeyboard;
  Ref<Object> clanSetupScreen;
  Ref<MultiplayerClanMainScreen> clanMainScreen;
  Ref<MultiplayerClanMembersScreen> clanMembersScreen;
  Ref<Object> clanRulesScreen;
  Ref<MultiplayerClanInviteScreen> clanInviteScreen;
  Ref<Object> multiplayerGamePrefab;

  Ref<Object> messageBoxScreen;
  Ref<Text> messageBoxText;   ///< Centred.
  Ref<Text> messageBoxTextL;  ///< Left-aligned.
  /// Captions, each the child of its button.
  Ref<Text> messageBoxTextOK, messageBoxTextCancel, messageBoxTextClose;
  Ref<Object> infoBoxScreen;
  Ref<Text> infoBoxText;

  UIState currUIState = UIState::startScreen;
  MultiSessionState currSessionState = MultiSessionState::nothing;
  /// The settings of the room that is being made or joined.
  MultiplayerGameConfig gameConfig;
  std::shared_ptr<NetSession> session;

  const std::shared_ptr<NetSession>& GetNetSession() const { return session; }
  const MultiplayerGameConfig& GetGameConfig() const { return gameConfig; }
  MultiSessionState GetCurrentSessionState() const { return currSessionState; }
  /// Spares the next opening of the menu its check of the player's name.
  static void SetIsComingBackFromMultiplayerMission() { isComingBackFromMultiplayerMission = true; }

  // Screens.

  /// Null hides them all. The global chat, the two boxes and the store are left alone.
  void ShowScreen(Object* screen);
  void ShowScreen(Object* screen, UIState stateUI);
  void ShowScreen(Object* screen, UIState stateUI, MultiSessionState stateSession);
  void SwitchToStartScreen(bool stopNetwork = true);
  void SwitchToStartGameScreen(bool stopNetwork = true);
  void SwitchToInfoScreen(UIState stateUI, const std::string& info);
  void SwitchToInfoScreen(UIState stateUI, const std::string& info, MultiSessionState stateSession);
  void ShowInfoPlayerNameMessage(const std::string& text);

  void OnCreateSessionFromStartScreen();
  void OnQuickPlayGameFromStartScreen();
  void OnJoinSessionFromStartScreen();
  void OnShowPlayerScoreScreen() { Open(playerScoreScreen, UIState::playerScoreScreen); }
  void OnShowLeaderboardsScreen() { Open(leaderboardsScreen, UIState::leaderboardsScreen); }
  void OnShowTournamentsScreen() { Open(tournamentsScreen, UIState::tournamentsScreen); }
  void OnShowSettingsScreen() { Open(settingsScreen, UIState::settingsScreen); }
  void OnShowGameRulesScreen() { Open(gameRulesScreen, UIState::gameRulesScreen); }
  void OnOpenGlobalChat();

  /// Leaves multiplayer for the sea.
  void OnBackFromStartScreen();
  void OnBackToStartScreen() { SwitchToStartScreen(); }
  void OnBackFromStartGameScreen() { SwitchToStartScreen(); }
  void OnBackFromManualLaunchSessionScreen() { SwitchToStartScreen(); }
  void OnBackFromManualSessionListScreen() { SwitchToStartScreen(); }
  void OnBackFromGlobalChat() { SwitchToStartScreen(false); }
  void OnBackFromInfoScreen();
  /// To the start screen, or back to sea without a proper name.
  void OnBackFromSettingsNoPlayerName();

  // The way into a room, and out again.

  void CreateNetworking();
  /// The networking is gone a frame or two later.
  void StopNetwork(bool fromDestroy = false);
  /// Creates a room with these settings.
  void StartGame(const MultiplayerGameConfig& config);
  /// Joins a listed room, if the player has a ship for it.
  void OnSelectedManualHost(const std::string& name, const NetSessionInfo& info);
  void OnFailedConnection(bool maxCCU);
  /// Runs `action` after the delay and once no disconnect is under way; never, if the networking stops first.
  void ExecuteDelayedActionAfterDisconnected(float delay, std::function<void()> action);

  // In a room.

  bool AreAllPlayersReadyToStart() const;
  void OnGameChangedPlayers();
  void OnRemoveFromSessionByHost();
  void OnOpenSessionChat();
  void OnBackFromSessionChat();
  void OnReceivedSessionChat(const std::string& chat);

  // The ship for the match, and its cargo.

  void OnSelectShip(bool fromLaunchSession);
  void OnBackFromSelectShipsScreen();
  bool IsShipSelected(int id, int localIndex) const;
  void SetSelectedShip(bool selected, const std::shared_ptr<Manifest>& m, int idx);
  bool CanShipBeSelectedToMultiplayer() const { return true; }
  int GetSelectedShipsCount() const { return 1; }
  int GetMaxSelectShipsCount() const { return 1; }
  std::shared_ptr<Manifest> GetSelectedShipManifestForShop() const;
  void OnSelectCargoShop() { ShowScreen(shopWindow); }
  void OnBackFromCargoShop();

  /// The tier by which a ship type is matched against others. Merchantmen of tier 3 have one of their own.
  static int GetSessionTier(int id);
  static bool IsCivilTier(int id);

  // What a room tells the list about its match.

  static std::string GetSessionCustomParams(const MultiplayerGameConfig& config);
  /// The text comes from another player: a bad field keeps its default, and an unknown mode reads as "None".
  static MultiplayerGameConfig GetSessionConfigFromCustomParams(const std::string& text);
  static std::string GetBannedPlayersCustomParamsList();

  // The message box, and the box that asks for patience.

  void ShowMessageBox(const std::string& msg, MultiMessageBoxButtons buttons,
                      std::function<void(bool)> resultCallback = {}, bool leftSide = false);
  void OnMessageBoxOK() { CloseMessageBox(true); }
  void OnMessageBoxCancel() { CloseMessageBox(false); }
  /// Gives the id with which to hide it; an older id hides nothing.
  int ShowInfoBox(const std::string& msg);
  void HideInfoBox(int id);
  /// Asks the server for the player's messages, unless it was asked a moment ago.
  void UpdateGetPlayerMessages();

  // Clans.

  void OnShowClanScreen();
  void OnShowSetupClanScreen() { Open(clanSetupScreen, UIState::clanSetupScreen); }
  void OnShowClanRulesScreen() { Open(clanRulesScreen, UIState::clanRulesScreen); }
  void ShowClanMainScreen(uint32_t clanId, const std::optional<ClanInfo>& clanInfo, UIState backToScreen);
  void OnBackFromClanMainScreen(UIState backToScreen);
  void ShowClanMembersListScreen(const ClanInfo& clanInfo, UIState backToScreen);
  void ShowInviteToClanScreen(UIState backToScreen);
  void OnBackFromClanInviteScreen(UIState backToScreen);

  // Profanity. The first three tell whether a text is clean.

  static bool FilterBadWordPlayerName(const std::string& text);
  /// For a clan's name too.
  static bool FilterBadWordClanTag(const std::string& text) { return FilterBadWordPlayerName(text); }
  static bool FilterBadWordClanWWW(const std::string& text);
  static std::string FilterBadWordChat(const std::string& text);

  void GameCondition_IsInappsForGold(GameConditionResult& r);
  void GameCondition_IsInappsForMoney(GameConditionResult& r);

private:
  void OnCreated() override;
  void Start() override;
  void Update() override { StepShowPlayerMessages(); }
  void OnQuitting() override { applicationIsQuiting = true; }
  void OnDestroyed() override;

  /// Shows a screen that lies outside any room.
  void Open(Object* screen, UIState stateUI) { ShowScreen(screen, stateUI, MultiSessionState::nothing); }
  void ShowLobby();
  void ShowFailure(const char* key, bool maxCCU = false);
  bool IsSessionEnding() const;
  Task BackFromStartScreenYielded();

  void CreateSession();
  void RequestManualSessionsList();
  void JoinSessionAndSelectShip(const std::string& name, int hostShipId);
  void JoinToSession(const std::string& name);
  void HandRoomToMatch(MultiSessionState state);
  void PublishGameConfig() const;
  Task YieldExecuteDelayedActionAfterDisconnected(float delay, std::function<void()> action);

  void CallbackOnCreateRoom();
  void CallbackOnFailedCreateRoom(NetError error);
  void CallbackOnJoinSearchLobby() { Open(manualSessionsListScreen, UIState::manualSessionsListScreen); }
  void CallbackOnFailedJoinToSearchLobby(NetError error);
  void CallbackOnJoinRoom();
  void CallbackOnFailedJoinRoom(NetError error);
  void Event_destroyingNetworking();
  void Event_destroyedNetworking();
  void Event_destroyedSession(NetSession& destroyed, SessionDestroyCause cause, int customParam);
  void Event_customLog(DebugLevel level, const std::string& log);
  void OnDisconnected(DisconnectCause cause) override;
  void OnMasterClientSwitched(const std::shared_ptr<RoomPlayer>& newMaster) override;

  /// The lowest and the highest tier that may meet a ship in a mode.
  static std::pair<int, int> MatchingTiers(int shipId, eMultiGameType gameType);
  void PrepareShipChoice(bool fromLaunchSession, std::pair<int, int> tiers);
  bool IsChoosingForNewRoom() const { return selectShipsTierMin < 0; }

  void CloseMessageBox(bool answer);
  void GetPlayerMessagesCallbackResult(const std::vector<PlayerMessage>& messages);
  void StepShowPlayerMessages();
  void ShowPlayerMessage(const PlayerMessage& message);
  void InviteToClanReceivedMessageCallback(const PlayerMessage& invitation, bool accept);
  void InviteToClanReplyCallbackResult(WWWReplyResult result, const std::string& clanTag, bool accepted);
  void CallbackInfoCreateClanRequirements();

  static inline bool initKbdInput = true;

  bool applicationIsQuiting = false;
  bool insideBackFromStartScreen = false;

  bool selectShipFromLaunchSession = false;
  bool selectedShipInShipsScreen = false;
  int selectShipsTierMin = -1;

  std::function<void(bool)> messageBoxResultCallback;
  int currInfoBoxId = 0;
  int infoBoxId = -1;                         ///< Of the box shown while an invitation is being answered.
  std::vector<PlayerMessage> playerMessages;  ///< Not shown yet, oldest first.
  DateTime lastRequestPlayerMessages;
  Ref<MultiplayerWWW> requestMessages;
};
