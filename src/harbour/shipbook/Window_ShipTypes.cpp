/*
 * Fills the table of ship classes when the window opens. Names and owned counts are built here as
 * two long texts with one line to a class, and the other columns come ready from ShipData. The
 * columns align by line number alone, so all must list the classes in the same order.
 */
#include "harbour/shipbook/Window_ShipTypes.h"

#include "engine/render/Text.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Window_ShipTypes,
          FIELDS(nameText, shipsText, sailText, hullText, crewText, cannonText, cargoText, broadsideText));

void Window_ShipTypes::OnEnabled() {
  std::string names, owned;
  for (int number = int(eShipType::sloop); number < kShipClasses; ++number) {
    const auto type = eShipType(number);
    names += ShipData::GetClassName(type);
    if (type == eShipType::bigjunk) names += " - " + Trl::Get("tShipBookPremium");
    names += '\n';
    const int count = Player::CountShipOfType(type);
    // A class the player lacks gets a dash, not an empty line, and the line break keeps later rows
    // level.
    owned += count > 0 ? fmt::format("{}\n", count) : "-\n";
  }
  UI::SetText(nameText, names);
  UI::SetText(shipsText, owned);
  UI::SetText(sailText, ShipData::sailText);
  UI::SetText(hullText, ShipData::hullText);
  UI::SetText(crewText, ShipData::crewText);
  UI::SetText(cannonText, ShipData::cannonText);
  UI::SetText(cargoText, ShipData::cargoText);
  UI::SetText(broadsideText, ShipData::broadsideText);
  UI::ContentsChanged(nameText->object);
}
