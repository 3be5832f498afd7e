/*
 * Launches the ships that the player has to protect and watches over them. Start picks a coroutine
 * by the type of the job. Either one waits until the player has a ship, has LaunchCharge set the
 * charges down near her, and then looks once a second for a loss. The plain job is wound up here,
 * while the end of a quest is left to SideQuestsManager.
 */
#include "world/openworld/OpenWorldEscorts.h"

#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/factions/Reputation.h"
#include "state/fleet/Manifest.h"
#include "ui/hints/IngameUI.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "world/areas/Soundings.h"
#include "world/openworld/OpenWorldGenerator.h"

COMPONENT(OpenWorldEscorts);

namespace {

constexpr float kSearchRadius = 200, kClearance = 40;  // Metres.
constexpr int kReputationLost = 5;

// LaunchCharge reads the position of the player's ship without testing for null, so both
// coroutines must await this first.
Task UntilFleetIsAfloat() {
  co_await Frames(3);
  while (!ShipControl::GetShip()) co_await NextFrame();
}

Ship* LaunchCharge(int type, eParty party) {
  Party::SetFriend(eParty::player, party);
  const ManifestPtr papers = Manifest::NewShip(type);
  const Vec3 flagship = ShipControl::GetShip()->object->Position();
  const Vec3 place = OpenWorldGenerator::GetFreeRandomPointAround(flagship, kSearchRadius, kClearance);
  papers->SpawnShip(Soundings::BerthNear(place, flagship), 0);
  Ship* ship = papers->ship;
  ship->party = party;
  ship->object->Send("SetBehaviour", eAI::follow);
  ship->object->Send("BehaviourFollowAndAvoid", true);
  return ship;
}

// An empty reference, a sunk ship and one that has changed her party count alike as lost. An empty
// list counts as no loss.
bool IsAnyLost(const std::vector<Ref<Ship>>& ships, eParty party) {
  return std::ranges::any_of(ships,
                             [&](const Ship* ship) { return !ship || !ship->IsAlive() || ship->party != party; });
}

}  // namespace

void OpenWorldEscorts::Start() {
  const eJob job = Player::job.GetJobType();
  if (job == eJob::escort) StartTask(JobEscort());
  if (job == eJob::sideQuest && SideQuestsManager::ActiveQuestJob_IsMissionEscort()) StartTask(JobSideQuestEscort());
}

Task OpenWorldEscorts::JobEscort() {
  co_await UntilFleetIsAfloat();
  const eParty party = Player::job.party;
  const Ref<Ship> charge = LaunchCharge(Player::job.ship, party);
  while (charge && charge->IsAlive()) {
    // The ship may go during this second, so the reference is tested again before it is used.
    co_await Seconds(1);
    // One that has struck her flag is lost to her owners all the same.
    if (charge && charge->party != party) charge->HitHull(ShipRules::kFatalDamage, Player::party, false);
  }
  const std::string closedPorts = Reputation::Change(-kReputationLost, party);
  Player::job.Clear();
  Mission_UI::MessageBoxNoTranslate(Trl::Get("tJobEscortFailure") + closedPorts);
  SoundManager::Play(eSoundFX::mission_failed);
}

Task OpenWorldEscorts::JobSideQuestEscort() {
  co_await UntilFleetIsAfloat();
  const eParty escortedParty = SideQuestsManager::ActiveQuestJob_GetEscortedParty();
  const std::vector<std::string> names = SideQuestsManager::ActiveQuestJob_GetEscortedShipsNames();
  std::vector<Ref<Ship>> escortedShips;
  for (const int type : SideQuestsManager::ActiveQuestJob_GetEscortedShips()) {
    Ship* ship = LaunchCharge(type, escortedParty);
    // The size before push_back is this ship's index: the second ship finds 1 and takes names[1].
    // Ships beyond the end of the names are not renamed.
    if (escortedShips.size() < names.size()) ship->manifest->myName = Trl::Get(names[escortedShips.size()]);
    escortedShips.push_back(ship);
  }
  while (!IsAnyLost(escortedShips, escortedParty) || !IngameUI::IsVisible()) co_await Seconds(1);
  // Reached once a ship is lost and the in-game interface is visible, so a loss that happens while
  // it is hidden is held back until it returns.
  SideQuestsManager::ActiveQuestJob_OnDefeat();
}
