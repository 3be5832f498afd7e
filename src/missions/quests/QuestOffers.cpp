// Which quests are on offer, and what follows from a click on a giver's portrait.
#include <utility>

#include "engine/render/Renderer.h"
#include "missions/jobs/Job.h"
#include "missions/quests/QuestProperties.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/Window_Quest.h"
#include "missions/quests/project/Project.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

using Quest = SideQuestsManager::Quest;

constexpr int kBrazilChart = 12;
// Tried in this order, so the nearest ring with a free spot wins.
constexpr std::array kFreeSpotMiles{150, 250, 350};
constexpr int kAnySpotMiles = 1000;

// Null for an unknown place as well as for one that is not yet charted, so callers need a single
// test.
Location* ChartedPlace(int area) {
  Location* place = Map::GetLocation(area);
  return place && place->IsCharted() ? place : nullptr;
}

void PointOutOnMap(int area) {
  if (Location* place = ChartedPlace(area)) Map::CenterOnLocationAfterOpen(place, true);
}

bool HasText(const Quest& quest, std::string_view propertyId) { return !quest.StringValue(propertyId).empty(); }

// A negative giver town means that the quest is given wherever the player is.
bool IsGivenHere(const Quest& quest) {
  const int town = quest.IntValue(id_GiverTown);
  return town < 0 || town == Player::area;
}

// A missing target and a negative one are treated alike: the player's own area stands in.
int TargetOrHere(const Quest& quest) {
  const int town = OptionalInt(quest, id_TargetTown).value_or(-1);
  return town < 0 ? Player::area : town;
}

/// Null when the line is finished.
Quest* NextOfLine(const Quest& line) {
  // The caller must pass a line with at least one quest, as front() is used here. A line without a
  // record begins with its first quest.
  const auto record = SideQuestsManager::solvedQuests.find(line.uid);
  if (record == SideQuestsManager::solvedQuests.end()) return line.childs.front().get();
  // The record names just the quest solved last, so the offer is the one after it. After the last
  // quest GetNextQuest gives null.
  for (const auto& quest : line.childs) {
    if (quest->uid == record->second.questUID) return SideQuestsManager::GetNextQuest(quest.get());
  }
  Log::Error("Quest UID {} removed - starting over", record->second.questUID);
  return line.childs.front().get();
}

// The one exception to the task order: technicalRequiredBrasilMap is also met by a player whose
// furthest chart is 12 or more, whatever his task.
bool IsStoryFarEnough(const Quest& quest) {
  const auto required = quest.EnumValue<eTask>(id_RequiredTask);
  return Player::task >= required || (required == eTask::technicalRequiredBrasilMap && Player::maxMap >= kBrazilChart);
}

// The delay runs from the day the line's previous quest was finished. Finished on day 40 with a
// delay of 5, the next is offered from day 45. The sum is made in 64 bits so that a huge delay
// cannot overflow. A line without a record has no wait.
bool IsWaitOver(const Quest& quest) {
  const auto record = SideQuestsManager::solvedQuests.find(quest.parent->uid);
  return record == SideQuestsManager::solvedQuests.end() ||
         Player::day >= int64_t(record->second.finishedDay) + quest.IntValue(id_DelayDays);
}

// Zero or less means that no other quest is required.
bool IsRequiredQuestSolved(const Quest& quest) {
  const int required = quest.IntValue(id_RequiredQuest);
  return required <= 0 || SideQuestsManager::IsSolvedQuest(required);
}

// Away from the giver's town a quest is offered only if it has a recall text to show and the town
// is on the chart, since Recall then points the player there.
bool IsGiverWithinReach(const Quest& quest) {
  return IsGivenHere(quest) || (HasText(quest, id_OtherTownRecall) && ChartedPlace(quest.IntValue(id_GiverTown)));
}

// A quest without a target passes. An uncharted target normally holds the quest back, so that
// nobody is sent to a port he cannot find.
bool IsTargetWithinReach(const Quest& quest) {
  const int town = OptionalInt(quest, id_TargetTown).value_or(-1);
  if (town < 0 || ChartedPlace(town)) return true;
  // Such a port is found only through a quest.
  const Location* place = Map::GetLocation(town);
  return place && place->hiddenTown && place->minTask == eTask::unavailable;
}

void ShowPortrait(Object& slot, const Quest& quest) {
  const std::string path = "Quests/icon_small_" + quest.StringValue(id_GiverCharacter);
  if (auto portrait = Material::Load(path)) {
    slot.Require<Renderer>().SetMaterial(std::move(portrait));
  } else {
    // The slot is still shown below, with the material it had before.
    Log::Error("Not found quest icon material {}", path);
  }
  slot.SetActive(true);
}

std::vector<int> SpotsAround(int area) {
  for (const int miles : kFreeSpotMiles) {
    std::vector<int> spots = Map::GetFreeMissionLocationAround(area, miles);
    if (!spots.empty()) return spots;
  }
  // With every ring full, the last resort asks for all mission spots, not just the free ones. The
  // list can still be empty, which GenerateActiveQuestArea handles.
  return Map::GetMissionLocationAround(area, kAnySpotMiles);
}

/// Nobody can storm his own town, or one of the nation that he serves. He hears of it after his orders.
void TurnAgainst(int town) {
  Location* place = Map::GetLocation(town);
  std::vector<std::string> news;
  if (Player::IsConqueredTown(town)) {
    Player::RemoveTown(town);
    if (place) place->RestoreOriginalParty();
    news.push_back(Trl::GetFormat("tQuestTownGivenUp", Map::GetLocationName(town)));
  }
  // The party is read after the restoration above. A conquered town that falls back to the home
  // nation therefore costs the player his letter too, and both pieces of news go into one message.
  if (place && place->party == Player::homeParty) {
    // The nation's name is taken before SetHomeParty replaces it.
    news.push_back(Trl::GetFormat("tQuestLetterVoid", Party::GetName(Player::homeParty)));
    Player::SetHomeParty(eParty::freelancer);
  }
  if (!news.empty()) Mission_UI::MessageBoxNoTranslate(Str::Join(news, "\n\n"), false, nullptr, true);
}

/// Shown on a portrait until its quest has been heard.
Object* FindMark(const std::vector<Ref<Object>>& portraits, size_t slot) {
  return slot < portraits.size() && portraits[slot] ? portraits[slot]->Find("Unheard") : nullptr;
}

void PayFee(const Quest& quest) {
  if (const auto fee = OptionalInt(quest, id_StartTakeGold)) Player::AddGold(-*fee);
}

}  // namespace

// Each line adds one quest at most. The pointers belong to the project and are not owned by the
// list.
std::vector<Quest*> SideQuestsManager::GetEnabledQuests() {
  std::vector<Quest*> offers;
  for (const auto& line : project.root->childs) {
    Quest* quest = line->childs.empty() ? nullptr : NextOfLine(*line);
    if (quest && IsStoryFarEnough(*quest) && IsWaitOver(*quest) && IsRequiredQuestSolved(*quest) &&
        IsGiverWithinReach(*quest) && IsTargetWithinReach(*quest)) {
      offers.push_back(quest);
    }
  }
  return offers;
}

void SideQuestsManager::FillEnabledQuestsIcons() {
  // By its quest, as the portrait may move up.
  std::vector<const Quest*> heard;
  // A hidden mark means heard. This must be read before the lists are cleared, because slots and
  // quests are matched by index.
  for (size_t i = 0; i < enabledQuests.size(); ++i) {
    const Object* mark = FindMark(questIngameIcons, i);
    if (mark && !mark->IsActiveSelf()) heard.push_back(enabledQuests[i]);
  }
  // Just one of the two lists is filled. During a mission enabledQuests stays empty, so the loop
  // below hides every portrait.
  enabledQuests.clear();
  enabledQuestsInMission.clear();
  (Player::IsInBaseOrTown() ? enabledQuests : enabledQuestsInMission) = GetEnabledQuests();
  for (size_t i = 0; i < questIngameIcons.size(); ++i) {
    Object* slot = questIngameIcons[i];
    if (i >= enabledQuests.size()) {
      SetActive(slot, false);
      continue;
    }
    SetActive(FindMark(questIngameIcons, i), std::ranges::count(heard, enabledQuests[i]) == 0);
    // With a quest under way just its own slot is refreshed, and the others keep the state they
    // had.
    if (slot && (!activeQuest || activeQuest == enabledQuests[i])) ShowPortrait(*slot, *enabledQuests[i]);
  }
}

bool SideQuestsManager::IsEnabledQuestsGiverTown(int area) {
  // A negative area is refused because quests given anywhere have a negative giver town and would
  // match it.
  if (!instance || area < 0) return false;
  return std::ranges::any_of(Player::IsInBaseOrTown() ? instance->enabledQuests : instance->enabledQuestsInMission,
                             [&](const Quest* quest) { return quest->IntValue(id_GiverTown) == area; });
}

void SideQuestsManager::OnClickSideQuest(int iconIdx) {
  const bool isOffer = iconIdx >= 0 && iconIdx < std::ssize(enabledQuests);
  // With a quest under way, every portrait tells of that one.
  if (isOffer && (!activeQuest || activeQuest == enabledQuests[iconIdx])) {
    SetActive(FindMark(questIngameIcons, size_t(iconIdx)), false);
  }
  // This does not look at the index, so the briefing opens even for a slot that holds no offer.
  if (activeQuest) {
    showGiverTownOnMap = -1;
    currWindowQuest = activeQuest;
    ShowBriefing(*activeQuest);
  } else if (isOffer) {
    currWindowQuest = enabledQuests[iconIdx];
    IsGivenHere(*currWindowQuest) ? Offer(*currWindowQuest) : Recall(*currWindowQuest);
  }
}

void SideQuestsManager::Offer(Quest& quest) {
  const eQuestMissionType type = GetQuestType(quest);
  showGiverTownOnMap = -1;
  // Set before the early return below, because WindowQuestResultCallback decides by it what an
  // answer means.
  currWindowQuestType = IsDialogQuest(type) ? ShowWindowQuestType::takeDialogOnly : ShowWindowQuestType::takeQuestion;
  // With nothing to say, the quest is taken at once as if the player had said yes.
  if (!HasText(quest, id_StartDialog)) return WindowQuestResultCallback(1);

  // A plain talk gets yes and no only if one of the answers leads to a further text. Otherwise
  // there is nothing to decide.
  Buttons buttons{.yesno =
                      !IsDialogQuest(type) || HasText(quest, id_BriefingDialog) || HasText(quest, id_RefusedDialog)};
  if (IsDialogQuest(type)) PointOutOnMap(OptionalInt(quest, id_TargetTown).value_or(-1));
  const bool asksToChoose = type == eQuestMissionType::dialogCustomChoices;
  if (asksToChoose) {
    for (const std::string& key : quest.StringValues(id_CustomChoice)) {
      buttons.choices.push_back(GetQuestTextWithParams(&quest, key));
    }
  }
  std::string text = Dialog(quest, id_StartDialog);
  // Each warning wraps the text built so far, so several can follow one another.
  const auto warn = [&](const std::string& warning) {
    text = Window_Quest::WithNarrator(text, quest.StringValue(id_GiverCharacter), warning);
  };
  if (!IsDialogQuest(type) && Player::job.Has()) warn(Trl::Get("tQuestReplacesJob"));
  if (quest.HaveValue(id_RewardTreasureMap) && Player::HaveTreasureMap()) warn(Trl::Get("tQuestReplacesMap"));
  const int fee = OptionalInt(quest, id_StartTakeGold).value_or(0), gold = Player::GetGold();
  // A fee of 300 with 200 in the purse brings the warning, and with exactly 300 it does not. The
  // quest can be accepted either way.
  if (fee > gold) warn(Trl::GetFormat("tQuestEmptiesPurse", gold, fee));
  // The answer comes later, when the manager may be gone, so the callback holds a Ref and tests
  // it.
  Say(quest, text, buttons, [self = Ref<SideQuestsManager>(this), asksToChoose](int answer) {
    if (self)
      asksToChoose ? self->WindowQuestCustomChoicesResultCallback(answer) : self->WindowQuestResultCallback(answer);
  });
}

void SideQuestsManager::Recall(Quest& quest) {
  // With this window type no answer can take the quest. WindowQuestResultCallback then merely
  // refreshes the icons and, on 0, shows a refusal text if there is one.
  currWindowQuestType = ShowWindowQuestType::otherTownRecall;
  showGiverTownOnMap = quest.IntValue(id_GiverTown);
  PointOutOnMap(showGiverTownOnMap);
  Say(quest, Dialog(quest, id_OtherTownRecall), [self = Ref<SideQuestsManager>(this)](int answer) {
    if (self) self->WindowQuestResultCallback(answer);
  });
}

void SideQuestsManager::ShowBriefing(const Quest& quest) {
  currWindowQuestType = ShowWindowQuestType::activeQuestBriefing;
  // Description stands in when the quest has no briefing of its own.
  std::string text = Dialog(quest, HasText(quest, id_BriefingDialog) ? id_BriefingDialog : id_Description);
  const bool isErrand = !IsDialogQuest(GetQuestType(quest));
  if (isErrand) text += "\n\n" + Trl::Get("tQuestOthersWait");
  Say(quest, text, Buttons{.resign = isErrand}, WindowQuestBriefiengCallback);
}

void SideQuestsManager::WindowQuestBriefiengCallback(int ret) {
  // Zero is the resignation, and any other answer leaves the quest running.
  if (ret != 0) return;
  Player::job.Clear();
  RefreshIcons();
}

void SideQuestsManager::WindowQuestResultCallback(int ret) {
  // Both fields are emptied before anything else happens, as the steps below may open a new window
  // that sets them again. A second call for the same window finds null and does nothing.
  Quest* quest = std::exchange(currWindowQuest, nullptr);
  const ShowWindowQuestType window = std::exchange(currWindowQuestType, ShowWindowQuestType::none);
  if (!quest) return;

  const bool isDialog = window == ShowWindowQuestType::takeDialogOnly;
  // Take runs only for a yes to a real task. If it fails, nothing is paid and no briefing follows.
  const bool taken = ret > 0 && (isDialog || (window == ShowWindowQuestType::takeQuestion && Take(*quest)));
  if (taken) PayFee(*quest);
  // A talk is finished by being heard. It is completed before the icons are filled, so that the
  // line's next quest can appear at once.
  if (taken && isDialog) Complete(*quest);
  FillEnabledQuestsIcons();

  if (taken && HasText(*quest, id_BriefingDialog)) {
    // A negative answer reaches neither branch, and so does a yes that Take turned down.
    ShowBriefing(*quest);
  } else if (ret == 0 && HasText(*quest, id_RefusedDialog)) {
    currWindowQuestType = ShowWindowQuestType::takeRefused;
    Say(*quest, Dialog(*quest, id_RefusedDialog));
  }
}

void SideQuestsManager::WindowQuestCustomChoicesResultCallback(int idx) {
  // Kept here because the next call empties currWindowQuest.
  const Quest* quest = currWindowQuest;
  if (!quest) return;
  // Whatever the choice, the quest counts as accepted. The index only picks the reply, and a
  // choice without a reply of its own ends silently.
  WindowQuestResultCallback(1);
  const std::vector<std::string> replies = quest->StringValues(id_AfterChoiceDialog);
  if (idx >= 0 && idx < std::ssize(replies)) Say(*quest, GetQuestTextWithParams(quest, replies[idx]));
}

bool SideQuestsManager::Take(Quest& quest) {
  const eQuestMissionType type = GetQuestType(quest);
  std::optional<PairTownTreasureIsland> treasure;
  // The island is sought before anything is changed, so a failed search leaves no half-taken quest
  // behind.
  if (type == eQuestMissionType::findTreasure) {
    treasure = Map::SelectClosestTreasureIsland(TargetOrHere(quest));
    if (!treasure) return false;
  }
  // GenerateActiveQuestArea reads this field and would return 0 if it were still null.
  activeQuest = &quest;
  CacheQuestTownNames(quest);
  if (treasure) {
    Player::job.ActivateSideQuest(treasure->townId, treasure->treasureIslandId);
  } else {
    Player::job.ActivateSideQuest(GenerateActiveQuestArea(), -1);
  }
  if (type == eQuestMissionType::attackTown) TurnAgainst(quest.IntValue(id_TargetTown));
  return true;
}

int SideQuestsManager::GenerateActiveQuestArea() {
  if (!activeQuest) return 0;
  // A quest that takes place in a town needs no spot at sea, so the town itself is the area.
  if (IsQuestAtTown(GetQuestType(*activeQuest))) return activeQuest->IntValue(id_TargetTown);
  const std::vector<int> spots = SpotsAround(TargetOrHere(*activeQuest));
  // The day seeds the choice, so the same list of spots on the same day gives the same one. Zero
  // stands for no spot found.
  return spots.empty() ? 0 : spots[RandomStream(Player::day).Range(0, int(spots.size()))];
}
