#pragma once

#include "engine/Engine.h"

class Ship;
enum class eAI;
enum class eParty;

/// What the scripts of all missions have in common: waiting for the right moment, bringing more ships and declaring a
/// victory. Distances are metres.
namespace Referee {

using Test = bool (*)();

/// The open water that a ship needs around her when she comes up from afar, and when she is placed close by.
inline constexpr float kSeaRoom = 60;
inline constexpr float kCloseRoom = 40;

/// Frames until the ships of a scene lie at their places.
inline constexpr int kSettlingFrames = 50;

// How the fight stands.

bool IsFleetGone();
/// Ships that have struck do not count. The player's friends do for the first, and do not for the second.
bool NoEnemyLeft();
bool NoEnemyInArea();
/// Whether the enemy's wave is over. With `allowStraggler` one ship may be left of it, unless it is the last wave.
bool IsWaveBeaten(int wave, int wavesCnt, bool allowStraggler, const std::vector<Ref<Ship>>& exceptShips = {});
/// Not while a window hides the HUD, nor once the player has lost his own last ship: he is told of that defeat instead.
bool MayJudge();

// Waiting.

Task UntilHudShows();
Task UntilPlayerHasShip();
/// Lets so much time pass, and hardly any more once the fight is decided. From then on the chart stays closed, for
/// whoever sailed off before the referee has spoken would leave his victory behind.
Task Watch(float seconds, std::function<bool()> isDecided);
/// Lets the player look at what he has done, before the referee speaks.
Task Aftermath(float seconds);
/// Not with an enemy close by either.
bool MayLeave();
/// Looks after every `period` seconds.
Task Until(Test verdict, float period);
/// Until the last enemy has struck or gone down, and the player has seen her do it.
Task UntilWon(float period = 1, Test noEnemyLeft = NoEnemyLeft);
/// Shows a line of the tutorial for that long, unless a window or the chart is in the way.
Task Prompt(std::string line, float seconds = 0.5f);
/// Keeps a line of the tutorial on screen until the player has done as it says.
Task Instruct(std::string line, Test done);

// Bringing ships.

/// A point `searchRadius` from `pos` with nothing within `sphereRadius` of it; `pos` itself when there is none.
Vec3 GetFreeRandomPointAround(Vec3 pos, float searchRadius, float sphereRadius);
/// The same around the player's ship, which must exist.
Vec3 PointNearPlayer(float distance, float room);
/// A ship in her party's colours that belongs to neither the mission's record nor the player's fleet.
Ship& Launch(int typeID, Vec3 pos, eParty party, eAI behaviour);
/// Brings a ship over the horizon and announces her. Without open water there she does not come.
void BringStranger(int typeID, eParty party, eAI behaviour, const std::string& announcementKey);
/// The first ship that flies the flag of a nation, if any.
Ship* FindNationShip();

/// Pays the ordinary victory, shows it and opens the way to the chart.
void Win();

}  // namespace Referee
