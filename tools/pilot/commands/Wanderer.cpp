// A captain who never tires. He lives careers by chance, through the real screens, and only his fights are cut short.
// Whatever he does, the game must log no error, take him where he wanted or into a fight, and take nothing from him
// without a word.
#include <deque>
#include <regex>

#include "../Survey.h"
#include "../Target.h"
#include "Belongings.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "engine/CloseRequest.h"
#include "engine/render/Screen.h"
#include "engine/scene/Hooks.h"
#include "engine/services/Prefs.h"
#include "missions/jobs/Job.h"
#include "missions/quests/project/Project.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/IngameUI.h"
#include "ui/text/Trl.h"
#include "world/chart/PlaceTable.h"
#include "world/map/DescriptionWindow.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

using Quests = SideQuestsManager;

// So many deeds are printed when a run fails, the last ones before the failure.
constexpr size_t kRememberedDeeds = 12;
constexpr int kPurse = 20000;
// Flee moves enemies this far, and leaves alone those beyond half of it.
constexpr float kOutOfSight = 3000;
constexpr std::array kShipTypes{304, 451, 651, 751, 851, 951, 1051, 1286};

/// What a save must come back with, field by field. Reading puts some figures of ships and warehouses right, the
/// minutes only count changes, and every arrival brings new missions.
std::vector<std::string> Lasting(const std::string& save) {
  // Positions in the save once it is split at the semicolons. They follow the save's layout and
  // must change with it.
  constexpr size_t kMinutes = 5, kStep = 8, kItems = 23;
  // Of a ship the first group is kept and the five numbers after it are dropped:
  // "s,1,304,Anne,2,9,9,9,9,9" becomes "304,Anne,2". Of a warehouse the last number goes. Being
  // static, the patterns are compiled once.
  static const std::regex kShip("s,\\d,(-?\\d+,[^,]*,\\d+),\\d+,\\d+,\\d+,\\d+,\\d+"),
      kWarehouse("(b,\\d+,0,\\d+,\\d+,\\d+,)\\d+");
  std::vector<std::string> fields = Str::Split(save, ';');
  // These are emptied and not erased, so that the positions behind them still hold.
  for (const size_t passing : {kMinutes, kStep}) fields.at(passing).clear();
  // Items and missions are each a count followed by that many fields. With "2" in field 23, the
  // items are 24 and 25 and the missions' count is field 26; if that says "3", fields 26 to 29 are
  // erased.
  const auto missions = fields.begin() + kItems + 1 + Str::ParseInt(fields.at(kItems)).value();
  fields.erase(missions, missions + 1 + Str::ParseInt(*missions).value());
  for (std::string& field : fields)
    field = std::regex_replace(std::regex_replace(field, kShip, "$1"), kWarehouse, "$1");
  return fields;
}

/// Whatever happens next, he can come back to what he has now.
bool IsSavedOnLeaving() {
  // A base counts as won once it is his own and no longer the one under siege.
  const bool baseWon = Player::attackingEnemyBase && Player::IsOwnBase(Player::area) &&
                       Player::area != Player::special.GetBaseUnderSiege();
  const bool cruising = Player::openWorld && Player::openWorldFromPort;
  return Player::IsInBaseOrTown() || Player::attackTownVictory || baseWon || cruising;
}

/// Whether a click there is part of the day's business, rather than a way out of the port or a new undertaking.
bool IsBusiness(const Clickable& thing) {
  constexpr std::array kOther{"TavernButton", "DiceButton", "MultiplayerButton", "RepaintButton"};
  // While the in-game UI is hidden, whatever can be clicked is fair game. Otherwise it must belong
  // to the port menu and not be on the list above.
  return !IngameUI::IsVisible() ||
         (Str::Contains(thing.object->Path(), "/PortMenu/") && std::ranges::count(kOther, thing.object->name) == 0);
}

// Plays one career after another and checks each stretch of it. The pattern is the same nearly
// everywhere: a Belongings is made and records what he has, something happens through the screens,
// and a Require call compares. The member "saved" is the longer memory, what he must get back
// after a defeat or a restart. Choices are drawn from one seeded stream, so adding or removing a
// draw changes everything that follows for a given seed.
class Wanderer {
public:
  Wanderer(Pilot& pilot, int seed) : pilot(pilot), captain(pilot), dice(seed) {}

  // Each round starts a new career if the sea scene is gone, or with a chance of 4 in 100. Then
  // come errands in port or an encounter at sea, and then a passage. A failure prints the
  // remembered deeds and is thrown on, so the command still fails; the tally appears only after a
  // full run.
  void Wander(int voyages) {
    try {
      // A scene that has only just begun may not have read the career yet.
      if (Scene::Name() == "sea") captain.Settle();
      saved = {};
      for (int voyage = 0; voyage < voyages; ++voyage) {
        if (Scene::Name() != "sea" || Chance(4)) BeginCareer();
        if (Player::IsInBaseOrTown()) {
          RunErrands();
        } else {
          MeetFate();
        }
        Chance(20) ? CrossOpenSea() : Voyage();
      }
      for (const auto& [deed, count] : tally) fmt::print("wander did {} {}\n", count, deed);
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
    // The old career is cleared away from the main menu, before Init makes a new one.
    Scene::Load("mainmenu");
    pilot.RunFrames(2);
    Player::ClearSavegame(false);
    Prefs::DeleteKey("SandboxStore_Owned");  // Or what money has bought would come back to him.
    Player::Init();
    // This must come before the first change below, since it compares the untouched career with
    // earlier ones.
    RequireUnusedCareer();
    Player::RemoveAllMissions();
    // The upper end of Range is exclusive, so the added one lets the last step be drawn as well.
    const auto step = eTask(dice.Range(int(eTask::towns), int(eTask::unavailable) + 1));
    while (Player::task < step) AdvanceStory();
    // Both days are set alike, so that the days skipped do not count as time since the last
    // payment. One career in ten may begin as late as day 99999, the others by day 399.
    Player::day = Player::lastPaymentDay = dice.Range(0, Chance(10) ? 100000 : 400);
    // About seven in ten quest lines are set as solved up to a random one of their quests.
    for (const auto& line : Quests::project.root->childs) {
      if (Chance(70))
        Quests::SetSolvedQuest(line->uid, line->childs[size_t(dice.Range(0, int(line->childs.size())))]->uid, 0);
    }
    Player::AddExperience(dice.Range(0, 20000));
    for (int skills = dice.Range(0, 12); skills > 0; --skills) Player::upgrade.Add(Pick(EnumValues<eSkill>()));
    Quests::addExtraBaseAsReward = Player::maxMap > 3 && Chance(40);
    if (Chance(50)) Player::SetHomeParty(eParty(dice.Range(int(eParty::british), int(eParty::netherland) + 1)));
    // The ship he starts with makes room for a fleet of one up to the greatest size allowed.
    Player::RemoveManifest(*Player::manifest.begin());
    Player::area = 101;
    for (int ships = dice.Range(1, Player::GetMaxFleetSize() + 1); ships > 0; --ships)
      Player::AddShip(Pick(kShipTypes));
    frugal = Chance(30);
    if (frugal) Player::SetGold(dice.Range(0, 1000));
    // Stored before the sea scene is loaded, so that the scene finds this career and not an empty
    // one.
    Player::StoreGameSave(Player::GetSaveString());
    Note("begins a {} career", frugal ? "frugal" : "carefree");
    Note("at {}, on day {}, for {}", EnumName(Player::task), Player::day, EnumName(Player::homeParty));
    Scene::Load("sea");
    captain.Settle();
    // Taken after settling, once the scene has read the career.
    saved = {};
  }

  /// Whatever has happened before, every career begins alike, but for the colour of the first ship and the language of
  /// her name.
  void RequireUnusedCareer() {
    // Strips the parts that are drawn at random, which would differ between any two careers.
    static const std::regex kDrawn("\\d+,cc0,uid\\d+");
    const std::string fresh = std::regex_replace(Player::GetSaveString(true), kDrawn, "");
    // try_emplace keeps an entry that is already there, so the first career in each language
    // becomes the yardstick for the later ones. The very first is compared with itself and passes.
    const std::string& first = newCareer.try_emplace(Trl::GetLanguage(), fresh).first->second;
    if (fresh != first) throw PilotFailure(fmt::format("a new career is not new:\n{}\n{}", first, fresh));
  }

  // Moves the story on by one step, and first raises what the step he leaves would have earned
  // him. The name is read before the task changes, because the counters depend on the old step:
  // leaving one whose name starts with "base" adds a base, and one with "map" a map.
  static void AdvanceStory() {
    const std::string step = EnumName(Player::task);
    if (Player::task == eTask::destroyPirateShip) Player::maxBaseArea = 0;
    if (step.starts_with("base")) ++Player::maxBaseArea;
    if (step.starts_with("map") || Player::task == eTask::nextMap) ++Player::maxMap;
    Player::task = eTask(int(Player::task) + 1);
  }

  /// A carefree captain lacks for nothing.
  void Refit() {
    // Gold is only ever raised: 500 becomes 20000, while 25000 stays.
    Player::SetGold(std::max(Player::GetGold(), kPurse));
    Player::upgrade.Add(eSkill::hooks);
    for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) {
      // Each of these figures is held twice, and both copies must agree for the ship to count as
      // whole.
      ship->hull = ship->hullLeft = ShipData::GetHull(*ship);
      ship->sail = ship->sailBack = ShipData::GetSail(*ship);
      ship->crew = ShipData::GetCrew(*ship);
      if (!ship->upgrade.Has(eUpgrade::mortar1)) ship->AddUpgrade(eUpgrade::mortar1);
      // Emptied first, so that the amounts below are exact and do not pile up with every visit.
      ship->hold->Clear();
      ship->hold->Add(eCargo::explball, 40);
      ship->hold->Add(eCargo::ball, 100);
      ship->hold->Add(eCargo::cotton, 2);
    }
  }

  // ---- In port ----

  void RunErrands() {
    // A frugal captain skips this and lives on what he has. It has to come before the save below,
    // or the gifts would not be part of it.
    if (!frugal) Refit();
    if (Chance(10)) Player::FoundNextTreasureMap();
    if (Chance(10)) BesiegeBase();
    Player::Save();  // From here on, the game itself keeps all that he does.
    if (Chance(40)) AskForWork();
    if (Chance(50)) SeeGiver();
    if (Chance(20)) WaitAshore();
    if (Chance(10)) LookInAtDice();
    if (Chance(10)) LookInAtMultiplayer();
    if (Chance(15)) SendShipAway();
    if (Chance(40)) DoBusiness();
    // Ships without a sailing crew stay in port, and so does one in five of the others. That can
    // leave none ready, which OpenChart makes good through ReadyOneShip.
    for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area))
      ship->activeShip = ship->HasSailCrew() && Chance(80);
    if (Chance(5)) ComeBackLater();
  }

  /// Whatever he has spent, sold and paid off, one ship can always put to sea.
  void ReadyOneShip() {
    Note("readies a ship");
    if (Captain::CanClick("CrewButton")) captain.Do("click CrewButton");
    // Hires until the button is gone, but clicks it ten times at most.
    for (int hundreds = 0; hundreds < 10 && Captain::CanClick("Hire100"); ++hundreds) captain.Do("click Hire100");
    captain.Settle();
    captain.Do("click FleetButton");
    if (Captain::CanClick("FleetWindow/SetSail")) captain.Do("click FleetWindow/SetSail");
    captain.Settle();
    // Being left with no ship that can sail would end the career in port, so it counts as a fault
    // of the game.
    if (Player::GetNumberOfShipsReadyToSail() == 0) throw PilotFailure("none of his ships can be made ready to sail");
  }

  void OpenChart() {
    if (Player::IsInBaseOrTown() && Player::GetNumberOfShipsReadyToSail() == 0) ReadyOneShip();
    captain.OpenChart();
  }

  /// Buys, sells, builds, signs on, pays off: whatever the windows of the port let him do.
  void DoBusiness() {
    // Checks on two levels: every click is held against a snapshot of its own, and the whole round
    // against this one.
    Belongings before;
    captain.Forget();
    for (int clicks = dice.Range(3, 15); clicks > 0 && Scene::Name() == "sea"; --clicks) {
      // Gathered anew for every click, since the last one may have opened or closed a window.
      std::vector<Clickable> things = Clickables();
      std::erase_if(things, [](const Clickable& thing) { return !IsBusiness(thing); });
      if (!things.empty()) {
        const Clickable thing = Pick(things);
        Note("clicks {}", thing.object->name);
        // The click command takes fractions of the screen, so x = 960 on a width of 1920 becomes
        // 0.5.
        const Vec2 point = thing.point / Screen::Size();
        const Belongings beforeDeal;
        captain.Do("click {} {}", point.x, point.y);
        pilot.RunFrames(10);
        beforeDeal.RequireFairDeal();
      }
    }
    const Belongings beforeClosing;
    captain.Settle();
    beforeClosing.RequireFairDeal();
    // This snapshot is older than all his dealings, so what he has parted with is given up before
    // the last comparison.
    before.Forgo();
    before.RequireKeptAshore(captain);
  }

  /// The calendar brings that too seldom.
  void BesiegeBase() {
    // His bases are the extra ones and those numbered from 0 to maxBaseArea. If that is negative
    // and there are no extra ones, he has none.
    std::vector<int> bases = Player::extraBasesRewards;
    for (int area = 0; area <= Player::maxBaseArea; ++area) bases.push_back(area);
    if (bases.empty()) return;
    const int base = Pick(bases);
    // Spares the base he is in, and allows no second siege while one is on; a negative number
    // means that there is none. Nothing else is tried instead.
    if (base == Player::area || Player::special.GetBaseUnderSiege() >= 0) return;
    Player::special.SetBaseUnderSiege(base);
    Note("hears that his base {} is besieged", base);
  }

  void AskForWork() {
    if (!Captain::CanClick("TavernButton")) return;
    Belongings before;
    captain.Forget();
    captain.Do("click TavernButton");
    if (Captain::CanClick("JobOffer/Take") && Chance(70)) {
      captain.Do("click JobOffer/Take");
      // Taking work is a change he agreed to, so the snapshot is brought up to date. The job
      // displaces his quest, hence the null.
      before.job = Player::job.GetJobType();
      before.jobArea = Player::job.GetArea();
      before.quest = nullptr;
      Note("takes a job: {} in {}", EnumName(before.job), before.jobArea);
    } else {
      Note("looks into the tavern");
    }
    captain.Settle();
    before.RequireKeptAshore(captain);
  }

  void SeeGiver() {
    std::vector<std::string> givers{"Giver0", "Giver1", "Giver2", "Giver3"};
    // Givers who are not there to be clicked drop out before one is picked.
    std::erase_if(givers, [](const std::string& giver) { return !Captain::CanClick(giver); });
    if (givers.empty()) return;
    Belongings before;
    captain.Forget();
    captain.Do("click {}", Pick(givers));
    captain.Do("read-on");
    captain.Look();
    // Both answers are tried in turn, each only if it is on show.
    for (const char* answer : {"QuestWindow/Yes", "QuestWindow/Choice0"}) {
      if (Captain::CanClick(answer)) captain.Do("click {}", answer);
    }
    captain.Settle();
    // The minimum only lowers what is expected: with 500 before and 450 now, 450 is enough, while
    // a gift leaves the 500.
    before.gold = std::min(before.gold, Player::GetGold());  // Some ask for a fee.
    before.RequireKeptAshore(captain);
    Note("has the quest {}", Quests::activeQuest ? Quests::activeQuest->name : "of nobody");
  }

  void WaitAshore() {
    if (!Captain::CanClick("AshoreMenu/Open")) return;
    Belongings before;
    captain.Do("click AshoreMenu/Open");
    // Settling on the way out closes the menu that was opened above. The other early returns after
    // a click do the same.
    if (!Captain::CanClick("WaitButton")) return captain.Settle();
    captain.Do("click WaitButton");
    const int days = Chance(50) ? 1 : 7;
    if (!Captain::CanClick(fmt::format("Skip{}", days))) return captain.Settle();
    captain.Forget();
    captain.ClickForNextScene(fmt::format("Skip{}", days));
    captain.Settle();
    Note("waits, and it is day {}", Player::day);
    before.RequireKeptAshore(captain);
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
    before.RequireKeptAshore(captain);
  }

  void LookInAtMultiplayer() {
    const Belongings before;
    captain.Forget();
    Note("looks into the multiplayer menu");
    CloudSave_UserSession::logged_player_name = "Anne";  // The nameless are not let out again.
    captain.Do("send Mission_UI StartMulti");
    captain.Do("until-scene MultiStart");
    // Presses Escape again each second until the sea scene is back, as one press may close no more
    // than one screen.
    captain.Await("the way back", [&] {
      captain.Do("key Escape");
      captain.Do("wait 1s");
      return Scene::Name() == "sea";
    });
    captain.Settle();
    before.RequireKeptAshore(captain);
  }

  void SendShipAway() {
    // At least two ships must be here, so that one is left to him.
    if (Player::GetShipsManifestsInArea(Player::area).size() < 2 || !Captain::CanClick("ShipInfoButton")) return;
    captain.Do("click ShipInfoButton");
    if (!Captain::CanClick("SendAway")) return captain.Settle();
    captain.Do("click SendAway");
    const std::string trade = fmt::format("{}/Send", Pick(std::array{"SafeTrade", "RiskyTrade", "Piracy"}));
    if (Captain::CanClick(trade)) captain.Do("click {}", trade);
    captain.Settle();
    Note("sends a ship away");
  }

  // ---- At sea ----

  void MeetFate() {
    captain.Settle();  // Nothing happens to him while he looks at the chart.
    // Of a hundred rolls 60 are won, 15 fled and 15 lost; the last 10 leave the game and come
    // back.
    const int roll = dice.Range(0, 100);
    if (roll < 60) return Win();
    if (roll < 75) return Flee();
    if (roll < 90) return Lose();
    ComeBackLater();
  }

  // Fights by commands, then clears the sea and checks two things: that he has kept his
  // belongings, and that a town or base he attacked has really fallen. The first comparison is
  // with "before", unless he finds himself back in port, where "saved" counts.
  void Win() {
    Note("fights in {}", Place());
    const Belongings before;
    captain.Forget();
    const bool mauled = Chance(30);
    if (mauled) TakeDamage();
    if (Captain::HasFoes() || Player::attackTown) {
      // No prizes are taken when a town is attacked. A job to capture a ship raises the chance
      // from 50 to 80 in 100.
      const bool takesPrizes = !Player::attackTown && Chance(Player::job.IsJobCaptureShip() ? 80 : 50);
      captain.Do("{}", takesPrizes ? "subdue-foes" : Player::attackTown ? "rout" : "sink-foes");
    }
    if (!mauled) TakePrize();  // Coming alongside could sink a wreck.
    captain.ClearTheSea();
    // A quest that has failed sends him back there.
    if (Player::IsInBaseOrTown()) return saved.RequireRestored(captain);
    before.RequireKept(captain);
    const bool heldBase = Player::IsOwnBase(Player::area) && Player::area != Player::special.GetBaseUnderSiege();
    if ((Player::attackTown && !Player::attackTownVictory) || (Player::attackingEnemyBase && !heldBase))
      throw PilotFailure("he may sail away before the port that he has won is his");
  }

  /// Boards a ship that has struck, if there is one, and mans her.
  void TakePrize() {
    const ShipsManager::Ships ships = ShipsManager::GetShips();
    // Only a ship under the white flag will do, and not a cargo type. The list is a copy and may
    // hold null entries.
    const auto prize = std::ranges::find_if(ships, [](const Ref<Ship>& ship) {
      return ship && ship->party == eParty::whiteFlag && !ShipData::IsCargo(ship->manifest->typeID);
    });
    if (prize == ships.end() || !ShipControl::GetShip()) return;
    captain.Settle();
    (*prize)->object->name = "Prize";
    // The name given above is what lets the command find her. Twelve metres off, the button for
    // boarding has four seconds at 60 frames each to appear; if it does not, he lets her go.
    captain.Do("alongside Prize 12");
    if (!pilot.RunUntil([] { return Captain::CanClick("BoardButton"); }, 4 * 60)) return;
    captain.Do("click BoardButton");
    // The order appears twice, so that a second button of that name is pressed too if the first
    // click brings one up.
    for (const char* order : {"Capture", "Capture", "CastOff"}) {
      if (Captain::CanClick(order)) captain.Do("click {}", order);
    }
    Note("boards a prize, and has {} ships", ShipControl::GetShips().size());
  }

  /// Perhaps one of several ships is lost.
  void TakeDamage() {
    const std::vector<Ref<Ship>> fleet = ShipControl::GetShips();
    for (const Ref<Ship>& ship : fleet) {
      Manifest& papers = *ship->manifest;
      // Leaves at least one point: a hull of 100 comes out between 26 and 100. The crew likewise
      // keeps at least one hand.
      papers.SetHull(dice.Range(papers.GetHull() / 4, papers.GetHull()) + 1);
      papers.crew = dice.Range(1, papers.crew + 1);
    }
    // A single ship is spared, since losing her would be a defeat and not a loss within a fight.
    if (fleet.size() < 2 || Chance(50)) return;
    Note("loses a ship");
    const Ref<Ship> victim = Pick(fleet);
    // She goes down, or strikes for want of hands.
    Chance(50) ? victim->HitHull(ShipRules::kFatalDamage, eParty::player, false)
               : victim->HitCrew(ShipRules::kFatalDamage, false, eParty::player);
    captain.Do("wait 1s");
    captain.Look();
    captain.Do("wait 8s");
  }

  void Flee() {
    Note("flees from {}", Place());
    captain.Await("his escape", [&] {
      // Repeated until the chart opens. An enemy at x = 200 lands at 3200, past the limit of 1500,
      // and is left alone from then on. One at -2000 needs two rounds: 1000, then 4000.
      for (const Ref<Ship>& ship : ShipsManager::GetShips()) {
        if (ship && ship->party != eParty::player && ship->object->Position().x < kOutOfSight / 2)
          ship->object->Move(kRight * kOutOfSight);
      }
      captain.Settle();
      return captain.TryChart();
    });
  }

  void Lose() {
    // Read before the defeat, because this is the state that the game has to bring him back to.
    const std::string stored = Player::LoadGameSave();
    // A reference to a window of this scene, which turns null once the scene is torn down. The
    // wait below uses that to tell when he has left.
    const Ref<Object> ofThisScene = IngameUI::GetWindow();
    if (Chance(50) || !ShipControl::GetShip()) {
      Note("is beaten in {}", Place());
      captain.Do("defeat");
    } else {
      Note("goes down with all hands in {}", Place());
      for (const Ref<Ship>& ship : ShipControl::GetShips())
        ship->HitHull(ShipRules::kFatalDamage, eParty::player, false);
    }
    captain.Await("the way home", [&] {
      if (Captain::CanClick("DefeatWindow/BackToPort")) {
        captain.Do("click DefeatWindow/BackToPort");
      } else if (ofThisScene) {
        captain.AnswerWindow();
      }
      return !ofThisScene;
    });
    RequireRestored(stored);
  }

  void ComeBackLater() {
    captain.Settle();
    // In port the game keeps what he does, so the present state is what must come back. At sea the
    // older snapshot stands.
    if (Player::IsInBaseOrTown()) saved = {};
    // Three in ten times he crashes. Of the remaining seven in ten, three in ten close the window,
    // about 21 in 100 overall, and the other 49 quit through the menu.
    if (Chance(30)) return CrashAndComeBack();
    if (Chance(30)) return CloseGameWindow();
    Note("quits from {}, and comes back", Place());
    captain.Do("click MenuButton");
    captain.Do("click Menu/Exit");
    pilot.RunFrames(5);
    if (Captain::CanClick("ExitWarning/Yes")) captain.Do("click ExitWarning/Yes");
    captain.Do("until-scene mainmenu");
    ComeBack();
  }

  void CloseGameWindow() {
    Note("closes the window in {}", Place());
    // Must be asked before the request, while the state it judges is still the one he leaves.
    const bool losesNothing = IsSavedOnLeaving();
    CloseRequest::Make();
    pilot.RunFrames(3);
    if (Captain::CanClick("CloseWarning/Question/No")) {
      if (Chance(50)) {
        captain.Do("click CloseWarning/Question/No");
        return captain.Settle();
      }
      CloseRequest::Make();
    } else if (!losesNothing) {
      throw PilotFailure("nobody asks him before the game ends at sea");
    }
    // The process goes on, so the hook for quitting is called by hand, and loading the main menu
    // stands for the next start.
    Hooks::Quitting();
    Scene::Load("mainmenu");
    pilot.RunFrames(2);
    ComeBack();
  }

  // Unlike the orderly ways out, this calls no hook for quitting, so only what was stored earlier
  // can come back.
  void CrashAndComeBack() {
    Note("is thrown out of the game from {}, and comes back", Place());
    Scene::Load("mainmenu");
    pilot.RunFrames(2);
    ComeBack();
  }

  // Checks the save twice: right after the members have been cleared and read anew, and again once
  // the sea scene has taken over. The stored text is fetched first, as the yardstick for both.
  void ComeBack() {
    const std::string stored = Player::LoadGameSave();
    Player::ClearAllMembers();
    Player::Init();
    RequireSame(stored);
    if (Chance(20)) Survey::PlayIn(Pick(std::array{"EN", "ES"}));
    LeaveMainMenu();
    RequireRestored(stored);
  }

  void LeaveMainMenu() {
    // Every round gives the menu 30 frames and then tries both buttons, until the sea scene is
    // there.
    captain.Await("the sea", [&] {
      pilot.RunFrames(30);
      if (Captain::CanClick("Stage/Done")) captain.Do("click Stage/Done");  // An advertisement.
      if (Captain::CanClick("Play")) captain.Do("click Play");
      return Scene::Name() == "sea";
    });
  }

  void RequireRestored(const std::string& stored) {
    // Noted before settling, because the job may be paid out while the windows are closed.
    const bool wasHired = Player::job.Has();
    captain.Settle();
    // He may have taken the town by storm, and sailed on before he could deliver anything.
    const bool isPaidOnlyNow = wasHired && !Player::job.Has();
    // A job paid out in the meantime rightly changes the save, so the comparison by field is left
    // out; his belongings are still checked.
    if (!isPaidOnlyNow) RequireSame(stored);
    saved.RequireRestored(captain);
  }

  static void RequireSame(const std::string& stored) {
    const std::vector<std::string> before = Lasting(stored), now = Lasting(Player::GetSaveString());
    // Runs to the longer of the two lists, so a missing or extra field is a difference as well:
    // with 40 fields against 41, the loop fails at index 40 at the latest.
    for (size_t i = 0; i < std::max(before.size(), now.size()); ++i) {
      if (i >= before.size() || i >= now.size() || before[i] != now[i])
        throw PilotFailure(
            fmt::format("field {} of the save reads back differently:\n{}\n{}", i, stored, Player::GetSaveString()));
    }
  }

  // ---- From one place to another ----

  void TakeLeave() {
    // Where leaving would not save, the older snapshot stays, since that is what he would fall
    // back to.
    if (IsSavedOnLeaving()) saved = {};
    const int fleet = Player::IsInBaseOrTown() ? 0 : Player::GetNumberOfShipsReadyToSail();
    // From port the limit is the greatest fleet size. From the sea, prizes may already exceed it:
    // with a limit of 5 and 7 ships ready, 7 are allowed.
    fleetLimit = std::max(Player::GetMaxFleetSize(), fleet);
  }

  // One offer of the chart. The button is both the last part of the path that is clicked and the
  // mark by which Voyage knows an attack, and the owner decides the town's fee.
  struct Way {
    int area;
    eParty owner;
    const char* button;
  };

  void Voyage() {
    // The chart may be open already, and is then used as it is.
    if (!Map::instance->object->IsActive()) OpenChart();
    Belongings before;
    captain.Forget();
    Way way = Depart(before);
    while (Chance(15) && HurriesOn()) way = Depart(before);
    // Left out when he has a job, which a restart would end.
    if (Player::IsInBaseOrTown() && before.job == eJob::none && Chance(15)) LookAway();
    captain.Settle();
    before.RequireKept(captain);
    RequireCompany(way.area);
    // Meeting somebody on the way puts him in another area, and then no attack is expected. The
    // view is there to compare the text and not the pointers.
    const bool assault = way.button == std::string_view("Attack") && Player::area == way.area;
    if (assault && !Player::attackTown) throw PilotFailure("the town that he came to attack lies at peace");
  }

  /// By the open chart.
  Way Depart(Belongings& before) {
    TakeLeave();
    const Way way = ChooseWay();
    Note("chooses to {} to {} from {}, day {}", way.button, way.area, Player::area, Player::day);
    // The fee is expected, so it comes off the snapshot before he sails.
    before.gold -= Player::GetTownFeeForCurrentFleet(way.owner);
    captain.Do("choose-place {}", way.area);
    captain.ClickForNextScene(fmt::format("Description/{}", way.button));
    return way;
  }

  /// In port he has the chart open again before he has heard any news.
  bool HurriesOn() {
    const auto maySail = [] { return Captain::CanClick("MapButton/Open"); };
    pilot.RunUntil(maySail, 5 * 60);
    // After these frames the button is tested again, since a window may have covered it by then.
    pilot.RunFrames(3);  // His crew may want their wages first.
    if (!maySail() || !Player::IsInBaseOrTown()) return false;
    captain.Do("click MapButton/Open");
    pilot.RunFrames(60);
    if (!Captain::CanClick("Map/TopLeft/ShowShips")) return false;
    Note("is in a hurry");
    return true;
  }

  /// The game ends before he has heard any news, and the next one has to bring it. A job would end with it.
  void LookAway() {
    Note("is thrown out of the game as he arrives");
    Scene::Load("mainmenu");
    pilot.RunFrames(2);
    Player::ClearAllMembers();
    LeaveMainMenu();
  }

  void CrossOpenSea() {
    if (!Player::openWorld) {
      OpenChart();
      // Without that button he takes an ordinary passage by the chart that is already open.
      if (!Captain::CanClick("\"Sail the open sea\"")) return Voyage();
      TakeLeave();
      const Belongings before;
      captain.Forget();
      Note("puts to the open sea from {}, day {}", Player::area, Player::day);
      captain.ClickForNextScene("\"Sail the open sea\"");
      captain.Settle();
      before.RequireKept(captain);
    }
    // Reached by way of the branch above or straight away, if he was already on the open sea.
    if (Chance(30)) return MeetFate();
    Belongings before;
    captain.Forget();
    const Location* treasure = Map::GetSoughtTreasureIsland();
    if (treasure && Chance(60)) {
      // As with sail-near, -1 stands for the treasure island that he seeks.
      captain.Dock(-1);
      return Chance(70) ? DigUpTreasure(before) : LeaveTreasure(before);
    }
    std::vector<const Location*> ports;
    for (const Location* place : Map::locations) {
      // Offers only ports that he can see, that are there at present and that have not banned him.
      if (place->IsPort() && place->IsVisible() && place->IsPresent() && !Player::IsAreaBanned(place->area))
        ports.push_back(place);
    }
    const Location& port = *Pick(ports);
    Note("docks in {}", port.area);
    const int area = port.area;
    // Taken off before he docks, while the port's owner and the size of his fleet are those that
    // the fee depends on.
    before.gold -= Player::GetTownFeeForCurrentFleet(port.party);
    TakeLeave();
    captain.Dock(area);
    captain.Settle();
    before.RequireKept(captain);
    RequireCompany(area);
  }

  void DigUpTreasure(const Belongings& before) {
    Note("digs up the treasure");
    captain.DigUpTreasure();
    before.RequireKept(captain);
  }

  void LeaveTreasure(const Belongings& before) {
    Note("leaves the treasure");
    captain.Do("until-scene TreasureIsland");
    captain.Do("wait 2s");
    // Here the restart makes its own comparison with the save, and the snapshot passed in goes
    // unused.
    if (Chance(20)) return CrashAndComeBack();
    captain.Do("click \"OK\"");
    captain.Do("click LeaveButton");
    captain.Do("click Leave/Yes");
    captain.Await("the sea", [&] {
      captain.AnswerWindow();
      pilot.RunFrames();
      return Scene::Name() == "sea";
    });
    captain.Settle();
    before.RequireKept(captain);
  }

  /// After a voyage there.
  void RequireCompany(int area) {
    const bool atSea = !Player::IsInBaseOrTown();
    if (Player::area != area) Note("meets {} with a job: {}", Place(), EnumName(Player::job.type));
    // At sea any area will do, as long as a mission has started and another party's ship is there.
    // In port it must be the very area he chose.
    if (atSea ? !Player::startedMission || !HasCompany() : Player::area != area)
      throw PilotFailure(fmt::format("the fleet is in area {}, where nothing waits for it", Player::area));
    // ssize is signed, so it compares cleanly with the int limit.
    if (atSea && std::ssize(ShipControl::GetShips()) > fleetLimit)
      throw PilotFailure(fmt::format("he has {} ships at sea", ShipControl::GetShips().size()));
    // A job that is to be done in this area by fighting must find enemies, except when its mission
    // is to find a treasure.
    const bool isFight = Player::area == Player::job.GetArea() && Player::job.IsJobOnMission() &&
                         !Quests::ActiveQuestJob_IsMissionFindTreasure();
    if (isFight && !Captain::HasFoes()) throw PilotFailure("nobody is there whom he could fight for his job");
  }

  /// The kind of it, for the record.
  static std::string Place() {
    if (Player::openWorld) return "the open world";
    return Player::startedMission ? EnumName(Player::startedMission->type) : "nothing";
  }

  static bool HasCompany() {
    return std::ranges::any_of(ShipsManager::GetShips(),
                               [](const Ref<Ship>& ship) { return ship && ship->party != eParty::player; });
  }

  Way ChooseWay() {
    std::vector<Way> ways;
    for (Location* place : Map::locations) {
      // Brings the place up to date before its visibility and offers are asked for.
      place->UpdateOnEnable();
      if (!place->IsVisible() || !place->IsPresent()) continue;
      const DescriptionWindow::Offers offers = DescriptionWindow::OffersFor(*place);
      const bool calls =
          place->In(Player::special.GetBaseUnderSiege()) || Quests::IsEnabledQuestsGiverTown(place->area);
      // The place of his job always counts as an errand, a besieged base or a town with a quest
      // only half the time.
      const bool isErrand = place->In(Player::job.GetArea()) || (calls && Chance(50));
      // Copies serve as weights for the even draw below. Sailing counts 3, or 180 for an errand,
      // so against 20 ordinary places with 60 copies between them, one errand is chosen three
      // times out of four. An attack counts 1 or 60, and switching a flat 10.
      ways.insert(ways.end(), (offers.sail ? 3 : 0) * (isErrand ? 60 : 1), {place->area, place->party, "Sail"});
      ways.insert(ways.end(), (offers.attack ? 1 : 0) * (isErrand ? 60 : 1), {place->area, place->party, "Attack"});
      ways.insert(ways.end(), offers.switchToTown ? 10 : 0, {place->area, place->party, "Switch"});
    }
    if (ways.empty()) throw PilotFailure("the chart offers nowhere to go");
    return Pick(ways);
  }

  // ---- Chance ----

  bool Chance(int percent) { return dice.Range(0, 100) < percent; }

  // Every choice is equally likely and comes back by value, so it outlives the list. The list must
  // not be empty.
  template <class Choices>
  std::ranges::range_value_t<Choices> Pick(const Choices& choices) {
    return choices[size_t(dice.Range(0, int(std::size(choices))))];
  }

  template <class... Arguments>
  void Note(fmt::format_string<Arguments...> deed, Arguments&&... arguments) {
    deeds.push_back(fmt::format(deed, std::forward<Arguments>(arguments)...));
    // The key ends before the first digit or comma, so "docks in 12" and "docks in 40" count as
    // one deed, and "waits, and it is day 8" becomes "waits". Without either, the whole text is
    // the key.
    ++tally[deeds.back().substr(0, deeds.back().find_first_of("0123456789,"))];
    if (deeds.size() > kRememberedDeeds) deeds.pop_front();
  }

  Pilot& pilot;
  // Built from the same pilot as the member above, so both drive one game.
  Captain captain;
  RandomStream dice;
  // What the last save has to give back. It is renewed when a career begins, and when he leaves or
  // quits from where his state is kept.
  Belongings saved;
  std::map<std::string, std::string> newCareer;  ///< By language.
  int fleetLimit = 0;                            ///< Prizes may go home with him.
  bool frugal = false;                           ///< Pays for everything himself.
  std::deque<std::string> deeds;
  std::map<std::string, int> tally;  ///< Of his deeds, without places and days.
};

const bool kRegistered = Pilot::AddCommands({
    {"wander VOYAGES [SEED]", "lives by chance, in this career and others; fails if one loses anything without a word",
     [](Pilot& pilot, Words& words) {
       // Read in a statement of its own, so that the count is taken from the words before the
       // seed.
       const int voyages = words.Int();
       Wanderer(pilot, words.AtEnd() ? Random::Range(0, INT32_MAX) : words.Int()).Wander(voyages);
     }},
});

}  // namespace
