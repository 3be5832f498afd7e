// The quest writer's tools: a panel that jumps to any quest, and a project fetched from a server of his own.
#include "engine/services/HttpRequest.h"
#include "engine/services/Settings.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/project/Project.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

namespace {

/// Longer than any quest's waiting time.
constexpr int kDaysBack = 100;

// Never negative: day 130 becomes 30, while day 40 becomes 0.
int LongBefore(int day) { return std::max(day, kDaysBack) - kDaysBack; }

/// The job may be a quest that the change has overtaken.
void AfterProgressChanged() {
  // Cleared first, so that the portraits and the save below see a player without the old job.
  Player::job.Clear();
  if (SideQuestsManager::instance) SideQuestsManager::instance->FillEnabledQuestsIcons();
  Player::RaiseChangesCounter();
  if (Player::IsInBaseOrTown()) Player::SaveAfterSolvedQuest();
}

}  // namespace

// Fetches the quests and then their English texts, one after the other. If the quests fail to
// arrive, the built-in project is loaded and the tester told; if only the texts fail, the quests
// stay and the present texts remain in use.
Task SideQuestsManager::InitFromTestWWW() {
  // File names are appended directly, so the setting has to end with its own separator.
  const std::string testWWWPath = Settings::Get("test_quests_url");
  const HttpRequest quests = HttpRequest::Get(testWWWPath + "Quests.xml");
  co_await quests.Done();
  if (!quests.Succeeded()) {
    Init();
    FillEnabledQuestsIcons();
    Mission_UI::MessageBoxNoTranslate("Failed to load test quests from server.\nQuests from apk will be used instead.");
    co_return;
  }
  // Set only after the fallback above, since Init does nothing once this is true. It also spares
  // later scenes another download.
  initialized = true;
  const std::string& reply = quests.Body();
  // Some editors put a byte-order mark first.
  if (project.LoadText(reply.starts_with('<') ? reply : Str::Slice(reply, 1))) {
    Log::Info("Quests.xml loaded from {}", testWWWPath);
  } else {
    Log::Error("Failed to load quests\n{}", reply);
  }

  const HttpRequest texts = HttpRequest::Get(testWWWPath + "locEN.txt");
  co_await texts.Done();
  if (!texts.Succeeded()) co_return;
  Log::Info("locEN.txt loaded from {}", testWWWPath);
  Trl::SetLanguageFromText(texts.Body(), false, false);
}

// Builds one row per quest. A click on a row makes that quest the next of its line, by marking the
// one before it as solved. In a line with uid 7 and quests 12 and 15, the first row sends -7,
// which starts the line over, and the second sends 12.
void SideQuestsManager::FillTestSetSolvedQuests() {
  Object& pattern = *testSettingsFirstQuestItem;
  // The gap between the two placed items sets the spacing, so the layout can be changed in the
  // scene alone.
  const Vec3 step = testSettingsNextQuestItem->LocalPosition() - pattern.LocalPosition();
  Vec3 position = pattern.LocalPosition();
  for (const auto& line : project.root->childs) {
    int lastSolved = -line->uid;
    for (const auto& quest : line->childs) {
      Object* row = pattern.Clone(pattern.Parent());
      row->SetLocalPosition(position);
      UI::SetText(row, quest->name);
      // Captures the value of this moment, before the next line moves on to the present quest.
      UI::OnClick(row, [lastSolved] { OnTestSetSolvedQuestUID(lastSolved); });
      lastSolved = quest->uid;
      position += step;
    }
  }
  pattern.SetActive(false);
  testSettingsNextQuestItem->SetActive(false);
  UI::ContentsChanged(testSettingsScroll);
  SetActive(testSettingsWindow, false);
}

void SideQuestsManager::TestResetAllSolvedQuests() {
  ClearAllMembers();
  AfterProgressChanged();
}

void SideQuestsManager::TestSolveActiveSideQuest() {
  if (instance) SolveActiveQuest();
}

void SideQuestsManager::OnTestShowSolvedQuests() {
  std::string list = "Last solved quests:\n";
  for (auto& [line, last] : solvedQuests) {
    // Changes the real progress, not just the list: a quest finished on day 130 now counts as
    // finished on day 30. Quests that the project no longer knows are moved back too, but not
    // listed.
    last.finishedDay = LongBefore(last.finishedDay);
    if (const Quest* quest = project.FindItemByUID(last.questUID)) {
      list += fmt::format("{} - {} [{}]\n", quest->parent->name, quest->name, quest->uid);
    }
  }
  Mission_UI::MessageBoxNoTranslate(list);
  RefreshIcons();
}

void SideQuestsManager::OnTestSetSolvedQuestUID(int questUID) {
  if (questUID < 0) {
    // The replay count goes as well, so the line stands as if it had never been played.
    solvedQuests.erase(-questUID);
    replayedQuestsCount.erase(-questUID);
    AfterProgressChanged();
    return Mission_UI::MessageBoxNoTranslate("Done.\nQuests will start from begin.");
  }
  const Quest* quest = project.FindItemByUID(questUID);
  if (!quest) return Mission_UI::MessageBoxNoTranslate(fmt::format("Not found quest with uid {}", questUID));
  // Dated far back, so that the next quest need not wait.
  SetSolvedQuest(quest->parent->uid, questUID, LongBefore(Player::day));
  AfterProgressChanged();
  if (const Quest* next = GetNextQuest(quest)) {
    Mission_UI::MessageBoxNoTranslate(fmt::format("Done.\nNext quest changed to: {} [{}]", next->name, next->uid));
  }
}
