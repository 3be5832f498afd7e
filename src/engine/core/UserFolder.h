#pragma once

#include <filesystem>

/// Where this user's programs keep what lasts: the XDG data folder, `~/.local/share` unless told otherwise.
std::filesystem::path UserFolder();
