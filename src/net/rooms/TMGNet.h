#pragma once

#include "engine/Engine.h"
#include "engine/services/rooms/RoomsClient.h"
#include "net/NetConfig.h"
#include "net/rooms/NetEvent.h"
#include "net/rooms/SessionDestroyCause.h"

class GameThreadQueue;
class NetChatRoomTask;
class NetSession;
class NetSessionInfo;

/// Why a room could not be made or joined, or the room list not be reached.
ENUM(NetError, None, Other, Disconnected, MaxCcuReached, FailedCreateRoom, FailedCreateRoomNameAlreadyExist,
     FailedJoinRoom, FailedJoinRoomNotExist, FailedJoinRoomFull, FailedJoinSearchLobby);

/// The networking singleton. It exists only while multiplayer runs, across scenes: it connects to the rooms service,
/// makes and joins rooms, turns the service's news into events, and keeps the connection to the global chat.
///
/// It is what updates `RoomsClient::Shared()`, so any `RoomsListener` hears its news inside this object's `Update`.
class TMGNet : public Component, private RoomsListener {
public:
  using Error = NetError;
  using OnSuccess = std::function<void(bool secondaryServer)>;
  using OnFailure = std::function<void(bool secondaryServer, Error error, const std::string& extMessage)>;
  using OnChatCount = std::function<void(int port, int count)>;
  using OnChatLine =
      std::function<void(int port, uint32_t playerId, const std::string& playerName, const std::string& chat)>;

  /// Packet types from `eMsg_Last` on are the game's.
  enum NetMessage : uint8_t { eMsg_PingRTT = 1, eMsg_Last };

  static inline const std::string key_config_ = "CFG";
  static inline const std::string key_config0 = "CFG0";
  static inline const std::string key_config1 = "CFG1";

  static inline Ref<TMGNet> instance;

  // Events: `net->playerJoined.Add(this, &Match::OnPlayerJoined)`. The first three are silent when quitting.

  NetEvent<> destroyingNetworking;
  NetEvent<> destroyedNetworking;
  NetEvent<NetSession&, SessionDestroyCause, int /*customParam*/> destroyedSession;
  NetEvent<DebugLevel, const std::string&> customLog;
  /// The relay vouches for the sender. The bytes last only for the call.
  NetEvent<NetSession&, int /*sender*/, uint8_t /*packetType*/, std::span<const uint8_t>> receivePacket;
  /// Comes before the old host's departure.
  NetEvent<NetSession&, int /*newHostID*/> hostMigrated;
  NetEvent<NetSession&, int /*playerID*/> playerJoined;
  /// Comes twice for each departure.
  NetEvent<NetSession&, int /*playerID*/, SessionDestroyCause> playerDisconnected;

  bool connecting = false;
  bool disconnecting = false;
  bool connectingSecondaryServer = false;
  /// True while an action that was queued during a pause of the application runs.
  bool executingGameActionFromPaused = false;

  // Life.

  /// False when there is one already, even one that is shutting down.
  static bool CreateInstance(bool dontDestroyOnLoad);
  /// Leaves the room now, and destroys itself at its next `Update`.
  void GracefulDestroy();
  void Destroy();
  bool IsGracefulDestroying() const { return isGracefulDestroying; }
  bool IsDestroying() const { return isDestroying; }
  bool IsDestroyed() const { return isDestroyed; }
  bool IsAnyDestroying() const { return isGracefulDestroying || isDestroying || isDestroyed; }
  bool IsApplicationQuiting() const { return applicationIsQuiting; }
  bool IsApplicationPaused() const;
  bool IsExecutingGameActionFromPaused() const { return executingGameActionFromPaused; }
  /// Since this object was made.
  int GetCurrentTimeInMs() const;
  void RunOnGameThread(std::function<void()> action);

  // Rooms. A request connects when it has to, and ends in one of its callbacks, which may be empty, unless a newer
  // one of its kind or `DisconnectFromServer` drops it.

  std::shared_ptr<NetSession> CreateSession(const NetSessionInfo& sessionParams, OnSuccess onCreated,
                                            OnFailure onFailed);
  std::shared_ptr<NetSession> JoinSession(bool secondaryServer, const std::string& name, OnSuccess onJoined,
                                          OnFailure onFailed);
  /// The room lists then come to every `RoomsListener`.
  void JoinToSearchLobby(bool secondaryServer, OnSuccess onJoined = {}, OnFailure onFailed = {});
  void LeaveSearchLobby();
  void LeaveRoomAndDisconnect();
  /// Publishes the room property "CFG" + `idx`; only the host can.
  void UpdateCustomParams(int idx, const std::string& val);

  int GetSessionsCount() const;
  std::shared_ptr<NetSession> GetSessionAtIndex(int idx) const;
  void AddSession(std::shared_ptr<NetSession> session);
  void RemoveSession(const NetSession& session);
  /// Delivers a packet to the local player at the next `Update`.
  void ReceiveOffline(uint8_t packetType, std::span<const uint8_t> payload);
  /// Notes a packet that the relay is to send back to the local player. A match that goes on without the relay gets it
  /// all the same.
  void AwaitReturn(uint8_t packetType, std::span<const uint8_t> payload);

  // The connection, and region codes (empty for none).

  void ConnectToServer(bool secondaryServer, std::string toServer = "");
  void DisconnectFromServer();
  bool IsConnectingSecondaryServer() const { return connectingSecondaryServer; }
  bool IsDisconnecting() const { return disconnecting; }
  /// The player's own choice, forgotten once it is no longer on offer.
  static std::string GetFixedServer();
  static void SetFixedServer(const std::string& region);
  static std::string GetCurrentBestServer();
  static std::string GetPrimaryServer();
  static std::string GetSecondaryServer();

  // The global chat, one room at a time. The callbacks run on the game thread, and never after a disconnect.

  void ConnectToChatRoom(int port, uint32_t playerID, const std::string& playerName, OnChatCount changedPlayersCallback,
                         OnChatLine chatCallback);
  void DisconnectFromChat();
  void SendTextToChatRoom(const std::string& chat);

  // The library's log, filtered by `NetConfig`. For the game thread.

  static void Log(DebugLevel level, const std::string& text);
  static void Log(const std::string& text) { Log(DebugLevel::Notice, text); }
  static void LogError(const std::string& text);
  static void InternalLog(DebugLevel level, const std::string& text);
  static void InternalLogError(const std::string& text) { LogError("#Tidemar ERROR " + text); }

private:
  /// The callbacks of a pending request. Answering it empties it first, so that a callback may ask again.
  struct Request {
    OnSuccess succeeded;
    OnFailure failed;

    bool IsPending() const { return succeeded || failed; }
    void Succeed(bool secondaryServer);
    void Fail(bool secondaryServer, Error error, const std::string& extMessage);
  };

  void OnCreated() override;
  void Update() override;
  void OnDestroyed() override;
  void OnQuitting() override;
  void OnPauseChanged(bool paused) override;
  void OnFocusChanged(bool focused) override;

  void VerifyValid() const;
  void GracefulDestroySessions();
  void RunGameThreadActions();
  void DeliverOfflinePackets();
  void Deliver(uint8_t packetType, int sender, std::span<const uint8_t> payload);
  void MigrateHost(int newHostID);
  void DropPlayer(NetSession& session, const RoomPlayer& player);
  void ContinueMatchAlone();

  bool ConnectUsingSettings(const std::string& server);
  static void ResetLocalPlayerProperties();
  static void UpdateLocalPlayerProperties();
  Task AwaitConnection(Request* pending, Request request, bool secondaryServer);
  Task CreateRoomYielded(int maxPlayers, RoomProperties properties, Request request);
  Task JoinRoomYielded(bool secondaryServer, std::string name, Request request);
  Task JoinToSearchLobbyYielded(bool secondaryServer, Request request);
  Task LeaveRoomAndDisconnectYielded();

  void OnConnectedToMaster() override;
  void OnDisconnected(DisconnectCause cause) override;
  void OnJoinedLobby() override;
  void OnLeftLobby() override;
  void OnCreatedRoom() override;
  void OnCreateRoomFailed(RoomRefusal refusal, const std::string& message) override;
  void OnJoinedRoom() override;
  void OnJoinRoomFailed(RoomRefusal refusal, const std::string& message) override;
  void OnPlayerEnteredRoom(const std::shared_ptr<RoomPlayer>& player) override;
  void OnPlayerLeftRoom(const std::shared_ptr<RoomPlayer>& player) override;
  void OnMasterClientSwitched(const std::shared_ptr<RoomPlayer>& newMaster) override;
  void OnRoomPropertiesUpdate(const RoomProperties& changed) override;
  void OnPlayerPropertiesUpdate(const std::shared_ptr<RoomPlayer>& player, const RoomProperties& changed) override;
  void OnEvent(uint8_t code, int sender, std::span<const uint8_t> payload) override;

  RoomsClient& rooms = RoomsClient::Shared();
  bool isGracefulDestroying = false;
  bool isDestroying = false;
  bool isDestroyed = false;
  bool applicationIsQuiting = false;
  DateTime startTime = DateTime::UtcNow();

  Request createRequest;
  Request joinRequest;
  Request lobbyRequest;
  std::vector<std::shared_ptr<NetSession>> sessions;  ///< In practice one.
  using Packets = std::vector<std::pair<uint8_t, std::vector<uint8_t>>>;
  Packets receiveOffline;
  Packets awaitedReturns;
  std::shared_ptr<GameThreadQueue> gameThread;
  std::shared_ptr<NetChatRoomTask> chatTask;
};
