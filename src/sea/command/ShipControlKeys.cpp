// Keys and tilt. Where the HUD has a button for it, a key presses that button, so that both do the very same.
#include "engine/physics/Collider.h"
#include "frame/platform/Platform.h"
#include "minigames/battleships/BattleshipsWindow.h"
#include "sea/MatchQueries.h"
#include "sea/camera/LockGameInput.h"
#include "sea/command/HudParts.h"
#include "sea/command/ShipControl.h"
#include "sea/command/Tilt.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/hints/IngameUI.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/keyboard/Window_KeyboardCustomization.h"
#include "ui/settings/MUI_data.h"

namespace {

constexpr float kTiltGain = 5;
constexpr float kTiltRudderRate = 40;  // Degrees a second.

bool Pressed(KbdShortcut shortcut) { return KeyboardShortcuts::GetKeyDown(shortcut); }

/// A show condition hides a button by switching off its parts.
bool Shows(const Object* button) {
  // A missing button counts as not showing, so callers may pass null. One without a collider shows
  // as long as it is active.
  if (!button || !button->IsActive()) return false;
  const Collider* hitBox = button->Get<Collider>();
  return !hitBox || hitBox->IsEnabled();
}

/// Clicks the first of the buttons that shows, and tells whether one did.
bool Click(Object* button, Object* otherwise = nullptr) {
  // The second button is tried only when the first does not show. Given an opening and a closing
  // button, of which one shows at a time, a single key thus works both ways.
  Object* shown = Shows(button) ? button : otherwise;
  if (!Shows(shown)) return false;
  shown->Send("Click");
  return true;
}

/// Toggles between two opposite batteries; from one of the other two it takes `first` if that has cannons.
void SwitchBattery(ShipControl& command, batteryDirection first, batteryDirection second) {
  // With the batteries folded away, the press only brings them out; the selection changes from the
  // next press on.
  if (Click(command.showBatteriesButton)) return;
  // `false` keeps SetBattery from giving way to another side, so its answer tells whether this
  // side could be taken. With left and right: from front he gets left, or right if left has no
  // cannons; from right, a left without cannons leaves him where he is.
  if (command.batteryDir == first) {
    command.SetBattery(second, false);
  } else if (!command.SetBattery(first, false) && command.batteryDir != second) {
    command.SetBattery(second, false);
  }
}

void ShowHelp(ShipControl& command, bool on) {
  if (on) {
    IngameUI::Hide();
    Window_KeyboardCustomization::OnOpeningFromShortcut();
  } else {
    IngameUI::Show();
  }
  command.keyboardHelpScreen->SetActive(on);
}

Object* BattleshipsChatButton() {
  const Object* window = Mission_UI::inst ? Mission_UI::inst->windowMultiBattleships.get() : nullptr;
  const BattleshipsWindow* battleships = window ? window->Get<BattleshipsWindow>() : nullptr;
  return battleships ? battleships->chatButton.get() : nullptr;
}

void ReadSeaKeys(ShipControl& command) {
  using enum batteryDirection;
  // Reads the stance through `command.ship`, which therefore must not be null; UpdateKeyboard
  // checks that before it calls this function.
  const auto pressedAtGuns = [&](KbdShortcut key) { return Pressed(key) && command.ship->mode == eShipMode::guns; };

  if (Pressed(KbdShortcut::ZoomOnOff)) command.ZoomOnOff();
  if (Pressed(KbdShortcut::TopView)) command.SwitchTopView();
  if (Pressed(KbdShortcut::ThrowBarrel)) command.ThrowBarrel();
  // While the batteries are hidden, the key shows them instead of firing, so he sees which side is
  // selected before a shot leaves.
  if (Pressed(KbdShortcut::Fire) && !Click(command.showBatteriesButton)) command.FireAuto();
  if (Pressed(KbdShortcut::ShowHideBatteries)) Click(command.showBatteriesButton, command.hideBatteriesButton);
  if (pressedAtGuns(KbdShortcut::FireMortar)) command.FireMortar();
  if (pressedAtGuns(KbdShortcut::MoveMortar)) command.MoveMortar();
  if (Pressed(KbdShortcut::LeftRightBatteries)) SwitchBattery(command, left, right);
  if (Pressed(KbdShortcut::FrontBackBatteries)) SwitchBattery(command, front, back);
  if (pressedAtGuns(KbdShortcut::SelectBombs)) command.SetAmmo(eCargo::explball);
  if (pressedAtGuns(KbdShortcut::SelectChainballs)) command.SetAmmo(eCargo::chainball);
  if (pressedAtGuns(KbdShortcut::SelectGrapeshots)) command.SetAmmo(eCargo::crewball);
  if (pressedAtGuns(KbdShortcut::SelectCannonballs)) command.SetAmmo(eCargo::ball);
  if (pressedAtGuns(KbdShortcut::SelectDouble)) command.SetDouble();
  if (Pressed(KbdShortcut::SetFrontSails)) Click(command.sailOnButton, command.sailOffButton);
  if (Pressed(KbdShortcut::SetBackSails)) Click(command.sailOnBackButton, command.sailOffBackButton);
}

void ReadKeysThatOpen(ShipControl& command) {
  if (Pressed(KbdShortcut::KeyboardHelp) && command.keyboardHelpScreen) {
    ShowHelp(command, !Shows(command.keyboardHelpScreen));
  }
  if (Pressed(KbdShortcut::ShowShipInfo)) Click(command.showShipInfoButton);
  if (Pressed(KbdShortcut::ShowShipsList)) Click(command.showShipsManageButton, command.showAIManageButton);
  if (Pressed(KbdShortcut::ShowCargoShop)) Click(command.showCargoShopButton);
  if (Pressed(KbdShortcut::ShowMap)) {
    // A button that lies over the chart's own says why the fleet may not sail.
    const auto blocker = std::ranges::find_if(command.mapOffButtons, Shows);
    Click(blocker != command.mapOffButtons.end() ? *blocker : command.showMapButton);
  }
  if (Pressed(KbdShortcut::ShowMultiplayerChat)) Click(command.showKeyboardInputButton, BattleshipsChatButton());
  if (Pressed(KbdShortcut::ShowTavern)) Click(command.showTavernButton);
  if (Pressed(KbdShortcut::ShowCompass)) Click(command.showCompassButton, command.hideCompassButton);
}

void ReadKeysThatClose(ShipControl& command) {
  if (Pressed(KbdShortcut::KeyboardHelp) && Shows(command.keyboardHelpScreen)) ShowHelp(command, false);
  // Each key answers just to the closing buttons of its own window. If those do not show, Click
  // does nothing, and another window that is open stays open.
  if (Pressed(KbdShortcut::ShowShipInfo)) Click(command.hideShipInfoButton1, command.hideShipInfoButton2);
  if (Pressed(KbdShortcut::ShowShipsList)) Click(command.hideShipsManageButton, command.hideAIManageButton);
  if (Pressed(KbdShortcut::ShowCargoShop)) Click(command.hideCargoShopButton1, command.hideCargoShopButton2);
  if (Pressed(KbdShortcut::ShowMap)) Click(command.hideMapButton);
}

void ReadSpyglassKeys(ShipControl& command) {
  if (Pressed(KbdShortcut::ZoomOnOff)) Click(command.hideSpyglassButton);
  // The HUD may be hidden for other reasons than the spyglass, so its closing button is taken as
  // the sign that it is up.
  if (Pressed(KbdShortcut::TopView) && Shows(command.hideSpyglassButton)) command.SwitchTopView();
}

}  // namespace

void ShipControl::UpdateKeyboard() {
  if (!IsSailingAllowed()) return;
  // One group of keys is read per call: the closing keys while input is locked, the spyglass's
  // while the HUD is hidden, else the rest. Opening and closing share their keys, so reading both
  // groups in one call could open a window and close it again on the same press.
  if (LockGameInput::IsLockedInputKeys()) return ReadKeysThatClose(*this);
  if (!IngameUI::IsVisible()) return ReadSpyglassKeys(*this);

  // Comes first, so that sea keys pressed in the same frame go to the new ship.
  if (Pressed(KbdShortcut::NextShip)) ChangeShip(1);
  if (ship && !Player::IsInBaseOrTown()) ReadSeaKeys(*this);
  ReadKeysThatOpen(*this);
}

void HudParts::SteerByTilt(ShipControl& command) {
  if (command.ship && Tilt::IsActive() && !LockGameInput::IsLockedInputKeys() && IsSailingAllowed()) {
    // With a deflection of 0.5 this asks for 0.5 * 40 = 20 degrees a second.
    command.ship->SternAdd(Tilt::Deflection(kTiltGain) * kTiltRudderRate);
  }
}

bool ShipControl::IsShowSteeringWheel() {
  return !Platform::keyboardAvailable() || MUI_data::Get(eCheck::showKbdSteeringWheel);
}

void ShipControl::GameCondition_IsShowSteeringWheel(GameConditionResult& condition) {
  // Joined with `|=` so that a true already in the result is kept.
  condition.result |= IsShowSteeringWheel();
}
