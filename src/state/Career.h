#pragma once

#include "engine/Engine.h"
#include "missions/jobs/Job.h"
#include "state/cargo/eCargo.h"
#include "state/factions/eParty.h"
#include "state/fleet/Fleet.h"
#include "state/fleet/IndependentMissionShip.h"
#include "state/player/Special.h"
#include "state/player/Upgrade.h"
#include "state/story/eTask.h"

class Location;
class Mission;
class Ship;
namespace TMGquest {
class ProjectItem;
}

using MissionPtr = std::shared_ptr<Mission>;

/// How far the quest lines have come. See SideQuestsManager.
struct QuestProgress {
  /// The last solved quest of a line, and when.
  struct Solved {
    int questUID = 0;
    int finishedDay = 0;
  };

  // Both by the uid of the line.
  std::map<int, Solved> solvedQuests;
  std::map<int, int> replayedQuestsCount;
  bool lockedPortugalParole = false;
  bool lockedPortugalMarque = false;
  bool disabledBaseSiege = false;
  bool addExtraBaseAsReward = false;  ///< The player has yet to choose the town that a quest has won him.
};

/// What has been taken from a port since the captain came in, and what he has heard there. A voyage begins a new one,
/// so that whoever draws an offer for the port finds it not yet drawn.
struct Visit {
  bool siegeNewsDue = false;  ///< Bad news comes once to an arrival, and never by loading the game.
  bool townNewsDue = false;

  ManifestPtr shop;       ///< The stock of the cargo shop; null until it is first opened.
  ManifestPtr matchShop;  ///< The same for the shop of the multiplayer menu.
  int crewArea = -1;      ///< Where the sailors on the quay were counted; -1 until then.
  int crew = 20;
  int hirePrice = 2;

  int rumourDay = -1;                ///< When the tavern's rumours were drawn.
  std::array<int, 5> rumourPrice{};  ///< 0 for one that is not on offer.
};

/// What the tutorial has been told of and not yet used. See TaskManager.
struct TaskReports {
  bool windowOpened = false;
  bool movedCargo = false;
  bool townsSolved = false;
  bool attackTown = false;
  bool abordageDone = false;
  eTask shownTask = eTask::welcome;
};

/// A ship that the sea or the enemy has taken from him.
struct LostShip {
  ManifestPtr papers;
  bool afloat = false;  ///< She has struck, and can be won back as long as he stays.
  bool salvaged = false;
};

/// What the captain has under way. A match leaves it as it is. What the port remembers of it is stored beside the save.
struct Business {
  Job job;
  Job jobOffer;  ///< The tavern's, for its day and port; ask Job::TodaysOffer.
  TMGquest::ProjectItem* activeQuest = nullptr;
  /// Both as they were when the career was last stored. A defeat goes back to them.
  Job storedJob;
  TMGquest::ProjectItem* storedQuest = nullptr;
  int showGiverTownOnMap = -1;
  int subTask = 0;
  TaskReports reports;
  Visit visit;
  int lastshopTransactionArea = -1;       ///< Where trade last raised a reputation.
  int chartArea = -1;                     ///< Where he bought his last chart.
  std::map<int, bool> showShipsFromPort;  ///< False for a port that he has folded up in the list of ships.

  /// The goods that the port has dear and cheap for as long as he stays, and the port they were found for.
  eCargo expensiveCargo = eCargo::num;
  eCargo cheapCargo = eCargo::num;
  int goodsArea = -1;
};

/// All that belongs to one captain's career. A new game, a load and a defeat replace it whole, so nothing about a
/// career is remembered anywhere else. The rest of the game knows the fields by the names that Player gives them.
struct Career {
  /// A negative amount spends. Gold never falls below 0.
  void AddGold(int val);
  void AddExperience(int points);
  /// What the points are worth to a captain with these skills.
  int ExperienceGain(int points) const;

  // ---- Saved ----

  eParty homeParty = eParty::freelancer;
  int gold = 0;
  int area = 0;
  int day = 0;
  int hour = 0;
  int pseudominute = 0;  ///< Counts changes within one game hour, so the cloud can order two saves.
  int maxBaseArea = -2;  ///< The highest base conquered. At -1 the first pirate base appears on the chart.
  int maxMap = 0;        ///< The highest section of the chart unlocked.
  eTask task = eTask::welcome;
  int experience = 0;
  int skillPoints = 0;
  int level = 1;
  int lastPaymentDay = 0;
  std::string netName;  ///< The identity of this career: "#!" and digits.

  Fleet manifest;               ///< Ships and base buildings.
  std::vector<MissionPtr> mis;  ///< Missions on the chart; free slots are null.
  Upgrade upgrade;              ///< The captain's skills, by eSkill.
  Upgrade pirateFlags;          ///< The clans whose flag he has taken.
  Special special;

  std::vector<int> towns;               ///< Conquered.
  std::vector<int> hiddenTowns;         ///< Uncovered.
  std::vector<int> extraBasesRewards;   ///< Towns granted as bases.
  std::vector<int> shipPlans;           ///< Pairs: ship type id, percent held.
  std::vector<int> shipPlansDeveloped;  ///< Triples: ship type id, percent a day, area of the office.
  std::vector<IndependentMissionShip> shipsOnIndependentMission;
  int currTreasureIslandId = 0;
  int currTreasureIslandTownId = 0;
  QuestProgress quests;

  /// Reputations run from 0 to 100. The array is indexed by the parties up to the Netherlands. Spain takes a newcomer
  /// for just a merchant, so that his first port charges no fee.
  std::array<int, 6> reputation{50, 50, 77, 50, 50, 50};
  int reputationPortugal = 50;
  int reputationUSA = 50;
  int reputationHaiti = 50;
  int reputationVenezuela = 50;
  int reputationColombia = 50;
  int reputationMexico = 50;
  int reputationPanama = 50;
  int reputationDominican = 50;
  int reputationSmuggler = 0;
  int reputationFerry = 0;
  int reputationCaptain = 25;

  std::vector<Color> customizedShipColors;  ///< Empty until the repaint screen makes the palette.
  std::vector<uint32_t> netBannedPlayersIDs;
  std::vector<std::string> netBannedPlayersNames;
  int netFairnessRatingVal = 0;
  DateTime netFairnessRatingUpdateTime;

  int lastCompletedChallangeOfTheDayId = 0;
  int currentChallangeOfTheDayId = 0;
  int currentChallangeOfTheDayCounter1 = 0;
  int currentChallangeOfTheDayCounter2 = 0;
  int currentRubyCount = 0;
  int totalReceivedRubyCount = 0;

  std::vector<std::string> inAppPurchasesLog;
  std::vector<int> usedFreeBonusItems;
  int addNextFreeBonusItemsCnt = 0;  ///< Premium items of his choice that he has yet to take.
  int startGameCloudSaveUserID = 0;
  std::string unknownRestOfSave;  ///< Fields of a newer release, written back unchanged.

  // ---- Not in the save ----

  bool initialized = false;
  eParty party = eParty::player;  ///< A network party during a match.
  Business business;

  std::vector<LostShip> lostShips;  ///< Of whom no window has told him yet.

  MissionPtr tmpMission;  ///< Who waylays this voyage; never on the list.
  MissionPtr startedMission;
  int missionDamage = 0;  ///< Dealt in this scene and not yet turned into experience.
  int captureExp = 0;

  Ref<Location> nextLocation;
  eParty nextLocationParty = eParty::player;  ///< Of the town last described on the chart.
  bool isSailing = false;
  bool openWorld = false;
  bool openWorldFromPort = false;  ///< And not from a fight or a spot at sea.
  /// These three speak of the place where he is, in this scene, and never of where he is bound.
  bool attackingEnemyBase = false;
  bool attackTown = false;  ///< Or defends it.
  bool attackTownVictory = false;
  bool canShowAdsInCurrentTrip = false;
  bool checkLoadedTreasureIslandId = false;

  Vec3 currSpawnShipsStartPos{};
  Vec3 currSpawnShipBookPos{};
  bool shipBookMode = false;
  Ref<Ship> shipBeforeBookMode;

  int infoMerchantsAutoGold = 0;
  int infoMerchantsExtraAutoGold = 0;
  std::array<int, kCargoKinds> infoMerchantsAutoCargo{};
  std::vector<std::string> independentMissionsReport;

  int nextMultiplayerID = 1;
  int areaBeforeMulti = 0;
  std::vector<bool> lastActiveShip;
  std::vector<ManifestPtr> manifestsRemovedInMultiplayer;
  bool netBannedPlayersChanged = false;
  bool netFairnessRatingStartedGame = false;
  bool netFairnessRatingChanged = false;

  /// Which version markers the save carried; without one its ships are brought up to date.
  bool loadededver83orLater = false;
  bool loadededver84orLater = false;
  bool loadededver85orLater = false;
  bool loadededver97orLater = false;
};
