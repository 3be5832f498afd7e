#pragma once

#include "engine/Engine.h"
#include "state/fleet/eUpgrade.h"

class Manifest;
class Ship_UI_UpgradeButton;
enum class eVideoRewardType;
struct GameConditionResult;
using ManifestPtr = std::shared_ptr<Manifest>;

/// The upgrade tree of the selected ship. A node opens a panel in place of the tree, where the upgrade is bought, or
/// taken out again without refund once nothing depends on it.
class Ship_UI_Upgrades : public Component {
public:
  Ref<Text> title;
  Ref<Object> buttons;  ///< The tree.
  Ref<Object> descriptionWindow;
  Ref<Text> descriptionTitle, descriptionText;
  Ref<Renderer> icon, picture;
  Ref<Object> upgradeButton, removeButton;
  Ref<Object> getGoldButton;  ///< Optional.

  static std::string NameOf(eUpgrade id);

  void OpenDescripion(const Ship_UI_UpgradeButton& node);
  void ShowTree();
  void UpgradeNow() { DoUpdate(false); }
  void RemoveUpgrade();

  void GameCondition_CanShowFreeUpgradeForVideo(GameConditionResult& condition);
  void OnFreeUpgradeForVideoAd();

private:
  void Verify() const override;
  void OnEnabled() override;
  bool CanFit() const;
  bool CanRemove() const;
  void DoUpdate(bool forFree);
  void UpdateText();
  void UpdateDescription();
  std::string Terms() const;

  void OnResultFreeUpgradeForVideoAd(bool yes);
  void RewardVideoAdFinishedCallback(bool completed, eVideoRewardType type, int param1, int param2);

  ManifestPtr m;
  // The upgrade on the panel.
  eUpgrade uid = eUpgrade::none;
  eUpgrade uprevious = eUpgrade::none;
  int uprice = 0;
};
