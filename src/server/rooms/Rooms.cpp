/*
 * Keeps the rooms in memory and answers each decoded request by changing them and sending notices
 * through the outlet. A peer becomes a client by a Hello with a valid ticket; from then on its
 * requests go to the `Handle` overload for their type. Membership changes only in `Enter` and
 * `Exit`, which keep the member table, the player count and the client's room pointer in step.
 * News for the lobby is gathered in the realm until `UpdateLobbies` sends it. Nothing here locks,
 * so calls must not overlap.
 */
#include "server/rooms/Rooms.h"

#include <algorithm>
#include <utility>

using namespace RoomsWire;

namespace {

constexpr size_t kMaxNameBytes = 128;
constexpr size_t kMaxPropertyBytes = 4096;
constexpr size_t kMaxLobbyKeys = 16;
constexpr int kMaxRoomPlayers = 20;

// The overhead makes many tiny entries count too: at 2 bytes of key and no value each takes 10, so
// 409 entries fit and 410 do not.
bool IsSmallEnough(const RoomProperties& properties) {
  constexpr size_t kEntryOverhead = 8;
  size_t bytes = 0;
  for (const auto& [key, value] : properties) bytes += key.size() + value.size() + kEntryOverhead;
  return bytes <= kMaxPropertyBytes;
}

// Works on a copy, so that a change can be measured before the stored table is touched.
RoomProperties Merged(RoomProperties properties, const RoomProperties& changed) {
  Merge(properties, changed);
  return properties;
}

}  // namespace

// What the lobby may see: only the properties named in `lobbyKeys`. A hidden room is reported as
// removed, so it vanishes from lists that already show it.
RoomInfo Rooms::Room::Listing() const {
  RoomInfo listing = info;
  listing.removed = !info.visible;
  std::erase_if(listing.properties, [&](const auto& entry) { return std::ranges::count(lobbyKeys, entry.first) == 0; });
  return listing;
}

std::vector<Rooms::PeerId> Rooms::Room::Peers(const Client* except) const {
  std::vector<PeerId> peers;
  for (const auto& [number, member] : members) {
    if (member != except) peers.push_back(member->peer);
  }
  return peers;
}

// A stranger may only say Hello. An admitted client who says it again ends in the overload that
// dismisses him.
void Rooms::Receive(PeerId peer, const Request& request) {
  if (const auto client = clients.find(peer); client != clients.end()) {
    std::visit([&](const auto& fields) { Handle(client->second, fields); }, request);
  } else if (const Hello* hello = std::get_if<Hello>(&request)) {
    Admit(peer, *hello);
  } else {
    outlet.dismiss(peer, Farewell::brokeTheRules);
  }
}

void Rooms::Admit(PeerId peer, const Hello& hello) {
  const size_t longest = std::max({hello.applicationId.size(), hello.version.size(), hello.nickname.size()});
  if (longest > kMaxNameBytes || !IsSmallEnough(hello.properties)) return outlet.dismiss(peer, Farewell::brokeTheRules);
  // The user id comes from the ticket, never from what the client says of himself.
  const std::optional<std::string> userId = outlet.redeem(hello.ticket);
  if (!userId) return outlet.dismiss(peer, Farewell::badTicket);
  if (int(clients.size()) >= maxPlayers) return outlet.dismiss(peer, Farewell::serverFull);

  // The line break keeps the parts apart: "ab" with "c" and "a" with "bc" would otherwise share a
  // realm.
  const std::string key = hello.applicationId + '\n' + hello.version;
  Realm& realm = realms[key];
  realm.key = key;
  ++realm.clientCount;
  realm.totalsChanged = true;
  // The number stays 0 until `Enter` gives one. The pointer to the realm holds because a map does
  // not move its elements.
  clients[peer] = {peer, {0, *userId, hello.nickname, hello.properties}, &realm};
  Send({peer}, Totals{realm.clientCount, int(realm.rooms.size())});
  Send({peer}, Welcome{*userId});
}

// Does nothing for an unknown peer, so it may be called again for one that is already gone. `Exit`
// comes first because it needs the client and his realm.
void Rooms::Disconnected(PeerId peer) {
  const auto client = clients.find(peer);
  if (client == clients.end()) return;
  Exit(client->second);
  Realm& realm = *client->second.realm;
  clients.erase(client);
  realm.lobby.erase(peer);
  realm.totalsChanged = true;
  // The key is copied because the original lies inside the realm being erased. With no clients
  // left, no rooms are left either.
  if (--realm.clientCount == 0) realms.erase(std::string(realm.key));
}

void Rooms::UpdateLobbies() {
  for (auto& [key, realm] : realms) {
    const std::vector<PeerId> lobby(realm.lobby.begin(), realm.lobby.end());
    RoomList list;
    // Names are a set, so a room that changed five times since the last call is sent once, as it
    // is now. A name without a room means that the room has closed.
    for (const std::string& name : std::exchange(realm.changedRooms, {})) {
      const auto room = realm.rooms.find(name);
      list.changed.push_back(room == realm.rooms.end() ? RoomInfo{.name = name, .removed = true}
                                                       : room->second.Listing());
    }
    // The exchange stands first so that it always runs; behind the || it could be skipped, and the
    // same totals would go out again next time.
    if (std::exchange(realm.totalsChanged, false) || !list.changed.empty()) {
      Send(lobby, Totals{realm.clientCount, int(realm.rooms.size())});
    }
    if (!list.changed.empty()) Send(lobby, std::move(list));
  }
}

void Rooms::Send(const std::vector<PeerId>& peers, Notice notice, bool reliable) const {
  if (!peers.empty()) outlet.send(peers, EncodeNotice(std::move(notice)), reliable);
}

bool Rooms::CheckSize(const Client& client, const RoomProperties& properties) const {
  if (IsSmallEnough(properties)) return true;
  outlet.dismiss(client.peer, Farewell::brokeTheRules);
  return false;
}

void Rooms::Enter(Client& client, Room& room, bool created) {
  client.realm->lobby.erase(client.peer);
  client.realm->changedRooms.insert(room.info.name);
  client.room = &room;
  // Numbers are not reused within a room: if 1 leaves a room of 1, 2 and 3, the next to enter
  // becomes 4 and 2 is the master.
  client.member.number = ++room.lastNumber;
  // Sent before the newcomer is in the table, so only the others get it. He gets Joined instead,
  // which needs him in the table, as `Master` must not be asked of an empty room.
  Send(room.Peers(), Entered{client.member});
  room.members[client.member.number] = &client;
  room.info.playerCount = int(room.members.size());

  Joined joined{created, room.info, client.member.number, room.Master()};
  for (const auto& [number, member] : room.members) joined.members.push_back(member->member);
  Send({client.peer}, std::move(joined));
}

// Without a room this does nothing. An empty room is erased with its last member, before `Master`
// could be asked.
void Rooms::Exit(Client& client) {
  Room* room = std::exchange(client.room, nullptr);
  if (!room) return;
  // A copy, since the room's own name dies with it.
  const std::string name = room->info.name;
  client.realm->changedRooms.insert(name);
  room->members.erase(client.member.number);
  room->info.playerCount = int(room->members.size());
  if (room->members.empty()) {
    client.realm->rooms.erase(name);
  } else {
    Send(room->Peers(), Departed{client.member.number, room->Master()});
  }
}

void Rooms::Handle(Client& client, const Hello&) { outlet.dismiss(client.peer, Farewell::brokeTheRules); }

// Sends the whole list once; later changes come from `UpdateLobbies`. Hidden rooms are left out,
// as there is no older list to remove them from.
void Rooms::Handle(Client& client, const JoinLobby&) {
  if (client.room) return;
  Realm& realm = *client.realm;
  realm.lobby.insert(client.peer);
  RoomList list;
  for (const auto& [name, room] : realm.rooms) {
    if (room.info.visible) list.changed.push_back(room.Listing());
  }
  Send({client.peer}, Totals{realm.clientCount, int(realm.rooms.size())});
  Send({client.peer}, JoinLobby());
  Send({client.peer}, std::move(list));
}

void Rooms::Handle(Client& client, const LeaveLobby&) {
  // The answer goes only to someone who was in the lobby.
  if (client.realm->lobby.erase(client.peer)) Send({client.peer}, LeaveLobby());
}

void Rooms::Handle(Client& client, const Create& create) {
  const auto refuse = [&](RoomRefusal refusal) { Send({client.peer}, Refused{true, int(refusal)}); };
  if (client.room || create.maxPlayers < 1 || create.maxPlayers > kMaxRoomPlayers ||
      create.name.size() > kMaxNameBytes || create.lobbyKeys.size() > kMaxLobbyKeys ||
      !IsSmallEnough(create.properties)) {
    return refuse(RoomRefusal::invalid);
  }
  std::map<std::string, Room>& rooms = client.realm->rooms;
  if (rooms.contains(create.name)) return refuse(RoomRefusal::nameExists);
  // An empty name asks for a made-up one. If a player has already taken "room1", the loop goes on
  // to "room2". The counter is shared by all realms.
  std::string name = create.name;
  while (name.empty() || rooms.contains(name)) name = "room" + std::to_string(++roomsNamed);
  Room& room = rooms[name];
  room.info = {.name = name, .maxPlayers = create.maxPlayers, .properties = create.properties};
  room.lobbyKeys = create.lobbyKeys;
  Enter(client, room, true);
}

void Rooms::Handle(Client& client, const Join& join) {
  const auto refuse = [&](RoomRefusal refusal) { Send({client.peer}, Refused{false, int(refusal)}); };
  const auto found = client.realm->rooms.find(join.name);
  if (client.room) return refuse(RoomRefusal::invalid);
  if (found == client.realm->rooms.end()) return refuse(RoomRefusal::doesNotExist);
  Room& room = found->second;
  // An expelled player gets the same answer as at a closed room.
  if (!room.info.open || room.expelledUserIds.contains(client.member.userId)) return refuse(RoomRefusal::closed);
  if (room.info.playerCount >= room.info.maxPlayers) return refuse(RoomRefusal::full);
  Enter(client, room, false);
}

// Leaving does not lead back to the lobby; the client has to send JoinLobby for that.
void Rooms::Handle(Client& client, const Leave&) {
  if (!client.room) return;
  Exit(client);
  Send({client.peer}, Leave());
}

void Rooms::Handle(Client& client, const SetAccess& access) {
  if (!client.IsMaster()) return;
  client.room->info.open = access.open;
  client.room->info.visible = access.visible;
  client.realm->changedRooms.insert(client.room->info.name);
  // The master is left out here, whereas a change of room properties is sent back to him too.
  Send(client.room->Peers(&client), access);
}

void Rooms::Handle(Client& client, const SetRoomProperties& update) {
  if (!client.IsMaster()) return;
  RoomInfo& info = client.room->info;
  // The limit is for the whole table, not the update: 4000 bytes stored and 200 added are too
  // many, and the room keeps its old properties.
  if (!CheckSize(client, Merged(info.properties, update.changed))) return;
  Merge(info.properties, update.changed);
  client.realm->changedRooms.insert(info.name);
  Send(client.room->Peers(), update);
}

// Also works outside a room; the properties then go along when the client enters one.
void Rooms::Handle(Client& client, const SetPlayerProperties& update) {
  if (!CheckSize(client, Merged(client.member.properties, update.changed))) return;
  Merge(client.member.properties, update.changed);
  if (client.room) Send(client.room->Peers(), SetPlayerProperties{client.member.number, update.changed});
}

void Rooms::Handle(Client& client, const Raise& raise) {
  if (!client.room) return;
  std::vector<PeerId> peers;
  // Walking the members, not the targets, gives each peer one copy and passes over unknown
  // numbers: targets 3, 3 and 9 in a room of 1, 2 and 3 reach only 3.
  for (const auto& [number, member] : client.room->members) {
    if (std::ranges::count(raise.targets, number) > 0) peers.push_back(member->peer);
  }
  Send(peers, Event{raise.code, client.member.number, raise.payload}, raise.reliable);
}

void Rooms::Handle(Client& client, const Expel& expel) {
  if (!client.IsMaster() || expel.number == client.member.number) return;
  const auto found = client.room->members.find(expel.number);
  if (found == client.room->members.end()) return;
  Client& outcast = *found->second;
  // Kept by user id, because a player who came back would have a new number. It lasts as long as
  // the room, which survives `Exit` here since the master is still in it.
  client.room->expelledUserIds.insert(outcast.member.userId);
  Exit(outcast);
  outlet.dismiss(outcast.peer, Farewell::expelled);
}
