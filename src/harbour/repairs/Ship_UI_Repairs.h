#pragma once

#include "engine/Engine.h"

class Manifest;
enum class eVideoRewardType;
struct GameConditionResult;
using ManifestPtr = std::shared_ptr<Manifest>;

/// The shipwrights of a port. They mend the selected ship a point or a gun at a time, or all at once as far as the
/// gold goes; the player's own shipyard gives some of the price of a full repair back.
class Ship_UI_Repairs : public Component {
public:
  Ref<Text> shipName;
  Ref<Text> statusHull, statusSail, statusGuns;
  Ref<Object> barHull, barSail, barGuns;
  /// The prices of one step.
  Ref<Text> statusWood, statusSailcloth, statusCannons;
  Ref<Object> buttonRepairHull, buttonRepairSails, buttonRepairGuns, buttonFullRepair;
  Ref<Text> fullRepairPrice;
  Ref<Text> beyondMeans;  ///< In its place while he cannot pay for a single step.

  void SetManifest(ManifestPtr mi);
  void OnRepairHull();
  void OnRepairSails();
  void OnRepairGuns();
  void OnFullRepair() { DoFullRepair(false); }

  void GameCondition_CanShowFreeRepairForVideo(GameConditionResult& condition);
  void OnFreeRepairForVideoAd();

private:
  void OnEnabled() override;
  bool HasShip() const;
  bool CanRepairAnything() const { return repair_hull || repair_sails || repair_guns; }
  void UpdateStatus();
  void UpdateFullRepair();
  int CalcGoldForFullRepair() const;

  /// One step each; false when there is nothing to mend or no gold for it.
  bool RepairHull(bool forFree);
  bool RepairSails(bool forFree);
  bool RepairGuns(bool forFree);
  void DoFullRepair(bool forFree);

  void OnResultFreeRepairForVideoAd(bool yes);
  void RewardVideoAdFinishedCallback(bool completed, eVideoRewardType type, int param1, int param2);

  ManifestPtr m;
  /// There is such damage, and gold for a step of it.
  bool repair_hull = false, repair_sails = false, repair_guns = false;
  int discount = 0;
};
