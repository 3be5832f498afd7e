#pragma once

#include <cstdint>
#include <string>

/// The settings of the account client. Those that are functions come from `content/settings/`.
class CloudSave_Config {
public:
  static inline const std::string cloudSaveSceneName = "CloudSave";
  /// The protocol's own cipher layer; TLS does that work.
  static constexpr bool useEncryption = false;
  static constexpr int minPasswordLength = 4;
  /// Seconds on the game clock.
  static constexpr int backgroundLoginTimeout = 10;
  static constexpr int backgroundStoreTimeout = 15;

  /// Without the slash that a browser would show at its end.
  static std::string ServerUrl();
  /// The one endpoint of every action.
  static std::string URLtoServer();
  /// The token by which the server knows its game.
  static std::string gameHashCode();
  /// Appended to a text before its digest is taken; shared with the server.
  static std::string md5salt();
  static uint32_t accountCodeMask();
};
