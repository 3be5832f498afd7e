#pragma once

#include "engine/Engine.h"
#include "state/factions/Party.h"

class CargoPickup;
class Manifest;
class MultiplayerGame;
class Ship;
enum class eMultiGameType;
enum class eParty;
struct MultiplayerPlayer;

/// Fills the sea for a match (the other players' ships, the computer's, reefs and pickups) and passes the ships' news
/// to and from the match controller.
///
/// Every device does the filling by itself and comes to the same result, because all draw the same shared random
/// numbers in the same order: one draw more or less is a different sea.
class PlayerMulti {
public:
  using Ships = std::vector<Ref<Ship>>;

  /// Where a player's ships begin, and their heading in degrees.
  struct StartPoint {
    Vec3 position = kZero;
    float heading = 0;
  };

  PlayerMulti() = delete;

  // What is kept here belongs to the match, and is set anew when its sea is filled.

  static inline eParty aiParty{2};
  static inline Vec3 finishPortAttackPos{};  ///< Without the floating origin, like all positions kept here.

  /// The players for whom the sea is filled: those who were there when the host gave the word. Devices load at their
  /// own pace, so by the time of the filling one may know of a departure that another does not.
  static inline std::vector<std::shared_ptr<MultiplayerPlayer>> playersOnLoad;

  static void StartMission();
  static void EndMultiMission() { partyShips.reset(); }
  static StartPoint FindStartPoint(const MultiplayerPlayer& player, eMultiGameType type);
  /// A player's ships have the ids 1, 2, 3... on every device, and take their places by them.
  static void LaunchShip(Manifest& papers, int id, StartPoint start, eParty party, bool isCopy);

  // The computer's ships, which the host sails.

  static int GetAIShipsCountForPlayersCount(eMultiGameType gameType, int playersCount);
  static void CreateSecondWaveShips(int cnt);
  static void ReceiveCreateSecondWaveShip(int typeID, Vec3 posS, int multiID);
  static void OnMultiplayerHostMigrated();

  // Pickups: MatchFlotsam.cpp.

  /// Refills free sites from time to time.
  static void StepMission();
  static void OnPickedCargoPickup(CargoPickup* pickup);
  static void OnRemoteCreateNextPickupCargo(int idx, int multiplayerID);

  // The ships' news, as the texts of ShipLists: MatchReplication.cpp. `ai` means the computer's ships.

  static std::string GetPacketPositions(bool ai);
  static std::string GetPacketEvents(bool ai);
  static std::string GetPacketEventsForClient();
  static void SetPacketPosition(eParty party, int timeStamp, bool ai, std::string_view data);
  static void SetPacketEvents(eParty party, bool ai, std::string_view data, bool fireOnlyRemoveAmmo);
  static void SetPacketEventsForClient(eParty fromParty, std::string_view data);

private:
  /// In the order of their names.
  static std::vector<Object*> FindMarkers(std::string_view tag);
  static void CreateShipsOf(const MultiplayerPlayer& player, eMultiGameType type);
  static void CreateMultiplayerAIShips(MultiplayerGame& match);
  static Ship& LaunchAIShip(Manifest& papers, int id, Vec3 position, float heading);

  static void CreateFlotsam(MultiplayerGame& match);
  static void CreateReefs(MultiplayerGame& match);
  static void CreateRoyalePortAttackPickups(MultiplayerGame& match, bool next);
  static void CreateRoyalePortAttackPickupCargo(MultiplayerGame& match, int id, int idx);

  static void Enlist(Ship& ship);
  static const Ships& GetShips(eParty party, bool ai);

  /// Every ship launched, by her first party; nothing outside a match. Unlike the scene's register it keeps a ship
  /// that is sinking or has struck, whose last news has yet to go out.
  static inline std::optional<std::map<eParty, PartyShips>> partyShips;
  static inline std::vector<Vec3> startSecondEnemyPos;
  static inline int multiplayerAIShipId = 1;
  static inline int secondWaveShips = 0;  ///< At most one for each player.

  static inline std::vector<Vec3> allPickupLocPosList;
  static inline std::vector<int> freePickupLocPosIndexes;
  static inline Ref<Object> pickupsParent;
  static inline int pickupsNextId = 0;
  static inline float nextStepPickupsLeftTime = 0;
};
