#pragma once

#include <cstdint>
#include <string>

/// The account that is logged in, and what the server said about it.
class CloudSave_UserSession {
public:
  static inline std::string logged_email;
  static inline std::string logged_password;
  static inline uint32_t logged_account_id = 0;
  static inline std::string logged_player_name;
  static inline uint32_t logged_clan_id = 0;
  static inline std::string logged_clan_tag;
  static inline std::string logged_ban_info;
  static inline std::string add_sku_items;
  static inline std::string add_player_gifts;
  static inline std::string active_tournament_info;
  static inline std::string active_tournament_info_saved;
  static inline std::string active_challangesOfTheDay_info;

  static bool IsLoggedIn() { return !logged_email.empty() && !logged_password.empty(); }
};
