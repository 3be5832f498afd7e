/*
 * Writes the advice afresh whenever the component is enabled, with a second line only if
 * `HaveFleetToAttackTown(false)` holds.
 */
#include "missions/info/UpdateNoAttackTownInfo.h"

#include "engine/render/Text.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(UpdateNoAttackTownInfo, FIELDS(description));

void UpdateNoAttackTownInfo::OnEnabled() {
  std::string advice = Trl::Get("tAttackTownRequirements");
  if (Player::HaveFleetToAttackTown(false)) advice += "\n" + Trl::Get("tAttackTownInfoShipAnchored");
  UI::SetText(description, advice);
}
