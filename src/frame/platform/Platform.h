#pragma once

#include <string>
#include <string_view>

/// Which store build is running, and what only the device can tell. One program serves every
/// store: the flags are set once at start from a named flavour, and begin as the desktop's.
class Platform {
public:
  static inline bool android = false;
  static inline bool amazon = false;
  static inline bool google = false;
  static inline bool udp = false;  ///< The build for the alternative Android stores.
  static inline bool udp_huawei = false;
  static inline bool udp_samsung = false;
  static inline bool iOS = false;
  static inline bool winStore = false;
  static inline bool winPhone = false;
  static inline bool winStandalone = false;
  static inline bool macOsStandalone = false;
  static inline bool linuxStandalone = true;
  static inline bool steam = false;
  static inline bool webGL = false;
  static inline bool mobile = false;
  static inline bool noAds = true;
  static inline bool noRewardAds = true;
  static inline bool inappsForGold = true;
  static inline bool testVersionWithoutSaves = false;
  static inline bool isDeviceSimulator = false;
  static inline bool editor = false;

  static inline const std::string str0xA0 = "\u00A0";

  /// Developer mode: the file "dev_mode" exists, and its lines override the configuration.
  static inline bool dev_mode = false;
  static inline std::string dev_mode_contents;

  /// Takes the flavour from the setting `build` (GALLEONIX_BUILD), or the one compiled in.
  static void ChooseFlavour();
  /// Sets the flags to those of a flavour ("desktop", "android", ...) and forgets what the device
  /// answered before. False, with nothing changed, for an unknown name.
  static bool SetFlavour(std::string_view name);
  /// The build that needs no store: it has a keyboard, no ads, and a shop that sells for gold.
  static bool IsDesktop();
  static void CheckDevMode();

  // Questions to the device.
  static bool google_4_PC();
  static bool google_ChromeOS();
  static bool keyboardAvailable();
  static bool ChromeOS_keyboard_folded();
  static bool mouseAvailable();
  static int GetAndroidVersion();

  /// Opens a web or store address in the system's browser; anything else is refused.
  static bool OpenUrl(const std::string& url);
};

/// Sent with a message whose receiver answers yes or no by setting `val`.
struct BoolRef {
  bool val = false;
};
