// Proves that all that a quest names exists, and that a player can come to every quest and finish it.
#include "Checks.h"
#include "engine/render/Material.h"
#include "missions/quests/QuestProperties.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/Window_Quest.h"
#include "missions/quests/project/Project.h"
#include "ships/eAI.h"
#include "state/cargo/eCargo.h"
#include "state/factions/eParty.h"
#include "state/fleet/ShipData.h"
#include "state/story/eTask.h"
#include "ui/text/Trl.h"

namespace {

using Quests = SideQuestsManager;
using Quest = Quests::Quest;
using Kind = eQuestMissionType;

// CheckPresent demands these of each quest, whatever its type. Together with the four lists below
// they are also the ids that CheckSpelling knows, so a new property must join one of the five.
constexpr std::array kAlwaysRead{id_MissionType,    id_RequiredTask,   id_RequiredQuest,   id_DelayDays,
                                 id_GiverCharacter, id_GiverTown,      id_OtherTownRecall, id_StartDialog,
                                 id_RefusedDialog,  id_BriefingDialog, id_Description,     id_FinishedDialog,
                                 id_FailedDialog};
// The values of these are text keys, and CheckWhatItNames looks up each that is not empty.
constexpr std::array kTexts{id_OtherTownRecall,     id_StartDialog,    id_RefusedDialog,      id_BriefingDialog,
                            id_Description,         id_FinishedDialog, id_IntermediateDialog, id_FailedDialog,
                            id_FailedDialogNoCargo, id_CustomChoice,   id_AfterChoiceDialog,  id_EscortedShipName,
                            id_RescueShipName};
constexpr std::array kShips{id_TargetShip, id_EscortedShip, id_RescueShip, id_RewardShip, id_RewardBlueprint};
// The values are area numbers. A negative one stands for no town, and CheckTowns passes over it.
constexpr std::array kTowns{id_GiverTown, id_TargetTown, id_RewardTreasureMap, id_RewardSetPlayerBase};
// Listed for CheckSpelling alone; the names among their values are checked by id in
// CheckEnumerations.
constexpr std::array kOthers{id_RewardGold,     id_RewardSkill,       id_RewardRuby,        id_RewardExtraBase,
                             id_RewardFillCrew, id_StartTakeGold,     id_TargetCount,       id_FinishedCustomAction,
                             id_CargoType,      id_CargoAmount,       id_TargetParty,       id_EscortedParty,
                             id_RescueParty,    id_TargetAIBehaviour, id_TreasureDifficulty};

void Report(const Quest& quest, std::string_view problem) {
  Log::Error("{}: \"{}\" {}", quest.place.ToString(), quest.name, problem);
}

// Maps area numbers to town elements. The pointers lead into the rows that TableRows gives, so
// they hold only as long as those rows. Of two towns with one area the later stays, and an area
// that is no number becomes 0.
std::map<int, const XmlElement*> Towns() {
  std::map<int, const XmlElement*> towns;
  for (const XmlElement& section : TableRows("places")) {
    for (const XmlElement& place : section.children) {
      if (place.Get("type") == "town") towns[Str::ParseInt(place.Get("area")).value_or(0)] = &place;
    }
  }
  return towns;
}

// What a type demands beyond kAlwaysRead. A type without a case here gets an empty list, so
// CheckPresent has nothing more to report for it.
std::vector<std::string_view> NeededBy(Kind kind) {
  switch (kind) {
    case Kind::sailToTown: return {id_TargetTown};
    case Kind::transportCargoToTown: return {id_TargetTown, id_CargoType, id_CargoAmount, id_FailedDialogNoCargo};
    case Kind::attackTown: return {id_TargetTown, id_TargetParty};
    case Kind::escortShip: return {id_TargetTown, id_TargetShip, id_TargetParty, id_EscortedShip, id_EscortedParty};
    case Kind::sinkShip:
    case Kind::captureShip: return {id_TargetShip, id_TargetParty};
    case Kind::rescueShip: return {id_TargetShip, id_TargetParty, id_RescueShip, id_RescueParty};
    case Kind::findTreasure: return {id_TargetTown, id_TreasureDifficulty};
    case Kind::dialogCustomChoices: return {id_CustomChoice};
    default: return {};
  }
}

/// A misspelt property or number would read as none.
void CheckSpelling(const Quest& quest) {
  for (const TMGquest::ItemProperty& property : quest.properties) {
    const auto isIn = [&](const auto& ids) { return std::ranges::count(ids, property.id) > 0; };
    const bool known = isIn(kAlwaysRead) || isIn(kTexts) || isIn(kShips) || isIn(kTowns) || isIn(kOthers);
    if (!known) Log::Error("{}: no quest has a property {}", property.place.ToString(), property.id);
    if (property.type == TMGquest::PropertyType::typeInt && !Str::ParseInt(property.value))
      Log::Error("{}: {} is no number: {}", property.place.ToString(), property.id, property.value);
  }
}

void CheckPresent(const Quest& quest, const auto& propertyIds) {
  for (const std::string_view id : propertyIds) {
    if (!quest.HaveProperty(id)) Report(quest, fmt::format("needs the property {}", id));
  }
}

template <NamedEnum E>
void CheckNames(const Quest& quest, std::string_view propertyId) {
  for (const std::string& name : quest.StringValues(propertyId)) {
    if (!ParseEnum<E>(name)) Report(quest, fmt::format("has an unknown {}: {}", propertyId, name));
  }
}

void CheckEnumerations(const Quest& quest) {
  CheckNames<Kind>(quest, id_MissionType);
  CheckNames<eTask>(quest, id_RequiredTask);
  CheckNames<eCustomAction>(quest, id_FinishedCustomAction);
  CheckNames<eCargo>(quest, id_CargoType);
  CheckNames<eAI>(quest, id_TargetAIBehaviour);
  for (const std::string_view id : {id_TargetParty, id_EscortedParty, id_RescueParty}) CheckNames<eParty>(quest, id);
}

// For the tag "mags" and the stem "icon" this wants the text tQuestCharName_mags and the material
// Quests/icon_mags. The giver comes with the stem "icon_small", the speakers of a text with
// "icon".
void CheckCharacter(const Quest& quest, const std::string& tag, std::string_view pictureStem) {
  if (!Trl::Has("tQuestCharName_" + tag)) Report(quest, "has a character without a name: " + tag);
  const std::string picture = fmt::format("Quests/{}_{}", pictureStem, tag);
  if (!Material::Load(picture)) Report(quest, "needs the material " + picture);
}

void CheckText(const Quest& quest, const std::string& key) {
  if (!Trl::Has(key)) return Report(quest, "needs the text " + key);
  const std::string text = Trl::Get(key);
  for (const Window_Quest::Speech& speech : Window_Quest::ReadMulticharacter(text)) {
    if (speech.tag != "null") CheckCharacter(quest, speech.tag, "icon");
  }
  // Pairs each placeholder with whether this quest can fill it. An unfilled one matters only where
  // the text uses it: "{2}" is reported when GetNextQuest gives null.
  const std::array<std::pair<std::string_view, bool>, 5> placeholders{
      {{"{1}", quest.HaveValue(id_TargetTown)},
       {"{2}", Quests::GetNextQuest(&quest) != nullptr},
       {"{4}", quest.HaveValue(id_CargoAmount)},
       {"{5}", quest.HaveValue(id_StartTakeGold)},
       {"{6}", !Quests::GetQuestRewardText(&quest, false).empty()}}};
  for (const auto& [placeholder, filled] : placeholders) {
    if (!filled && Str::Contains(text, placeholder))
      Report(quest, fmt::format("has nothing for {} in {}", placeholder, key));
  }
}

void CheckWhatItNames(const Quest& quest) {
  CheckEnumerations(quest);
  CheckCharacter(quest, quest.StringValue(id_GiverCharacter), "icon_small");
  for (const std::string_view id : kTexts) {
    for (const std::string& key : quest.StringValues(id)) {
      if (!key.empty()) CheckText(quest, key);
    }
  }
  for (const std::string_view id : kShips) {
    for (const int type : quest.IntValues(id)) {
      if (type >= 0 && !ShipData::Find(type)) Report(quest, fmt::format("names the unknown ship type {}", type));
    }
  }
}

/// `found` holds the hidden ports that the line has led the player to so far.
void CheckTowns(const Quest& quest, std::set<int>& found) {
  // Built at the first call and kept for all later quests.
  static const auto towns = Towns();
  const Kind kind = Quests::GetQuestType(quest);
  const int giver = quest.IntValue(id_GiverTown);
  const int target = OptionalInt(quest, id_TargetTown).value_or(-1);
  // This must come before the loop: a quest to sail to a hidden port is what leads the player
  // there, so its own target counts as found, and stays so for the later quests of the line. An
  // attackTown quest on the same port that stands earlier in the line is reported.
  if (kind == Kind::sailToTown) found.insert(target);
  for (const std::string_view id : kTowns) {
    const int area = OptionalInt(quest, id).value_or(-1);
    if (area < 0) continue;
    const auto town = towns.find(area);
    if (town == towns.end() || town->second->Find("premium") ||
        (town->second->Find("hidden") && !found.contains(area))) {
      Report(quest, fmt::format("has a {} that not every player can reach: {}", id, area));
    }
  }
  // Here `found` does not help: even a port that the line has led to is refused as a giver.
  if (const auto town = towns.find(giver); town != towns.end() && town->second->Find("hidden")) {
    Report(quest, "is given in a hidden port, so nothing would call back a player who has left it");
  }
  if (Quests::IsQuestAtTown(kind) && !IsDialogQuest(kind) && target < 0) Report(quest, "needs a real target town");
  // A negative giver binds the quest to no town, so the target itself could offer it. Giver 3 with
  // target 3 is reported, giver 3 with target 5 is not.
  if ((kind == Kind::transportCargoToTown || kind == Kind::escortShip) && (giver < 0 || giver == target)) {
    Report(quest, "could be taken in its own target town, where it would never end");
  }
}

void CheckLocksAreLifted(const Quest& line) {
  using enum eCustomAction;
  for (const auto& [lock, unlock] : {std::pair{lockPortugalParole, unlockPortugalParole},
                                     {lockPortugalMarque, unlockPortugalMarque},
                                     {disableBaseSiege, enableBaseSiege}}) {
    bool locked = false;
    for (const auto& quest : line.childs) {
      for (const eCustomAction action : quest->EnumValues<eCustomAction>(id_FinishedCustomAction)) {
        // A lock sets the flag, its unlock clears it and other actions leave it. Lock, other,
        // unlock gives true, true, false; unlock and then lock ends true and is reported, since
        // only the state after the last quest counts.
        locked = action == lock || (locked && action != unlock);
      }
    }
    if (locked) Report(line, "never undoes " + EnumName(lock));
  }
}

/// Plays all lines as far as their required quests allow.
void CheckAllCanBeReached(const Quest& root) {
  std::set<int> solved;
  const auto isOpen = [&](const auto& quest) {
    const int required = quest->IntValue(id_RequiredQuest);
    return (required <= 0 || solved.contains(required)) &&
           quest->template EnumValue<eTask>(id_RequiredTask) != eTask::unavailable;
  };
  // A line can wait for a quest of a later line, so passes repeat until one adds nothing. If quest
  // 1 needs an open quest 5 of the next line, the first pass solves 5, the second solves 1, and
  // the third ends the loop. Quests that wait for each other are never solved, and do not keep the
  // loop going.
  for (bool progress = true; progress;) {
    progress = false;
    for (const auto& line : root.childs) {
      for (const auto& quest : line->childs) {
        // A line is played in order, so a closed quest bars all behind it for this pass.
        if (!isOpen(quest)) break;
        // `|=` always runs the insert, which a short-circuiting `||` would skip after the first
        // success.
        progress |= solved.insert(quest->uid).second;
      }
    }
  }
  for (const auto& line : root.childs) {
    for (const auto& quest : line->childs) {
      if (!solved.contains(quest->uid)) Report(*quest, "can never be offered");
    }
  }
}

void CheckUid(const Quest& item) {
  // The search gives one item per uid, so of two that share one at least one is reported.
  // CheckAllCanBeReached depends on distinct uids, for it knows solved quests by uid alone.
  if (Quests::project.FindItemByUID(item.uid) != &item) Report(item, "needs a uid of its own");
}

void CheckQuests() {
  Quests::Init();
  const Quest& root = *Quests::project.root;
  for (const auto& line : root.childs) {
    CheckUid(*line);
    CheckLocksAreLifted(*line);
    // Shared by the quests of one line and empty at the start of the next, so a port found in one
    // line does not count in another.
    std::set<int> foundPorts;
    for (const auto& quest : line->childs) {
      CheckUid(*quest);
      CheckSpelling(*quest);
      CheckPresent(*quest, kAlwaysRead);
      CheckPresent(*quest, NeededBy(Quests::GetQuestType(*quest)));
      CheckWhatItNames(*quest);
      CheckTowns(*quest, foundPorts);
    }
  }
  CheckAllCanBeReached(root);
  for (const int uid : {Quests::quests1LastQuestUID, Quests::quests2LastQuestUID}) {
    const Quest* last = Quests::project.FindItemByUID(uid);
    if (!last || Quests::GetNextQuest(last)) Log::Error("Quest {} must end a line, for its replay button", uid);
  }
}

// Registers the check while globals are initialised, before main looks for it by this name.
const bool kRegistered = Checks::Add("quests", CheckQuests);

}  // namespace
