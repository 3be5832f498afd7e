/*
 * Handles three kinds of mission through two shared methods, one that describes the expected
 * earnings and one that sends the ship. Both read the selected ship afresh from ShipControl and do
 * nothing without one. The kind of mission picks its texts from a table.
 */
#include "harbour/fleet/Ship_UI_IndependentMission.h"

#include "engine/render/Text.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_IndependentMission, FIELDS(infoWindow, infoText),
          MESSAGES(OnSendToSafeTrade, OnSendToRiskyTrade, OnSendToPiracy, OnShowSafeTradeInfo, OnShowRiskyTradeInfo,
                   OnShowPiracyInfo));

namespace {

// Translation keys for one kind of mission. The enum's value is the index into the table, so a new
// kind needs its row at the matching place.
struct MissionTexts {
  const char* description;
  const char* confirmation;
};

/// By eIndependentMissionType.
constexpr MissionTexts kTexts[] = {
    {"tIndependentMissionSafeTradeDescr", "tShipSendToIndependentMissionInfo_SafeTrade"},
    {"tIndependentMissionRiskyTradeDescr", "tShipSendToIndependentMissionInfo_RiskyTrade"},
    {"tIndependentMissionPiracyDescr", "tShipSendToIndependentMissionInfo_Piracy"},
};

}  // namespace

void Ship_UI_IndependentMission::OnShowInfo(eIndependentMissionType type) {
  const Ship* ship = ShipControl::GetShip();
  if (!ship) return;
  infoWindow->SetActive(true);
  // The two weekly earnings differ only in the last argument, and their order must suit the
  // placeholders of the translated text.
  UI::SetText(infoText, Trl::GetFormat(kTexts[int(type)].description,
                                       Player::GetIndependentMissionEarningsWeekly(*ship->manifest, type, false),
                                       Player::GetIndependentMissionEarningsWeekly(*ship->manifest, type, true)));
}

void Ship_UI_IndependentMission::OnSendTo(eIndependentMissionType type) {
  Ship* ship = ShipControl::GetShip();
  if (!ship) return;
  Player::SendShipToIndependentMission(ship, type);
  object->SetActive(false);
  Mission_UI::MessageBox(kTexts[int(type)].confirmation);
}
