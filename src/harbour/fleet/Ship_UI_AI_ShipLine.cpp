/*
 * Shows one ship's figures, marks her present behaviour and enlarges the shot she has loaded. Init
 * and each accepted order redraw the whole line from the manifest and the ship; the inherited
 * frame update changes only the background.
 */
#include "harbour/fleet/Ship_UI_AI_ShipLine.h"

#include "engine/render/Text.h"
#include "harbour/fleet/Ship_Info.h"
#include "sea/MatchQueries.h"
#include "sea/command/ShipControl.h"
#include "sea/hud/Ship_HP_bar.h"
#include "ships/Ship.h"
#include "ships/ai/ShipAI.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"

COMPONENT(Ship_UI_AI_ShipLine, FIELDS(bkg, shipHP, text, button, ammoButton), MESSAGES(SetAIType, SetAmmo, Center));

namespace {

// In the order of `button`, whose marks are matched with these by index.
constexpr std::array<eAI, 4> kMarkedBehaviours{eAI::stay, eAI::escape, eAI::attack, eAI::follow};
constexpr int kDoubleShotButton = 4;
constexpr Vec3 kAmmoScale{0.25f, 0.25f, 0.1f};
constexpr Vec3 kLoadedAmmoScale{0.38f, 0.38f, 0.1f};

/// By her first battery that has guns; -1 without any.
int LoadedAmmoButton(const Ship& ship) {
  for (const batteryDirection side : kBatteryDirections) {
    if (const CannonBattery* battery = ship.GetActiveBattery(side)) {
      // Double shot is asked for first, because it has a button but no ammunition number of its
      // own.
      return battery->IsDouble() ? kDoubleShotButton : int(battery->GetAmmo());
    }
  }
  return -1;
}

}  // namespace

void Ship_UI_AI_ShipLine::Init(ManifestPtr mi) {
  SetManifest(std::move(mi));
  UpdateText();
}

void Ship_UI_AI_ShipLine::UpdateText() {
  UI::SetText(text[0], m->myName);
  UI::SetText(text[1], ShipData::GetTypeName(m->typeID));
  UI::SetText(text[2], Ship_Info::CrewTextNum(*m));
  UI::SetText(text[3], Ship_Info::GunsTextNum(*m));
  UI::SetText(text[4], Ship_Info::CargoTextNum(*m));
  // Needs a manifest whose ship is present: Init gets one from a spawned ship, and the order
  // methods check with TakesOrders before they redraw.
  for (size_t i = 0; i < button.size(); ++i) button[i]->SetActive(m->ship->aiShip->type == kMarkedBehaviours[i]);

  const int loaded = LoadedAmmoButton(*m->ship);
  for (int i = 0; i < int(ammoButton.size()); ++i) {
    Object& shot = *ammoButton[size_t(i)];
    // The first four buttons are numbered like their goods. Double shot, number 4, is offered as
    // long as there are balls in the hold.
    shot.SetActive(m->hold->GetCount(i == kDoubleShotButton ? eCargo::ball : eCargo(i)) > 0);
    shot.SetLocalScale(i == loaded ? kLoadedAmmoScale : kAmmoScale);
  }
  UI::ContentsChanged(object);
}

bool Ship_UI_AI_ShipLine::TakesOrders() const { return m->ship && IsSailingAllowed(); }

void Ship_UI_AI_ShipLine::SetAIType(int type) {
  if (!TakesOrders()) return;
  m->aiType = eAI(type);
  m->ship->aiShip->SetBehaviour(m->aiType);
  UpdateText();
}

void Ship_UI_AI_ShipLine::SetAmmo(int type) {
  if (!TakesOrders()) return;
  m->ship->SetAmmoAll(type);
  ShipControl::UpdateUI();
  UpdateText();
}
