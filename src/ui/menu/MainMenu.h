#pragma once

#include "engine/Engine.h"

class CloudSave_Checkbox;
class MUI_Scroll;

/// The controller of the main menu: the way to sea, to the account and out of the game, with the
/// choice of language, the credits, and what there is to say about this version.
class MainMenu : public Component {
public:
  Ref<Object> mainScreen;
  Ref<Object> textLoading;
  Ref<Object> cloudLoggedOn, cloudLoggedOff;
  Ref<CloudSave_Checkbox> switchGoogleAnalytics;

  // The version. All are optional.
  Ref<Text> versionText;
  Ref<Text> versionUnderscore;
  Ref<Text> versionInfo;
  Ref<Text> specialVersionInfo;
  Ref<Text> updateAvailableInfo;

  // Languages.
  Ref<Object> newLanguageChangeScreen;
  Ref<Text> newLanguageChangeText;
  Ref<Renderer> langButtonArea;    ///< Only marks where the buttons go.
  Ref<Object> langButtonTemplate;  ///< Its first child is the label.
  Ref<Object> langButtonBack;
  Ref<Object> langButtonVoices;
  std::vector<Ref<CloudSave_Checkbox>> selectVoiceoversCheckboxes;

  // Credits.
  Ref<Object> creditsAnchor;
  Ref<Object> creditsAnchorTop;
  Ref<MUI_Scroll> creditsScroller;
  Ref<Text> creditsText;
  Ref<Object> creditsBkg;

  // Buttons. Once one of the first three has begun, none of them acts again.
  Task OnStartGame();
  Task OnCloud();
  Task OnExit();
  void SetLanguage(const std::string& code);
  void LanguageChanged();
  void OnApplyNewLanguageChange();
  void OnClickVoiceovers(const std::string& code);
  void OnSwitchGoogleAnalytics();
  void UpdateCreditsText();
  void SaveSettings();

  // Developer buttons that try the score server and log its answers.
  static void OnTestCmd1();
  static void OnTestCmd2();
  static void OnTestCmd3();

  /// Drops the lines marked "<net>", "<kbd>" or "<android>" that do not apply, and the marks.
  static std::string FilterVersionInfo(const std::string& info);

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;
  void OnDestroyed() override { ShowBanner(false); }

  void FillVersion();
  void FillLanguagesScreen();
  void FillVoiceoversLanguages();
  void FillCredits();
  void ShowUpdateNotice();
  void ShowLoginState();
  void ShowBanner(bool show);

  bool loading = false;
  bool checkUpdateAvailableInfo = false;
  bool calledShowBanner = false;
};
