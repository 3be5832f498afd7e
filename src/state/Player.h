#pragma once

#include "engine/Engine.h"
#include "state/Career.h"
#include "state/bases/eBuilding.h"
#include "state/fleet/eShipType.h"
#include "state/player/eBackFromMulti.h"

struct MultiplayerPlayer;
enum class eMission;
enum class eMultiGameType;

/// The captain and his career, which Init fills from the stored save or as a new game, and which every part of the game
/// reads and changes by the names below. Career.h says what they mean.
///
/// Areas are numbered: below 100 a base, 100-199 a town, 200-999 a spot at sea, from 1000 a hidden town.
/// Each group of operations below names the file under state/player/ that holds its rules.
class Player {
public:
  Player() = delete;

  // ---- Constants ----

  static constexpr int fleetSizeMax = 5;
  static constexpr int defaultShipTypeID = 101;
  static constexpr int areaShipOnIndependentMission = -100;
  static constexpr int attackTownGoldReward = 5000;
  static constexpr int hiddenTownGoldReward = 3000;
  static constexpr int defReputationCaptain = 25;

  /// Metres between the ships of a row, and between rows, when a fleet is placed.
  static constexpr int spawnspread = 50;
  static constexpr int spawnspreadX = 90;
  static constexpr int spawnspreadport = 30;
  static constexpr int spawnspreadportX = 90;
  static constexpr int maxspawninrow = 6;

  static constexpr int saveVersion = 3;
  static constexpr const char* saveGameName = "SaveGame";
  static constexpr const char* addInitGold = "InitGold";  ///< Where gold waits that was earned before the first save.
  static constexpr const char* cloudSaveIDTag = "5@J8#S$3-";
  static constexpr const char* inAppLogTag = "#@!INAPPLOG!@#";
  static constexpr const char* extraBasesTag = "#@!EXTRABASE!@#";

  // ---- The career ----

  static inline Career career;

  static inline auto& homeParty = career.homeParty;
  static inline auto& gold = career.gold;
  static inline auto& area = career.area;
  static inline auto& day = career.day;
  static inline auto& hour = career.hour;
  static inline auto& pseudominute = career.pseudominute;
  static inline auto& maxBaseArea = career.maxBaseArea;
  static inline auto& maxMap = career.maxMap;
  static inline auto& task = career.task;
  static inline auto& experience = career.experience;
  static inline auto& skillPoints = career.skillPoints;
  static inline auto& level = career.level;
  static inline auto& lastPaymentDay = career.lastPaymentDay;
  static inline auto& netName = career.netName;
  static inline auto& manifest = career.manifest;
  static inline auto& mis = career.mis;
  static inline auto& upgrade = career.upgrade;
  static inline auto& pirateFlags = career.pirateFlags;
  static inline auto& special = career.special;
  static inline auto& towns = career.towns;
  static inline auto& hiddenTowns = career.hiddenTowns;
  static inline auto& extraBasesRewards = career.extraBasesRewards;
  static inline auto& shipPlans = career.shipPlans;
  static inline auto& shipPlansDeveloped = career.shipPlansDeveloped;
  static inline auto& shipsOnIndependentMission = career.shipsOnIndependentMission;
  static inline auto& currTreasureIslandId = career.currTreasureIslandId;
  static inline auto& currTreasureIslandTownId = career.currTreasureIslandTownId;
  static inline auto& reputation = career.reputation;
  static inline auto& reputationPortugal = career.reputationPortugal;
  static inline auto& reputationUSA = career.reputationUSA;
  static inline auto& reputationHaiti = career.reputationHaiti;
  static inline auto& reputationVenezuela = career.reputationVenezuela;
  static inline auto& reputationColombia = career.reputationColombia;
  static inline auto& reputationMexico = career.reputationMexico;
  static inline auto& reputationPanama = career.reputationPanama;
  static inline auto& reputationDominican = career.reputationDominican;
  static inline auto& reputationSmuggler = career.reputationSmuggler;
  static inline auto& reputationFerry = career.reputationFerry;
  static inline auto& reputationCaptain = career.reputationCaptain;
  static inline auto& customizedShipColors = career.customizedShipColors;
  static inline auto& netBannedPlayersIDs = career.netBannedPlayersIDs;
  static inline auto& netBannedPlayersNames = career.netBannedPlayersNames;
  static inline auto& netFairnessRatingVal = career.netFairnessRatingVal;
  static inline auto& netFairnessRatingUpdateTime = career.netFairnessRatingUpdateTime;
  static inline auto& lastCompletedChallangeOfTheDayId = career.lastCompletedChallangeOfTheDayId;
  static inline auto& currentChallangeOfTheDayId = career.currentChallangeOfTheDayId;
  static inline auto& currentChallangeOfTheDayCounter1 = career.currentChallangeOfTheDayCounter1;
  static inline auto& currentChallangeOfTheDayCounter2 = career.currentChallangeOfTheDayCounter2;
  static inline auto& currentRubyCount = career.currentRubyCount;
  static inline auto& totalReceivedRubyCount = career.totalReceivedRubyCount;
  static inline auto& inAppPurchasesLog = career.inAppPurchasesLog;
  static inline auto& usedFreeBonusItems = career.usedFreeBonusItems;
  static inline auto& addNextFreeBonusItemsCnt = career.addNextFreeBonusItemsCnt;
  static inline auto& startGameCloudSaveUserID = career.startGameCloudSaveUserID;
  static inline auto& unknownRestOfSave = career.unknownRestOfSave;

  static inline auto& initialized = career.initialized;
  static inline auto& party = career.party;
  static inline auto& subTask = career.business.subTask;
  static inline auto& job = career.business.job;
  static inline auto& jobOffer = career.business.jobOffer;
  static inline auto& lostShips = career.lostShips;
  static inline auto& tmpMission = career.tmpMission;
  static inline auto& startedMission = career.startedMission;
  static inline auto& missionDamage = career.missionDamage;
  static inline auto& captureExp = career.captureExp;
  static inline auto& nextLocation = career.nextLocation;
  static inline auto& nextLocationParty = career.nextLocationParty;
  static inline auto& expensiveCargo = career.business.expensiveCargo;
  static inline auto& cheapCargo = career.business.cheapCargo;
  static inline auto& isSailing = career.isSailing;
  static inline auto& openWorld = career.openWorld;
  static inline auto& openWorldFromPort = career.openWorldFromPort;
  static inline auto& attackingEnemyBase = career.attackingEnemyBase;
  static inline auto& attackTown = career.attackTown;
  static inline auto& attackTownVictory = career.attackTownVictory;
  static inline auto& canShowAdsInCurrentTrip = career.canShowAdsInCurrentTrip;
  static inline auto& checkLoadedTreasureIslandId = career.checkLoadedTreasureIslandId;
  static inline auto& lastshopTransactionArea = career.business.lastshopTransactionArea;
  static inline auto& currSpawnShipsStartPos = career.currSpawnShipsStartPos;
  static inline auto& currSpawnShipBookPos = career.currSpawnShipBookPos;
  static inline auto& shipBookMode = career.shipBookMode;
  static inline auto& shipBeforeBookMode = career.shipBeforeBookMode;
  static inline auto& infoMerchantsAutoGold = career.infoMerchantsAutoGold;
  static inline auto& infoMerchantsExtraAutoGold = career.infoMerchantsExtraAutoGold;
  static inline auto& infoMerchantsAutoCargo = career.infoMerchantsAutoCargo;
  static inline auto& independentMissionsReport = career.independentMissionsReport;
  static inline auto& nextMultiplayerID = career.nextMultiplayerID;
  static inline auto& areaBeforeMulti = career.areaBeforeMulti;
  static inline auto& lastActiveShip = career.lastActiveShip;
  static inline auto& manifestsRemovedInMultiplayer = career.manifestsRemovedInMultiplayer;
  static inline auto& netBannedPlayersChanged = career.netBannedPlayersChanged;
  static inline auto& netFairnessRatingStartedGame = career.netFairnessRatingStartedGame;
  static inline auto& netFairnessRatingChanged = career.netFairnessRatingChanged;
  static inline auto& loadededver83orLater = career.loadededver83orLater;
  static inline auto& loadededver84orLater = career.loadededver84orLater;
  static inline auto& loadededver85orLater = career.loadededver85orLater;
  static inline auto& loadededver97orLater = career.loadededver97orLater;

  // ---- Tuning, which the configuration sets for every career ----

  static inline int indepMiss_RequiredCrewPercent = 0;
  static inline bool indepMiss_AllowPremiumShips = false;

  // ---- Beginning and ending a career (PlayerInit) ----

  /// Fills the state from the stored save, or as a new game, unless it is already filled.
  static void Init();
  static void ClearAllMembers();
  static void ClaimDailyReward();

  // ---- The save string (PlayerSaveString, PlayerSaveRepairs) ----

  static std::string GetSaveString(bool emptySaveUID = false);
  /// False, with nothing changed, when the text is not a sound save of this version.
  static bool LoadFromString(std::string_view text);
  static void PostLoadProcess();
  static void FixMissingBuildings();
  static bool HaveSaveUIDInNetName(std::string_view name);
  static std::string GenerateSaveUID();
  static uint32_t GetSaveCloudUserId(std::string_view playerSave);

  // ---- Storage and save points (PlayerSaveStorage) ----

  static void StoreGameSave(const std::string& gameSave);
  /// Writes the career as it stands, wherever he is.
  static void StoreCareer();
  static bool HaveGameSave();
  static std::string LoadGameSave();
  static void DeleteGameSave(bool deleteOnCloud);
  /// Goes back to the stored save, dropping whatever has happened since.
  static bool Load();
  /// The same, but he keeps the job that he put to sea with.
  static void LoadAfterDefeat();
  static void ClearSavegame(bool deleteOnCloud);
  static void DeleteSaveOnRegisterNewCloudAccount();
  static void OnImportedCloudSave();
  static std::string ExportCloudSave();
  static uint32_t GetSaveCloudUserId();
  /// In the stored save alone.
  static void SetSaveCloudUserId(uint32_t account);
  static void RaiseChangesCounter() { ++pseudominute; }
  /// Writes only in port, or where the player has just won one, and tells whether it did.
  static bool Save();
  static bool HasUnsavedBusiness();
  static void SaveImmediatelyAfterImportantChange();
  static void SaveAfterReward();
  static void SaveAfterSolvedQuest();
  static void SaveInPoker();
  static void SaveOnExitToMainMenu();
  static void SaveMultiplayerChanges();
  static void AddRewardFromMainMenu(int reward);
  /// Also answers before the state is loaded.
  static bool HasRemovedAds();

  // ---- Gold, experience, skill points and rubies (PlayerProgress) ----

  static int GetGold() { return gold; }
  static void SetGold(int val) { gold = val; }
  /// A negative amount spends. Gold never falls below 0, so check the balance first.
  static void AddGold(int val);
  static int GetExperience() { return experience; }
  static void AddExperience(int points);
  /// What those points are worth with the captain's skills.
  static int ExperienceGain(int points);
  static int GetLevel() { return level; }
  static void SetLevel(int newLevel);
  static int ExpPerLevel(int ofLevel);
  static float ExpProgress();
  static int GetSkillPoints() { return skillPoints; }
  static void AddSkillPoints(int points);
  static void AddSkillPoint() { AddSkillPoints(1); }
  /// Those at hand that no gold has bought.
  static int GetEarnedSkillPoints();
  static int HirePrice();
  static float HireCrewMul();
  /// The pirate clan (an eParty number) whose flag the player flies, or 0 for his own.
  static int GetMyFlag() { return special.GetFlag(); }
  static void SetMyFlag(int flagParty) { special.SetFlag(flagParty); }

  static int GetRubyCount() { return currentRubyCount; }
  static int GetTotalReceivedRubyCount() { return totalReceivedRubyCount; }
  static void UseRuby(int count);
  static void AddRubiesFromOtherSource(int count);
  static void RestoreRubies(int count) { AddRubiesFromOtherSource(count); }
  static void PurchaseRubies(int count) { AddRubiesFromOtherSource(count); }
  static void ResetCurrentChallangeOfTheDay();
  static void IncreaseCurrentChallangeOfTheDayCounter(int id, int counterNum, int val);
  static int GetCurrentChallangeOfTheDayCounter(int id, int counterNum);
  static void OnCompletedChallangeOfTheDay(int id);

  // ---- Reputation, read on a scale from 0 to 1 (PlayerReputation) ----

  /// Compares exactly with the thresholds of Reputation: 20 points are not below 0.2f.
  static float GetReputation(eParty p);
  static void AddReputation(int points, eParty p);
  static void ClearReputation(eParty p);
  static void AddReputationFromShopTransaction(int dealGold);
  static bool IsNobleMerchant();
  static float GetReputationSmuggler();
  static float SmugglerPriceMul();
  static void AddReputationSmuggler(int points);
  static float GetReputationFerry();
  static float FerryPriceMul();
  static void AddReputationPassenger(int points);
  static float GetReputationCaptain();
  static void AddReputationCaptain(int points);

  // ---- The fleet (PlayerFleet) ----

  static void AddManifest(ManifestPtr item);
  static void RemoveManifest(ManifestPtr item);
  static int FindManifestIndex(const ManifestPtr& item);
  static ManifestPtr FindManifestByUID(int uid);
  static ManifestPtr AddShip(int typeID);
  static void CreateBoughtShip(int typeID, const std::string& purchaseInfo);
  static void CreateBoughtShip(const ManifestPtr& item);
  static void CreateGiftShip(const ManifestPtr& item) { CreateBoughtShip(item); }
  /// Gives the famous ships their name and paint.
  static void InitBoughtShip(int typeID, Manifest& item);
  static void SpawnNewShip(const ManifestPtr& item, bool shipBook, bool selectShip = true);
  static void RemoveShip(ManifestPtr item);
  /// To the sea, outside a match. One that was bought with money is never lost for good: she turns up at the first
  /// base, hands and all, which it tells.
  static bool LoseShip(const ManifestPtr& item);
  /// Names her at once. The next result or port names her again, for much goes unread in a battle.
  static void MournShip(const LostShip& lost);
  /// What became of the ships that he has lost and not won back, a line for each. It is told once.
  static std::vector<std::string> TakeLosses();
  static void ChangeShipOrder(ManifestPtr first, ManifestPtr second);
  static void ActivateOneShipInPort();
  /// Back into the holds, as before every end of a sea scene.
  static void UnloadGuns();
  static void OnSetShipBookMode(bool on);
  static void CreateShipBookShip(int typeID);
  static void RemoveShipBookShip();
  static int GetCrewPayment();
  static int Deserters();
  static void WeeklyMaintanence();

  // ---- Questions about the fleet (PlayerFleetQueries) ----

  /// On the open sea and in an assault, `area` also holds whatever lies in that port.
  static bool IsWithHim(const Manifest& item);
  static int GetMaxFleetSize();
  static int GetNumberOfShipsReadyToSail();
  static int GetNumberOfManifestsInThisArea();
  static int GetNumberOfManifestsForShop();
  static int GetNumberOfShipsInArea(int inArea);
  static int GetNumberOfLifeShipsInThisArea();
  static int GetNumberOfCreatedShipsInThisArea();
  static int ShipsInTownsCount();
  static int TotalShipsCount();
  static int CountShipOfType(eShipType type);
  static bool HaveFleetToAttackTown(bool checkActive);
  static std::vector<Ship*> GetSpawnedShipsInThisArea();
  static std::vector<ManifestPtr> GetShipsManifestsReadyToSail();
  static std::vector<ManifestPtr> GetShipsManifestsInArea(int inArea);
  static std::vector<ManifestPtr> GetShipsManifestsAvailableForMultiplayer();
  static bool HaveShipsManifestsAvailableForMultiplayerMatchingTier(int minTier, int maxTier);
  static int GetShipsTiersMasksAvailableForMultiplayer();
  /// The ship or warehouse here that follows `current` (which may be null), wrapping round and passing over `skip`.
  static ManifestPtr GetNextManifestInThisBase(const ManifestPtr& current, const ManifestPtr& skip);
  static ManifestPtr GetPrevManifestInThisBase(const ManifestPtr& current, const ManifestPtr& skip);
  static int CountCargoInAllShips(eCargo cargo);
  /// Both return the amount removed.
  static int ClearCargoInAllShips(eCargo cargo);
  static int ClearCargoInAllShips(eCargo cargo, int clearCount);

  // ---- Bases (PlayerBases) ----

  static ManifestPtr GetBuildingManifestInThisBase(eBuilding type);
  static ManifestPtr GetShipyardManifestInThisBase();
  static ManifestPtr GetMerchantGuildManifestInThisBase();
  static ManifestPtr GetConstructionOfficeManifestInThisBase();
  static ManifestPtr GetShopManifestInThisBase();
  static ManifestPtr GetWarehouseManifestInThisBase();
  static bool IsShopInThisBase();
  /// Indexed by eBuilding; null where there is none.
  static std::array<ManifestPtr, kBuildingKinds> GetBuildingsInThisBase();
  static int GetFortLevel(int inArea = area);
  static int GetLighthouseLevel(int inArea = area);
  static int GetMaxHousesCountInBase();
  static int FindFreeAreaForBuilding(int typeID);
  static void ProcessBuildings();
  /// What his bases and the ships away have done meanwhile. He may have sailed on before he had read the last reports.
  static void CatchUpWithNews();
  static void AddInfoMerchantsAutoCargo(eCargo cargoType, int count);
  static bool IsExtraBaseReward(int inArea);
  static bool IsOwnBase(int inArea) { return inArea <= maxBaseArea || IsExtraBaseReward(inArea); }
  static void AddExtraBaseReward(int inArea, bool reloadImmediate);
  static bool IsAreaBanned(int inArea);

  // ---- Where the player is, and the start of a sea scene (PlayerScene) ----

  static bool IsInBaseOrTown();
  static bool IsInBase(bool checkMultiplayer = true);
  static bool IsInTown(bool checkMultiplayer = true);
  static bool IsInMultiplayerMode();
  /// Builds the area.
  static void StartMission1();
  /// Once the physics has settled: places the fleet and starts the area's mission.
  static void StartMission2();
  static void SpawnShips(Vec3 pos);
  static Vec3 GetPortShipPos(int berth);
  static void StartMissionWave(int wave);
  static void OnOffsetPositions(Vec3 offset);

  // ---- What a port offers (PlayerVisit) ----

  /// After a voyage: shop and quay have something new, and there may be bad news.
  static void BeginVisit();
  /// Goods are dear and cheap as they were when he set out for the port, and stay so while he is there.
  static void SetPortGoods(int port, eCargo dear, eCargo cheap);
  /// Settles on today's goods, unless he has come for others.
  static void KeepPortGoods();

  // ---- Voyages (PlayerTrip) ----

  static void SetNextLocation(Location* location);
  /// Departs for nextLocation, in peace or to attack that town. An encounter may divert the fleet on the way.
  static void StartTrip(bool attack = false);
  /// Takes command of the ships that lie at nextLocation.
  static void SwitchToTown();
  static void StartOpenWorld();
  /// Whoever leaves the scene of a fight has learnt from it, won or not.
  static void TurnDamageIntoExperience();
  static int TripHours(int miles);
  static void AddDays(int days);
  static int GetTownFeeForCurrentFleet(eParty p, int fleetArea = area);
  static bool CanSailTo(int newArea, eParty p);
  static bool CanAutoSailTo(int newArea, eParty p);

  // ---- Missions (PlayerMissions) ----

  /// What runs when the player is in the area; bases and towns get a fresh, unlisted mission.
  static MissionPtr GetMission(int inArea);
  static MissionPtr GetExistingMission(int inArea);
  static MissionPtr GetMissionMission(int inArea);
  static bool HasMissionInArea(int inArea);
  static int GetMissionsNum();
  static bool IsGeneratedMission();
  static void AddMission(MissionPtr mission);
  static void RemoveMission(MissionPtr mission);
  static void RemoveAllMissions();
  static void RemoveGovernorsMissions();
  static void SetHomeParty(eParty p);
  static MissionPtr GenerateFirstMission();
  static MissionPtr GenerateSecondMission();
  static MissionPtr GenerateMission(eMission kind);
  static MissionPtr GenerateCaptureShipMission(int missionArea);
  static MissionPtr GenerateSideQuestMission(int missionArea);
  static MissionPtr GeneratePiratesMission();
  static MissionPtr GenerateSideQuestEscortMission();
  static void GenerateSmugglingMission();
  static void GeneratePursuitMission(eParty pursuer);

  // ---- Victories and conquered towns (PlayerVictory) ----

  /// Damage dealt as experience, with diminishing returns.
  static int ProcessMissionDamage(int damage = missionDamage);
  static int CalcExperienceFromMultiplayerDamage(int damage) { return ProcessMissionDamage(damage); }
  /// False when a side quest shows its own ending in place of the victory window.
  static bool Victory();
  static void VictoryMerchant();
  static void VictoryKillPirates();
  static void VictorySiege();
  static void AddTown(int townArea);
  static void RemoveTown(int townArea);
  static int GetRandomConqueredTown();
  static bool IsTownConquered(int townArea);
  static bool IsConqueredTown(int townArea) { return IsTownConquered(townArea); }

  // ---- Into a match and back (PlayerMatch) ----

  static void StartMulti();
  static void StartMissionMulti1();
  static void StartMissionMulti2();
  static void SpawnShipsMulti(const MultiplayerPlayer& player, Vec3 pos, float heading);
  static void EndMultiMission();
  /// At the result, so that a game which is killed before he leaves has kept it. At sea only the guns are unloaded.
  static void StoreMatchReward(eMultiGameType gameType);
  /// At once as well, for the game may be closed from the multiplayer menu, where nothing else is stored.
  static void StoreNetBans();
  /// Reloads the save and lays over it only what a match may change.
  static void BackFromMulti(eBackFromMulti result, eMultiGameType gameType);
  static void AfterTransationInMultiplayerShop() { SaveMultiplayerChanges(); }

  // ---- Fairness rating, bans, purchases and the paint palette (PlayerRecords) ----

  static bool IsUsingMultiplayerFairnessRating();
  static void UpdateFairnessRatingOnStartMultiplayerGame();
  static void UpdateFairnessRatingOnEndMultiplayerGame(bool disconnected);
  static void SaveFairnessRatingToPrefs();
  static void ResetFairnessRatingFromPrefs();
  static void ReadFairnessRatingFromPrefs();
  static int GetMultiplayerFairnessRating();
  static bool IsLowLevelMultiplayerFairnessRating();
  static void StepMultiplayerFairnessRating();
  static bool IsNetBannedPlayerID(uint32_t uid);
  static void AddNetBannedPlayerID(uint32_t uid, const std::string& name);
  static void ClearNetBannedPlayersIDs(bool saveChanges);
  static void AddInAppPurchaseLog(const std::string& inAppLog);
  static const std::vector<std::string>& GetInAppPurchaseLog() { return inAppPurchasesLog; }
  static bool HaveAnyInAppPurchases();
  /// Notes in the same log what the server has handed over, which is no purchase. So a save of another device, however
  /// far it has got, replaces this one only if he says so.
  static void LogDelivery(const std::string& what);
  static int CountPurchasedInApps(const std::string& countSku);
  static int CountPurchasedInAppShips();
  static bool HaveUsedFreeBonusItem(int id);
  static void SetUsedFreeBonusItem(int id);
  static void AddPromoSku(const std::string& sku);
  static Color GetCustomizedShipColor(int index);
  static void SetCustomizedShipColor(int index, Color color);

  // ---- Ships sent away on their own (PlayerIndependentMissions) ----

  static void SendShipToIndependentMission(Ship* ship, eIndependentMissionType type);
  static void ReturnShipFromIndependentMission(int uid);
  static void StepShipsOnIndependentMissions();
  /// Null when the ship is not away; valid until the list next changes.
  static IndependentMissionShip* FindShipOnIndependentMissionFromUID(int uid);
  /// The forms with `max` give a bound; those without draw between the bounds.
  static int GetIndependentMissionEarningsDays(eIndependentMissionType type, bool max);
  static int GetIndependentMissionEarningsDays(eIndependentMissionType type);
  static int GetIndependentMissionEarningsWeekly(const Manifest& item, eIndependentMissionType type, bool max);
  static int GetIndependentMissionEarningsWeekly(const Manifest& item, eIndependentMissionType type);
  static float GetIndependentMissionLostChance(eIndependentMissionType type);
  static int GetIndependentMissionReturnDays(eIndependentMissionType type);
  static int GetReturnFromIndependentMissionArea(const IndependentMissionShip& away);

  // ---- Ship plans, treasure maps and hidden towns (PlayerDiscoveries) ----

  static void AddShipPlans(int id, int percent);
  static void RestoreShipPlans(int id, int percent);
  /// The index of the type's pair in shipPlans, or -1.
  static int SearchShipPlan(int id);
  static const std::vector<int>& GetShipPlans() { return shipPlans; }
  /// Grants part of a random warship's plans and returns the message that says so.
  static std::string FoundShipPlans();
  static void AddShipPlanDevelopment(int id, int percentPerDay);
  static bool HaveShipPlanInDevelopment(int id);
  static int GetShipPlanInDevelopmentPercentPerDay(int id);
  static int GetShipPlanInDevelopmentArea(int id);
  static bool HaveShipPlanInDevelopmentInCurrentArea();
  static void OnDemolishedBuilding(eBuilding type);
  static void StepShipPlansDevelopment(int days);
  static void UpdateShipPlansInDevelopment();

  /// n while the n-th map is held, -n once its treasure is found, 0 before the first.
  static int GetTreasureMap() { return special.GetTreasureMap(); }
  static bool HaveTreasureMap() { return GetTreasureMap() > 0; }
  static bool CanAddNextTreasureMap() { return !HaveTreasureMap(); }
  static bool FoundNextTreasureMap(int chancePercent = 100);
  static bool FoundNextTreasureMap_FromWreck();
  static bool FoundNextTreasureMap_FromFloatingSailor();
  static bool FoundNextTreasureMap_FromCapturedPirateShip();
  static bool FoundNextTreasureMap_FromTreasureIslandChest();
  static void FoundNextTreasureMap_FromQuestReward(int nearTown);
  static void OnFoundTreasureOnTreasureIsland();
  static void ResetTreasureMap();
  static std::string GetNextTreasureMapFoundText();

  static bool IsTownUncovered(int townArea);
  static void UncoverTown(int townArea);
  static int TownsFound();
  static void ClearUncoveredTowns() { hiddenTowns.clear(); }
};
