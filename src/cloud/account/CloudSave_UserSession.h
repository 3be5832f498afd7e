#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// The account that is logged in, and what the server said about it. Nothing of it is stored.
class CloudSave_UserSession {
public:
  static inline std::string logged_email;
  static inline std::string logged_password;
  static inline uint32_t logged_account_id = 0;
  /// Tells servers apart. Empty for one of old.
  static inline std::string server_id;
  static inline std::string logged_player_name;
  static inline uint32_t logged_clan_id = 0;
  static inline std::string logged_clan_tag;
  static inline bool newsletter_agree = false;
  /// Not empty when the account is barred from multiplayer.
  static inline std::string logged_ban_info;

  // Blocks of the login reply, for those who consume them.
  static inline std::string add_sku_items;
  static inline std::string add_player_gifts;
  static inline std::string active_tournament_info;
  static inline std::string active_tournament_info_saved;
  static inline std::string active_challangesOfTheDay_info;

  static inline bool cloudSaveReceived = false;
  static inline std::string cloudSave;
  /// The login brought no readable cloud save, so there may be one that must not be overwritten.
  static inline bool cloudSaveUnread = false;

  // These outlast a logout.
  static inline int minimumDelayBetweenSavesInMinutes = 1;
  static inline bool everyCloudEnterLoginsToServer = false;
  /// Only the protocol's cipher layer would fill it.
  static inline std::string session_id;

  static bool IsLoggedIn() { return !logged_email.empty() && !logged_password.empty(); }
  /// The account and its server, for the keys of what is kept for them on this device.
  static std::string AccountKey();
  static bool IsEncryptionEstablished();
  static void clearUser();
  static void clearUserAndSession();

  // The account code: an id with a checksum, scrambled and written as seven letters.

  static constexpr std::string_view uidAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
  static constexpr int uidLength = 7;

  static std::string GetStringUIDFromAccountID(uint32_t id);
  /// False, with an id of 0, for a mistyped code. Case does not matter.
  static bool GetAccountIDFromStringUID(std::string_view suid, uint32_t& id);
  static uint32_t GetUIDFromAccountID(uint32_t id);
  static uint32_t GetAccountIDChecksum(uint32_t id);
};
