#pragma once

#include "engine/Engine.h"

enum class Key : int;

ENUM(KbdShortcut, None, KeyboardHelp, Back, NextShip, ZoomOnOff, ThrowBarrel, Fire, ShowHideBatteries, FireMortar,
     MoveMortar, LeftRightBatteries, FrontBackBatteries, SelectBombs, SelectChainballs, SelectGrapeshots,
     SelectCannonballs, SelectDouble, SetFrontSails, SetBackSails, ShowShipInfo, ShowShipsList, ShowCargoShop, ShowMap,
     ShowMultiplayerChat, Pause, SteerLeft, SteerRight, Testing_FreeCamera, FreeCameraLeft, FreeCameraRight,
     FreeCameraForward, FreeCameraBackward, FreeCameraUp, FreeCameraDown, FreeCameraFast1, FreeCameraFast2,
     Testing_UpdatePalmMesh, Testing_ReloadTrl, Testing_HitCannons, Testing_ReloadTasks, Testing_NextTask,
     Testing_PrevTask, Testing_SwitchNoTripHours, Testing_NextResolution, Testing_TakeScreenshot, Testing_NextLanguage,
     Testing_TakeScreenshotAllRes, Testing_NextHour, Testing_SlowMotion, Testing_ShipMove1, Testing_ShipMove2,
     SetGameSpeed, ShowTavern, ShowCompass, ZoomIn, ZoomOut, TopView);

/// The key that an action is bound to.
struct KbdShortcutCode {
  KbdShortcut shortcut;
  Key key;
  bool customizable = true;
};

/// The game's keyboard actions and their keys. The player's own bindings are kept in the
/// preferences; the developers' keys are fixed.
///
/// A key has one taker: a rebinding, else a text field that the key writes in, else the open window, else the game.
/// Whoever is not one of the first two asks here, rather than the engine's input.
class KeyboardShortcuts {
public:
  static void Init();

  static Key GetKeyCode(KbdShortcut shortcut);
  static bool WasPressed(Key key);
  static bool GetKeyDown(KbdShortcut shortcut);
  static bool GetKey(KbdShortcut shortcut);
  /// The key's name for a text, in the player's language.
  static std::string GetKeyName(KbdShortcut shortcut);

  // Rebinding.
  static const std::vector<KbdShortcutCode>& GetCustomShortcutKeys();
  /// Takes the key away from any other action that has it.
  static void SetCustomShortcutKey(KbdShortcut shortcut, Key key);
  static void ResetCustomShortcuts();
  static void SaveCustomChanges();
  static void SaveCustomShortcuts();
  static void LoadCustomShortcuts();

  static void UpdateBackShortcut();
  /// Until the next update of the back key, every key that is pressed is meant as a new binding.
  static void BlockBackShortcut();

private:
  static bool IsTaken(Key key);
  static void CopyCustomShortcutsFromDefault();

  static inline std::vector<KbdShortcutCode> customShortcutKeys;
  static inline bool initialized = false;
  static inline bool changedCustom = false;
  static inline bool rebinding = false;
};
