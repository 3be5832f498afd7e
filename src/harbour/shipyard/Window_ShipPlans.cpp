/*
 * Lists the player's plans in text columns whose lines must stay level, and clones a button onto a
 * row where something can be done. The list is rebuilt on enabling and after a ship is built, and
 * the clones go when the window is disabled. Starting a development hides the window, keeps the
 * quote in the fields while a box asks, and charges that same quote on a yes. Closing the box
 * enables the window again, which rebuilds the list.
 */
#include "harbour/shipyard/Window_ShipPlans.h"

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/fleet/FleetLimit.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/hints/IngameUI.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

COMPONENT(Window_ShipPlans,
          FIELDS(descriptionText, nameText, shipsText, crewText, hullText, cannonText, cargoText, button,
                 buttonStartConstructionOffice, buttonConstructionOfficeInfo, scroller, noPlansInfo, spaceY),
          MESSAGES(BuildShip, AddToConstructionOffice, ShowConstructionOfficeInfo));

namespace {

constexpr int kComplete = 100;

ManifestPtr Shipyard() { return Player::IsInBase() ? Player::GetShipyardManifestInThisBase() : nullptr; }
ManifestPtr Office() { return Player::IsInBase() ? Player::GetConstructionOfficeManifestInThisBase() : nullptr; }

std::optional<int> PercentHeld(int id) {
  const int index = Player::SearchShipPlan(id);
  // The list holds a type id and its percent in turn, so an id found at index 4 has its percent at
  // 5. An empty result means no plan at all, which differs from a plan at 0 percent.
  return index < 0 ? std::nullopt : std::optional(Player::shipPlans.at(size_t(index) + 1));
}

int PriceHere(const ShipDataElement& type) {
  const ManifestPtr shipyard = Shipyard();
  return shipyard ? BuildPriceAt(shipyard->b_level, type.GetBuildPrice()) : type.GetBuildPrice();
}

bool CanBuild(const ShipDataElement& type) {
  // A plan that is not held compares as less than any number, so an empty percent fails this test
  // too.
  return Shipyard() && PercentHeld(type.id) >= kComplete && Player::GetGold() >= PriceHere(type);
}

bool CanDevelop(int id) {
  // A missing plan is read as complete, which makes the test fail: there is nothing to develop.
  // With 40 percent held the test passes, and the answer rests on the office and on what is
  // already in development.
  return Office() && PercentHeld(id).value_or(kComplete) < kComplete && !Player::HaveShipPlanInDevelopment(id) &&
         !Player::HaveShipPlanInDevelopmentInCurrentArea();
}

void ReadSetting(std::string_view key, float& value) {
  // Without the key, `value` keeps the default it came with.
  if (GameConfig::HaveConfigValue(key)) value = GameConfig::GetConfigValueAsFloat(key);
}

}  // namespace

void Window_ShipPlans::FillRows() {
  // The fill also runs while the window is open, after a ship is built; without this the old
  // clones would stay under the new ones.
  RemoveButtons();
  UI::SetText(
      descriptionText,
      Str::Join({Trl::Get("tShipPlansDescription"), Trl::Get("tShipPlansDescription2"), FleetLimit::ForBuyer()}, "\n"));
  for (const Ref<Text>& column : {nameText, shipsText, crewText, hullText, cannonText, cargoText}) column->text.clear();

  const std::vector<int>& plans = Player::GetShipPlans();
  int rows = 0;
  // Steps over id and percent together. Testing `pair + 1` keeps an empty list, or an id without
  // its percent, from being read past the end.
  for (size_t pair = 0; pair + 1 < plans.size(); pair += 2) {
    // The row number advances only for a known type, so an unknown id leaves no gap between the
    // lines and the buttons.
    if (const ShipDataElement* type = ShipData::Find(plans[pair])) AddRow(*type, plans[pair + 1], rows++);
  }
  SetActive(noPlansInfo, rows == 0);
  UI::ContentsChanged(scroller);
}

void Window_ShipPlans::AddRow(const ShipDataElement& type, int percent, int row) {
  const std::string progress = fmt::format("{}%", percent);
  // Each path must leave exactly one line in every column, or the rows below slip out of level.
  // The percent stands on the development button if there is one, otherwise in the column; a row
  // that can be built shows none, only its button.
  if (CanBuild(type)) {
    AddButton(*button, type.id, row);
  } else if (CanDevelop(type.id)) {
    UI::SetText(AddButton(*buttonStartConstructionOffice, type.id, row), progress);
  } else {
    shipsText->text += progress;
    const bool inHand = percent < kComplete && Player::HaveShipPlanInDevelopment(type.id);
    if (inHand) AddButton(*buttonConstructionOfficeInfo, type.id, row);
  }
  shipsText->text += '\n';
  nameText->text += ShipData::GetClassName(type.type) + '\n';
  // This column carries the price, as the shipyard at hand would charge it.
  crewText->text += fmt::format("{}\n", PriceHere(type));
  hullText->text += fmt::format("{}\n", type.hull);
  cannonText->text += fmt::format("{}\n", type.GetTotalGunsCount(true, true));
  cargoText->text += fmt::format("{}\n", type.cargo);
}

Object* Window_ShipPlans::AddButton(const Object& pattern, int id, int row) {
  Object* copy = pattern.Clone(scroller);
  // Row 0 lies on the pattern itself; with a spacing of 0.9, row 2 hangs 1.8 below it.
  copy->SetLocalPosition(pattern.LocalPosition() - kUp * spaceY * float(row));
  copy->SetActive(true);
  copy->Send("MUI_SetParam", id);
  tmpB.emplace_back(copy);
  return copy;
}

void Window_ShipPlans::RemoveButtons() {
  for (const Ref<Object>& copy : tmpB) {
    // A clone may already have gone with its parent, so the reference is tested first.
    if (copy) copy->Destroy();
  }
  tmpB.clear();
}

void Window_ShipPlans::BuildShip(int id) {
  Log::Info("Build ship {}", id);
  const ShipDataElement* type = ShipData::Find(id);
  // Tested again on the press, because the gold may have changed since the row was drawn.
  if (!type || !CanBuild(*type)) return;
  Player::AddGold(-PriceHere(*type));
  Player::CreateBoughtShip(id, "");
  // The gold has fallen, so other rows may have to lose their build buttons.
  FillRows();
}

void Window_ShipPlans::AddToConstructionOffice(int id) {
  if (!CanDevelop(id)) return;
  // CanDevelop has just established that a plan is held and that there is an office, so both can
  // be dereferenced here.
  PlanDevelopment::Job job{.percentHeld = *PercentHeld(id),
                           .buildPrice = ShipData::Get(id).GetBuildPrice(),
                           .tier = ShipData::GetTierFromTypeID(id),
                           .officeSaving = BData::Production(*Office())};
  ReadSetting("ConstructionOfficeShipCostMul", job.constructionOfficeShipCostMul);
  ReadSetting("ConstructionOfficeDaysMulTier", job.constructionOfficeDaysMulTier);
  // The answer comes later through a callback, which reads the type and the quote from these
  // fields.
  currConstructionOfficeId = id;
  currDevelopment = PlanDevelopment::Quote(job);

  object->SetActive(false);
  if (Player::GetGold() < currDevelopment.cost) {
    TellOverScreen(Trl::GetFormat("tShipPlansStartConstructionNoMoney", currDevelopment.cost, currDevelopment.days),
                   CallbackTo(this, &Window_ShipPlans::OnCloseConstructionOfficeInfo));
  } else {
    AskOverScreen(Trl::GetFormat("tShipPlansStartConstructionQuestion", currDevelopment.cost, currDevelopment.days),
                  CallbackTo(this, &Window_ShipPlans::OnAddConstructionOfficeInfoResult));
  }
}

void Window_ShipPlans::OnAddConstructionOfficeInfoResult(bool ret) {
  if (ret) {
    Player::AddGold(-currDevelopment.cost);
    Player::AddShipPlanDevelopment(currConstructionOfficeId, currDevelopment.percentPerDay);
  }
  // Runs on a no as well, since the window was hidden before the question.
  OnCloseConstructionOfficeInfo(ret);
}

void Window_ShipPlans::ShowConstructionOfficeInfo(int id) {
  const std::optional<int> percent = PercentHeld(id);
  if (!percent || !Player::HaveShipPlanInDevelopment(id)) return;
  const int days = PlanDevelopment::DaysLeft(*percent, Player::GetShipPlanInDevelopmentPercentPerDay(id));
  const int area = Player::GetShipPlanInDevelopmentArea(id);
  // An area that the map does not know gives an empty place name, and the days are still told.
  const std::string place = Map::GetLocation(area) ? Map::GetLocationName(area) : "";
  object->SetActive(false);
  TellOverScreen(Trl::GetFormat("tShipPlansInDevelopmentFormat", place, days),
                 CallbackTo(this, &Window_ShipPlans::OnCloseConstructionOfficeInfo));
}

void Window_ShipPlans::OnCloseConstructionOfficeInfo(bool) {
  // The box, finding no window open, has just given the HUD back.
  IngameUI::Hide();
  // Enabling fills the rows afresh, so a development just begun appears as such.
  object->SetActive(true);
}
