#pragma once

#include <string>
#include <string_view>

/// What differs from one deployment of the game to the next: server addresses, tokens, the trusted
/// certificate. A setting named `server_url` is looked up, in this order, in
///  1. the environment variable GALLEONIX_SERVER_URL,
///  2. `settings.txt` in the data folder,
///  3. the files of `content/settings/`.
/// The files hold `name = value` lines; a line that starts with `#` is a comment.
class Settings {
public:
  static std::string Get(std::string_view name, std::string_view fallback = {});
  static int GetInt(std::string_view name, int fallback = 0);

  /// Overrides every other source until Reload().
  static void Set(std::string_view name, std::string_view value);
  static void Reload();
};
