/*
 * Fills the ledger of bases anew each time the window is enabled. A survey turns each base area
 * that has a location into one row of counts taken from the player's manifest, and the columns are
 * then written from those same rows. Nothing but line breaks holds the table together, so each
 * column needs the same heading height, the same order of rows and the same lines below them.
 */
#include "harbour/base/Window_Overview.h"

#include "engine/render/Text.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/fleet/Manifest.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(Window_Overview, FIELDS(text, text2, text3, text4, prod));

namespace {

constexpr size_t kRuleLength = 61;

struct BaseRow {
  std::string name;
  int ships = 0;
  int buildings = 0;
  std::array<int, Window_Overview::kProductionKinds> production{};
};

BaseRow Survey(Location& base) {
  // The asterisk marks the base in whose area the player is now.
  BaseRow row{.name = (base.In(Player::area) ? "* " : "") + base.GetName()};
  for (const ManifestPtr& item : Player::manifest) {
    if (!item->In(base.area)) continue;
    if (item->IsShip()) {
      ++row.ships;
      continue;
    }
    // Whatever is in the area and is not a ship counts as a building.
    ++row.buildings;
    for (size_t kind = 0; kind < row.production.size(); ++kind)
      row.production[kind] += BData::ProdAmountOfType(*item, int(kind));
  }
  return row;
}

std::vector<BaseRow> SurveyBases() {
  std::vector<int> areas;
  // The upper bound is included. The list is not cleared of duplicates, so an area named twice
  // would get two rows and count twice in the sums.
  for (int area = 0; area <= Player::maxBaseArea; ++area) areas.push_back(area);
  std::ranges::copy(Player::extraBasesRewards, std::back_inserter(areas));

  std::vector<BaseRow> rows;
  for (const int area : areas) {
    if (Location* base = Map::GetLocation(area)) rows.push_back(Survey(*base));
  }
  return rows;
}

std::string Heading(std::string_view key) { return Trl::Get(key) + "\n\n\n"; }

/// A figure for each base, and their sum below the line of the towns and the rule.
std::string SummedColumn(const std::vector<BaseRow>& rows, const std::function<int(const BaseRow&)>& figure) {
  std::string column;
  int total = 0;
  for (const BaseRow& row : rows) {
    column += fmt::format("{}\n", figure(row));
    total += figure(row);
  }
  // The two breaks skip the line of the towns and the rule. Rows of 2 and 3 give "2\n3\n\n\n5\n",
  // which puts the 5 beside the sum label.
  return fmt::format("{}\n\n{}\n", column, total);
}

}  // namespace

void Window_Overview::PrintOverview() {
  const std::vector<BaseRow> rows = SurveyBases();
  std::string names = Heading("tBaseName");
  std::string ships = Heading("tShips");
  for (const BaseRow& row : rows) {
    names += row.name + "\n";
    ships += fmt::format("{}\n", row.ships);
  }
  names += fmt::format("{}\n{}\n{}:\n", Trl::Get("tShipsInTowns"), std::string(kRuleLength, '_'), Trl::Get("tSum"));
  names += fmt::format("\n{} {}", Trl::Get("tCrewPaymentPerWeek"), Player::GetCrewPayment());
  names += fmt::format("\n{} {} / {}", Trl::Get("tFountHiddenPorts"), Player::TownsFound(), Map::hiddenTownsCount);
  // Ships in towns belong to no base row, so they have a line of their own here, and the total
  // comes from the player's count, not from adding up the rows.
  ships += fmt::format("{}\n\n{}\n", Player::ShipsInTownsCount(), Player::TotalShipsCount());

  UI::SetText(text, names);
  UI::SetKey(text2, "tProductionPerWeek");
  UI::SetText(text3, ships);
  UI::SetText(text4, Heading("tBuildings") + SummedColumn(rows, &BaseRow::buildings));
  for (size_t kind = 0; kind < prod.size(); ++kind) {
    UI::SetText(prod[kind], SummedColumn(rows, [kind](const BaseRow& row) { return row.production[kind]; }));
  }
  UI::ContentsChanged(text->object);
}
