#pragma once

#include "engine/Engine.h"

// The order of these is that of the stored settings string.
ENUM(eCheck, soundInterface, soundBattle, music, smoke, rain, controlAcc, sailOptimal, allFlagsPirates, autoFire,
     showKbdSteeringWheel, showMouseTooltips, showScreenshotButtonInPorts, showHelpers, autoFPS, showMerchantsAutoInfo,
     soundVoice, soundNature, autoSailSymbols, netShipsFromAllPorts, useColorSetup, useCustomColorSetup,
     customColorSetupSeparateTimeOfDays, showUITooltips, netOnlySelectedShips, wheelControlButtons, allFlagsHome,
     freelanceSmugglersFlag, autoTranslateChat, highFPS, num);
ENUM(eSlider, volumeInterface, volumeBattle, volumeMusic, scopeZoom, tmp, graphicsQuality, resolution, zoomSensitivity,
     accelerometerSensitivity, shipSpeed, volumeVoice, volumeNature, num);
ENUM(eCheckNotSaved, none, freeCamera, num);

/// The player's settings, kept for the whole process and stored as one string in the preferences.
/// No setter saves: whoever changes a setting calls `Save` when done. On a button, a click saves.
class MUI_data : public Component {
public:
  static constexpr int countB = int(eCheck::num);
  static constexpr int countF = int(eSlider::num);
  static constexpr int countNS = int(eCheckNotSaved::num);
  static constexpr int verNum = 2;

  /// One list of colour values for each time of day, the common one first; empty when there are none.
  static inline std::vector<std::vector<float>> customColorSetup;
  /// How much the UI is shrunk on this screen. Not saved.
  static inline float scale = 1;
  /// The stored settings have been loaded.
  static inline bool ready = false;
  /// The language may be wrapped between any two characters. Not saved.
  static inline bool lineBreakCH = false;

  static bool Get(eCheck option);
  static void Set(eCheck option, bool on);
  static void Switch(eCheck option) { Set(option, !Get(option)); }

  static float GetFloat(eSlider slider);
  /// Clamps to 0..1.
  static void SetFloat(eSlider slider, float value);
  /// Factors from 0.3 to 2.
  static float GetZoomSensitivity();
  static float GetAccelerometerSensitivity();

  static bool GetNS(eCheckNotSaved option);
  static void SetNS(eCheckNotSaved option, bool on);
  static void SwitchNS(eCheckNotSaved option) { SetNS(option, !GetNS(option)); }

  /// Sets the defaults.
  static void Init();
  static bool CanLoad();
  /// The defaults, with the stored settings laid over them.
  static void Load();
  static void Save();
  static std::string GetCustomColorSetupAsString();
  static void LoadCustomColorSetupFromString(std::string_view text);

  void Click() { Save(); }
};

/// Loads the settings when the game starts. On the very first start it tells an object so.
class MUI_Init : public Component {
public:
  Ref<Object> objectToCall;
  std::string functionToCall;

  void Verify() const override;

private:
  void OnCreated() override;
};
