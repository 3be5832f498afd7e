/*
 * Shares a player's clan id, clan tag and custom strings as string-valued room properties. Setters
 * publish the local player's values through the shared RoomsClient; getters look up the same keys
 * in a RoomPlayer, where a missing key reads as empty. The keys and the packing of the strings are
 * the contract between writer and reader, so both sides must change together.
 */
#include "net/rooms/PlayerExtension.h"

#include "engine/services/rooms/RoomsClient.h"
#include "net/ParseId.h"
#include "net/packets/NetByteStream.h"

namespace {

constexpr const char* kClanId = "ClanId";
constexpr const char* kClanTag = "ClanTag";
constexpr const char* kParams = "Params";

void Publish(const char* key, const std::string& value) { RoomsClient::Shared().SetLocalProperties({{key, value}}); }

std::string Property(const RoomPlayer& player, const char* key) {
  const auto found = player.properties.find(key);
  return found == player.properties.end() ? "" : found->second;
}

}  // namespace

void PlayerExtension::SetClanId(uint32_t clanId) { Publish(kClanId, std::to_string(clanId)); }

void PlayerExtension::SetClanTag(const std::string& clanTag) { Publish(kClanTag, clanTag); }

void PlayerExtension::SetCustomParams(const std::vector<std::string>& customParams) {
  NetByteStream stream;
  stream.Write(customParams);
  // The packed bytes travel unchanged inside a string, zero bytes included; GetCustomParams turns
  // them back into bytes.
  Publish(kParams, {stream.GetData().begin(), stream.GetData().end()});
}

void PlayerExtension::Reset() {
  SetClanId(0);
  SetClanTag("");
  SetCustomParams({});
}

uint32_t PlayerExtension::GetClanId(const RoomPlayer& player) { return ParseId(Property(player, kClanId)).value_or(0); }

std::string PlayerExtension::GetClanTag(const RoomPlayer& player) { return Property(player, kClanTag); }

std::vector<std::string> PlayerExtension::GetCustomParams(const RoomPlayer& player) {
  const std::string packed = Property(player, kParams);
  if (packed.empty()) return {};
  const std::vector<uint8_t> bytes(packed.begin(), packed.end());
  return NetByteStream(bytes).Read<std::vector<std::string>>();
}
