/*
 * Ties the life of the match controller to that of the network session. Creation claims
 * `instance`, copies the session's player numbers and subscribes to the network's events; `Init`
 * and `Start` then complete the local player's record and send it out. From there the events drive
 * the changes of host, the departures and the loss of the session, while `Update` steps the match.
 * `ShutdownNetwork` and `OnDestroyed` call each other, and `instance`, `applicationIsQuiting` and
 * `insideShutdown` decide which of them does the work.
 */
#include <utility>

#include "cloud/account/CloudSave_UserSession.h"
#include "frame/config/GameConfig.h"
#include "frame/dev/DevConsole.h"
#include "match/controller/Sending.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/rules/SharedRandom.h"
#include "match/spawn/PlayerMulti.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerSession.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"

namespace {

/// An honest game introduces itself at once, and a bad line delays that by no more.
constexpr float kIntroductionSeconds = 25;

}  // namespace

COMPONENT(MultiplayerGame, FIELDS(allowedAreaLimitObject, allowedAreaLimitObject_Night, allowedAreaLimitObjectDist));

// A second controller destroys itself before it has subscribed or taken the session, and
// `OnDestroyed` recognises it because `instance` is another one.
void MultiplayerGame::OnCreated() {
  if (instance) {
    Log::Error("Shouldn't happen");
    Enable(false);
    return object->Destroy();
  }
  instance = this;
  object->KeepAcrossScenes();
  TakeSession();
  RegisterEvents();  // The host may leave in this very frame.

  MultiplayerPlayer& local = AddPlayer(localPlayerNum);
  local.accountUID = CloudSave_UserSession::logged_account_id;
  local.initHoldRand = local.holdRand = uint32_t(SharedRandom::NewSeed());
}

// Without a session the controller stays a guest whose player numbers are -1. The local number
// must be known before `OnCreated` adds the local player's record under it.
void MultiplayerGame::TakeSession() {
  if (!MultiplayerSession::instance) return Log::Error("MultiplayerSession should be available here");
  session = MultiplayerSession::instance->session;
  if (!session) return;
  isServer = session->IsServer();
  if (const auto local = session->GetLocalPlayer()) localPlayerNum = local->GetPlayerID();
  const auto host = session->GetServerPlayer();
  if (!host) return Log::Error("MultiplayerSession - no server player");
  serverPlayerNum = host->GetPlayerID();
}

// Needs the record that `OnCreated` added. A ship with a negative uid is not taken over, so the
// earlier selection stays.
void MultiplayerGame::Init(const MultiplayerGameConfig& config) {
  DevConsole::Log("MultiplayerGame.Init");
  gameConfig = config;
  if (MultiplayerPlayer* local = GetLocalPlayer()) {
    if (config.localPlayerShip && config.localPlayerShip->uid >= 0) local->selectedShips = {*config.localPlayerShip};
    local->name = config.localPlayerName;
    local->clanId = config.localPlayerClanId;
    local->clanTag = config.localPlayerClanTag;
  }
  TellLobby();
}

void MultiplayerGame::Start() {
  useCheckPvPAvoiding = GameConfig::GetConfigValueAsBool("MultiplayerUseCheckPvPAvoiding");
  useCheckRacingAvoiding = GameConfig::GetConfigValueAsBool("MultiplayerUseCheckRacingAvoiding");
  checkAvoidingShootTarget = GameConfig::GetConfigValueAsBool("MultiplayerCheckAvoidingShootTarget");
  SendPlayerInfo();
}

void MultiplayerGame::Update() {
  StepSendRoster();
  StepSendStartingLevel();
  StepSendGamePackets();
  StepControlledShip();
  CheckPlayersOutsideAllowedArea();
  CheckLocalPlayerOutsideAllowedArea();
  CheckPvPAvoidingFight();
  CheckRacingAvoidingRace();
}

bool MultiplayerGame::IsGameStartedCanSail() const {
  return gameStarted && (racingStarted || !Is(eMultiGameType::eMultiGameTypeRacing));
}

int MultiplayerGame::GetPlayerRTT(int networkNum) const { return session ? session->GetPlayerRTTByID(networkNum) : 0; }

// The room's news.

void MultiplayerGame::RegisterEvents() {
  TMGNet* net = TMGNet::instance;
  if (!net) return;
  DevConsole::Log("Net: RegisterEvents");
  net->destroyingNetworking.Add(this, [] { DevConsole::Log("Game received Event_destroyingNetworking"); });
  net->destroyedNetworking.Add(this, [] { DevConsole::Log("Game received Event_destroyedNetworking"); });
  net->destroyedSession.Add(this, [this](NetSession& destroyed, SessionDestroyCause cause, int customParam) {
    Event_destroyedSession(destroyed, cause, customParam);
  });
  net->customLog.Add(this, [](DebugLevel level, const std::string& text) {
    if (level <= DebugLevel::Notice && DevConsole::IsLogging()) DevConsole::Log(text);
  });
  net->receivePacket.Add(this, [this](NetSession&, int sender, uint8_t type, std::span<const uint8_t> data) {
    Event_receivePacket(sender, type, data);
  });
  net->hostMigrated.Add(this, [this](NetSession&, int newHostID) { Event_hostMigrated(newHostID); });
  net->playerJoined.Add(this, [this](NetSession&, int playerID) {
    DevConsole::Log(fmt::format("Game received Event_playerJoined playerID={}", playerID));
    // The wait is chosen at the moment of joining: 25 seconds to become known while the room is
    // still gathering, none once a level is loading or loaded. A load that begins during the wait
    // does not shorten it.
    CallAfter(IsLevelLoadingOrLoaded() ? 0 : kIntroductionSeconds, [this, playerID] { TurnAwayIfUnknown(playerID); });
  });
  net->playerDisconnected.Add(
      this, [this](NetSession&, int playerID, SessionDestroyCause) { Event_playerDisconnected(playerID); });
}

void MultiplayerGame::UnregisterEvents() {
  TMGNet* net = TMGNet::instance;
  if (!net) return;
  // Takes a list of events of differing types and removes this object's handler from each.
  // Whatever `RegisterEvents` adds has to be listed here too, since the handlers hold a bare
  // `this`.
  const auto leave = [this](auto&... events) { (events.Remove(this), ...); };
  leave(net->destroyingNetworking, net->destroyedNetworking, net->destroyedSession, net->customLog, net->receivePacket,
        net->hostMigrated, net->playerJoined, net->playerDisconnected);
}

void MultiplayerGame::Event_hostMigrated(int newHostID) {
  DevConsole::Log(fmt::format("Game received Event_hostMigrated newHostID={}", newHostID));
  // Set before anything is sent or `PlayerMulti` is told, so that both already find the new host.
  // `isServer` is only ever raised here, never lowered.
  serverPlayerNum = newHostID;
  if (newHostID == localPlayerNum) {
    DevConsole::Log("localPlayer is new server");
    isServer = true;
  } else if (!IsLevelLoadingOrLoaded()) {
    SendPlayerInfo();  // The old host may have gone before he introduced everybody.
  }
  PlayerMulti::OnMultiplayerHostMigrated();
}

void MultiplayerGame::Event_playerDisconnected(int playerID) {
  DevConsole::Log(fmt::format("Game received Event_playerDisconnected playerID={}", playerID));
  // Has to be read before `DropPlayer`, which takes the record away; both the flag below and the
  // host's announcement depend on it.
  const bool wasKnown = FindPlayer(playerID);
  if (wasKnown && IsLevelLoadingOrLoaded() && !gameStarted) playerDisconnectedBeforeGameStarted = true;
  DropPlayer(playerID);
  // Of one who only looked in, a thousand times perhaps, nobody else has heard.
  if (!isServer || !wasKnown) return;
  DevConsole::Log(fmt::format("  sending OnRemovedPlayer {}", playerID));
  Send<NetMessage::eMsg_OnRemovedPlayer>(SendTarget::Others, playerID);
  SendPlayerInfo();
  TellLobby();
}

void MultiplayerGame::Event_destroyedSession(const NetSession& destroyed, SessionDestroyCause cause, int customParam) {
  using enum SessionDestroyCause;
  DevConsole::Log(
      fmt::format("Game received Event_destroyedSession cause={} customParam={}", EnumName(cause), customParam));
  if (&destroyed != session.get()) Log::Error("Game (destroyedSession != session)");
  session = nullptr;
  // Our own shutdown ends here silently; of the other causes, only a timeout or the loss of the
  // server goes further.
  if (cause == DestroyCalled || cause == GracefulDestroyCalled) return;
  if (cause != ConnectionToServerTimeout && cause != ServerDisconnected) {
    return Log::Error("{} shouldn't be received here", EnumName(cause));
  }
  // Only a guest in a loaded level whose own result is still open gets the message. One who has
  // already won, for example, is left undisturbed when the host goes.
  if (!levelLoaded || isServer || insideShutdown || IsLocalPlayerVictoryDefeatOrDraw()) return;
  disconnectedFromServer = true;
  Mission_UI::MessageBox("tNetDisconnedtedFromServerInGame", false, OnClosedDisconnectedMessage);
}

void MultiplayerGame::OnClosedDisconnectedMessage(bool) {
  // The mission's interface may be gone by the time the box is closed.
  if (Mission_UI* ui = Mission_UI::inst) ui->StartTask(ui->BackFromMissionToBase(eBackFromMulti::Disconnected));
}

// Pausing and ending.

void MultiplayerGame::OnPauseChanged(bool paused) {
  // Only the time is set at once. `isPaused` changes when the packet comes back, and the time is
  // then set again.
  if (MultiplayerPlayer* local = GetLocalPlayer()) local->setPausedTimeUnscaled = Time::Real();
  // To himself too: who may act for him must be the same for all, and what they did meanwhile comes first.
  Send<NetMessage::eMsg_ApplicationPause>(SendTarget::All, localPlayerNum, paused);
}

// The time is this device's own clock at arrival, so it must not be compared with another
// device's.
void MultiplayerGame::Receive_ApplicationPause(int playerNum, bool paused) {
  MultiplayerPlayer* player = FindPlayer(playerNum);
  if (!player) return;
  DevConsole::Log(fmt::format("Game ApplicationPause playerNum={} paused={}", playerNum, paused));
  player->isPaused = paused;
  player->setPausedTimeUnscaled = Time::Real();
}

void MultiplayerGame::OnQuitting() {
  // Or a ship that has just gone down here would live on with whoever inherits her.
  lastEventsPacketTime = 0;
  StepSendGamePackets();
  // From now on `ShutdownNetwork` destroys the networking directly instead of gracefully, and no
  // longer destroys the controller first.
  applicationIsQuiting = true;
}

// With a live match the first call only empties `instance` and destroys the controller.
// `OnDestroyed` then calls again, finds `instance` empty and so reaches the graceful part below.
void MultiplayerGame::ShutdownNetwork() {
  if (!TMGNet::instance) return;
  if (instance && instance->applicationIsQuiting) return TMGNet::instance->Destroy();
  if (MultiplayerGame* match = std::exchange(instance, nullptr)) {
    // Its destruction comes back here.
    match->UnregisterEvents();
    match->Enable(false);
    return match->object->Destroy();
  }
  // Sets the flag and tests its old value in one step: a call made from within `GracefulDestroy`
  // finds it true and returns.
  if (std::exchange(insideShutdown, true)) return;
  DevConsole::Log("MultiplayerGame.ShutdownNetwork");
  TMGNet::instance->GracefulDestroy();
  insideShutdown = false;
}

// An empty `instance` is no sign of a surplus controller, for `ShutdownNetwork` empties it before
// destroying the real one.
void MultiplayerGame::OnDestroyed() {
  const bool isSurplus = instance && instance != this;
  if (isSurplus) return;
  UnregisterEvents();
  // On the way into a rematch the mission is not ended, although its level is still marked as
  // loaded.
  if (levelLoaded && !restartingRevenge) {
    Player::EndMultiMission();
    PlayerMulti::EndMultiMission();
  }
  // Emptied first so that `ShutdownNetwork` does not destroy this object a second time. While
  // quitting it must stay, because the flag is read through it; the last line then empties it.
  if (!applicationIsQuiting) instance = nullptr;
  ShutdownNetwork();
  instance = nullptr;
}
