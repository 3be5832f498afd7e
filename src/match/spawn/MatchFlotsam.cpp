// Reefs and pickups, which all come from the reef sequence.
#include "frame/config/GameConfig.h"
#include "frame/dev/DevConsole.h"
#include "match/MultiplayerGame.h"
#include "match/spawn/PlayerMulti.h"
#include "sea/camera/CameraMovement.h"
#include "sea/weapons/BarrelTrap.h"
#include "ships/flotsam/CargoPickup.h"
#include "ships/flotsam/Reef.h"

using enum eMultiGameType;

namespace {

constexpr int kFirstPickupId = 10'000'000;
constexpr int kBarrelPercent = 40;
constexpr float kShareWithoutAmmoDrops = 0.6f;

/// A good is listed once for each of its chances.
struct RaceGood {
  eCargo cargo;
  int least, spread;
};
// A draw picks an entry by position, so the order and length of this table must be the same for
// all peers. With eleven entries, ball comes up three times in eleven.
constexpr RaceGood kRaceGoods[]{{eCargo::ball, 70, 30},      {eCargo::ball, 70, 30},      {eCargo::ball, 70, 30},
                                {eCargo::chainball, 60, 30}, {eCargo::chainball, 60, 30}, {eCargo::crewball, 50, 30},
                                {eCargo::crewball, 50, 30},  {eCargo::explball, 20, 10},  {eCargo::oil, 2, 4},
                                {eCargo::barrelTrap, 2, 4},  {eCargo::rum, 2, 0}};

struct BattleGood {
  eCargo cargo;
  int inPortAttack, inRoyale;
};
constexpr BattleGood kBattleGoods[]{
    {eCargo::ball, 400, 300},      {eCargo::ball, 400, 300},      {eCargo::ball, 400, 300},
    {eCargo::chainball, 300, 200}, {eCargo::chainball, 300, 200}, {eCargo::crewball, 200, 100},
    {eCargo::crewball, 200, 100},  {eCargo::explball, 200, 200},  {eCargo::oil, 5, 5},
    {eCargo::barrelTrap, 5, 5},    {eCargo::wood, 5, 5},          {eCargo::sailCloth, 5, 5},
    {eCargo::cannon, 5, 5}};

int Setting(const std::string& key) { return GameConfig::GetConfigValueAsInt(key); }

bool RefillsPickups(const MultiplayerGame& match) {
  return match.Is(eMultiGameTypeRoyale) || (match.Is(eMultiGameTypePortAttack) && match.gameConfig.ammoDrops);
}

// Takes one number from the reef sequence: 17 on a pool of five picks index 2. The pool must not
// be empty, and peers must hold it in the same order, which is why the rest keeps its order after
// the removal.
template <class T>
T DrawFrom(MultiplayerGame& match, std::vector<T>& pool) {
  const auto drawn = pool.begin() + match.ReefRand() % int(pool.size());
  const T item = *drawn;
  pool.erase(drawn);
  return item;
}

/// From south to north. The markers go at the end of the frame.
std::vector<Object*> TakePickupSites() {
  std::vector<Object*> sites = Scene::FindAllWithTag("Racing_pickup");
  // North counts ten thousand times as much as east, so x only decides between sites at nearly the
  // same z. The sort gives peers one common order, whatever order the scene returns.
  const auto key = [](const Object* site) { return site->Position().x + 10'000 * site->Position().z; };
  std::stable_sort(sites.begin(), sites.end(), [&](const Object* a, const Object* b) { return key(a) < key(b); });
  for (Object* site : sites) site->Destroy();
  return sites;
}

Object* PlaceAt(const Object* prefab, const Object& site) {
  Object* made = prefab->Clone(site.Position());
  made->SetParent(site.Parent());
  return made;
}

void CreateRacingPickupExplosive(MultiplayerGame& match, const Object& site, int id) {
  // Each barrel uses one number, and every third value makes it an extra one.
  const bool extra = match.ReefRand() % 3 == 0;
  BarrelTrap::fireParty = eParty::pirate1;
  auto& barrel =
      PlaceAt(extra ? BarrelTrap::PrefabExtraRacing() : BarrelTrap::PrefabRacing(), site)->Require<BarrelTrap>();
  barrel.InitMultiplayer(false, id);
  barrel.NoFly();
}

void CreateRacingPickupCargo(MultiplayerGame& match, const Object& site, int id) {
  const RaceGood& good = kRaceGoods[size_t(match.ReefRand()) % std::size(kRaceGoods)];
  // The good is drawn before its amount. A ball entry gives 70 to 99, while rum has no spread and
  // takes no second number, which also avoids a remainder by zero.
  const int amount = good.least + (good.spread > 0 ? match.ReefRand() % good.spread : 0);
  auto& pickup = PlaceAt(CargoPickup::Prefab(), site)->Require<CargoPickup>();
  pickup.InitCargo(good.cargo, amount);
  pickup.InitMultiplayer(false, id, 0);
}

void CreateRacingPickups(MultiplayerGame& match, std::vector<Object*> sites) {
  const bool ammoDrops = match.gameConfig.ammoDrops;
  // With settings of 50 and 5, four players give 70 percent, so 30 sites get 21 pickups. Without
  // ammo drops, 60 percent of those remain, cut down to 12.
  const int percent = Setting("MultiplayerRacingPickupsCreatePercent") +
                      Setting("MultiplayerRacingPickupsAddPercentPerPlayer") * int(PlayerMulti::playersOnLoad.size());
  // The limit of 100 percent keeps the count within the sites, so DrawFrom never meets an empty
  // pool.
  int count = std::min(percent, 100) * int(sites.size()) / 100;
  if (!ammoDrops) count = TruncateToInt(float(count) * kShareWithoutAmmoDrops);
  DevConsole::Log(fmt::format("Created CargoPickup {}/{}", count, sites.size()));

  for (int i = 0; i < count; ++i) {
    const Object& site = *DrawFrom(match, sites);
    // Without ammo drops everything is a barrel and no number is drawn for the choice. This has to
    // go alike on all peers, or their sequences would part.
    const bool barrel = !ammoDrops || match.ReefRand() % 100 < kBarrelPercent;
    (barrel ? CreateRacingPickupExplosive : CreateRacingPickupCargo)(match, site, kFirstPickupId + i);
  }
}

}  // namespace

void PlayerMulti::CreateFlotsam(MultiplayerGame& match) {
  // Reefs draw from the same sequence as the pickups, so moving this call would change every later
  // draw.
  CreateReefs(match);
  pickupsNextId = kFirstPickupId;
  allPickupLocPosList.clear();
  freePickupLocPosIndexes.clear();

  const std::vector<Object*> sites = TakePickupSites();
  // The list is passed by value, as drawing empties it site by site.
  if (match.Is(eMultiGameTypeRacing)) CreateRacingPickups(match, sites);
  if (!RefillsPickups(match)) return;
  for (const Object* site : sites) {
    // The last site decides the parent under which all these pickups are placed.
    pickupsParent = site->Parent();
    // The index into the list of positions names a site between peers, so that list is not
    // reordered. Only the list of free indexes shrinks and grows.
    freePickupLocPosIndexes.push_back(int(allPickupLocPosList.size()));
    // Refills come much later, when the floating origin may have moved, so positions are kept
    // without the offset.
    allPickupLocPosList.push_back(site->Position() - CameraMovement::worldOffset);
  }
  CreateRoyalePortAttackPickups(match, false);
}

void PlayerMulti::CreateReefs(MultiplayerGame& match) {
  const bool racing = match.Is(eMultiGameTypeRacing);
  const int least = Setting(racing ? "MultiplayerRacingReefsMinCnt" : "MultiplayerReefsMinCnt");
  const int most = std::max(Setting(racing ? "MultiplayerRacingReefsMaxCnt" : "MultiplayerReefsMaxCnt"), least);
  // Limits of 5 and 9 give 5 + n % 5, which is 5 to 9. Raising the maximum to at least the minimum
  // keeps the divisor above zero. The number is drawn even in modes that get no reefs.
  const int drawn = least + match.ReefRand() % (most - least + 1);
  const int count = racing || match.Is(eMultiGameTypePvP) || match.Is(eMultiGameTypeRoyale) ? drawn : 0;

  std::vector<Object*> sites = FindMarkers("ColReef");
  // All markers go, including those that get no reef. Their positions are still read below within
  // the same frame.
  for (Object* site : sites) site->Destroy();
  for (int placed = 0; placed < count && !sites.empty(); ++placed) {
    const Object* site = DrawFrom(match, sites);
    Reef::Create(site->Position())->SetParent(site->Parent());
  }
}

// The pickups of a battle royale and a port attack.

void PlayerMulti::CreateRoyalePortAttackPickups(MultiplayerGame& match, bool next) {
  const std::string keys = match.Is(eMultiGameTypeRoyale) ? "MultiplayerRoyalePickups" : "MultiplayerPortAttackPickups";
  // The wait starts anew with each batch, the first one included.
  nextStepPickupsLeftTime = GameConfig::GetConfigValueAsFloat(keys + "NextStepSec");
  const int perPlayer = Setting(next ? "MultiplayerRoyalePickupsNextCountPerPlayer" : keys + "StartupCountPerPlayer");
  // The first batch goes by the players present at loading, later ones by those still in the
  // match.
  const int players = int((next ? match.players : playersOnLoad).size());
  const int count = Setting(keys + (next ? "NextCount" : "StartupCount")) + perPlayer * players;

  // Ends early when the sites run out, so a full sea simply gets fewer pickups.
  for (int placed = 0; placed < count && !freePickupLocPosIndexes.empty(); ++placed) {
    const int idx = DrawFrom(match, freePickupLocPosIndexes);
    const int id = pickupsNextId++;
    CreateRoyalePortAttackPickupCargo(match, id, idx);
    // Only refills are announced. The first batch is made by each peer from the common sequence.
    if (next) match.OnCreateNextPickupCargo(idx, id);
  }
}

void PlayerMulti::CreateRoyalePortAttackPickupCargo(MultiplayerGame& match, int id, int idx) {
  // The amount is fixed by the mode, so a pickup costs exactly one number here, after the one for
  // its site.
  const BattleGood& good = kBattleGoods[size_t(match.ReefRand()) % std::size(kBattleGoods)];
  Object* made = CargoPickup::PrefabRoyale()->Clone(allPickupLocPosList[size_t(idx)] + CameraMovement::worldOffset);
  made->SetParent(pickupsParent);
  auto& pickup = made->Require<CargoPickup>();
  pickup.InitCargo(good.cargo, match.Is(eMultiGameTypeRoyale) ? good.inRoyale : good.inPortAttack);
  pickup.InitMultiplayer(false, id, idx);
}

void PlayerMulti::StepMission() {
  MultiplayerGame* match = MultiplayerGame::instance;
  if (!match || !match->gameStarted || !RefillsPickups(*match)) return;
  // A guest's timer runs out and waits, so that a new host refills at once.
  nextStepPickupsLeftTime -= Time::Delta();
  // The refill resets the timer, so the host makes one batch per interval.
  if (nextStepPickupsLeftTime <= 0 && match->isServer) CreateRoyalePortAttackPickups(*match, true);
}

void PlayerMulti::OnRemoteCreateNextPickupCargo(int idx, int multiplayerID) {
  MultiplayerGame* match = MultiplayerGame::instance;
  // The cast turns a negative index into a huge one, so a single comparison rejects both ends. The
  // largest id is refused because adding 1 to it below would overflow.
  if (!match || !partyShips || size_t(idx) >= allPickupLocPosList.size() || multiplayerID == INT32_MAX) return;
  match->ReefRand();  // The host drew this one for the site.
  CreateRoyalePortAttackPickupCargo(*match, multiplayerID, idx);
  // Keeps the counter beyond each id received, so that a guest who becomes host does not give one
  // out twice.
  pickupsNextId = std::max(pickupsNextId, multiplayerID + 1);
  // The site is occupied now; left in the list, it could be drawn again by a new host.
  std::erase(freePickupLocPosIndexes, idx);
}

void PlayerMulti::OnPickedCargoPickup(CargoPickup* pickup) {
  const int idx = pickup->GetMultiplayerPickupIdx();
  // In a race the list of positions is empty, so the index 0 of its pickups leads to no site.
  const bool isSite = size_t(idx) < allPickupLocPosList.size();
  // A site listed twice could be drawn twice and hold two pickups at once.
  if (isSite && std::ranges::count(freePickupLocPosIndexes, idx) == 0) freePickupLocPosIndexes.push_back(idx);
}
