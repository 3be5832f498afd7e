#pragma once

#include "state/fleet/ShipDataElement.h"

class Manifest;

/// The table of ship types, read from content/tables/ships.xml on first use. A type id is the class times 100 plus the
/// variant. Everything that needs a ship's numbers, or a random ship for a mission or a shipyard, asks here.
class ShipData {
public:
  ShipData() = delete;

  /// The strength of each class, by eShipType.
  static constexpr std::array<int, kShipClasses> tier{-1, 1, 1, 2, 2, 2, 3, 3, 4, 4, 5, 5, 5, 3,
                                                      3,  3, 3, 3, 2, 4, 3, 3, 3, 3, 3, 3, 4, 5};
  static constexpr int dutchFlute = 1701;  ///< An ordinary merchantman that the store sells too.
  static constexpr int piratesThreeDecker = 1251, firstRate = 1252;
  /// Earlier releases, which share saves and gifts with this one, know only first-rates, by the first of these numbers.
  static constexpr int AsStored(int id) { return id == firstRate ? piratesThreeDecker : id; }
  /// Plans of a pirates' three-decker show her as she was built, with all her guns.
  static constexpr int AsPlanned(int id) { return id == piratesThreeDecker ? firstRate : id; }
  static constexpr int tierMulti6Premium = 6;
  /// The score boards that follow those of the six tiers.
  static constexpr int tierScoreMultiRacing = 7;
  static constexpr int tierScoreMultiBattleships = 8;
  static constexpr int tierScoreMultiRoyale = 9;
  static constexpr int tierScoreMultiPortAttack = 10;
  static constexpr std::array<float, 7> multiplayerAddDamageMulPerTier{0, 0.18f, 0.18f, 0.24f, 0.48f, 0.72f, 0.72f};

  /// The columns of the class list: one line for each class from the sloop on, such as "20-24".
  static inline std::string sailText, hullText, crewText, cannonText, cargoText, broadsideText;

  // ---- Rows ----

  static void Initiate();
  static bool IsReady();
  static const std::vector<ShipDataElement>& Rows();
  /// Null for an unknown id.
  static const ShipDataElement* Find(int id);
  /// Logs an unknown id and answers with the second row.
  static const ShipDataElement& Get(int id);
  static int GetShipsCount();
  static int GetIDByIndex(int index);
  static int GetIDByType(eShipType type);
  static eShipType GetTypeByID(int id);

  /// The name of the type's template.
  static const std::string& GetModel(int id);
  static Object* SpawnShip(int typeID, Vec3 pos);

  // ---- By type ----

  static std::string GetTypeName(int id);
  static std::string GetClassName(eShipType type);
  static bool IsMilitary(int id);
  static bool IsCargo(int id);
  static bool IsWhaler(int id);
  static int GetPortFee(int id);
  static float GetRamDamage(int id);
  static float GetUpgradePriceMul(int id);
  static int GetRenamePrice(int id);
  static Vec3 GetSpeed(int id);
  /// Below this crew a ship cannot sail.
  static int GetMinCrew(int id);
  /// Below this crew a ship wears away week by week.
  static int GetMaintanenceCrew(int id);

  static int GetTierFromTypeID(bool multiplayer, int id);
  static int GetTierFromTypeID(int id);
  static std::string GetTierName(int ofTier);
  static int GetMaxTier();
  static int GetMaxScoreType() { return tierScoreMultiPortAttack; }

  // ---- By ship, with her upgrades ----

  static int GetHull(const Manifest& item);
  static int GetSail(const Manifest& item);
  static int GetCrew(const Manifest& item);
  static int GetCargoSize(const Manifest& item);
  static int GetHullBefore72Rebalansing(const Manifest& item);
  static int GetSailBefore72Rebalansing(const Manifest& item);
  static bool IsPremium(const Manifest& item, bool retDutchFlutePremium);
  static std::string GetBroadsideRatioText(const Manifest& item);
  static int GetShipMinRank(const Manifest& item);
  static int GetShipMaxRank(const Manifest& item);

  // ---- Random types; `map` is the highest section of the chart ----

  static eShipType GetRandomShipType(int map);
  static int GetCivilShip(int map);
  static int GetMilitaryShip(int map);
  static int GetSlaveShip();
  static int GetSmugglerShip(int map);
  static int GetMerchantCivilShip(int map);
  static int GetEscortedCivilShip(int map);
  static int GetEscortMilitaryShip(int map);
  static int GetWhalerShip();
  /// These three reseed the shared generator, so that a place offers the same ships on every visit.
  static int GetCivilShipForShop(int map, int area, int offset);
  static int GetMilitaryShipForShop(int map, int area, int offset);
  static int GetPirateShip(int map, int index);
  /// These three pick by a number of the match's shared sequence, so that all players agree.
  static int GetMilitaryShipByType(eShipType type, int rand);
  static int GetPremiumShipByType(eShipType type, int rand);
  static int GetPremiumShipByTier(int ofTier, int rand);
};
