/*
 * Plays a captain's stay in port by clicking through the game's own windows. Run draws by chance
 * which errands he goes on, while Haggle does nothing but click about with a full purse. Most
 * errands keep to one order: note his Belongings, Forget, click, Settle, and then require that he
 * still has them. An errand whose button is not there ends early, so each can be tried in whatever
 * port he is.
 */
#include "Errands.h"

#include "../../Target.h"
#include "Belongings.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Screen.h"
#include "missions/jobs/Job.h"
#include "missions/quests/project/Project.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/IngameUI.h"

namespace {

constexpr int kPurse = 20000;

/// A carefree captain lacks for nothing.
void Refit() {
  // The greater sum counts: 500 becomes 20000, but 35000 stays as it is.
  Player::SetGold(std::max(Player::GetGold(), kPurse));
  Player::upgrade.Add(eSkill::hooks);
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) {
    ship->hull = ship->hullLeft = ShipData::GetHull(*ship);
    ship->sail = ship->sailBack = ShipData::GetSail(*ship);
    ship->crew = ShipData::GetCrew(*ship);
    if (!ship->upgrade.Has(eUpgrade::mortar1)) ship->AddUpgrade(eUpgrade::mortar1);
    // Emptied first, or the cargo would pile up with each port he visits.
    ship->hold->Clear();
    ship->hold->Add(eCargo::explball, 40);
    ship->hold->Add(eCargo::ball, 100);
    ship->hold->Add(eCargo::cotton, 2);
  }
}

/// Whether a click there is part of the day's business, rather than a way out of the port or a new undertaking.
bool IsBusiness(const Clickable& thing) {
  // These are refused wherever they appear. The tavern, the dice table and the multiplayer menu
  // have errands of their own, which know the way back.
  constexpr std::array kOther{"TavernButton", "DiceButton", "MultiplayerButton", "RepaintButton", "OpenWorld", "Sail",
                              "Attack",       "Switch",     "Demolish",          "TipButton"};
  if (std::ranges::count(kOther, thing.object->name) > 0) return false;
  // While the ingame window is visible, only what lies under the port menu counts. Otherwise
  // whatever is left may be clicked.
  return !IngameUI::IsVisible() || Str::Contains(thing.object->Path(), "/PortMenu/");
}

}  // namespace

void Errands::Run(bool frugal) {
  if (!frugal) Refit();
  if (captain.Chance(10)) Player::FoundNextTreasureMap();
  if (captain.Chance(10)) BesiegeBase();
  Player::Save();  // From here on, the game itself keeps all that he does.
  if (captain.Chance(40)) AskForWork();
  if (captain.Chance(50)) SeeGiver();
  if (captain.Chance(20)) WaitAshore();
  if (captain.Chance(10)) LookInAtDice();
  if (captain.Chance(10)) LookInAtMultiplayer();
  if (captain.Chance(15)) SendShipAway();
  if (captain.Chance(40)) DoBusiness(captain.Roll(3, 15));
  // Drawn anew for each ship, and never true for one without hands for her sails. All may stay
  // behind by this; Voyages::OpenChart then readies one.
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area))
    ship->activeShip = ship->HasSailCrew() && captain.Chance(80);
}

void Errands::Haggle(int clicks) {
  constexpr int kVisit = 50;
  // 120 clicks make rounds of 50, 50 and 20, and each round starts with the same gold, however
  // much the last one has spent.
  for (; clicks > 0; clicks -= kVisit) {
    Player::SetGold(kPurse);
    DoBusiness(std::min(clicks, kVisit));
  }
}

void Errands::DoBusiness(int clicks) {
  Belongings before;
  captain.Forget();
  // A round without anything to click still uses up a click, so the loop ends even when the port
  // offers nothing.
  for (; clicks > 0 && Scene::Name() == "sea"; --clicks) {
    // Looked up again for every click, since the last one may have opened or closed a window.
    std::vector<Clickable> things = Clickables();
    std::erase_if(things, [](const Clickable& thing) { return !IsBusiness(thing); });
    if (!things.empty()) {
      const Clickable thing = captain.Pick(things);
      captain.Note("clicks {}", thing.object->name);
      // The click command gets fractions of the screen: 960 on a screen 1920 wide becomes 0.5.
      const Vec2 point = thing.point / Screen::Size();
      // Taken right before the click, so that a bad deal is found at the very click that made it.
      // `before` spans the whole visit instead.
      const Belongings beforeDeal;
      captain.Do("click {} {}", point.x, point.y);
      captain.pilot.RunFrames(10);
      beforeDeal.RequireFairDeal();
    }
  }
  // Settling clicks too, so what it does to his belongings must pass as a deal of its own.
  const Belongings beforeClosing;
  captain.Settle();
  beforeClosing.RequireFairDeal();
  before.Forgo();
  before.RequireKeptAshore(captain);
}

void Errands::BesiegeBase() {
  std::vector<int> bases = Player::extraBasesRewards;
  // The last area is included: a maxBaseArea of 2 adds 0, 1 and 2 to the rewarded bases.
  for (int area = 0; area <= Player::maxBaseArea; ++area) bases.push_back(area);
  if (bases.empty()) return;
  const int base = captain.Pick(bases);
  // No siege begins where he is now, and none while another lasts, so it comes about less often
  // than the draw in Run suggests.
  if (base == Player::area || Player::special.GetBaseUnderSiege() >= 0) return;
  Player::special.SetBaseUnderSiege(base);
  captain.Note("hears that his base {} is besieged", base);
}

void Errands::AskForWork() {
  if (!Captain::CanClick("TavernButton")) return;
  Belongings before;
  captain.Forget();
  captain.Do("click TavernButton");
  if (Captain::CanClick("JobOffer/Take") && captain.Chance(70)) {
    captain.Do("click JobOffer/Take");
    // The job he has just taken becomes what he must still have at the end. Without these lines
    // the change of job and quest would count as a loss.
    before.job = Player::job.GetJobType();
    before.jobArea = Player::job.GetArea();
    before.quest = nullptr;
    captain.Note("takes a job: {} in {}", EnumName(before.job), before.jobArea);
  } else {
    captain.Note("looks into the tavern");
  }
  captain.Settle();
  before.RequireKeptAshore(captain);
}

void Errands::SeeGiver() {
  std::vector<std::string> givers{"Giver0", "Giver1", "Giver2", "Giver3"};
  std::erase_if(givers, [](const std::string& giver) { return !Captain::CanClick(giver); });
  if (givers.empty()) return;
  Belongings before;
  captain.Forget();
  captain.Do("click {}", captain.Pick(givers));
  captain.Do("read-on");
  captain.Look();
  // Each answer is looked for only when its turn comes, because the click before may have changed
  // the window.
  for (const char* answer : {"QuestWindow/Yes", "QuestWindow/Choice0"}) {
    if (Captain::CanClick(answer)) captain.Do("click {}", answer);
  }
  captain.Settle();
  // Only a loss moves the expected sum: from 1000, a fee of 100 makes it 900, while a gift of 200
  // leaves it at 1000.
  before.gold = std::min(before.gold, Player::GetGold());  // Some ask for a fee.
  before.RequireKeptAshore(captain);
  const SideQuestsManager::Quest* quest = SideQuestsManager::activeQuest;
  captain.Note("has the quest {}", quest ? quest->name : "of nobody");
}

void Errands::WaitAshore() {
  if (!Captain::CanClick("AshoreMenu/Open")) return;
  Belongings before;
  captain.Do("click AshoreMenu/Open");
  if (!Captain::CanClick("WaitButton")) return captain.Settle();
  captain.Do("click WaitButton");
  // Only these two numbers have a button here, Skip1 or Skip7.
  const int days = captain.Chance(50) ? 1 : 7;
  if (!Captain::CanClick(fmt::format("Skip{}", days))) return captain.Settle();
  captain.Forget();
  captain.ClickForNextScene(fmt::format("Skip{}", days));
  captain.Settle();
  captain.Note("waits, and it is day {}", Player::day);
  before.RequireKeptAshore(captain);
}

void Errands::LookInAtDice() {
  if (!Captain::CanClick("AshoreMenu/Open")) return;
  const Belongings before;
  captain.Forget();
  captain.Do("click AshoreMenu/Open");
  if (!Captain::CanClick("DiceButton")) return captain.Settle();
  captain.Note("looks in at the dice table");
  captain.Do("click DiceButton");
  captain.Do("until-scene DicePoker");
  captain.Do("wait 1s");
  captain.Do("click Leave");
  captain.Do("until-scene sea");
  captain.Settle();
  before.RequireKeptAshore(captain);
}

void Errands::LookInAtMultiplayer() {
  const Belongings before;
  captain.Forget();
  captain.Note("looks into the multiplayer menu");
  CloudSave_UserSession::logged_player_name = "Anne";  // The nameless are not let out again.
  captain.Do("send Mission_UI StartMulti");
  captain.Do("until-scene MultiStart");
  // One Escape may not lead all the way out, so he presses it again every second until the sea is
  // back.
  captain.Await("the way back", [&] {
    captain.Do("key Escape");
    captain.Do("wait 1s");
    return Scene::Name() == "sea";
  });
  captain.Settle();
  before.RequireKeptAshore(captain);
}

void Errands::SendShipAway() {
  // With fewer than two ships here he would be giving away the only one he can sail with.
  if (Player::GetShipsManifestsInArea(Player::area).size() < 2 || !Captain::CanClick("ShipInfoButton")) return;
  captain.Do("click ShipInfoButton");
  if (!Captain::CanClick("SendAway")) return captain.Settle();
  captain.Do("click SendAway");
  const std::string trade = fmt::format("{}/Send", captain.Pick(std::array{"SafeTrade", "RiskyTrade", "Piracy"}));
  if (Captain::CanClick(trade)) captain.Do("click {}", trade);
  captain.Settle();
  captain.Note("sends a ship away");
}
