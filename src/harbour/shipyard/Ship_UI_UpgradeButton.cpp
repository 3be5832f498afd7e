/*
 * Prices the nodes of the upgrade tree for the selected ship and sets their look. A node refreshes
 * only when it is enabled, so a change to the ship or the gold shows once the tree has been
 * switched off and on. A click hands the node to the Ship_UI_Upgrades above it.
 */
#include "harbour/shipyard/Ship_UI_UpgradeButton.h"

#include "engine/physics/Collider.h"
#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/shipyard/Ship_UI_Upgrades.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"

COMPONENT(Ship_UI_UpgradeButton,
          FIELDS(id, previous, price, materialReady, materialOK, materialDisabled, title, picture), MESSAGES(Click));
COMPONENT(HideWhenBlockedUpgrade, FIELDS(upgrade));

namespace {

constexpr float kUpgraderPriceFactor = 0.8f;

bool IsBlocked(eUpgrade id) {
  const ManifestPtr m = SelectedManifest();
  return m && ShipData::Get(m->typeID).HasBlockedUpgrade(id);
}

}  // namespace

int Ship_UI_UpgradeButton::Price() const {
  const ManifestPtr m = SelectedManifest();
  if (!m) return price;
  const float factor = Player::upgrade.Has(eSkill::upgrader) ? kUpgraderPriceFactor : 1;
  // Fractions are dropped once, at the end: a price of 100 with a ship multiplier of 1.5 gives
  // 150, or 120 with the skill.
  return TruncateToInt(factor * (m->GetUpgradePriceMul() * float(price)));
}

void Ship_UI_UpgradeButton::OnEnabled() {
  const ManifestPtr m = SelectedManifest();
  const bool offered = m && !IsBlocked(id);
  auto& disc = object->Require<Renderer>();
  disc.Enable(offered);
  picture->Enable(offered);
  object->Require<BoxCollider>().Enable(offered);
  // No ship also counts as not offered, so `m` is set in all that follows.
  if (!offered) return UI::SetText(title, "");

  const std::string name = Ship_UI_Upgrades::NameOf(id);
  const bool fitted = m->upgrade.Has(id);
  const bool ready = m->upgrade.Has(previous) && Player::GetGold() >= Price();
  UI::SetText(title, fitted ? name : fmt::format("{}\n{}", name, Price()));
  disc.SetMaterial(fitted ? materialOK : ready ? materialReady : materialDisabled);
}

void Ship_UI_UpgradeButton::Click() { object->GetInParents<Ship_UI_Upgrades>()->OpenDescripion(*this); }

void HideWhenBlockedUpgrade::OnEnabled() { object->Require<Renderer>().Enable(!IsBlocked(upgrade)); }
