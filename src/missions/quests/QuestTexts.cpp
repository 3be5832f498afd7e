// What the people of a quest say: texts filled in with its towns, goods and rewards, and the window that shows them.
#include <cstdlib>

#include "engine/render/Material.h"
#include "missions/quests/QuestProperties.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/Window_Quest.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/ShipData.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/treasure/TreasureIsland.h"

namespace {

using Quest = SideQuestsManager::Quest;

// Empty when the quest names no town. A negative number means the port where the player is now, so
// with the player in area 12, -1 gives the name of place 12. When the map has no such place, the
// remembered name serves.
std::string TownName(const Quest& quest, std::string_view propertyId, const std::string& cached) {
  const std::optional<int> town = OptionalInt(quest, propertyId);
  if (!town) return "";
  Location* place = Map::GetLocation(*town < 0 ? Player::area : *town);
  return place ? place->GetName() : cached;
}

/// Empty when the story goes on in any port.
std::string NextGiverTownName(const Quest& quest, const Quest& next) {
  // The remembered name comes from the present quest, since CacheQuestTownNames stores the next
  // giver's town there and not in the next quest.
  return next.IntValue(id_GiverTown) < 0 ? "" : TownName(next, id_GiverTown, quest.cachedNextGiverTownName);
}

// Leaves the old name alone when the town is missing, negative or not on the map. A negative town
// is not worth remembering, because it follows the player.
void RememberTown(const Quest& quest, std::string_view propertyId, std::string& cache) {
  const int town = OptionalInt(quest, propertyId).value_or(-1);
  if (Location* place = town < 0 ? nullptr : Map::GetLocation(town)) cache = place->GetName();
}

}  // namespace

// Fills a text's places by position: giver's town, target, next giver's town, good, amount, fee,
// reward. The texts rely on this order, so a new value belongs at the end. Values that do not
// apply are passed as empty strings.
std::string SideQuestsManager::GetQuestTextWithParams(const Quest* quest, std::string_view trl) {
  if (!quest) return "";
  const eQuestMissionType type = GetQuestType(*quest);
  // Relies on the order of the enum: a type added after dialogCustomChoices would be refused here,
  // and its texts would come out empty.
  if (type <= eQuestMissionType::none || type > eQuestMissionType::dialogCustomChoices) {
    Log::Error("Unknown type: {}", EnumName(type));
    return "";
  }

  const std::string giver = TownName(*quest, id_GiverTown, quest->cachedGiverTownName);
  const std::string target = TownName(*quest, id_TargetTown, quest->cachedTargetTownName);
  std::string nextGiver, good, amount, fee;
  if (const Quest* next = GetNextQuest(quest)) {
    nextGiver = NextGiverTownName(*quest, *next);
    // If the next giver waits in any port, the player is sent to where this quest ends: its
    // target, or the giver's town when it has none.
    if (nextGiver.empty()) nextGiver = target.empty() ? giver : target;
  }
  if (type == eQuestMissionType::transportCargoToTown) {
    good = Str::ToLower(Cargo::GetName(quest->EnumValue<eCargo>(id_CargoType)));
    amount = std::to_string(quest->IntValue(id_CargoAmount));
  }
  if (const auto gold = OptionalInt(*quest, id_StartTakeGold)) fee = std::to_string(*gold);
  return Trl::GetFormat(trl, giver, target, nextGiver, good, amount, fee, GetQuestRewardText(quest, false));
}

std::string SideQuestsManager::GetQuestRewardText(const Quest* quest, bool endL) {
  if (!quest) return "";
  std::vector<std::string> rewards;
  if (const auto gold = OptionalInt(*quest, id_RewardGold)) {
    // The sign is dropped, so -500 reads as 500. Widening comes first, because the lowest int has
    // no positive counterpart in its own type.
    rewards.push_back(Trl::GetFormat("tQuestRewardGoldFormat", std::abs(int64_t(*gold))));
  }
  if (const auto points = OptionalInt(*quest, id_RewardSkill)) {
    rewards.push_back(Trl::GetFormat("tQuestRewardSkillPointsFormat", *points));
  }
  if (const auto rubies = OptionalInt(*quest, id_RewardRuby)) {
    rewards.push_back(Trl::GetFormat("tQuestRewardRubyFormat", *rubies));
  }
  if (quest->HaveValue(id_RewardTreasureMap)) rewards.push_back(Trl::Get("tQuestRewardTreasureMapFormat"));
  for (const int typeID : quest->IntValues(id_RewardBlueprint)) {
    rewards.push_back(Trl::GetFormat("tQuestRewardBlueprintFormat", Str::ToLower(ShipData::GetTypeName(typeID))));
  }
  for (const int typeID : quest->IntValues(id_RewardShip)) {
    rewards.push_back(Trl::GetFormat("tQuestRewardShipFormat", Str::ToLower(ShipData::GetTypeName(typeID))));
  }
  // One reward to a line for a list, or commas for use inside a sentence.
  return Str::Join(rewards, endL ? "\n" : ", ");
}

// Keeps the names in the quest, which belongs to the static project, so that its texts can still
// name the towns in a scene whose map lacks them.
void SideQuestsManager::CacheQuestTownNames(Quest& quest) {
  RememberTown(quest, id_GiverTown, quest.cachedGiverTownName);
  RememberTown(quest, id_TargetTown, quest.cachedTargetTownName);
  if (const Quest* next = GetNextQuest(&quest)) RememberTown(*next, id_GiverTown, quest.cachedNextGiverTownName);
}

std::string SideQuestsManager::Dialog(const Quest& quest, std::string_view propertyId) {
  // The property holds a text key, not the text. Callers take an empty result as nothing to say.
  const std::string key = quest.StringValue(propertyId);
  return key.empty() ? "" : GetQuestTextWithParams(&quest, key);
}

Window_Quest* SideQuestsManager::FindWindow() {
  if (TreasureIsland::instance) return TreasureIsland::instance->windowQuest;
  return Mission_UI::inst ? Mission_UI::inst->windowQuest.get() : nullptr;
}

void SideQuestsManager::Say(const Quest& quest, const std::string& text, const Buttons& buttons, Answer answer) {
  Window_Quest* window = FindWindow();
  // Without a window the text is dropped and the answer never called, so nothing essential may
  // depend on the answer alone.
  if (!window) return;
  // One id serves both name and portrait: "pedro" gives tQuestCharName_pedro and
  // Quests/icon_pedro. The window uses them only when the text does not mark its own speakers.
  const std::string giver = quest.StringValue(id_GiverCharacter);
  window->ShowText(text, buttons.choices, Trl::Get("tQuestCharName_" + giver), Material::Load("Quests/icon_" + giver),
                   buttons.yesno, buttons.resign, std::move(answer));
}

void SideQuestsManager::Say(const Quest& quest, const std::string& text, Answer answer) {
  Say(quest, text, Buttons{}, std::move(answer));
}
