#pragma once

#include "net/packets/NetSerializable.h"
#include "net/rooms/SessionDestroyCause.h"

class NetSession;
struct RoomPlayer;

/// One member of a room: who the relay says he is, and how long a packet takes to him and back.
class NetPlayer final : public NetSerializable {
public:
  NetPlayer() = default;
  NetPlayer(NetSession& session, std::shared_ptr<RoomPlayer> player);

  /// His number in the room.
  int GetPlayerID() const { return playerID; }
  const std::string& GetName() const { return name; }
  /// Proved by the server, unlike anything in a packet.
  uint32_t GetPlayerAccountUID() const { return playerAccountUID; }
  uint32_t GetPlayerClanId() const { return playerClanId; }
  const std::string& GetPlayerClanTag() const { return playerClanTag; }
  const std::vector<std::string>& GetCustomParams() const { return customParams; }
  const std::shared_ptr<RoomPlayer>& GetRoomsPlayer() const { return player; }

  bool IsServer() const;
  bool IsClient() const { return !IsServer(); }
  bool IsLocal() const;
  bool IsRemote() const { return !IsLocal(); }
  void OnHostMigrated(int newHostID) { isServer = newHostID == playerID; }

  /// Milliseconds: the mean of the last probes.
  int GetRTT() const;
  void AddRTTProbe(int rtt);

  /// Takes him out of his session.
  void Destroy(SessionDestroyCause cause);
  bool IsDestroying() const { return isDestroying; }
  bool IsDestroyed() const { return isDestroyed; }

private:
  void Serialize() override;
  void VerifyValid() const;

  std::weak_ptr<NetSession> session;
  std::shared_ptr<RoomPlayer> player;
  bool isDestroying = false;
  bool isDestroyed = false;

  int playerID = 0;
  bool isLocal = false;
  bool isServer = false;
  std::string name;
  uint32_t playerAccountUID = 0;
  uint32_t playerClanId = 0;
  std::string playerClanTag;
  std::vector<std::string> customParams;

  int currentRTT = 200;
  std::vector<int> rttProbes;
};
