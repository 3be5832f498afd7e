#pragma once

#include "engine/Engine.h"
#include "sea/batteryDirection.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/ShipEnums.h"
#include "ships/sails/SailElementInfo.h"
#include "state/cargo/eCargo.h"
#include "state/factions/eParty.h"

class CannonBattery;
class Manifest;
class Mortar;
class ShipAI;
struct ClientDamageReport;
struct EventReport;
struct PositionReport;
struct SaveSailSymbol;

/// A ship afloat in the sea scene: the player's, an enemy, another player's copy, or floating cargo. Her papers
/// (`manifest`) hold all that outlives the scene, her crew, hull and sails included; she herself holds her motion,
/// her orders, her batteries and what a match has yet to hear of her.
///
/// Whoever spawns one binds her papers and sets her party before her first frame. Each group of operations below has
/// a source file of its own.
class Ship : public Component {
public:
  /// Degrees from dead astern, positive to port.
  static constexpr std::array<int, 5> throwBarrelDirections{0, 45, -45, 90, -90};
  static constexpr float multiplayerExtraPitchMul = 0.7f;
  static constexpr LayerMask castFireLayerMask{1 << 14};
  /// When any ship last crashed or any crew last screamed.
  static inline double soundTime = -100;

  // Who she is.

  std::shared_ptr<Manifest> manifest;
  eParty party = eParty::player;
  eParty partyBeforeWhiteFlag = eParty::num;  ///< `num` until she first changes hands.
  int radarColor = -1;                        ///< An eRadarColor; -1 is her party's.
  int multiplayerID = 0;
  int rank = 0;  ///< Her captain's.
  bool slaveShip = false;
  bool checkedFindTreasureMapInCapturedShip = false;
  Ref<ShipAI> aiShip;

  // The model.

  Ref<Object> hull;                  ///< All that heels and pitches.
  Ref<Renderer> hullForDestruction;  ///< The starboard half, which is mirrored to make the other.
  Ref<Renderer> hullForDestructionLeft;
  Ref<Renderer> hullExtra;  ///< Cabins.
  Ref<Renderer> hullExtra2;
  Ref<Object> head;  ///< The helmsman's eyes.
  Ref<Object> topViewPoint;
  Ref<Object> barrelPos;
  Ref<Object> sinkingFX;
  Ref<Object> screams;
  Ref<Object> shadow;
  Ref<Body> rb;
  std::vector<SailElementInfo> allPaintSailElements;

  // Motion. Angles are degrees, speeds metres a second.

  Vec3 sizeV{5, 5, 5};  ///< Beam, height and length.
  Vec3 startPos;
  double timeOffset = 0;   ///< Her phase in the swell.
  Vec3 speed{1, 0.8f, 1};  ///< Running knots, close-hauled knots, turning factor.
  eShipMode mode = eShipMode::sail;
  eSailState sailState = eSailState::none;
  std::array<float, 3> sailFold{};  ///< 1 when set: the front, the back and the lower sails.
  float stern = 0;                  ///< The rudder, positive to starboard.
  float turnSpeed = 0;
  float currentSpeed = 0;
  float windForce = 0;
  float drag = 0;
  float newSpeed = 0;
  float clampSpeed = 40;
  float deadAngle = 0.2f;  ///< Half the width of the no-go zone.
  float deadAngleCos = 0.95f;
  float steamSpeed = 0;  ///< Knots.
  bool anchored = false;
  float islandSpeedMul = 1;  ///< 0 while her bow is over land.
  double islandSpeedMulTime = 1;
  double lastAgroundTime = -1000;
  float pitch = 0;  ///< Her heel.
  float pitchMul = 0.1f;
  bool usesRum = false;

  // Damage.

  std::array<float, 2> sailDamage{};  ///< Front and back: sails' worth of damage that the canvas has yet to show.
  std::array<int, 2> sailsCount{};
  bool sinking = false;
  bool sinkingHitGround = false;
  bool sinkingDisabledColl = false;
  int sinkingRotation = 1;
  float sinkingSpeed = 0;
  bool setFireAfterCrewDied = false;
  bool dontCreateCargo = false;
  bool hasLeftFleet = false;  ///< The player's; he can have her back while she floats.
  // Repairs at sea, which a match limits.
  int usedRepairKits = 0;
  int usedWoodCraft = 0;
  int usedSailCraft = 0;
  int usedCannonRepair = 0;

  // Weapons.

  std::array<Ref<CannonBattery>, 4> battery;  ///< By batteryDirection; empty before her first frame.
  Ref<Mortar> mortar;
  float mortarAngle = 0;

  // Her role in a match.

  bool isMultiplayer = false;
  bool isClient = false;
  bool isAiMultiplayer = false;
  bool isMultiplayerPaused = false;

  // Positions heard and sent. Wire positions leave out the floating origin.

  bool updateFromNet = false;
  float angleFromNet = 0;
  Vec3 posFromNet;
  bool posFromNetDelayed = false;  ///< Too stale to glide to: she jumps there.
  int prevTimeStampFromNet = 0;
  int prevTimeStampFromNetProcessedTime = 0;
  double packedSendTime = 0;

  // News for her next event string.

  bool netFire = false;
  int netFireDir = -1;
  std::vector<int> netFireCannons;
  int netAmmo = -1;
  bool netDouble = false;
  bool netFireMortar = false;
  int netFireAtTargetId = 0;
  eParty netFireAtTargetParty = eParty::player;
  float netFireAtTargetRelAngle = 0;
  bool netSetHP = true;
  eParty netHitByParty = eParty::num;

  // Points taken from this copy while her owner was paused.

  bool netSetPausedHP = false;
  bool netPausedSink = false;
  int netPausedDamageCrew = 0;
  int netPausedDamageSail = 0;
  int netPausedDamageSailBack = 0;
  int netPausedDamageHull = 0;
  int netPausedDamageHullLeft = 0;

  // Raw damage dealt to this copy, for her owner to apply.

  float netClientDamageHull = 0;
  float netClientDamageHullLeft = 0;
  bool netClientDamageHullFromColl = false;
  float netClientDamageCrewDirect = 0;
  float netClientDamageCrewReduceRight = 0;
  float netClientDamageCrewReduceLeft = 0;
  float netClientDamageSail = 0;
  float netClientDamageSailBack = 0;
  std::array<int, 4> netClientHitBattery{};

  // What a respawn returns her to.

  int netRespawnsCnt = 0;
  int netStartingCrew = 0;
  std::array<int, 4> netStartingGunsCount{};
  Vec3 netStartingPos;
  float netStartingAngle = 0;

  // Papers and fitting out: Ship.cpp.

  void AddManifest(std::shared_ptr<Manifest> papers);
  void UpdateAfterRemovedUpgrades();
  void InitBatteries();
  void AddBattery(CannonBattery* guns, batteryDirection side) { battery[size_t(side)] = guns; }
  void ActivateBattery(batteryDirection side);
  void DeactivateBattery(batteryDirection side);
  /// Shelters every ship while the chart is open. It does not hold in a match.
  static void SetImmune(bool on) { immune = on; }
  static bool IsImmuneOn();

  void SetParty(eParty owner) { party = owner; }
  eParty GetPartyBeforWhiteFlag() const { return partyBeforeWhiteFlag; }
  /// The first party given stays.
  void SetPartyBeforWhiteFlag(eParty former);
  /// Her party, or the one she had if she has struck: how a match knows her.
  eParty TrueParty() const { return party == eParty::whiteFlag ? partyBeforeWhiteFlag : party; }
  /// The player is at her helm.
  bool IsControlled() const;
  /// Afloat in the player's fleet at sea, under her own captain.
  bool IsConsort() const;
  /// She was the player's, and lies there for want of hands until he takes her back or sails away.
  bool IsAdrift() const { return hasLeftFleet && party == eParty::whiteFlag && IsAlive(); }
  bool IsAground() const;
  /// She lies still with her sails set and her bow in the wind.
  bool IsInIrons() const;
  void SetSlaveShip(bool on) { slaveShip = on; }
  bool IsSlaveShip() const { return slaveShip; }
  void SetCheckedFindTreasureMapInCapturedShip() { checkedFindTreasureMapInCapturedShip = true; }
  bool DidCheckedFindTreasureMapInCapturedShip() const { return checkedFindTreasureMapInCapturedShip; }
  Object* GetTopViewPoint() const { return topViewPoint; }
  const std::vector<SailElementInfo>& GetAllPaintSailElements() const { return allPaintSailElements; }
  CannonBattery* GetBattery(batteryDirection side) const { return battery[size_t(side)]; }
  void AddSail(int back) { ++sailsCount[size_t(back)]; }

  int GetCargoCount(eCargo cargo) const;
  int GetAmmo(eCargo ammo) const { return GetCargoCount(ammo); }
  /// A negative amount takes. Returns what did not fit.
  int AddAmmo(eCargo ammo, int amount);

  // Sailing: ShipSailing.cpp.

  void SetSailState(eSailState state) { sailState = state; }
  void FullSail() { sailState = eSailState::full; }
  void FrontSail() { sailState = eSailState::front; }
  void BackSail() { sailState = eSailState::back; }
  void HalfSail() { BackSail(); }
  void Stop() { sailState = eSailState::none; }
  /// Steps through all four states when `advanced`, else between full and none.
  void ChangeSailState(bool advanced);
  /// From 0.1, furled, to 1.
  float GetSailFold(int back) const;
  float GetLowerSailFold() const;
  float GetSailArea() const;
  float GetSailTurnPower() const;

  /// These three move the rudder by one frame's worth; it eases back by itself.
  void SternRight();
  void SternLeft();
  void SternAdd(float degreesPerSecond);
  void SetStern(float degrees);
  /// Drags her along for one frame, as grapnels do.
  void PushTo(Vec3 velocity);

  float GetSpeed() const { return currentSpeed; }
  Vec3 GetNominalSpeed() const { return speed; }
  /// In tenths of a knot.
  float GetSpeedKN() const;
  std::string GetSpeedKNString() const;

  static float NormalizeAngle(float degrees);
  static float NormalizeAngle180(float degrees);
  /// `a1` - `a2`, within -180 to 180.
  static float AngleDifference(float a1, float a2);
  static void DisableSinkingCollision(Object& root);

  // Her condition, from 0 to 1, and its losses and repairs: ShipDamage.cpp.

  bool IsAlive() const;
  float HullCondition(bool right) const;
  static float HullCondition(const Manifest& papers, bool right);
  float SailCondition() const;
  float SailConditionFront() const { return SailSectorCondition(true); }
  float SailConditionBack() const { return SailSectorCondition(false); }
  float SailSectorCondition(bool front) const;
  static float SailSectorCondition(const Manifest& papers, bool front);
  float CrewCondition() const;
  int GetCrewCount() const;
  int GetHP(hpType kind) const;

  // `CannonBall::hitPos` tells which side, sails and guns a hit strikes. Shot, fire, barrels and collisions set it just
  // before. Whoever sinks a ship outright, or cuts down her crew on deck, leaves it alone: no place matters there.

  void Hit(float damage, hpType kind, eParty byParty);
  void HitHull(float damage, eParty byParty, bool fromColl) { HitHull(damage, byParty, byParty, fromColl); }
  /// `byParty` decides which device of a match applies the hit; `hitByParty` is credited with a sinking.
  void HitHull(float damage, eParty byParty, eParty hitByParty, bool fromColl);
  void HitSail(float damage, eParty byParty);
  void HitCrew(float damage, bool reduceByHull, eParty byParty);
  /// Rounds up as often as the fraction says, so that light hits add up.
  static int ProcessDamage(float damage);
  /// Knocks out a random gun; returns its index, or -1.
  int HitBatteryCannons(batteryDirection side);
  void RemoveOneCannon();
  float GetRamMul() const;
  bool IsSetFireAfterCrewDied() const { return setFireAfterCrewDied; }
  void HoistWhiteFlag();
  /// She strikes and leaves the player's fleet.
  void RemovePlayerShip();
  void Sink();
  /// Takes her out of the scene at once.
  void Remove() { object->Destroy(); }

  void RepairHull(bool left, float points);
  void RepairSail(bool back, float points);
  void RepairCrew(float hands);
  void RepairCannons(int count);
  void UpdateHullTexture();

  // The cargo that she leaves when she sinks: ShipCargo.cpp.

  Task CreateCargo(Vec3 pos, float delay);
  static Vec3 FindFreePointForCargo(Vec3 pos);
  void DelayedDestroyCargo() { StartTask(DestroyCargoYielded()); }

  // Guns and stores: ShipWeapons.cpp.

  bool CanFire(batteryDirection side) const;
  Vec3 GetFireDir(batteryDirection side) const;
  /// The ship in the line of fire; `offset`, -1 to 1, moves the line along the battery. From bow and stern
  /// it has a radius of its own, in metres.
  Ship* CastFire(batteryDirection side, float offset, float endOnRadius = 2) const;
  void Fire(batteryDirection side);
  /// Fires unannounced, and half of the time goes on to the next kind of shot.
  void FireAndChange(batteryDirection side);
  /// Null unless it has a gun.
  CannonBattery* GetActiveBattery(batteryDirection side) const;
  float CrewLoadCannonSpeed() const;

  void SetAmmo(batteryDirection side, eCargo ammo);
  void SetDouble(batteryDirection side, bool on);
  /// An eCargo, or -1 for double round shot. Does nothing without such shot aboard.
  void SetAmmoAll(int ammo);
  void UnloadAllAmmo();
  /// False when nothing fitted.
  bool AddCargoPickup(eCargo cargo, int amount);
  void UpdateBatteryAmmoAfterAddAmmo(eCargo ammoType);

  int GetGunsCount(batteryDirection side) const;
  int GetGunsTotalCount() const;
  /// Two decimal digits for each side, starboard lowest.
  int GetPackedGunsCount() const;
  int CountCannonsInWalls() const;
  /// Writes the number of mounted guns into her papers.
  void RecordGuns(batteryDirection side);
  void RecordGuns();

  void RegisterMortar(Mortar* mounted);
  Mortar* GetMortar() const { return mortar; }
  float GetMortarAngle() const { return mortarAngle; }
  /// Trains it 45 degrees to port; false without one.
  bool MoveMortar();
  /// False when she has no mortar or shell, or the match forbids it.
  bool FireMortar();

  int GetThrowBarrelDir() const;
  void SetThrowBarrelDir(int index);
  int BarrelsCount() const { return GetCargoCount(eCargo::barrelTrap); }
  Vec3 GetCurrentThrowBarelPosition() const;
  Quat GetCurrentThrowBarelRotation() const;
  void ThrowBarrel();
  void ThrowOil();
  bool UsesRum() const { return usesRum; }
  void UseRum();

  // Paint, and what she yields when broken up: ShipPaint.cpp. `Manifest::customColors` says what each colour is for.

  void SetColor(int index);
  void SetCustomColors(const std::optional<std::vector<Color>>& colors);
  std::vector<Color> GetCustomColors() const;
  void SetCustomColorsBattery(const std::optional<std::vector<Color>>& colors);
  static void UpdateCustomColorsBattery(CannonBattery* guns, const std::optional<std::vector<Color>>& colors);
  void UpdateCustomColorsBattery(CannonBattery* guns) const;
  int GetRepaintShipPrice(const std::vector<Color>& initialColors, const std::vector<Color>& colors,
                          int changedSymbolsCnt, int changedSymbolsColorsCnt) const;
  void SetSailSymbols(const std::optional<std::vector<SaveSailSymbol>>& symbols);
  void RestoreOriginalSailMaterials();
  int GetSailClothCountForRecycle() const;
  int GetWoodsCountForRecycle() const;
  int GetGunsCountForRecycle() const { return GetGunsTotalCount(); }

  // What a match hears of her: network/ShipPackets.cpp. A string is empty when there is no news.

  std::string GetPacketPosition();
  std::string GetPacketEvents();
  std::string GetPacketEventsForClient();
  void SetPacketPosition(int timeStamp, const PositionReport& report);
  void SetPacketEvents(const EventReport& report, bool fireOnlyRemoveAmmo);
  void SetPacketEventsForClient(eParty fromParty, const ClientDamageReport& report);

  // Owner and copies: network/ShipCopy.cpp.

  void InitMultiplayer(bool client, bool ai);
  /// Another device sails her; this is a copy.
  bool IsMultiplayerClient() const;
  bool IsMultiplayerAI() const { return isMultiplayer && isAiMultiplayer; }
  bool IsMultiplayerClientPaused() const;
  void OnMultiplayerHostMigrated();

  void HitHullNetClient(eParty byParty, float damage, float damageLeft, bool fromColl);
  void HitCrewNetClient(eParty byParty, float damageDirect, float damageReduceRight, float damageReduceLeft);
  void HitSailNetClient(eParty byParty, float damage, float damageBack);
  void HitBatteryCannonsClient(int side, int count);
  void HitFromPausedClient(eParty fromParty, int damageCrew, int damageHull, int damageHullLeft, int damageSail,
                           int damageSailBack, bool sink);
  void NetRespawnShip(eParty hitByParty);
  void RepairOnRespawn();

  /// What her owner did. The values are a peer's and are checked here.
  void OnRemoteShipRespawn(Vec3 pos, float angle);
  void OnRemoteRemovedPlayerShip();
  void OnRemoteHitBatteryCannons(int side, int hitIdx);
  void OnRemoteThrowBarrel(Vec3 posRelative, Quat rotation, int barrelMultiplayerID, bool extra, bool oil);
  void OnRemoteUsesRum();
  void OnRemoteMoveMortar(float angle);
  void OnRemoteDestroy();

private:
  void OnCreated() override;
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  void OnContactEnter(const Contact& contact) override;
  void OnContactStay(const Contact& contact) override;
  void OnDestroyed() override;

  Task StartYielded();
  Task DestroyCargoYielded();
  /// Steers a copy after her owner's reports.
  void FollowOwner();

  static inline bool immune = false;
};
