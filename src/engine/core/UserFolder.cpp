/*
 * Picks the data folder from XDG_DATA_HOME, or else below the home folder.
 */
#include "engine/core/UserFolder.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>

namespace fs = std::filesystem;

std::filesystem::path UserFolder() {
  const auto absolute = [](const char* path) { return path && fs::path(path).is_absolute() ? fs::path(path) : ""; };
  if (const fs::path chosen = absolute(std::getenv("XDG_DATA_HOME")); !chosen.empty()) return chosen;
  fs::path home = absolute(std::getenv("HOME"));
  // The user database is asked only when HOME is unset or not an absolute path.
  if (const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr) home = absolute(user->pw_dir);
  return home / ".local/share";
}
