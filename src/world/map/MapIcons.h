// The badges that stand for places on the map.
#pragma once

#include "engine/Engine.h"

enum class eMission;
enum class eParty;

/// The badges of the nations' towns follow `town`, the player's, in the order of the parties.
enum class eLocIcon {
  cargo,
  intercept,
  fight,
  convoy,
  smuggler,
  helpMerchant,
  killPirates,
  taxShip,
  isBase,
  wic,
  baseFight,
  slaveShip,
  town
};

namespace MapIcons {

inline constexpr float kSpotScale = 0.3f;
inline constexpr float kPlaceScale = 0.25f;

eLocIcon OfTown(eParty owner);
eLocIcon OfMission(eMission kind);
/// Empty for the town of a party that can own none.
std::shared_ptr<Material> Load(eLocIcon icon);

}  // namespace MapIcons
