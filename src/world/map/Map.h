#pragma once

#include "engine/Engine.h"

class DescriptionWindow;
class Location;
class MapLabels;
class MUI_Scroll;
class ShipsList;
enum class eBackFromMulti;

/// A treasure island and the town or base that it lies near.
struct PairTownTreasureIsland {
  int townId = 0;
  int treasureIslandId = 0;
};

enum class eLoadSeaType { openWorld, setSail, attackTown, switchToTown };

/// The world-map screen, and the table of places that the whole game asks for names and distances. The sea scene
/// opens and closes it once as it starts, so that the table is there whether or not the player looks at it.
class Map : public Component {
public:
  /// The hidden town that does not count among those to be found.
  static constexpr int areaPuertoMalditos = 160;
  static constexpr float maxTreasureIslandDistToTown = 150;  ///< Miles.
  static constexpr std::array monthText{"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"};

  static inline Ref<Map> instance;
  /// Every place but the treasure islands.
  static inline std::vector<Ref<Location>> locations;
  static inline std::vector<Ref<Location>> treasureIslands;
  static inline int hiddenTownsCount = 0;
  static inline Ref<Location> activeLocation;  ///< The one last clicked.
  /// Stands in for a draw in the treasure island's scene, which has no map.
  static inline std::optional<PairTownTreasureIsland> rememberTreasureIsland;

  /// Its scale is the zoom.
  Ref<MUI_Scroll> scroll;
  /// Inside the scroll area: the origin of the chart, and the parent of all that lies on it.
  Ref<Object> sheet;
  /// Copied for each row of the table of places.
  Ref<Object> placeTemplate, harbourTemplate, treasureIslandTemplate;
  Ref<Object> myShipIcon;
  Ref<Text> text;  ///< The date and the hour.
  Ref<Text> leftBehind;
  Ref<MapLabels> labels;
  Ref<DescriptionWindow> descriptionWindow;
  std::vector<Ref<Object>> hideDescriptionItems;
  /// The description stands on the right, unless it would hide its own place there and the left is free of
  /// the list of ships.
  Ref<Object> descriptionLeft, descriptionRight;
  Ref<ShipsList> shipsList;
  Ref<Object> closeButton, anchorUpperLeft;

  // ---- The screen (Map.cpp) ----

  static void InitLocations();
  static void UpdateAfterAddedExtraBaseReward() { InitLocations(); }
  void FillMap();
  void OnPrepareScreenshot() { FillMap(); }
  /// Has the closed map show this place when it next opens.
  static void CenterOnLocationAfterOpen(Location* place, bool showParticle);
  void CenterOnLocation(const Location& place);
  void CenterOnPlayer();
  void ResetZoom();
  /// Where the fleet is on the sheet.
  static Vec2 PlayerChartPos();
  void ShowDescriptionWindow(bool show);
  void Select(Location& place);
  void UpdateDescription();
  void OnClickSwitchShowShipsList();
  /// The player's job or quest keeps the other mission spots, and any treasure map, out of sight.
  static bool IsJobAtSea();
  /// The treasure island that a quest or a map is sending the player to, or null.
  static Location* GetSoughtTreasureIsland();

  // ---- Leaving it (MapDepartures.cpp) ----

  void SetSail() { Depart(eLoadSeaType::setSail); }
  void AttackTown() { Depart(eLoadSeaType::attackTown); }
  void SwitchToTown() { Depart(eLoadSeaType::switchToTown); }
  void StartOpenWorld() { Depart(eLoadSeaType::openWorld); }
  bool IsBusy() const { return busy; }
  void SelectTownAsNewBase();
  static void StartMulti();
  static void OnLoadingMultiplayerLevel() { DestroyLocationsKeptForMultiplayerShop(); }
  static void BackFromMulti(eBackFromMulti result);

  // ---- Questions about places (MapQueries.cpp). A missing place gives null, 0 or nothing. ----

  static Location* GetLocation(int area);
  static std::string GetLocationName(int area);
  static float GetScrollScale();
  /// In chart units from New Orleans, whatever the zoom.
  static Vec3 GetLocationPos(int area) { return GetLocationPos(GetLocation(area)); }
  static Vec3 GetLocationPos(const Location* place);
  static int GetDistanceInMiles(int a1, int a2) { return GetDistanceInMiles(GetLocation(a1), GetLocation(a2)); }
  static int GetDistanceInMiles(const Location* from, const Location* to);
  static float GetDistanceInMilesFlt(const Location* from, const Location* to);
  /// To a point of the sheet, such as a `Location::ChartPos`.
  static float GetDistanceInMilesFlt(const Location* from, Vec2 point);
  /// Degrees north.
  static float GetPlayerLatitude();
  /// Of any kind, shown or not.
  static Location* FindNearestLocationToPlayerPosition(float rangeInMiles);
  static Location* FindNearestAvailableTownOrBaseToPlayerPosition();
  /// The nearest point of the sheet that is no closer to its edge than the margin.
  static Vec2 OntoSheet(Vec2 point, float margin = 0);
  /// The way back for a fleet in the open world that is about to sail off the chart, else zero.
  static Vec3 WayBackOntoChart();

  /// The areas of mission spots; a free one has no mission.
  static std::vector<int> GetMissionLocationAround(int area, int dist);
  static std::vector<int> GetFreeMissionLocationAround(int area, int dist);
  static std::vector<int> GetFreeMissionLocationBetween(int area1, int area2, int exclude = -1);

  /// Each stays the same all day. The last two give -1 when no town suits.
  static int GetJobTown(int area);
  static int GetJobAttackTown(int area);
  static int GetJobProtectTown(int area);
  /// For whoever adds a town: logs the unused ids.
  static void PrintFreeTowns();

  static Location* FindTreasureIslandById(int id);
  static bool IsValidTreasureIsland(int islandId, int townId);
  static std::optional<PairTownTreasureIsland> SelectRandomTreasureIsland(int nearTown = -1);
  static std::optional<PairTownTreasureIsland> SelectClosestTreasureIsland(int nearTown);
  static void RememberRandomTreasureIslandBeforeEnterIsland() { rememberTreasureIsland = SelectRandomTreasureIsland(); }
  static float GetPlayerDistanceInMilesToTreasureIsland(int tiId);

private:
  void KeepDescriptionClearOf(const Location& place);
  void OnCreated() override;
  void OnEnabled() override;
  void Start() override { defaultScrollScale = GetScrollScale(); }
  void OnDisabled() override;
  void OnDestroyed() override;

  void BuildSections();
  Task ScrollInit(Ref<Location> goal);
  void CenterOn(Vec2 chartPoint);

  void Depart(eLoadSeaType type) { StartTask(LoadSceneSeaFade(type)); }
  Task LoadSceneSeaFade(eLoadSeaType type);
  static void KeepLocationsForMultiSessionShop();
  static void DestroyLocationsKeptForMultiplayerShop();

  /// Keeps the places alive, after their scene has gone, for the shop of a multiplayer session.
  static inline Ref<Object> groupLocationsForMultiShop;

  /// The sections of the chart, in the order in which they are bought.
  std::vector<Ref<Object>> mapPart;
  std::vector<Ref<Location>> allPlaces;
  Ref<Location> centerOnLocationAfterOpen;
  bool centerOnLocationShowParticle = false;
  float defaultScrollScale = 1;
  bool busy = false;
};
