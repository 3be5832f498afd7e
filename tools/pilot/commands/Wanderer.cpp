// A captain who never tires. He lives careers by chance, through the real screens, and only his fights are cut short.
// Whatever he does, the game must log no error, take him where he wanted or into a fight, and take nothing from him
// without a word.
#include <deque>
#include <regex>

#include "../Captain.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/project/Project.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/IngameUI.h"
#include "world/chart/PlaceTable.h"
#include "world/map/DescriptionWindow.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

using Quests = SideQuestsManager;

constexpr size_t kRememberedDeeds = 12;
constexpr int kVoyagesPerCareer = 25;
constexpr int kPurse = 20000;
/// A referee takes some seconds to declare a victory, and waits while a window is open.
constexpr int kAftermathFrames = 8 * 60;
constexpr float kOutOfSight = 3000;
constexpr std::array kShipTypes{304, 451, 651, 751, 851, 951, 1051, 1286};

/// What can be said of a job that ends.
constexpr std::array kJobEndings{"tPassengerPaid",         "tPassengerLeft",           "tJobCureEndOK",
                                 "tJobCureWrongPort",      "tJobEscortEndOK",          "tJobEscortWrongPort",
                                 "tJobEscortFailure",      "tJobCargoDelivered",       "tJobCargoNoCargo",
                                 "tJobCargoWrongPort",     "tJobAttackTownEnd",        "tJobAttackTownWrongPort",
                                 "tJobProtectTownEnd",     "tJobProtectTownWrongPort", "tJobCaptureShipEndOK",
                                 "tJobCaptureShipFailure", "tJobCaptureShipWrongPort"};

constexpr std::string_view kGoods = "bales of cotton";

/// What a captain would miss.
struct Belongings {
  int area = Player::area;
  eCargo dear = Player::expensiveCargo, cheap = Player::cheapCargo;
  int gold = Player::GetGold();
  int bases = Player::maxBaseArea;
  std::vector<int> grantedBases = Player::extraBasesRewards;
  std::vector<int> towns = Player::towns;
  std::vector<int> ships;
  eJob job = Player::job.GetJobType();
  int jobArea = Player::job.GetArea();
  const Quests::Quest* quest = Quests::activeQuest;
  std::vector<int> hiddenTowns = Player::hiddenTowns;
  /// Each with its name. None of them is ever spent by this captain.
  std::map<std::string_view, int> riches{{"experience", Player::experience},
                                         {"skill points", Player::skillPoints},
                                         {"rubies", Player::currentRubyCount},
                                         {"repair kits", Player::special.GetRepairKitCount()},
                                         {"charts", Player::maxMap},
                                         {"treasures", std::abs(Player::GetTreasureMap())},
                                         {kGoods, 0}};

  Belongings() {
    for (const ManifestPtr& item : Player::manifest) {
      ships.push_back(item->uid);
      if (item->hold) riches[kGoods] += item->hold->GetCount(eCargo::cotton);
    }
  }
};

/// A warehouse holds a third more once it has been read from a save.
std::string WithoutWarehouseSizes(const std::string& save) {
  static const std::regex kSize("(b,\\d+,0,\\d+,\\d+,\\d+,)\\d+");
  return std::regex_replace(save, kSize, "$1");
}

/// Whatever happens next, he can come back to what he has now.
bool IsSavedOnLeaving() {
  const bool baseWon = Player::attackingEnemyBase && Player::IsOwnBase(Player::area) &&
                       Player::area != Player::special.GetBaseUnderSiege();
  return Player::IsInBaseOrTown() || Player::attackTownVictory || baseWon;
}

class Wanderer {
public:
  Wanderer(Pilot& pilot, int seed) : pilot(pilot), captain(pilot), dice(seed) {}

  void Wander(int voyages) {
    try {
      // A scene that has only just begun may not have read the career yet.
      if (Scene::Name() == "sea") captain.Settle();
      saved = {};
      for (int voyage = 0; voyage < voyages; ++voyage) {
        const bool hasCareer = voyage == 0 && Scene::Name() == "sea";
        if (voyage % kVoyagesPerCareer == 0 && !hasCareer) BeginCareer();
        if (Player::IsInBaseOrTown()) {
          RunErrands();
        } else {
          MeetFate();
        }
        Chance(20) ? CrossOpenSea() : Voyage();
      }
      fmt::print("wander voyages {}\n", voyages);
    } catch (const PilotFailure&) {
      for (const std::string& deed : deeds) fmt::print("{}\n", deed);
      throw;
    }
  }

private:
  // ---- The career ----

  /// At some point of the story, with a fleet that can stand it.
  void BeginCareer() {
    Scene::Load("mainmenu");
    pilot.RunFrames(2);
    Player::ClearSavegame(false);
    Player::Init();
    Player::RemoveAllMissions();
    const auto step = eTask(dice.Range(int(eTask::towns), int(eTask::unavailable) + 1));
    while (Player::task < step) AdvanceStory();
    Player::day = Player::lastPaymentDay = dice.Range(0, 400);
    Player::AddExperience(dice.Range(0, 20000));
    for (int skills = dice.Range(0, 12); skills > 0; --skills) Player::upgrade.Add(Pick(EnumValues<eSkill>()));
    if (Chance(50)) Player::SetHomeParty(eParty(dice.Range(int(eParty::british), int(eParty::netherland) + 1)));
    Player::RemoveManifest(*Player::manifest.begin());
    Player::area = 101;
    for (int ships = dice.Range(1, Player::GetMaxFleetSize() + 1); ships > 0; --ships)
      Player::AddShip(Pick(kShipTypes));
    Player::StoreGameSave(Player::GetSaveString());
    Note("begins a career at {}, day {}, for {}", EnumName(Player::task), Player::day, EnumName(Player::homeParty));
    Scene::Load("sea");
    captain.Settle();
    saved = {};
  }

  static void AdvanceStory() {
    const std::string step = EnumName(Player::task);
    if (step.starts_with("base")) ++Player::maxBaseArea;
    if (step.starts_with("map") || Player::task == eTask::nextMap) ++Player::maxMap;
    Player::task = eTask(int(Player::task) + 1);
  }

  void Refit() {
    Player::SetGold(std::max(Player::GetGold(), kPurse));
    for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) {
      ship->hull = ship->hullLeft = ShipData::GetHull(*ship);
      ship->sail = ship->sailBack = ShipData::GetSail(*ship);
      ship->crew = ShipData::GetCrew(*ship);
      if (!ship->upgrade.Has(eUpgrade::mortar1)) ship->AddUpgrade(eUpgrade::mortar1);
      ship->hold->Clear();
      ship->hold->Add(eCargo::explball, 40);
      ship->hold->Add(eCargo::ball, 100);
      ship->hold->Add(eCargo::cotton, 2);
    }
  }

  // ---- In port ----

  void RunErrands() {
    Refit();
    if (Chance(40)) AskForWork();
    if (Chance(30)) SeeGiver();
    if (Chance(20)) WaitAshore();
    if (Chance(10)) LookInAtDice();
    if (Chance(15)) BuyRumour();
    if (Chance(15)) SendShipAway();
    if (Chance(10)) Player::FoundNextTreasureMap();
    if (Chance(10)) BesiegeBase();
    for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) ship->activeShip = Chance(80);
    Player::ActivateOneShipInPort();
    if (Chance(5)) Quit();
  }

  /// The calendar brings that too seldom.
  void BesiegeBase() {
    const int base = dice.Range(0, std::max(Player::maxBaseArea, 0) + 1);
    if (!Player::IsOwnBase(base) || base == Player::area || Player::special.GetBaseUnderSiege() >= 0) return;
    Player::special.SetBaseUnderSiege(base);
    Note("hears that his base {} is besieged", base);
  }

  void AskForWork() {
    if (!Captain::CanClick("TavernButton")) return;
    Belongings before;
    captain.Do("click TavernButton");
    if (Captain::CanClick("JobOffer/Take") && Chance(70)) {
      captain.Do("click JobOffer/Take");
      before.job = Player::job.GetJobType();
      before.jobArea = Player::job.GetArea();
      before.quest = nullptr;
      Note("takes a job: {} in {}", EnumName(before.job), before.jobArea);
    } else {
      Note("looks into the tavern");
    }
    captain.Settle();
    RequireKept(before);
  }

  void SeeGiver() {
    const int giver = dice.Range(0, 4);
    if (!Captain::CanClick(fmt::format("Giver{}", giver))) return;
    captain.Do("click Giver{}", giver);
    captain.Do("read-on");
    for (const char* answer : {"QuestWindow/Yes", "QuestWindow/Choice0"}) {
      if (Captain::CanClick(answer)) captain.Do("click {}", answer);
    }
    captain.Settle();
    Note("sees a giver, and has the quest {}", Quests::activeQuest ? Quests::activeQuest->name : "of nobody");
  }

  void WaitAshore() {
    if (!Captain::CanClick("AshoreMenu/Open")) return;
    Belongings before;
    captain.Do("click AshoreMenu/Open");
    if (!Captain::CanClick("WaitButton")) return captain.Settle();
    captain.Do("click WaitButton");
    const int days = Chance(50) ? 1 : 7;
    if (!Captain::CanClick(fmt::format("Skip{}", days))) return captain.Settle();
    captain.Forget();
    captain.ClickForNextScene(fmt::format("Skip{}", days));
    captain.Settle();
    Note("waits, and it is day {}", Player::day);
    RequireKept(before);
  }

  void LookInAtDice() {
    if (!Captain::CanClick("AshoreMenu/Open")) return;
    const Belongings before;
    captain.Forget();
    captain.Do("click AshoreMenu/Open");
    if (!Captain::CanClick("DiceButton")) return captain.Settle();
    Note("looks in at the dice table");
    captain.Do("click DiceButton");
    captain.Do("until-scene DicePoker");
    captain.Do("wait 1s");
    captain.Do("click Leave");
    captain.Do("until-scene sea");
    captain.Settle();
    RequireKept(before);
  }

  void BuyRumour() {
    captain.Do("click AshoreMenu/Open");
    if (Captain::CanClick("RumoursButton")) captain.Do("click RumoursButton");
    if (Captain::CanClick("Rumours/Offers/0")) captain.Do("click Rumours/Offers/0");
    captain.Settle();
    Note("listens to rumours");
  }

  void SendShipAway() {
    if (Player::GetShipsManifestsInArea(Player::area).size() < 2 || !Captain::CanClick("ShipInfoButton")) return;
    captain.Do("click ShipInfoButton");
    if (!Captain::CanClick("SendAway")) return captain.Settle();
    captain.Do("click SendAway");
    captain.Do("click {}/Send", Pick(std::array{"SafeTrade", "RiskyTrade", "Piracy"}));
    captain.Settle();
    Note("sends a ship away");
  }

  // ---- At sea ----

  void MeetFate() {
    const int roll = dice.Range(0, 100);
    if (roll < 60) return Win();
    if (roll < 75) return Flee();
    if (roll < 90) return Lose();
    Quit();
  }

  void Win() {
    Note("fights");
    const Belongings before;
    captain.Forget();
    if (Captain::HasFoes() || Player::attackTown) {
      const bool takesPrizes = Player::job.IsJobCaptureShip() && Chance(80);
      captain.Do("{}", takesPrizes ? "subdue-foes" : Player::attackTown ? "rout" : "sink-foes");
    }
    captain.Settle();
    pilot.RunFrames(kAftermathFrames);
    captain.ClearTheSea();
    RequireKept(before);
  }

  void Flee() {
    Note("flees");
    captain.Await("his escape", [&] {
      for (const Ref<Ship>& ship : ShipsManager::GetShips()) {
        if (ship && ship->party != eParty::player && ship->object->Position().x < kOutOfSight / 2)
          ship->object->Move(kRight * kOutOfSight);
      }
      captain.Settle();
      return captain.TryChart();
    });
  }

  void Lose() {
    Note("is beaten");
    captain.Do("defeat");
    const Ref<Object> ofThisScene = IngameUI::GetWindow();
    captain.Await("the way home", [&] {
      if (Captain::CanClick("DefeatWindow/BackToPort")) {
        captain.Do("click DefeatWindow/BackToPort");
      } else if (ofThisScene) {
        captain.AnswerWindow();
      }
      return !ofThisScene;
    });
    captain.Settle();
    RequireSaved();
  }

  void Quit() {
    Note("quits, and comes back");
    if (Player::IsInBaseOrTown()) saved = {};
    captain.Settle();
    captain.Do("click MenuButton");
    captain.Do("click Menu/Exit");
    pilot.RunFrames(5);
    if (Captain::CanClick("ExitWarning/Yes")) captain.Do("click ExitWarning/Yes");
    captain.Do("until-scene mainmenu");
    const std::string text = Player::LoadGameSave();
    Player::ClearAllMembers();
    Player::Init();
    if (const std::string readBack = Player::GetSaveString();
        WithoutWarehouseSizes(readBack) != WithoutWarehouseSizes(text))
      throw PilotFailure(fmt::format("the save reads back differently:\n{}\n{}", text, readBack));
    captain.Do("wait 1s");
    captain.Do("click Play");
    captain.Do("until-scene sea");
    captain.Settle();
    RequireSaved();
  }

  // ---- From one place to another ----

  struct Way {
    Location* place;
    const char* button;
  };

  void Voyage() {
    if (!Map::instance->object->IsActive()) captain.OpenChart();
    if (IsSavedOnLeaving()) saved = {};
    Belongings before;
    captain.Forget();
    const Way way = ChooseWay();
    Note("from {} to {} ({}), day {}", Player::area, way.place->area, way.button, Player::day);
    const int area = way.place->area;
    before.gold -= Player::GetTownFeeForCurrentFleet(way.place->party);
    captain.Do("choose-place {}", area);
    captain.ClickForNextScene(fmt::format("Description/{}", way.button));
    captain.Settle();
    RequireKept(before);
    RequireCompany(area);
    const bool assault = way.button == std::string_view("Attack") && Player::area == area;
    if (assault && !Player::attackTown) throw PilotFailure("the town that he came to attack lies at peace");
  }

  void CrossOpenSea() {
    if (!Player::openWorld) {
      captain.OpenChart();
      if (IsSavedOnLeaving()) saved = {};
      const Belongings before;
      captain.Forget();
      Note("from {} to the open sea, day {}", Player::area, Player::day);
      captain.ClickForNextScene("\"Sail the open sea\"");
      captain.Settle();
      RequireKept(before);
    }
    if (Chance(30)) return MeetFate();
    Belongings before;
    captain.Forget();
    const Location* treasure = Map::GetSoughtTreasureIsland();
    if (treasure && Chance(60)) {
      Note("seeks the treasure");
      captain.Dock(-1);
      captain.DigUpTreasure();
      return RequireKept(before);
    }
    std::vector<int> ports;
    for (const Location* place : Map::locations) {
      if (place->IsPort() && place->IsVisible() && place->IsPresent() && !Player::IsAreaBanned(place->area))
        ports.push_back(place->area);
    }
    const int port = Pick(ports);
    Note("docks in {}", port);
    before.gold -= 2000;
    captain.Dock(port);
    captain.Settle();
    RequireKept(before);
    RequireCompany(port);
  }

  /// After a voyage there.
  void RequireCompany(int area) {
    if (Player::area != area) Note("is waylaid in {}", Player::area);
    const bool atSea = !Player::IsInBaseOrTown();
    if (atSea ? !Captain::HasFoes() && !HasMission() : Player::area != area)
      throw PilotFailure(fmt::format("the fleet is in area {}, where nothing waits for it", Player::area));
    if (atSea && std::ssize(ShipControl::GetShips()) > Player::GetMaxFleetSize())
      throw PilotFailure(fmt::format("he has {} ships at sea", ShipControl::GetShips().size()));
    const bool isFight = Player::area == Player::job.GetArea() && Player::job.IsJobOnMission() &&
                         !Quests::ActiveQuestJob_IsMissionFindTreasure();
    if (isFight && !Captain::HasFoes()) throw PilotFailure("nobody is there whom he could fight for his job");
  }

  static bool HasMission() { return Player::startedMission != nullptr; }

  Way ChooseWay() {
    std::vector<Way> ways;
    for (Location* place : Map::locations) {
      place->UpdateOnEnable();
      if (!place->IsVisible() || !place->IsPresent()) continue;
      const DescriptionWindow::Offers offers = DescriptionWindow::OffersFor(*place);
      const bool isErrand = place->In(Player::job.GetArea());
      const bool isBesieged = place->In(Player::special.GetBaseUnderSiege());
      ways.insert(ways.end(), (offers.sail ? 3 : 0) * (isErrand || isBesieged ? 20 : 1), {place, "Sail"});
      ways.insert(ways.end(), (offers.attack ? 1 : 0) * (isErrand ? 60 : 1), {place, "Attack"});
      ways.insert(ways.end(), offers.switchToTown ? 10 : 0, {place, "Switch"});
    }
    if (ways.empty()) throw PilotFailure("the chart offers nowhere to go");
    return Pick(ways);
  }

  // ---- What is never right ----

  void RequireKept(const Belongings& before) const {
    const Belongings now;
    RequireProperty(before, now);
    const bool jobEnded = before.job != now.job || before.jobArea != now.jobArea;
    if (before.quest && before.quest != now.quest) {
      if (!captain.HasReadAnything()) Miss("quest " + before.quest->name);
    } else if (before.job != eJob::none && jobEnded &&
               std::ranges::none_of(kJobEndings, [&](const char* key) { return captain.HasRead(key); })) {
      Miss("job " + EnumName(before.job));
    }
  }

  /// After a defeat or a restart he has what he left his last port with.
  void RequireSaved() const {
    const Belongings now;
    RequireProperty(saved, now);
    if (now.area != saved.area) Miss(fmt::format("last port, {}, and is in {}", saved.area, now.area));
    if (now.dear != saved.dear || now.cheap != saved.cheap) Miss("port's prices");
  }

  void RequireProperty(const Belongings& before, const Belongings& now) const {
    if (now.gold < before.gold) Miss(fmt::format("{} coins", before.gold - now.gold));
    if (now.bases < before.bases) Miss("base");
    RequireAll(before.grantedBases, now.grantedBases, "granted base");
    const bool heardFromShips = captain.HasRead("tReportFromIndependentMissionInfo");
    if (!heardFromShips) RequireAll(before.ships, now.ships, "ship");
    RequireAll(before.hiddenTowns, now.hiddenTowns, "hidden town");
    const bool delivered = heardFromShips || captain.HasRead("tJobCargoDelivered") || before.quest != now.quest;
    for (const auto& [what, amount] : before.riches) {
      if (now.riches.at(what) < amount && !(delivered && what == kGoods))
        Miss(fmt::format("{} of {} {}", amount - now.riches.at(what), amount, what));
    }
    if (!captain.HasRead("tTownLost")) RequireAll(before.towns, now.towns, "town");
  }

  static void RequireAll(const std::vector<int>& before, const std::vector<int>& now, std::string_view what) {
    for (const int thing : before) {
      if (std::ranges::count(now, thing) == 0) Miss(fmt::format("{} {}", what, thing));
    }
  }

  [[noreturn]] static void Miss(const std::string& what) {
    throw PilotFailure("without a word the captain has lost his " + what);
  }

  // ---- Chance ----

  bool Chance(int percent) { return dice.Range(0, 100) < percent; }

  template <class Choices>
  std::ranges::range_value_t<Choices> Pick(const Choices& choices) {
    return choices[size_t(dice.Range(0, int(std::size(choices))))];
  }

  template <class... Arguments>
  void Note(fmt::format_string<Arguments...> deed, Arguments&&... arguments) {
    deeds.push_back(fmt::format(deed, std::forward<Arguments>(arguments)...));
    if (deeds.size() > kRememberedDeeds) deeds.pop_front();
  }

  Pilot& pilot;
  Captain captain;
  RandomStream dice;
  Belongings saved;
  std::deque<std::string> deeds;
};

const bool kRegistered = Pilot::AddCommands({
    {"wander VOYAGES [SEED]", "lives by chance, in this career and others; fails if one loses anything without a word",
     [](Pilot& pilot, Words& words) {
       const int voyages = words.Int();
       Wanderer(pilot, words.AtEnd() ? Random::Range(0, INT32_MAX) : words.Int()).Wander(voyages);
     }},
});

}  // namespace
