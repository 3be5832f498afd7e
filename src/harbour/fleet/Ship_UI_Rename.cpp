/*
 * Fills the input field with the selected ship's name and remembers it, so that OnRename can tell
 * whether anything was changed. The fee is shown beforehand, and the rename button is disabled
 * when the gold falls short. A rename stores the cleaned name, takes the fee and closes the window
 * through its own close button.
 */
#include "harbour/fleet/Ship_UI_Rename.h"

#include "engine/render/Text.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_InputText.h"
#include "world/names/NameGenerator.h"

COMPONENT(Ship_UI_Rename, FIELDS(inputName, infoText, buttonRename, buttonClose),
          MESSAGES(OnGenerateShipName, OnRename));

namespace {

constexpr std::string_view kForbidden = "%&*()+|\\[]{};:,/?<>";

}  // namespace

std::string Ship_UI_Rename::CutOffName(std::string_view name) {
  std::string clean = Str::Slice(name, 0, maxNameLength);
  // One blank replaces one character, so the length stays within the limit: "Rum:Runner" becomes
  // "Rum Runner".
  std::ranges::replace_if(
      clean, [](char c) { return kForbidden.find(c) != std::string_view::npos; }, ' ');
  return clean;
}

void Ship_UI_Rename::OnEnabled() {
  const Ship* ship = ShipControl::GetShip();
  SetManifest(ship ? ship->manifest : nullptr);
}

void Ship_UI_Rename::SetManifest(ManifestPtr mi) {
  m = std::move(mi);
  startInputName = m ? m->myName : "";
  inputName->maxLength = std::max(maxNameLength, Str::Length(startInputName));  // New ships may bear a longer one.
  inputName->SetText(startInputName);
  if (!m) return;

  const int price = ShipData::GetRenamePrice(m->typeID);
  const bool affordable = Player::GetGold() >= price;
  std::string info = Trl::GetFormat("tRenameShipInfo", price);
  if (!affordable) info += "\n" + Trl::Get("tRenameShipGoldMissing");
  UI::SetText(infoText, info);
  UI::SetEnabled(buttonRename, affordable);
}

void Ship_UI_Rename::OnGenerateShipName() {
  std::string name;
  // Draws again until a name fits: one of 16 characters is kept, one of 17 is not.
  do name = NameGenerator::Get();
  while (Str::Length(name) > maxNameLength);
  inputName->SetText(name);
}

void Ship_UI_Rename::OnRename() {
  const std::string& typed = inputName->GetText();
  // An empty or unchanged name costs nothing and leaves the window open.
  if (!m || typed.empty() || typed == startInputName) return;
  m->myName = CutOffName(typed);
  Player::AddGold(-ShipData::GetRenamePrice(m->typeID));
  Player::RaiseChangesCounter();
  buttonClose->Send("Click");
}
