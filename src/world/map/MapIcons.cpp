/*
 * Turns a town's owner or a kind of mission into a badge, and a badge into its material. The value
 * of eLocIcon serves as the index into the names in Load, so the enum and that array must keep the
 * same order.
 */
#include "world/map/MapIcons.h"

#include "engine/render/Material.h"
#include "missions/sea/Mission.h"
#include "state/factions/eParty.h"

eLocIcon MapIcons::OfTown(eParty owner) {
  // The party's number is added to town, which is 12: party 2 gives 14, the name "town_spanish".
  // Smugglers borrow the badge of their missions instead.
  return owner == eParty::smugglers ? eLocIcon::smuggler : eLocIcon(int(eLocIcon::town) + int(owner));
}

eLocIcon MapIcons::OfMission(eMission kind) {
  switch (kind) {
    case eMission::intercept: return eLocIcon::intercept;
    case eMission::convoy: return eLocIcon::convoy;
    case eMission::smuggler: return eLocIcon::smuggler;
    case eMission::cargo: return eLocIcon::cargo;
    case eMission::helpMerchant:
    case eMission::captureShip: return eLocIcon::helpMerchant;
    case eMission::killPirates: return eLocIcon::killPirates;
    case eMission::taxShip: return eLocIcon::taxShip;
    case eMission::slaveShip: return eLocIcon::slaveShip;
    default: return eLocIcon::fight;
  }
}

std::shared_ptr<Material> MapIcons::Load(eLocIcon icon) {
  static constexpr std::array kNames{
      "mission_cargo", "mission",         "mission_fight",   "mission_convoy", "mission_smuggler",
      "mission_help",  "mission_pirates", "mission_taxship", "base",           "wic",
      "base_attack",   "mission_slave",   "town_player",     "town_british",   "town_spanish",
      "town_french",   "town_danish",     "town_dutch",      "town_portugal",  "town_usa",
      "town_haiti",    "town_venezuela",  "town_colombia",   "town_mexico",    "town_panama",
      "town_dominican"};
  // With 26 names, a party above 13 gets no material. A negative value becomes huge as size_t and
  // is turned away too.
  if (size_t(icon) >= kNames.size()) return nullptr;
  return Material::Load(std::string("Area/UI_mapicon_") + kNames[size_t(icon)]);
}
