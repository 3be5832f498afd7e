// The player's orders to the controlled ship: stance, sails, cannons and stores.
#include <utility>

#include "sea/MatchQueries.h"
#include "sea/ambience/Seagull.h"
#include "sea/ambience/ShipAudioAmbient.h"
#include "sea/command/ShipControl.h"
#include "sea/weapons/CannonBattery.h"
#include "sea/weapons/Mortar.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "ui/hints/Message.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

namespace {

// Seconds that a status from ShowStatus stays up. FireAuto gives its reminder the same time.
constexpr float kStatusSeconds = 3;
constexpr float kThrowSeconds = 1;
constexpr float kMortarReach = 170;
/// Raising the speed slider past this sets the sails of a ship that lies stopped.
constexpr float kSliderGetUnderWay = 0.15f;

void ShowStatus(const char* key) { Message::Show(Trl::Get(key), kStatusSeconds); }

bool HasFrontSails(eSailState state) { return state == eSailState::front || state == eSailState::full; }
bool HasBackSails(eSailState state) { return state == eSailState::back || state == eSailState::full; }

// Puts together again what HasFrontSails and HasBackSails take apart, so that one set of sails can
// change while the other stays. Under full sail, SetSail(0) asks for (false, true) and leaves her
// with the back sails alone.
eSailState SailState(bool front, bool back) {
  if (front) return back ? eSailState::full : eSailState::front;
  return back ? eSailState::back : eSailState::none;
}

/// Tells whether this order is the one that put her under full sail.
bool OrderSails(ShipControl& command, eSailState wanted) {
  // The new state is stored before UpdateShipMode runs, because the statuses and sail buttons are
  // chosen from ship->sailState. The old one is kept to pick the sounds. Repeating the present
  // order still refreshes the HUD, but makes no sound.
  const eSailState before = std::exchange(command.ship->sailState, wanted);
  command.UpdateShipMode();
  if (wanted == before) return false;

  // Going from full to one set of sails matches neither branch and is silent. Raising both from a
  // stop takes two orders: none to front plays set_sail, then front to full plays full_speed_sail.
  if (wanted == eSailState::none) {
    SoundManager::Play(eSoundFX::stop_sail);
  } else if (before == eSailState::none) {
    SoundManager::Play(eSoundFX::set_sail);
    ShipAudioAmbient::OpenSails();
  }
  if (wanted == eSailState::full) SoundManager::Play(eSoundFX::full_speed_sail);
  return wanted == eSailState::full;
}

// Called with on = false in port too, so the button that opens the fire controls has to test for
// port itself. In battle both it and the compass follow the ship's mode, not the sails.
void ShowBattleStations(ShipControl& command, bool on) {
  SetActive(command.fireUI, on);
  SetActive(command.showFireUIbutton, !on && !Player::IsInBaseOrTown());
  SetActive(command.gunsModeCompass, on);
  command.mortarRange->SetActive(on && command.hasMortar);
  if (const Mortar* mortar = command.ship->GetMortar(); mortar && on) {
    // The point of impact is taken in the world and then turned into the ship's own frame, with
    // its height flattened to 0. It is worked out only when this function runs, which is why
    // MoveMortar goes through UpdateShipMode.
    const Vec3 impact = mortar->object->Position() + mortar->object->Forward() * kMortarReach;
    command.mortarRange->SetLocalPosition(WithY(command.ship->object->ToLocal(impact), 0));
  }
}

std::optional<batteryDirection> FirstArmedSide(const Ship& ship) {
  using enum batteryDirection;
  // The order is the preference when the side asked for has no active battery: bow, stern, then
  // right before left.
  for (batteryDirection side : {front, back, right, left}) {
    if (ship.GetActiveBattery(side)) return side;
  }
  return std::nullopt;
}

// A white flag and one's own party are spared in every game. In a match the match decides about
// the rest; otherwise the player's home party and the shooter's friend are spared as well.
bool IsFairGame(eParty shooter, eParty target) {
  if (target == eParty::whiteFlag || target == shooter) return false;
  if (MultiplayerGame::instance) return MultiplayerGame::instance->ArePartiesEnemies(shooter, target);
  return target != Player::homeParty && target != Party::GetFriend(shooter);
}

/// One throw of either kind a second.
void Throw(ShipControl& command, void (Ship::*what)()) {
  if (!command.ship || command.throwTime > Time::Now()) return;
  // Barrels and oil share this one time, so throwing a barrel also holds back the oil. The wait
  // begins whatever the ship makes of the order, since the throw returns nothing.
  command.throwTime = Time::Now() + kThrowSeconds;
  std::invoke(what, *command.ship);
  command.UpdateAmmoText();
}

/// The gunners must draw what they have loaded. They refuse if that would leave them without any, unless those are the
/// last shells, and the mortar needs them.
void LoadWith(ShipControl& command, eCargo shot, bool twice) {
  CannonBattery* guns = command.battery;
  if (!command.ship || !guns) return;
  // Shot of the same kind that is already in the guns counts as available. With none in the hold
  // and 6 cannons loaded singly with balls, an order for double shot finds 0 + 6, which is enough
  // for the 2 it needs. For another kind drawn is 0, and the hold alone must supply it.
  const int drawn = guns->ammoType == shot ? guns->GetCannonsCount() * (guns->IsDouble() ? 2 : 1) : 0;
  const bool isMissing = command.ship->GetAmmo(shot) + drawn < (twice ? 2 : 1);
  if (isMissing) {
    ShowStatus("tMsgNoShot");
    if (!command.GunsHoldLastShells()) return;
  }
  // Must be read before the orders below, which can set the battery loading. Compared with Ready()
  // afterwards, it tells whether a loaded battery has to start over, and only then is tShotChanged
  // shown.
  const bool loaded = guns->Ready() && !guns->NoAmmo();
  // Only round shot can be asked for twice, or once again: hence before and after the change.
  command.ship->SetDouble(command.batteryDir, twice);
  command.ship->SetAmmo(command.batteryDir, shot);
  command.ship->SetDouble(command.batteryDir, twice);
  // A battery that has nothing in it after the change is told to load here, so the order is not
  // left waiting for another one.
  if (guns->NoAmmo()) guns->Load();
  if (!isMissing && loaded && !guns->Ready()) ShowStatus("tShotChanged");
  ShipControl::UpdateUI();
}

}  // namespace

// Stance and sails.

void ShipControl::SetShipMode(eShipMode m) {
  // The mode is written before UpdateShipMode, which reads it. In guns mode that call may reach
  // SetBattery, and SetBattery may come back here with sail for a ship that has nothing to fight
  // with.
  if (!ship || !IsSailingAllowed()) return;
  ship->mode = m;
  UpdateShipMode();
  if (m == eShipMode::guns) SoundManager::Play(eSoundFX::start_armed);
}

// One step up or down a ladder. Up from a stopped ship in guns mode gives full sail, still in guns
// mode; a further step up goes to sail mode. Down from sail mode gives guns mode; down again stops
// her if she is under full sail. With only one set of sails in guns mode, a step down changes
// nothing but the refreshed HUD.
void ShipControl::ChangeShipMode(int d) {
  if (!ship || !IsSailingAllowed()) return;
  const bool fighting = ship->mode == eShipMode::guns;
  if (d > 0 && fighting) {
    if (ship->sailState == eSailState::none) {
      ship->FullSail();
    } else {
      ship->mode = eShipMode::sail;
    }
  } else if (d < 0 && fighting) {
    if (ship->sailState == eSailState::full) ship->Stop();
  } else if (d < 0 && ship->mode == eShipMode::sail) {
    // Returns at once, because SetShipMode does its own UpdateShipMode and plays the sound of
    // arming.
    return SetShipMode(eShipMode::guns);
  }
  UpdateShipMode();
}

void ShipControl::UpdateShipMode() {
  if (!ship) return;
  const bool furled = ship->sailState == eSailState::none;
  // SetBattery can call SetShipMode(sail), which runs this whole function once more before
  // returning. The mode is therefore tested afresh below and not remembered from above.
  if (ship->mode == eShipMode::guns && !battery) SetBattery(batteryDir);
  // A ship without a single gun has just been stood down again.
  if (ship->mode == eShipMode::guns) {
    ShowStatus(furled ? "tReloadMode" : "tBattleMode");
    ShowBattleStations(*this, true);
  } else if (ship->mode == eShipMode::sail) {
    if (!Player::IsInBaseOrTown() && !IsBattleshipsMatch()) ShowStatus(furled ? "tStopMode" : "tSailingMode");
    ShowBattleStations(*this, false);
  }
  // These follow the mode's status, so with a single set of sails they are the last to be shown.
  if (ship->sailState == eSailState::back) ShowStatus("tBackSails");
  if (ship->sailState == eSailState::front) ShowStatus("tFrontSails");

  // At once, so that a second press of the key undoes the first instead of repeating it.
  UpdateSailButtons();
  UpdateBattery();
}

// Any positive value sets the front sails, and zero or less furls them. The back sails are carried
// over from the present state.
void ShipControl::SetSail(float a) {
  if (ship && IsSailingAllowed()) OrderSails(*this, SailState(a > 0, HasBackSails(ship->sailState)));
}

void ShipControl::SetSailBack(float a) {
  if (!ship || !IsSailingAllowed()) return;
  // OrderSails already plays OpenSails when she leaves a stop. This one is for the step from front
  // to full, where the second set opens.
  if (OrderSails(*this, SailState(HasFrontSails(ship->sailState), a > 0))) ShipAudioAmbient::OpenSails();
}

// Needs a ship: both callers, UpdateShipMode and UpdatePlayerAndEnemyInfo, check for one first. In
// each pair exactly one of the two buttons is asked to show.
void ShipControl::UpdateSailButtons() {
  const bool front = HasFrontSails(ship->sailState);
  const bool back = HasBackSails(ship->sailState);
  SetActive(sailOnButton, !front);
  SetActive(sailOffButton, front);
  SetActive(sailOnBackButton, !back);
  SetActive(sailOffBackButton, back);
}

void ShipControl::OnSailSpeedChangedCallback(MUI_SliderVertical* /*slider*/, float oldVal, float newVal) {
  if (!ship || ship->sailState != eSailState::none || Player::IsInBaseOrTown()) return;
  // Only the crossing counts: 0.1 to 0.3 sets the sails, 0.3 to 0.6 does not. The two orders take
  // her from none to front and then to full.
  if (oldVal <= kSliderGetUnderWay && newVal > kSliderGetUnderWay) {
    SetSail(1);
    SetSailBack(1);
  }
}

// Cannons.

batteryDirection ShipControl::GetBatteryDir() { return instance ? instance->batteryDir : batteryDirection::right; }

// Selects the side that fires. True means that batteryDir and battery now belong together and the
// HUD has been refreshed; on false both are unchanged by this call's own selection. With
// selectActive an unarmed side is replaced by the first armed one, without it the request is
// refused.
bool ShipControl::SetBattery(batteryDirection a, bool selectActive) {
  if (!ship || ship->mode == eShipMode::sail || !IsSailingAllowed()) return false;
  if (!ship->GetActiveBattery(a)) {
    if (!selectActive) return false;
    const auto armed = FirstArmedSide(*ship);
    if (!armed) {
      // A mortar alone is reason enough to stay in guns mode, though no battery can be selected
      // then.
      if (!ship->GetMortar()) SetShipMode(eShipMode::sail);
      return false;
    }
    a = *armed;
  }
  if (a != batteryDir) SoundManager::Play(eSoundFX::set_ammo);
  batteryDir = a;
  // Fetched even if the side is the same, because battery may still be null from before the first
  // selection.
  battery = ship->GetActiveBattery(a);
  UpdateUI();
  return true;
}

void ShipControl::Fire(batteryDirection i) {
  if (!ship) return;
  Seagull::Fire();
  ship->Fire(i);
}

void ShipControl::FireAuto() {
  // The order to fire is passed on below in any case; this only tells the player why nothing may
  // happen. A battery that has lost all its cannons gives no reminder.
  if (battery && battery->GetExistingCannons() > 0 && (battery->NoAmmo() || !battery->Ready())) {
    // A status would cover all news for whoever keeps pressing.
    Message::Hide();
    // Lack of shot is tested first, so an empty battery that is also not ready is reported as
    // empty and not as loading.
    Message::Remind(Trl::Get(battery->NoAmmo() ? "tMsgNoShot" : "tMsgStillLoading"), kStatusSeconds);
  }
  Fire(batteryDir);
  UpdateUI();
}

// Fires the selected battery only in guns mode, when it can fire and CastFire finds a living enemy
// in its line. It goes through FireAuto, so the HUD is refreshed too.
void ShipControl::CheckAutoFire() {
  if (ship && ship->mode == eShipMode::guns && ship->CanFire(batteryDir) && CastFire(batteryDir)) FireAuto();
}

bool ShipControl::CastFire(batteryDirection d) const {
  const Ship* target = ship ? ship->CastFire(d, 0, 1) : nullptr;
  return target && target->IsAlive() && IsFairGame(ship->party, target->party);
}

// True when the hold has no shells for the mortar but the selected battery is loaded with them.
// LoadWith then lets an order for missing shot through, and UpdateAmmoText withholds the offer of
// free balls. Both check for a ship before they call, as this does not.
bool ShipControl::GunsHoldLastShells() const {
  return hasMortar && !AreMortarsOutOfPlay() && ship->GetAmmo(eCargo::explball) == 0 && battery &&
         battery->ammoType == eCargo::explball && battery->GetCannonsCount() > 0;
}

void ShipControl::OnChangedAutoFire(bool /*on*/) { MUI_data::Save(); }

// While an offer stands, asking for balls opens it instead of loading. Other shot is loaded as
// usual. The count comes from the latest UpdateAmmoText.
void ShipControl::SetAmmo(eCargo a) {
  if (a == eCargo::ball && freeEmergencyAmmoForVideoCurrCount > 0) return OfferEmergencyAmmo();
  LoadWith(*this, a, false);
}

void ShipControl::SetDouble() {
  if (freeEmergencyAmmoForVideoCurrCount > 0) return OfferEmergencyAmmo();
  LoadWith(*this, eCargo::ball, true);
}

// Barrels, oil, rum and the mortar.

void ShipControl::ThrowBarrel() {
  // The key is there for everybody, the button only with the skill.
  if (!Player::upgrade.Has(eSkill::barrel1)) return ShowStatus("tCargoD_barrelTrap");
  Throw(*this, &Ship::ThrowBarrel);
}

void ShipControl::ThrowOil() { Throw(*this, &Ship::ThrowOil); }

void ShipControl::SetThrowDir() {
  if (!ship || throwBarrelDirIcons.empty()) return;
  // Wraps round: with three icons, direction 2 is followed by 0. An empty list has been turned
  // away above, since it would mean a division by zero. The number is also the index of the icon
  // that UpdateThrowBarrelDir lights.
  ship->SetThrowBarrelDir((ship->GetThrowBarrelDir() + 1) % int(throwBarrelDirIcons.size()));
  UpdateThrowBarrelDir();
}

void ShipControl::UseRum() {
  if (!ship) return;
  ship->UseRum();
  // Also takes the rum's count off the HUD for as long as the ship is using it.
  UpdateAmmoText();
}

void ShipControl::FireMortar() {
  if (ship && ship->FireMortar()) UpdateAmmoText();
}

void ShipControl::MoveMortar() {
  // The marker of the mortar's range is placed by ShowBattleStations, which runs from here only by
  // way of UpdateShipMode.
  if (ship && ship->MoveMortar()) UpdateShipMode();
}
