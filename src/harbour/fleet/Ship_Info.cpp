/*
 * Keeps the panel in step with the selected ship. Every frame it compares its own `ship` with that
 * of ShipControl; a change redraws everything, and otherwise only the figures are refreshed, about
 * once a second. Orders go to the ship's manifest, from which the buttons are then redrawn. The
 * cargo grid is shown by the manifest's hold, so the old ship's hold must be hidden before `ship`
 * is replaced.
 */
#include "harbour/fleet/Ship_Info.h"

#include "engine/render/Text.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "harbour/fleet/GiftGiverOffer.h"
#include "lobby/gifts/Window_GiftGiver.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_Info,
          FIELDS(nextButton, prevButton, cargoAnchor, title, textType, weight, text, text2, text3, text4, text5,
                 textOpis, textHelpDeadAngle, stayButton, sailButton, noCrewInfo, repairButton,
                 windowIndependentMission, windowGiftGiver, useInMultiplayer),
          MESSAGES(NextManifest, PrevManifest, SetSail, StayInPort, ShowOpis, OnClickSendShipToMission,
                   OnShowGiftGiverWindow, OnShowNoGiftGiverInfoWindow, OnClickUseInMultiplayer,
                   GameCondition_CanShowSendShipToMission));

void Ship_Info::OnEnabled() {
  const bool several = Player::GetNumberOfCreatedShipsInThisArea() > 1;
  nextButton->SetActive(several);
  prevButton->SetActive(several);
  // Comes before ShowSelectedShip, because PrintShip sets the checkbox only while its object is
  // active.
  SetActive(useInMultiplayer, MUI_data::Get(eCheck::netOnlySelectedShips));
  ShowSelectedShip();
}

void Ship_Info::OnDisabled() {
  if (ship) ship->manifest->hold->Hide();
}

void Ship_Info::Update() {
  if (ship != ShipControl::GetShip()) return ShowSelectedShip();
  // `time` is cut to a whole second: a refresh at 12.7 stores 12, so the next one follows just
  // after 13.0.
  if (ship && Time::Now() > float(time + 1)) PrintShip();
}

void Ship_Info::ShowSelectedShip() {
  if (ship) ship->manifest->hold->Hide();
  ship = ShipControl::GetShip();
  SetActive(textOpis, false);
  if (!ship) return;
  UpdateButtons();
  PrintShip();
  StartTask(ShowCargo());
}

Task Ship_Info::ShowCargo() {
  co_await NextFrame();
  // The selection may have changed or gone during the frame's wait, so `ship` is read only now.
  // The string names a handler listed in MESSAGES; rename both together.
  if (ship) ship->manifest->hold->Show(cargoAnchor->Position(), object, "ShowOpis", false);
}

void Ship_Info::PrintShip() {
  time = TruncateToInt(Time::Now());
  const Manifest& m = *ship->manifest;
  UI::SetText(title, m.myName);
  UI::SetText(textType, ShipData::GetTypeName(m.typeID));
  UI::SetText(weight, fmt::format("{}\n{}  {}", CargoTextNum(m), BroadsideRatioTextNum(m),
                                  Trl::GetFormat("tNetTierInfoFormat", ShipData::GetTierFromTypeID(true, m.typeID))));
  UI::SetText(text, SailTextNum(m) + "\n" + HullTextNum(m));
  UI::SetText(text2, CrewTextNum(m) + "\n" + GunsTextNum(m));
  PrintSpeed(m);
  if (useInMultiplayer && useInMultiplayer->object->IsActive()) useInMultiplayer->SetChecked(m.useInMultiplayer);
}

void Ship_Info::PrintSpeed(const Manifest& m) {
  const Vec3 speed = ship->GetNominalSpeed();
  // The same test as in SteamOrDeadAngleTextNum, so that the help text fits the figure shown.
  const bool steamer = ShipData::Get(m.typeID).steamSpeed > 0;
  UI::SetText(text5, KnotsTextNum(speed.x) + " kn");
  UI::SetText(text4, KnotsTextNum(speed.y));
  UI::SetText(text3, (steamer ? "" : " ") + SteamOrDeadAngleTextNum(m));
  UI::SetKey(textHelpDeadAngle, steamer ? "tStatInfoSteamSpeed" : "tStatInfoDeadAngle");
}

void Ship_Info::UpdateButtons() {
  Manifest& m = *ship->manifest;
  m.CheckCrew();
  const bool manned = m.HasSailCrew();
  // With enough hands, exactly one of the two buttons shows, according to `activeShip`. Without
  // them both are hidden and the notice takes their place.
  SetActive(noCrewInfo, !manned);
  SetActive(stayButton, manned && !m.activeShip);
  SetActive(sailButton, manned && m.activeShip);
  SetActive(repairButton, m.IsShipDamaged() && (Player::GetShipyardManifestInThisBase() || Player::IsInTown()));
}

void Ship_Info::SetSail() {
  ship->manifest->Order(true);
  UpdateButtons();
}

void Ship_Info::StayInPort() {
  ship->manifest->Order(false);
  UpdateButtons();
}

void Ship_Info::ShowOpis(int i) {
  SetActive(textOpis, true);
  UI::SetText(textOpis, Cargo::GetDescription(eCargo(i)));
}

void Ship_Info::Step(bool forward) {
  ManifestPtr item = ship->manifest;
  // Passes over manifests that have no ship present. If the walk ends on null, the selection stays
  // as it was.
  do {
    item =
        forward ? Player::GetNextManifestInThisBase(item, nullptr) : Player::GetPrevManifestInThisBase(item, nullptr);
  } while (item && !item->ship);
  if (item) ShipControl::SelectShip(item->ship);
  ShowSelectedShip();
}

// The choice is always offered; a ship that may not go is refused with a message after the click.
void Ship_Info::GameCondition_CanShowSendShipToMission(GameConditionResult& condition) { condition.result = true; }

void Ship_Info::OnClickSendShipToMission() {
  // The panel closes first, whether a refusal or the mission window follows.
  object->SetActive(false);
  const Manifest& m = *ship->manifest;
  if (ShipData::IsPremium(m, true) && !Player::indepMiss_AllowPremiumShips) {
    return Mission_UI::MessageBox("tPremiumShipsCannotBeSendToIndependentMissionInfo");
  }
  // The share is cut to a whole number: 50 percent of 45 berths is 22.5, so 22 hands are enough
  // and 21 are not.
  const int required = Player::indepMiss_RequiredCrewPercent * ShipData::GetCrew(m) / 100;
  if (m.crew < required)
    return Mission_UI::MessageBoxNoTranslate(Trl::GetFormat("tSendToIndependentMissionNoCrew", required));
  windowIndependentMission->SetActive(true);
}

void Ship_Info::OnShowGiftGiverWindow() {
  if (windowGiftGiver) windowGiftGiver->SetGivingShip(ship);
}

void Ship_Info::OnShowNoGiftGiverInfoWindow() {
  object->SetActive(false);
  OfferGiftGiver();
}

void Ship_Info::OnClickUseInMultiplayer() {
  // Must reach the manifest, since PrintShip sets the checkbox from there at the next refresh.
  if (ship && useInMultiplayer) ship->manifest->useInMultiplayer = useInMultiplayer->isChecked();
}
