#pragma once

#include <limits>
#include <string_view>

/// What the player has been told, so that he is not told again.
namespace Said {

/// In this scene, within the last so many seconds. If he has not, he is told now.
bool Before(std::string_view what, float seconds = std::numeric_limits<float>::infinity());

/// So many times on this device. The key is a preference, and `Note` counts each time.
bool ForGood(std::string_view key, int times = 1);
void Note(std::string_view key);

}  // namespace Said
