// An attentive beginner at the keyboard. He looks up a few times a second, makes for the nearest enemy, turns his
// broadside to her and fires when she looks to be abeam. He never leads a shot, changes ammunition or repairs.
#include "../Pilot.h"
#include "engine/input/Input.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/factions/eParty.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "world/weather/Weather.h"

namespace {

// At 60 frames a second, a glance every 0.3 s.
constexpr int kGlanceFrames = 18;
// 54000 frames, which is 15 minutes of play.
constexpr int kLongestFightFrames = 15 * 60 * 60;

// Metres.
constexpr float kManGunsWithin = 200;
// Lies inside kManGunsWithin, so the guns are manned and the side chosen before she comes within
// range.
constexpr float kFireWithin = 110;
constexpr float kTurnAbeamWithin = 80;

// Degrees.
constexpr float kOnCourse = 8;
// She counts as abeam from 80 to 100 degrees on either side.
constexpr float kLooksAbeam = 10;
constexpr float kClearOfNoGoZone = 15;
constexpr float kApproachAngle = 20;

// Posts the state outright, even when the key is already up or down.
void Hold(KbdShortcut shortcut, bool down) { Input::PostKey(KeyboardShortcuts::GetKeyCode(shortcut), down); }

// Within 8 degrees of the course both keys are let go. A turn of 20 holds right and frees left.
void Steer(float degrees) {
  Hold(KbdShortcut::SteerLeft, degrees < -kOnCourse);
  Hold(KbdShortcut::SteerRight, degrees > kOnCourse);
}

/// Positive to starboard.
float BearingOf(const Ship& own, const Ship& enemy) {
  // The height is dropped, so only the compass direction counts. DeltaAngle wraps round: heading
  // 350 with the enemy at 10 gives 20, not -340.
  const Vec3 offset = enemy.object->Position() - own.object->Position();
  return DeltaAngle(own.object->EulerAngles().y, ToEuler(LookRotation(WithY(offset, 0))).y);
}

/// A turn that would end in the no-go zone stops at its edge, on the present tack.
float ClearOfWind(const Ship& own, float turn) {
  // How far the bow lies from the wind's eye, with the sign telling the tack.
  const float offWind = DeltaAngle(Weather::windAngle + 180, own.object->EulerAngles().y);
  const float closest = own.deadAngle + kClearOfNoGoZone;
  // With a dead angle of 40 the edge is at 55. At 70 off the wind a turn of -60 would end at 10,
  // so it is cut to 55 - 70 = -15. A turn that ends beyond the zone on the other tack is left
  // whole.
  return std::abs(DeltaAngle(0, offWind + turn)) < closest ? Sign(offWind) * closest - offWind : turn;
}

/// Sets the helm, and returns the one key that he taps at this glance.
KbdShortcut Glance(const Ship& own, const Ship& enemy) {
  const float distance = Distance(own.object->Position(), enemy.object->Position());
  const float bearing = BearingOf(own, enemy);
  // Far off, she is kept 20 degrees off the bow; within 80 m, abeam. With her at 60 to starboard
  // the turn is 40 from afar, but -30 close to.
  Steer(ClearOfWind(own, bearing - Sign(bearing) * (distance < kTurnAbeamWithin ? 90 : kApproachAngle)));

  // The order matters, as only one key is tapped at a glance: sails first, then the guns, then the
  // side, and only then a shot.
  if (own.sailState == eSailState::none || own.sailState == eSailState::back) return KbdShortcut::SetFrontSails;
  if (own.sailState == eSailState::front) return KbdShortcut::SetBackSails;
  if (own.mode != eShipMode::guns) return distance < kManGunsWithin ? KbdShortcut::Fire : KbdShortcut::None;
  const batteryDirection side = bearing > 0 ? batteryDirection::right : batteryDirection::left;
  if (ShipControl::GetBatteryDir() != side) return KbdShortcut::LeftRightBatteries;
  const bool bears = distance < kFireWithin && std::abs(std::abs(bearing) - 90) < kLooksAbeam;
  return bears && own.CanFire(side) ? KbdShortcut::Fire : KbdShortcut::None;
}

// The key stays down for one frame, which Fight takes off the time to the next glance.
void Tap(Pilot& pilot, KbdShortcut shortcut) {
  if (shortcut == KbdShortcut::None) return;
  Hold(shortcut, true);
  pilot.RunFrames();
  Hold(shortcut, false);
}

void Report(const char* outcome, double seconds, int salvos) {
  const Ship* own = ShipControl::GetShip();
  // The weaker side of the hull counts, and 0 if the ship is lost.
  const float hull = own ? std::min(own->HullCondition(true), own->HullCondition(false)) : 0;
  fmt::print("fight {} after {:.0f} s and {} salvos: {} ships, hull {:.2f}, {} round shot\n", outcome, seconds, salvos,
             ShipControl::GetShips().size(), hull, own ? own->GetAmmo(eCargo::ball) : 0);
}

void Fight(Pilot& pilot, Words& words) {
  // Must be asked before the time is read, which uses up the word. With a time given, running out
  // of it or losing is reported but is no failure.
  const bool mustWin = words.AtEnd();
  const int limit = words.Frames(kLongestFightFrames);
  const auto won = [] { return !ShipsManager::IsEnemyShip(eParty::player); };
  int frames = 0;
  int salvos = 0;
  for (; frames < limit && ShipControl::GetShip() && !won(); frames += kGlanceFrames) {
    // Fetched again at each glance, because the ship may be lost or another take her place.
    const Ship& own = *ShipControl::GetShip();
    const Ship* enemy = ShipsManager::FindNearestShipEnemyParty(&own);
    const KbdShortcut key = enemy ? Glance(own, *enemy) : KbdShortcut::None;
    // Counted before the tap, since the same key outside gun mode only mans the guns and is no
    // salvo.
    salvos += key == KbdShortcut::Fire && own.mode == eShipMode::guns;
    Tap(pilot, key);
    // 17 frames after a tap and 18 without, so each round of the loop lasts 18.
    pilot.RunFrames(kGlanceFrames - (key != KbdShortcut::None));
  }
  // Lets both helm keys go, or they would stay down for the commands that follow.
  Steer(0);
  Report(!ShipControl::GetShip() ? "lost" : won() ? "won" : "undecided", frames * Pilot::kFrameSeconds, salvos);
  if (mustWin && !(ShipControl::GetShip() && won())) throw PilotFailure("the fight was not won");
}

// Registers the command when the program's static objects are initialised.
const bool kRegistered = Pilot::AddCommands({
    {"fight [TIME]", "steers and fires by the keys like a beginner: until he wins, or for that long at most", Fight},
});

}  // namespace
