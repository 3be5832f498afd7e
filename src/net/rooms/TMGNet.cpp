// The singleton's life, its log, and what happens inside a room. TMGNetConnection.cpp has the way into one.
#include "net/rooms/TMGNet.h"

#include <utility>

#include "frame/config/GameConfig.h"
#include "match/MultiplayerGame.h"
#include "net/chat/NetChatRoomTask.h"
#include "net/rooms/GameThreadQueue.h"
#include "net/rooms/NetSession.h"

COMPONENT(TMGNet);

namespace {

const char* Spelled(bool flag) { return flag ? "True" : "False"; }

// The static log functions may run with no instance, so it is checked here. isDestroyed is set
// last in Destroy, which lets the "Destroy: end" line still reach the handlers.
void RaiseCustomLog(DebugLevel level, const std::string& text) {
  if (TMGNet::instance && !TMGNet::instance->IsDestroyed()) TMGNet::instance->customLog(level, text);
}

}  // namespace

// Life.

bool TMGNet::CreateInstance(bool dontDestroyOnLoad) {
  if (instance) {
    if (instance->isGracefulDestroying) {
      LogError("TMGNet.CreateInstance: previous instance is graceful destroing; wait until it finishes");
    }
    return false;
  }
  Object* holder = Object::Create("TMGNet");
  holder->Add<TMGNet>();
  if (dontDestroyOnLoad) holder->KeepAcrossScenes();
  return true;
}

void TMGNet::OnCreated() {
  // A second object destroys its own holder and never becomes the instance. The comparisons with
  // `instance` in Update and OnDestroyed then keep it from touching the shared connection.
  if (instance) {
    InternalLogError("TMGNet.Awake: object already exist");
    return object->Destroy();
  }
  instance = this;
  gameThread = std::make_shared<GameThreadQueue>();
  // A predecessor's goodbye must not answer this object's requests.
  rooms.Update();
  rooms.AddListener(this);
}

// The service's news comes first, then queued actions, then the sessions' steps. Offline packets
// go last, so one that a session queues during its Step is still delivered in the same frame.
void TMGNet::Update() {
  if (instance != this || isDestroying) return;
  rooms.Update();
  if (isGracefulDestroying) {
    GracefulDestroySessions();
    return Destroy();
  }
  RunGameThreadActions();
  // The copy holds a reference to each session, so a Step that adds or removes sessions breaks
  // neither the loop nor the session being stepped.
  for (const auto& session : std::vector(sessions)) session->Step();
  DeliverOfflinePackets();
}

void TMGNet::GracefulDestroy() {
  if (isGracefulDestroying || isDestroying) return;
  InternalLog(DebugLevel::Notice, "TMGNet.GracefulDestroy");
  // From here on IsAnyDestroying is true and Deliver drops packets. Tasks stop before the sessions
  // end, so that a half-done create or join does not carry on. Pending requests are then dropped
  // by DisconnectFromServer without an answer.
  isGracefulDestroying = true;
  StopAllTasks();
  GracefulDestroySessions();
  DisconnectFromServer();
}

void TMGNet::GracefulDestroySessions() {
  // Newest session first, and over a copy, because ending a session may change the list.
  for (const auto& session : std::vector(sessions.rbegin(), sessions.rend())) session->GracefulDestroy();
}

void TMGNet::Destroy() {
  if (isDestroying) return;
  // Set before any event is raised: a handler that calls Destroy again, or the OnDestroyed that
  // follows, returns at once.
  isDestroying = true;
  InternalLog(DebugLevel::Notice, "TMGNet.Destroy: start");
  if (!applicationIsQuiting) destroyingNetworking();
  for (const auto& session : std::vector(sessions.rbegin(), sessions.rend())) session->Destroy();
  sessions.clear();
  StopAllTasks();
  DisconnectFromChat();
  DisconnectFromServer();
  // News that a later update of the rooms client brings no longer reaches this object.
  rooms.RemoveListener(this);
  object->Destroy();
  if (!applicationIsQuiting) destroyedNetworking();
  InternalLog(DebugLevel::Notice, "TMGNet.Destroy: end");
  // Last on purpose. Handlers of destroyedNetworking can still call GetSessionsCount without
  // VerifyValid logging an error, and the customLog event stays open until the final line.
  isDestroyed = true;
}

void TMGNet::OnDestroyed() {
  if (instance != this) return;
  // Does the full shutdown when the object was destroyed from outside; after a regular Destroy it
  // returns immediately.
  Destroy();
  instance = nullptr;
}

void TMGNet::OnQuitting() {
  // Read by Destroy, which then skips destroyingNetworking and destroyedNetworking.
  applicationIsQuiting = true;
  InternalLog(DebugLevel::Notice, "TMGNet.OnApplicationQuit");
}

void TMGNet::OnPauseChanged(bool paused) {
  gameThread->applicationIsPaused = paused;
  const int keepAliveSeconds = GameConfig::GetConfigValueAsInt("MultiplayerKeepAliveInBackground");
  // The configured number of seconds applies only while paused; nullopt lifts the limit on return.
  rooms.LimitKeepAlive(paused ? std::optional(keepAliveSeconds) : std::nullopt);
  InternalLog(DebugLevel::Notice, fmt::format("TMGNet.OnApplicationPause {}", Spelled(paused)));
}

void TMGNet::OnFocusChanged(bool focused) {
  InternalLog(DebugLevel::Notice, fmt::format("TMGNet.OnApplicationFocus {}", Spelled(focused)));
}

bool TMGNet::IsApplicationPaused() const { return gameThread->applicationIsPaused; }

int TMGNet::GetCurrentTimeInMs() const {
  // An int of milliseconds lasts about 24.8 days (2,147,483,647 / 86,400,000).
  return int(DateTime::UtcNow().MillisecondsSinceYear1() - startTime.MillisecondsSinceYear1());
}

void TMGNet::VerifyValid() const {
  // It only logs. Callers such as AddSession carry on with their work afterwards.
  if (isDestroyed) InternalLogError("TMGNet.VerifyValid: not valid");
}

void TMGNet::RunOnGameThread(std::function<void()> action) { gameThread->Add(std::move(action)); }

void TMGNet::RunGameThreadActions() {
  // Takes one action at a time until the queue is empty, so an action queued by another one runs
  // in the same frame.
  while (const auto next = gameThread->Take()) {
    // Set before each action, so that IsExecutingGameActionFromPaused answers for the one now
    // running; the reset after the loop covers code outside the queue.
    executingGameActionFromPaused = next->inPaused;
    next->action();
  }
  executingGameActionFromPaused = false;
}

// Sessions.

int TMGNet::GetSessionsCount() const {
  VerifyValid();
  return int(sessions.size());
}

std::shared_ptr<NetSession> TMGNet::GetSessionAtIndex(int idx) const {
  // With no sessions even index 0 is invalid: it is logged and gives null, which callers must
  // expect.
  if (idx >= 0 && idx < GetSessionsCount()) return sessions[idx];
  InternalLogError(fmt::format("TMGNet.GetSessionAtIndex: invalid index {}", idx));
  return nullptr;
}

void TMGNet::AddSession(std::shared_ptr<NetSession> session) {
  VerifyValid();
  sessions.push_back(std::move(session));
}

void TMGNet::RemoveSession(const NetSession& session) {
  VerifyValid();
  // Matches by address, not by content. The list's pointer may be the last one, so a caller that
  // still needs the session afterwards must hold its own.
  if (std::erase_if(sessions, [&](const auto& listed) { return listed.get() == &session; }) == 0) {
    InternalLogError("TMGNet.RemoveSession: not found session on sessions list");
  }
}

// Packets.

void TMGNet::OnEvent(uint8_t code, int sender, std::span<const uint8_t> payload) {
  // Sender 0 is replaced by the master's number, so handlers see a player. Without a known master
  // it stays 0.
  if (const auto master = sender == 0 ? rooms.MasterPlayer() : nullptr) sender = master->number;
  // Only the oldest awaited packet is compared, by type and bytes, and only if the local player is
  // the sender. With A and B awaited, the return of A removes A and makes B the next to match.
  const bool hasReturned = sender == rooms.LocalPlayer()->number && !awaitedReturns.empty() &&
                           awaitedReturns.front().first == code &&
                           std::ranges::equal(awaitedReturns.front().second, payload);
  // Removed before the handlers run; were it still listed when the connection drops,
  // ContinueMatchAlone would queue it for a second delivery.
  if (hasReturned) awaitedReturns.erase(awaitedReturns.begin());
  Deliver(code, sender, payload);
}

void TMGNet::ReceiveOffline(uint8_t packetType, std::span<const uint8_t> payload) {
  // The span lasts only for the call, so the bytes are copied.
  receiveOffline.emplace_back(packetType, std::vector(payload.begin(), payload.end()));
}

void TMGNet::AwaitReturn(uint8_t packetType, std::span<const uint8_t> payload) {
  awaitedReturns.emplace_back(packetType, std::vector(payload.begin(), payload.end()));
}

void TMGNet::DeliverOfflinePackets() {
  // Handlers may queue more packets while a batch is delivered. Exchanging the list for an empty
  // one keeps the batch intact, and the outer loop picks up the new ones in the same call.
  while (!receiveOffline.empty()) {
    // Offline packets count as sent by the local player of the first session. With no session the
    // sender is 0 and Deliver discards the packet.
    const auto local = sessions.empty() ? nullptr : sessions.front()->GetLocalPlayer();
    for (const auto& [packetType, payload] : std::exchange(receiveOffline, {})) {
      Deliver(packetType, local ? local->GetPlayerID() : 0, payload);
    }
  }
}

void TMGNet::Deliver(uint8_t packetType, int sender, std::span<const uint8_t> payload) {
  if (IsAnyDestroying() || sessions.empty()) return;
  // Pings are handled inside the sessions and go to each of them; everything else is raised as an
  // event for the first session alone.
  if (packetType == eMsg_PingRTT) {
    for (const auto& session : sessions) session->OnPingRTT(sender, payload);
  } else {
    // Keeps the session alive even if a handler removes it from the list.
    const std::shared_ptr<NetSession> first = sessions.front();
    receivePacket(*first, sender, packetType, payload);
  }
}

// The players of the room. Handlers may destroy sessions, so these walk copies of the list.

void TMGNet::OnPlayerEnteredRoom(const std::shared_ptr<RoomPlayer>& player) {
  Log(fmt::format("RoomsWrapper: OnPlayerEnteredRoom {} {}", player->userId, player->nickname));
  for (const auto& session : std::vector(sessions)) {
    // The session hears of the player before the handlers of playerJoined do.
    session->OnAddPlayer(player);
    playerJoined(*session, player->number);
  }
}

void TMGNet::OnPlayerLeftRoom(const std::shared_ptr<RoomPlayer>& player) {
  Log(fmt::format("RoomsWrapper: OnPlayerLeftRoom {} {}", player->userId, player->nickname));
  for (const auto& session : std::vector(sessions)) DropPlayer(*session, *player);
}

void TMGNet::DropPlayer(NetSession& session, const RoomPlayer& player) {
  session.OnRemovePlayer(player);
  // The cause is the same whether the player left the room or ContinueMatchAlone removes him.
  playerDisconnected(session, player.number, SessionDestroyCause::DestroyCalled);
}

void TMGNet::OnMasterClientSwitched(const std::shared_ptr<RoomPlayer>& newMaster) {
  Log("RoomsWrapper: OnMasterClientSwitched " + newMaster->nickname);
  MigrateHost(newMaster->number);
}

void TMGNet::MigrateHost(int newHostID) {
  for (const auto& session : std::vector(sessions)) {
    // A session that does not know the new host keeps its old one, and no hostMigrated is raised
    // for it.
    if (!session->GetPlayerByID(newHostID)) continue;
    session->OnHostMigrated(newHostID);
    hostMigrated(*session, newHostID);
  }
}

void TMGNet::OnRoomPropertiesUpdate(const RoomProperties&) { Log("RoomsWrapper: OnRoomPropertiesUpdate"); }

void TMGNet::OnPlayerPropertiesUpdate(const std::shared_ptr<RoomPlayer>& player, const RoomProperties&) {
  Log("RoomsWrapper: OnPlayerPropertiesUpdate " + player->nickname);
}

// To the match, a lost connection looks as if everybody else had left.
void TMGNet::ContinueMatchAlone() {
  // Taken even when no match is running, so that packets of the old connection cannot be matched
  // against those of the next one.
  const Packets lost = std::exchange(awaitedReturns, {});
  MultiplayerGame* match = MultiplayerGame::instance;
  if (!match || !(match->IsLevelLoadingOrLoaded() || match->IsGameStarted())) return;
  const int localNum = match->localPlayerNum;
  // A copy, since handlers of the departures below may change the match's own list.
  const auto roster = match->players;
  match->disconnectedFromServer = true;
  // The local player becomes host before the others leave, the order that hostMigrated promises.
  // With players 1, 2 and 3, host 1 and local 3, the host moves to 3 first, then 1 and 2 are
  // dropped.
  if (!match->isServer) MigrateHost(localNum);
  for (const auto& other : roster) {
    if (other->networkNum == localNum) continue;
    for (const auto& session : std::vector(sessions)) {
      if (const auto player = session->GetPlayerByID(other->networkNum))
        DropPlayer(*session, *player->GetRoomsPlayer());
    }
  }
  // The lost packets go ahead of those already queued and keep their own order.
  // DeliverOfflinePackets then hands them out as if the relay had returned them.
  receiveOffline.insert(receiveOffline.begin(), lost.begin(), lost.end());
}

// The global chat.

void TMGNet::ConnectToChatRoom(int port, uint32_t playerID, const std::string& playerName,
                               OnChatCount changedPlayersCallback, OnChatLine chatCallback) {
  DisconnectFromChat();
  // The task shares ownership of the queue, so the queue lasts as long as the task needs it.
  chatTask = std::make_shared<NetChatRoomTask>(port, playerID, playerName, std::move(changedPlayersCallback),
                                               std::move(chatCallback), gameThread);
}

void TMGNet::DisconnectFromChat() { chatTask.reset(); }

void TMGNet::SendTextToChatRoom(const std::string& chat) {
  // Without a chat connection the text is dropped silently.
  if (chatTask) chatTask->Send(chat);
}

// The log.

void TMGNet::Log(DebugLevel level, const std::string& text) {
  // A higher level means more detail: whatever lies above the configured level is dropped.
  if (level > NetConfig::debugLevel) return;
  if (NetConfig::outputToDefaultLog) ::Log::Write(::Log::Level::info, text);
  RaiseCustomLog(level, text);
}

void TMGNet::LogError(const std::string& text) {
  // Errors ignore outputToDefaultLog; only the level None silences them.
  if (NetConfig::debugLevel == DebugLevel::None) return;
  RaiseCustomLog(DebugLevel::Errors, text);
  ::Log::Write(::Log::Level::error, text);
}

void TMGNet::InternalLog(DebugLevel level, const std::string& text) {
  // Needs its own switch as well as the level filter in Log. InternalLogError goes through
  // LogError and does not depend on that switch.
  if (NetConfig::debugInternalLog) Log(level, "#Tidemar " + text);
}
