// What the player finds on his voyages: the plans of ships, treasure maps and hidden towns.
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

namespace {

constexpr int kComplete = 100;  // Percent.
// Bounds of one find in percent, both included. Two finds bring 98 at most, so finds alone need at
// least three to complete a set of plans.
constexpr int kSmallestFind = 10;
constexpr int kLargestFind = 49;

// The chance in percent of coming upon a treasure map.
constexpr int kMapInWreck = 25;
constexpr int kMapOnSurvivor = 10;
constexpr int kMapOnPirateShip = 35;
constexpr int kMapInChest = 25;

/// One triple of Player::shipPlansDeveloped.
struct Development {
  int id = 0;
  int percentPerDay = 0;
  int area = 0;
};

// Returns a copy, so callers can change the stored list while they walk through the result. An
// incomplete triple at the end is dropped: seven numbers yield two developments.
std::vector<Development> Developments() {
  const std::vector<int>& numbers = Player::shipPlansDeveloped;
  std::vector<Development> developments;
  for (size_t i = 0; i + 2 < numbers.size(); i += 3)
    developments.push_back({numbers[i], numbers[i + 1], numbers[i + 2]});
  return developments;
}

void Append(const Development& work) {
  Player::shipPlansDeveloped.insert(Player::shipPlansDeveloped.end(), {work.id, work.percentPerDay, work.area});
}

std::optional<Development> DevelopmentOf(int id) {
  for (const Development& work : Developments()) {
    if (work.id == id) return work;
  }
  return std::nullopt;
}

// Empties the list and writes back what goes on, in the same order. The test runs while the list
// is half rebuilt, so it must judge by the development it is given and not read
// shipPlansDeveloped.
void EndDevelopments(const std::function<bool(const Development&)>& isOver) {
  const std::vector<Development> all = Developments();
  Player::shipPlansDeveloped.clear();
  for (const Development& work : all) {
    if (isOver(work)) {
      Player::RaiseChangesCounter();
    } else {
      Append(work);
    }
  }
}

/// Null when no plans of the type are held.
int* PercentOf(int id) {
  const int index = Player::SearchShipPlan(id);
  return index < 0 ? nullptr : &Player::shipPlans[size_t(index) + 1];
}

int PercentHeld(int id) {
  const int* percent = PercentOf(id);
  return percent ? *percent : 0;
}

void SetPlans(int id, int percent) {
  // Adding a pair may move the vector's storage, which is why the percentage is looked up again
  // afterwards instead of keeping the earlier pointer.
  if (!PercentOf(id)) Player::shipPlans.insert(Player::shipPlans.end(), {id, 0});
  *PercentOf(id) = Clamp(percent, 0, kComplete);
  // Must follow the new percentage, since plans that have just become complete end their
  // development here.
  Player::UpdateShipPlansInDevelopment();
  Player::RaiseChangesCounter();
}

// Without a place, the island and its town are reset along with the counter.
void SetTreasureMap(int counter, PairTownTreasureIsland place = {}) {
  Player::special.SetTreasureMap(counter);
  Player::currTreasureIslandId = place.treasureIslandId;
  Player::currTreasureIslandTownId = place.townId;
  Player::RaiseChangesCounter();
}

bool GiveNextTreasureMap(int nearTown) {
  const std::optional<PairTownTreasureIsland> place = Map::SelectRandomTreasureIsland(nearTown);
  // The counter keeps its size when a treasure is found and only turns negative, so numbering goes
  // on: map 3 becomes -3, and the next map is 4. If no island can be chosen, nothing changes.
  if (place) SetTreasureMap(std::abs(Player::GetTreasureMap()) + 1, *place);
  return place.has_value();
}

}  // namespace

// Adds to what is held: 40 and 30 make 70, and the sum stops at 100.
void Player::AddShipPlans(int id, int percent) { SetPlans(id, PercentHeld(id) + percent); }

// Raises the plans to at least this percentage, so repeating it has no further effect: 40 held and
// 30 restored stay 40.
void Player::RestoreShipPlans(int id, int percent) { SetPlans(id, std::max(PercentHeld(id), percent)); }

int Player::SearchShipPlan(int id) {
  // The list holds pairs of id and percentage. Steps of two keep a percentage from being taken for
  // an id.
  for (size_t i = 0; i + 1 < shipPlans.size(); i += 2) {
    if (shipPlans[i] == id) return int(i);
  }
  return -1;
}

std::string Player::FoundShipPlans() {
  if (!initialized) return "";
  // A pirates' three-decker is turned into the first-rate before anything is stored, so plans of
  // both add up under one id.
  const int id = ShipData::AsPlanned(ShipData::GetMilitaryShip(maxMap));
  const int percent = Random::Range(kSmallestFind, kLargestFind + 1);
  AddShipPlans(id, percent);
  // The text names the share found now, not the total held.
  return Trl::GetFormat("tShipBlueprintsFor", percent, ShipData::GetTypeName(id),
                        ShipData::Get(id).GetTotalGunsCount(true, true));
}

void Player::AddShipPlanDevelopment(int id, int percentPerDay) {
  // A type can be developed in one place only, and the first development stands.
  if (HaveShipPlanInDevelopment(id)) {
    Log::Error("AddShipPlanDevelopment {} - already in development", id);
    return;
  }
  Append({id, percentPerDay, area});
  RaiseChangesCounter();
}

bool Player::HaveShipPlanInDevelopment(int id) { return DevelopmentOf(id).has_value(); }

int Player::GetShipPlanInDevelopmentPercentPerDay(int id) {
  return DevelopmentOf(id).value_or(Development()).percentPerDay;
}

// Zero is also the answer for a type not in development, so ask HaveShipPlanInDevelopment first to
// tell that from area 0.
int Player::GetShipPlanInDevelopmentArea(int id) { return DevelopmentOf(id).value_or(Development()).area; }

bool Player::HaveShipPlanInDevelopmentInCurrentArea() {
  return std::ranges::count(Developments(), area, &Development::area) > 0;
}

void Player::OnDemolishedBuilding(eBuilding type) {
  // Only the work in the player's present area ends. The percentage reached so far stays in
  // shipPlans.
  if (type == eBuilding::ConstructionOffice) EndDevelopments([](const Development& work) { return work.area == area; });
}

void Player::StepShipPlansDevelopment(int days) {
  if (days <= 0) return;
  for (const Development& work : Developments()) {
    // At 5 percent a day, three days turn 80 into 95 and five days stop at 100. Work whose plans
    // are no longer held is skipped here and ended by the update below.
    if (int* percent = PercentOf(work.id)) *percent = std::min(*percent + days * work.percentPerDay, kComplete);
  }
  UpdateShipPlansInDevelopment();
}

void Player::UpdateShipPlansInDevelopment() {
  EndDevelopments([](const Development& work) { return !PercentOf(work.id) || PercentHeld(work.id) >= kComplete; });
}

bool Player::FoundNextTreasureMap(int chancePercent) {
  // The checks run from left to right, so no random number is drawn when a new map is not allowed.
  // The draw is from 0 to 99, which makes the chance a true percentage. False can also mean that
  // no island was available.
  return initialized && CanAddNextTreasureMap() && Random::Range(0, 100) < chancePercent && GiveNextTreasureMap(-1);
}

bool Player::FoundNextTreasureMap_FromWreck() { return FoundNextTreasureMap(kMapInWreck); }

bool Player::FoundNextTreasureMap_FromFloatingSailor() { return FoundNextTreasureMap(kMapOnSurvivor); }

bool Player::FoundNextTreasureMap_FromCapturedPirateShip() { return FoundNextTreasureMap(kMapOnPirateShip); }

bool Player::FoundNextTreasureMap_FromTreasureIslandChest() { return FoundNextTreasureMap(kMapInChest); }

// A quest's map depends neither on chance nor on CanAddNextTreasureMap.
void Player::FoundNextTreasureMap_FromQuestReward(int nearTown) { GiveNextTreasureMap(nearTown); }

void Player::OnFoundTreasureOnTreasureIsland() { SetTreasureMap(-GetTreasureMap()); }

void Player::ResetTreasureMap() { SetTreasureMap(0); }

std::string Player::GetNextTreasureMapFoundText() { return HaveTreasureMap() ? Trl::Get("tFoundTreasureMap") : ""; }

bool Player::IsTownUncovered(int townArea) { return std::ranges::count(hiddenTowns, townArea) > 0; }

void Player::UncoverTown(int townArea) {
  if (!IsTownUncovered(townArea)) hiddenTowns.push_back(townArea);
  // The change is counted even if the town was known already.
  RaiseChangesCounter();
}

int Player::TownsFound() {
  // Puerto Malditos can be in the list but does not count as a town found.
  return int(std::ssize(hiddenTowns) - std::ranges::count(hiddenTowns, Map::areaPuertoMalditos));
}
