/*
 * Turns a match configuration into translated phrases, so that the screens that show a match word
 * it alike. Numbers that may come from another player are checked before they serve as a text key
 * or a ship type, and "?" stands in for unknown ones. The small phrases are put together by
 * Labelled and Join, and Join lets callers pass empty pieces freely.
 */
#include "lobby/rooms/MatchTexts.h"

#include "match/spawn/PlayerMulti.h"
#include "net/session/MultiplayerSession.h"
#include "state/fleet/ShipData.h"
#include "ui/text/Trl.h"

using enum eMultiGameType;

namespace {

/// For a key that is made from another player's numbers.
std::string KnownKey(const std::string& key) { return Trl::Has(key) ? key : "?"; }

}  // namespace

std::string MatchTexts::GameType(eMultiGameType type) { return Trl::Get(KnownKey("tNetGameType_" + EnumName(type))); }

std::string MatchTexts::Lineup(const MultiplayerGameConfig& config) {
  const int players = config.playersCount;
  switch (config.gameType) {
    // The places are split evenly: 6 players give 3 and 3.
    case eMultiGameTypePvP: return Trl::GetFormat("tNetPlayerCountFormat", players / 2, players / 2);
    case eMultiGameTypePvE:
      // All the players are on one side here; the other number is the count of AI ships for that
      // many players.
      return Trl::GetFormat("tNetPlayerCountFormat", players,
                            PlayerMulti::GetAIShipsCountForPlayersCount(config.gameType, players));
    case eMultiGameTypeRacing:
      // The map number is part of the key: map 2 asks for "tNetMapNameRacing_2", and the laps fill
      // its format.
      return Trl::GetFormat(KnownKey(fmt::format("tNetMapNameRacing_{}", config.map)), config.racingLaps);
    default: return "";
  }
}

std::string MatchTexts::TimeLimit(const MultiplayerGameConfig& config) {
  // Zero and negative limits both mean no limit.
  if (config.timeLimit <= 0) return Trl::Get("tNetTimeLimitNone");
  const bool perMove = config.gameType == eMultiGameTypeBattleships;
  return Trl::GetFormat(perMove ? "tNetTimeLimitBattleshipsFormat" : "tNetTimeLimitFormat", config.timeLimit);
}

// TimeLimit has words for every type, so callers ask here first whether the limit is worth
// showing.
bool MatchTexts::HasTimeLimit(eMultiGameType type) {
  return type == eMultiGameTypePvP || type == eMultiGameTypeRacing || type == eMultiGameTypeBattleships;
}

std::string MatchTexts::Respawns(int count) {
  return count == 0 ? Trl::Get("tNetRespawn_none") : Trl::GetFormat("tNetRespawn_countFormat", count);
}

std::string MatchTexts::Flags(const MultiplayerGameConfig& config) {
  // Royale shows its respawns and none of the flags below.
  if (config.gameType == eMultiGameTypeRoyale) return Labelled("tNetRespawnShortLabel", Respawns(config.respawnCnt));

  std::vector<std::string> flags;
  const auto add = [&](const char* key) { flags.push_back(Trl::Get(key)); };
  if (config.reservedGame) add("tNetHostReservedLabel");
  if (config.gameType != eMultiGameTypeBattleships) {
    const bool portAttack = config.gameType == eMultiGameTypePortAttack;
    // Port attack keeps its mortar setting in a field of its own with the opposite sense, hence
    // the negation. Its "off" text differs too, as the label chosen below shows.
    const bool mortars = portAttack ? !config.portAttackMortarsDisable : config.useMortars;
    if (config.clansOnlyGame) add("tNetHostClansOnlyLabel");
    add(mortars ? "tNetMortarsOnLabel" : portAttack ? "tNetMortarsFortOnlyLabel" : "tNetMortarsOffLabel");
    if (config.speed2x) add("tNetSpeed2xOnLabel");
    if (portAttack || config.gameType == eMultiGameTypeRacing) {
      add(config.ammoDrops ? "tNetAmmoDropsOnLabel" : "tNetAmmoDropsOffLabel");
    }
  }
  return Str::Join(flags, ", ");
}

// An unknown id must be caught before the tier and name look-ups, which all take it as given.
std::string MatchTexts::ShipType(int id) {
  // The id comes from another player.
  if (!ShipData::Find(id)) return "?";
  const std::string tier = Trl::GetFormat("tNetTierInfoFormat", ShipData::GetTierName(ShipData::GetTierFromTypeID(id)));
  const std::string civil = MultiplayerSession::IsCivilTier(id) ? " " + Trl::Get("tNetCivilShipLabel") : "";
  return ShipData::GetTypeName(id) + " - " + tier + civil;
}

std::string MatchTexts::Ships(const std::vector<MultiplayerShipInfo>& ships) {
  if (ships.empty()) return Trl::Get("tNetShipsSelectingInfo");
  std::vector<std::string> groups;
  std::set<int> named;
  for (const MultiplayerShipInfo& ship : ships) {
    // insert reports false for a type already named, so each type appears once, where it first
    // occurs. Ids 5, 7, 5 give "2x" and the name of 5, then the name of 7 without a count.
    if (!named.insert(ship.id).second) continue;
    const auto count = std::ranges::count(ships, ship.id, &MultiplayerShipInfo::id);
    groups.push_back((count > 1 ? fmt::format("{}x ", count) : "") + ShipType(ship.id));
  }
  return Str::Join(groups, ", ");
}

std::string MatchTexts::Region(const std::string& code) {
  const std::string key = "tNetServer_" + code;
  return Trl::Has(key) ? Trl::Get(key) : code;
}

std::string MatchTexts::Labelled(std::string_view key, const std::string& value) { return Trl::Get(key) + " " + value; }

std::string MatchTexts::Join(std::vector<std::string> pieces, std::string_view separator) {
  // Without this, an empty piece would leave a doubled separator: "a", "", "b" joined with ", "
  // become "a, b".
  std::erase(pieces, "");
  return Str::Join(pieces, separator);
}
