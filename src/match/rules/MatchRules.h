#pragma once

#include "engine/Engine.h"

class MultiplayerGame;
struct MultiplayerGameConfig;
struct MultiplayerPlayer;
enum class eMultiGameType;

/// What it takes to have a match at all.
namespace MatchRules {

bool HasMap(eMultiGameType type, int map);
int FewestPlayers(eMultiGameType type);
/// The accounts in a room by their clans. One who comes back from a crash may still be there too.
using Clans = std::map<uint32_t, std::set<uint32_t>>;
/// Where clans fight, two meet, with half the places each. He is counted already.
bool HasPlaceFor(uint32_t clan, const Clans& clans, const MultiplayerGameConfig& match);
/// All players are on one side.
bool IsAgainstComputer(const MultiplayerGame& match);
/// Two sides set out, and this device was there to the end. Otherwise there is nothing to score, and nobody to meet
/// again.
bool IsContested(const MultiplayerGame& match);
/// To one whose connection is lost, all others seem to have left. These are the rivals whom he has seen go down.
int CountSunkRivals(const MultiplayerGame& match);
/// The connection was lost while players still fought each other, or he only watched, so nobody here will learn who has
/// won.
bool IsCutOff(const MultiplayerGame& match);
/// While he is paused, the others do for his ships what his device would. Their word of it may be as late as a line can
/// be silent.
bool MayOthersActFor(const MultiplayerPlayer& captain);

}  // namespace MatchRules
