/*
 * Runs the main menu by filling its screens in `Start`, polling in `Update` for what arrives
 * later, and answering button messages. Loading the game, opening the account scene and quitting
 * share `loading`, which is set before the first wait and never cleared here, so a second press
 * during a fade does nothing. `FillLanguagesScreen` uses up its template and so runs once, while
 * the version, the voice-over boxes, the credits and the update notice can be filled again after a
 * change of language.
 */
#include "ui/menu/MainMenu.h"

#include <utility>

#include "cloud/account/CloudSave_Config.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/save/CloudSave_Game.h"
#include "engine/CloseRequest.h"
#include "engine/render/Text.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "frame/components/GameAnalytics.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "frame/startup/LoadingLevel.h"
#include "frame/startup/MUI_click_OpenUrl.h"
#include "net/web/MultiplayerWWW.h"
#include "store/ads/AdsManager.h"
#include "store/promo/GamesPromoConfig.h"
#include "ui/UI.h"
#include "ui/buttons/ClickActions.h"
#include "ui/menu/LanguageLayout.h"
#include "ui/scroll/MUI_Scroll.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Translate.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(MainMenu,
          FIELDS(mainScreen, textLoading, cloudLoggedOn, cloudLoggedOff, switchGoogleAnalytics, versionText,
                 versionUnderscore, versionInfo, specialVersionInfo, updateAvailableInfo, newLanguageChangeScreen,
                 newLanguageChangeText, langButtonArea, langButtonTemplate, langButtonBack, langButtonVoices,
                 selectVoiceoversCheckboxes, creditsAnchor, creditsAnchorTop, creditsScroller, creditsText, creditsBkg),
          MESSAGES(OnStartGame, OnCloud, OnExit, SetLanguage, OnApplyNewLanguageChange, OnClickVoiceovers,
                   OnSwitchGoogleAnalytics, UpdateCreditsText, SaveSettings, OnTestCmd1, OnTestCmd2, OnTestCmd3,
                   LanguageChanged));

namespace {

// A finished fade uncovers the screen, so each wait is a little shorter than its fade.
constexpr float kExitFadeSeconds = 1;
constexpr float kExitWaitSeconds = 0.99f;
constexpr float kAccountFadeSeconds = 0.35f;
constexpr float kAccountWaitSeconds = 0.3f;

// Ends the underline even if "_" measures as zero width.
constexpr size_t kMaxUnderscores = 16;
/// With this many languages the bottom row has a free place for the voices button.
constexpr int kLanguagesWithGap = 13;
/// Extra travel of the credits, so that their end can be dragged clear of the screen's edge.
constexpr float kCreditsSlack = 3;

bool IsLoggingIn() { return CloudSave_Controller::Instance()->IsLoggingIn(); }

// An empty link, as on platforms other than these two, keeps the update notice hidden.
std::string UpdateLink() {
  if (Platform::amazon) return GameConfig::GetConfigValue("UpdatesLink_AmazonAppstore");
  return Platform::google ? GameConfig::GetConfigValue("UpdatesLink_Google") : "";
}

}  // namespace

void MainMenu::OnCreated() {
  GamesPromoConfig::Init(
      Trl::GetCurrentLanguageCode, MultiplayerWWW::SetNewsletterSettingRetVoid,
      [](std::string_view key) { return GameConfig::GetConfigValue(key); },
      [](std::string_view prefix) { return GameConfig::GetConfigKeysAndValuesStartingWith(prefix); });
  ShowLoginState();
}

void MainMenu::Start() {
  FillLanguagesScreen();
  FillVoiceoversLanguages();
  FillVersion();
  switchGoogleAnalytics->SetChecked(GameAnalytics::AreEnabledAnalytics());
  SetActive(updateAvailableInfo, false);
  // `ShowUpdateNotice` uses the label unchecked, so the check is armed only where there is one.
  checkUpdateAvailableInfo = updateAvailableInfo != nullptr;
}

void MainMenu::Update() {
  if (checkUpdateAvailableInfo && GameConfig::isDownloadConnectionSucceeded) ShowUpdateNotice();
  ShowLoginState();
  // Closing the main screen also makes this condition false, so the message is set once and not
  // every frame. The banner goes in the same frame, as it follows the main screen below.
  if (mainScreen->IsActiveSelf() && GameConfig::HaveNewLanguageInfo()) {
    mainScreen->SetActive(false);
    newLanguageChangeScreen->SetActive(true);
    UI::SetText(newLanguageChangeText, GameConfig::GetNewLanguageInfoMessage());
  }
  ShowBanner(mainScreen->IsActiveSelf());
}

// Clears its flag first, so that a missing version or link is not asked for again every frame.
// `LanguageChanged` calls it once more to translate a notice that is already on show.
void MainMenu::ShowUpdateNotice() {
  checkUpdateAvailableInfo = false;
  const std::string version = GameConfig::GetNewerApplicationVersionAvailable();
  const std::string link = UpdateLink();
  if (version.empty() || link.empty()) return;
  SetActive(updateAvailableInfo, true);
  UI::SetText(updateAvailableInfo, Trl::GetFormat("tAppUpdateAvailableInfo", version));
  // Not by message: the main screen may be closed just now, and would not hear it.
  updateAvailableInfo->object->Require<MUI_click_OpenUrl>().SetUrl(link);
}

void MainMenu::ShowLoginState() {
  SetActive(cloudLoggedOn, CloudSave_UserSession::IsLoggedIn());
  SetActive(cloudLoggedOff, !CloudSave_UserSession::IsLoggedIn());
}

// `Update` calls this every frame, but the ads are told only of a change. `OnDestroyed` passes
// false, so a banner on show does not outlive the menu.
void MainMenu::ShowBanner(bool show) {
  if (std::exchange(calledShowBanner, show) == show) return;
  show ? AdsManager::ShowBanner() : AdsManager::HideBanner();
}

void MainMenu::FillVersion() {
  const std::string version = GameConfig::GetApplicationVersion();
  if (specialVersionInfo && Platform::testVersionWithoutSaves) specialVersionInfo->text = "INTERNAL TESTING VERSION";
  if (versionText) versionText->text = Trl::Get("tVerPrefix") + " " + version;
  if (versionText && versionUnderscore) {
    // `line` refers to the label's own text, so the loop lengthens the label itself until it is as
    // wide as the version.
    std::string& line = versionUnderscore->text = "_";
    const float width = versionText->Measure(versionText->text);
    while (line.size() < kMaxUnderscores && versionUnderscore->Measure(line) < width) line += '_';
  }
  if (versionInfo) {
    // Version 1.2 looks up "tVersionInfo1.2"; without such a text, "Ver. 1.2" is shown.
    const std::string key = "tVersionInfo" + version;
    UI::SetText(versionInfo, FilterVersionInfo(Trl::Has(key) ? Trl::Get(key) : "Ver. " + version));
  }
}

// Looks for a mark at the start of each line and takes off one at most. Without a keyboard
// "<kbd>Press F1" is dropped; with one it becomes "Press F1".
std::string MainMenu::FilterVersionInfo(const std::string& info) {
  const std::pair<std::string_view, bool> marks[] = {{"<net>", GameConfig::IsMultiplayerEnabled()},
                                                     {"<kbd>", Platform::keyboardAvailable()},
                                                     {"<android>", Platform::android}};
  std::vector<std::string> kept;
  // Without the replacement, lines of a text with Windows line ends would keep a "\r".
  for (const std::string& line : Str::Split(Str::Replace(info, "\r\n", "\n"), '\n')) {
    const auto mark = std::ranges::find_if(marks, [&](const auto& known) { return line.starts_with(known.first); });
    if (mark == std::end(marks)) {
      kept.push_back(line);
    } else if (mark->second) {
      kept.push_back(line.substr(mark->first.size()));
    }
  }
  return Str::Join(kept, "\n");
}

Task MainMenu::OnStartGame() {
  if (IsLoggingIn() || loading) co_return;
  loading = true;
  mainScreen->SetActive(false);
  textLoading->SetActive(true);
  // Lets a frame pass with the loading text switched on before the level is loaded.
  co_await NextFrame();
  LoadingLevel::LoadLevel(LoadingLevel::levelGame, true);
}

Task MainMenu::OnCloud() {
  if (!CloudSave_Game::IsCloudEnabled() || IsLoggingIn() || loading) co_return;
  loading = true;
  MUI_Fade::Out(kAccountFadeSeconds);
  co_await Seconds(kAccountWaitSeconds);
  Scene::Load(CloudSave_Config::cloudSaveSceneName);
}

Task MainMenu::OnExit() {
  if (loading || CloseRequest::IsQuestioned()) co_return;
  loading = true;
  // Saved before the wait, so the settings do not depend on the fade running to its end.
  SaveSettings();
  MUI_Fade::Out(kExitFadeSeconds);
  co_await Seconds(kExitWaitSeconds);
  App::Quit();
}

void MainMenu::SaveSettings() { MUI_data::Save(); }

void MainMenu::OnSwitchGoogleAnalytics() { GameAnalytics::EnableAnalytics(switchGoogleAnalytics->isChecked()); }

void MainMenu::FillLanguagesScreen() {
  std::vector<LocalizationInfo> languages = GameConfig::GetLocalizationsInfo();
  // The layout has 14 places: a 15th button would land at 2.1 in the last row, where "back"
  // stands.
  if (languages.size() > kMaxLanguageButtons) {
    Log::Error("MainMenu - not enough langPositions");
    languages.resize(kMaxLanguageButtons);
  }
  const std::vector<Vec2> langPositions = LanguageButtonPositions(int(languages.size()));
  const Bounds area = langButtonArea->WorldBounds();
  const auto place = [&area](Object& button, Vec2 sixths) {
    // Positions are in thirds of half the area, hence the sixth of its full size: in an area 12
    // wide, 2.1 lies 4.2 from the centre. Each button keeps its own depth.
    button.SetPosition(Vec3(Vec2(area.Center()) + sixths * Vec2(area.Size()) / 6.0f, button.Position().z));
  };

  for (size_t i = 0; i < languages.size(); ++i) {
    Object* button = langButtonTemplate->Clone(langButtonTemplate->Parent());
    button->name = languages[i].languageCode;
    button->Require<MUI_click_CallFunction_String>().SetParam(languages[i].languageCode);
    button->GetInChildren<Text>(true)->text = languages[i].name;
    place(*button, langPositions[i]);
  }
  place(*langButtonBack, langPositions.back());
  // With 13 languages the last row holds one button on the left and "back" on the right.
  if (langButtonVoices && languages.size() == kLanguagesWithGap) place(*langButtonVoices, {0, langPositions.back().y});
  // The area has been measured and the clones are made, so neither helper is needed any more.
  langButtonArea->object->Destroy();
  langButtonTemplate->Destroy();
}

// `code` is the parameter that `FillLanguagesScreen` gave to the clicked clone. The language has
// to change before `TranslateAll`, or the labels would be renewed in the old one.
void MainMenu::SetLanguage(const std::string& code) {
  Trl::SetLanguage(code);
  Log::Info("Set Language {}  tran len: {}", code, Scene::FindComponents<Translate>(true).size());
  Translate::TranslateAll();
  if (GameConfig::instance) GameConfig::instance->CheckUpdateChangedLanguage(code);
}

void MainMenu::LanguageChanged() {
  FillVersion();
  FillVoiceoversLanguages();
  GamesPromoConfig::ReadAgain();
  CloudSave_Controller::Instance()->ShowLoginState();
  if (updateAvailableInfo && updateAvailableInfo->object->IsActiveSelf()) ShowUpdateNotice();
}

void MainMenu::OnApplyNewLanguageChange() {
  if (GameConfig::instance) GameConfig::instance->OnApplyNewLanguageChange();
  FillVersion();
}

void MainMenu::OnClickVoiceovers(const std::string& code) {
  SoundManager::SetVoiceoversLanguage(code);
  FillVoiceoversLanguages();
}

// Checks the box whose parameter matches the current voice-over language, ignoring case, and
// clears the others, so together they act as a single choice.
void MainMenu::FillVoiceoversLanguages() {
  for (const auto& checkbox : selectVoiceoversCheckboxes) {
    checkbox->SetChecked(Str::EqualsIgnoreCase(checkbox->functionCallParam, SoundManager::GetVoiceoversLanguage()));
  }
}

void MainMenu::UpdateCreditsText() {
  if (!creditsText || !creditsBkg) return;
  // Anew each time, for the language may have changed.
  FillCredits();
  creditsScroller->ResetScroll();
}

// The order matters here: the anchor is told to update its scale before that is read, and the old
// text is measured before it is replaced.
void MainMenu::FillCredits() {
  creditsAnchor->Send("UpdateScale");
  const float uiScale = creditsAnchor->LocalScale().y;

  std::string credits = Trl::Get("tCredits");
  if (Trl::GetLanguage() == "CH") credits += "\n\n" + Trl::Get("tCreditsCH");
  const float oldTextHeight = creditsText->WorldBounds().Size().y;
  UI::SetText(creditsText, credits + "\n\n\n" + Trl::Get("tCredits2"));

  // The sheet grows downwards with its text.
  const float growth = (creditsText->WorldBounds().Size().y - oldTextHeight) / uiScale;
  // Only the difference is added, so a later call works from the current sheet: at scale 2, a text
  // grown from 10 to 14 lengthens it by 2. Moving down by half of that keeps the top in place.
  creditsBkg->SetLocalScale(creditsBkg->LocalScale() + kUp * growth);
  creditsBkg->SetLocalPosition(creditsBkg->LocalPosition() - kUp * (growth / 2));
  creditsBkg->Send("Calculate");

  const float viewHeight = (creditsAnchorTop->Position().y - creditsAnchor->Position().y) * 2;
  // A sheet 20 high in a view of 12 gives 20 - 12 + 3 = 11; one at least 3 shorter than the view
  // gives 0.
  const float hidden = std::max(creditsBkg->WorldScale().y - viewHeight + kCreditsSlack, 0.0f);
  creditsScroller->SetSize({0, hidden / uiScale * 2});
  creditsScroller->SetSizeMinY(0);
}
