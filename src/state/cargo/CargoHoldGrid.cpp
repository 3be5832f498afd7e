// A hold shown as two rows of buttons, each good in its own place.
#include "engine/render/Renderer.h"
#include "engine/render/Text.h"
#include "state/bases/BData.h"
#include "state/cargo/Cargo.h"
#include "state/cargo/CargoHold.h"
#include "ui/hints/Tooltips.h"
#include "ui/layout/SetupComponents.h"

namespace {

// Rounded up, so 14 goods give 7 columns and 15 would give 8.
constexpr int kColumns = (kCargoKinds + 1) / 2;
/// The windows have room for seven buttons of full size in a row.
constexpr float kFit = std::min(7.0f / kColumns, 1.0f);
// 16 goods make 8 columns and a fit of 0.875, which passes; 17 make 9 columns and 0.78, which
// stops the build.
static_assert(kFit > 0.8f, "so many goods need larger windows, or their figures are too small to read");
constexpr float kColumnStep = 1.5f;
constexpr float kRowStep = 1.7f;
constexpr Color kCheapColor = Rgb(0, 1, 0);
constexpr Color kDearColor = Rgb(1, 115 / 255.0f, 61 / 255.0f);

Object* NewWindow(const std::string& name) {
  Object* camera = Scene::Find("MUI Camera");
  if (!camera) camera = Scene::Find("MUI_Camera");
  Object* window = Object::Create(name, camera);
  window->SetLocalPosition(kForward);
  return window;
}

Object* NewBlankButton(Object* window, Vec3 origin, float scale, int good) {
  const int row = good / kColumns;
  // Rum is number 9: row 1, column 2, so it sits 3 to the right and 1.7 down. Step and button
  // shrink by the same scale, which keeps the gaps in proportion.
  const Vec3 offset(kColumnStep * float(good % kColumns), -kRowStep * float(row), 0);
  Object* button = Templates::Spawn("cargo/cargo_icon", origin + offset * scale, kNoRotation, window);
  button->SetLocalScale(button->LocalScale() * scale);
  return button;
}

Text& ShowLabel(Object& button, std::string_view name, int number) {
  Object* label = button.Find(name);
  label->SetActive(true);
  Text& text = label->Require<Text>();
  text.text = std::to_string(number);
  return text;
}

Color PriceColor(eCargo type) {
  if (Cargo::IsCheap(type)) return kCheapColor;
  return Cargo::IsExpensive(type) || type == Cargo::GetEventExpensiveCargo() ? kDearColor : kWhite;
}

void ShowPrice(Object& button, eCargo type, int price) { ShowLabel(button, "Price", price).color = PriceColor(type); }

void Wire(Object& button, eCargo type, Object* target, const std::string& method) {
  button.name = EnumName(type);
  button.Require<Renderer>().SetMaterial(Cargo::GetIcon(type));
  button.Add<TooltipText>()->text = "tCargo_" + EnumName(type);
  button.Send("MUI_SetTargetObject", target);
  button.Send("MUI_SetFunction", method);
  button.Send("MUI_SetParam", int(type));
}

}  // namespace

Object* CargoHold::Show(Vec3 pos, Object* callGO, const std::string& callFun, bool inShop, bool configAutoMerchant) {
  // Must come first: the old window would otherwise stay open, and `buttons` would keep entries
  // for goods that get no working button this time.
  Hide();
  buttonPos = pos;
  buttonGO = callGO;
  buttonFun = callFun;
  display = NewWindow(inShop && !shop ? "OwnCargo" : "CargoWindow");
  const float scale = kFit * MUI_FitToScreen::ScaleAt(pos);

  for (int good = 0; good < kCargoKinds; ++good) {
    const auto type = eCargo(good);
    Object* button = NewBlankButton(display, pos, scale, good);
    // A shop shows goods that are sold out as well, while a ship shows what it carries. The other
    // places keep a blank button and a null entry, so each good stays where the player expects it.
    const bool working = configAutoMerchant ? BData::IsCargoProducedInBuilding(type) : shop || GetCount(type) > 0;
    if (!working) continue;

    buttons[Slot(type)] = button;
    Wire(*button, type, callGO, buttonFun);
    if (configAutoMerchant) {
      SetActive(button->Find(GetMerchantAuto(type) ? "merchant_auto_on" : "merchant_auto_off"), true);
      continue;
    }
    ShowLabel(*button, "Text", GetCount(type));
    // The grid opens with the prices the player receives; ResetShopButtons puts the buying prices
    // in their place.
    if (inShop) ShowPrice(*button, type, Cargo::SellPrice(type));
  }
  return display;
}

Object* CargoHold::ResetButtons(bool inShop) { return Show(buttonPos, buttonGO, buttonFun, inShop); }

void CargoHold::ResetShopButtons() {
  for (int good = 0; good < kCargoKinds; ++good) {
    const auto type = eCargo(good);
    Object* button = buttons[Slot(type)];
    // Blank when the grid was opened. A good that has come in since then needs a new Show to
    // appear.
    if (!button) continue;
    ShowLabel(*button, "Text", GetCount(type));
    ShowPrice(*button, type, Cargo::BuyPrice(type));
  }
}

// Leaves the position, target and method alone: ResetButtons passes them back to Show, the method
// by reference, and Show calls this before it reads them.
void CargoHold::Hide() {
  if (display) display->Destroy();
  display = nullptr;
  buttons = {};
}
