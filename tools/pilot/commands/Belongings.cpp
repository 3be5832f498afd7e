/*
 * Compares the captain's career at two moments and throws PilotFailure when something has gone
 * missing in between. The constructor copies the figures out of Player and the quest manager, and
 * each check makes a second copy of the present to hold against the first. RequireKept accepts
 * some losses if the captain has read a window about them, while RequireRestored also asks for the
 * same port, prices and state of the ships. Forgo has to be called after he has spent or sold
 * something himself, or that would count as a loss.
 */
#include "Belongings.h"

#include "missions/jobs/Job.h"
#include "missions/quests/QuestProperties.h"
#include "missions/quests/project/Project.h"
#include "state/Player.h"
#include "state/factions/eParty.h"
#include "state/fleet/Manifest.h"

namespace {

using Quests = SideQuestsManager;

/// What can be said of a job that ends.
constexpr std::array kJobEndings{"tPassengerPaid",         "tPassengerLeft",           "tJobCureEndOK",
                                 "tJobCureWrongPort",      "tJobEscortEndOK",          "tJobEscortWrongPort",
                                 "tJobEscortFailure",      "tJobCargoDelivered",       "tJobCargoNoCargo",
                                 "tJobCargoWrongPort",     "tJobAttackTownEnd",        "tJobAttackTownWrongPort",
                                 "tJobProtectTownEnd",     "tJobProtectTownWrongPort", "tJobCaptureShipEndOK",
                                 "tJobCaptureShipFailure", "tJobCaptureShipWrongPort"};

// Serves both as the key in riches and as the wording of the failure, and picks out the one entry
// that a delivery excuses.
constexpr std::string_view kGoods = "bales of cotton";

[[noreturn]] void Miss(const std::string& what) {
  throw PilotFailure("without a word the captain has lost his " + what);
}

// Looks only for what has vanished: additions and a new order pass. A number that was there twice
// is satisfied by one that is left.
void RequireAll(const std::vector<int>& before, const std::vector<int>& now, std::string_view what) {
  for (const int thing : before) {
    if (std::ranges::count(now, thing) == 0) Miss(fmt::format("{} {}", what, thing));
  }
}

/// A quest that has no words for its end leaves it to the usual windows.
bool HasHeardTheEnd(const Quests::Quest& quest, const Captain& captain) {
  const auto says = [&](std::string_view id) {
    // A quest without this text is satisfied by anything that he has read.
    return quest.HaveValue(id) ? captain.HasRead(quest.StringValue(id)) : captain.HasReadAnything();
  };
  if (Quests::IsSolvedQuest(&quest)) return says(id_FinishedDialog);
  // The text about missing cargo counts only if the quest has one. Without that test, says would
  // accept any window in its place.
  return says(id_FailedDialog) || (quest.HaveValue(id_FailedDialogNoCargo) && says(id_FailedDialogNoCargo));
}

}  // namespace

// Only the address of the active quest is kept, so RequireKept later reads the quest object as it
// is by then.
Belongings::Belongings()
    : area(Player::area),
      gold(Player::GetGold()),
      bases(Player::maxBaseArea),
      dear(Player::expensiveCargo),
      cheap(Player::cheapCargo),
      grantedBases(Player::extraBasesRewards),
      towns(Player::towns),
      hiddenTowns(Player::hiddenTowns),
      job(Player::job.GetJobType()),
      jobArea(Player::job.GetArea()),
      quest(Quests::activeQuest),
      riches{{"experience", Player::experience},
             {"skill points", Player::skillPoints},
             {"rubies", Player::currentRubyCount},
             {"repair kits", Player::special.GetRepairKitCount()},
             {"charts", Player::maxMap},
             {"treasures", std::abs(Player::GetTreasureMap())},
             {"orders", int(Player::task)},
             {kGoods, 0},
             {"buildings", 0}} {
  for (const auto& [line, solved] : Quests::solvedQuests) solvedQuests.push_back(solved.questUID);
  // The sums for cotton and buildings start from entries of 0, so both names exist even with an
  // empty manifest, and RequireProperty can look up every one.
  for (const ManifestPtr& item : Player::manifest) {
    if (item->hold) riches[kGoods] += item->hold->GetCount(eCargo::cotton);
    // Buildings share the manifest with the ships. They add their level, and any cotton they
    // store, but no crew or guns.
    if (!item->IsShip()) {
      riches["buildings"] += item->b_level;
      continue;
    }
    ships.push_back(item->uid);
    hands += item->crew;
    planks += item->hull + item->hullLeft;
    canvas += item->sail + item->sailBack;
    guns += item->GetTotalGunsCount();
  }
}

// Takes over gold, ships and riches as they are now, whatever changed them. Towns, bases and
// quests keep their old values, so losing those still counts.
void Belongings::Forgo() {
  const Belongings now;
  gold = now.gold;
  ships = now.ships;
  riches = now.riches;
  // He has been warned that a governor's job goes with the letter of marque.
  if (Player::homeParty == eParty::freelancer && (job == eJob::attackTown || job == eJob::protectTown)) {
    job = now.job;
    jobArea = now.jobArea;
  }
}

void Belongings::RequireKept(const Captain& captain) const {
  const Belongings now;
  RequireProperty(now, captain);
  // The same kind of job in another area is a different job.
  const bool jobEnded = job != now.job || jobArea != now.jobArea;
  // A quest that has changed is judged by its own texts, and the job is then not looked at.
  // Otherwise an ended job needs one of the known endings to have been read, no matter which kind
  // of job it belongs to.
  if (quest && quest != now.quest) {
    if (!HasHeardTheEnd(*quest, captain)) Miss("quest " + quest->name);
  } else if (job != eJob::none && jobEnded &&
             std::ranges::none_of(kJobEndings, [&](const char* key) { return captain.HasRead(key); })) {
    Miss("job " + EnumName(job));
  }
}

void Belongings::RequireRestored(const Captain& captain) const {
  const Belongings now;
  RequireProperty(now, captain);
  RequireAll(solvedQuests, now.solvedQuests, "solved quest");
  // These are totals over the whole fleet, and only a drop counts.
  if (now.hands < hands || now.planks < planks || now.canvas < canvas || now.guns < guns) Miss("ships' good repair");
  if (now.area != area) Miss(fmt::format("last port, {}, and is in {}", area, now.area));
  if (now.dear != dear || now.cheap != cheap) Miss("port's prices");
}

void Belongings::RequireProperty(const Belongings& now, const Captain& captain) const {
  // No window excuses missing gold, so anything paid must have gone through Forgo first.
  if (now.gold < gold) Miss(fmt::format("{} coins", gold - now.gold));
  if (now.bases < bases) Miss("base");
  RequireAll(grantedBases, now.grantedBases, "granted base");
  const bool heardFromShips = captain.HasRead("tReportFromIndependentMissionInfo");
  if (!heardFromShips) RequireAll(ships, now.ships, "ship");
  RequireAll(hiddenTowns, now.hiddenTowns, "hidden town");
  // A report from ships sailing alone excuses lost ships as well as cotton. Cotton may also go
  // with a delivery or a change of quest.
  const bool delivered = heardFromShips || captain.HasRead("tJobCargoDelivered") || quest != now.quest;
  for (const auto& [what, amount] : riches) {
    // If 40 bales have become 25, the failure speaks of "15 of 40 bales of cotton".
    if (now.riches.at(what) < amount && !(delivered && what == kGoods))
      Miss(fmt::format("{} of {} {}", amount - now.riches.at(what), amount, what));
  }
  // One window about a lost town excuses all the towns that are missing.
  if (!captain.HasRead("tTownLost")) RequireAll(towns, now.towns, "town");
}
