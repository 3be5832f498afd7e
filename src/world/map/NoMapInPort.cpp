/*
 * Checks twice a second whether the fleet may leave port, and covers or frees the way out
 * accordingly.
 */
#include "world/map/NoMapInPort.h"

#include "engine/render/Text.h"
#include "harbour/fleet/FleetLimit.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(NoMapInPort, FIELDS(blocker, text, text2));

void NoMapInPort::Update() {
  constexpr float kCheckSeconds = 0.5f;
  if (Time::Real() < nextCheck) return;
  nextCheck = Time::Real() + kCheckSeconds;

  const bool applies = Player::special.GetGameRulesVersion() > 0 && Player::IsInBaseOrTown();
  const int ready = Player::GetNumberOfShipsReadyToSail();
  const int allowed = Player::GetMaxFleetSize();
  // A fleet of exactly the allowed size may sail; with 5 allowed, 0 and 6 are stopped.
  const bool blocked = applies && (ready <= 0 || ready > allowed);
  SetActive(blocker, blocked);
  if (blocked) Explain(ready, allowed);
}

void NoMapInPort::Explain(int shipsReady, int shipsAllowed) const {
  // Tested first, and the second text is emptied, so that advice from an earlier, too large fleet
  // does not linger.
  if (shipsReady <= 0) {
    UI::SetKey(text, "tNoShipReadyToSail2");
    UI::SetText(text2, "");
    return;
  }
  UI::SetText(text, Trl::GetFormat("tMissionNoMapPort", shipsAllowed));
  const std::string wayOut = FleetLimit::WayToMore();
  UI::SetText(text2, Trl::Get("tFleetSizeInfo1") + (wayOut.empty() ? "" : "\n\n" + wayOut));
}
