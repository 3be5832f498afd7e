/*
 * Binds each game action to one key and answers whether that key is held or was just pressed. A
 * constant table supplies the defaults. Init copies its customizable rows into a working list and
 * lays the bindings from the preferences over them, and lookups search that list before the table.
 * Edits change the list and set a flag, which SaveCustomChanges turns into a write. MUI_Input
 * holds its own copy of the back key, so each edit has to renew it.
 */
#include "ui/keyboard/KeyboardShortcuts.h"

#include <utility>

#include "engine/core/Json.h"
#include "engine/input/Input.h"
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "ui/input/MUI_Input.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_InputText.h"

namespace {

using enum KbdShortcut;

constexpr std::string_view shortcutsSaveName = "shortcuts";
// Rows marked with this stay out of the customizable list, so they can share a key with other
// rows, as O serves the game speed and two testing actions.
constexpr bool kFixed = false;

/// In the order of the keyboard window and of the stored bindings.
constexpr KbdShortcutCode defaultShortcutKeys[] = {
    {Back, Key::Escape},
    {KeyboardHelp, Key::F1},
    {ShowShipInfo, Key::F2},
    {ShowShipsList, Key::F3},
    {ShowCargoShop, Key::F4},
    {ShowMap, Key::F5},
    {ShowTavern, Key::F6},
    {ShowCompass, Key::F8},
    {KbdShortcut::Pause, Key::P},
    {SetGameSpeed, Key::O},
    {NextShip, Key::Q},
    {ZoomOnOff, Key::F},
    {SetFrontSails, Key::W},
    {SetBackSails, Key::S},
    {SteerLeft, Key::A},
    {SteerRight, Key::D},
    {ShowHideBatteries, Key::Z},
    {Fire, Key::Space},
    {LeftRightBatteries, Key::X},
    {FrontBackBatteries, Key::C},
    {SelectBombs, Key::Alpha1},
    {SelectChainballs, Key::Alpha2},
    {SelectGrapeshots, Key::Alpha3},
    {SelectCannonballs, Key::Alpha4},
    {SelectDouble, Key::Alpha5},
    {ThrowBarrel, Key::B},
    {FireMortar, Key::R},
    {MoveMortar, Key::E},
    {ShowMultiplayerChat, Key::BackQuote},
    {ZoomIn, Key::LeftBracket},
    {ZoomOut, Key::RightBracket},
    {TopView, Key::Quote},
    {FreeCameraLeft, Key::LeftArrow},
    {FreeCameraRight, Key::RightArrow},
    {FreeCameraForward, Key::UpArrow},
    {FreeCameraBackward, Key::DownArrow},
    {FreeCameraUp, Key::KeypadPlus},
    {FreeCameraDown, Key::KeypadMinus},
    {FreeCameraFast1, Key::LeftControl},
    {FreeCameraFast2, Key::RightControl},
    {Testing_FreeCamera, Key::F10, kFixed},
    {Testing_UpdatePalmMesh, Key::O, kFixed},
    {Testing_ReloadTrl, Key::O, kFixed},
    {Testing_HitCannons, Key::L, kFixed},
    {Testing_ReloadTasks, Key::Y, kFixed},
    {Testing_NextTask, Key::T, kFixed},
    {Testing_PrevTask, Key::R, kFixed},
    {Testing_SwitchNoTripHours, Key::F4, kFixed},
    {Testing_NextResolution, Key::F5, kFixed},
    {Testing_TakeScreenshot, Key::F6, kFixed},
    {Testing_NextLanguage, Key::F7, kFixed},
    {Testing_TakeScreenshotAllRes, Key::F9, kFixed},
    {Testing_NextHour, Key::F12, kFixed},
    {Testing_SlowMotion, Key::F11, kFixed},
    {Testing_ShipMove1, Key::LeftAlt, kFixed},
    {Testing_ShipMove2, Key::RightAlt, kFixed},
};

}  // namespace

void KeyboardShortcuts::Init() {
  // The flag is set before the work, because UpdateBackShortcut comes back here through GetKeyCode
  // and GetCustomShortcutKeys and would otherwise recurse without end.
  if (std::exchange(initialized, true)) return;
  CopyCustomShortcutsFromDefault();
  // Loading only overwrites rows that are already in the list, so the defaults have to be copied
  // first.
  LoadCustomShortcuts();
  UpdateBackShortcut();
}

void KeyboardShortcuts::CopyCustomShortcutsFromDefault() {
  customShortcutKeys.clear();
  for (const KbdShortcutCode& binding : defaultShortcutKeys) {
    // Without multiplayer the chat action is absent from the list, so it is neither shown for
    // rebinding nor loaded nor saved.
    const bool useless = binding.shortcut == ShowMultiplayerChat && !GameConfig::IsMultiplayerEnabled();
    if (binding.customizable && !useless) customShortcutKeys.push_back(binding);
  }
}

Key KeyboardShortcuts::GetKeyCode(KbdShortcut shortcut) {
  for (const KbdShortcutCode& binding : GetCustomShortcutKeys()) {
    // An action that lost its key to another one returns Key::None here; it does not fall back to
    // its default.
    if (binding.shortcut == shortcut) return binding.key;
  }
  // Reached by the fixed actions, and by the chat action when multiplayer is off.
  for (const KbdShortcutCode& binding : defaultShortcutKeys) {
    if (binding.shortcut == shortcut) return binding.key;
  }
  Log::Error("KeyboardShortcuts.GetKey - unknown shortcut {}", EnumName(shortcut));
  return Key::None;
}

// During a rebinding every key counts as taken, so WasPressed and GetKey answer false whatever the
// player presses.
bool KeyboardShortcuts::IsTaken(Key key) { return rebinding || MUI_InputText::Takes(key); }

bool KeyboardShortcuts::WasPressed(Key key) { return Input::WasPressed(key) && !IsTaken(key); }

bool KeyboardShortcuts::GetKeyDown(KbdShortcut shortcut) { return WasPressed(GetKeyCode(shortcut)); }

bool KeyboardShortcuts::GetKey(KbdShortcut shortcut) {
  const Key key = GetKeyCode(shortcut);
  return Input::IsHeld(key) && !IsTaken(key);
}

std::string KeyboardShortcuts::GetKeyName(KbdShortcut shortcut) {
  // None is in neither table, so looking it up would log an error.
  if (shortcut == None) return "";
  constexpr std::string_view kDigitPrefix = "Alpha";
  const std::string name = EnumName(GetKeyCode(shortcut));
  if (Trl::Has("tKeyName_" + name)) return Trl::Get("tKeyName_" + name);
  // Without a translation, Alpha1 is shown as 1.
  return name.starts_with(kDigitPrefix) ? name.substr(kDigitPrefix.size()) : name;
}

const std::vector<KbdShortcutCode>& KeyboardShortcuts::GetCustomShortcutKeys() {
  Init();
  return customShortcutKeys;
}

void KeyboardShortcuts::SetCustomShortcutKey(KbdShortcut shortcut, Key key) {
  Init();
  for (KbdShortcutCode& binding : customShortcutKeys) {
    // Clearing comes before setting, so choosing the key that an action already has leaves it
    // bound. With the defaults, giving F to NextShip leaves ZoomOnOff on Key::None and nothing on
    // Q.
    if (binding.key == key) binding.key = Key::None;
    if (binding.shortcut == shortcut) binding.key = key;
  }
  UpdateBackShortcut();
  changedCustom = true;
}

void KeyboardShortcuts::ResetCustomShortcuts() {
  Init();
  CopyCustomShortcutsFromDefault();
  UpdateBackShortcut();
  changedCustom = true;
}

void KeyboardShortcuts::SaveCustomChanges() {
  // The flag is cleared as it is tested, so another call without new edits writes nothing.
  if (std::exchange(changedCustom, false)) SaveCustomShortcuts();
}

void KeyboardShortcuts::SaveCustomShortcuts() {
  std::vector<std::string> members;
  for (const KbdShortcutCode& binding : GetCustomShortcutKeys()) {
    // Actions are stored by name and keys by number: KbdShortcut can be reordered without harm to
    // stored bindings, but renumbering Key would change their meaning.
    members.push_back(fmt::format("\"{}\":{}", EnumName(binding.shortcut), int(binding.key)));
  }
  Prefs::SetString(shortcutsSaveName, R"({"shortcuts":{)" + Str::Join(members, ",") + "}}");
  Prefs::Save();
}

void KeyboardShortcuts::LoadCustomShortcuts() {
  const Json stored = Json::Parse(Prefs::GetString(shortcutsSaveName))["shortcuts"];
  for (KbdShortcutCode& binding : customShortcutKeys) {
    // An action with no stored number keeps the default copied before.
    if (const auto code = stored[EnumName(binding.shortcut)].AsInt()) binding.key = Key(*code);
  }
}

void KeyboardShortcuts::UpdateBackShortcut() {
  MUI_Input::backKeyCode = GetKeyCode(Back);
  rebinding = false;
}

void KeyboardShortcuts::BlockBackShortcut() {
  // With no back key set, the key bound to Back can itself be pressed as a new binding.
  // UpdateBackShortcut has to follow, or shortcuts stay mute.
  MUI_Input::backKeyCode = Key::None;
  rebinding = true;
}
