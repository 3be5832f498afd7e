// The text in which a room describes its match to the list: eighteen fields between commas. New ones go at the end.
#include <utility>

#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "state/Player.h"

namespace {

constexpr int kFewestFields = 4;
/// The host's tier, the allowed difference, his fleet's tiers and a 1: written for older readers.
constexpr int kUnreadFields = 4;

/// A field that is missing or unreadable leaves the value as it is.
template <class Value>
void Read(FieldReader& fields, Value& value, int least = INT32_MIN) {
  if (fields.AtEnd()) return;
  const std::optional<int> number = Str::ParseInt(fields.Text());
  if (number && *number >= least) {
    value = Value(*number);
  } else {
    Log::Warning("Net: GetSessionConfigFromCustomParams - bad field {}", fields.Position() - 1);
  }
}

eMultiGameType ReadMode(FieldReader& fields) {
  eMultiGameType mode = eMultiGameType::eMultiGameTypeNone;
  Read(fields, mode, 0);
  return std::min(mode, eMultiGameType::eMultiGameTypeNone);
}

}  // namespace

std::string MultiplayerSession::GetSessionCustomParams(const MultiplayerGameConfig& c) {
  const int shipId = c.localPlayerShip ? c.localPlayerShip->id : 0;
  // In a port attack they may be meant for the fort alone, which the list calls a match without them.
  const bool mortars =
      c.gameType == eMultiGameType::eMultiGameTypePortAttack ? !c.portAttackMortarsDisable : c.useMortars;
  const int tier = c.localPlayerShip ? GetSessionTier(shipId) : 0;
  return fmt::format("{},{},{},{},{},{},{},1,{},{:d},{:d},{},{},{:d},{:d},{},{:d},{}", shipId, c.map, c.playersCount,
                     int(c.gameType), tier, MultiplayerConfig::GetAllowedTiersDifference(c.gameType),
                     Player::GetShipsTiersMasksAvailableForMultiplayer(), c.timeLimit, c.reservedGame, c.clansOnlyGame,
                     c.localPlayerClanId, c.localPlayerClanTag, mortars, c.speed2x, c.racingLaps, c.ammoDrops,
                     c.respawnCnt);
}

MultiplayerGameConfig MultiplayerSession::GetSessionConfigFromCustomParams(const std::string& text) {
  MultiplayerGameConfig c;
  c.localPlayerShip.emplace();
  FieldReader fields(text, ',');
  if (fields.Remaining() < kFewestFields) {
    Log::Warning("Net: GetSessionConfigFromCustomParams - not enough params");
    return c;
  }
  Read(fields, c.localPlayerShip->id);
  Read(fields, c.map);
  Read(fields, c.playersCount);
  c.gameType = ReadMode(fields);
  fields.Skip(std::min(kUnreadFields, fields.Remaining()));
  Read(fields, c.timeLimit);
  Read(fields, c.reservedGame);
  Read(fields, c.clansOnlyGame);
  Read(fields, c.localPlayerClanId, 0);
  if (!fields.AtEnd()) c.localPlayerClanTag = fields.Text();
  Read(fields, c.useMortars);
  if (c.gameType == eMultiGameType::eMultiGameTypePortAttack) {
    c.portAttackMortarsDisable = !std::exchange(c.useMortars, true);
  }
  Read(fields, c.speed2x);
  Read(fields, c.racingLaps);
  Read(fields, c.ammoDrops);
  Read(fields, c.respawnCnt);
  return c;
}

std::string MultiplayerSession::GetBannedPlayersCustomParamsList() {
  if (!MultiplayerConfig::usePlayerBans) return "";
  std::vector<std::string> ids;
  for (const uint32_t id : Player::netBannedPlayersIDs) ids.push_back(std::to_string(id));
  return Str::Join(ids, ";");
}
