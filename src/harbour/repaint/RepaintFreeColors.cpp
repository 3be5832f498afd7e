// The colours that a player with premium customisation mixes for himself. They are his, not one ship's.
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/repaint/ColorMixing.h"
#include "harbour/repaint/Ship_UI_Repaint.h"
#include "harbour/repaint/Ship_UI_Repaint_Color.h"
#include "state/Player.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/input/MUI_Input.h"
#include "ui/layout/MUI_Screen.h"
#include "ui/widgets/MUI_Slider.h"

namespace {

/// Where the pointer is on a unit quad, from 0 to 1 across it.
Vec2 PointerOn(const Renderer& quad) {
  // In the quad's own space its centre is 0, so half is added to make the low edge 0: a local x of
  // -0.2 becomes 0.3. The clamp holds a pointer that has slid off the quad to its nearest edge.
  return glm::clamp(Vec2(quad.object->ToLocal(MUI_Input::hitPointMUI)) + 0.5f, 0.0f, 1.0f);
}

// The orthographic size is half the view's height in world units. A quad 2 units high, with a size
// of 5 on a screen of 1000 pixels, comes to 2 / 5 * 1000 * 0.5 = 200 pixels.
Vec2 SizeInPixels(const Renderer& quad) {
  const float halfView = quad.object->GetInParents<Camera>()->orthographicSize;
  return Vec2(quad.object->WorldScale()) / halfView * float(MUI_Screen::height()) * 0.5f;
}

/// The strip shows what its slider would make of the colour.
void ShowChannel(int channel, Color color, MUI_Slider& slider, Renderer& strip) {
  slider.SetCustomVal(color[channel]);
  // Only the slider's own channel runs from 0 to 1, while the other two stay as mixed. For (0.2,
  // 0.5, 0.8) and channel 1 the start is (0.2, 0, 0.8) and the delta adds green alone.
  Color start = WithAlpha(color, 1), delta = kBlack;
  start[channel] = 0;
  delta[channel] = 1;
  strip.OwnMaterial()->SetColor("_ColorStart", start);
  strip.OwnMaterial()->SetColor("_ColorDelta", delta);
}

// Undoes the shift of PointerOn, so (1, 0.5) lands at local (0.5, 0). The marker keeps its own
// depth.
void PlaceOnQuad(Object& marker, Vec2 point) { marker.SetLocalPosition(Vec3(point - 0.5f, marker.LocalPosition().z)); }

}  // namespace

// The player's list must be filled first, because the buttons and sliders below read it by index.
void Ship_UI_Repaint::SetUpFreeColors() {
  InitPlayerCustomizedColors();
  for (size_t i = 0; i < colorCustomizedButtons.size(); ++i) {
    colorCustomizedButtons[i]->SetColor(Player::GetCustomizedShipColor(int(i)));
  }
  for (const auto& slider : {customizeRSlider, customizeGSlider, customizeBSlider}) {
    slider->SetValChangedCallback(CallbackTo(this, &Ship_UI_Repaint::OnCustomColorSliderChanged));
  }
  // Built on the first opening, at the size that the quad then has on the screen, and kept for the
  // later ones.
  if (!customizePaletteTexture) {
    customizePaletteTexture = CreateCustomizePaletteTexture(SizeInPixels(*customizePaletteColor));
    customizePaletteColor->OwnMaterial()->SetTexture("_MainTex", customizePaletteTexture);
  }
  // The sliders are refreshed directly and not through SetCurrCustomColor, which would also paint
  // the ship merely because the page was opened.
  UpdateCustomizeSliders(true);
}

// Const for the screen, yet it changes the player's shared list. His own mixes keep their places
// and the defaults fill the rest: with 3 saved and 5 defaults, defaults 3 and 4 are added. A
// longer list is cut to the number of defaults.
void Ship_UI_Repaint::InitPlayerCustomizedColors() const {
  std::vector<Color>& own = Player::customizedShipColors;
  while (own.size() < defaultCustomizedColors.size()) own.push_back(defaultCustomizedColors[own.size()]);
  own.resize(defaultCustomizedColors.size());
}

void Ship_UI_Repaint::OnSetCustomColor(Object* swatch) {
  const auto found = std::find_if(colorCustomizedButtons.begin(), colorCustomizedButtons.end(),
                                  [&](const Swatch& button) { return button->object == swatch; });
  if (found == colorCustomizedButtons.end()) return;
  // Set before SetCurrCustomColor, which writes to whichever place this index names.
  currCustomizeIndex = int(found - colorCustomizedButtons.begin());
  currCustomButtonSelection->SetPosition(WithZ(swatch->Position(), currCustomButtonSelection->Position().z));
  SetCurrCustomColor((*found)->GetColor(), true);
}

// Swatches, sliders, square and palette all end here, so that the saved colour, its button, the
// sliders and the ship stay in step.
void Ship_UI_Repaint::SetCurrCustomColor(Color color, bool setGradientTex) {
  Player::SetCustomizedShipColor(currCustomizeIndex, color);
  colorCustomizedButtons[size_t(currCustomizeIndex)]->SetColor(color);
  UpdateCustomizeSliders(setGradientTex);
  // The slot's own alpha is kept, since a colour from the brightness square can carry a low one.
  // An emblem has no slot and gets the colour as it is.
  ApplyColor(CurrentSlot() ? WithAlpha(color, CurrentSlot()->a) : color);
}

void Ship_UI_Repaint::UpdateCustomizeSliders(bool setGradientTex) {
  const Color color = Player::GetCustomizedShipColor(currCustomizeIndex);
  ShowChannel(0, color, *customizeRSlider, *customizeRColor);
  ShowChannel(1, color, *customizeGSlider, *customizeGColor);
  ShowChannel(2, color, *customizeBSlider, *customizeBColor);
  // A pick from the square itself stops here; otherwise the square would change its base colour
  // and move the marker under the pointer.
  if (!setGradientTex) return;

  currCustomizeFullColorForGradient = GetFullColorForGradient(color);
  customizeGradientColor->OwnMaterial()->SetColor("_ColorFull", currCustomizeFullColorForGradient);
  const float brightness = std::max({color.r, color.g, color.b});
  // The marker goes to the right edge, at the height of the strongest channel: (0.8, 0.4, 0.2)
  // puts it at 0.8. Black, with no brightness to show, puts it halfway up.
  PlaceOnQuad(*customizeGradientMarker, {1, brightness > 0.001f ? brightness : 0.5f});
}

void Ship_UI_Repaint::OnCustomColorSliderChanged(MUI_Slider* slider, float, float val) {
  Color color = Player::GetCustomizedShipColor(currCustomizeIndex);
  color[slider == customizeRSlider.get() ? 0 : slider == customizeGSlider.get() ? 1 : 2] = val;
  SetCurrCustomColor(color, true);
}

void Ship_UI_Repaint::OnClickCustomizedGradientColor() {
  const Vec2 point = PointerOn(*customizeGradientColor);
  PlaceOnQuad(*customizeGradientMarker, point);
  SetCurrCustomColor(GradientColorAt(currCustomizeFullColorForGradient, point), false);
}

void Ship_UI_Repaint::OnClickCustomizedPaletteColor() {
  if (!customizePaletteTexture) return;
  const Texture& palette = *customizePaletteTexture;
  // The cap keeps the far edge inside the texture: in a width of 256, 0.9999 gives texel 255,
  // where 1 would give 256.
  const Vec2 texel = glm::min(PointerOn(*customizePaletteColor), 0.9999f) * Vec2(palette.Width(), palette.Height());
  SetCurrCustomColor(palette.GetPixel(int(texel.x), int(texel.y)), true);
}

void Ship_UI_Repaint::OnOpenPremiumShopWithCustomization() {
  if (shopScript) shopScript->SetPurchaseAfterOpenShop(GameIAPShop_Callbacks::sku_brivane_premium_customization);
}
