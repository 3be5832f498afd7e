/*
 * Supplies the waits, judgements and ship placement that the mission scripts share. A wait that
 * knows the outcome early holds a Verdict, which raises `undeclaredVerdicts`, and MayLeave()
 * refuses while that count is above zero. UntilWon() is built on Until(), and that on Watch(),
 * which tests the fight every frame. New ships get a random point around the player, checked for
 * open water, before Launch() puts them there.
 */
#include "missions/scripts/Referee.h"

#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/text/Trl.h"
#include "world/areas/Soundings.h"

namespace {

constexpr int kSearchTries = 100;
constexpr int kSearchesInSight = 10;
constexpr float kHorizon = 800;

/// How many referees know the outcome and have yet to speak. Each counts itself out when its task ends.
int undeclaredVerdicts = 0;

class Verdict {
public:
  ~Verdict() { SetReached(false); }

  bool IsReached() const { return reached; }
  void SetReached(bool now) {
    // Adds only the change: false to true is +1, true to false is -1 and a repeat is 0. Watch()
    // can therefore call this every frame without inflating the count.
    undeclaredVerdicts += int(now) - int(reached);
    reached = now;
    // Clearing the flag does not open the map again; that is left to whoever declares the result.
    if (reached) Mission_UI::DisableMap();
  }

private:
  bool reached = false;
};

/// What keeps the player's ship from moving at all comes before any lesson.
std::string HoldUp() {
  const Ship* ship = ShipControl::GetShip();
  if (ship && ship->IsAground()) return Trl::Get("tMsgAground");
  if (ship && ship->IsInIrons()) return Trl::Get("tMsgInIrons");
  return {};
}

}  // namespace

Task Referee::UntilHudShows() {
  while (!IngameUI::IsVisible()) co_await NextFrame();
}

Task Referee::UntilPlayerHasShip() {
  while (!ShipControl::GetShip()) co_await NextFrame();
}

Task Referee::Watch(float seconds, std::function<bool()> isDecided) {
  constexpr float kAfterTheLastShot = 0.4f;
  Verdict verdict;
  for (double end = Time::Now() + seconds; Time::Now() < end;) {
    const bool decided = isDecided();
    // The deadline only moves forward: decided at 3 of 10 seconds, the wait ends at about 3.4;
    // decided at 9.8, it still ends at 10. If the outcome is reversed, the shorter deadline stays.
    if (decided && !verdict.IsReached()) end = std::min(end, Time::Now() + kAfterTheLastShot);
    verdict.SetReached(decided);
    co_await NextFrame();
  }
}

Task Referee::Aftermath(float seconds) {
  Verdict verdict;
  verdict.SetReached(true);
  co_await Seconds(seconds);
}

bool Referee::MayLeave() { return undeclaredVerdicts == 0 && ShipsManager::CanOpenMap(); }

Task Referee::Until(Test verdict, float period) {
  do {
    co_await Watch(period, verdict);
  } while (!IngameUI::IsVisible() || !verdict());
}

Task Referee::UntilWon(float period, Test noEnemyLeft) {
  constexpr float kLastLookSeconds = 2.5f;
  Verdict verdict;
  do {
    // Withdrawn for another round, so that an enemy who turned up during the last look does not
    // leave this verdict counted while the fight goes on.
    verdict.SetReached(false);
    co_await Until(noEnemyLeft, period);
    // Takes over from the verdict inside Watch(), which ended with that task, and keeps the player
    // from leaving during the last look.
    verdict.SetReached(true);
    co_await Seconds(kLastLookSeconds);
    while (!MayJudge()) co_await NextFrame();
  } while (!noEnemyLeft());
}

Task Referee::Prompt(std::string line, float seconds) {
  const std::string holdUp = HoldUp();
  Message::Remind(holdUp.empty() ? line : holdUp, seconds);
  co_await Seconds(seconds);
}

// `done` is not called while there is no ship, so a test may use the player's ship without
// checking for null.
Task Referee::Instruct(std::string line, Test done) {
  while (!ShipControl::GetShip() || !done()) co_await Prompt(line);
}

bool Referee::IsFleetGone() { return Player::GetNumberOfManifestsInThisArea() <= 0; }

bool Referee::NoEnemyLeft() { return !ShipsManager::IsEnemyShip(eParty::player); }

bool Referee::NoEnemyInArea() { return !ShipsManager::IsEnemyShipInArea(); }

bool Referee::IsWaveBeaten(int wave, int wavesCnt, bool allowStraggler, const std::vector<Ref<Ship>>& exceptShips) {
  // Of three waves, 0 and 1 may leave one ship over, but wave 2 may not, since 2 + 1 < 3 is false.
  const int stragglers = allowStraggler && wave + 1 < wavesCnt ? 1 : 0;
  return ShipsManager::CountEnemyShips(eParty::player, exceptShips) <= stragglers;
}

bool Referee::MayJudge() { return IngameUI::IsVisible() && !IsFleetGone(); }

Vec3 Referee::GetFreeRandomPointAround(Vec3 pos, float searchRadius, float sphereRadius) {
  for (int attempt = 0; attempt < kSearchTries; ++attempt) {
    const float x = Random::Range(-1.0f, 1.0f);
    const float z = Random::Range(-1.0f, 1.0f);
    const Vec3 candidate = WithY(pos + Normalize(Vec3(x, 0, z)) * searchRadius, 0);
    if (Soundings::IsOpenWater(candidate, sphereRadius)) return candidate;
  }
  return pos;
}

Vec3 Referee::PointNearPlayer(float distance, float room) {
  const Vec3 own = ShipControl::GetShip()->object->Position();
  // A failed search returns `own` unchanged, so the exact comparison below detects it and stops
  // trying. After the last try the spot is used even if no open way leads from it.
  Vec3 spot = GetFreeRandomPointAround(own, distance, room);
  // From behind an island nobody would reach him.
  for (int search = 0; search < kSearchesInSight && spot != own && !Soundings::IsOpenWay(spot, own); ++search) {
    spot = GetFreeRandomPointAround(own, distance, room);
  }
  return spot;
}

Ship& Referee::Launch(int typeID, Vec3 pos, eParty party, eAI behaviour) {
  const ManifestPtr papers = Manifest::NewShip(typeID);
  // Must come before `papers->ship` is dereferenced, as spawning is what provides the ship.
  papers->SpawnShip(Soundings::BerthNear(pos, ShipControl::GetShip()->object->Position()), 0);
  Ship& ship = *papers->ship;
  ship.party = party;
  ship.object->Send("SetBehaviour", behaviour);
  ship.SetColor(Mission::GetMilitaryColor(party));
  return ship;
}

void Referee::BringStranger(int typeID, eParty party, eAI behaviour, const std::string& announcementKey) {
  const Vec3 spot = PointNearPlayer(kHorizon, kSeaRoom);
  if (spot == ShipControl::GetShip()->object->Position()) return;
  Launch(typeID, spot, party, behaviour);
  Mission_UI::MessageBox(announcementKey);
}

Ship* Referee::FindNationShip() {
  for (const Ref<Ship>& ship : ShipsManager::GetShips()) {
    if (ship && Party::IsNation(ship->party)) return ship;
  }
  return nullptr;
}

void Referee::Win() {
  // Only the victory screen depends on the result; the save and the map follow in either case.
  if (Player::Victory()) Mission_UI::Victory();
  Player::Save();  // A port that he has won stays his though the game should end here.
  Mission_UI::EnableMap();
}
