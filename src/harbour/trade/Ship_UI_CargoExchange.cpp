/*
 * Moves cargo or crew between two holds lying in the same port, m1 above and m2 below. Showing the
 * screen fills both sides, a click on a good or a crew button goes through StartMove to the
 * picker, and ProceedMove carries out the move with the cargoType and moveDown that StartMove left
 * behind. Either both sides are set or both are null, which is why a test of m1 alone is enough in
 * Step and StartMove.
 */
#include "harbour/trade/Ship_UI_CargoExchange.h"

#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/trade/HoldView.h"
#include "harbour/trade/Window_HelperNumpad.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/ShipData.h"
#include "state/story/TaskManager.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_CargoExchange,
          FIELDS(helper, helperNumPad, sliderText, nextButton, name1, name2, weight1, weight2, darker1, darker2,
                 matShip, matWarehouse, crew1, crew2, cargo1, cargo2, selectWarehouse1, selectWarehouse2, noSpaceWondow,
                 sliderWeightText, button),
          MESSAGES(ManagePutCargo, ManageGetCargo, MoveCrew1, MoveCrew2, ProceedMove, ShowHelperNumpad, ClosePicker,
                   NextManifest, PrevManifest, SelectWarehouse1, SelectWarehouse2, OnCloseInMultiplayer));

namespace {

// With 30 sailors on one ship and 45 of 60 berths taken on the other, min(30, 15) lets 15 move.
// The result is negative when the target is over its limit, so callers must allow for that.
int MovableCrew(const Manifest& from, const Manifest& to) {
  return from.IsShip() && to.IsShip() ? std::min(from.crew, ShipData::GetCrew(to) - to.crew) : 0;
}

void ShowCrew(Object& crewButton, const Manifest& item) {
  crewButton.SetActive(item.IsShip());
  if (item.IsShip()) UI::SetText(&crewButton, fmt::format("{}/{}", item.crew, ShipData::GetCrew(item)));
}

}  // namespace

void Ship_UI_CargoExchange::OnEnabled() {
  madeTransaction = false;
  // With just two holds both are on screen already, so the arrows need a third to step to.
  const bool hasThird = !Player::IsInMultiplayerMode() && Player::GetNumberOfManifestsForShop() > 2;
  for (Object* arrow : nextButton) SetActive(arrow, hasThird);
  helper->SetActive(false);
  noSpaceWondow->SetActive(false);
  ManageShips();
}

void Ship_UI_CargoExchange::OnDisabled() {
  // Reported once on closing, and only if ProceedMove has run, however many moves there were.
  if (madeTransaction && Player::IsInMultiplayerMode()) Player::AfterTransationInMultiplayerShop();
  ClosePicker();
  EndManage();
}

void Ship_UI_CargoExchange::OnCloseInMultiplayer() {
  object->SetActive(false);
  HoldView::BackToMultiplayerMenu();
}

// The two sides.

void Ship_UI_CargoExchange::ManageShips() {
  m1 = HoldView::FirstHold();
  m2 = Player::IsInMultiplayerMode() ? Player::GetWarehouseManifestInThisBase()
                                     : Player::GetNextManifestInThisBase(m1, nullptr);
  if (m1 && m2 && m1 != m2) return ShowSides();

  m1 = m2 = nullptr;
  for (Text* caption : {name1, name2, weight1, weight2}) UI::SetText(caption, "");
  for (Object* control : {crew1, crew2, selectWarehouse1, selectWarehouse2}) SetActive(control, false);
}

void Ship_UI_CargoExchange::EndManage() {
  HoldView::HideGrid(m1);
  HoldView::HideGrid(m2);
}

void Ship_UI_CargoExchange::ShowSides() {
  m1->hold->Show(cargo1->Position(), object, "ManagePutCargo", false);
  m2->hold->Show(cargo2->Position(), object, "ManageGetCargo", false);
  ShowCaptions();
}

void Ship_UI_CargoExchange::ShowCaptions() {
  UI::SetText(name1, m1->myName);
  UI::SetText(name2, m2->myName);
  darker1->SetMaterial(m1->IsShip() ? matShip : matWarehouse);
  darker2->SetMaterial(m2->IsShip() ? matShip : matWarehouse);
  UI::SetText(weight1, HoldView::LoadText(*m1));
  UI::SetText(weight2, HoldView::LoadText(*m2));
  ShowCrew(*crew1, *m1);
  ShowCrew(*crew2, *m2);

  const bool offerWarehouse = m1->IsShip() && m2->IsShip() && Player::GetWarehouseManifestInThisBase();
  SetActive(selectWarehouse1, offerWarehouse);
  SetActive(selectWarehouse2, offerWarehouse);
}

void Ship_UI_CargoExchange::Step(bool upper, bool forward) {
  if (!m1) return;
  // A reference to the member itself, so that PutOnSide replaces m1 or m2 and not a copy.
  ManifestPtr& side = upper ? m1 : m2;
  const ManifestPtr& other = upper ? m2 : m1;
  PutOnSide(side,
            forward ? Player::GetNextManifestInThisBase(side, other) : Player::GetPrevManifestInThisBase(side, other));
  if (upper) HoldView::SelectShipOf(*m1);
}

void Ship_UI_CargoExchange::SelectWarehouse1() { PutOnSide(m1, Player::GetWarehouseManifestInThisBase()); }

void Ship_UI_CargoExchange::SelectWarehouse2() { PutOnSide(m2, Player::GetWarehouseManifestInThisBase()); }

void Ship_UI_CargoExchange::PutOnSide(ManifestPtr& side, ManifestPtr item) {
  ClosePicker();
  // Refusing a hold that is already shown keeps the two sides different; otherwise a move would
  // take from and add to the same hold.
  if (!side || !item || item == m1 || item == m2) return;
  HoldView::HideGrid(side);
  side = std::move(item);
  ShowSides();
}

// Moving.

void Ship_UI_CargoExchange::StartMove(std::optional<eCargo> good, bool down) {
  if (!m1) return;
  cargoType = good;
  moveDown = down;
  const Manifest& from = *(moveDown ? m1 : m2);
  const Manifest& to = *(moveDown ? m2 : m1);
  // A full hold is reported before the count is looked at; the crew's refusal below comes only if
  // there are sailors who would go.
  if (good && to.hold->GetFreeSpaceFor(*good) <= 0) return Refuse("tHoldNoSpace");
  const int highest =
      good ? std::min(to.hold->GetFreeSpaceFor(*good), from.hold->GetCount(*good)) : MovableCrew(from, to);
  if (highest <= 0 && !good && from.crew > 0) return Refuse("tCrewNoBerth");
  if (highest <= 0) return;

  button[0]->SetActive(moveDown);
  button[1]->SetActive(!moveDown);
  button[2]->Require<Renderer>().SetMaterial(good ? Cargo::GetIcon(*good) : Material::Load("cargo/crew"));
  sliderWeightText->object->Parent()->SetActive(good.has_value());
  OpenPicker(highest, highest);
}

void Ship_UI_CargoExchange::Refuse(std::string_view reasonKey) {
  noSpaceWondow->SetActive(true);
  UI::SetKey(noSpaceWondow, reasonKey);
}

std::string Ship_UI_CargoExchange::PickedName() const {
  return cargoType ? Cargo::GetName(*cargoType) : Trl::Get("tCrew");
}

void Ship_UI_CargoExchange::ShowPickedFigures() {
  // Sailors have no weight to show, and StartMove has hidden the label for them.
  if (cargoType) ShowFigure(sliderWeightText, Cargo::GetWeight(*cargoType, moveAmount));
}

void Ship_UI_CargoExchange::ProceedMove() {
  // Comes before moveAmount is used, because closing an empty keypad puts the slider back and with
  // it the amount.
  ClosePicker();
  Manifest& from = *(moveDown ? m1 : m2);
  Manifest& to = *(moveDown ? m2 : m1);
  if (cargoType) {
    MoveCargo(*from.hold, *to.hold);
  } else {
    MoveCrew(from, to);
  }
  Player::RaiseChangesCounter();
  madeTransaction = true;
  from.hold->ResetButtons();
  to.hold->ResetButtons();
  ShowCaptions();
}

void Ship_UI_CargoExchange::MoveCargo(CargoHold& from, CargoHold& to) {
  TaskManager::MoveCargo();
  // The amount is cut to what is there. If 10 are sent and Add returns 3 as not taken, the source
  // gets 3 - 10 = -7, so nothing is lost or doubled.
  const int amount = std::min(moveAmount, from.GetCount(*cargoType));
  const int leftOver = to.Add(*cargoType, amount);
  from.Add(*cargoType, leftOver - amount);
}

void Ship_UI_CargoExchange::MoveCrew(Manifest& from, Manifest& to) {
  // The limit is worked out afresh here, and a negative one becomes 0, so that no sailors travel
  // backwards.
  const int hands = std::max(std::min(moveAmount, MovableCrew(from, to)), 0);
  ChangeCrew(from, -hands);
  ChangeCrew(to, hands);
}
