/*
 * This runs the board of building buttons in a base. Each button is tied to its kind by its
 * object's name, which must be spelled like a value of `eBuilding`; the same name arrives with a
 * click. Opening the board checks those names, brings the player's buildings up to date and then
 * colours the buttons and fills their bars. A click turns the camera to the building's site and
 * opens its window, whether or not the building stands.
 */
#include "harbour/base/Ship_UI_Buildings.h"

#include "engine/render/Renderer.h"
#include "harbour/base/Ship_UI_Building.h"
#include "sea/camera/CameraMovement.h"
#include "state/Player.h"
#include "state/bases/BData.h"

COMPONENT(Ship_UI_Buildings, FIELDS(buildingWindow, buildingButtons, colorFull, colorDisabled),
          MESSAGES(OnClickBuilding));

namespace {

// A float, so that the division gives a fraction: level 3 fills the bar to 0.5.
constexpr float kHighestLevel = 6;

void FillBar(Object& bar, const char* property, float fraction) {
  // Each bar gets a material of its own, as a shared one would show the same fraction on all
  // buttons.
  bar.Require<Renderer>().OwnMaterial()->SetFloat(property, fraction);
}

void ShowBars(Object& button, const Manifest* building) {
  for (const char* part : {"Progress", "ProgressEmpty", "ProductionProgress", "ProductionProgressEmpty"}) {
    SetActive(button.Find(part), building != nullptr);
  }
  if (!building) return;
  // The button of a standing building must have children with the names "Progress" and
  // "ProductionProgress", because both are dereferenced.
  FillBar(*button.Find("Progress"), "_ProgressPos", float(building->b_level) / kHighestLevel);

  Object& production = *button.Find("ProductionProgress");
  // A warehouse shows how full it is: 30 of 120 gives 0.25. The others show their progress as a
  // percentage turned into a fraction, so 50 gives 0.5. The two bars use differently named
  // material properties.
  if (eBuilding(building->typeID) == eBuilding::Warehouse) {
    FillBar(production, "_progress", float(building->hold->GetTotalWeight()) / float(building->hold->GetSize()));
  } else {
    FillBar(production, "_ProgressPos", float(BData::Progress(*building)) * 0.01f);
  }
}

}  // namespace

eBuilding Ship_UI_Buildings::BuildingTypeFromName(std::string_view name) {
  // `num` means that the name fits no building, and callers must test for it before using the
  // value as a kind.
  return ParseEnum<eBuilding>(name).value_or(eBuilding::num);
}

Object* Ship_UI_Buildings::GetBuildingButton(eBuilding type) const {
  const auto found =
      std::ranges::find_if(buildingButtons, [type](Object* b) { return BuildingTypeFromName(b->name) == type; });
  return found == buildingButtons.end() ? nullptr : found->get();
}

// The choice is static and outlives the scene; `num` matches no site, so the camera is not drawn
// to the building of an earlier visit.
void Ship_UI_Buildings::OnCreated() { CameraMovement::lookAtBuilding = eBuilding::num; }

void Ship_UI_Buildings::OnEnabled() {
  CheckAllBuildingButtonsPresent();
  UpdateBuildingButtons();
}

void Ship_UI_Buildings::CheckAllBuildingButtonsPresent() const {
  for (const Object* button : buildingButtons) {
    if (BuildingTypeFromName(button->name) != eBuilding::num) continue;
    ReportProblem(fmt::format("Invalid building name {} - must be name from enum eBuilding", button->name));
  }
  // The other direction: the first loop finds buttons without a kind, this one kinds without a
  // button.
  for (int kind = 0; kind < kBuildingKinds; ++kind) {
    if (!GetBuildingButton(eBuilding(kind))) ReportProblem("Missing button for building " + EnumName(eBuilding(kind)));
  }
}

void Ship_UI_Buildings::UpdateBuildingButtons() {
  // Comes first, so that the bars below are drawn from the processed state.
  Player::ProcessBuildings();
  for (Object* button : buildingButtons) {
    const eBuilding kind = BuildingTypeFromName(button->name);
    if (kind == eBuilding::num) continue;
    const ManifestPtr building = Player::GetBuildingManifestInThisBase(kind);
    // A standing building keeps its full colour even if the one it required has been pulled down.
    const bool available = building || Ship_UI_Building::HasPrerequisite(kind);
    button->Require<Renderer>().OwnMaterial()->SetColor("_Color", available ? colorFull : colorDisabled);
    ShowBars(*button, building.get());
  }
}

void Ship_UI_Buildings::OnClickBuilding(const std::string& name) {
  const eBuilding kind = BuildingTypeFromName(name);
  if (kind == eBuilding::num) return;
  CameraMovement::lookAtBuilding = kind;
  // The manifest is null for a building that does not stand, which makes the window offer to build
  // it.
  buildingWindow->InitInt(kind, Player::GetBuildingManifestInThisBase(kind));
}
