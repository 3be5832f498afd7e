#pragma once

#include <functional>
#include <memory>
#include <span>

#include "engine/core/Enum.h"
#include "engine/services/HttpRequest.h"
#include "engine/services/rooms/RoomsWire.h"

class RoomsLink;

ENUM(DisconnectCause, ByClient, CannotConnect, Timeout, ByServer, InvalidAuthentication, InvalidRegion,
     IncompatibleServer, MaxCcuReached = 12);

/// One player of the current room. The client keeps it up to date for as long as the player stays.
struct RoomPlayer : RoomsWire::Member {
  bool isLocal = false;
  bool isMaster = false;
};

/// What the rooms service reports. Every call comes from inside `RoomsClient::Update`.
class RoomsListener {
public:
  virtual void OnConnectedToMaster() {}
  /// Ends every connection and every attempt at one, exactly once.
  virtual void OnDisconnected(DisconnectCause) {}

  virtual void OnJoinedLobby() {}
  /// Only after `LeaveLobby`; entering a room leaves the lobby silently.
  virtual void OnLeftLobby() {}
  /// All the rooms right after joining the lobby, and from then on those that changed.
  virtual void OnRoomListUpdate(const std::vector<RoomInfo>&) {}

  /// `OnJoinedRoom` follows.
  virtual void OnCreatedRoom() {}
  virtual void OnCreateRoomFailed(RoomRefusal, const std::string& /*message*/) {}
  virtual void OnJoinedRoom() {}
  virtual void OnJoinRoomFailed(RoomRefusal, const std::string& /*message*/) {}

  virtual void OnPlayerEnteredRoom(const std::shared_ptr<RoomPlayer>&) {}
  /// When the master leaves, `OnMasterClientSwitched` comes first. The player is gone from the room in both.
  virtual void OnPlayerLeftRoom(const std::shared_ptr<RoomPlayer>&) {}
  virtual void OnMasterClientSwitched(const std::shared_ptr<RoomPlayer>& /*newMaster*/) {}
  virtual void OnRoomPropertiesUpdate(const RoomProperties& /*changed*/) {}
  virtual void OnPlayerPropertiesUpdate(const std::shared_ptr<RoomPlayer>&, const RoomProperties& /*changed*/) {}
  /// The relay vouches for the sender's number.
  virtual void OnEvent(uint8_t /*code*/, int /*sender*/, std::span<const uint8_t> /*payload*/) {}

protected:
  ~RoomsListener() = default;
};

/// The game's end of the rooms service: a region's relay, its lobby, and one room. A thread of its own keeps the
/// connection alive through long frames; everything else happens on the caller's thread.
///
/// A request answers false when it cannot be made in the present state; its outcome goes to the listeners.
class RoomsClient {
public:
  struct Options {
    /// Only clients that agree on both of these meet.
    std::string applicationId, version;
    std::string nickname;
    /// A region's code, or empty for the best one.
    std::string region;
    /// Where to post `ticketForm` for the ticket that proves the user id, and for the list of regions.
    std::string ticketUrl;
    HttpFields ticketForm;
    /// "code=host:port;..." in place of the server's own list of regions.
    std::string servers;
  };

  struct Address {
    std::string host;
    int port = 0;
  };

  /// Lets a test lead the connection through a link of its own.
  static inline std::function<Address(const Address&)> detour;

  /// The game's client. It outlives scenes, so that a connection can finish closing.
  static RoomsClient& Shared();

  RoomsClient();
  ~RoomsClient();

  void AddListener(RoomsListener* listener);
  /// May be called from a listener.
  void RemoveListener(RoomsListener* listener);
  /// Calls the listeners. Once a frame.
  void Update();

  // The connection.

  bool Connect(Options options);
  /// What was sent before still arrives. `OnDisconnected` comes with the next `Update`.
  void Disconnect();
  /// For a game that goes to the background: the connection times out after so many seconds. No value lifts the limit.
  void LimitKeepAlive(std::optional<int> seconds);
  bool IsConnected() const { return state == State::connected; }
  /// Empty until connected.
  const std::string& Region() const { return region; }
  int RoundTripMilliseconds() const;
  int CountOfPlayers() const { return totals.players; }
  int CountOfRooms() const { return totals.rooms; }

  /// "code;milliseconds" of the region that last answered first, or empty. Kept in the preferences.
  static std::string BestRegionSummary();
  static void ForgetBestRegion();

  // The lobby and rooms.

  bool JoinLobby();
  bool LeaveLobby();
  bool InLobby() const { return inLobby; }
  /// The room is open and visible; of its properties the lobby sees those named in `lobbyKeys`.
  bool CreateRoom(int maxPlayers, RoomProperties properties, std::vector<std::string> lobbyKeys, std::string name = "");
  bool JoinRoom(std::string name);
  bool LeaveRoom();

  /// Null outside a room.
  const RoomInfo* CurrentRoom() const { return room ? &*room : nullptr; }
  /// By number, the local player among them.
  const std::map<int, std::shared_ptr<RoomPlayer>>& Players() const { return players; }
  /// Always there; its number is -1 outside a room.
  const std::shared_ptr<RoomPlayer>& LocalPlayer() const { return localPlayer; }
  std::shared_ptr<RoomPlayer> MasterPlayer() const;

  /// These three are for the master only.
  bool SetRoomAccess(bool open, bool visible);
  bool SetRoomProperties(const RoomProperties& changed);
  /// What was sent to him before still arrives.
  bool ExpelPlayer(int number);
  /// Works in any state, and is published when there is someone to tell.
  void SetLocalProperties(const RoomProperties& changed);
  /// To the players with these numbers, the sender too if it is listed. All see one order of a room's events.
  bool RaiseEvent(uint8_t code, std::span<const uint8_t> payload, std::vector<int> targets, bool reliable = true);

private:
  enum class State { idle, awaitingTicket, linking, greeting, connected, closing };

  void TakeTicket();
  void ReadLink();
  void Greet();
  void Close(DisconnectCause cause);
  void ExitRoom();
  bool Send(bool allowed, RoomsWire::Request request, bool reliable = true);
  template <class... Parameters, class... Values>
  void Tell(void (RoomsListener::*news)(Parameters...), const Values&... values);

  void Hear(const RoomsWire::Welcome& welcome);
  void Hear(const RoomsWire::Totals& newTotals);
  void Hear(const RoomsWire::JoinLobby&);
  void Hear(const RoomsWire::LeaveLobby&);
  void Hear(const RoomsWire::RoomList& list);
  void Hear(const RoomsWire::Joined& joined);
  void Hear(const RoomsWire::Refused& refused);
  void Hear(const RoomsWire::Leave&);
  void Hear(const RoomsWire::Entered& entered);
  void Hear(const RoomsWire::Departed& departed);
  void Hear(const RoomsWire::SetAccess& access);
  void Hear(const RoomsWire::SetRoomProperties& update);
  void Hear(const RoomsWire::SetPlayerProperties& update);
  void Hear(const RoomsWire::Event& event);

  std::vector<RoomsListener*> listeners;
  State state = State::idle;
  Options options;
  std::optional<HttpRequest> ticketRequest;
  double ticketDeadline = 0;
  std::string ticket;
  std::vector<std::string> candidateRegions;
  std::unique_ptr<RoomsLink> link;
  DisconnectCause closingCause = DisconnectCause::ByClient;

  std::string region;
  RoomsWire::Totals totals;
  bool inLobby = false;
  std::optional<RoomInfo> room;
  std::map<int, std::shared_ptr<RoomPlayer>> players;
  std::shared_ptr<RoomPlayer> localPlayer;
};
