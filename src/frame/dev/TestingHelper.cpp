/*
 * Offers testers' actions and decides who may see them. The screenshot actions share the index and
 * downscale factor held in MUI_setup_Scaler: SetResolutionDownscale picks the factor,
 * UseTestResolution divides the window size by it, and TakeScreenshot multiplies it back. The full
 * series runs as a coroutine that waits some frames between steps, then puts the window size and
 * the shared values back. The remaining actions change the language, probe a connection or paint
 * random emblems.
 */
#include "frame/dev/TestingHelper.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/core/TimeControl.h"
#include "engine/input/Input.h"
#include "engine/render/Graphics.h"
#include "engine/render/Screen.h"
#include "engine/services/HttpRequest.h"
#include "engine/services/Settings.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/sails/SailSymbolsData.h"
#include "state/fleet/Manifest.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/hints/IngameUI.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/layout/MUI_setup_Scaler.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Translate.h"
#include "ui/text/Trl.h"

COMPONENT(TestingHelper, FIELDS(forceWeatherType, uiHidden),
          MESSAGES(NextResolution, PrepareScreenShotNum, TakeScreenshot, TakeScreenshotAllRes, LoadNextLanguage,
                   TestHttps, TestRandomSymbols, GameCondition_CanShowTools));

namespace {

using Scaler = MUI_setup_Scaler;

constexpr int kLanguageSettleFrames = 2;
constexpr int kLayoutSettleFrames = 5;

/// Test pictures larger than the display are laid out at half size and captured at double.
void SetResolutionDownscale() {
  const std::vector<Resolution> displays = Screen::Displays();
  // With no display reported, a default Resolution stands in, so the empty list is not indexed.
  const Resolution display = displays.empty() ? Resolution() : displays[Screen::Display()];
  // One test picture that is too wide or too high halves the whole set, since they share one
  // factor.
  const bool tooSmall = std::ranges::any_of(Scaler::testResolutions, [&](const auto& test) {
    return display.width < test.width || display.height < test.height;
  });
  Scaler::testResolutionDownscale = tooSmall ? 2 : 1;
}

void UseTestResolution(int index) {
  const auto& test = Scaler::testResolutions[index];
  Scaler::currTestResolutionsIndex = index;
  // With factor 2, a 2048x1536 picture opens a 1024x768 window, and the doubled capture restores
  // the full size.
  Screen::SetResolution(test.width / Scaler::testResolutionDownscale, test.height / Scaler::testResolutionDownscale,
                        false);
  MUI_data::Set(eCheck::showKbdSteeringWheel, !test.PC);
}

Task ShowInLanguage(std::string code) {
  Trl::SetLanguage(code);
  // The new language gets its frames before the camera's objects are told to prepare; without such
  // a camera that step is skipped.
  co_await Frames(kLanguageSettleFrames);
  if (Object* camera = Scene::Find("MUI_Camera")) camera->Broadcast("OnPrepareScreenshot");
}

Color RandomColor() {
  Color color = kClear;
  // Three channels are random; the fourth keeps its value from kClear.
  for (int channel = 0; channel < 3; ++channel) color[channel] = Random::Value();
  return color;
}

}  // namespace

bool TestingHelper::IsTestAccountLogged() {
  if (!CloudSave_UserSession::IsLoggedIn()) return false;
  const std::vector<std::string> testers = Str::Words(Settings::Get("test_accounts"));
  // Ids are compared as whole entries, so account 12 does not match a listed 123.
  return std::ranges::count(testers, std::to_string(CloudSave_UserSession::logged_account_id)) > 0;
}

void TestingHelper::GameCondition_CanShowTools(GameConditionResult& condition) const {
  condition.result = Platform::dev_mode || IsTestAccountLogged();
}

void TestingHelper::Start() {
  instance = this;
  // The static value outlives the component, so a helper started later takes up the same weather
  // choice.
  forceWeatherType = currForceWeatherType;
}

void TestingHelper::Update() {
  // F10 must go down in this frame while Alt and Control are held.
  if (!KeyboardShortcuts::WasPressed(Key::F10) || !Input::IsHeld(Key::LeftAlt) || !Input::IsHeld(Key::LeftControl))
    return;
  const Object* hud = IngameUI::GetWindow();
  if (!hud) return;
  // Behind the camera the HUD keeps working but is out of the picture. Its anchors carry the depth.
  for (Object* anchor : hud->Children()) anchor->SetLocalPosition(anchor->LocalPosition() * Vec3(1, 1, -1));
}

void TestingHelper::NextResolution() {
  // The factor has to be set first, because UseTestResolution divides by it.
  SetResolutionDownscale();
  // From -1, meaning no test resolution, this goes to 0; from the last one it wraps to 0 as well.
  UseTestResolution((Scaler::currTestResolutionsIndex + 1) % int(Scaler::testResolutions.size()));
}

void TestingHelper::TakeScreenshot() {
  const int index = Scaler::currTestResolutionsIndex;
  // A negative index means the window has its own size, which then goes into the name: number 7 in
  // EN gives "Screenshot_0007_EN_1280x720.png".
  const std::string size = index < 0 ? fmt::format("{}x{}", Screen::Width(), Screen::Height())
                                     : std::string(Scaler::testResolutions[index].screenshotName);
  Graphics::SaveScreenshot(fmt::format("Screenshot_{:04}_{}_{}.png", screenNum, Trl::GetLanguage(), size),
                           float(Scaler::testResolutionDownscale));
}

Task TestingHelper::TakeScreenshotAllRes() {
  // Read before the first UseTestResolution, as that call changes the size to be restored below.
  const Resolution ownSize{Screen::Width(), Screen::Height()};
  // An optional lets the hold be released by reset, before the restoring steps, and not at the end
  // of the coroutine.
  std::optional<Time::Hold> hold{std::in_place};
  SetResolutionDownscale();

  for (size_t index = 0; index < Scaler::testResolutions.size(); ++index) {
    UseTestResolution(int(index));
    co_await NextFrame();
    for (const auto& language : Scaler::testScreenshotLanguages) {
      co_await ShowInLanguage(std::string(language));
      co_await Frames(kLayoutSettleFrames);
      // The capture waits for the end of the frame, so that it shows the finished layout; the next
      // language waits for the frame after it.
      co_await EndOfFrame();
      TakeScreenshot();
      co_await NextFrame();
      // Leaves the language loop alone: three resolutions and four languages give 12 pictures, or
      // 3 with the texts hidden.
      if (uiHidden) break;
    }
  }

  hold.reset();
  // Back to no test resolution and factor 1, so a later single screenshot is named and scaled by
  // the real window.
  Scaler::currTestResolutionsIndex = -1;
  Scaler::testResolutionDownscale = 1;
  Screen::SetResolution(ownSize.width, ownSize.height, false);
  MUI_data::Set(eCheck::showKbdSteeringWheel, true);
  co_await NextFrame();
  co_await ShowInLanguage("EN");
}

void TestingHelper::LoadNextLanguage() {
  const std::vector<LocalizationInfo> languages = GameConfig::GetLocalizationsInfo();
  const auto current = std::ranges::find(languages, Trl::GetLanguage(), &LocalizationInfo::languageCode);
  // Also keeps the modulo below from dividing by zero, since an empty list ends here.
  if (current == languages.end()) return;
  // The last language leads to the first: with three, index 2 gives (2 + 1) % 3 = 0.
  Trl::SetLanguage(languages[(current - languages.begin() + 1) % languages.size()].languageCode);
  Translate::TranslateAll();
}

Task TestingHelper::TestHttps() {
  const HttpRequest request = HttpRequest::Get(Settings::Get("connection_test_url"));
  while (!request.IsDone()) co_await NextFrame();
  // The outcome goes to the log alone: the body of the reply, or the error behind "ERROR: ".
  Log::Info("{}", request.Succeeded() ? request.Body() : "ERROR: " + request.Error());
}

void TestingHelper::TestRandomSymbols(bool all) {
  Ship* ship = ShipControl::GetShip();
  const auto& symbols = SailSymbolsData::GetSymbols();
  // Without symbols there would be nothing for Random::Pick to draw from.
  if (!ship || symbols.empty()) return;

  std::vector<SaveSailSymbol> painted;
  for (const SailElementInfo& sail : SailSymbolsData::FillPaintSailsElements(ship, all)) {
    // Picks are independent, so several sails may get the same symbol.
    const SailSymbol& symbol = *Random::Pick(symbols);
    SaveSailSymbol& emblem = painted.emplace_back(SaveSailSymbol{.sailUID = sail.uid, .symbolUID = symbol.uid});
    // Colours are filled in just where the symbol has them; the others keep the default of the
    // saved record.
    if (symbol.haveColor1) emblem.color1 = RandomColor();
    if (symbol.haveColor2) emblem.color2 = RandomColor();
  }
  ship->manifest->SetSailSymbols(painted);
}
