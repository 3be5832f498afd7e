#pragma once

#include "state/Player.h"

class Window_Quest;
enum class eAI;
enum class eCustomAction;
enum class eParty;
enum class eQuestMissionType;
namespace TMGquest {
class Project;
class ProjectItem;
}  // namespace TMGquest

enum class ShowWindowQuestType {
  none,
  otherTownRecall,
  takeQuestion,
  takeDialogOnly,
  activeQuestBriefing,
  takeRefused
};

/// Plays the side quests. Each quest line offers its next quest through a portrait on the port's HUD; a quest that is
/// taken becomes the player's job until it is solved, failed or given up. The sea and the treasure island each have a
/// manager, so whatever outlives a scene is static. Progress is saved; the active quest is not.
class SideQuestsManager : public Component {
public:
  using Quest = TMGquest::ProjectItem;

  /// The last quests of the two lines that can be played again, and how often.
  static constexpr int quests1LastQuestUID = 59;
  static constexpr int maxReplyQuest1Count = 3;
  static constexpr int quests2LastQuestUID = 100;
  static constexpr int maxReplyQuest2Count = 1;

  static inline Ref<SideQuestsManager> instance;
  static inline bool initialized = false;
  static TMGquest::Project project;

  // The career's, which says what they mean.

  static inline Quest*& activeQuest = Player::career.business.activeQuest;
  static inline auto& solvedQuests = Player::career.quests.solvedQuests;
  static inline auto& replayedQuestsCount = Player::career.quests.replayedQuestsCount;
  static inline bool& lockedPortugalParole = Player::career.quests.lockedPortugalParole;
  static inline bool& lockedPortugalMarque = Player::career.quests.lockedPortugalMarque;
  static inline bool& disabledBaseSiege = Player::career.quests.disabledBaseSiege;
  static inline int& showGiverTownOnMap = Player::career.business.showGiverTownOnMap;
  static inline bool& addExtraBaseAsReward = Player::career.quests.addExtraBaseAsReward;

  /// For quest writers: the panel, and a project that comes from the folder at the setting `test_quests_url`.
  static inline bool testSettings = false;
  static inline bool testFromWWW = false;
  static inline bool testFromFiles = false;

  std::vector<Ref<Object>> questIngameIcons;
  Ref<Object> settingsReplaySideQuests1Button, settingsReplaySideQuests2Button;
  Ref<Object> testSettingsGroup, testSettingsWindow, testSettingsScroll;
  /// The pattern of the panel's rows, and a marker one row further down.
  Ref<Object> testSettingsFirstQuestItem, testSettingsNextQuestItem;

  // ---- Start-up (SideQuestsManager.cpp) ----

  /// Loads the project, once.
  static void Init();
  void InitInstance() { instance = this; }

  // ---- Progress, the save field and replays (QuestProgress.cpp) ----

  static std::string GetSaveString() { return WriteProgress(Player::career.quests); }
  static std::string WriteProgress(const QuestProgress& progress);
  static QuestProgress ReadProgress(std::string_view save);
  static void LoadFromString(std::string_view save) { Player::career.quests = ReadProgress(save); }
  static void ClearAllMembers();
  static bool IsLockedPortugalParole() { return instance && lockedPortugalParole; }
  static bool IsLockedPortugalMarque() { return instance && lockedPortugalMarque; }
  static bool IsDisabledBaseSiege() { return instance && disabledBaseSiege; }

  static void SetSolvedQuest(int questLineUID, int questUID, int day);
  static void SetSolvedQuest(const Quest* quest);
  /// An unknown quest counts as solved, so that taking one out of the project blocks no other.
  static bool IsSolvedQuest(int questUID);
  static bool IsSolvedQuest(const Quest* quest);
  static Quest* GetNextQuest(const Quest* afterQuest);

  static int GetReplayedQuestsCount(int questLineUID);
  static void IncreaseReplayedQuestsCount(int questLineUID);
  static bool CanReplaySideQuests(int questUID, int maxReplayCnt);
  void OnReplaySideQuests1() { Replay(quests1LastQuestUID, maxReplyQuest1Count, settingsReplaySideQuests1Button); }
  void OnReplaySideQuests2() { Replay(quests2LastQuestUID, maxReplyQuest2Count, settingsReplaySideQuests2Button); }

  // ---- Offers (QuestOffers.cpp) ----

  /// At most one to a line.
  static std::vector<Quest*> GetEnabledQuests();
  void FillEnabledQuestsIcons();
  void OnClickSideQuest(int iconIdx);
  void WindowQuestResultCallback(int ret);
  void WindowQuestCustomChoicesResultCallback(int idx);
  static void WindowQuestBriefiengCallback(int ret);
  static int GenerateActiveQuestArea();
  static bool IsEnabledQuestsGiverTown(int area);
  static int GetShowGiverTownOnMap() { return instance ? showGiverTownOnMap : -1; }

  // ---- Texts (QuestTexts.cpp) ----

  static std::string GetQuestTextWithParams(const Quest* quest, std::string_view trl);
  static std::string GetQuestRewardText(const Quest* quest, bool endL);
  static void CacheQuestTownNames(Quest& quest);

  // ---- Endings (QuestResults.cpp) ----

  static void SolveActiveQuest();
  /// `failedDialogId` names the property with the text, when it is not the usual one.
  static void FailActiveQuest(bool showFailedDialog = true, std::string_view failedDialogId = {});
  static void AddQuestRewards(const Quest& quest);
  static void ExecuteFinishedCustomActions(const Quest& quest);
  static bool IsSelectingExtraBaseAsReward() { return instance && addExtraBaseAsReward; }
  static void OnSelectedExtraBaseAsReward(int area);

  // ---- The active quest, as the rest of the game sees it (ActiveQuest.cpp). Without one: false, 0 or nothing. ----

  static eQuestMissionType GetQuestType(const Quest& quest);
  static bool IsQuestAtTown(eQuestMissionType type);
  static bool IsQuestAtMission(eQuestMissionType type) { return !IsQuestAtTown(type); }

  static eQuestMissionType ActiveQuestJob_QuestType();
  static bool ActiveQuestJob_IsOnMission();
  static bool ActiveQuestJob_IsMissionCapture();
  static bool ActiveQuestJob_IsMissionEscort();
  static bool ActiveQuestJob_IsMissionSailToTown();
  static bool ActiveQuestJob_IsMissionSailToTown(int area);
  static bool ActiveQuestJob_IsMissionAttackTown();
  static bool ActiveQuestJob_IsMissionAttackTown(int area);
  static bool ActiveQuestJob_IsMissionFindTreasure();
  static std::string ActiveQuestJob_DescriptionText();
  static std::string ActiveQuestJob_LocationText() { return ActiveQuestJob_DescriptionText(); }

  /// On arrival somewhere. The quest speaks for itself, so the job's message is always empty.
  static std::string ActiveQuestJob_Check();
  static void ActiveQuestJob_Clear() { activeQuest = nullptr; }
  /// These three answer true when the quest shows a dialog in place of the usual window.
  static bool ActiveQuestJob_OnVictory();
  static bool ActiveQuestJob_OnDefeat();
  static bool ActiveQuestJob_FailedTreasureOnIsland();
  static void ActiveQuestJob_FoundTreasureOnIsland();
  static int ActiveQuestJob_GetMissionFindTreasureDifficulty();
  static int ActiveQuestJob_GetRandomSeedFromQuest();

  static std::vector<int> ActiveQuestJob_GetMissionEnemyShips(int wave);
  static int ActiveQuestJob_GetMissionEnemyShipsWavesCount();
  static bool ActiveQuestJob_IsOneShipRemainingForNextWave();
  /// Dialog 0 opens the fight, and dialog n announces wave n.
  static std::string ActiveQuestJob_GetIntermediateDialog(int num);
  static void ActiveQuestJob_ShowIntermediateDialog(int num);
  static eParty ActiveQuestJob_GetMissionEnemyParty();
  static eAI ActiveQuestJob_GetMissionEnemyAIBehaviour();
  /// -1 when every ship must be taken.
  static int ActiveQuestJob_GetMinimumCaptureShipCount();
  /// The names are text keys.
  static std::vector<int> ActiveQuestJob_GetEscortedShips();
  static std::vector<std::string> ActiveQuestJob_GetEscortedShipsNames();
  static eParty ActiveQuestJob_GetEscortedParty();
  static std::vector<int> ActiveQuestJob_GetRescueShips();
  static std::vector<std::string> ActiveQuestJob_GetRescueShipsNames();
  static eParty ActiveQuestJob_GetRescueParty();

  // ---- The quest writer's panel (QuestTesting.cpp) ----

  static void TestResetAllSolvedQuests();
  static void TestSolveActiveSideQuest();
  /// Also lets every waiting time run out.
  static void OnTestShowSolvedQuests();
  /// Makes this the last solved quest of its line; minus a line's uid starts that line over.
  static void OnTestSetSolvedQuestUID(int questUID);

private:
  using Answer = std::function<void(int)>;
  struct Buttons {
    bool yesno = false;
    bool resign = false;
    std::vector<std::string> choices;
  };

  void OnCreated() override { InitInstance(); }
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  void OnDestroyed() override;

  Task StartYielded();
  Task InitFromTestWWW();
  void FillTestSetSolvedQuests();
  void PrepareFight();
  static void RefreshIcons();
  static void Replay(int lastQuestUID, int maxReplayCnt, Object* button);

  void Offer(Quest& quest);
  void Recall(Quest& quest);
  void ShowBriefing(const Quest& quest);
  /// False when the quest cannot be set up.
  static bool Take(Quest& quest);
  static void Complete(const Quest& quest);

  static Window_Quest* FindWindow();
  /// The quest's giver says a finished text.
  static void Say(const Quest& quest, const std::string& text, const Buttons& buttons, Answer answer = nullptr);
  static void Say(const Quest& quest, const std::string& text, Answer answer = nullptr);
  /// The filled-in text of one of the quest's dialog properties; empty when it has none.
  static std::string Dialog(const Quest& quest, std::string_view propertyId);
  static void WindowQuestRestartMissionCallback(int ret);
  static void SolveQuestMessageCallback(int ret) { WindowQuestRestartMissionCallback(ret); }
  static Task RestartMission();

  /// What is on offer; the first is used in port and the second everywhere else.
  std::vector<Quest*> enabledQuests, enabledQuestsInMission;
  Quest* currWindowQuest = nullptr;
  ShowWindowQuestType currWindowQuestType = ShowWindowQuestType::none;
  bool startMissionIntermediateDialog = false;
};
