// The menu's way into a room and out of it.
#include "cloud/account/CloudSave_UserSession.h"
#include "frame/dev/DevConsole.h"
#include "harbour/fleet/Ship_UI_Ships.h"
#include "lobby/rooms/MultiplayerManualLaunchSessionScreen.h"
#include "lobby/rooms/MultiplayerManualSessionsListScreen.h"
#include "match/MultiplayerGame.h"
#include "match/rules/MatchRules.h"
#include "net/ParseId.h"
#include "net/rooms/NetSession.h"
#include "net/rooms/NetSessionInfo.h"
#include "net/rooms/PlayerExtension.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerSession.h"
#include "state/Player.h"
#include "ui/text/Trl.h"

namespace {

using Account = CloudSave_UserSession;

// Takes the menu through creating, listing, joining and leaving network rooms. StartGame,
// RequestManualSessionsList and OnSelectedManualHost lead to CreateNetworking and then to a
// request, whose result comes back through a Calling wrapper to one of the callback methods. They
// share currSessionState, which tells the stage, session, which holds the current NetSession, and
// gameConfig, which must be set before the request because HandRoomToMatch builds the match from
// it. Ends that were not asked for arrive in Event_destroyedSession, which stops the network and
// shows the reason.
constexpr float kSettleSeconds = 0.05f;
/// Why a host refuses a player.
constexpr int kRefusedAsBanned = 1;
// The number reaches the guest as the customParam of a JoinSessionFailedCustomRefuse, so host and
// guest must agree on it.
constexpr int kRefusedAsThirdClan = 2;

// The networking may outlive the menu, so its callbacks hold the menu by a Ref.

TMGNet::OnSuccess Calling(Ref<MultiplayerSession> menu, void (MultiplayerSession::*method)()) {
  // The Ref is tested when the result arrives, not when the request is made, so a result for a
  // menu that is gone is dropped.
  return [menu, method](bool) {
    if (menu) (*menu.*method)();
  };
}

TMGNet::OnFailure Calling(Ref<MultiplayerSession> menu, void (MultiplayerSession::*method)(NetError)) {
  return [menu, method](bool, NetError error, const std::string& message) {
    // Logged before the test, so the failure is on record even when the menu is gone.
    Log::Info("Net: {} {}", EnumName(error), message);
    if (menu) (*menu.*method)(error);
  };
}

/// Null for an end that was asked for.
const char* TextKeyOf(SessionDestroyCause cause, int customParam) {
  using enum SessionDestroyCause;
  switch (cause) {
    case DestroyCalled:
    case GracefulDestroyCalled: return nullptr;
    case JoinSessionFailedTimeout:
    case JoinSessionFailedNewPlayersDisabled: return "tNetErrorFailedConnectToHost";
    case JoinSessionFailedMaxPlayersInSession: return "tNetErrorFailedConnectToFullHost";
    case JoinSessionFailedCustomRefuse:
      if (customParam == kRefusedAsBanned) return "tNetErrorFailedConnectPlayerBanned";
      if (customParam == kRefusedAsThirdClan) return "tNetErrorFailedConnectClansOnlyGameFull";
      // A refusal with another number, such as 3, gets the general text.
      [[fallthrough]];
    default: return "tNetDisconnectedFromServer";
  }
}

/// The room's settings with the local player in the host's place, and no ship yet.
MultiplayerGameConfig AsGuest(MultiplayerGameConfig config) {
  const std::string& name = Account::logged_player_name;
  // The host's ship gives way to an empty entry, not to an absent one, so code that reads the
  // ship's id still finds something to read.
  config.localPlayerShip.emplace();
  config.localPlayerName = name.empty() ? Trl::Get("tNetDefaultPlayerName") : name;
  config.localPlayerClanId = Account::logged_clan_id;
  config.localPlayerClanTag = Account::logged_clan_tag;
  return config;
}

/// Why he does not stay in the room that he has just entered; null if he does. The list does not tell who is in it.
const char* ReasonToLeave(const MultiplayerGameConfig& match) {
  const RoomsClient& rooms = RoomsClient::Shared();
  RoomInfo room = *rooms.CurrentRoom();
  // A reference into the table that the list screen holds, so the master's account found in the
  // loop is remembered there for this room. If no player is marked as master, the entry keeps what
  // it had.
  uint32_t& host = MultiplayerManualSessionsListScreen::hostsMet[{room.name, room.properties[TMGNet::key_config0]}];
  // The local player goes in first from his own account, so his clan has an entry even if nobody
  // else in the room belongs to it.
  MatchRules::Clans clans{{match.localPlayerClanId, {Account::logged_account_id}}};
  for (const auto& [number, player] : rooms.Players()) {
    const uint32_t account = ParseId(player->userId).value_or(0);
    if (player->isMaster) host = account;
    clans[PlayerExtension::GetClanId(*player)].insert(account);
  }
  // This is the guest's own ban list applied to the host; a ban by the host comes back as
  // kRefusedAsBanned.
  if (Player::IsNetBannedPlayerID(host)) return "tNetErrorHostIsBanned";
  if (!MatchRules::HasPlaceFor(match.localPlayerClanId, clans, match)) return "tNetErrorFailedConnectClansOnlyGameFull";
  return nullptr;
}

}  // namespace

// The networking.

void MultiplayerSession::CreateNetworking() {
  Player::StepMultiplayerFairnessRating();
  // The handlers are attached only when CreateInstance returns true, so calls that return false do
  // not add them a second time.
  if (!TMGNet::CreateInstance(true)) return;
  TMGNet& net = *TMGNet::instance;
  net.destroyingNetworking.Add(this, &MultiplayerSession::Event_destroyingNetworking);
  net.destroyedNetworking.Add(this, &MultiplayerSession::Event_destroyedNetworking);
  net.destroyedSession.Add(this, &MultiplayerSession::Event_destroyedSession);
  net.customLog.Add(this, &MultiplayerSession::Event_customLog);
}

void MultiplayerSession::StopNetwork(bool fromDestroy) {
  TMGNet* net = TMGNet::instance;
  if (!net) return;
  // On quitting, the networking is destroyed directly and the match's own shutdown is passed over.
  if (applicationIsQuiting) return net->Destroy();
  // HandRoomToMatch took this handler off when the match began. It is put back so that the menu
  // logs the shutdown, except with fromDestroy, as the handler would point to a menu that is going
  // away.
  if (!fromDestroy && MultiplayerGame::instance) net->customLog.Add(this, &MultiplayerSession::Event_customLog);
  MultiplayerGame::ShutdownNetwork();
}

void MultiplayerSession::ExecuteDelayedActionAfterDisconnected(float delay, std::function<void()> action) {
  StartTask(YieldExecuteDelayedActionAfterDisconnected(delay, std::move(action)));
}

// Waits for the delay, then for any disconnect to end, then for a short settling time. With a
// delay of 1 second and a disconnect that ends after 3, the action runs at about 3.05 seconds.
Task MultiplayerSession::YieldExecuteDelayedActionAfterDisconnected(float delay, std::function<void()> action) {
  co_await Seconds(delay);
  while (TMGNet::instance && TMGNet::instance->disconnecting) co_await NextFrame();
  co_await Seconds(kSettleSeconds);
  // Checked again after the waits, for things may have changed meanwhile. If the networking is
  // gone or being destroyed, the action is dropped without a word.
  if (action && TMGNet::instance && !TMGNet::instance->IsAnyDestroying()) action();
}

void MultiplayerSession::Event_destroyingNetworking() { Log::Info("Net: Session received Event_destroyingNetworking"); }

void MultiplayerSession::Event_destroyedNetworking() { Log::Info("Net: Session received Event_destroyedNetworking"); }

void MultiplayerSession::Event_customLog(DebugLevel level, const std::string& log) {
  if (DevConsole::IsLogging() && level <= DebugLevel::Notice) DevConsole::Log(log);
}

void MultiplayerSession::Event_destroyedSession(NetSession& destroyed, SessionDestroyCause cause, int customParam) {
  Log::Info("Net: Session received Event_destroyedSession cause={} customParam={}", EnumName(cause), customParam);
  // A mismatch is only logged, and the menu's session is let go all the same. The comparison has
  // to come before the pointer is cleared.
  if (&destroyed != session.get()) Log::Error("Net: Session (destroyedSession != session)");
  session = nullptr;
  // An end that was asked for has no key and leaves the networking up. CreateSession relies on
  // this when it destroys the old session and goes straight on to a new room.
  if (const char* key = TextKeyOf(cause, customParam)) {
    StopNetwork();
    ShowFailure(key);
  }
}

void MultiplayerSession::OnDisconnected(DisconnectCause cause) {
  // While a room is still being created or joined, the request's own failure callback reports the
  // trouble, so it is not reported here as well.
  if (currSessionState == MultiSessionState::createdSession || currSessionState == MultiSessionState::joinedSession) {
    OnFailedConnection(cause == DisconnectCause::MaxCcuReached);
  }
}

void MultiplayerSession::OnFailedConnection(bool maxCCU) { ShowFailure("tNetError_FailedJoinServer", maxCCU); }

// Creating a room.

void MultiplayerSession::StartGame(const MultiplayerGameConfig& config) {
  gameConfig = config;
  CreateSession();
}

void MultiplayerSession::CreateSession() {
  currSessionState = MultiSessionState::creatingSession;
  // The old session goes before the new one is requested, so that two are never held at once.
  if (session) session->Destroy();
  session = nullptr;
  CreateNetworking();

  NetSessionInfo info;
  info.maxPlayersCount = uint8_t(gameConfig.playersCount);
  // The order is part of the format, since readers fetch each text by its place, as with
  // NetSessionInfo::matchConfig.
  info.customParams = {gameConfig.localPlayerName, GetSessionCustomParams(gameConfig),
                       std::to_string(Account::logged_account_id), GetBannedPlayersCustomParamsList()};
  // Shown before the request, so that it cannot cover the lobby or the failure that a callback
  // puts up.
  SwitchToInfoScreen(UIState::creatingSession, Trl::Get("tNetConnectingServer"));
  session = TMGNet::instance->CreateSession(info, Calling(this, &MultiplayerSession::CallbackOnCreateRoom),
                                            Calling(this, &MultiplayerSession::CallbackOnFailedCreateRoom));
  Log::Info("Net: created session");
}

void MultiplayerSession::CallbackOnCreateRoom() {
  HandRoomToMatch(MultiSessionState::createdSession);
  ShowLobby();
}

void MultiplayerSession::CallbackOnFailedCreateRoom(NetError error) {
  ShowFailure("tNetError_StartServerFailed", error == NetError::MaxCcuReached);
}

void MultiplayerSession::HandRoomToMatch(MultiSessionState state) {
  // From here until StopNetwork puts the handler back, the menu does not pass on the network's
  // log.
  TMGNet::instance->customLog.Remove(this);
  multiplayerGamePrefab->Clone(Vec3(0))->Require<MultiplayerGame>().Init(gameConfig);
  currSessionState = state;
}

// Listing rooms.

void MultiplayerSession::RequestManualSessionsList() {
  CreateNetworking();
  Log::Info("StartRequestList from masterServer");
  SwitchToInfoScreen(UIState::waitingForSessionsListInfo, Trl::Get("tNetConnectingToMasterServer"),
                     MultiSessionState::waitingForSessionsListFromMaster);
  TMGNet::instance->JoinToSearchLobby(false, Calling(this, &MultiplayerSession::CallbackOnJoinSearchLobby),
                                      Calling(this, &MultiplayerSession::CallbackOnFailedJoinToSearchLobby));
}

void MultiplayerSession::CallbackOnFailedJoinToSearchLobby(NetError error) {
  // The text is the same either way; only the UI state sets a full server apart from other
  // failures.
  SwitchToInfoScreen(error == NetError::MaxCcuReached ? UIState::failedInfoMaxCCU : UIState::failedInfo,
                     Trl::Get("tNetErrorFailedClientConnectToMasterServer"));
}

// Joining a room.

void MultiplayerSession::OnSelectedManualHost(const std::string& name, const NetSessionInfo& info) {
  // The list stays on screen while a join is under way, and takes a second click.
  if (currSessionState == MultiSessionState::joiningToSession) return;
  const MultiplayerGameConfig room = GetSessionConfigFromCustomParams(info.GetParam(NetSessionInfo::matchConfig));
  // ReadMode has turned an unreadable, negative or too large mode into None, so a room with such a
  // mode is refused here before anything is joined.
  if (room.gameType == eMultiGameType::eMultiGameTypeNone || !MatchRules::HasMap(room.gameType, room.map)) {
    return ShowMessageBox(Trl::Get("tNetErrorFailedConnectToHost"), MultiMessageBoxButtons::OK);
  }
  const auto [lowest, highest] = MatchingTiers(room.localPlayerShip->id, room.gameType);
  // Battleships is played without a chosen ship, so the fleet does not matter for it.
  if (room.gameType != eMultiGameType::eMultiGameTypeBattleships &&
      !Player::HaveShipsManifestsAvailableForMultiplayerMatchingTier(lowest, highest)) {
    return ShowMessageBox(Trl::Get("tNetInfoNoShipForSelectedSession"), MultiMessageBoxButtons::OK, {}, true);
  }
  gameConfig = AsGuest(room);
  // The host's ship id is taken from room, because AsGuest has already emptied the one in
  // gameConfig.
  JoinSessionAndSelectShip(name, room.localPlayerShip->id);
}

void MultiplayerSession::JoinSessionAndSelectShip(const std::string& name, int hostShipId) {
  // Comes before the join, because CallbackOnJoinRoom opens the ships screen at once and expects
  // the permitted tiers to be set.
  PrepareShipChoice(false, MatchingTiers(hostShipId, gameConfig.gameType));
  JoinToSession(name);
}

void MultiplayerSession::JoinToSession(const std::string& name) {
  // Set first, as OnSelectedManualHost uses it to ignore a second click and CallbackOnJoinRoom to
  // know that the join is still wanted.
  currSessionState = MultiSessionState::joiningToSession;
  CreateNetworking();
  TMGNet& net = *TMGNet::instance;
  session = net.JoinSession(net.connectingSecondaryServer, name, Calling(this, &MultiplayerSession::CallbackOnJoinRoom),
                            Calling(this, &MultiplayerSession::CallbackOnFailedJoinRoom));
}

void MultiplayerSession::CallbackOnJoinRoom() {
  Log::Info("Net: Session received CallbackOnJoinRoom");
  // If the state has moved on since the request, the success is ignored and no match is made.
  if (currSessionState != MultiSessionState::joiningToSession) return;
  // Asked before HandRoomToMatch, so a room that he must leave never gets a match object.
  if (const char* reason = ReasonToLeave(gameConfig)) {
    StopNetwork();
    return ShowFailure(reason);
  }
  HandRoomToMatch(MultiSessionState::joinedSession);
  if (gameConfig.gameType == eMultiGameType::eMultiGameTypeBattleships) {
    ShowLobby();
  } else {
    ShowScreen(selectShipsScreen->object);
  }
}

// The session that never got its room is only dropped, for destroying it would also end the connection. Left in
// place, it would come before the next room's session and take its packets.
void MultiplayerSession::CallbackOnFailedJoinRoom(NetError) {
  // Lets OnSelectedManualHost accept another room.
  currSessionState = MultiSessionState::nothing;
  TMGNet& net = *TMGNet::instance;
  if (session) net.RemoveSession(*session);
  session = nullptr;
  net.JoinToSearchLobby(net.connectingSecondaryServer);
}

// In a room.

bool MultiplayerSession::AreAllPlayersReadyToStart() const {
  const MultiplayerGame* match = MultiplayerGame::instance;
  // The room must be full, not just ready: with playersCount 4, three ready players are not
  // enough. This also keeps an empty list from passing all_of below.
  if (!match || std::ssize(match->players) != gameConfig.playersCount) return false;
  const bool needsShip = gameConfig.gameType != eMultiGameType::eMultiGameTypeBattleships;
  return std::ranges::all_of(match->players, [needsShip](const auto& player) {
    return player->isReady && !(needsShip && player->selectedShips.empty());
  });
}

void MultiplayerSession::OnGameChangedPlayers() {
  if (currUIState == UIState::manualLaunchSessionScreen) manualLaunchSessionScreen->OnGameChangedPlayers();
}

void MultiplayerSession::OnMasterClientSwitched(const std::shared_ptr<RoomPlayer>& newMaster) {
  // Every client may hear of the change, but only the new master rewrites the room's texts.
  if (!newMaster->isLocal) return;
  TMGNet::instance->UpdateCustomParams(NetSessionInfo::hostName, Account::logged_player_name);
  // Ship id 0 means that he has not chosen yet. The previous host's text then stays until
  // OnBackFromSelectShipsScreen publishes his choice.
  if (gameConfig.localPlayerShip && gameConfig.localPlayerShip->id != 0) PublishGameConfig();
}

void MultiplayerSession::PublishGameConfig() const {
  // The text names the host's ship, so it has to be sent again whenever that ship changes.
  TMGNet::instance->UpdateCustomParams(NetSessionInfo::matchConfig, GetSessionCustomParams(gameConfig));
}

void MultiplayerSession::OnRemoveFromSessionByHost() {
  // The name is noted before the switch to the start screen, after which there may be no current
  // room to ask.
  if (const RoomInfo* room = RoomsClient::Shared().CurrentRoom()) {
    MultiplayerManualSessionsListScreen::removedFromRooms.push_back(room->name);
  }
  SwitchToStartScreen();
  // Comes after the switch, so that the start screen does not replace the message.
  ShowFailure("tNetInfoRemovedFromSessionByHost");
}
