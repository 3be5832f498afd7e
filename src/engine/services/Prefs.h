#pragma once

#include <string>
#include <string_view>
#include <system_error>

/// The player's preferences: integers and texts by key, among them the only copy of the saved game.
/// Changes live in memory until Save(). They are read from the data folder on first use.
class Prefs {
public:
  static bool HasKey(std::string_view key);
  /// A missing key, or one that holds the other type, gives `fallback`.
  static int GetInt(std::string_view key, int fallback = 0);
  static std::string GetString(std::string_view key, std::string_view fallback = {});

  static void SetInt(std::string_view key, int value);
  static void SetString(std::string_view key, std::string_view value);
  static void DeleteKey(std::string_view key);
  static void DeleteAll();

  /// Writes all changes to disk, atomically and durably. On failure it logs an error, leaves the
  /// old file whole and returns false; the next call tries again.
  static bool Save();
  /// Whether they could not be read when the game began. The damaged file is kept beside the new one.
  static bool WereDamaged();
  /// Why the last save failed; nothing after one that worked.
  static std::error_code Trouble();
  /// While one lives, `Save` waits, so that what belongs together reaches the disk together.
  class OneWrite {
  public:
    OneWrite();
    ~OneWrite();
    OneWrite(const OneWrite&) = delete;
  };
  /// Drops unsaved changes. The next use reads the data folder again.
  static void Reload();
};
