#pragma once

#include "engine/Engine.h"

class Ship;
enum class eParty;
enum class eSoundFX;

/// Steps that several of Ship's source files take. Above all, a hit must have the same consequences whether it was
/// dealt on this device or reported by another.
namespace ShipRules {

/// More than any hull can take.
inline constexpr float kFatalDamage = 10000;

/// What this device does with a hit. In a match only a ship's owner takes her losses, books them for the attacker and
/// lets her strike or sink; her copies show what he reports. Whom a player's shots meet is settled on his own device,
/// which tells the owner, and stands in for him while he is paused.
enum class Verdict {
  apply,
  applyForPausedOwner,  ///< To the copy; her owner hears the exact losses later.
  reportToOwner,
  ignore,  ///< Another device sees the same hit and answers for it.
};
enum class Loss { hullRight, hullLeft, sailFront, sailBack, crew };

/// A call from the deck, heard only aboard the ship that the player commands.
void Call(const Ship& ship, eSoundFX sound);

Verdict Judge(const Ship& ship, eParty byParty);
/// Takes points from her papers, and enters them in the mission's or the match's accounts.
void Take(Ship& ship, Loss loss, int points, eParty byParty, Verdict verdict = Verdict::apply);
/// Her next event string will carry her condition.
void MarkChanged(Ship& ship, eParty byParty);
void WarnUnderAttack(const Ship& ship, int points, eParty byParty);
/// The share of grape shot that gets through that side.
float CrewExposure(const Ship& ship, bool right);
void TearSails(Ship& ship, bool back, float points);
void MendSails(Ship& ship, bool back, float points);

// What a loss leads to.

/// A side is stove in: she leaves the fleet, is counted, and sinks, unless she has a life left.
void Founder(Ship& ship, eParty byParty, eParty hitByParty);
bool IsShorthanded(const Ship& ship);
/// Too few are left to sail her: she strikes her colours, burns, or has a life left.
void GiveUp(Ship& ship, eParty byParty);
void SetAlight(Ship& ship);
void RetireIfDismasted(Ship& ship, eParty byParty);
/// Asks whether she still neither has struck nor gone down.
std::function<bool()> Resists(Ship& ship);
/// Of cargo that has come up or gone down, if he is near enough to look out for it.
void TellOfCargo(Vec3 place, const char* news, std::function<bool()> isTrue = {});

}  // namespace ShipRules
