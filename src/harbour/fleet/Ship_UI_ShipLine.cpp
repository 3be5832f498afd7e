/*
 * Draws a ship's figures and state in the fleet list and turns presses on her buttons into orders.
 * Outside a multiplayer session, sailing or staying is an order to the manifest; within one, it
 * picks or drops the ship for the match. Both ways lead through SetIsActiveShip, which redraws the
 * line afterwards. Update records recent dragging, so that a press which merely ends a drag of the
 * list can be ignored.
 */
#include "harbour/fleet/Ship_UI_ShipLine.h"

#include "engine/input/Input.h"
#include "engine/render/Text.h"
#include "harbour/fleet/Ship_Info.h"
#include "harbour/fleet/Ship_UI_Ships.h"
#include "match/MultiplayerGame.h"
#include "net/session/MultiplayerSession.h"
#include "sea/command/ShipControl.h"
#include "sea/hud/Ship_HP_bar.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/input/MUI_Input.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_ShipLine, FIELDS(bkg, shipHP, text, button, textMultiplayerCount, colorNotSelectable),
          MESSAGES(SetSail, StayInPort, ChangeShipOrder, Center));

namespace {

constexpr float kDragPixels = 3;
constexpr float kDeafAfterDragSeconds = 0.2f;
constexpr float kShowChoiceSeconds = 0.3f;
// From the crew onwards; name, type, hull and sails keep their full strength.
constexpr size_t kFirstFadedText = 4;
constexpr float kUnchosenAlpha = 0.6f;

std::string MatchTierText(int typeID) {
  if (!MultiplayerSession::instance) return "";
  const std::string tier =
      Trl::GetFormat("tNetTierInfoFormat", ShipData::GetTierName(ShipData::GetTierFromTypeID(typeID)));
  return MultiplayerSession::IsCivilTier(typeID) ? tier + " " + Trl::Get("tNetCivilShipLabel") : tier;
}

}  // namespace

void Ship_UI_ShipLine::Init(Ship_UI_Ships* p, ManifestPtr mi, int idx) {
  parent = p;
  mIdx = idx;
  SetManifest(std::move(mi));
  ShowFigures();
  ShowState();
}

void Ship_UI_ShipLine::ShowFigures() {
  const Vec3 speed = m->ship ? m->ship->GetNominalSpeed() : m->CalcMaxSpeed(m->typeID);
  std::string side = Ship_Info::BroadsideRatioTextNum(*m);
  // A line without a field for the match tier shows the tier behind the height of side instead.
  if (!text[10]) side += "  " + Trl::GetFormat("tNetTierInfoFormat", ShipData::GetTierFromTypeID(m->typeID));

  // In the order of `text`, since the two are paired by index.
  const std::array<std::string, 12> figures{m->myName,
                                            ShipData::GetTypeName(m->typeID),
                                            Ship_Info::HullTextNum(*m),
                                            Ship_Info::SailTextNum(*m),
                                            Ship_Info::CrewTextNum(*m),
                                            Ship_Info::GunsTextNum(*m),
                                            Ship_Info::CargoTextNum(*m),
                                            Ship_Info::KnotsTextNum(speed.x) + " kn",
                                            Ship_Info::KnotsTextNum(speed.y),
                                            Ship_Info::SteamOrDeadAngleTextNum(*m),
                                            MatchTierText(m->typeID),
                                            side};
  for (size_t i = 0; i < text.size(); ++i) UI::SetText(text[i], figures[i]);
}

void Ship_UI_ShipLine::ShowState() {
  const bool active = GetIsActiveShip();
  // A line without the notice counts every ship as manned, or it would show neither button for one
  // short of hands.
  const bool manned = !button[3] || m->HasSailCrew();
  const bool selectable = CanBeSetActiveShip();
  // A manned ship shows one button: "set sail" while she stays, "stay in port" while she sails.
  // When no choice is possible both appear, and are disabled below.
  SetActive(button[0], !selectable || (manned && !active));
  SetActive(button[1], !selectable || (manned && active));
  SetActive(button[2], changeShip != nullptr);
  SetActive(button[3], !manned);

  for (size_t i = 0; i < text.size(); ++i) {
    if (!text[i]) continue;
    if (MultiplayerSession::instance && i >= kFirstFadedText) text[i]->color.a = active ? 1 : kUnchosenAlpha;
    // Set after the fading, so this colour's own alpha replaces the faded one.
    if (!selectable) text[i]->color = colorNotSelectable;
  }
  if (selectable) return;
  UI::SetEnabled(button[0], false);
  UI::SetEnabled(button[1], false);
}

// Sailing or staying.

bool Ship_UI_ShipLine::GetIsActiveShip() const {
  return MultiplayerSession::instance ? MultiplayerSession::instance->IsShipSelected(m->typeID, mIdx) : m->activeShip;
}

bool Ship_UI_ShipLine::CanBeSetActiveShip() const {
  return !MultiplayerSession::instance || MultiplayerSession::instance->CanShipBeSelectedToMultiplayer();
}

void Ship_UI_ShipLine::SetIsActiveShip(bool active) {
  if (MultiplayerSession::instance) {
    MultiplayerSession::instance->SetSelectedShip(active, m, mIdx);
  } else {
    m->Order(active);
  }
  m->CheckCrew();
  // Reads the state back instead of relying on `active`, so the buttons show what the session or
  // manifest really holds.
  ShowState();
  UpdateSelectedCount();
}

void Ship_UI_ShipLine::UpdateSelectedCount() {
  if (!textMultiplayerCount || !MultiplayerSession::instance || !MultiplayerGame::instance) return;
  // The match hears of a guest's first ship only when this list closes.
  const auto& picked = MultiplayerSession::instance->GetGameConfig().localPlayerShip;
  // With a count of 0 and a ship already picked this gives 1; a count of 2 stays 2.
  const int count =
      std::max(MultiplayerGame::instance->GetLocalPlayerSelectedShipsCount(), picked && picked->uid > 0 ? 1 : 0);
  UI::SetText(textMultiplayerCount, fmt::format("{} {}", Trl::Get("tNetSelectedShipsCountLabel"), count));
}

void Ship_UI_ShipLine::SetSail() {
  if (!WasJustDragged()) StartTask(SetSail2(true));
}

Task Ship_UI_ShipLine::SetSail2(bool multiDoBack) {
  SetIsActiveShip(true);
  MultiplayerSession* session = MultiplayerSession::instance;
  // With a limit of one, picking this ship completes the choice, and the other lines are then set
  // to stay.
  if (!session || session->GetSelectedShipsCount() < session->GetMaxSelectShipsCount()) co_return;
  for (Ship_UI_ShipLine* other : parent->Lines()) {
    // Calls SetStayInPort directly, because StayInPort ignores presses after a drag and may leave
    // the list instead of withdrawing the ship.
    if (other != this) other->SetStayInPort();
  }
  if (!multiDoBack) co_return;
  // Leaves the new choice in view for a moment before the list closes.
  co_await Seconds(kShowChoiceSeconds);
  parent->OnBack();
}

void Ship_UI_ShipLine::StayInPort() {
  if (WasJustDragged()) return;
  MultiplayerSession* session = MultiplayerSession::instance;
  // The one ship of a match can be exchanged, but not withdrawn.
  if (session && session->GetSelectedShipsCount() == 1 && session->GetMaxSelectShipsCount() == 1)
    return parent->OnBack();
  SetStayInPort();
}

void Ship_UI_ShipLine::ChangeShipOrder() {
  if (!changeShip) return;
  Player::ChangeShipOrder(m, changeShip);
  parent->RebuildList();
  const Ship* selected = ShipControl::GetShip();
  // Scrolls only if the selected ship is one of the two that changed places.
  if (selected && (selected->manifest == m || selected->manifest == changeShip))
    parent->EnsureVisible(selected->manifest);
}

// A drag of the list that ends on a button is no press.

void Ship_UI_ShipLine::Update() {
  // The base class colours the background of the selected ship's line here.
  ShipListLine::Update();
  if (MUI_Input::drag) {
    // Adds up distances without their sign, so 2 pixels to the right and 2 back make 4 and count
    // as a drag.
    dragSum += glm::abs(MUI_Input::vDrag);
    if (Length(dragSum) > kDragPixels) lastDragTime = Time::Now();
  } else if (lastDragTime && (Input::Touches().size() == 1 || Input::IsHeld(Key::Mouse0))) {
    // While the finger or mouse button stays down the time moves along, so the deaf period starts
    // at the release.
    lastDragTime = Time::Now();
  } else if (!WasJustDragged()) {
    // Forgets the drag only once the deaf period is over; the next one starts again from zero.
    lastDragTime.reset();
    dragSum = {};
  }
}

bool Ship_UI_ShipLine::WasJustDragged() const {
  // After a release at 10.0 seconds, presses are ignored until 10.2.
  return lastDragTime && Time::Now() < *lastDragTime + kDeafAfterDragSeconds;
}
