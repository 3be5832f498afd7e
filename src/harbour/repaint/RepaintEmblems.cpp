// The emblem page: one device on all the sails that suit it, or sail by sail, as the player's setting says.
#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/repaint/Ship_UI_Repaint.h"
#include "harbour/repaint/Ship_UI_Repaint_Color.h"
#include "ships/Ship.h"
#include "ships/rigging/RigElement.h"
#include "ships/sails/Sail.h"
#include "ships/sails/SailSymbolsData.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "ui/UI.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

namespace {

// This enum is unknown outside this file, so Sail::SetCustomizingState receives bare numbers, and
// their order must not change.
enum SailDisplay { kAsSailed, kSpread, kEnlarged };

constexpr float kArrowGapInWidths = 0.66f;

bool IsAutomatic() { return MUI_data::Get(eCheck::autoSailSymbols); }

/// Such an emblem may be tried on, but not kept.
bool IsUnowned(const SailSymbol* symbol) {
  return symbol && symbol->pack->type != eSpecial::sailSymbolsFree && !Player::special.Has(symbol->pack->type);
}

bool IsPromotion(const SailSymbol& symbol) {
  return symbol.pack->type == eSpecial::sailSymbolsSpecialPromotion1 ||
         symbol.pack->type == eSpecial::sailSymbolsSpecialPromotion2;
}

// The automatic setting decides which sails are asked for, so a list, and an index into it, holds
// for one setting and must be fetched again after a change.
std::vector<SailElementInfo> SailsForEmblems(Ship* ship) {
  return ship ? SailSymbolsData::FillPaintSailsElements(ship, !IsAutomatic()) : std::vector<SailElementInfo>();
}

std::string ColorProperty(int num) { return fmt::format("_ColorS{}", num); }

int CountChangedColors(const SailSymbol& symbol, const SaveSailSymbol& chosen, const SaveSailSymbol& stored) {
  // Compared in integer form, so that a difference too fine to survive the conversion is not
  // counted as a change.
  const auto differ = [](Color a, Color b) { return Manifest::ColorToInt(a) != Manifest::ColorToInt(b); };
  return int(symbol.haveColor1 && differ(chosen.color1, stored.color1)) +
         int(symbol.haveColor2 && differ(chosen.color2, stored.color2));
}

/// Draws an arrow in until it stands beside the label; `side` is -1 for the left one.
void PullBeside(Object& arrow, const Bounds& label, float side) {
  const float reach = label.Size().x / 2 + arrow.Require<Renderer>().WorldBounds().Size().x * kArrowGapInWidths;
  // The smaller distance wins, so an arrow moves inwards or not at all. With a label 4 wide and an
  // arrow 1 wide the reach is 2 + 0.66 = 2.66: an arrow 5 from the centre comes in to 2.66, and
  // one at 2 stays.
  const float distance = std::min(reach, side * (arrow.Position().x - label.Center().x));
  arrow.SetPosition(WithX(arrow.Position(), label.Center().x + side * distance));
}

}  // namespace

void Ship_UI_Repaint::CollectOfferedSymbols() {
  allSailSymbolsData = SailSymbolsData::GetSymbols();
  // Unowned promotion emblems are not even shown, while other unowned ones remain to be tried on.
  // currSymbolIndex counts in this shortened list.
  std::erase_if(allSailSymbolsData, [](const SailSymbol* symbol) { return IsPromotion(*symbol) && IsUnowned(symbol); });
}

// Needs a manifest in m. The emblems are edited in currSailSymbols, a copy, so that the stored
// ones remain for comparing and restoring. Clearing the flag makes the next visit to the emblem
// page set up its controls afresh.
void Ship_UI_Repaint::PrepareSailsSymbols() {
  currSailElementsForSymbols = SailsForEmblems(LiveShip());
  switchToSymbolsGroup->SetActive(!currSailElementsForSymbols.empty());
  currSailSymbols = m->sailSymbols.value_or(std::vector<SaveSailSymbol>());
  currSailIndex = currSymbolIndex = -1;
  initializedSailsSymbols = false;
}

void Ship_UI_Repaint::OnSwitchToSailSymbolsMode() {
  if (!m) return;
  CancelSelectSailSymbolColor();
  ShowPage(true);
  // Later visits, as when coming back from the colour of an emblem, keep the chosen sail and
  // emblem.
  if (!initializedSailsSymbols) UpdateCurrSailsSymbolsControls();
  initializedSailsSymbols = true;
  UpdateCurrSailSymbolColors(true);
  UpdateCurrSailSymbolIcon();
  UpdateFullSailsInShip(false);
}

void Ship_UI_Repaint::OnSwitchToRepaintMode() {
  // The removal must stand first in the condition: it has to run on every switch, even once the
  // message has been shown.
  if (RemoveNotAvailablePremiumSymbols() && !notAvaiablePremiumsMessageShow) {
    notAvaiablePremiumsMessageShow = true;
    TellOverScreen(Trl::Get("tSailSymbolsRemovedNotAvaiblePremiums"));
  }
  CancelSelectSailSymbolColor();
  ShowPage(false);
  UpdateFullSailsInShip(false);
  UpdatePrice();
}

// Starts again at the first sail. With no sail to paint both indices stay at -1, which the other
// methods read as no sail and no emblem.
void Ship_UI_Repaint::UpdateCurrSailsSymbolsControls() {
  currSailElementsForSymbols = SailsForEmblems(LiveShip());
  currSailIndex = currSymbolIndex = -1;
  if (currSailElementsForSymbols.empty()) return;

  currSailIndex = 0;
  symbolsAutoDescription->SetActive(IsAutomatic());
  for (Object* part : {symbolsManualSailsLabel->object, symbolsManualSailsPrev.get(), symbolsManualSailsNext.get()}) {
    part->SetActive(!IsAutomatic());
  }
  if (IsAutomatic()) {
    SpreadFirstSymbolOverSails();
  } else if (!adjustManualPrevNext) {
    // The arrows are drawn in once; later calls leave them where they are.
    adjustManualPrevNext = true;
    StartTask(AdjustManualPrevNext());
  }
  ShowCurrentSail();
}

// Makes all listed sails alike. With sails 1, 2 and 3 and emblems on 9 and 2, the one on 9 is
// dropped as that sail is not listed, and the one on 2 goes on all three with its colours.
void Ship_UI_Repaint::SpreadFirstSymbolOverSails() {
  std::erase_if(currSailSymbols, [&](const SaveSailSymbol& chosen) {
    return !SailSymbolsData::FindPaintSailsElement(chosen.sailUID, currSailElementsForSymbols);
  });
  if (currSailSymbols.empty()) return;
  // A copy, since the vector is cleared before the values are used.
  const SaveSailSymbol first = currSailSymbols.front();
  currSailSymbols.clear();
  for (const SailElementInfo& sail : currSailElementsForSymbols) {
    currSailSymbols.push_back({sail.uid, first.symbolUID, first.color1, first.color2});
  }
}

/// The label's width depends on the language, and is known once it has been laid out.
Task Ship_UI_Repaint::AdjustManualPrevNext() {
  co_await EndOfFrame();
  const Bounds label = symbolsManualSailsLabel->WorldBounds();
  PullBeside(*symbolsManualSailsPrev, label, -1);
  PullBeside(*symbolsManualSailsNext, label, 1);
}

const SailSymbol* Ship_UI_Repaint::CurrentSymbol() const {
  return currSymbolIndex < 0 ? nullptr : allSailSymbolsData[size_t(currSymbolIndex)];
}

Renderer* Ship_UI_Repaint::CurrentCanvas() const {
  const RigElement* sail = currSailIndex < 0 ? nullptr : currSailElementsForSymbols[size_t(currSailIndex)].rig.get();
  return sail ? sail->object->Get<Renderer>() : nullptr;
}

// The emblem is recognised by the texture on the sail itself, so the ship must be up to date
// before this is called. A texture that is not among the offered emblems gives -1.
int Ship_UI_Repaint::FindCurrentSailSymbolIndex() const {
  const Renderer* canvas = CurrentCanvas();
  if (!canvas) return -1;
  const auto texture = canvas->SharedMaterial()->GetTexture("_SymTex");
  const auto found = std::find_if(allSailSymbolsData.begin(), allSailSymbolsData.end(),
                                  [&](const SailSymbol* symbol) { return symbol->texture == texture; });
  return found == allSailSymbolsData.end() ? -1 : int(found - allSailSymbolsData.begin());
}

void Ship_UI_Repaint::StepSail(int step) {
  const int count = int(currSailElementsForSymbols.size());
  if (count == 0) return;
  // Adding the count keeps the remainder from going negative: from sail 0 of 3, a step of -1 gives
  // 2.
  currSailIndex = (currSailIndex + step + count) % count;
  ShowCurrentSail();
}

void Ship_UI_Repaint::ShowCurrentSail() {
  // Comes first, because the emblem index and the colours below are read off the sail's material.
  UpdateCurrSailsSymbolsOnShip();
  currSymbolIndex = FindCurrentSailSymbolIndex();
  UpdateCurrSailSymbolColors(true);
  UpdateCurrSailSymbolIcon();
  UpdateFullSailsInShip(false);
  UpdatePrice();
}

void Ship_UI_Repaint::StepSymbol(int step) {
  const int choices = int(allSailSymbolsData.size()) + 1;
  // No emblem, -1, is one of the choices, hence the shift by one. With 4 emblems, a step back from
  // -1 gives (0 - 1 + 5) % 5 - 1 = 3, and a step on from 3 gives -1 again.
  currSymbolIndex = (currSymbolIndex + 1 + step + choices) % choices - 1;
  // A newly chosen emblem starts with its default colours. The swatches must be set before the
  // next call, which saves the colours from them.
  UpdateCurrSailSymbolColors(false);
  SetCurrSailSymbolInSave();
  UpdateCurrSailSymbolIcon();
  UpdateCurrSailsSymbolsOnShip();
  UpdatePrice();
}

// Replaces the choice for this sail, or for all sails in automatic mode. Choosing no emblem just
// removes the entries.
void Ship_UI_Repaint::SetCurrSailSymbolInSave() {
  if (currSailIndex < 0) return;
  const int sailUID = currSailElementsForSymbols[size_t(currSailIndex)].uid;
  std::erase_if(currSailSymbols,
                [&](const SaveSailSymbol& chosen) { return IsAutomatic() || chosen.sailUID == sailUID; });
  const SailSymbol* symbol = CurrentSymbol();
  if (!symbol) return;
  // A swatch for a colour that the emblem lacks shows the disabled grey, so the default is saved
  // in its place.
  currSailSymbols.push_back({sailUID, symbol->uid,
                             symbol->haveColor1 ? symbolsColor1button->GetColor() : symbol->defaultColor1,
                             symbol->haveColor2 ? symbolsColor2button->GetColor() : symbol->defaultColor2});
  if (IsAutomatic()) SpreadFirstSymbolOverSails();
}

void Ship_UI_Repaint::OnSetSailSymbolColor(int num) {
  // While an emblem colour is being edited a second call is refused; it would overwrite prevPart,
  // and cancelling could no longer return to the part chosen before.
  if (!CurrentSymbol() || currPart.IsEmblem()) return;
  prevPart = currPart;
  currPart = {RepaintColorType::SailSymbol, num};
  ShowEmblemColorControls(true);
  ShowPage(false);
  ShowPart();
}

void Ship_UI_Repaint::SetEmblemColor(Color color) {
  // The new colour travels by way of the sail: it is set on the material, read back into the
  // swatches, saved from those, and then put on the ship with the whole list.
  if (Renderer* canvas = CurrentCanvas()) canvas->OwnMaterial()->SetColor(ColorProperty(currPart.index), color);
  UpdateCurrSailSymbolColors(true);
  SetCurrSailSymbolInSave();
  UpdateCurrSailSymbolIcon();
  UpdateCurrSailsSymbolsOnShip();
}

void Ship_UI_Repaint::CancelSelectSailSymbolColor() {
  // Callers need not know whether an emblem colour is being edited; if not, nothing happens.
  if (!currPart.IsEmblem()) return;
  currPart = prevPart;
  ShowEmblemColorControls(false);
  ShowPart();
  UpdatePrice();
}

void Ship_UI_Repaint::ShowEmblemColorControls(bool editing) {
  // The arrows are of use in editing only if there are two colours to go between. Editing requires
  // a current emblem, as it is dereferenced here.
  const bool arrows = !editing || (CurrentSymbol()->haveColor1 && CurrentSymbol()->haveColor2);
  buttonPrevType->SetActive(arrows);
  buttonNextType->SetActive(arrows);
  for (const Ref<Object>& button : {buttonRepaint, buttonClose, switchToSymbolsGroup}) button->SetActive(!editing);
  backToSymbolsButton->SetActive(editing);
}

// With true the swatches show what is on the current sail, with false the emblem's defaults. A
// default also stands in where the sail has no material or the material lacks the property.
void Ship_UI_Repaint::UpdateCurrSailSymbolColors(bool useColorsFromShip) {
  const SailSymbol* symbol = CurrentSymbol();
  const Material* cloth = useColorsFromShip && CurrentCanvas() ? CurrentCanvas()->SharedMaterial().get() : nullptr;
  const auto show = [&](int num, Ship_UI_Repaint_Color& swatch, Text& label) {
    const bool has = symbol && (num == 1 ? symbol->haveColor1 : symbol->haveColor2);
    label.color = has ? defaultSymbolsColorLabelColor : symbolsColorDisabledColor;
    UI::SetEnabled(swatch.object->Parent(), has);
    if (!has) return swatch.SetColor(symbolsColorDisabledColor);
    const Color* onSail = cloth ? cloth->FindValue(ColorProperty(num)) : nullptr;
    swatch.SetColor(WithAlpha(onSail ? *onSail : num == 1 ? symbol->defaultColor1 : symbol->defaultColor2, 1));
  };
  show(1, *symbolsColor1button, *symbolsColor1Label);
  show(2, *symbolsColor2button, *symbolsColor2Label);
}

// Call it after UpdateCurrSailSymbolColors, since the preview takes its two colours from the
// swatches.
void Ship_UI_Repaint::UpdateCurrSailSymbolIcon() {
  const SailSymbol* symbol = CurrentSymbol();
  Material& preview = *symbolsSymbolTexture->OwnMaterial();
  preview.SetTexture("_SymTex", symbol ? symbol->texture : SailSymbolsData::Instance()->materialEmptySymbolTexture);
  preview.SetColor(colors[PaintPart::kSailsSlot]);
  preview.SetColor("_ColorS1", symbolsColor1button->GetColor());
  preview.SetColor("_ColorS2", symbolsColor2button->GetColor());
  SetActive(symbolsPurchasePremiumButton, IsUnowned(symbol));
  SetActive(symbolsPreviewOnlyInfo, IsUnowned(symbol));
}

void Ship_UI_Repaint::UpdateCurrSailsSymbolsOnShip() {
  if (Ship* ship = LiveShip()) ship->SetSailSymbols(currSailSymbols);
}

// Reads both the active page and currPart, so it has to follow any change of either. Passing true
// sets every sail back to its sailing state.
void Ship_UI_Repaint::UpdateFullSailsInShip(bool disable) {
  if (!LiveShip()) return;
  const bool emblems = !disable && (screenSailsSymbols->IsActiveSelf() || currPart.IsEmblem());
  const bool spread = emblems || (!disable && currPart.type == RepaintColorType::Sails);
  // With automatic emblems all sails change together, so none is singled out.
  const Renderer* chosen = emblems && !IsAutomatic() ? CurrentCanvas() : nullptr;
  for (Sail* sail : LiveShip()->object->GetAllInChildren<Sail>()) {
    sail->SetCustomizingState(chosen && chosen->object == sail->object ? kEnlarged : spread ? kSpread : kAsSailed);
  }
}

// Returns whether anything unowned was found, and leaves the ship and the controls untouched if
// not.
bool Ship_UI_Repaint::RemoveNotAvailablePremiumSymbols() {
  const auto unowned = [](const SaveSailSymbol& chosen) {
    return IsUnowned(SailSymbolsData::FindSymbol(chosen.symbolUID));
  };
  if (!m || std::ranges::none_of(currSailSymbols, unowned)) return false;
  const std::vector<SaveSailSymbol> stored = m->sailSymbols.value_or(std::vector<SaveSailSymbol>());
  // What was only tried on gives way to the emblem that the sail has been paid for.
  for (SaveSailSymbol& chosen : currSailSymbols) {
    const SaveSailSymbol* before = SailSymbolsData::FindSailSave(chosen.sailUID, stored);
    if (unowned(chosen) && before) chosen = *before;
  }
  // Removes what is still unowned: emblems on sails that had none stored, or whose stored one is
  // unowned too.
  std::erase_if(currSailSymbols, unowned);
  ShowCurrentSail();
  return true;
}

// Counts for the price. If sails 1 and 2 have stored emblems, and 1 now has another while 2 is
// bare, that makes two changed emblems: one from the first loop and one from the second. Colours
// count only where the emblem stayed the same.
void Ship_UI_Repaint::CountChangedSymbols() {
  const std::vector<SaveSailSymbol> stored = m->sailSymbols.value_or(std::vector<SaveSailSymbol>());
  changedSymbolsCnt = changedSymbolsColorsCnt = 0;
  for (const SaveSailSymbol& chosen : currSailSymbols) {
    const SaveSailSymbol* before = SailSymbolsData::FindSailSave(chosen.sailUID, stored);
    const SailSymbol* symbol = SailSymbolsData::FindSymbol(chosen.symbolUID);
    if (!before || before->symbolUID != chosen.symbolUID) {
      // An emblem that is merely tried on adds nothing.
      changedSymbolsCnt += !IsUnowned(symbol);
    } else if (symbol) {
      changedSymbolsColorsCnt += CountChangedColors(*symbol, chosen, *before);
    }
  }
  for (const SaveSailSymbol& before : stored) {
    changedSymbolsCnt += !SailSymbolsData::FindSailSave(before.sailUID, currSailSymbols);
  }
}

// Undoes the trial on the ship itself and leaves currSailSymbols as it is. A manifest with no
// emblem list gets the original sail materials back, which is not the same as a list that is
// present but empty.
void Ship_UI_Repaint::RestoreStoredSymbols() {
  if (m->sailSymbols) {
    m->ship->SetSailSymbols(m->sailSymbols);
  } else {
    m->ship->RestoreOriginalSailMaterials();
  }
}
