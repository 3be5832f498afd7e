#pragma once

#include <string>

/// What the player has entered on the login screen.
struct AccountDetails {
  std::string email;
  std::string password;
  bool newsletter = false;
};
