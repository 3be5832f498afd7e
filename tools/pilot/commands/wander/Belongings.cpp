/*
 * Takes a snapshot of the player's global state and later holds a fresh one against it, to find
 * losses that no window has explained and deals that are too good. Make the record before the
 * action, act, then call one of the checks, each of which builds its own second snapshot and
 * throws at the first thing amiss. RequireKeptAshore builds on RequireKept, which shares the
 * comparison of property, ships and goods with the stricter RequireRestored. RequireFairDeal
 * stands apart and weighs a single click by its gains, losses and total worth. Forgo moves parts
 * of the record up to the present after he has spent something on purpose.
 */
#include "Belongings.h"

#include <ranges>

#include "frame/platform/Platform.h"
#include "missions/jobs/Job.h"
#include "missions/quests/QuestProperties.h"
#include "missions/quests/project/Project.h"
#include "missions/sea/Mission.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/cargo/Cargo.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

namespace {

using Quests = SideQuestsManager;

/// What can be said of a job that ends.
constexpr std::array kJobEndings{"tPassengerPaid",         "tPassengerLeft",           "tJobCureEndOK",
                                 "tJobCureWrongPort",      "tJobEscortEndOK",          "tJobEscortWrongPort",
                                 "tJobEscortFailure",      "tJobCargoDelivered",       "tJobCargoNoCargo",
                                 "tJobCargoWrongPort",     "tJobAttackTownEnd",        "tJobAttackTownWrongPort",
                                 "tJobProtectTownEnd",     "tJobProtectTownWrongPort", "tJobCaptureShipEndOK",
                                 "tJobCaptureShipFailure", "tJobCaptureShipWrongPort", "tQuestReplacesJob"};

/// What can be said of a ship that goes, with her class and name.
constexpr std::array kShipLosses{"tConsortSunk", "tConsortStruck", "tInfoShipLostOnIndependentMissionFormat"};

/// Shot is there to be fired.
constexpr eCargo kFirstTradeGood = eCargo::cannon;

// Throws, so the order of the checks decides which of several losses is reported.
[[noreturn]] void Miss(const std::string& what) {
  throw PilotFailure("without a word the captain has lost his " + what);
}

// Looks for presence and not for number: {3, 3} before and {3} now passes. Newcomers are ignored.
void RequireAll(const std::vector<int>& before, const std::vector<int>& now, std::string_view what) {
  for (const int thing : before) {
    if (std::ranges::count(now, thing) == 0) Miss(fmt::format("{} {}", what, thing));
  }
}

/// A quest that has no words for its end leaves it to the usual windows.
bool HasHeardTheEnd(const Quests::Quest& quest, const Captain& captain) {
  const auto says = [&](std::string_view id) {
    return quest.HaveValue(id) ? captain.HasRead(quest.StringValue(id)) : captain.HasReadAnything();
  };
  // The second failure text is asked for only if the quest has one. Without that test a quest
  // lacking it would pass on whatever window he has read, even with its FailedDialog unread.
  if (Quests::IsSolvedQuest(&quest)) return says(id_FinishedDialog);
  return says(id_FailedDialog) || (quest.HaveValue(id_FailedDialogNoCargo) && says(id_FailedDialogNoCargo));
}

/// Gold is in the first field, and the sixth counts changes.
std::string WithoutGold() {
  // The fields are emptied, not removed, so the others keep their places. at() throws if the save
  // string has fewer than six.
  std::vector<std::string> fields = Str::Split(Player::GetSaveString(), ';');
  for (const size_t field : {1, 5}) fields.at(field).clear();
  return Str::Join(fields, ";");
}

/// Or will hear, if he left port before the reports of his ships had come in.
bool HasHeard(const std::string& news, const Captain& captain) {
  return captain.HasReadText(news) ||
         std::ranges::any_of(Player::independentMissionsReport,
                             [&](const std::string& report) { return Str::Contains(report, news); });
}

bool HasHeardOfLoss(const Belongings::OwnShip& ship, const Captain& captain) {
  return std::ranges::any_of(
      kShipLosses, [&](const char* key) { return HasHeard(Trl::GetFormat(key, ship.type, ship.name), captain); });
}

/// Without a soul aboard. The news ends with the port where she lies now.
bool WasFoundAdrift(const Belongings::OwnShip& ship, const Captain& captain) {
  // The bar takes the place of the port, which is not known here, and the text is compared only up
  // to it. Without a bar, find() gives npos and the whole text is kept.
  const std::string news = Trl::GetFormat("tInfoShipSalvagedFormat", ship.type, ship.name, "|");
  return HasHeard(news.substr(0, news.find('|')), captain);
}

// The news must name this nation. A letter withdrawn by another does not excuse the loss.
bool HasHeardOfLetter(eParty nation, const Captain& captain) {
  return std::ranges::any_of(std::array{"tLetterWithdrawn", "tQuestLetterVoid"}, [&](const char* key) {
    return captain.HasReadText(Trl::GetFormat(key, Party::GetName(nation)));
  });
}

/// In one piece, or broken up.
int WorthOf(const Manifest& papers) {
  // Without a shipyard here she cannot be broken up, so only her selling price counts. Otherwise
  // the better way is taken: at a price of 900, with 400 for wood, 300 for sailcloth and 300 for
  // guns, she is worth 1000.
  const ManifestPtr yard = Player::GetShipyardManifestInThisBase();
  const Ship* ship = papers.ship;
  if (!yard || !ship) return papers.GetSellPrice();
  const auto saved = [&](eCargo good, int plain) {
    const int count =
        papers.inAppPurchaseInfo.empty() ? BData::GetShipyardRecycleCargoCount(*yard, good, plain) : plain;
    return count * Cargo::SellPrice(good);
  };
  return std::max(papers.GetSellPrice(), saved(eCargo::wood, ship->GetWoodsCountForRecycle()) +
                                             saved(eCargo::sailCloth, ship->GetSailClothCountForRecycle()) +
                                             papers.GetTotalGunsCount() * Cargo::SellPrice(eCargo::cannon));
}

/// At the best rate of the exchange, or what it gives for those that gold has bought.
int WorthOfSkills() {
  // With 2 points left and 3 skills, 1 of these 5 bought, this gives 1500 * 4 + 500 = 6500.
  // Turning a point into a skill leaves the sum as it was.
  constexpr int kEarned = 1500, kBought = 500;
  const int bought =
      Player::special.GetVal(eSpecial::boughtSkillPoints) + Player::special.GetVal(eSpecial::boughtSkills);
  return kEarned * (Player::skillPoints + Player::upgrade.Count() - bought) + kBought * bought;
}

}  // namespace

// The quest is kept as a bare pointer, which HasHeardTheEnd follows after the quest has ended, so
// quests must outlive this record. Buildings and ship plans start at 0 because the body adds them
// up.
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
      riches{{"experience", Player::experience},   {"skill points", Player::skillPoints},
             {"rubies", Player::currentRubyCount}, {"repair kits", Player::special.GetRepairKitCount()},
             {"charts", Player::maxMap},           {"treasures", std::abs(Player::GetTreasureMap())},
             {"orders", int(Player::task)},        {"buildings", 0},
             {"skills", Player::upgrade.Count()},  {"ship plans", 0}},
      allButGold(WithoutGold()) {
  skills = Player::upgrade.Count();
  home = Player::homeParty;
  // Only the elements at odd indices are amounts to add: {4, 1, 7, 2} gives 1 + 2 = 3.
  for (size_t plan = 1; plan < Player::shipPlans.size(); plan += 2) riches["ship plans"] += Player::shipPlans[plan];
  for (const MissionPtr& mission : Player::mis) {
    if (mission) heardOf.push_back(mission->area);
  }
  for (const auto& [line, last] : Quests::solvedQuests) solvedQuests[line] = last.questUID;
  for (const ManifestPtr& item : Player::manifest) {
    if (item->isShipBook) continue;
    std::array<int, kCargoKinds> hold{};
    // An item without a hold never enters the loop and keeps its zeros. Each count is stored for
    // this item first and then added to the total, which takes in buildings as well as ships.
    for (size_t good = 0; item->hold && good < hold.size(); ++good)
      goods[good] += hold[good] = item->hold->GetCount(eCargo(good));
    if (!item->IsShip()) {
      riches["buildings"] += item->b_level;
      continue;
    }
    ships.push_back({item->uid, ShipData::GetTypeName(item->typeID), item->myName, item->crew, hold});
    hands += item->crew;
    planks += item->hull + item->hullLeft;
    canvas += item->sail + item->sailBack;
    guns += item->GetTotalGunsCount();
    worth += WorthOf(*item);
    fittings += item->upgrade.Count();
  }
  // Gold, skills and goods are added at what they fetch, so an honest sale changes nothing: 10
  // pieces at 20 leave the hold and 200 coins come in.
  worth += gold + WorthOfSkills();
  for (size_t good = 0; good < goods.size(); ++good) worth += goods[good] * Cargo::SellPrice(eCargo(good));
  // What takes real money may make him richer.
  const size_t purchases = Platform::inappsForGold ? 0 : Player::inAppPurchasesLog.size();
  // RequireFairDeal compares worth only while this text stays the same. A logged purchase changes
  // it and so lifts that test, except where purchases cost gold: there the number is held at 0 and
  // the test still applies.
  market += fmt::format("{} {} {} {} {}", Player::day, Player::upgrade.GetSaveString(), riches["buildings"],
                        Player::IsNobleMerchant(), purchases);
  const bool isHere =
      Map::GetLocation(area) && Player::GetNumberOfCreatedShipsInThisArea() == Player::GetNumberOfShipsInArea(area);
  // An empty market tells RequireFairDeal not to compare worth, as there is no port here to sell
  // in.
  if (!isHere || !Player::IsInBaseOrTown()) market.clear();
}

// Goes by uid, so a ship with a new name is still the same one.
bool Belongings::Has(const OwnShip& ship) const { return std::ranges::count(ships, ship.uid, &OwnShip::uid) > 0; }

void Belongings::RequireFairDeal() const {
  const Belongings now;
  // A ship may gain more from a shipwright's work than he asks for it, but only once.
  const bool refitted = now.ships.size() == ships.size() && std::tie(now.fittings, now.planks, now.canvas, now.guns) !=
                                                                std::tie(fittings, planks, canvas, guns);
  // Worth before and after can be compared only at the same prices. Goods bought for 30 that sell
  // here for 35 would add 5 and fail.
  if (now.worth > worth && !market.empty() && now.market == market && !refitted)
    throw PilotFailure(fmt::format("a click in port has made the captain {} coins richer", now.worth - worth));
  // Comes before the search for gains, because here nothing else in the save string has changed,
  // so the coins bought nothing.
  if (now.gold < gold && now.allButGold == allButGold) Miss(fmt::format("{} coins, for nothing", gold - now.gold));
  // True if at least one amount has risen: {5, 2} to {4, 3} grew, since 2 is less than 3. With the
  // arguments swapped, as for the goods below, it tells that something has shrunk.
  const auto grew = [](const auto& before, const auto& after) {
    return !std::ranges::equal(before, after, std::ranges::greater_equal());
  };
  const auto amounts = std::views::values;
  // One gain of whatever kind makes the click a trade and excuses its losses. A changed number of
  // skills counts even if it fell.
  const bool gained = now.gold > gold || now.ships.size() > ships.size() || now.planks > planks ||
                      now.canvas > canvas || now.guns > guns || grew(goods, now.goods) ||
                      grew(riches | amounts, now.riches | amounts) || Player::upgrade.Count() != skills;
  if (gained) return;
  if (now.ships.size() < ships.size()) Miss("ship, for nothing");
  // Once he has put to sea, his shot is in the guns.
  if (grew(now.goods, goods) && Player::IsInBaseOrTown()) Miss("goods, for nothing");
  for (const auto& [what, amount] : riches) {
    if (now.riches.at(what) < amount) Miss(fmt::format("{}, for nothing", what));
  }
}

// Worth, market, repair and the save string stay as they were. After this the record serves
// RequireKept and RequireKeptAshore, while RequireFairDeal and RequireRestored need a new one.
void Belongings::Forgo() {
  const Belongings now;
  gold = now.gold;
  ships = now.ships;
  riches = now.riches;
  goods = now.goods;
  hands = now.hands;
  heardOf = now.heardOf;
  home = now.home;
  // He has been warned that a governor's job goes with the letter of marque.
  if (Player::homeParty == eParty::freelancer && (job == eJob::attackTown || job == eJob::protectTown)) {
    // In other cases the old job stays on record, so RequireKept still demands news of its end.
    job = now.job;
    jobArea = now.jobArea;
  }
}

void Belongings::RequireKept(const Captain& captain) const {
  const Belongings now;
  RequireProperty(now, captain);
  // The same kind of job for another place is another job, so the first has ended.
  const bool jobEnded = job != now.job || jobArea != now.jobArea;
  // When a quest has ended or given way to another, only its own news is asked for and the job is
  // passed over. With no quest on record, a job that a new quest displaced is still checked below.
  if (quest && quest != now.quest) {
    if (!HasHeardTheEnd(*quest, captain)) Miss("quest " + quest->name);
  } else if (job != eJob::none && jobEnded &&
             std::ranges::none_of(kJobEndings, [&](const char* key) { return captain.HasRead(key); })) {
    Miss("job " + EnumName(job));
  }
}

void Belongings::RequireKeptAshore(const Captain& captain) const {
  RequireKept(captain);
  const Belongings now;
  RequireAll(heardOf, now.heardOf, "word of a place at sea,");
  int owedHands = hands;
  // Takes off the crew of ships that are gone or were found adrift. Of 25 and 15 men, with the
  // second ship sunk, 25 are owed, and 24 now would be a loss unless he has read of desertion.
  for (const OwnShip& ship : ships) owedHands -= now.Has(ship) && !WasFoundAdrift(ship, captain) ? 0 : ship.crew;
  if (now.hands < owedHands && !captain.HasRead("tSailorsDeserted")) Miss("sailors");
}

void Belongings::RequireRestored(const Captain& captain) const {
  const Belongings now;
  RequireProperty(now, captain);
  for (const auto& [line, last] : solvedQuests) {
    const auto still = now.solvedQuests.find(line);
    // A line may have moved on to a higher number, but it may not have vanished or gone back.
    if (still == now.solvedQuests.end() || still->second < last) Miss(fmt::format("solved quest {}", last));
  }
  if (now.hands < hands || now.planks < planks || now.canvas < canvas || now.guns < guns) Miss("ships' good repair");
  if (now.area != area) Miss(fmt::format("last port, {}, and is in {}", area, now.area));
  // Must be equal, not just no worse, as neither kind of cargo is better than the other.
  if (now.dear != dear || now.cheap != cheap) Miss("port's prices");
}

// Looks only for less than before, so whatever he has gained passes.
void Belongings::RequireProperty(const Belongings& now, const Captain& captain) const {
  if (now.gold < gold) Miss(fmt::format("{} coins", gold - now.gold));
  if (now.bases < bases) Miss("base");
  RequireAll(grantedBases, now.grantedBases, "granted base");
  RequireShipsAndGoods(now, captain);
  RequireAll(hiddenTowns, now.hiddenTowns, "hidden town");
  for (const auto& [what, amount] : riches) {
    if (now.riches.at(what) < amount) Miss(fmt::format("{} of {} {}", amount - now.riches.at(what), amount, what));
  }
  // Only the fall to freelancer needs news. Passing from one nation's service to another's is no
  // loss here.
  if (home != now.home && now.home == eParty::freelancer && !HasHeardOfLetter(home, captain)) Miss("letter of marque");
  // Either message excuses the loss of towns altogether, as it is not matched to a particular one.
  if (!captain.HasRead("tTownLost") && !captain.HasRead("tQuestTownGivenUp")) RequireAll(towns, now.towns, "town");
}

void Belongings::RequireShipsAndGoods(const Belongings& now, const Captain& captain) const {
  std::array<int, kCargoKinds> owed = goods;
  for (const OwnShip& ship : ships) {
    if (now.Has(ship)) continue;
    if (!HasHeardOfLoss(ship, captain)) Miss("ship " + ship.name);
    // What went down with her is no longer owed: of 50 pieces, 20 of them in her hold, 30 remain.
    // This uses her hold as recorded, not as it was when she was lost.
    std::ranges::transform(owed, ship.hold, owed.begin(), std::minus());
  }
  // A delivery or a change of quest may have taken goods, so they are not compared then. The ships
  // have been checked by now in either case.
  if (captain.HasRead("tJobCargoDelivered") || quest != now.quest) return;
  for (eCargo good = kFirstTradeGood; good < eCargo::num; good = eCargo(int(good) + 1)) {
    const auto kind = size_t(good);
    // His merchants report their sales when he next comes to a base.
    const int missing = owed[kind] - now.goods[kind] - Player::infoMerchantsAutoCargo[kind];
    // With 30 owed, 18 in the holds and 12 in the merchants' account, nothing is missing.
    if (missing > 0 && !captain.HasRead("tMerchantAutoTradedInfo")) Miss(fmt::format("{} {}", missing, EnumName(good)));
  }
}
