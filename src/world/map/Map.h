#pragma once

#include "engine/Engine.h"

class Location;
enum class eBackFromMulti;

/// A treasure island and the town or base that it lies near.
struct PairTownTreasureIsland {
  int townId = 0;
  int treasureIslandId = 0;
};

/// The world-map screen, and the table of places that the whole game asks for names and distances.
class Map : public Component {
public:
  /// The hidden town that does not count among those to be found.
  static constexpr int areaPuertoMalditos = 160;

  static inline Ref<Map> instance;
  static inline std::vector<Ref<Location>> locations;
  static inline int hiddenTownsCount = 0;

  // Places.
  static void InitLocations();
  static void UpdateAfterAddedExtraBaseReward();
  static Location* GetLocation(int area);
  static std::string GetLocationName(int area);
  static int GetDistanceInMiles(int a1, int a2);

  // Mission spots without a mission; empty when there is none.
  static std::vector<int> GetFreeMissionLocationAround(int area, int dist);
  static std::vector<int> GetFreeMissionLocationBetween(int area1, int area2, int exclude = -1);

  // Treasure islands.
  static bool IsValidTreasureIsland(int islandId, int townId);
  static std::optional<PairTownTreasureIsland> SelectRandomTreasureIsland(int nearTown = -1);
  static void RememberRandomTreasureIslandBeforeEnterIsland();

  // Leaving for multiplayer and coming back.
  static void StartMulti();
  static void BackFromMulti(eBackFromMulti result);
};
