// Which ships each kind of mission brings, and the mission's field in the save.
#include "missions/sea/Mission.h"

#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/ShipData.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/map/Owner.h"

namespace {

using ShipList = std::vector<int>;
using ShipPicker = int (*)(int map);

constexpr int kTaxGalleon = 851;
constexpr int kLevelOfThirdTaxEscort = 11;
constexpr int kGoldPerPirateHull = 4;
constexpr int kLeastBounty = 200;
constexpr int kGreatestBounty = 1000;

struct Garrison {
  eParty party;
  ShipList ships;
};

/// By the area of the base.
const Garrison kGarrisons[] = {
    {eParty::pirate1, {291}},
    {eParty::pirate2, {451, 252, 253}},
    {eParty::pirate3, {651, 451, 254}},
    {eParty::pirate4, {751, 451, 451}},
    {eParty::pirate5, {851, 252, 253, 254}},
    {eParty::pirate3, {851, 651, 651, 451, 451}},
    {eParty::pirate5, {951, 851, 651, 651}},
    {eParty::pirate6, {951, 952, 953, 651}},
    {eParty::pirate4, {1051, 1051, 953, 953}},
    {eParty::pirate6, {1151, 1051, 1051, 953, 953}},
    {eParty::pirate4, {1151, 1151, 1051, 1051}},
    {eParty::pirate7, {1251, 1251, 1151, 1151, 1051, 1051}},
    {eParty::wic, {953, 1151, 953, 1251, 953}},
    {eParty::wic, {1151, 1051, 1051, 953, 953}},
    {eParty::wic, {953, 1251, 953, 1251, 953, 1251, 953}},
};

// Two to five ships: area 7 gives 7 % 4 + 2 = 5.
int TownSquadronSize(int area) { return area % 4 + 2; }

/// Draws each ship by itself, until the list has that many.
ShipList FilledUp(ShipList ships, int count, ShipPicker pick) {
  while (std::ssize(ships) < count) ships.push_back(pick(Player::maxMap));
  return ships;
}

// A single draw is copied `count` times, so all are of one type, unlike in FilledUp(). The round
// brackets matter: braces would make a list of two numbers, the count and the type.
ShipList Sisters(int count) { return ShipList(size_t(count), ShipData::GetMilitaryShip(Player::maxMap)); }

ShipList Pirates(int count) {
  ShipList ships;
  for (int i = 0; i < count; ++i) ships.push_back(ShipData::GetPirateShip(Player::maxMap, i));
  return ships;
}

ShipList Flotsam() {
  // Before eTask::skill the right side is not evaluated, so there is just one piece.
  const bool two = Player::task >= eTask::skill && Random::Range(0, 10) < 2;
  return ShipList(two ? 2 : 1, ShipData::GetIDByType(eShipType::cargo));
}

ShipList Convoy() {
  // The upper bound grows with the map: 3 on map 0, 4 on map 1 and 5 from map 2 on. The civil ship
  // is included in the count.
  const int count = Random::Range(2, std::min(Player::maxMap + 3, 5));
  ShipList ships{ShipData::GetEscortedCivilShip(Player::maxMap)};
  // Keeps the civil ship in front and fills the rest with copies of one draw: a count of 4 gives
  // her and three sister escorts.
  ships.resize(size_t(count), ShipData::GetEscortMilitaryShip(Player::maxMap));
  return ships;
}

ShipList TaxConvoy() {
  ShipList ships = FilledUp({kTaxGalleon}, 3, ShipData::GetEscortMilitaryShip);
  // The extra escort is a sister of the last one drawn. push_back() accepts a reference into its
  // own vector even if it has to reallocate.
  if (Player::GetLevel() >= kLevelOfThirdTaxEscort) ships.push_back(ships.back());
  return ships;
}

ShipList MerchantAndPirate() {
  const int merchant = ShipData::GetCivilShip(Player::maxMap);
  return {merchant, ShipData::GetPirateShip(Player::maxMap, 2)};
}

void TakeQuestWave(Mission& mission, int wave) {
  mission.ships = SideQuestsManager::ActiveQuestJob_GetMissionEnemyShips(wave);
  // Later waves overwrite `ships`, so the opening list is kept separately.
  if (wave == 0) mission.firstWave = mission.ships;
  mission.party = SideQuestsManager::ActiveQuestJob_GetMissionEnemyParty();
}

void GenerateTownEscorts(Mission& mission) {
  // Old ships must go first, because the test for an empty list below decides whether the quest
  // has supplied any.
  mission.ClearShips();
  if (SideQuestsManager::ActiveQuestJob_IsMissionAttackTown(mission.area)) TakeQuestWave(mission, 0);
  if (!mission.ships.empty()) return;
  // Also reached when the quest names no ships; the party it set is then replaced by the town's
  // owner.
  mission.ships = FilledUp({}, TownSquadronSize(mission.area), ShipData::GetEscortMilitaryShip);
  mission.party = OwnerOf(Map::GetLocation(mission.area));
}

eParty DrawParty(eMission kind) {
  using enum eMission;
  switch (kind) {
    case cargo: return eParty::whiteFlag;
    case smuggler: return eParty::smugglers;
    case meetPirates:
    case captureShip: return Party::GetRandomPirateParty();
    case killPirates: return OwnerOf(Map::GetLocation(Player::area));
    // Relies on the order of eParty: a home party up to whiteFlag is used as it is, a later one is
    // replaced by a random draw.
    case helpMerchant: return Player::homeParty > eParty::whiteFlag ? Party::GetRandomParty() : Player::homeParty;
    case protectTown: return Player::job.party;
    default: return Party::GetRandomEnemyParty();
  }
}

ShipList DrawShips(eMission kind, int area) {
  using enum eMission;
  const int map = Player::maxMap;
  switch (kind) {
    case cargo: return Flotsam();
    case intercept: return {ShipData::GetMerchantCivilShip(map)};
    case slaveShip: return {ShipData::GetSlaveShip()};
    case fight: return Sisters(map <= 0 ? 1 : Random::Range(1, 3));
    case meetPatrol: return Sisters(Random::Range(1, 4));
    // Two pirates on every fourth day: day 7 gives 7 % 4 = 3 and so two, day 8 gives one.
    case meetPirates: return Pirates(Player::day % 4 == 3 ? 2 : 1);
    // One pirate at even hours, two at odd ones.
    case killPirates: return Pirates(Player::hour % 2 + 1);
    case captureShip: return Pirates(1);
    case convoy: return Convoy();
    case taxShip: return TaxConvoy();
    case helpMerchant: return MerchantAndPirate();
    // Day 6 gives 6 % 4 + 2 = 4 ships, each drawn separately.
    case siege: return FilledUp({}, Player::day % 4 + 2, ShipData::GetMilitaryShip);
    case protectTown:
      // The escort ship counts towards the total: area 5 makes 3, so two more are drawn.
      return FilledUp({ShipData::GetEscortMilitaryShip(map)}, TownSquadronSize(area), ShipData::GetMilitaryShip);
    default: return {};
  }
}

}  // namespace

// Type and area are stored first because the branches read them. The kinds that return at once
// leave the party and ships as they were.
void Mission::Generate(int a, eMission t) {
  type = t;
  area = a;
  switch (type) {
    case eMission::empty:
    case eMission::isBase:
    case eMission::town:
    case eMission::multiplayer: return;
    case eMission::attackTown: return GenerateTownEscorts(*this);
    case eMission::sideQuest: return TakeQuestWave(*this, 0);
    case eMission::fightForBase: party = DrawParty(type); return GenerateFightForBase();
    default: party = DrawParty(type); ships = DrawShips(type, area);
  }
}

void Mission::GenerateFightForBase() {
  // For an area outside the table, the party drawn in Generate() and the previous ships remain.
  if (area < 0 || area >= std::ssize(kGarrisons)) return;
  party = kGarrisons[area].party;
  ships = kGarrisons[area].ships;
}

void Mission::StartSideQuestsWave(int num) {
  // The new list must be in place before the ships are spawned; `firstWave` changes only when
  // `num` is 0.
  TakeQuestWave(*this, num);
  SpawnMissionShips(num);
}

int Mission::PiratesReward() const {
  int hulls = 0;
  for (int id : ships) hulls += ShipData::Get(id).hull;
  // Hulls adding up to 120 pay 480. A sum of 30 would pay 120 and is raised to 200; a sum of 300
  // would pay 1200 and is cut to 1000.
  return Clamp(hulls * kGoldPerPirateHull, kLeastBounty, kGreatestBounty);
}

bool Mission::IsGovernors() const {
  return type == eMission::helpMerchant || type == eMission::killPirates || type == eMission::taxShip;
}

// LoadFromString() reads the fields in this same order. Two ships 451 and 252 end the text with
// "2,451,252,". Enums are stored as numbers, so renumbering them would change what existing saves
// mean.
std::string Mission::GetSaveString() const {
  std::string field = fmt::format("{},{},{},{},", int(type), area, int(party), ships.size());
  for (int id : ships) field += fmt::format("{},", id);
  return field;
}

bool Mission::LoadFromString(std::string_view str) {
  FieldReader fields(str, ',');
  // Reading goes into a copy, so a bad field leaves this mission as it was. Members that are not
  // in the text, such as `firstWave`, keep their values.
  Mission read = *this;
  read.type = fields.EnumUpTo(eMission::sideQuest);
  read.area = fields.Int();
  read.party = fields.EnumUpTo(eParty::num);
  // Limited by the fields still unread, so that a damaged count cannot ask for an enormous list.
  const int count = fields.Int(INT32_MIN, fields.Remaining());
  // A negative count would turn into a huge size_t in resize(), so only a positive one gets there.
  if (count > 0) {
    read.ships.resize(size_t(count));
    for (int& id : read.ships) id = fields.Int();
  }
  if (fields.Ok()) *this = std::move(read);
  return fields.Ok();
}
