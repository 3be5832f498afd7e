/*
 * Keeps two lists of colours, the one being tried and the one the ship came with, and derives the
 * price and the change counters from their difference. The current part decides which palette is
 * offered and which slot a pick goes to. Picks from the swatches and from the free mixing meet in
 * ApplyColor, which writes the slot, repaints the live ship and reprices. The counters also decide
 * the ending: while they are above zero, closing asks first and disabling puts the first list
 * back, so a paid repaint has to clear them before it closes.
 */
#include "harbour/repaint/Ship_UI_Repaint.h"

#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/repaint/Ship_UI_Repaint_Color.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/sails/SailSymbolsData.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "store/shop/GameIAPShop.h"
#include "ui/UI.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Slider.h"

COMPONENT(Ship_UI_Repaint,
          FIELDS(screenRepaint, screenSailsSymbols, backToScreen, titleText, typeText, priceText, symbolsPriceText,
                 buttonPrevType, buttonNextType, buttonRepaint, buttonClose, colorButtons, hullMaterials,
                 cannonPortMaterials, extraCabinMaterials, extraCabinMaterials2, rigMaterials, sailColors,
                 customizeModeShowItems, customizeModeHideItems, colorCustomizedButtons, defaultCustomizedColors,
                 currCustomButtonSelection, customizeRSlider, customizeGSlider, customizeBSlider, customizeRColor,
                 customizeGColor, customizeBColor, customizeGradientColor, customizePaletteColor,
                 customizeGradientMarker, shopScript, switchToSymbolsGroup, symbolsAutoDescription,
                 symbolsManualSailsPrev, symbolsManualSailsNext, symbolsManualSailsLabel, symbolsSymbolTexture,
                 symbolsColor1button, symbolsColor2button, symbolsColor1Label, symbolsColor2Label,
                 defaultSymbolsColorLabelColor, symbolsColorDisabledColor, symbolsPurchasePremiumButton,
                 symbolsPreviewOnlyInfo, backToSymbolsButton),
          MESSAGES(OnNextColorType, OnPrevColorType, OnSetColor, OnRepaint, OnClickClose, OnSetCustomColor,
                   OnClickCustomizedGradientColor, OnClickCustomizedPaletteColor, OnOpenPremiumShopWithCustomization,
                   OnSwitchToSailSymbolsMode, OnSwitchToRepaintMode, OnSwitchSailSymbolsAutomatic, OnPrevSailWithSymbol,
                   OnNextSailWithSymbol, OnPrevSailSymbol, OnNextSailSymbol, OnSetSailSymbolColor));

namespace {

/// From here both her side and the faces of her sails can be seen.
constexpr float kPortBowYaw = 138;
constexpr float kSidestepForPanel = 10;

}  // namespace

bool Ship_UI_Repaint::IsCustomizeModeEnabled() { return Player::special.HasPremiumCustomization(); }

// Null without a manifest as well as for a manifest that has no ship, so callers need only this
// one test.
Ship* Ship_UI_Repaint::LiveShip() const { return m ? m->ship.get() : nullptr; }

void Ship_UI_Repaint::OnEnabled() {
  CollectOfferedSymbols();
  ShowPage(false);
  ShowEmblemColorControls(false);
  for (const Ref<Object>& item : customizeModeShowItems) SetActive(item, IsCustomizeModeEnabled());
  for (const Ref<Object>& item : customizeModeHideItems) SetActive(item, !IsCustomizeModeEnabled());
  // Comes before SetManifest, which marks the selected swatches by comparing the colours that
  // these buttons already hold.
  if (IsCustomizeModeEnabled()) SetUpFreeColors();
  SetManifest(SelectedManifest());
  if (!LiveShip()) return;
  CameraMovement::FrameShip(*LiveShip());
  CameraMovement::TurnOrbitTo(kPortBowYaw, kSidestepForPanel);
}

void Ship_UI_Repaint::OnDisabled() {
  if (Ship* ship = LiveShip()) {
    UpdateFullSailsInShip(true);
    RestoreStoredSymbols();
    // OnRepaint clears the counter once the colours are paid for, so only an unpaid trial is
    // undone here.
    if (changedColorsCnt > 0) ship->SetCustomColors(initialColors);
  }
  CameraMovement::TurnOrbitTo(0);
  MUI_data::Save();
}

void Ship_UI_Repaint::SetManifest(ManifestPtr mi) {
  m = std::move(mi);
  // Cleared even when there is no manifest, so that an empty page closes without a question.
  changedColorsCnt = changedSymbolsCnt = changedSymbolsColorsCnt = currPrice = 0;
  if (!m) return;
  ShipControl::SelectShip(m->ship);
  // Stored colours come first, then those the live ship wears; with neither, the list starts
  // empty.
  colors = m->customColors ? *m->customColors : m->ship ? m->ship->GetCustomColors() : std::vector<Color>();
  // Short lists are filled up with clear as far as the sails' slot. This has to happen before the
  // copy below, or the added slots would count as changes.
  if (colors.size() <= PaintPart::kSailsSlot) colors.resize(PaintPart::kSailsSlot + 1, kClear);
  initialColors = colors;
  notAvaiablePremiumsMessageShow = false;
  UI::SetText(titleText, m->myName);
  PrepareSailsSymbols();
  currPart = {};
  ShowPart();
  UpdatePrice();
}

void Ship_UI_Repaint::ShowPage(bool emblems) {
  screenRepaint->SetActive(!emblems);
  screenSailsSymbols->SetActive(emblems);
}

void Ship_UI_Repaint::StepPart(int step) {
  if (currPart.IsEmblem()) {
    const SailSymbol* symbol = CurrentSymbol();
    // Turns 1 into 2 and 2 into 1, and only for an emblem that has both colours; otherwise there
    // is nothing to step to.
    if (symbol && symbol->haveColor1 && symbol->haveColor2) currPart.index = 3 - currPart.index;
  } else {
    const auto ring = PaintPart::Ring(colors.size(), LiveShip() && LiveShip()->CountCannonsInWalls() > 0);
    const auto place = std::find(ring.begin(), ring.end(), currPart) - ring.begin();
    // The ring's size is added so that a step back from the first place does not go negative: with
    // 5 parts, (0 + 5 - 1) % 5 = 4, the last one. A part that is not in the ring is found at place
    // 5, which counts as place 0.
    currPart = ring[size_t(place + std::ssize(ring) + step) % ring.size()];
  }
  ShowPart();
}

void Ship_UI_Repaint::ShowPart() {
  UpdateColorButtons();
  UI::SetKey(typeText, currPart.LabelKey());
  UpdateFullSailsInShip(false);
}

void Ship_UI_Repaint::UpdateColorButtons() {
  const std::vector<Color> palette = Palette();
  for (size_t i = 0; i < colorButtons.size(); ++i) {
    // Buttons beyond the end of the palette are hidden whole, with their frames, and not just left
    // uncoloured.
    colorButtons[i]->object->Parent()->SetActive(i < palette.size());
    if (i < palette.size()) colorButtons[i]->SetColor(palette[i]);
  }
  // Has to follow the recolouring, because the marks depend on the colour each swatch holds now.
  MarkSelectedSwatches();
}

std::vector<Color> Ship_UI_Repaint::Palette() const {
  if (currPart.IsEmblem()) return SailSymbolsData::Instance()->customizeSymbolsColors;
  if (currPart.type == RepaintColorType::Sails) return sailColors;
  const Paints& cabinPaints = LiveShip() && LiveShip()->hullExtra2 ? extraCabinMaterials2 : extraCabinMaterials;
  // Whatever is neither ports, hull nor rig takes the cabin paints, whose set depends on whether
  // the live ship has a second extra part of the hull.
  const Paints& paints = currPart.IsCannonPorts()                  ? cannonPortMaterials
                         : currPart.type == RepaintColorType::Hull ? hullMaterials
                         : currPart.type == RepaintColorType::Rig  ? rigMaterials
                                                                   : cabinPaints;
  std::vector<Color> palette;
  for (const auto& paint : paints) palette.push_back(currPart.ColorOf(*paint));
  return palette;
}

// Points into the list of tried colours, so it must not be held across a SetManifest, which
// replaces that list.
Color* Ship_UI_Repaint::CurrentSlot() {
  const size_t slot = currPart.GetManifestColorIndexFromType(colors.size());
  return currPart.IsEmblem() || slot >= colors.size() ? nullptr : &colors[slot];
}

void Ship_UI_Repaint::OnSetColor(Object* swatch) { ApplyColor(swatch->Require<Ship_UI_Repaint_Color>().GetColor()); }

void Ship_UI_Repaint::ApplyColor(Color color) {
  if (!m) return;
  if (currPart.IsEmblem()) SetEmblemColor(color);
  // Null while an emblem is being coloured, so a pick goes either to the emblem or to a slot of
  // the ship, not to both.
  if (Color* slot = CurrentSlot()) {
    *slot = color;
    if (LiveShip()) LiveShip()->SetCustomColors(colors);
  }
  MarkSelectedSwatches();
  UpdatePrice();
}

void Ship_UI_Repaint::MarkSelectedSwatches() {
  // Index 1 is the emblem's first colour and any other its second. A part with neither emblem nor
  // slot is compared with clear.
  const Swatch& emblemColor = currPart.index == 1 ? symbolsColor1button : symbolsColor2button;
  const Color inUse = currPart.IsEmblem() ? emblemColor->GetColor() : CurrentSlot() ? *CurrentSlot() : kClear;
  for (const Swatch& swatch : colorButtons) swatch->UpdateSelected(inUse);
  for (const Swatch& swatch : colorCustomizedButtons) swatch->UpdateSelected(inUse);
}

void Ship_UI_Repaint::UpdatePrice() {
  if (!m) return;
  // Counted afresh from the starting colours, so a slot taken from red to blue and back to red
  // counts as 0 and not as 2.
  changedColorsCnt = 0;
  for (size_t slot = 0; slot < colors.size(); ++slot) changedColorsCnt += colors[slot] != initialColors[slot];
  CountChangedSymbols();
  // Without a live ship the price keeps its last value, which SetManifest set to 0.
  if (const Ship* ship = LiveShip()) {
    currPrice = IsCustomizeModeEnabled()
                    ? 0
                    : ship->GetRepaintShipPrice(initialColors, colors, changedSymbolsCnt, changedSymbolsColorsCnt);
  }
  const std::string line = fmt::format("{}: {}", Trl::Get("tPrice"), currPrice);
  UI::SetText(priceText, line);
  UI::SetText(symbolsPriceText, line);
  UI::SetEnabled(buttonRepaint, Player::GetGold() >= currPrice);
}

void Ship_UI_Repaint::OnRepaint() {
  // Emblems that he may not use are dropped before pricing, so that he is not charged for them.
  RemoveNotAvailablePremiumSymbols();
  UpdatePrice();
  if (HasChanges() && Player::GetGold() >= currPrice) {
    Player::AddGold(-currPrice);
    if (changedColorsCnt > 0) m->SetCustomColors(colors);
    if (changedSymbolsCnt + changedSymbolsColorsCnt > 0) m->SetSailSymbols(currSailSymbols);
    Player::RaiseChangesCounter();
    // Without this, OnClickClose would ask about unsaved changes and OnDisabled would take the
    // paid look off again. When the gold falls short the counters stay, and the question does
    // come.
    changedColorsCnt = changedSymbolsCnt = changedSymbolsColorsCnt = 0;
  }
  OnClickClose();
}

void Ship_UI_Repaint::OnClickClose() {
  if (!HasChanges()) return OnCloseConfirmCallback(true);
  AskOverScreen(Trl::Get("tRepaintCloseWithoutChanges"), CallbackTo(this, &Ship_UI_Repaint::OnCloseConfirmCallback));
}

void Ship_UI_Repaint::OnCloseConfirmCallback(bool ret) {
  // A refusal leaves the page open with the trial as it was. On consent nothing is undone here;
  // that is left to OnDisabled.
  if (!ret) return;
  object->SetActive(false);
  SetActive(backToScreen, true);
}
