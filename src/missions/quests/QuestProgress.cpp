// How far each quest line has come. The save field is "0", or groups of three values between commas:
// "line,quest,day" for progress, "rLine,count,0" for replays and "name,0,0" for a flag that is set.
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/project/Project.h"
#include "state/Player.h"

namespace {

// Ties a name in the save to its field. Reading and writing share the table, so a new flag needs
// just one entry here.
struct SavedFlag {
  std::string_view name;
  bool QuestProgress::*value;
};

// These names are stored in saves. If one were changed, the flag in older saves would no longer be
// recognised.
constexpr std::array kFlags{SavedFlag{"lockedPortugalParole", &QuestProgress::lockedPortugalParole},
                            SavedFlag{"lockedPortugalMarque", &QuestProgress::lockedPortugalMarque},
                            SavedFlag{"disabledBaseSiege", &QuestProgress::disabledBaseSiege},
                            SavedFlag{"addExtraBaseAsReward", &QuestProgress::addExtraBaseAsReward}};

/// A damaged group is skipped.
void ReadGroup(QuestProgress& progress, std::string_view head, std::optional<int> second, std::optional<int> third) {
  // Flags are matched first, before the test for a leading r, and their two numbers are ignored.
  // Being present is what sets them.
  if (const auto flag = std::ranges::find(kFlags, head, &SavedFlag::name); flag != kFlags.end()) {
    progress.*flag->value = true;
  } else if (head.starts_with('r')) {
    const std::optional<int> line = Str::ParseInt(head.substr(1));
    if (line && second) progress.replayedQuestsCount[*line] = *second;
  } else if (const std::optional<int> line = Str::ParseInt(head); line && second && third) {
    progress.solvedQuests[*line] = {*second, *third};
  }
}

}  // namespace

std::string SideQuestsManager::WriteProgress(const QuestProgress& progress) {
  std::vector<std::string> groups;
  for (const auto& [line, last] : progress.solvedQuests) {
    groups.push_back(fmt::format("{},{},{}", line, last.questUID, last.finishedDay));
  }
  for (const auto& [line, count] : progress.replayedQuestsCount) groups.push_back(fmt::format("r{},{},0", line, count));
  for (const SavedFlag& flag : kFlags) {
    if (progress.*flag.value) groups.push_back(fmt::format("{},0,0", flag.name));
  }
  return groups.empty() ? "0" : Str::Join(groups, ",");
}

QuestProgress SideQuestsManager::ReadProgress(std::string_view save) {
  QuestProgress progress;
  const std::vector<std::string> values = Str::Split(save, ',');
  // The test on i + 2 drops an incomplete group at the end. It also makes "0", a single value,
  // read as no progress.
  for (size_t i = 0; i + 2 < values.size(); i += 3) {
    ReadGroup(progress, values[i], Str::ParseInt(values[i + 1]), Str::ParseInt(values[i + 2]));
  }
  return progress;
}

void SideQuestsManager::ClearAllMembers() {
  Player::career.quests = {};
  showGiverTownOnMap = -1;
}

void SideQuestsManager::SetSolvedQuest(int questLineUID, int questUID, int day) {
  // Overwrites the line's earlier record. One entry per line is enough, as the quests of a line
  // are solved in order.
  solvedQuests[questLineUID] = {questUID, day};
  Player::RaiseChangesCounter();
}

void SideQuestsManager::SetSolvedQuest(const Quest* quest) {
  // A quest without a line has no key to be stored under and is ignored.
  if (quest && quest->parent) SetSolvedQuest(quest->parent->uid, quest->uid, Player::day);
}

bool SideQuestsManager::IsSolvedQuest(int questUID) { return IsSolvedQuest(project.FindItemByUID(questUID)); }

bool SideQuestsManager::IsSolvedQuest(const Quest* quest) {
  // An unknown quest counts as solved, so a requirement for one that left the project does not
  // block others for good.
  if (!quest || !quest->parent) return true;
  const auto record = solvedQuests.find(quest->parent->uid);
  if (record == solvedQuests.end()) return false;
  // Walks the line up to the quest solved last. With steps 10, 11, 12 and 11 recorded, 10 and 11
  // are solved, while 12 is not. The match is tested before the break, or 11 itself would count as
  // unsolved.
  for (const auto& step : quest->parent->childs) {
    if (step.get() == quest) return true;
    if (step->uid == record->second.questUID) break;
  }
  return false;
}

SideQuestsManager::Quest* SideQuestsManager::GetNextQuest(const Quest* afterQuest) {
  if (!afterQuest || !afterQuest->parent) return nullptr;
  const auto& steps = afterQuest->parent->childs;
  const int next = afterQuest->parent->Find(afterQuest) + 1;
  // The test for next > 0 refuses a quest that its parent does not find, where the sum would be 0
  // and wrongly give the first step.
  return next > 0 && next < std::ssize(steps) ? steps[next].get() : nullptr;
}

int SideQuestsManager::GetReplayedQuestsCount(int questLineUID) {
  // Looked up with find, as the index operator would add an entry that then goes into the save.
  const auto entry = replayedQuestsCount.find(questLineUID);
  return entry == replayedQuestsCount.end() ? 0 : entry->second;
}

void SideQuestsManager::IncreaseReplayedQuestsCount(int questLineUID) {
  // A negative count, which a save may hold, is raised to zero first.
  replayedQuestsCount[questLineUID] = std::max(GetReplayedQuestsCount(questLineUID), 0) + 1;
}

bool SideQuestsManager::CanReplaySideQuests(int questUID, int maxReplayCnt) {
  const Quest* last = project.FindItemByUID(questUID);
  // The null test must stay in front, because IsSolvedQuest answers true for null.
  return last && Player::IsInBaseOrTown() && IsSolvedQuest(last) &&
         GetReplayedQuestsCount(last->parent->uid) < maxReplayCnt;
}

void SideQuestsManager::Replay(int lastQuestUID, int maxReplayCnt, Object* button) {
  if (!CanReplaySideQuests(lastQuestUID, maxReplayCnt)) return;
  SetActive(button, false);
  const int line = project.FindItemByUID(lastQuestUID)->parent->uid;
  IncreaseReplayedQuestsCount(line);
  // Without its record the line starts again at its first quest, and with no waiting time. The
  // count is kept apart and survives this, which is what limits the replays. Both changes come
  // before the save.
  solvedQuests.erase(line);
  Player::SaveAfterSolvedQuest();
  RefreshIcons();
}
