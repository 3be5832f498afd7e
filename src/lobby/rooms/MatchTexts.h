#pragma once

#include "net/session/MultiplayerGameConfig.h"

/// The settings of a match in words, as the host's screen, the list of rooms and the lobby all put them. A piece that
/// does not apply to the game type is empty.
namespace MatchTexts {

std::string GameType(eMultiGameType type);
/// "3 vs 3", or the track of a race.
std::string Lineup(const MultiplayerGameConfig& config);
/// For the match, or for a move in battleships.
std::string TimeLimit(const MultiplayerGameConfig& config);
bool HasTimeLimit(eMultiGameType type);
std::string Respawns(int count);
/// "reserved, mortars, double speed"
std::string Flags(const MultiplayerGameConfig& config);
/// "Frigate - Tier 4"
std::string ShipType(int id);
/// Ships of one type are counted together.
std::string Ships(const std::vector<MultiplayerShipInfo>& ships);
/// An operator may add regions that have no text: those go by their code.
std::string Region(const std::string& code);

/// The text of the key, a space and the value.
std::string Labelled(std::string_view key, const std::string& value);
/// Leaves out the empty pieces.
std::string Join(std::vector<std::string> pieces, std::string_view separator);

}  // namespace MatchTexts
