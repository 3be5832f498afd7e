#pragma once

#include <functional>
#include <set>
#include <unordered_map>

#include "engine/services/rooms/RoomsWire.h"

/// The relay's rules, apart from its network: who is connected, which rooms exist, and who is told what.
class Rooms {
public:
  using PeerId = int;

  struct Outlet {
    std::function<void(const std::vector<PeerId>& peers, const std::string& bytes, bool reliable)> send;
    /// `Disconnected` must be called for the peer afterwards, but not from inside this call.
    std::function<void(PeerId peer, RoomsWire::Farewell reason)> dismiss;
    std::function<std::optional<std::string>(const std::string& ticket)> redeem;
  };

  Rooms(Outlet outlet, int maxPlayers) : outlet(std::move(outlet)), maxPlayers(maxPlayers) {}

  bool Knows(PeerId peer) const { return clients.contains(peer); }
  void Receive(PeerId peer, const RoomsWire::Request& request);
  void Disconnected(PeerId peer);
  /// Sends the lobbies what has changed. Called a few times a second, so that a busy lobby gets few messages.
  void UpdateLobbies();

private:
  struct Realm;
  struct Client;

  struct Room {
    RoomInfo info;
    std::vector<std::string> lobbyKeys;
    /// By number; the lowest is the master.
    std::map<int, Client*> members;
    int lastNumber = 0;
    std::set<std::string> expelledUserIds;

    int Master() const { return members.begin()->first; }
    RoomInfo Listing() const;
    std::vector<PeerId> Peers(const Client* except = nullptr) const;
  };

  /// The clients of one application and version, who see only each other.
  struct Realm {
    std::string key;
    int clientCount = 0;
    std::map<std::string, Room> rooms;
    std::set<PeerId> lobby;
    std::set<std::string> changedRooms;
    bool totalsChanged = false;
  };

  struct Client {
    PeerId peer;
    RoomsWire::Member member;
    Realm* realm;
    Room* room = nullptr;

    bool IsMaster() const { return room && room->Master() == member.number; }
  };

  void Admit(PeerId peer, const RoomsWire::Hello& hello);
  void Enter(Client& client, Room& room, bool created);
  void Exit(Client& client);
  void Send(const std::vector<PeerId>& peers, RoomsWire::Notice notice, bool reliable = true) const;
  /// Dismisses the client when the table has grown too large.
  bool CheckSize(const Client& client, const RoomProperties& properties) const;

  void Handle(Client& client, const RoomsWire::Hello&);
  void Handle(Client& client, const RoomsWire::JoinLobby&);
  void Handle(Client& client, const RoomsWire::LeaveLobby&);
  void Handle(Client& client, const RoomsWire::Create& create);
  void Handle(Client& client, const RoomsWire::Join& join);
  void Handle(Client& client, const RoomsWire::Leave&);
  void Handle(Client& client, const RoomsWire::SetAccess& access);
  void Handle(Client& client, const RoomsWire::SetRoomProperties& update);
  void Handle(Client& client, const RoomsWire::SetPlayerProperties& update);
  void Handle(Client& client, const RoomsWire::Raise& raise);
  void Handle(Client& client, const RoomsWire::Expel& expel);

  Outlet outlet;
  int maxPlayers;
  std::unordered_map<PeerId, Client> clients;
  std::map<std::string, Realm> realms;
  uint64_t roomsNamed = 0;
};
