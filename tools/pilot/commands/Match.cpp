// Takes a pilot into a match behind the screens, and shortens the fight. A player is known by his party.
#include <fstream>

#include "../Pilot.h"
#include "OwnShip.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "engine/services/Settings.h"
#include "match/MultiplayerGame.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/modes/MultiplayerRacingData.h"
#include "match/spawn/PlayerMulti.h"
#include "net/rooms/NetSessionInfo.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerSession.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/forts/Fort.h"
#include "sea/weapons/BarrelTrap.h"
#include "sea/weapons/CannonBall.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/flotsam/CargoPickup.h"
#include "ships/flotsam/Reef.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "world/towns/TownGenerator.h"

namespace {

namespace fs = std::filesystem;

// At the 60 frames a second that the other pilots' counts assume, this is a minute and a half of
// play.
constexpr int kPatience = 90 * 60;  // frames
constexpr float kGateRun = 3;       // metres to either side of the line
constexpr float kBerth = 10;        // metres
constexpr float kStartSlack = 3;    // metres, and degrees

// Keeps the game running frame by frame until the condition holds. If it does not hold within
// kPatience frames, the failure names what was awaited, and nothing after the call is run.
void Await(Pilot& pilot, const std::string& what, const std::function<bool()>& condition) {
  if (!pilot.RunUntil(condition, kPatience)) throw PilotFailure("waited in vain for " + what);
}

// Turns an empty reference into a failure that names the missing thing, so that callers may use
// the result without a test of their own.
template <class T>
T& Existing(Ref<T> thing, const std::string& name) {
  if (!thing) throw PilotFailure("there is no " + name);
  return *thing;
}

MultiplayerGame& Match() { return Existing(MultiplayerGame::instance, "match"); }
MultiplayerSession& Menu() { return Existing(MultiplayerSession::instance, "multiplayer menu"); }

/// "ai" is the computer's.
eParty PartyIn(Words& words) { return words.Take("ai") ? PlayerMulti::aiParty : words.Enum<eParty>(); }

// Getting there.

void TakeOption(MultiplayerGameConfig& config, Words& words) {
  // The maps hold pointers into the caller's config, so writing through them below changes the
  // match that Host is about to open.
  const std::map<std::string, int*> numbers{{"map", &config.map},
                                            {"hour", &config.hour},
                                            {"minutes", &config.timeLimit},
                                            {"laps", &config.racingLaps},
                                            {"respawns", &config.respawnCnt}};
  const std::map<std::string, bool*> flags{
      {"drops", &config.ammoDrops}, {"mortars", &config.useMortars}, {"fast", &config.speed2x}};
  const std::string name = words.Text();
  // A flag stands alone, while a number takes the following word as its value: "map 3 drops" sets
  // map to 3 and ammoDrops to true.
  if (flags.contains(name)) {
    *flags.at(name) = true;
  } else if (numbers.contains(name)) {
    *numbers.at(name) = words.Int();
  } else {
    throw PilotFailure("a match has no option " + name);
  }
}

// Takes the mode and the number of players first, and treats every word after them as an option.
// It returns as soon as the match object exists, which does not yet mean that anybody has joined;
// Begin or AwaitAllReady wait for that.
void Host(Pilot& pilot, Words& words) {
  const ManifestPtr ship = Player::GetShipsManifestsAvailableForMultiplayer().at(0);
  MultiplayerGameConfig config;
  // The journey gives only the end of the enumerator's name, so "Battleships" is looked up as
  // eMultiGameTypeBattleships.
  config.gameType = ParseEnum<eMultiGameType>("eMultiGameType" + words.Text()).value();
  config.playersCount = words.Int();
  config.localPlayerName = CloudSave_UserSession::logged_player_name;
  config.localPlayerShip = MultiplayerShipInfo{ship->typeID, 0, ship->uid, ship->GetSaveString()};
  while (!words.AtEnd()) TakeOption(config, words);
  Menu().StartGame(config);
  Await(pilot, "the room", [] { return bool(MultiplayerGame::instance); });
}

// Remembers the first listed room for as long as it lives. The destructor must take it off the
// client's list, also when a wait fails with an exception, because the client would otherwise call
// a listener whose stack frame is gone.
struct RoomWatch final : RoomsListener {
  RoomWatch() { RoomsClient::Shared().AddListener(this); }
  ~RoomWatch() { RoomsClient::Shared().RemoveListener(this); }
  void OnRoomListUpdate(const std::vector<RoomInfo>& rooms) override {
    // Only the front of the list is looked at. An empty list, or one whose first room has been
    // removed, leaves the room found earlier in place.
    if (!rooms.empty() && !rooms.front().removed) room = rooms.front();
  }

  std::optional<RoomInfo> room;
};

// The watch is set up before the menu goes looking for sessions, so that a listing which arrives
// at once is not missed. The room is returned as a copy, since the watch ends with this function.
RoomInfo FirstListedRoom(Pilot& pilot) {
  RoomWatch watch;
  Menu().OnJoinSessionFromStartScreen();
  Await(pilot, "a room to be listed", [&] { return watch.room.has_value(); });
  return *watch.room;
}

// Joins through the network layer directly and leaves out what Join does through the menu: it
// neither hands over the room's settings nor picks a ship, and it waits for the room alone, not
// for a match or a greeting.
void Lurk(Pilot& pilot, Words&) {
  const RoomInfo room = FirstListedRoom(pilot);
  TMGNet::instance->JoinSession(false, room.name, {}, {});
  Await(pilot, "the room", [] { return RoomsClient::Shared().CurrentRoom() != nullptr; });
}

void Join(Pilot& pilot, Words&) {
  RoomInfo room = FirstListedRoom(pilot);
  NetSessionInfo info;
  // The host's two settings strings travel as room properties, and the menu gets them in this
  // order, config0 before config1.
  info.customParams = {room.properties[TMGNet::key_config0], room.properties[TMGNet::key_config1]};
  Menu().OnSelectedManualHost(room.name, info);
  // The instance is tested first because Match() throws while there is none, which would end the
  // wait instead of continuing it.
  Await(pilot, "the host's greeting", [] { return MultiplayerGame::instance && Match().GetServerPlayer(); });
  // In this mode no ship is chosen here, so the journey goes on as soon as the host is known.
  if (Match().Is(eMultiGameType::eMultiGameTypeBattleships)) return;
  Menu().SetSelectedShip(true, Player::GetShipsManifestsAvailableForMultiplayer().at(0), 0);
  Menu().OnBackFromSelectShipsScreen();
}

void AwaitStart(Pilot& pilot, Words&) {
  Await(pilot, "the start", [] { return Match().IsGameStarted(); });
}

void AwaitAllReady(Pilot& pilot, Words&) {
  Await(pilot, "everybody to be ready", [] { return Menu().AreAllPlayersReadyToStart(); });
}

// Both sides report ready first. The host then holds the start back until everybody is ready,
// while a guest goes straight to waiting for it. If somebody never gets ready, the host's wait
// fails and StartGame is not reached.
void Begin(Pilot& pilot, Words& words) {
  Match().SetLocalPlayerReady(true);
  if (Match().isServer) {
    AwaitAllReady(pilot, words);
    Match().StartGame();
  }
  AwaitStart(pilot, words);
}

// At sea.

void Move(Pilot&, Words& words) {
  // Each coordinate is read in a statement of its own, because C++ does not fix the order in which
  // the arguments of one call are evaluated, and x and z could change places.
  const float x = words.Float();
  const float z = words.Float();
  // Journeys give places on the chart, and the scene is shifted against it by worldOffset. With an
  // offset of 1000 in x, a given x of 50 becomes 1050 in the scene. Place() takes the same offset
  // off again.
  OwnShip().object->SetPosition(Vec3(x, 0, z) + CameraMovement::worldOffset);
  OwnShip().object->SetEulerAngles({0, words.Float(), 0});
}

// Without a number of ships it hits all of the party's; with one, that many from the front of the
// list.
void Hit(Pilot&, Words& words) {
  const auto ships = ShipsManager::GetAllShipsOfParty(PartyIn(words));
  const float damage = words.Float();
  const size_t count = words.AtEnd() ? ships.size() : size_t(words.Int());
  // A party without ships is refused here too, since its count is then 0. A negative number turns
  // into a huge size_t and fails the second test.
  if (count == 0 || count > ships.size()) throw PilotFailure(fmt::format("that party has {} ships", ships.size()));
  for (size_t i = 0; i < count; ++i) {
    // The point of impact is one value shared by all hits, so it is set anew for each ship, one
    // unit to the right of her own centre.
    CannonBall::hitPos = ships[i]->object->ToWorld(kRight);
    ships[i]->Hit(damage, hpType::hull, Player::party);
  }
}

// The distance is measured along the other ship's own right-hand side, so it follows her heading,
// and a negative one leads to her port side. Taking over her rotation lays the two parallel, with
// the broadside towards her.
void LayAlongside(Pilot&, Words& words) {
  const Object& other = *ShipsManager::GetAllShipsOfParty(PartyIn(words)).at(0)->object;
  OwnShip().object->SetPosition(other.Position() + other.Right() * words.Float());
  OwnShip().object->SetRotation(other.Rotation());
}

void FetchPickup(Pilot& pilot, Words&) {
  const Ref<CargoPickup> pickup = Scene::FindComponent<CargoPickup>();
  // The height is set to 0, so that only the pickup's place on the water is taken over.
  OwnShip().object->SetPosition(WithY(Existing(pickup, "pickup").object->Position(), 0));
  // The pickup counts as taken whether its object is gone, which leaves the reference empty, or
  // has merely been switched off.
  Await(pilot, "the pickup to be taken", [&] { return !pickup || !pickup->object->IsActive(); });
}

void Skip(Pilot& pilot, Words& words) {
  const float seconds = words.Float();
  pilot.RunFrames(2);  // For the rules to notice where she lies.
  // The clock and the two sums are put forward by the same amount. The sums are counters of their
  // own, so a jump of the clock alone would leave them behind.
  DateTime::SetClock(DateTime::UtcNow().AddSeconds(seconds));
  Match().pvpAvoidingTimeSum += seconds;
  Match().racingAvoidingTimeSum += seconds;
  pilot.RunFrames(2);
}

void HitFort(Pilot&, Words& words) { Existing(Fort::instance, "fort").Hit(words.Float()); }

// Carries the ship through gate after gate and checks each time whether the race took notice.
// Forwards every passage must move the race on to another gate; backwards none may, so the same
// gate is tried in every round.
void PassGates(Pilot& pilot, Words& words) {
  const Mission_Multiplayer& race = Existing(Mission_Multiplayer::instance, "race");
  const float way = words.Take("backwards") ? -1 : 1;
  // The gates left in this lap: with 8 checkpoints and number 5 next, that is 3, namely 5, 6 and
  // 7. It is worked out before the loop, while the index still stands where the lap was broken
  // off.
  const int toTheLine = int(race.racingData->checkpoints.size()) - race.nextRacingCheckpointIndex;
  for (int left = words.Take("lap") ? toTheLine : words.Int(); left > 0; --left) {
    const int gate = race.nextRacingCheckpointIndex;
    // By way of a point beside the gate, so as not to cross it on the way there.
    for (const auto& [along, side] : {std::pair{-0.2f, 0.0f}, {0.5f, -way}, {0.5f, way}}) {
      // The ends of the gate are asked for again at each of the three points, because frames have
      // run since the last one.
      const Vec3 a = race.GetCheckpointA(gate), b = race.GetCheckpointB(gate);
      // A level unit vector at right angles to the gate's line, which serves as the forward
      // direction.
      const Vec3 through = Normalize(Cross(kUp, b - a));
      // For a gate 20 m wide, the first point lies on its line but 4 m outside end A. The other
      // two lie at the middle, 10 m along, first 3 m before the line and then 3 m behind it, so
      // the step between them is the one that crosses.
      OwnShip().object->SetPosition(a + (b - a) * along + through * side * kGateRun);
      OwnShip().object->SetRotation(LookRotation(through * way));
      pilot.RunFrames(2);
    }
    const bool counted = race.nextRacingCheckpointIndex != gate;
    // Fails in two cases: the gate counted though she came backwards, or it did not count though
    // she came forwards.
    if (counted != (way > 0))
      throw PilotFailure(fmt::format("gate {} {}", gate, counted ? "counted" : "did not count"));
  }
}

// What this device believes.

std::string Place(const Object& object) {
  // Each device may have shifted its scene differently, so the offset is taken off to make places
  // comparable. Rounding to whole metres absorbs small differences in position.
  const Vec3 place = object.Position() - CameraMovement::worldOffset;
  return fmt::format("({} {})", RoundToInt(place.x), RoundToInt(place.z));
}

std::string Result(const MultiplayerPlayer& player) {
  // A place in the race goes before the other results; 0 or less means that there is none.
  if (player.racingFinishPlace > 0) return fmt::format("place {}", player.racingFinishPlace);
  return player.victory ? "victory" : player.defeat ? "defeat" : player.draw ? "draw" : "undecided";
}

// One line of text for Picture(), made of what two devices must agree on about a ship. Her
// position is left out, so ships may lie a little differently on each device without spoiling an
// agreement.
std::string Condition(const Ship& ship) {
  const Manifest& papers = *ship.manifest;
  std::string guns;
  for (const batteryDirection side : kBatteryDirections) guns += fmt::format(" {}", ship.GetGunsCount(side));
  return fmt::format("ship {} {} type {} hull {} {} sails {} {} crew {} guns{}", EnumName(ship.TrueParty()),
                     ship.multiplayerID, papers.typeID, papers.hull, papers.hullLeft, papers.sail, papers.sailBack,
                     papers.crew, guns);
}

/// All that must be alike on every device while nothing is happening.
std::string Picture() {
  std::vector<std::string> lines{fmt::format("random {} {}", Match().holdRand, Match().holdReefRand)};
  for (const auto& player : Match().players) {
    lines.push_back(fmt::format("{} {} {} {} kills {} deaths {}", player->name, EnumName(player->party),
                                EnumName(player->team), Result(*player), player->killedShipsCount,
                                player->deathsCount));
  }
  for (const Ship* ship : ShipsManager::GetAllShips()) {
    // The list may hold empty entries.
    if (ship) lines.push_back(Condition(*ship));
  }
  for (const Reef* reef : Scene::FindComponents<Reef>()) lines.push_back("reef " + Place(*reef->object));
  for (const BarrelTrap* barrel : Scene::FindComponents<BarrelTrap>())
    lines.push_back("barrel " + Place(*barrel->object));
  for (const CargoPickup* pickup : Scene::FindComponents<CargoPickup>()) {
    lines.push_back(
        fmt::format("pickup {} {} {}", Place(*pickup->object), pickup->cargoAmount, EnumName(pickup->cargoType)));
  }
  for (const TownGenerator* town : Scene::FindComponents<TownGenerator>())
    lines.push_back(fmt::format("town {} {}", town->seed, EnumName(town->size)));
  if (Fort::instance) lines.push_back(fmt::format("fort {} {}", Place(*Fort::instance->object), Fort::instance->HP));
  // Devices may list the same things in a different order. Sorting the finished lines makes equal
  // contents equal text.
  std::ranges::sort(lines);
  return Str::Join(lines, "\n");
}

/// News takes its time, so each device shows its picture again and again until one finds them all alike.
void Agree(Pilot& pilot, Words& words) {
  const fs::path folder = fs::path(Settings::Get("convoy_folder")) / "pictures" / words.Text();
  // The first device to find all alike leaves this mark. The others stop on seeing it, even if the
  // first has sailed on and its picture has changed since.
  const fs::path agreed = folder / "agreed";
  const auto fileOf = [&](int networkNum) { return folder / std::to_string(networkNum); };
  fs::create_directories(folder);

  // Both texts live outside the condition so that the failure can show them. As all_of stops at
  // the first difference, other then holds the last picture that did not match.
  std::string own, other;
  const auto allAlike = [&] {
    if (fs::exists(agreed)) return true;
    own = Picture();
    // The temporary stream is closed at the end of the statement, so the whole picture is in the
    // file before the files are read below.
    std::ofstream(fileOf(Match().localPlayerNum)) << own;
    return std::ranges::all_of(Match().players, [&](const auto& player) {
      // The file of a player who has not shown anything yet reads as empty, which never equals a
      // picture, since that has at least its random line. A file caught half written also differs,
      // and is read again on a later check.
      std::ifstream stream(fileOf(player->networkNum));
      other.assign(std::istreambuf_iterator<char>(stream), {});
      return other == own;
    });
  };
  if (!pilot.RunUntil(allAlike, kPatience)) {
    throw PilotFailure(fmt::format("the devices disagree; here:\n{}\nthere:\n{}", own, other));
  }
  std::ofstream(agreed).put('\n');
}

void ExpectAtStart(Pilot&, Words& words) {
  const eParty party = PartyIn(words);
  const Object& ship = *ShipsManager::GetAllShipsOfParty(party).at(0)->object;
  // The start points are found by name, for example "Start_pirate1".
  const Object& marker = Existing<Object>(Scene::Find("Start_" + EnumName(party)), "start point");
  const float heading = ship.EulerAngles().y;
  // The difference is brought into the half circle before it is measured: a heading of 359 against
  // an expected 1 gives 358, which becomes -2 and lies within the slack.
  const bool turned = std::abs(Ship::NormalizeAngle180(heading - words.Float())) > kStartSlack;
  // Heights are left out, so that the distance is measured on the water alone.
  if (turned || Length(WithY(ship.Position() - marker.Position(), 0)) > kStartSlack) {
    throw PilotFailure(fmt::format("she lies at {}, heading {}; her start is {}", Place(ship), heading, Place(marker)));
  }
}

void AwaitPickups(Pilot& pilot, Words& words) {
  const auto least = size_t(words.Int());
  Await(pilot, "more pickups", [&] { return Scene::FindComponents<CargoPickup>().size() >= least; });
}

// Looks the player up anew at each call. The waits below call it in their conditions, so a party
// without a player is reported by name instead of being waited for.
const MultiplayerPlayer& PlayerOf(eParty party) {
  const MultiplayerPlayer* player = Match().FindPlayerByParty(party);
  if (!player) throw PilotFailure(EnumName(party) + " has no player");
  return *player;
}

void AwaitDeaths(Pilot& pilot, Words& words) {
  const eParty party = PartyIn(words);
  const int deaths = words.Int();
  // The number must match exactly; if she has already sunk more often, this waits in vain.
  Await(pilot, "her to sink", [&] { return PlayerOf(party).deathsCount == deaths; });
}

void AwaitPause(Pilot& pilot, Words& words) {
  const eParty party = PartyIn(words);
  Await(pilot, "the pause", [&] { return PlayerOf(party).isPaused; });
}

/// Loading takes a quarter of a minute, and a fleet alongside may sink her meanwhile.
void LoadBroadsides(Pilot&, Words&) {
  for (const batteryDirection side : {batteryDirection::left, batteryDirection::right}) {
    // The other batteries keep their loading time, and a side without guns is passed over.
    if (CannonBattery* guns = OwnShip().GetBattery(side)) guns->delay = 0;
  }
}

void AwaitShips(Pilot& pilot, Words& words) {
  const eParty party = PartyIn(words);
  const int count = words.Int();
  // The count is exact, so 0 waits until the party has no ships left.
  Await(pilot, fmt::format("{} ships", count),
        [&] { return ShipsManager::GetNumberOfPartyShips(party, false, false) == count; });
}

void AwaitDamage(Pilot& pilot, Words& words) {
  // A reference, not a copy, so that the condition sees the match's tally grow. Any word other
  // than "dealt" means the damage received.
  const float& total = words.Text() == "dealt" ? Match().totalDealtDamage_hull : Match().totalReceivedDamage_hull;
  Await(pilot, "damage", [&] { return total > 0; });
}

void ExpectScore(Pilot&, Words& words) {
  const int points = words.Int();
  if (!Match().scoreWasSendToServer) throw PilotFailure("no score was sent");
  if (Match().finishMissionScorePoints != points)
    throw PilotFailure(fmt::format("the match earned {} points", Match().finishMissionScorePoints));
}

void AwaitMovement(Pilot& pilot, Words& words) {
  // The ship is picked once, so the wait stays with her even if the order of the list changes.
  const Ref<Ship> ship = ShipsManager::GetAllShipsOfParty(PartyIn(words)).at(0);
  const float metres = words.Float();
  // Without taking the offset off, a shift of the whole scene would look like sailing.
  const auto place = [&] { return ship->object->Position() - CameraMovement::worldOffset; };
  const Vec3 start = place();
  // This is the straight distance from where she started, not the length of her course, so a ship
  // that circles may never get far enough.
  Await(pilot, "her to move", [&] { return Distance(place(), start) >= metres; });
}

void AwaitArrival(Pilot& pilot, Words& words) {
  const Ref<Ship> ship = ShipsManager::GetAllShipsOfParty(PartyIn(words)).at(0);
  // Read before the next line reads z, which keeps the words in their order.
  const float x = words.Float();
  const Vec3 goal(x, 0, words.Float());
  Await(pilot, "her to arrive",
        [&] { return Distance(WithY(ship->object->Position() - CameraMovement::worldOffset, 0), goal) < kBerth; });
}

/// Reports come three times a second; a copy that only followed them would stand still in most frames.
void ExpectGliding(Pilot& pilot, Words& words) {
  constexpr int kFrames = 120;
  const Ref<Ship> ship = ShipsManager::GetAllShipsOfParty(PartyIn(words)).at(0);
  const auto place = [&] { return WithY(ship->object->Position() - CameraMovement::worldOffset, 0); };
  std::vector<float> steps;
  while (steps.size() < kFrames) {
    const Vec3 before = place();
    pilot.RunFrames();
    steps.push_back(Distance(place(), before));
  }
  std::ranges::sort(steps);
  // After sorting these are steps 12 and 108 of 120, so the 12 shortest and the 11 longest are
  // ignored and a single hitch does no harm.
  const float small = steps[kFrames / 10], large = steps[kFrames * 9 / 10];
  Log::Info("Her steps: {} {} {} {} m", steps.front(), small, large, steps.back());
  // Steps of 0.08 and 0.1 m pass, as 0.1 is less than 0.4. A copy moved only by three reports a
  // second has about 6 steps in 120 frames that are not 0; both values are then 0, and because
  // equality counts, it fails, as does a ship lying still.
  if (large >= small * 5) throw PilotFailure(fmt::format("she moves by jerks, of {} to {} m", small, large));
}

// The commands are registered as a side effect of initialising this constant, when the program
// sets up its globals.
const bool kRegistered = Pilot::AddCommands({
    {"match-host MODE PLAYERS [OPTION...]",
     "opens a room; options: map, hour, minutes, laps, respawns N; drops, mortars, fast", Host},
    {"match-join", "joins the first listed room with the first ship", Join},
    {"match-lurk", "enters the first listed room without a word, as a modified game could", Lurk},
    {"match-begin", "gets ready, starts the match if it is the host, and waits for the start", Begin},
    {"match-all-ready", "waits until the room is full and all are ready", AwaitAllReady},
    {"match-started", "waits for the start", AwaitStart},
    {"match-move X Z YAW", "puts the player's ship there", Move},
    {"match-hit PARTY|ai DAMAGE [SHIPS]", "hits the hulls of a party's ships in the player's name", Hit},
    {"match-alongside PARTY|ai METRES", "lays it off the starboard beam of a party's first ship", LayAlongside},
    {"match-pickup", "puts the player's ship on a pickup", FetchPickup},
    {"match-hit-fort DAMAGE", "hits the fort", HitFort},
    {"match-gates [backwards] COUNT|lap", "carries the player's ship through the next gates", PassGates},
    {"match-ships PARTY|ai COUNT", "waits until a party has so many ships", AwaitShips},
    {"match-damage dealt|received", "waits until the player's tally shows hull damage", AwaitDamage},
    {"match-score POINTS", "fails unless the match has earned so many points for the leaderboard", ExpectScore},
    {"match-moves PARTY|ai METRES", "waits until a party's first ship has come that far", AwaitMovement},
    {"match-lies PARTY|ai X Z", "waits until a party's first ship is seen there", AwaitArrival},
    {"match-glides PARTY|ai", "fails unless a party's first ship moves evenly", ExpectGliding},
    {"match-at-start PARTY HEADING", "fails unless a party's first ship lies so on its start point", ExpectAtStart},
    {"match-deaths PARTY COUNT", "waits until a player has been sunk so often", AwaitDeaths},
    {"match-paused PARTY", "waits until a player has put the game away", AwaitPause},
    {"match-pickups COUNT", "waits until at least so many pickups are afloat", AwaitPickups},
    {"match-loaded", "loads both broadsides at once", LoadBroadsides},
    {"match-skip SECONDS", "puts this device's match clock and countdowns forward", Skip},
    {"match-agree NAME", "waits until all players see the same sea and results", Agree},
});

}  // namespace
