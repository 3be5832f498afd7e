// What the rooms client and the relay say to each other, on one ordered ENet channel.
//
// A message is its index in `Request` or `Notice` as one byte, then its fields in order. Integers are 32-bit
// little-endian, flags one byte; a text, list or table starts with its length. Append new messages, and raise
// `kProtocol` when an old one changes.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <variant>
#include <vector>

using RoomProperties = std::map<std::string, std::string>;

/// Why a room could not be made or joined.
enum class RoomRefusal { invalid = 1, doesNotExist = 32758, closed = 32764, full = 32765, nameExists = 32766 };

/// A room as the lobby lists it, or as its players know it.
struct RoomInfo {
  std::string name;
  bool open = true;
  bool visible = true;
  /// In a list update: the room has ended or is hidden.
  bool removed = false;
  int playerCount = 0;
  int maxPlayers = 0;
  /// In the lobby, only those that the room's creator listed.
  RoomProperties properties;

  auto Fields() { return std::tie(name, open, visible, removed, playerCount, maxPlayers, properties); }
};

namespace RoomsWire {

inline constexpr uint32_t kProtocol = 1;
inline constexpr size_t kMaxRequestBytes = 32 * 1024;
/// A relay that does not answer a call for this long is not there.
inline constexpr uint32_t kCallMilliseconds = 8000;
/// A peer that acknowledges nothing for this long is gone. Wi-Fi that changes its channel is silent for half of it.
inline constexpr uint32_t kTimeoutMilliseconds = 20'000;

/// Travels as the data of the relay's disconnect.
enum class Farewell : uint32_t {
  silence,
  asked,
  badTicket,
  serverFull,
  brokeTheRules,
  shuttingDown,
  wrongProtocol,
  expelled
};

struct Member {
  int number = 0;
  std::string userId, nickname;
  RoomProperties properties;

  auto Fields() { return std::tie(number, userId, nickname, properties); }
};

struct Empty {
  auto Fields() { return std::tie(); }
};

// From the client.

struct Hello {
  std::string applicationId, version, ticket, nickname;
  RoomProperties properties;

  auto Fields() { return std::tie(applicationId, version, ticket, nickname, properties); }
};

struct Create {
  std::string name;  ///< Empty lets the relay choose.
  int maxPlayers = 0;
  RoomProperties properties;
  std::vector<std::string> lobbyKeys;

  auto Fields() { return std::tie(name, maxPlayers, properties, lobbyKeys); }
};

struct Join {
  std::string name;

  auto Fields() { return std::tie(name); }
};

struct Raise {
  int code = 0;
  bool reliable = true;
  std::vector<int> targets;
  std::string payload;

  auto Fields() { return std::tie(code, reliable, targets, payload); }
};

/// The master sends a player away for as long as the room lasts.
struct Expel {
  int number = 0;

  auto Fields() { return std::tie(number); }
};

// Both ways: the relay answers the request with the same message, to everyone it concerns.

struct JoinLobby : Empty {};
struct LeaveLobby : Empty {};
struct Leave : Empty {};

struct SetAccess {
  bool open = true, visible = true;

  auto Fields() { return std::tie(open, visible); }
};

struct SetRoomProperties {
  RoomProperties changed;

  auto Fields() { return std::tie(changed); }
};

struct SetPlayerProperties {
  int number = 0;  ///< Filled in by the relay.
  RoomProperties changed;

  auto Fields() { return std::tie(number, changed); }
};

// From the relay.

struct Welcome {
  std::string userId;

  auto Fields() { return std::tie(userId); }
};

struct Totals {
  int players = 0, rooms = 0;

  auto Fields() { return std::tie(players, rooms); }
};

struct RoomList {
  std::vector<RoomInfo> changed;

  auto Fields() { return std::tie(changed); }
};

struct Joined {
  bool created = false;
  RoomInfo room;
  int number = 0, master = 0;
  std::vector<Member> members;

  auto Fields() { return std::tie(created, room, number, master, members); }
};

struct Refused {
  bool creating = false;
  int refusal = 0;

  auto Fields() { return std::tie(creating, refusal); }
};

struct Entered {
  Member member;

  auto Fields() { return std::tie(member); }
};

/// Names the master too, so that a switch is known before anything that the new master sends.
struct Departed {
  int number = 0, master = 0;

  auto Fields() { return std::tie(number, master); }
};

struct Event {
  int code = 0, sender = 0;
  std::string payload;

  auto Fields() { return std::tie(code, sender, payload); }
};

using Request = std::variant<Hello, JoinLobby, LeaveLobby, Create, Join, Leave, SetAccess, SetRoomProperties,
                             SetPlayerProperties, Raise, Expel>;
using Notice = std::variant<Welcome, Totals, JoinLobby, LeaveLobby, RoomList, Joined, Refused, Leave, Entered, Departed,
                            SetAccess, SetRoomProperties, SetPlayerProperties, Event>;

std::string EncodeRequest(Request request);
std::string EncodeNotice(Notice notice);
/// Nothing unless the bytes are exactly one message.
std::optional<Request> DecodeRequest(std::string_view bytes);
std::optional<Notice> DecodeNotice(std::string_view bytes);

void Merge(RoomProperties& properties, const RoomProperties& changed);

}  // namespace RoomsWire
