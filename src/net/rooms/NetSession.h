#pragma once

#include <variant>

#include "net/rooms/NetChannel.h"
#include "net/rooms/NetPlayer.h"

/// `All` includes the sender, who gets his packet back in the same order as everybody else.
ENUM(SendTarget, All, Others, Clients, Server, Self);

/// The room that the local player is in: its players, who hosts it, and the sending of packets. `TMGNet` makes one
/// for each request to create or join a room; it has no players until the room is entered.
class NetSession : public std::enable_shared_from_this<NetSession> {
public:
  /// A set of players, one player's number, or several.
  using Targets = std::variant<SendTarget, int, std::vector<int>>;
  /// Nothing, bytes, or what has been written to a stream. It is copied at once.
  struct Payload {
    Payload() {}
    Payload(const NetByteStream& stream) : bytes(stream.GetData()) {}
    Payload(const std::vector<uint8_t>& array) : bytes(array) {}
    NetBytes bytes;
  };

  static constexpr int8_t channelIDSessionReliable = -1;
  static constexpr int8_t channelIDSessionUnreliableOrdered = -2;
  static constexpr int8_t channelIDSessionUnreliable = -3;
  static constexpr int8_t channelIDCustomReliable = -4;
  static constexpr int8_t channelIDCustomUnreliableOrdered = -5;
  static constexpr int8_t channelIDCustomUnreliable = -6;

  // Players. A search gives null when there is none.

  bool IsServer() const;
  bool IsClient() const { return !IsServer(); }
  int GetPlayersCount() const { return int(Players().size()); }
  /// Ascending.
  std::vector<int> GetPlayersIDs() const { return GetPlayersIDFromTarget(SendTarget::All); }
  std::vector<uint32_t> GetPlayersAccountsUIDs() const;
  std::shared_ptr<NetPlayer> GetPlayerByID(int ID) const;
  std::shared_ptr<NetPlayer> GetLocalPlayer() const;
  std::shared_ptr<NetPlayer> GetServerPlayer() const;
  /// Milliseconds; 0 for a stranger.
  int GetPlayerRTTByID(int ID) const;
  bool IsPlayerRemoved(int ID) const { return removedPlayers.contains(ID); }
  /// Closes the room and takes it off the list.
  void DisableNewPlayers();
  /// For the host, as a modified game would not leave when it is told to.
  void ExpelPlayer(int ID);

  // Sending: reliably, unreliably but in order, and unreliably.

  void SendR(const Targets& targets, uint8_t packetType, Payload data = {});
  void SendUO(const Targets& targets, uint8_t packetType, Payload data = {});
  void SendU(const Targets& targets, uint8_t packetType, Payload data = {});
  void Send(const Targets& targets, int8_t channelID, uint8_t packetType, Payload data = {});
  /// For the host only, and with a positive id.
  bool RegisterSessionChannel(int8_t id, NetworkChannelType type, int priority);
  const NetChannel* GetNetworkChannel(int8_t id) const;

  // The end, which also ends the connection.

  void Destroy(SessionDestroyCause cause = SessionDestroyCause::DestroyCalled, int customParam = 0);
  void GracefulDestroy(SessionDestroyCause cause = SessionDestroyCause::GracefulDestroyCalled);
  bool IsDestroying() const { return isDestroying; }
  bool IsDestroyed() const { return isDestroyed; }
  bool IsAnyDestroying() const { return isDestroying || isDestroyed; }

  // For `TMGNet`.

  void CreateSession();
  void JoinSession();
  void FillPlayersFromRoom();
  void OnAddPlayer(const std::shared_ptr<RoomPlayer>& member);
  void OnRemovePlayer(const RoomPlayer& member);
  void RemovePlayer(const NetPlayer& player, SessionDestroyCause cause);
  void OnHostMigrated(int newHostID);
  /// Sends the ping when it is due.
  void Step();
  void OnPingRTT(int fromPlayerID, NetBytes payload);

private:
  using PlayerList = std::vector<std::shared_ptr<NetPlayer>>;

  void Begin(bool asServer, const char* notice);
  void VerifyValid() const;
  const PlayerList& Players() const;
  std::vector<int> GetPlayersIDFromTarget(SendTarget target) const;
  std::vector<int> Resolve(const Targets& targets) const;
  void SetupInternalChannels();
  bool RegisterSessionChannelInternal(int8_t id, NetworkChannelType type, int priority);

  bool isDestroying = false;
  bool isDestroyed = false;
  bool isServer = false;
  PlayerList players;  ///< By number.
  std::set<int> removedPlayers;
  std::vector<NetChannel> channels;  ///< By falling priority.
  NetByteStream streamWrite;
  double lastPingSendTime = 0;
};
