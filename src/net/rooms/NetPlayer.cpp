/*
 * Copies a member's data out of the relay's record, averages his round-trip probes and takes him
 * out of his session. The checked getters log an error once he is destroyed, but still return the
 * value.
 */
#include "net/rooms/NetPlayer.h"

#include <numeric>

#include "net/ParseId.h"
#include "net/rooms/NetSession.h"
#include "net/rooms/PlayerExtension.h"
#include "net/rooms/TMGNet.h"

// Members are initialised in the order the header declares them, so `player` must stay declared
// ahead of the fields read through it; `member` has been moved from by then.
NetPlayer::NetPlayer(NetSession& inSession, std::shared_ptr<RoomPlayer> member)
    : session(inSession.weak_from_this()),
      player(std::move(member)),
      playerID(player->number),
      isLocal(player->isLocal),
      isServer(player->isMaster),
      name(player->nickname),
      playerAccountUID(ParseId(player->userId).value_or(0)),
      playerClanId(PlayerExtension::GetClanId(*player)),
      playerClanTag(PlayerExtension::GetClanTag(*player)),
      customParams(PlayerExtension::GetCustomParams(*player)) {}

bool NetPlayer::IsServer() const {
  VerifyValid();
  return isServer;
}

bool NetPlayer::IsLocal() const {
  VerifyValid();
  return isLocal;
}

int NetPlayer::GetRTT() const {
  VerifyValid();
  return currentRTT;
}

void NetPlayer::AddRTTProbe(int rtt) {
  VerifyValid();
  rttProbes.push_back(rtt);
  if (std::ssize(rttProbes) > NetConfig::playerRTTProbesCount) rttProbes.erase(rttProbes.begin());
  // The starting value of 200 is not among the probes, so a first probe of 80 gives 80 and a
  // second of 121 gives 201 / 2 = 100.
  currentRTT = int(std::accumulate(rttProbes.begin(), rttProbes.end(), int64_t(0)) / std::ssize(rttProbes));
  TMGNet::InternalLog(DebugLevel::AllInternal, fmt::format("NetPlayer RTT={}", currentRTT));
}

void NetPlayer::Destroy(SessionDestroyCause cause) {
  if (isDestroying) return;
  isDestroying = true;
  TMGNet::InternalLog(DebugLevel::Notice,
                      fmt::format("NetPlayer.Destroy: playerID={} cause={}", playerID, EnumName(cause)));
  // The session may hold the last reference to this player.
  const std::shared_ptr<NetSession> owner = session.lock();
  // Looked up before `RemovePlayer` takes him off the list, and held to the end so that
  // `isDestroyed` is set on a living object.
  const std::shared_ptr<NetPlayer> self = owner ? owner->GetPlayerByID(playerID) : nullptr;
  if (owner) owner->RemovePlayer(*this, cause);
  isDestroyed = true;
}

void NetPlayer::Serialize() {
  Serialized(playerID, isServer, name, playerAccountUID, playerClanId, playerClanTag, customParams);
}

void NetPlayer::VerifyValid() const {
  if (isDestroyed) TMGNet::InternalLogError("NetPlayer.VerifyValid: not valid");
}
