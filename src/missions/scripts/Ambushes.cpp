/*
 * Runs two encounters in which the enemy finds the player. Each Start shows its message and sets
 * off tasks side by side: one puts an enemy ship near the player, another waits for the verdict
 * and declares the win. With an escort job, the pirate encounter also runs JobEscort, which
 * launches the merchantman and watches her until she is lost.
 */
#include "missions/scripts/Ambushes.h"

#include "missions/jobs/Job.h"
#include "missions/scripts/Referee.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/factions/Reputation.h"
#include "state/fleet/Manifest.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

COMPONENT(Mission_MeetPirates);
COMPONENT(Mission_MeetPatrol);

namespace {

constexpr float kAmbushMetres = 150;
constexpr float kEscortedMetres = 200;
constexpr int kLostMerchantReputation = -5;

/// One of the enemy is upon the player at once; the rest have yet to come up.
Task MoveOneShipClose() {
  const std::vector<Ship*> found = Scene::FindComponents<Ship>();
  // Some ships may be gone after the wait below, so they are held as Ref and tested again in the
  // loop.
  const std::vector<Ref<Ship>> ships(found.begin(), found.end());
  co_await Referee::UntilPlayerHasShip();
  for (const Ref<Ship>& ship : ships) {
    if (!ship || ship->party == eParty::player) continue;
    const Vec3 spot = Referee::PointNearPlayer(kAmbushMetres, Referee::kCloseRoom);
    // A spot equal to the player's own position is not used, and the next ship is tried; if none
    // gets another spot, no ship is moved.
    if (spot == ShipControl::GetShip()->object->Position()) continue;
    ship->object->SetPosition(spot);
    co_return;
  }
}

Task WinWhen(Referee::Test verdict) {
  co_await Referee::UntilWon(1, verdict);
  Referee::Win();
}

}  // namespace

void Mission_MeetPirates::Start() {
  Mission_UI::MessageBox("tMeetPirates");
  StartTask(MoveOneShipClose());
  StartTask(WinWhen(Referee::NoEnemyInArea));
  if (Player::job.type == eJob::escort) StartTask(JobEscort());
}

Task Mission_MeetPirates::JobEscort() {
  Job& job = Player::job;
  co_await Frames(3);
  Party::SetFriend(eParty::player, job.party);
  co_await Referee::UntilPlayerHasShip();

  const Vec3 spot = Referee::PointNearPlayer(kEscortedMetres, Referee::kCloseRoom);
  const Ref<Ship> merchant = &Referee::Launch(job.ship, spot, job.party, eAI::follow);
  merchant->object->Send("BehaviourFollowAndAvoid");
  // Held apart from the ship, so that the loop can still read the hull when the merchant is gone.
  const ManifestPtr papers = merchant->manifest;
  do {
    co_await Seconds(1);
    // A merchant who has changed sides is given fatal damage, so that this loss ends the loop as a
    // sinking does.
    if (merchant && merchant->party != job.party) merchant->HitHull(ShipRules::kFatalDamage, eParty::player, false);
  } while (papers->GetHull() > 0 && papers->GetHullLeft() > 0);

  // Has to come before Clear(): job refers to Player::job, whose party is still needed here.
  const std::string closedPorts = Reputation::Change(kLostMerchantReputation, job.party);
  job.Clear();
  Mission_UI::MessageBoxNoTranslate(Trl::Get("tJobEscortFailure") + closedPorts);
  SoundManager::Play(eSoundFX::mission_failed);
}

void Mission_MeetPatrol::Start() {
  Mission_UI::MessageBox(Player::job.type == eJob::smuggle ? "tJobMeetPatrol" : "tMeetPatrol");
  StartTask(MoveOneShipClose());
  StartTask(WinWhen(Referee::NoEnemyLeft));
}
