#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

/// The machine the game runs on: where it may keep files, who it is, and what it can do.
class Device {
public:
  /// GALLEONIX_DATA if set, else `galleonix` in the XDG data folder. Created when missing.
  static std::filesystem::path DataFolder();
  /// 32 hexadecimal digits, drawn once for each data folder.
  static std::string Id();
  /// The user's language as a lower-case ISO 639 code ("en", "es", "zh"); "en" when unknown.
  static std::string Language();

  /// Opens an http, https or `storeScheme` address in the user's browser. Anything else is refused
  /// with a warning, for addresses come from servers and from other players.
  static bool OpenUrl(const std::string& url);
  /// The scheme of this build's store pages, such as "market"; empty when it has none.
  static inline std::string storeScheme;
  /// When set, receives the accepted addresses in the browser's place.
  static inline std::function<void(const std::string&)> urlOpener;

  // Probes. What a desktop cannot be asked is answered by `content/settings/device.txt`, so that
  // every build flavour can be run on one.
  static std::string ApplicationId();
  static bool HasSystemFeature(std::string_view feature);
  static bool IsAppInstalled(std::string_view applicationId);
  static bool HasKeyboard();
  static bool IsKeyboardFolded();
  static bool HasMouse();
  static bool HasAccelerometer();
  static bool HasGyroscope();
  static int AndroidApiLevel();
};
