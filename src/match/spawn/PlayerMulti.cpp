/*
 * Puts the ships of a match on the water and keeps them listed by party. StartMission comes first:
 * it opens the lists, enters the local player's ships, notes the markers, then builds the other
 * players' ships from their saves and, in PvE and port attack, the computer's. A second wave takes
 * two steps, since CreateSecondWaveShips only sends messages and ReceiveCreateSecondWaveShip does
 * the launching. Both kinds of computer ship pass through LaunchAIShip, which keeps the id counter
 * ahead of the ids in use.
 */
#include "match/spawn/PlayerMulti.h"

#include "frame/dev/DevConsole.h"
#include "match/MultiplayerGame.h"
#include "match/modes/Mission_Multiplayer.h"
#include "missions/sea/Mission.h"
#include "net/session/MultiplayerConfig.h"
#include "sea/camera/CameraMovement.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/fleet/StrangersPapers.h"

using enum eMultiGameType;

namespace {

constexpr float kStartHeading = 30, kPortAttackHeading = 180, kSecondWaveHeading = 180;
constexpr int kDebugAmmo = 100;
constexpr int kLowestSecondWaveTier = 3;

Object* FindStartMarker(eParty party, eMultiGameType type) {
  const std::vector<Object*> points = Scene::FindAllWithTag("Start_netPlayer");
  const std::string name = (type == eMultiGameTypeRoyale ? "StartR_" : "Start_") + EnumName(party);
  const auto found = std::ranges::find(points, name, &Object::name);
  return found == points.end() ? nullptr : *found;
}

// A battleships match ignores the player's choice and gives one default ship. Otherwise a save
// that yields no papers is left out, and the ships after it move up a place.
std::vector<ManifestPtr> RebuildShips(const MultiplayerPlayer& player, eMultiGameType type) {
  if (type == eMultiGameTypeBattleships) return {Manifest::NewShip(Player::defaultShipTypeID)};
  std::vector<ManifestPtr> ships;
  for (const MultiplayerShipInfo& choice : player.selectedShips) {
    if (const ManifestPtr papers = ReadStrangersPapers(choice.save)) ships.push_back(papers);
  }
  return ships;
}

// The mean is taken over ships, not players, so a player with three ships weighs three times as
// much as one with a single ship. Tiers 3, 4 and 4 add up to 11, and 11 / 3 rounds to 4.
int MeanTier() {
  int sum = 0, ships = 0;
  for (const auto& player : PlayerMulti::playersOnLoad) {
    for (const MultiplayerShipInfo& ship : player->selectedShips) {
      sum += ShipData::GetTierFromTypeID(ship.id);
      ++ships;
    }
  }
  return ships > 0 ? RoundToInt(float(sum) / float(ships)) : 1;
}

/// The classes that are a match for the players' ships, or a little more.
std::vector<eShipType> WorthyClasses(const MultiplayerGame& match) {
  // However strong the players are, the range starts no higher than one tier below
  // tierMulti6Premium. Where that cap does not bite, a mean of 4 admits tiers 4 and 5, or 4 to 6
  // in a port attack.
  const int lowest = std::min(MeanTier(), ShipData::tierMulti6Premium - 1);
  const int highest = lowest + (match.Is(eMultiGameTypePortAttack) ? 2 : 1);
  std::vector<eShipType> classes;
  for (size_t kind = 1; kind < ShipData::tier.size(); ++kind) {
    if (ShipData::tier[kind] >= lowest && ShipData::tier[kind] <= highest) classes.push_back(eShipType(kind));
  }
  // CreateMultiplayerAIShips takes a remainder by the size of this list, so it must not be empty.
  if (classes.empty()) classes.push_back(eShipType::cutter);
  return classes;
}

}  // namespace

void PlayerMulti::StartMission() {
  MultiplayerGame* match = MultiplayerGame::instance;
  if (!match) return;
  const eMultiGameType type = match->gameConfig.gameType;
  // Enlist dereferences these lists without a check, so they have to exist before the first ship
  // is entered. Opening them anew also drops the ships of an earlier match.
  partyShips.emplace();
  secondWaveShips = 0;
  for (const ManifestPtr& own : Player::manifest) {
    if (own->ship) Enlist(*own->ship);
  }
  CreateFlotsam(*match);

  if (const Object* finish = Scene::FindWithTag("Finish_PortAttack")) {
    finishPortAttackPos = finish->Position() - CameraMovement::worldOffset;
  }
  startSecondEnemyPos.clear();
  for (const Object* point : FindMarkers("Start_EnemySecond")) {
    startSecondEnemyPos.push_back(point->Position() - CameraMovement::worldOffset);
  }
  for (const eParty party : Party::netPlayers) {
    if (!FindStartMarker(party, type)) Log::Error("Not found start point for party {}", EnumName(party));
  }

  for (const auto& player : match->players) {
    if (player->networkNum != match->localPlayerNum) CreateShipsOf(*player, type);
  }
  if (type == eMultiGameTypePvE || type == eMultiGameTypePortAttack) CreateMultiplayerAIShips(*match);
}

std::vector<Object*> PlayerMulti::FindMarkers(std::string_view tag) {
  std::vector<Object*> markers = Scene::FindAllWithTag(tag);
  // A town brings an unnumbered one, which it moves to a different spot on each device.
  std::erase_if(markers, [tag](const Object* marker) { return marker->name == tag; });
  // The order is by text, so a name ending in 10 comes before one ending in 2. What counts is only
  // that an index means the same marker on every device.
  std::stable_sort(markers.begin(), markers.end(), [](const Object* a, const Object* b) { return a->name < b->name; });
  return markers;
}

// The players' ships.

PlayerMulti::StartPoint PlayerMulti::FindStartPoint(const MultiplayerPlayer& player, eMultiGameType type) {
  StartPoint start{.heading = type == eMultiGameTypePortAttack ? kPortAttackHeading : kStartHeading};
  const Object* point = FindStartMarker(player.party, type);
  if (!point) return start;
  start.position = WithY(point->Position(), 0);
  if (type == eMultiGameTypeRacing && point->Parent()) start.heading = point->Parent()->EulerAngles().y + 90;
  DevConsole::Log(fmt::format("PlayerMulti networkNum={} point={} pos=({}, {}) heading={}", player.networkNum,
                              point->name, start.position.x, start.position.z, start.heading));
  return start;
}

void PlayerMulti::LaunchShip(Manifest& papers, int id, StartPoint start, eParty party, bool isCopy) {
  // Ids start at 1 and fill one column along z before the next begins along x. With maxspawninrow
  // at 3, id 5 gives 4 / 3 = 1 and 4 % 3 = 1, the second place in the second column.
  const int column = (id - 1) / Player::maxspawninrow, row = (id - 1) % Player::maxspawninrow;
  const Vec3 spacing = Player::IsInBaseOrTown() ? Vec3(Player::spawnspreadportX, 0, Player::spawnspreadport)
                                                : Vec3(Player::spawnspreadX, 0, Player::spawnspread);
  const Vec3 place = start.position + Vec3(column, 0, row) * spacing;
  papers.multiplayerID = id;
  DevConsole::Log(fmt::format("PlayerMulti spawnShip typeID={} posS=({}, {}) multiID={}", papers.typeID, place.x,
                              place.z, papers.multiplayerID));
  if (MultiplayerGame::instance->Is(eMultiGameTypeRacing)) papers.hold->Clear();
  papers.SpawnShip(place, start.heading);
  papers.ship->InitMultiplayer(isCopy, false);
  papers.ship->party = party;
  if (!MultiplayerConfig::addDebugAmmo) return;
  for (const eCargo ammo : {eCargo::ball, eCargo::chainball, eCargo::crewball, eCargo::explball}) {
    papers.hold->Add(ammo, kDebugAmmo);
  }
}

void PlayerMulti::CreateShipsOf(const MultiplayerPlayer& player, eMultiGameType type) {
  Party::SetPlayer(player.party);
  const StartPoint start = FindStartPoint(player, type);
  for (int id = 1; const ManifestPtr& papers : RebuildShips(player, type)) {
    LaunchShip(*papers, id++, start, player.party, true);
    papers->ship->object->Send("SetBehaviour", eAI::escape);
    Enlist(*papers->ship);
  }
}

// The computer's ships.

int PlayerMulti::GetAIShipsCountForPlayersCount(eMultiGameType gameType, int playersCount) {
  const auto& sizes = MultiplayerConfig::GetPlayersCount(gameType);
  const auto& counts = gameType == eMultiGameTypePortAttack ? MultiplayerConfig::aiEnemiesPortAttackCount
                                                            : MultiplayerConfig::aiEnemiesPvECount;
  // The two lists run in parallel. With sizes 2, 4, 6 and counts 3, 5, 8, four players give index
  // 1 and so 5 ships; three players are not found and get 3, one for each.
  const auto index = size_t(std::ranges::find(sizes, playersCount) - sizes.begin());
  return index < sizes.size() && index < counts.size() ? counts[index] : playersCount;
}

void PlayerMulti::CreateMultiplayerAIShips(MultiplayerGame& match) {
  multiplayerAIShipId = 1;
  const std::vector<Object*> points = FindMarkers("Start_Enemy");
  if (points.empty()) return Log::Error("not found Start_Enemy for ai");
  const std::vector<eShipType> classes = WorthyClasses(match);
  const int count = GetAIShipsCountForPlayersCount(match.gameConfig.gameType, int(playersOnLoad.size()));

  for (int i = 0; i < count; ++i) {
    const eShipType kind = classes[size_t(match.Rand()) % classes.size()];
    const ManifestPtr papers = Manifest::NewShip(ShipData::GetMilitaryShipByType(kind, match.Rand()));
    match.Is(eMultiGameTypePortAttack) ? papers->AddAllUpgrades() : papers->AddRandomUpgrades();
    // Ships beyond the number of markers go round them again, shifted along x so as not to lie on
    // top of an earlier one. With 3 markers, ship 3 is at marker 0 shifted by 1 spacing, and ship
    // 6 is there too, shifted by 4.
    const int overflow = std::max(i - int(points.size()) + 1, 0);
    const Vec3 place = points[size_t(i) % points.size()]->Position() + Vec3(overflow * Player::spawnspreadX, 0, 0);
    Ship& ship = LaunchAIShip(*papers, multiplayerAIShipId, place, float(match.Rand() % 360));
    ship.SetColor(Mission::GetMilitaryColor(aiParty, match.Rand()));
  }
}

Ship& PlayerMulti::LaunchAIShip(Manifest& papers, int id, Vec3 position, float heading) {
  DevConsole::Log(fmt::format("PlayerMulti spawnAIShip typeID={} posS=({}, {}) multiID={}", papers.typeID, position.x,
                              position.z, id));
  // The counter never falls here, so an id that arrives in a message is not given out again by
  // this device. At 5, an arriving 7 lifts it to 8, and a late 6 leaves it there.
  multiplayerAIShipId = std::max(multiplayerAIShipId, id + 1);
  papers.multiplayerID = id;
  papers.SpawnShip(WithY(position, 0), heading);
  Ship& ship = *papers.ship;
  ship.InitMultiplayer(true, true);
  ship.party = aiParty;
  ship.object->Send("SetBehaviour", eAI::attack);
  Enlist(ship);
  return ship;
}

void PlayerMulti::CreateSecondWaveShips(int cnt) {
  if (startSecondEnemyPos.empty()) return Log::Error("not found Start_EnemySecond for ai");
  // These draws come from Random and not from the shared match numbers, because their results
  // travel in the message and the other devices need not repeat them.
  const int firstPoint = Random::Range(0, int(startSecondEnemyPos.size()));
  for (int i = 0; i < cnt; ++i) {
    const int tier = std::max(ShipData::tierMulti6Premium - i, kLowestSecondWaveTier);
    const int typeID = ShipData::GetPremiumShipByTier(tier, Random::Range(0, 100'000));
    const Vec3 place = startSecondEnemyPos[size_t(firstPoint + i) % startSecondEnemyPos.size()];
    MultiplayerGame::instance->SendCreateSecondWaveShips(typeID, place, multiplayerAIShipId++);
  }
}

void PlayerMulti::ReceiveCreateSecondWaveShip(int typeID, Vec3 posS, int multiID) {
  // An id that is already found among the computer's ships is refused, so a repeated message adds
  // no second ship. INT32_MAX is refused because LaunchAIShip adds 1 to the id.
  const bool isNew = multiID > 0 && multiID < INT32_MAX && !ShipsManager::FindMultiplayerShip(aiParty, multiID);
  if (!partyShips || !isNew || !ShipData::Find(typeID) || secondWaveShips >= int(playersOnLoad.size())) return;
  ++secondWaveShips;
  const ManifestPtr papers = Manifest::NewShip(typeID);
  papers->AddAllUpgrades();
  Player::InitBoughtShip(typeID, *papers);
  // The position travels without the floating origin, so this device adds its own offset.
  LaunchAIShip(*papers, multiID, posS + CameraMovement::worldOffset, kSecondWaveHeading);
  if (Mission_Multiplayer::instance) Mission_Multiplayer::instance->OnCreateSecondWaveShip();
}

void PlayerMulti::OnMultiplayerHostMigrated() {
  for (Ship* ship : GetShips(aiParty, true)) {
    if (ship) ship->OnMultiplayerHostMigrated();
  }
}
