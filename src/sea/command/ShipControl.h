#pragma once

#include "engine/Engine.h"

class CannonBattery;
class GameIAPShop;
class MUI_SliderVertical;
class Ship;
class Ship_HP_bar;
enum class batteryDirection;
enum class eCargo;
enum class eShipMode;
enum class eVideoRewardType;
struct GameConditionResult;

/// The player's command of the fleet, in port and at sea. It turns buttons, keys and tilt into orders for the one
/// controlled ship, and keeps the HUD's readouts and the marks on the water up to date.
///
/// The static operations answer as for an empty fleet when the scene has no fleet command.
class ShipControl : public Component {
public:
  static inline Ref<ShipControl> instance;
  /// The offer wall's promotion is shown at most once in a run.
  static inline bool displayedOfferWallPromotion = false;

  ShipControl();
  ~ShipControl() override;
  static ShipControl* Instance() { return instance; }

  // The fleet.

  static Ship* GetShip();
  static std::vector<Ref<Ship>> GetShips();
  static bool HasShips();
  /// What the camera circles: the ship, or in battle stance a point on the side of the selected battery.
  static Object* GetShipCameraCenter();
  static void SelectShip(Ship* s);
  static void AddShip(Ship* s);
  static void RemoveShip(Ship* s);
  /// Reads the fleet again, and takes its first ship if the controlled one has left it.
  static void UpdateShips();
  void NextShip();
  void PreviousShip();
  /// Steps forward through the fleet for a positive number, else back.
  void ChangeShip(int i);
  void ActivateShip();

  // Stance and sails. A match ignores these until it allows sailing.

  void SetShipMode(eShipMode m);
  /// The rocker: up is from reloading to fighting to sailing, down the other way.
  void ChangeShipMode(int d);
  void UpdateShipMode();
  /// A positive number sets the sails, any other furls them.
  void SetSail(float a);
  void SetSailBack(float a);
  void OnSailSpeedChangedCallback(MUI_SliderVertical* slider, float oldVal, float newVal);

  // Weapons.

  static batteryDirection GetBatteryDir();
  /// With `selectActive`, a side without cannons gives way to one that has some.
  bool SetBattery(batteryDirection a, bool selectActive = true);
  void OnClickBattery(batteryDirection a) { SetBattery(a); }
  void Fire(batteryDirection i);
  /// Fires the selected battery.
  void FireAuto();
  void CheckAutoFire();
  /// Whether an enemy lies before the cannons of that side.
  bool CastFire(batteryDirection d) const;
  /// Whether the mortar could fire, had the selected cannons not taken all the shells.
  bool GunsHoldLastShells() const;
  void OnChangedAutoFire(bool on);
  void SetAmmo(eCargo a);
  void SetDouble();
  void ThrowBarrel();
  void ThrowOil();
  void SetThrowDir();
  void UseRum();
  void FireMortar();
  void MoveMortar();

  // Keys and tilt.

  void UpdateKeyboard();
  static bool IsShowSteeringWheel();

  // Readouts.

  static void UpdateUI();
  void UpdateAmmoText();
  void UpdateBattery();
  void UpdateThrowBarrelDir();
  void UpdateSailsUIPos();
  Task UpdateBatteryInfoCoroutine();
  Task UpdatePlayerAndEnemyInfo();
  void OnPrepareScreenshot();

  // Free cannonballs for a video, when a ship has run out.

  static bool CanAddFreeEmergencyAmmoForVideo();
  void OnResultEmergencyAmmoForVideoAd(bool yes);
  void RewardVideoAdFinishedCallback(bool completed, eVideoRewardType type, int param1, int param2);

  // The spyglass, and the captain's eye on deck.

  void ZoomOnOff();
  void ZoomOff();
  static bool ZoomIsOn();
  Ship* FindShipForSpyglass() const;
  Object* Looker();
  void UpdateLooker(Vec3 dir);
  void LunetaLooker(Vec3 dir);
  static void UpdateLunetaLooker(Vec3 dir);
  void SwitchTopView();

  void GameCondition_IsShowSteeringWheel(GameConditionResult& condition);
  void GameCondition_IsTopViewOn(GameConditionResult& condition);
  void GameCondition_IsTopViewOff(GameConditionResult& condition);
  void GameCondition_IsTopViewDisabled(GameConditionResult& condition);

  // Leaving for the main menu.

  /// What the player would lose by leaving now, as a question; empty when he would lose nothing.
  static std::string LeavingWarning();
  /// Warns first, where leaving would cost the player something.
  void ExitGame();
  void ExitGameNow();
  void ClearSavegame();

  // The news that waits in port. The fleet command only hosts these tasks, so that they end with the scene.

  void CheckInfoAboutIndependentMissions();
  void CheckInfoAboutMerchantsAuto();
  void CheckAddItemsFromCloud();
  void CheckAddPlayerGiftsFromCloud();
  void CheckAddItemsFromPromoSku();
  void CheckMultiplayerModeInfo();
  void ShowOfferWallPromotion();
  void ShowOfferWallPromotionResultCallback(bool ret);

  // State.

  std::vector<Ref<Ship>> ships;
  Ref<Ship> ship;
  int index = 0;  ///< Of `ship` in `ships`; stale after a removal.
  batteryDirection batteryDir{};
  Ref<CannonBattery> battery;
  bool ready = false;  ///< The fleet has been found.
  bool hasMortar = false;
  double throwTime = 0;  ///< No barrel or oil is thrown before this time.
  Ref<Ship> enemy;       ///< The ship in the spyglass.
  int freeEmergencyAmmoForVideoCurrCount = 0;

  // Marks on the water.

  /// Holds the five below and moves with the controlled ship. It is not her child, or it would sink with her.
  Ref<Object> marks;
  Ref<Object> rangeR, rangeL, rangeIcon, rangeIcon2, mortarRange;
  std::array<std::shared_ptr<Material>, 4> rangeIconMaterial;
  /// The two limits of the no-go zone, and the arrow of the wind between them.
  std::array<Ref<Object>, 3> deadAngleMeter;
  std::shared_ptr<Material> deadAngleMaterial;

  // The HUD's guns.

  Ref<Object> fireUI, showFireUIbutton, showBatteriesButton, hideBatteriesButton, gunsModeCompass, noMortarBlocker;
  Ref<Object> batteryPivot;
  std::array<Ref<Text>, 4> batteryInfo;
  std::array<Ref<Renderer>, 4> batteryPos;
  /// The four kinds of ball, then mortar shells.
  std::array<Ref<Text>, 5> ammoText;
  /// 0 barrels, 1 oil, 2 cannonballs, 5 rum, 6 the cannonball button's caption.
  std::array<Ref<Text>, 7> extraText;
  Ref<Renderer> ammoButton;
  /// The four kinds of ball, then double shot.
  std::array<std::shared_ptr<Material>, 5> ammoButtonMaterial;
  Ref<Object> buttonAmmoDoubleBall, throwBarrelDirButton;
  std::vector<Ref<Object>> throwBarrelDirIcons;

  // The HUD's sails.

  Ref<Object> sailOnButton, sailOffButton, sailOnBackButton, sailOffBackButton;
  Ref<MUI_SliderVertical> sailSpeedSlider;
  Ref<Object> sailsRootObject, sailsPosForWheelVisible, sailsPosForWheelInvisible, sailsPosForWheelInvisiblePause;

  // The spyglass's screens.

  /// Shown while the spyglass is down, and while it is up.
  std::array<Ref<Object>, 2> zoomOnOffScreen;
  Ref<Text> infoLuneta;
  Ref<Ship_HP_bar> enemyHPbar;
  Ref<Object> hideSpyglassButton;

  // Windows, and the buttons that keys press to open and close them. Any may be missing.

  Ref<Object> exitWarning;
  Ref<Text> exitWarningText;
  Ref<Object> keyboardHelpScreen;
  Ref<Object> showShipInfoButton, hideShipInfoButton1, hideShipInfoButton2;
  Ref<Object> showShipsManageButton, hideShipsManageButton, showAIManageButton, hideAIManageButton;
  Ref<Object> ordersWanted;  ///< The ring around the button of the orders.
  Ref<Object> showCargoShopButton, hideCargoShopButton1, hideCargoShopButton2;
  Ref<Object> showMapButton, hideMapButton;
  std::vector<Ref<Object>> mapOffButtons;
  Ref<Object> showKeyboardInputButton, showTavernButton, showCompassButton, hideCompassButton;
  Ref<GameIAPShop> iapShopScript;

private:
  void OnCreated() override;
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  void LateUpdate() override;
  void OnQuitting() override;

  Task StartYielded();
  Task ExitGameNowYielded();
  void ArriveInPort();
  void KeepBusiness();
  void CarryMarks();
  void UpdateReloadRings();
  void UpdateSailButtons();
  void OfferEmergencyAmmo();

  Ref<Object> follow;
  Ref<Object> looker;
  Ref<Renderer> rIr, rI2r, rRr, rLr;
  bool hudWasShown = true;
  int lastShowSteeringWheel = 1;
  int showSteeringWheelFirstDelay = 3;  ///< Frames for the screen's anchors to settle.
};
