#pragma once

#include <string>

/// How many ships may put to sea with the player, in words for him.
namespace FleetLimit {

/// For whoever is about to buy one, whether she could sail with him. Empty when any number may.
std::string ForBuyer();
/// Which skills allow more; empty when he has them all.
std::string WayToMore();

}  // namespace FleetLimit
