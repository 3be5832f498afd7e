#pragma once

#include "engine/Engine.h"

class CloudSave_Checkbox;
class GameIAPShop;
class Location;
class MultiplayerGameChatScreenKeyboard;
class Window_Quest;
enum class eBackFromMulti;
enum class eVideoRewardType;
struct GameConditionResult;

/// The controller of the sea scene. It owns the windows that every other part of the game raises (the message box,
/// the info line, the results, the overlays of a match) and the ways out of the scene.
///
/// The static operations do nothing when the scene has no controller.
class Mission_UI : public Component {
public:
  /// Gets true for Yes and for Close, at most once.
  using Answer = std::function<void(bool)>;

  static inline Ref<Mission_UI> inst;
  static inline bool shownIAPFreeBonusItemInfo = false;  ///< Once in a run.

  static Mission_UI* Instance() { return inst; }

  // The message box. A new one takes over an open one, whose callback is then never called.

  /// Takes a text key.
  static void MessageBox(const std::string& text, bool yesno = false, Answer callback = nullptr);
  static void MessageBoxNoTranslate(const std::string& text, bool yesno = false, Answer callback = nullptr,
                                    bool waitForEmptyScreen = false, bool hideWindowsToHide = true);
  void MessageBoxNoTranslate2(const std::string& text, bool yesno, Answer callback, bool waitForEmptyScreen,
                              bool hideWindowsToHide);
  /// Ends once the box is shown, not when it is answered. `yesnoreplaced` swaps Yes and No, against a hasty second
  /// click; `textok` labels the single button OK.
  Task MessageBoxNoTranslate3(std::string text, bool yesno, Answer callback, bool waitForEmptyScreen,
                              bool hideWindowsToHide, bool yesnoreplaced, bool textok, bool textCenter);
  void OnClickMessageBoxClose();
  void OnClickMessageBoxYes();
  void OnClickMessageBoxNo();

  // The info line.

  /// An empty text hides it; a `showtime` of 0 leaves it up.
  static void MessageInfo(const std::string& text, float showtime = 0, bool canBeSkipped = false);
  void OnClickInfoMessage();

  // Results.

  static void Victory();
  static void Defeat();
  static void Draw();
  static void SetVictoryText(const std::string& t);

  // The way to the world map.

  static void ShowMap();
  static void HideMap();
  static void DisableMap();
  static void EnableMap();
  /// Says what keeps the chart closed.
  void OnClickNoMap();
  static bool IsMapAvailable();

  // Leaving the scene.

  static bool IsClosingGame();
  Task BackFromMissionToBase(eBackFromMulti result);
  /// Without a treasure island the location must be given.
  void DockInLocation(bool treasureIsland, Location* location);
  void RestartMission();
  void ReloadGameLevel();
  /// Reloads once no window covers the HUD.
  void ReloadGameLevelAFterDialogs();
  void StartMulti();
  void OnDeleteSave();
  void OnDeleteSaveConfirm1(bool yes);
  void OnDeleteSaveConfirm2(bool yes);

  // The end of a match.

  static void ShowMultiplayerFinishMissionWindow(bool victory, bool draw);
  static Object* GetMultiplayerFinishMissionWindow();
  void UpdateMultiplayerFinishWindow();
  void OnClickMultiplayerFinishMission();
  void OnClickMultiplayerFinishRevenge();
  void OnClickMultiplayerReadyRevenge();
  static void MultiplayerLostShips();
  void OnClickMultiplayerLostShips();

  // The strips of a match.

  static void ShowMultiplayerWarningMessage(const std::string& msg);
  static void HideMultiplayerWarningMessage();
  static void ShowTimeLimit(bool show, const std::string& msg, bool blink);
  static void ShowRacingInfo(bool show, const std::string& msg);
  static void ShowRacingScore(bool show, const std::string& title, const std::string& msg);
  static void UpdateRacingScoreBkg();
  void OnSwithShowMultiRacingScore();

  // The chat of a match.

  void OnShowMultiplayerChat(int fromFinishMissionWindow);
  static void HideMultiplayerChat();
  static void OnReceivedMultiplayerChat(const std::string& chat, bool teamOnly);
  bool IsShowChatOnScreen() const { return showChatOnScreen; }
  void SetShowChatOnScreen(bool on) { showChatOnScreen = on; }

  // Offers, help and consent.

  void OnClickRewardForViewAds();
  void OnResultRewardForViewAds(bool yes);
  void RewardVideoAdFinishedCallback(bool completed, eVideoRewardType type, int param1, int param2);
  void OnClickShowOfferWall();
  /// Works in any scene: the gold is kept in the preferences until a port pays it out.
  static void AddRewardFromAdNetworkOfferWall(int gold);
  void OnClickMessageFreeBonusItem();
  /// Has the Emporium describe this product when it next opens.
  static void OfferProduct(const std::string& sku);
  void ShowIAPShopCallback();
  void ShowIAPShopCallbackB(bool ret);
  void OnShowFreeCameraHelpTouch();
  void OnShowFreeCameraHelpKbd();
  void ShowAdsConsentWindow();
  void OnManagePrivacy();
  void OnPrivacyFailure(const std::string& reason);
  void OnPrivacyURLReceived(const std::string& url);
  void OnPrivacyOptOutResult(bool ret);

  // What buttons ask before they show themselves.

  void GameCondition_CanShowRewardForViewAds(GameConditionResult& condition);
  void GameCondition_CanShowOfferWall(GameConditionResult& condition);
  void GameCondition_CanShowFreeBonusItem(GameConditionResult& condition);
  void GameCondition_CanShowScreenshotButton(GameConditionResult& condition);
  void GameCondition_CanShowWindowCustomColorFXInScreenshotButton(GameConditionResult& condition);
  void GameCondition_CanShowWindowCustomColorFX(GameConditionResult& condition);
  void GameCondition_CanShowGiftGiver(GameConditionResult& condition);
  void GameCondition_CanShowNoGiftGiverInfo(GameConditionResult& condition);
  void GameCondition_CanShowJobButton(GameConditionResult& condition);
  void GameCondition_CanShowTavernButton(GameConditionResult& condition);
  void GameCondition_IsShowUITips(GameConditionResult& condition);
  void GameCondition_IsInappsForGold(GameConditionResult& condition);
  void GameCondition_IsInappsForMoney(GameConditionResult& condition);
  void GameCondition_CanShowEditAdsConsentWindow(GameConditionResult& condition);
  void GameCondition_CanShowPCAccelerometer(GameConditionResult& condition);

  // The scene's windows.

  Ref<Object> mapButton, noMapButton, noMapPortButton;
  Ref<Object> VictoryWindow, DefeatWindow, MessageBoxWindow, IngameMessageWindow;
  Ref<Text> victoryText;
  /// Put away when a result or a message box opens.
  std::vector<Ref<Object>> windowsToHide;
  Ref<Window_Quest> windowQuest;
  Ref<Object> windowSettingsCustomColorFX;
  Ref<GameIAPShop> iapShopScript;
  Ref<Text> freeBonusItemText, freeBonusItemIconText;
  Ref<Object> freeBonusItemIcon, windowFreeIAPItemInfo;

  // The windows of a match.

  Ref<Object> MultiplayerFinishMissionWindow, MultiplayerLostShipsWindow, windowMultiBattleships;
  std::array<Ref<Text>, 15> MultiplayerFinishMissionTexts;
  /// Of the victory's gold, the score and the tournament points.
  std::array<Ref<Text>, 3> MultiplayerFinishMissionVictoryLabels;
  std::vector<Ref<Renderer>> MultiplayerFinishShowChatButtonItems;
  Ref<Object> MultiplayerFinishButtonClose, MultiplayerFinishButtonClose2, MultiplayerFinishButtonRevenge,
      MultiplayerFinishButtonShop;
  Ref<Text> MultiplayerFinishButtonRevengeText;
  Ref<CloudSave_Checkbox> MultiplayerFinishButtonRevengeReady;
  Ref<Object> MultiplayerWarningWindow, timeLimitItem, timeLimitFortItem, racingInfoItem, racingScoreWindow,
      racingScoreBkg;
  Ref<Text> MultiplayerWarningText, timeLimitText, timeLimitFortText, racingInfoText, racingScoreTitle, racingScoreText;
  Ref<MultiplayerGameChatScreenKeyboard> chatKeyboard, chatInputKeyboard;
  std::vector<Ref<Text>> chatLines;
  float chatScrollSpeed = 2;  ///< Seconds for each line.
  Color chatTextColorTeam = kWhite;

  /// The scene is being left: results and messages are no longer shown.
  bool closingGame = false;
  bool showChatOnScreen = true;

private:
  void OnCreated() override;
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  void LateUpdate() override;
  Task StartYielded();

  /// Puts away the spyglass, the chat and the HUD; false while the scene is closing.
  static bool ClearScreenForResult();
  static void Fail(bool draw);
  void AnswerMessageBox(bool answer);
  void HideInfoMessage();

  Task DockInLocation2(bool treasureIsland, Ref<Location> location);
  Task RestartMission2();
  Task ReloadGameLevel2();
  Task StartMultiYielded();

  void BlinkRevengeText();
  void BlinkChatButtons();
  void StepChat();
  void FillChatLines();

  bool CanOfferFreeBonusItem() const;
  void FillFreeBonusItem();
  Task ShowIAPFreeBonusItemInfo();
  Task ShowRewardFromAdNetworkOfferWall();

  double startTime = 0;
  Answer messageBoxCallback;
  double messageInfoHideTime = 0;  ///< 0 for no limit.
  bool ingameMessageCanBeSkipped = false;
  bool shownFreeBonusItemMessage = false;

  bool busy = false;  ///< Docking.
  bool startingMulti = false;
  bool reloadGameLevelAFterDialogs = false;

  bool finishMissionVictory = false;
  bool finishMissionDraw = false;
  bool readyStartRevengeByLocalPlayer = false;
  double blinkMultiplayerFinishMissionRevange = 0;  ///< When the rematch text next flips; 0 while it is steady.
  bool multiplayerWarningWindowVisible = false;     ///< Even while the info line covers it.
  bool timeLimitBlinking = false;
  bool showMultiRacingScore = true;
  bool updateRacingScoreBkg = false;
  Vec3 racingScoreBkgInitPos, racingScoreBkgInitScale;

  std::vector<std::string> scrolledChatLines;
  std::vector<bool> scrolledChatLinesForTeamOnly;
  double lastChatScrollSpeedTime = 0;
  bool updateChatLines = false;
  Color chatTextColorNormal;
  double blinkMultiplayerShowChatButtonsTime = 0;
  int blinkMultiplayerShowChatButtonsCount = 0;
};
