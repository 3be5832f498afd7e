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

/// What this device does with a hit.
enum class Verdict {
  apply,
  applyForPausedOwner,  ///< To the copy; her owner hears the exact losses later.
  reportToOwner,
  ignore,  ///< Another device sees the same hit and answers for it.
};
enum class Loss { hullRight, hullLeft, sailFront, sailBack, crew };

/// A call from the deck, heard only aboard the ship that the player commands.
void Call(const Ship& ship, eSoundFX sound);

/// A player's hits are worked out on his own device, all others on that of the ship's owner.
Verdict Judge(const Ship& ship, eParty byParty);
/// Takes points from her papers, and enters them in the mission's or the match's accounts.
void Take(Ship& ship, Loss loss, int points, eParty byParty, Verdict verdict = Verdict::apply);
/// Her next event string will carry her condition.
void MarkChanged(Ship& ship, eParty byParty);
void WarnUnderAttack(const Ship& ship, int points, eParty byParty);
/// The share of grape shot that gets through that side.
float CrewExposure(const Ship& ship, bool right);
void TearSails(Ship& ship, bool back, int points);
void MendSails(Ship& ship, bool back, float points);

bool HasRespawnLeft(const Ship& ship);
/// A side is stove in: she leaves the fleet, is counted, and sinks. `announce` tells the other players.
void Founder(Ship& ship, eParty byParty, eParty hitByParty, bool leavesFleet, bool announce);
bool IsShorthanded(const Ship& ship);
/// A computer ship's last hands strike her colours, or set fire to her.
void StrikeOrBurn(Ship& ship, eParty byParty);
void RetireIfDismasted(Ship& ship, eParty byParty);

}  // namespace ShipRules
