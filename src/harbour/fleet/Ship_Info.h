#pragma once

#include "engine/Engine.h"

class CloudSave_Checkbox;
class Manifest;
class Ship;
class Window_GiftGiver;
struct GameConditionResult;

/// The panel with the selected ship's figures and cargo, from which she is set to sail or stay, sent away or given
/// away. Every screen that lists a ship words her figures with its static helpers.
class Ship_Info : public Component {
public:
  // Figures alone: "40 + 38", "40 / 50".

  static std::string SailTextNum(const Manifest& m);
  static std::string HullTextNum(const Manifest& m);
  static std::string CrewTextNum(const Manifest& m);
  static std::string GunsTextNum(const Manifest& m);
  /// The capacity, with `addcurr` after the load.
  static std::string CargoTextNum(const Manifest& m, bool addcurr = true);
  static std::string BroadsideRatioTextNum(const Manifest& m);
  /// To the nearest tenth, without a trailing ".0".
  static std::string KnotsTextNum(float knots);
  /// The speed under steam, or for a sailing ship the width of her no-go zone.
  static std::string SteamOrDeadAngleTextNum(const Manifest& m);

  // Figures after their captions.

  static std::string SailText(const Manifest& m);
  static std::string HullText(const Manifest& m);
  static std::string CrewText(const Manifest& m);
  static std::string MinCrewText(const Manifest& m);
  static std::string GunsText(const Manifest& m);
  static std::string CargoText(const Manifest& m, bool addcurr = true);
  /// Cut, not rounded, to tenths.
  static std::string SpeedText(const Manifest& m, bool widespace = true);

  // The panel's buttons.

  void NextManifest() { Step(true); }
  void PrevManifest() { Step(false); }
  void SetSail();
  void StayInPort();
  /// Describes a good of the cargo grid.
  void ShowOpis(int i);
  void OnClickSendShipToMission();
  void OnShowGiftGiverWindow();
  void OnShowNoGiftGiverInfoWindow();
  void OnClickUseInMultiplayer();
  void GameCondition_CanShowSendShipToMission(GameConditionResult& condition);

  Ref<Object> nextButton, prevButton, cargoAnchor;
  Ref<Text> title, textType, weight;
  Ref<Text> text;                 ///< Sails and hull.
  Ref<Text> text2;                ///< Crew and guns.
  Ref<Text> text3, text4, text5;  ///< Steam speed or no-go zone; close-hauled speed; running speed.
  Ref<Text> textOpis, textHelpDeadAngle;
  /// Each shows the present state: `stayButton` while she stays in port, `sailButton` while she sails.
  Ref<Object> stayButton, sailButton;
  Ref<Object> noCrewInfo, repairButton, windowIndependentMission;
  Ref<Window_GiftGiver> windowGiftGiver;
  Ref<CloudSave_Checkbox> useInMultiplayer;

private:
  void OnEnabled() override;
  void OnDisabled() override;
  void Update() override;

  void ShowSelectedShip();
  Task ShowCargo();
  void PrintShip();
  void PrintSpeed(const Manifest& m);
  void UpdateButtons();
  void Step(bool forward);

  Ref<Ship> ship;
  int time = 0;  ///< The whole second of the last refresh.
};
