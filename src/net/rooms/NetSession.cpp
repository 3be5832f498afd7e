/*
 * Keeps the players of one room and sends them packets over a list of channels. `CreateSession` or
 * `JoinSession` comes first, since it registers the built-in channels that sending looks up; the
 * player list then follows the relay's room. A send turns its targets into player numbers, finds
 * the channel and passes both on, and the ping that measures round trips takes the same path.
 * `Destroy` empties the session and detaches it from `TMGNet`, after which checked calls log an
 * error but still go on.
 */
#include "net/rooms/NetSession.h"

#include "net/rooms/TMGNet.h"

namespace {

/// A peer's claim beyond this is not a round trip.
constexpr int kLongestRoundTripMs = 60'000;

bool Selects(SendTarget target, const NetPlayer& player) {
  switch (target) {
    case SendTarget::All: return true;
    case SendTarget::Others: return player.IsRemote();
    case SendTarget::Clients: return player.IsClient();
    case SendTarget::Server: return player.IsServer();
    case SendTarget::Self: return player.IsLocal();
  }
  return false;
}

template <class Test>
std::shared_ptr<NetPlayer> FindIn(const std::vector<std::shared_ptr<NetPlayer>>& players, Test test) {
  const auto found = std::ranges::find_if(players, test);
  return found == players.end() ? nullptr : *found;
}

bool RefuseChannel(const std::string& reason) {
  TMGNet::InternalLogError("NetSession.RegisterSessionChannel: " + reason);
  return false;
}

}  // namespace

void NetSession::CreateSession() { Begin(true, "NetSession.CreateSession: created session"); }

void NetSession::JoinSession() { Begin(false, "NetSession.JoinSession: started joining to host"); }

void NetSession::Begin(bool asServer, const char* notice) {
  VerifyValid();
  isServer = asServer;
  SetupInternalChannels();
  TMGNet::InternalLog(DebugLevel::Notice, notice);
  // Counts as a ping just sent, so the first real one waits a full interval.
  lastPingSendTime = Time::Real();
}

void NetSession::VerifyValid() const {
  if (isDestroyed) TMGNet::InternalLogError("NetSession.VerifyValid: not valid");
}

void NetSession::GracefulDestroy(SessionDestroyCause cause) {
  if (isDestroying) return;
  TMGNet::InternalLog(DebugLevel::Notice, "NetSession.GracefulDestroy");
  Destroy(cause);
}

void NetSession::Destroy(SessionDestroyCause cause, int customParam) {
  if (isDestroying) return;
  // Everybody lets go of this session on the way.
  const std::shared_ptr<NetSession> self = shared_from_this();
  TMGNet::InternalLog(DebugLevel::Notice, "NetSession.Destroy");
  // Set before the players go, so that `RemovePlayer` does not announce each of them as
  // disconnected and a nested `Destroy` returns at once.
  isDestroying = true;
  // Walks a copy, because destroying a player erases him from `players`. The highest number goes
  // first.
  for (const auto& player : PlayerList(players.rbegin(), players.rend())) player->Destroy(cause);
  channels.clear();
  if (TMGNet* net = TMGNet::instance) {
    net->RemoveSession(*this);
    net->DisconnectFromServer();
    if (!net->IsApplicationQuiting()) net->destroyedSession(*this, cause, customParam);
  }
  // Comes last, so that handlers of `destroyedSession` can still query the session without logging
  // an error.
  isDestroyed = true;
}

// Players.

const NetSession::PlayerList& NetSession::Players() const {
  VerifyValid();
  return players;
}

bool NetSession::IsServer() const {
  VerifyValid();
  return isServer;
}

std::vector<uint32_t> NetSession::GetPlayersAccountsUIDs() const {
  std::vector<uint32_t> accounts;
  for (const auto& player : Players()) accounts.push_back(player->GetPlayerAccountUID());
  return accounts;
}

std::shared_ptr<NetPlayer> NetSession::GetPlayerByID(int ID) const {
  return FindIn(Players(), [ID](const auto& player) { return player->GetPlayerID() == ID; });
}

std::shared_ptr<NetPlayer> NetSession::GetLocalPlayer() const { return FindIn(Players(), &NetPlayer::IsLocal); }

std::shared_ptr<NetPlayer> NetSession::GetServerPlayer() const { return FindIn(Players(), &NetPlayer::IsServer); }

int NetSession::GetPlayerRTTByID(int ID) const {
  const std::shared_ptr<NetPlayer> player = GetPlayerByID(ID);
  return player ? player->GetRTT() : 0;
}

void NetSession::DisableNewPlayers() {
  VerifyValid();
  RoomsClient::Shared().SetRoomAccess(false, false);
}

void NetSession::ExpelPlayer(int ID) { RoomsClient::Shared().ExpelPlayer(ID); }

void NetSession::FillPlayersFromRoom() {
  players.clear();
  for (const auto& [number, member] : RoomsClient::Shared().Players()) OnAddPlayer(member);
}

void NetSession::OnAddPlayer(const std::shared_ptr<RoomPlayer>& member) {
  // Inserting by number keeps the list ascending whatever the order of arrival: 3 joining 1 and 4
  // goes between them.
  players.insert(std::ranges::upper_bound(players, member->number, {}, &NetPlayer::GetPlayerID),
                 std::make_shared<NetPlayer>(*this, member));
}

void NetSession::OnRemovePlayer(const RoomPlayer& member) {
  // The pointer held here keeps the player alive while `RemovePlayer` drops the list's reference.
  if (const auto player = GetPlayerByID(member.number)) RemovePlayer(*player, SessionDestroyCause::DestroyCalled);
}

void NetSession::RemovePlayer(const NetPlayer& player, SessionDestroyCause cause) {
  // Copied first, so that nothing after the erase has to touch the player.
  const int number = player.GetPlayerID();
  if (std::erase_if(players, [&](const auto& listed) { return listed.get() == &player; }) > 0) {
    removedPlayers.insert(number);
  } else {
    TMGNet::InternalLogError(
        fmt::format("NetSession.RemovePlayer: not found player on players list playerID={}", number));
  }
  TMGNet* net = TMGNet::instance;
  if (net && !net->IsDestroying() && !IsAnyDestroying()) net->playerDisconnected(*this, number, cause);
}

void NetSession::OnHostMigrated(int newHostID) {
  const std::shared_ptr<NetPlayer> local = GetLocalPlayer();
  // Without a local player in the list this session does not count as the host. The players' own
  // flags change below, which redirects the `Server` and `Clients` targets to match.
  isServer = local && local->GetPlayerID() == newHostID;
  for (const auto& player : players) player->OnHostMigrated(newHostID);
}

// The ping carries the sender's round trip to the relay; with the receiver's own it makes the one between the two.

void NetSession::Step() {
  const RoomsClient& rooms = RoomsClient::Shared();
  // The interval is in milliseconds and the clock in seconds. Outside a room the time of the last
  // ping stays as it is, so a ping that fell due meanwhile goes out on the first step inside one.
  if (!rooms.CurrentRoom() || Time::Real() - lastPingSendTime <= NetConfig::sendPingIntervalMs / 1000.0f) return;
  lastPingSendTime = Time::Real();
  // The payload only views this buffer, so it must not be written again until `Send` returns.
  streamWrite.ClearWrite(rooms.RoundTripMilliseconds());
  Send(SendTarget::Others, channelIDSessionUnreliable, TMGNet::eMsg_PingRTT, streamWrite);
}

void NetSession::OnPingRTT(int fromPlayerID, NetBytes payload) {
  // Clamped before it enters the mean: a claim of 90000 counts as 60000, and a negative or missing
  // one as 0. With 60 claimed and 40 of our own, the probe is 100.
  const int theirs = std::clamp(NetByteStream(payload).Read<int>(), 0, kLongestRoundTripMs);
  // A ping may arrive from somebody who is no longer listed; it is dropped.
  if (const auto player = GetPlayerByID(fromPlayerID)) {
    player->AddRTTProbe(theirs + RoomsClient::Shared().RoundTripMilliseconds());
  }
}

// Sending.

void NetSession::SendR(const Targets& targets, uint8_t packetType, Payload data) {
  Send(targets, channelIDCustomReliable, packetType, data);
}

void NetSession::SendUO(const Targets& targets, uint8_t packetType, Payload data) {
  Send(targets, channelIDCustomUnreliableOrdered, packetType, data);
}

void NetSession::SendU(const Targets& targets, uint8_t packetType, Payload data) {
  Send(targets, channelIDCustomUnreliable, packetType, data);
}

void NetSession::Send(const Targets& targets, int8_t channelID, uint8_t packetType, Payload data) {
  const std::vector<int> numbers = Resolve(targets);
  const NetChannel* channel = GetNetworkChannel(channelID);
  if (!channel) return TMGNet::InternalLogError(fmt::format("NetSession.Send: channelID={} not found", channelID));
  for (const int number : numbers) {
    // An unknown number is logged but stays among the numbers handed to the channel.
    if (GetPlayerByID(number)) continue;
    TMGNet::InternalLogError(fmt::format("NetSession.Send: not found playerID={} pType={}", number, packetType));
  }
  // `Others` in a room of one resolves to nobody, and then the channel is not used at all.
  if (!numbers.empty()) channel->Send(*this, numbers, packetType, data.bytes);
}

std::vector<int> NetSession::Resolve(const Targets& targets) const {
  if (const SendTarget* target = std::get_if<SendTarget>(&targets)) return GetPlayersIDFromTarget(*target);
  if (const int* number = std::get_if<int>(&targets)) return {*number};
  // The two other alternatives are ruled out above, so this `get` finds its list.
  return std::get<std::vector<int>>(targets);
}

std::vector<int> NetSession::GetPlayersIDFromTarget(SendTarget target) const {
  std::vector<int> numbers;
  for (const auto& player : Players()) {
    if (Selects(target, *player)) numbers.push_back(player->GetPlayerID());
  }
  return numbers;
}

// Channels.

void NetSession::SetupInternalChannels() {
  using enum NetworkChannelType;
  // The priorities, not the order of these calls, arrange the list: 100, 5, 4, 3, 1, 0, which is
  // ids -1, -4, -5, -6, -2, -3.
  RegisterSessionChannelInternal(channelIDSessionReliable, Reliable, 100);
  RegisterSessionChannelInternal(channelIDSessionUnreliableOrdered, OrderedUnreliable, 1);
  RegisterSessionChannelInternal(channelIDSessionUnreliable, Unreliable, 0);
  RegisterSessionChannelInternal(channelIDCustomReliable, Reliable, 5);
  RegisterSessionChannelInternal(channelIDCustomUnreliableOrdered, OrderedUnreliable, 4);
  RegisterSessionChannelInternal(channelIDCustomUnreliable, Unreliable, 3);
}

bool NetSession::RegisterSessionChannel(int8_t id, NetworkChannelType type, int priority) {
  if (!IsServer()) return RefuseChannel("only server requires to register custom channels");
  // The built-in channels have negative ids, so a custom one cannot collide with them. They skip
  // these checks by calling `RegisterSessionChannelInternal` directly, which a joining client
  // needs as well.
  if (id <= 0) return RefuseChannel("only possitive values are allowed as id's for custom channels");
  TMGNet::InternalLog(DebugLevel::Notice, fmt::format("NetSession.RegisterSessionChannel: id={} type={} priority={}",
                                                      id, EnumName(type), priority));
  return RegisterSessionChannelInternal(id, type, priority);
}

bool NetSession::RegisterSessionChannelInternal(int8_t id, NetworkChannelType type, int priority) {
  if (GetNetworkChannel(id)) return RefuseChannel(fmt::format("channelID={} already exist", id));
  // Equal priorities keep their order of registration: a custom channel of priority 4 lands behind
  // the built-in 4 and ahead of the 3.
  channels.insert(std::ranges::upper_bound(channels, priority, std::greater(), &NetChannel::channelPriority),
                  NetChannel{id, type, priority});
  return true;
}

// The pointer leads into `channels`, so do not keep it across a registration or `Destroy`. An
// unknown id gives null.
const NetChannel* NetSession::GetNetworkChannel(int8_t id) const {
  const auto found = std::ranges::find(channels, id, &NetChannel::channelID);
  return found == channels.end() ? nullptr : &*found;
}
