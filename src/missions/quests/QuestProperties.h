// The vocabulary of the quest project. "Quests" in docs/content.md says what each property means.
#pragma once

#include "missions/quests/project/ProjectItem.h"

// The two dialog kinds are completed by the answer to their offer. The other kinds become the
// active quest when taken and are settled later.
ENUM(eQuestMissionType, none, dialogOnly, sailToTown, transportCargoToTown, attackTown, escortShip, sinkShip,
     captureShip, rescueShip, findTreasure, dialogCustomChoices);

/// What a solved quest does to the world. The last is no deed but a rule of the quest's fight.
ENUM(eCustomAction, none, resetPortugalReputation, minPortugalReputation, maxPortugalReputation, lockPortugalParole,
     unlockPortugalParole, lockPortugalMarque, unlockPortugalMarque, disableBaseSiege, enableBaseSiege,
     oneShipRemainingForNextWave);

// The text of each id is the key by which a value is looked up in a quest, so it has to match the
// project data letter for letter.
inline constexpr std::string_view id_MissionType = "MissionType";
inline constexpr std::string_view id_RequiredTask = "RequiredTask";
// Names one quest by its UID. Everything before it in its line is then solved too.
inline constexpr std::string_view id_RequiredQuest = "RequiredQuest";
// Has no effect on the first quest of a line that was never played, since there is no day to count
// from.
inline constexpr std::string_view id_DelayDays = "DelayDays";
// Also the end of the portrait's material path, after "Quests/icon_small_".
inline constexpr std::string_view id_GiverCharacter = "GiverCharacter";
inline constexpr std::string_view id_GiverTown = "GiverTown";
// Leaving this out confines the offer to the giver's town.
inline constexpr std::string_view id_OtherTownRecall = "OtherTownRecall";
// Leaving this out makes a click on the portrait accept the quest without asking.
inline constexpr std::string_view id_StartDialog = "StartDialog";
// Follows an answer of 0. Its presence also gives a plain talk its yes and no buttons.
inline constexpr std::string_view id_RefusedDialog = "RefusedDialog";
// Shown right after the quest is taken, and again whenever a portrait is clicked while it runs.
inline constexpr std::string_view id_BriefingDialog = "BriefingDialog";
inline constexpr std::string_view id_Description = "Description";
inline constexpr std::string_view id_IntermediateDialog = "IntermediateDialog";
inline constexpr std::string_view id_FinishedDialog = "FinishedDialog";
inline constexpr std::string_view id_FailedDialog = "FailedDialog";
inline constexpr std::string_view id_FailedDialogNoCargo = "FailedDialogNoCargo";
// Holds a list with one entry per button, used only by dialogCustomChoices.
inline constexpr std::string_view id_CustomChoice = "CustomChoice";
// Runs parallel to CustomChoice: the second button, index 1, gets the second entry. The order of
// both lists must agree.
inline constexpr std::string_view id_AfterChoiceDialog = "AfterChoiceDialog";
inline constexpr std::string_view id_RewardGold = "RewardGold";
inline constexpr std::string_view id_RewardShip = "RewardShip";
inline constexpr std::string_view id_RewardBlueprint = "RewardBlueprint";
inline constexpr std::string_view id_RewardSkill = "RewardSkill";
inline constexpr std::string_view id_RewardRuby = "RewardRuby";
// A player who already has a treasure map is warned when the quest is offered.
inline constexpr std::string_view id_RewardTreasureMap = "RewardTreasureMap";
inline constexpr std::string_view id_RewardExtraBase = "RewardExtraBase";
inline constexpr std::string_view id_RewardFillCrew = "RewardFillCrew";
inline constexpr std::string_view id_RewardSetPlayerBase = "RewardSetPlayerBase";
inline constexpr std::string_view id_FinishedCustomAction = "FinishedCustomAction";
// Written as a positive number and subtracted when the quest is taken.
inline constexpr std::string_view id_StartTakeGold = "StartTakeGold";
// For attackTown this must name a real town, since the value is used there without a fallback.
inline constexpr std::string_view id_TargetTown = "TargetTown";
inline constexpr std::string_view id_CargoType = "CargoType";
inline constexpr std::string_view id_CargoAmount = "CargoAmount";
inline constexpr std::string_view id_TargetShip = "TargetShip";
inline constexpr std::string_view id_TargetParty = "TargetParty";
inline constexpr std::string_view id_TargetAIBehaviour = "TargetAIBehaviour";
inline constexpr std::string_view id_TargetCount = "TargetCount";
inline constexpr std::string_view id_EscortedShip = "EscortedShip";
inline constexpr std::string_view id_EscortedParty = "EscortedParty";
inline constexpr std::string_view id_EscortedShipName = "EscortedShipName";
inline constexpr std::string_view id_RescueShip = "RescueShip";
inline constexpr std::string_view id_RescueParty = "RescueParty";
inline constexpr std::string_view id_RescueShipName = "RescueShipName";
inline constexpr std::string_view id_TreasureDifficulty = "TreasureDifficulty";

/// The whole quest is its offer.
constexpr bool IsDialogQuest(eQuestMissionType type) {
  // A new kind that ends with its offer must be added here, or it would be taken as a running job
  // and get a resign button.
  return type == eQuestMissionType::dialogOnly || type == eQuestMissionType::dialogCustomChoices;
}

/// For a number that a quest may leave out.
inline std::optional<int> OptionalInt(const TMGquest::ProjectItem& quest, std::string_view propertyId) {
  // Keeps a missing value apart from a stored 0, so each caller can pick its own default, such as
  // -1 for a town and 0 for a fee.
  return quest.HaveValue(propertyId) ? std::optional(quest.IntValue(propertyId)) : std::nullopt;
}
