#pragma once

#include "engine/Engine.h"
#include "harbour/repaint/PaintPart.h"
#include "ships/sails/SailElementInfo.h"
#include "state/fleet/SaveSailSymbol.h"

class GameIAPShop;
class MUI_Slider;
class Manifest;
class Ship;
class Ship_UI_Repaint_Color;
struct SailSymbol;
using ManifestPtr = std::shared_ptr<Manifest>;

/// The paint shop. Colours and sail emblems are tried on the live ship and priced by what differs from her papers;
/// repainting pays and stores them, and closing puts the old look back. With premium customisation it is all free, and
/// the player can mix colours of his own. Each group of operations below has a source file of its own.
class Ship_UI_Repaint : public Component {
public:
  using Paints = std::vector<std::shared_ptr<Material>>;
  using Swatch = Ref<Ship_UI_Repaint_Color>;

  // The colour page: Ship_UI_Repaint.cpp.

  Ref<Object> screenRepaint, screenSailsSymbols, backToScreen;
  Ref<Text> titleText, typeText, priceText, symbolsPriceText;
  Ref<Object> buttonPrevType, buttonNextType, buttonRepaint, buttonClose;
  /// The parent of each swatch is its button.
  std::vector<Swatch> colorButtons;
  Paints hullMaterials, cannonPortMaterials, extraCabinMaterials, extraCabinMaterials2, rigMaterials;
  std::vector<Color> sailColors;
  std::vector<Ref<Object>> customizeModeShowItems, customizeModeHideItems;

  static bool IsCustomizeModeEnabled();
  void SetManifest(ManifestPtr mi);
  void OnNextColorType() { StepPart(1); }
  void OnPrevColorType() { StepPart(-1); }
  void OnSetColor(Object* swatch);
  void OnRepaint();
  void OnClickClose();

  // The player's own colours: RepaintFreeColors.cpp. The square and the palette are unit quads.

  std::vector<Swatch> colorCustomizedButtons;
  std::vector<Color> defaultCustomizedColors;
  Ref<Object> currCustomButtonSelection;
  Ref<MUI_Slider> customizeRSlider, customizeGSlider, customizeBSlider;
  Ref<Renderer> customizeRColor, customizeGColor, customizeBColor;
  Ref<Renderer> customizeGradientColor, customizePaletteColor;
  Ref<Object> customizeGradientMarker;
  Ref<GameIAPShop> shopScript;

  void OnSetCustomColor(Object* swatch);
  void OnClickCustomizedGradientColor();
  void OnClickCustomizedPaletteColor();
  void OnOpenPremiumShopWithCustomization();

  // The emblem page: RepaintEmblems.cpp.

  Ref<Object> switchToSymbolsGroup;
  Ref<Object> symbolsAutoDescription, symbolsManualSailsPrev, symbolsManualSailsNext;
  Ref<Text> symbolsManualSailsLabel;
  Ref<Renderer> symbolsSymbolTexture;
  Swatch symbolsColor1button, symbolsColor2button;
  Ref<Text> symbolsColor1Label, symbolsColor2Label;
  Color defaultSymbolsColorLabelColor = kBlack;
  Color symbolsColorDisabledColor = kWhite;
  Ref<Object> symbolsPurchasePremiumButton, symbolsPreviewOnlyInfo;
  Ref<Object> backToSymbolsButton;  ///< Shown while an emblem's colour is being picked.

  void OnSwitchToSailSymbolsMode();
  void OnSwitchToRepaintMode();
  void OnSwitchSailSymbolsAutomatic() { UpdateCurrSailsSymbolsControls(); }
  void OnPrevSailWithSymbol() { StepSail(-1); }
  void OnNextSailWithSymbol() { StepSail(1); }
  void OnPrevSailSymbol() { StepSymbol(-1); }
  void OnNextSailSymbol() { StepSymbol(1); }
  void OnSetSailSymbolColor(int num);

private:
  void OnEnabled() override;
  void OnDisabled() override;

  Ship* LiveShip() const;
  bool HasChanges() const { return changedColorsCnt + changedSymbolsCnt + changedSymbolsColorsCnt > 0; }
  void ShowPage(bool emblems);
  void StepPart(int step);
  void ShowPart();
  void UpdateColorButtons();
  std::vector<Color> Palette() const;
  /// Where the colour of the current part is kept; null for an emblem's, or one that the ship lacks.
  Color* CurrentSlot();
  void ApplyColor(Color color);
  void MarkSelectedSwatches();
  void UpdatePrice();
  void OnCloseConfirmCallback(bool ret);

  void SetUpFreeColors();
  void InitPlayerCustomizedColors() const;
  void SetCurrCustomColor(Color color, bool setGradientTex);
  void UpdateCustomizeSliders(bool setGradientTex);
  void OnCustomColorSliderChanged(MUI_Slider* slider, float oldVal, float val);

  void CollectOfferedSymbols();
  void PrepareSailsSymbols();
  void UpdateCurrSailsSymbolsControls();
  void SpreadFirstSymbolOverSails();
  Task AdjustManualPrevNext();
  const SailSymbol* CurrentSymbol() const;
  Renderer* CurrentCanvas() const;
  int FindCurrentSailSymbolIndex() const;
  void StepSail(int step);
  void StepSymbol(int step);
  void ShowCurrentSail();
  void SetCurrSailSymbolInSave();
  void SetEmblemColor(Color color);
  void CancelSelectSailSymbolColor();
  void ShowEmblemColorControls(bool editing);
  void UpdateCurrSailSymbolColors(bool useColorsFromShip);
  void UpdateCurrSailSymbolIcon();
  void UpdateCurrSailsSymbolsOnShip();
  void UpdateFullSailsInShip(bool disable);
  /// Tells whether there were any.
  bool RemoveNotAvailablePremiumSymbols();
  void CountChangedSymbols();
  void RestoreStoredSymbols();

  ManifestPtr m;
  std::vector<Color> colors, initialColors;
  PaintPart currPart;
  PaintPart prevPart;  ///< To go back to after picking an emblem's colour.
  int currPrice = 0;
  int changedColorsCnt = 0, changedSymbolsCnt = 0, changedSymbolsColorsCnt = 0;

  int currCustomizeIndex = 0;
  Color currCustomizeFullColorForGradient = kWhite;
  std::shared_ptr<Texture> customizePaletteTexture;

  std::vector<const SailSymbol*> allSailSymbolsData;
  std::vector<SailElementInfo> currSailElementsForSymbols;
  std::vector<SaveSailSymbol> currSailSymbols;
  int currSailIndex = -1;
  int currSymbolIndex = -1;  ///< -1 is the bare sail.
  bool initializedSailsSymbols = false;
  bool adjustManualPrevNext = false;
  bool notAvaiablePremiumsMessageShow = false;
};
