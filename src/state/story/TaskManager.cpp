#include "state/story/TaskManager.h"

#include "harbour/repairs/ShipDefects.h"
#include "match/MultiplayerGame.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/Manifest.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(TaskManager, FIELDS(windowToOpen, objectToHide));

bool& TaskManager::windowOpened = Player::career.business.reports.windowOpened;
bool& TaskManager::movedCargo = Player::career.business.reports.movedCargo;
bool& TaskManager::townsSolved = Player::career.business.reports.townsSolved;
bool& TaskManager::attackTown = Player::career.business.reports.attackTown;
bool& TaskManager::abordageDone = Player::career.business.reports.abordageDone;

namespace {

constexpr float kTutorialCheckSeconds = 0.5f;
constexpr float kStoryCheckSeconds = 5;
/// The outcome of a fight is told before new orders.
constexpr float kAftermathSeconds = 8;

constexpr int kPocketMoney = 60;  // Enough for the first repair, and later for the first shot.
constexpr int kFirstFortune = 300;
constexpr float kRepairedHull = 0.95f;
constexpr int kKetch = 304;
constexpr int kKetchDamageRight = 10;
constexpr int kKetchDamageLeft = 15;
constexpr int kFirstBase = 0;

bool IsRepaired(const Ship& ship) {
  return ship.HullCondition(true) > kRepairedHull && ship.HullCondition(false) > kRepairedHull;
}

bool IsInPort() { return Player::area < Areas::kFirstSeaSpot; }

bool HasFirstSkill() { return Player::upgrade.Count() > 0 && IsInPort(); }

/// Most of the story is steps named "base<n>" and "map<n>", whose name is their goal.
bool HasReachedNamedGoal(eTask step) {
  const std::string name = EnumName(step);
  const auto reached = [&](std::string_view goal, int progress) {
    return name.starts_with(goal) && progress >= Str::ParseInt(name.substr(goal.size())).value_or(INT32_MAX);
  };
  return reached("base", Player::maxBaseArea) || reached("map", Player::maxMap);
}

/// New orders reach a captain of his own career in port, or once a place is his. Only in his first fight is he guided.
bool CanReceiveOrders() {
  if (MultiplayerGame::instance || Player::openWorld) return false;
  if (Player::IsInBaseOrTown() || Player::task <= eTask::destroyPirateShip) return true;
  return IsInPort() && !ShipsManager::IsEnemyShipInArea();
}

/// The sloop that he began with, once she lies here with an empty hold. What he has bought or been given is his to
/// keep.
ManifestPtr FindSloopToTrade() {
  const auto sloop = std::ranges::find_if(Player::manifest, [](const ManifestPtr& item) {
    return item->IsShip() && item->typeID == Player::defaultShipTypeID && item->inAppPurchaseInfo.empty();
  });
  const bool ready =
      sloop != Player::manifest.end() && (*sloop)->In(Player::area) && (*sloop)->hold->GetTotalWeight() == 0;
  return ready ? *sloop : nullptr;
}

bool IsDone(eTask step, const Ship& ship) {
  switch (step) {
    case eTask::unused: return true;
    case eTask::sailBackToMaracaibo:
    case eTask::recoverCargo2:  // He has left it behind, or not waited for the word that he has it all.
    case eTask::sailToTown2: return Player::area == Areas::kMaracaibo;
    case eTask::sellAllCargo: return ship.manifest->hold->GetTotalWeight() == 0;
    case eTask::repairYourShip: return IsRepaired(ship);
    case eTask::sailToCargo2: return Player::area > Areas::kFirstSeaSpot;
    case eTask::equipYourShip: return TaskManager::IsReadyForBattle();
    case eTask::sailToPirateBase: return Player::area == kFirstBase;
    case eTask::destroyPirateShip: return Player::maxBaseArea >= kFirstBase;  // He may have left at once.
    case eTask::sailToYourBase: return Player::area == kFirstBase && !Player::attackingEnemyBase;
    case eTask::moveFromWarehouse:
      // Whoever has pulled it down has nothing to move.
      return Player::area == kFirstBase && (TaskManager::movedCargo || !Player::GetWarehouseManifestInThisBase());
    case eTask::towns: return TaskManager::townsSolved;
    case eTask::gold300: return TaskManager::inst->hadFortune;
    case eTask::nextMap: return Player::maxMap >= 1;
    case eTask::level2: return Player::GetLevel() >= 2 && IsInPort();
    case eTask::skill: return HasFirstSkill();
    case eTask::abordage: return TaskManager::abordageDone && IsInPort();
    case eTask::attackTown: return TaskManager::attackTown;
    case eTask::endTutorial: return Player::area > Areas::kFirstTown && IsInPort();
    default: return HasReachedNamedGoal(step);
  }
}

void TradeSloopForKetch() {
  Player::SetGold(std::max(Player::GetGold(), kPocketMoney));
  const ManifestPtr sloop = FindSloopToTrade();
  if (!sloop) return;
  const ManifestPtr ketch = Player::AddShip(kKetch);
  ketch->hull -= kKetchDamageRight;
  ketch->hullLeft -= kKetchDamageLeft;
  ketch->myName = Trl::Get("tFirstShipName");
  Player::SpawnNewShip(ketch, false);
  Player::RemoveShip(sloop);
  if (ketch->ship) ShipControl::SelectShip(ketch->ship);
  Message::Hide();
}

/// Makes sure that the player can pay for his shot.
void PrepareToBuyShot(const CargoHold& hold) {
  const int wealth = Player::GetGold() + hold.GetTotalSellCargoValue();
  if (wealth < kPocketMoney) Player::AddGold(kPocketMoney - wealth);
}

/// What his orders still lack with `held` round shot aboard; 0 when they ask for none.
int ShotToBuy(int held) {
  const bool ordered = Player::task == eTask::equipYourShip || Player::task == eTask::sailToPirateBase;
  return ordered ? std::max(TaskManager::kShotForBattle - held, 0) : 0;
}

/// What he still has to buy for his orders, while he knows no place where he could earn it.
int PriceOfOrders(const Ship& ship) {
  if (Player::task == eTask::repairYourShip) return ShipDefects::Of(*ship.manifest).hull * Cargo::hullRepairPrice;
  return ShotToBuy(ship.GetCargoCount(eCargo::ball)) * Cargo::BuyPrice(eCargo::ball);
}

/// A beginner may have spent his money on something else, and must still be able to go on.
void HelpOutBeginner(const Ship& ship) {
  const int price = PriceOfOrders(ship);
  if (price == 0 || !Player::IsInTown()) return;
  int wealth = Player::GetGold() - ship.GetCargoCount(eCargo::ball) * Cargo::SellPrice(eCargo::ball);
  for (const ManifestPtr& item : Player::GetShipsManifestsInArea(Player::area))
    wealth += item->hold->GetTotalSellCargoValue();
  if (wealth >= price) return;
  Player::AddGold(price - wealth);
  Message::Tell(Trl::GetFormat("tMsgCrewHelpsOut", price - wealth),
                [] { return ShipControl::GetShip() && PriceOfOrders(*ShipControl::GetShip()) > 0; });
}

void RevealFirstBase() { Player::maxBaseArea = std::max(Player::maxBaseArea, kFirstBase - 1); }

void Complete(eTask step, const Ship& ship) {
  switch (step) {
    case eTask::sellAllCargo: TradeSloopForKetch(); break;
    case eTask::repairYourShip: Player::GenerateSecondMission(); break;
    case eTask::equipYourShip: RevealFirstBase(); break;
    case eTask::towns:
    case eTask::nextMap: Player::GenerateMission(eMission::intercept); break;
    case eTask::skill:
      Player::GenerateMission(eMission::intercept);
      TaskManager::abordageDone = false;
      break;
    case eTask::map2: TaskManager::attackTown = false; break;

    case eTask::sailToTown2: PrepareToBuyShot(*ship.manifest->hold); return TaskManager::SetTask(eTask::equipYourShip);
    case eTask::sailToYourBase: return TaskManager::SetTask(eTask::moveFromWarehouse);
    case eTask::moveFromWarehouse: return TaskManager::SetTask(eTask::towns);
    case eTask::endTutorial: return TaskManager::SetTask(eTask::map8);
    case eTask::abordage:
      TaskManager::SetTask(eTask::base1);
      if (Player::IsInBaseOrTown()) Player::SaveImmediatelyAfterImportantChange();
      return;
    default: break;
  }
  TaskManager::NextTask();
}

void CheckStep(const Ship& ship) {
  if (Player::task == eTask::sailToPirateBase) RevealFirstBase();
  if (IsDone(Player::task, ship)) {
    Complete(Player::task, ship);
  } else if (Player::task == eTask::destroyPirateShip && Player::area != kFirstBase) {
    Player::task = eTask::sailToPirateBase;
    TaskManager::windowOpened = false;
  } else {
    HelpOutBeginner(ship);
  }
}

void Begin(eTask step) {
  Player::task = step;
  Player::subTask = 0;
  TaskManager::windowOpened = false;
  TaskManager::OpenWindow();
}

}  // namespace

void TaskManager::OnCreated() {
  inst = this;
  time = int(Time::Now() + kTutorialCheckSeconds);
  townsSolved = false;
}

void TaskManager::Update() {
  const Ship* ship = ShipControl::GetShip();
  if (!ship) return;
  // The hints turn to the way out of the screen as soon as its work is done.
  if ((Player::task == eTask::repairYourShip && IsRepaired(*ship)) ||
      (Player::task == eTask::skill && HasFirstSkill())) {
    Player::subTask = 1;
  }
  hadFortune |= Player::task == eTask::gold300 && Player::GetGold() >= kFirstFortune;
  if (!CanReceiveOrders()) time = int(Time::Now() + kAftermathSeconds);
  if (Time::Now() < float(time) || Player::isSailing || !IngameUI::IsVisible() || MUI_Fade::IsFading()) return;
  time = int(Time::Now() + (Player::task <= eTask::towns ? kTutorialCheckSeconds : kStoryCheckSeconds));
  CheckStep(*ship);
}

void TaskManager::NextTask() { Begin(eTask(int(Player::task) + 1)); }

void TaskManager::SetTask(eTask step) {
  Begin(step);
  SoundManager::Play(eSoundFX::mission_updated);
}

void TaskManager::OpenWindow() {
  if (!inst) return;
  for (Object* window : inst->windowToOpen) SetActive(window, true);
  for (Object* covered : inst->objectToHide) SetActive(covered, false);
}

bool TaskManager::IsReadyForBattle() {
  const Ship* ship = ShipControl::GetShip();
  return ship && ship->GetCargoCount(eCargo::ball) >= kShotForBattle;
}

void TaskManager::AttackTown() {
  if (Player::task == eTask::attackTown) attackTown = true;
}

void TaskManager::SolveAbordage() {
  if (Player::task == eTask::abordage) abordageDone = true;
}
