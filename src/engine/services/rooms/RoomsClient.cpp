/*
 * Takes a connection from a posted ticket request through a link and a greeting to the connected
 * state, and from then on mirrors the relay's view of the room and its players. `Update` drives
 * it: it collects the ticket, passes the link's news to the `Hear` overloads, which change the
 * mirror and then tell the listeners, and at the end reports a closing. Requests leave through
 * `Send`, and most take effect here only when the relay's notice is heard. `Connect` is accepted
 * only when idle, so after a `Close` the closing has to be reported first.
 */
#include "engine/services/rooms/RoomsClient.h"

#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Str.h"
#include "engine/core/Time.h"
#include "engine/services/Prefs.h"
#include "engine/services/rooms/RoomsLink.h"

namespace {

using RoomsWire::Farewell;

constexpr const char* kBestRegionKey = "RoomsBestRegion";
constexpr double kTicketTimeoutSeconds = 10;

// Cuts at the opening tag and keeps what follows up to the next '<'. With the name "A",
// "<A>xy</A>" leaves "xy</A>" and gives "xy"; a missing tag gives an empty string.
std::string Block(const std::string& reply, const std::string& name) {
  const std::vector<std::string> parts = Str::Split(reply, "<" + name + ">");
  return parts.size() < 2 ? "" : parts[1].substr(0, parts[1].find('<'));
}

// The scheme is the first word and the host the second, so the url has to begin with its scheme.
std::string HostOf(const std::string& url) {
  const std::vector<std::string> words = Str::Words(url, "/:");
  return words.size() > 1 ? words[1] : "";
}

/// From "code=host:port;...", where an empty host is the web server's own.
std::map<std::string, RoomsClient::Address> ReadRegions(const std::string& list, const std::string& webHost) {
  std::map<std::string, RoomsClient::Address> regions;
  for (const std::string& entry : Str::Words(list, "; ")) {
    const size_t equals = entry.find('='), colon = entry.rfind(':');
    // One test drops two kinds of bad entry: without a '=' `equals` is npos, which is greater than
    // any position. In "eu=:7000" `equals` is 2 and `colon` 3, so the host is empty and `webHost`
    // stands in.
    if (colon == entry.npos || equals > colon) continue;
    const std::string host = entry.substr(equals + 1, colon - equals - 1);
    regions[entry.substr(0, equals)] = {host.empty() ? webHost : host,
                                        Str::ParseInt(entry.substr(colon + 1)).value_or(0)};
  }
  return regions;
}

DisconnectCause CauseOf(Farewell farewell, bool wasLinked) {
  switch (farewell) {
    // Silence before a relay answered means that it was never reached; afterwards it means that
    // the connection was lost.
    case Farewell::silence: return wasLinked ? DisconnectCause::Timeout : DisconnectCause::CannotConnect;
    case Farewell::badTicket: return DisconnectCause::InvalidAuthentication;
    case Farewell::serverFull: return DisconnectCause::MaxCcuReached;
    case Farewell::wrongProtocol: return DisconnectCause::IncompatibleServer;
    default: return DisconnectCause::ByServer;
  }
}

std::string Explain(RoomRefusal refusal) {
  switch (refusal) {
    case RoomRefusal::doesNotExist: return "The room does not exist";
    case RoomRefusal::closed: return "The room is closed";
    case RoomRefusal::full: return "The room is full";
    case RoomRefusal::nameExists: return "A room of that name exists";
    default: return "The request is not allowed";
  }
}

}  // namespace

RoomsClient& RoomsClient::Shared() {
  static RoomsClient client;
  return client;
}

// `ExitRoom` also makes the first local player, so the other methods can use `localPlayer` without
// a null test.
RoomsClient::RoomsClient() { ExitRoom(); }
// Defined here because the header only declares `RoomsLink`, and destroying the `unique_ptr` needs
// the whole type.
RoomsClient::~RoomsClient() = default;

void RoomsClient::AddListener(RoomsListener* listener) {
  if (std::ranges::find(listeners, listener) == listeners.end()) listeners.push_back(listener);
}

void RoomsClient::RemoveListener(RoomsListener* listener) { std::erase(listeners, listener); }

// Walks a copy, since a listener may add or remove listeners while it is being told. The live list
// is asked again before each call, so one removed during the round, and perhaps destroyed, is not
// called. One added during the round first hears the next news.
template <class... Parameters, class... Values>
void RoomsClient::Tell(void (RoomsListener::*news)(Parameters...), const Values&... values) {
  for (RoomsListener* listener : std::vector(listeners)) {
    if (std::ranges::find(listeners, listener) != listeners.end()) (listener->*news)(values...);
  }
}

void RoomsClient::Update() {
  if (state == State::awaitingTicket) {
    if (Time::Real() > ticketDeadline) ticketRequest->Cancel();
    if (ticketRequest->IsDone()) TakeTicket();
  }
  ReadLink();
  if (state == State::closing) {
    // Everything is back to idle before the listeners hear of it, so one of them may call
    // `Connect` from inside `OnDisconnected`.
    state = State::idle;
    region.clear();
    inLobby = false;
    ExitRoom();
    Tell(&RoomsListener::OnDisconnected, closingCause);
  }
}

bool RoomsClient::Connect(Options newOptions) {
  if (state != State::idle) return false;
  options = std::move(newOptions);
  localPlayer->nickname = options.nickname;
  ticketRequest = HttpRequest::Post(options.ticketUrl, options.ticketForm);
  ticketDeadline = Time::Real() + kTicketTimeoutSeconds;
  state = State::awaitingTicket;
  return true;
}

void RoomsClient::TakeTicket() {
  const HttpRequest request = *std::exchange(ticketRequest, std::nullopt);
  if (!request.Succeeded()) {
    Log::Warning("Rooms: no ticket: {}", request.Error());
    return Close(DisconnectCause::CannotConnect);
  }
  ticket = Block(request.Body(), "ROOMS_TICKET");
  if (ticket.empty()) return Close(DisconnectCause::InvalidAuthentication);

  const auto regions = ReadRegions(options.servers.empty() ? Block(request.Body(), "REGIONS") : options.servers,
                                   HostOf(options.ticketUrl));
  const std::string remembered = Str::Split(BestRegionSummary(), ';').front();
  // A region named in the options wins. Otherwise the remembered one is used if it is still on the
  // list: "eu;35" gives "eu", and only that relay is called. If it is not listed, `wanted` stays
  // empty, all relays are called and the first to answer decides.
  const std::string wanted = options.region.empty() && regions.contains(remembered) ? remembered : options.region;
  std::vector<Address> relays;
  candidateRegions.clear();
  for (const auto& [code, address] : regions) {
    if (!wanted.empty() && code != wanted) continue;
    // Filled in step with `relays`, because the link names the relay that answered by its index
    // alone.
    candidateRegions.push_back(code);
    relays.push_back(detour ? detour(address) : address);
  }
  if (relays.empty()) return Close(DisconnectCause::InvalidRegion);
  // This also destroys the link of the previous connection, whose destructor joins its thread, so
  // the line may wait a moment for an unfinished goodbye.
  link = std::make_unique<RoomsLink>(std::move(relays));
  state = State::linking;
}

// A listener may disconnect at any point, which ends the reading.
void RoomsClient::ReadLink() {
  // In these three states `link` is set; the closing state stops the loop even if more news is
  // queued.
  while (state == State::linking || state == State::greeting || state == State::connected) {
    const std::optional<RoomsLink::News> news = link->Next();
    if (!news) return;
    if (news->kind == RoomsLink::News::Kind::linked) {
      region = candidateRegions.at(news->number);
      Greet();
    } else if (news->kind == RoomsLink::News::Kind::ended) {
      // The remembered region may be the one that failed to answer. Without it the next `Connect`
      // calls all the regions again.
      if (state == State::linking && options.region.empty()) ForgetBestRegion();
      Close(CauseOf(Farewell(news->number), state != State::linking));
    } else if (const std::optional<RoomsWire::Notice> notice = RoomsWire::DecodeNotice(news->bytes)) {
      std::visit([this](const auto& fields) { Hear(fields); }, *notice);
    } else {
      Close(DisconnectCause::IncompatibleServer);
    }
  }
}

void RoomsClient::Greet() {
  state = State::greeting;
  // Goes to the link directly, since `Send` refuses until the relay's welcome has made the state
  // connected. The ticket is moved out, so it serves this one greeting.
  link->Send(
      RoomsWire::EncodeRequest(RoomsWire::Hello{options.applicationId, options.version, std::exchange(ticket, ""),
                                                options.nickname, localPlayer->properties}),
      true);
}

void RoomsClient::Disconnect() {
  // A closing under way keeps its cause: a `Timeout` not yet reported is not overwritten by
  // `ByClient`.
  if (state != State::idle && state != State::closing) Close(DisconnectCause::ByClient);
}

void RoomsClient::LimitKeepAlive(std::optional<int> seconds) {
  using Clock = std::chrono::steady_clock;
  // The link's thread checks the deadline, so it also holds while no `Update` is called. It
  // applies to the present link only; a later one starts without a limit.
  if (link) link->SetDeadline(seconds ? Clock::now() + std::chrono::seconds(*seconds) : Clock::time_point::max());
}

// The link is kept until the next connection, so that it can finish its goodbye.
void RoomsClient::Close(DisconnectCause cause) {
  if (link) link->Close();
  ticketRequest.reset();
  closingCause = cause;
  // The room and the players stay readable until `Update` reports the closing and clears them.
  state = State::closing;
}

// Those who hold the room's players keep them as they were; the local player starts afresh.
void RoomsClient::ExitRoom() {
  room.reset();
  players.clear();
  // The copy carries the nickname, user id and properties over to the next room.
  localPlayer = std::make_shared<RoomPlayer>(localPlayer ? *localPlayer : RoomPlayer());
  localPlayer->number = -1;
  localPlayer->isLocal = true;
  // Master-only requests test this flag and not `room`, so it must be false whenever there is no
  // room; `SetRoomProperties` would otherwise reach into an empty one.
  localPlayer->isMaster = false;
}

int RoomsClient::RoundTripMilliseconds() const { return IsConnected() ? link->RoundTripMilliseconds() : 0; }
std::string RoomsClient::BestRegionSummary() { return Prefs::GetString(kBestRegionKey); }
void RoomsClient::ForgetBestRegion() { Prefs::DeleteKey(kBestRegionKey); }

std::shared_ptr<RoomPlayer> RoomsClient::MasterPlayer() const {
  for (const auto& [number, player] : players) {
    if (player->isMaster) return player;
  }
  return nullptr;
}

// On false nothing has been queued, so callers change their own state only after true. That covers
// a wrong state as well as a request whose encoding exceeds `kMaxRequestBytes`.
bool RoomsClient::Send(bool allowed, RoomsWire::Request request, bool reliable) {
  if (!allowed || !IsConnected()) return false;
  std::string bytes = RoomsWire::EncodeRequest(std::move(request));
  if (bytes.size() > RoomsWire::kMaxRequestBytes) return false;
  link->Send(std::move(bytes), reliable);
  return true;
}

bool RoomsClient::JoinLobby() { return Send(!room, RoomsWire::JoinLobby()); }
bool RoomsClient::LeaveLobby() { return Send(!room, RoomsWire::LeaveLobby()); }
bool RoomsClient::JoinRoom(std::string name) { return Send(!room, RoomsWire::Join{std::move(name)}); }
// True means only that the request was queued. `room` stays set until the relay's own `Leave` is
// heard.
bool RoomsClient::LeaveRoom() { return Send(room.has_value(), RoomsWire::Leave()); }

bool RoomsClient::CreateRoom(int maxPlayers, RoomProperties properties, std::vector<std::string> lobbyKeys,
                             std::string name) {
  return Send(!room, RoomsWire::Create{std::move(name), maxPlayers, std::move(properties), std::move(lobbyKeys)});
}

bool RoomsClient::SetRoomAccess(bool open, bool visible) {
  if (!Send(localPlayer->isMaster, RoomsWire::SetAccess{open, visible})) return false;
  // The master's own view changes at once, without waiting for the relay. This overload tells no
  // listener, so it can be called outside `Update`.
  Hear(RoomsWire::SetAccess{open, visible});
  return true;
}

bool RoomsClient::SetRoomProperties(const RoomProperties& changed) {
  if (!Send(localPlayer->isMaster, RoomsWire::SetRoomProperties{changed})) return false;
  // Merged here and not through `Hear`, which would call the listeners from outside `Update`.
  RoomsWire::Merge(room->properties, changed);
  return true;
}

bool RoomsClient::ExpelPlayer(int number) { return Send(localPlayer->isMaster, RoomsWire::Expel{number}); }

void RoomsClient::SetLocalProperties(const RoomProperties& changed) {
  // Kept even when the sending is refused: the greeting carries the whole set, and the welcome
  // publishes it again.
  RoomsWire::Merge(localPlayer->properties, changed);
  Send(true, RoomsWire::SetPlayerProperties{0, changed});
}

bool RoomsClient::RaiseEvent(uint8_t code, std::span<const uint8_t> payload, std::vector<int> targets, bool reliable) {
  // The payload is copied, so the caller's bytes need not outlive the call. `reliable` is used
  // twice: inside the request for the relay, and for the way this link sends it.
  return Send(room.has_value(), RoomsWire::Raise{code, reliable, std::move(targets), {payload.begin(), payload.end()}},
              reliable);
}

void RoomsClient::Hear(const RoomsWire::Welcome& welcome) {
  // Has to come first, since `Send` lets nothing through before the state is connected.
  state = State::connected;
  localPlayer->userId = welcome.userId;
  // They may have changed since the greeting.
  SetLocalProperties(localPlayer->properties);
  // Stored only when the options left the choice open, for example as "eu;35". A region that was
  // asked for says nothing about which is best.
  if (options.region.empty()) Prefs::SetString(kBestRegionKey, fmt::format("{};{}", region, RoundTripMilliseconds()));
  Tell(&RoomsListener::OnConnectedToMaster);
}

void RoomsClient::Hear(const RoomsWire::Totals& newTotals) { totals = newTotals; }
void RoomsClient::Hear(const RoomsWire::RoomList& list) { Tell(&RoomsListener::OnRoomListUpdate, list.changed); }

void RoomsClient::Hear(const RoomsWire::JoinLobby&) {
  inLobby = true;
  Tell(&RoomsListener::OnJoinedLobby);
}

void RoomsClient::Hear(const RoomsWire::LeaveLobby&) {
  inLobby = false;
  Tell(&RoomsListener::OnLeftLobby);
}

void RoomsClient::Hear(const RoomsWire::Joined& joined) {
  inLobby = false;
  room = joined.room;
  localPlayer->number = joined.number;
  for (const RoomsWire::Member& member : joined.members) {
    // The local player's own object goes into the map, so a change made through `LocalPlayer`
    // shows in `Players` too. With number 3, master 1 and members 1 and 3, entry 3 is that object
    // and entry 1 a new one that gets the master flag.
    players[member.number] =
        member.number == joined.number ? localPlayer : std::make_shared<RoomPlayer>(RoomPlayer{member});
    players[member.number]->isMaster = member.number == joined.master;
  }
  if (joined.created) Tell(&RoomsListener::OnCreatedRoom);
  Tell(&RoomsListener::OnJoinedRoom);
}

void RoomsClient::Hear(const RoomsWire::Refused& refused) {
  const auto refusal = RoomRefusal(refused.refusal);
  Tell(refused.creating ? &RoomsListener::OnCreateRoomFailed : &RoomsListener::OnJoinRoomFailed, refusal,
       Explain(refusal));
}

// The connection stays up and no listener is told; the game sees it by `CurrentRoom` turning null.
void RoomsClient::Hear(const RoomsWire::Leave&) { ExitRoom(); }

void RoomsClient::Hear(const RoomsWire::Entered& entered) {
  if (!room) return;
  const auto player = players[entered.member.number] = std::make_shared<RoomPlayer>(RoomPlayer{entered.member});
  // Counted from the map, so a number that is announced twice counts once.
  room->playerCount = int(players.size());
  Tell(&RoomsListener::OnPlayerEnteredRoom, player);
}

void RoomsClient::Hear(const RoomsWire::Departed& departed) {
  // Taking the node out keeps the player alive for the two calls below, while the map no longer
  // has him. If 1 was master among 1, 2 and 3 and leaves with 2 as the new master, the count
  // becomes 2, the flag moves from 1 to 2, and the listeners hear of the switch and then of the
  // departure.
  const auto gone = players.extract(departed.number);
  if (!gone || !room) return;
  room->playerCount = int(players.size());
  if (std::exchange(gone.mapped()->isMaster, false) && players.contains(departed.master)) {
    const std::shared_ptr<RoomPlayer> master = players[departed.master];
    master->isMaster = true;
    Tell(&RoomsListener::OnMasterClientSwitched, master);
  }
  Tell(&RoomsListener::OnPlayerLeftRoom, gone.mapped());
}

void RoomsClient::Hear(const RoomsWire::SetAccess& access) {
  if (!room) return;
  room->open = access.open;
  room->visible = access.visible;
}

void RoomsClient::Hear(const RoomsWire::SetRoomProperties& update) {
  if (!room) return;
  RoomsWire::Merge(room->properties, update.changed);
  Tell(&RoomsListener::OnRoomPropertiesUpdate, update.changed);
}

void RoomsClient::Hear(const RoomsWire::SetPlayerProperties& update) {
  // Asked first because `operator[]` would insert a null player for an unknown number.
  if (!players.contains(update.number)) return;
  const std::shared_ptr<RoomPlayer> player = players[update.number];
  RoomsWire::Merge(player->properties, update.changed);
  Tell(&RoomsListener::OnPlayerPropertiesUpdate, player, update.changed);
}

void RoomsClient::Hear(const RoomsWire::Event& event) {
  // Only a view of the notice's bytes, so a listener that wants to keep the payload has to copy
  // it.
  const std::span payload(reinterpret_cast<const uint8_t*>(event.payload.data()), event.payload.size());
  if (room) Tell(&RoomsListener::OnEvent, uint8_t(event.code), event.sender, payload);
}
