// Plays every quest of the project to its winning end, each as soon as the story offers it.
#include "../Captain.h"
#include "missions/jobs/Job.h"
#include "missions/quests/QuestProperties.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/project/Project.h"
#include "state/Player.h"
#include "world/chart/PlaceTable.h"

namespace {

using Quests = SideQuestsManager;
using Quest = Quests::Quest;
using Kind = eQuestMissionType;

// Win refills the purse to this before each quest.
constexpr int kPurse = 50000;

// The position among the quests on offer is also the number in the button's name: the third offer
// gives 2, and so Giver2. Quests are compared by address, so the argument must be the project's
// own object and not a copy.
int PortraitOf(const Quest& quest) {
  const std::vector<Quest*> offers = Quests::GetEnabledQuests();
  const auto offer = std::ranges::find(offers, &quest);
  if (offer == offers.end()) throw PilotFailure("it is no longer offered");
  return int(offer - offers.begin());
}

void Accept(Captain& captain, const Quest& quest) {
  // A negative number names no town, and the fleet then just returns to port.
  const int giver = quest.IntValue(id_GiverTown);
  giver >= 0 ? captain.SailTo(giver) : captain.ReturnToPort();
  // The number is looked up after the voyage, not before, since the list of offers may have
  // changed on the way.
  captain.Do("click Giver{}", PortraitOf(quest));
  captain.Do("read-on");
  // Clicks whichever of the two answers is there. If neither can be clicked, nothing is answered
  // and the check in Win decides.
  for (const char* answer : {"QuestWindow/Yes", "QuestWindow/Choice0"}) {
    if (Captain::CanClick(answer)) captain.Do("click {}", answer);
  }
  captain.Settle();
}

// Stops when no quest is active, whether it was won or lost; Win tells the two apart. The blow is
// struck again at each poll that still finds foes.
void FightToTheEnd(Captain& captain, std::string_view blow) {
  captain.Await("the fight to end", [&] {
    if (Captain::HasFoes()) captain.Do("{}", blow);
    captain.Settle();
    return !Quests::activeQuest;
  });
}

void CarryOut(Captain& captain, const Quest& quest) {
  // Read from the player's job, so Accept must have run first.
  const int goal = Player::job.GetArea();
  switch (Quests::GetQuestType(quest)) {
    case Kind::transportCargoToTown:
      // The cargo is put aboard by command before sailing, not bought.
      captain.Do("restow {} {}", quest.StringValue(id_CargoType), quest.IntValue(id_CargoAmount));
      return captain.SailTo(goal);
    case Kind::sailToTown:
    case Kind::escortShip: return captain.SailTo(goal);
    case Kind::sinkShip:
    case Kind::rescueShip: captain.SailTo(goal); return FightToTheEnd(captain, "sink-foes");
    case Kind::captureShip: captain.SailTo(goal); return FightToTheEnd(captain, "subdue-foes");
    case Kind::attackTown: captain.Depart(goal, "Attack"); return FightToTheEnd(captain, "rout");
    case Kind::findTreasure:
      captain.PutToOpenSea();
      captain.Dock(-1);
      return captain.DigUpTreasure();
    // Other kinds need no deed here; if such a quest is not solved by accepting it, Win throws.
    default: return;
  }
}

void Win(Captain& captain, const Quest& quest) {
  fmt::print("quest {} \"{}\": at {}, day {}\n", quest.uid, quest.name, EnumName(Player::task), Player::day);
  Player::SetGold(kPurse);
  Accept(captain, quest);
  CarryOut(captain, quest);
  // Throwing here also keeps WinEveryQuest from taking the same quest again and again.
  if (!Quests::IsSolvedQuest(&quest)) throw PilotFailure(fmt::format("\"{}\" was not won", quest.name));
}

/// Gives what the present step asks for: so the player never has more charts or bases than the story has let him get.
void AdvanceStory() {
  const std::string step = EnumName(Player::task);
  // At this step the story stands still, and each call opens one more section of the chart. When
  // the sections run out it throws, which ends the loop in AwaitOffer.
  if (Player::task == eTask::endWIC) {
    if (++Player::maxMap >= std::ssize(ChartSections())) throw PilotFailure("some quests are never offered");
    return;
  }
  // What a step unlocks is told by how its name begins, so renaming a value of eTask changes what
  // is given here.
  if (step.starts_with("base")) ++Player::maxBaseArea;
  if (step.starts_with("map") || Player::task == eTask::nextMap) ++Player::maxMap;
  // Relies on eTask listing the steps in the order of the story.
  Player::task = eTask(int(Player::task) + 1);
}

// Walks two levels, the lines under the root and the quests under each line. The pointers belong
// to the project.
std::vector<const Quest*> Unsolved() {
  std::vector<const Quest*> quests;
  for (const auto& line : Quests::project.root->childs) {
    for (const auto& quest : line->childs) {
      if (!Quests::IsSolvedQuest(quest.get())) quests.push_back(quest.get());
    }
  }
  return quests;
}

/// Lets the longest delay of any quest pass, and the story go on if that brings no offer.
void AwaitOffer(Captain& captain) {
  int days = 0;
  // With delays of 3, 10 and 0 days among the unsolved quests, 10 days pass at once.
  for (const Quest* quest : Unsolved()) days = std::max(days, quest->IntValue(id_DelayDays));
  Player::AddDays(days);
  do {
    // The story moves one step a round, and only if nothing is on offer yet, so no quest is
    // skipped over. The scene is loaded anew before the offers are looked at again.
    if (Quests::GetEnabledQuests().empty()) AdvanceStory();
    captain.Do("scene sea");
    captain.Settle();
  } while (Quests::GetEnabledQuests().empty());
}

void WinEveryQuest(Pilot& pilot, Words&) {
  Captain captain(pilot);
  captain.Settle();
  while (!Unsolved().empty()) {
    if (Quests::GetEnabledQuests().empty()) {
      captain.ReturnToPort();
      AwaitOffer(captain);
    }
    // Takes the first offer. The list is asked for afresh each time, because winning a quest may
    // change it.
    Win(captain, *Quests::GetEnabledQuests().front());
  }
}

// Registers the command when the program's static objects are initialised.
const bool kRegistered = Pilot::AddCommands({
    {"win-every-quest", "takes and wins all quests, moving the story on whenever none is offered", WinEveryQuest},
});

}  // namespace
