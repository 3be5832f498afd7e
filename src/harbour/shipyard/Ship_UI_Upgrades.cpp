/*
 * Keeps the selected ship and a copy of the clicked node's id, prerequisite and price, and works
 * out from them what the panel says and which of its buttons appear. The same tests guard the
 * actions, so a press is judged by the state at that moment and not by the look of the button.
 * Buying with gold and the reward for a video meet in DoUpdate. Fitting and removing both end by
 * refreshing the panel and returning to the tree.
 */
#include "harbour/shipyard/Ship_UI_Upgrades.h"

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "harbour/NodeTree.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/shipyard/Ship_UI_UpgradeButton.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_Upgrades,
          FIELDS(title, buttons, descriptionWindow, descriptionTitle, descriptionText, icon, picture, upgradeButton,
                 removeButton, getGoldButton),
          MESSAGES(ShowTree, UpgradeNow, RemoveUpgrade, GameCondition_CanShowFreeUpgradeForVideo,
                   OnFreeUpgradeForVideoAd));

namespace {

std::string Description(eUpgrade id) {
  std::string text = Trl::Get(fmt::format("tUpgradeD{}", int(id)));
  // Null stands for an upgrade without a speed note, whose text is then returned as it is.
  const char* knotsLost = id == eUpgrade::ram ? "0.5" : id == eUpgrade::stop ? "0.25" : nullptr;
  if (!knotsLost) return text;
  return fmt::format("{}\n{} = {} +{} kn", text, Trl::Get("tUnequippedUpgradeInfo"), Trl::Get("tSpeed"), knotsLost);
}

}  // namespace

std::string Ship_UI_Upgrades::NameOf(eUpgrade id) { return Trl::Get(fmt::format("tUpgrade{}", int(id))); }

void Ship_UI_Upgrades::Verify() const { VerifyTree<Ship_UI_UpgradeButton>(*this, *buttons, "tUpgrade"); }

void Ship_UI_Upgrades::OnEnabled() {
  m = SelectedManifest();
  ShowTree();
  UpdateText();
}

void Ship_UI_Upgrades::ShowTree() {
  descriptionWindow->SetActive(false);
  buttons->SetActive(true);
}

void Ship_UI_Upgrades::UpdateText() {
  if (!m) return UI::SetText(title, "No active ship");
  UI::SetText(title,
              fmt::format("{}\n{}   {}", Trl::Get("tShipUpgrades"), ShipData::GetTypeName(m->typeID), m->myName));
}

void Ship_UI_Upgrades::OpenDescripion(const Ship_UI_UpgradeButton& node) {
  if (!m) return;
  uid = node.id;
  uprevious = node.previous;
  // The price is fixed here for as long as the panel is open: the text, the gold test and the
  // payment use this one figure.
  uprice = node.Price();
  icon->SetMaterial(node.object->Require<Renderer>().SharedMaterial());
  picture->SetMaterial(node.picture->SharedMaterial());
  buttons->SetActive(false);
  descriptionWindow->SetActive(true);
  UpdateDescription();
}

void Ship_UI_Upgrades::UpdateDescription() {
  const bool affordable = Player::GetGold() >= uprice;
  UI::SetText(descriptionTitle, NameOf(uid));
  UI::SetText(descriptionText, fmt::format("{}\n\n{}", Description(uid), Terms()));
  SetActive(upgradeButton, CanFit() && affordable);
  // A store that takes gold sells none.
  SetActive(getGoldButton, CanFit() && !affordable && Player::IsInBaseOrTown() && !Platform::inappsForGold);
  SetActive(removeButton, CanRemove());
}

std::string Ship_UI_Upgrades::Terms() const {
  // `m` must be set here. OpenDescripion, DoUpdate and RemoveUpgrade return before they refresh
  // the panel if there is no ship. A fitted upgrade that others rest on gets no terms, just as it
  // gets no remove button.
  if (m->upgrade.Has(uid)) return CanRemove() ? Trl::Get("tRemoveUpgradeTerms") : "";
  const std::string price = fmt::format("{}: {}\n", Trl::Get("tPrice"), uprice);
  if (!m->upgrade.Has(uprevious)) return fmt::format("{}{} {}", price, Trl::Get("tNeedUpgrade"), NameOf(uprevious));
  return Player::GetGold() < uprice ? price + Trl::Get("tNotEnoughGold") : price;
}

bool Ship_UI_Upgrades::CanFit() const { return m && !m->upgrade.Has(uid) && m->upgrade.Has(uprevious); }

bool Ship_UI_Upgrades::CanRemove() const {
  // Taking out an upgrade from the middle of a branch would leave later ones fitted without their
  // prerequisite, so a branch is undone from its tip.
  return m && m->upgrade.Has(uid) && !IsAnyDescendantUpgraded<Ship_UI_UpgradeButton>(*buttons, uid, m->upgrade);
}

void Ship_UI_Upgrades::DoUpdate(bool forFree) {
  // With 500 gold and a price of 600, UpgradeNow stops here and nothing changes, while the video
  // reward goes on and takes no gold. Both need the prerequisite, and neither fits an upgrade
  // twice.
  if (!CanFit() || (!forFree && Player::GetGold() < uprice)) return;
  if (!forFree) Player::AddGold(-uprice);
  m->AddUpgrade(uid);
  Player::RaiseChangesCounter();
  UpdateDescription();
  // The tree was off while the panel showed, so switching it on enables the nodes again and they
  // pick up the new state.
  ShowTree();
}

void Ship_UI_Upgrades::RemoveUpgrade() {
  if (!CanRemove()) return;
  m->RemoveUpgrade(uid);
  Player::RaiseChangesCounter();
  UpdateDescription();
  ShowTree();
}

void Ship_UI_Upgrades::GameCondition_CanShowFreeUpgradeForVideo(GameConditionResult& condition) {
  const bool cheapEnough = uprice <= GameConfig::GetConfigValueAsInt("RewardFreeShipUpgradePriceLimit");
  // Only ever raises the result; when the offer does not apply, it is left as it came.
  if (CanFit() && cheapEnough && FreeForVideo::IsOnOffer()) condition.result = true;
}

void Ship_UI_Upgrades::OnFreeUpgradeForVideoAd() {
  FreeForVideo::Ask("tFreeShipUpgradeForVideoQuestion",
                    CallbackTo(this, &Ship_UI_Upgrades::OnResultFreeUpgradeForVideoAd));
}

void Ship_UI_Upgrades::OnResultFreeUpgradeForVideoAd(bool yes) {
  if (yes) FreeForVideo::Play(CallbackTo(this, &Ship_UI_Upgrades::RewardVideoAdFinishedCallback));
}

void Ship_UI_Upgrades::RewardVideoAdFinishedCallback(bool completed, eVideoRewardType, int, int) {
  // A video broken off earns nothing. DoUpdate tests CanFit again, since the ship may have changed
  // while the video ran.
  if (completed) DoUpdate(true);
}
