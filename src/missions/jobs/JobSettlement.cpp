// What becomes of a job when the player drops anchor.
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "state/Player.h"
#include "state/factions/Reputation.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

namespace {

constexpr int kEscortedReputation = 5;
constexpr int kStrandedMerchantReputation = -2;

}  // namespace

std::string Job::Check() {
  // He may be fighting for the port, or have been waylaid.
  if (!Player::IsInBaseOrTown() && !HasMissedFight()) return "";
  const bool ashore = HasArrived() || IsInAnotherTown();
  switch (type) {
    case eJob::passenger: return ashore ? CheckPassenger() : "";
    case eJob::cure: return ashore ? CheckCure() : "";
    case eJob::escort: return ashore ? CheckEscort() : "";
    case eJob::cargo:
    case eJob::smuggle: return ashore ? CheckCargo() : "";
    case eJob::attackTown: return CheckTownBattle("tJobAttackTownWrongPort");
    case eJob::protectTown: return CheckTownBattle("tJobProtectTownWrongPort");
    case eJob::captureShip: return HasMissedFight() ? CheckCaptureShip() : "";
    case eJob::sideQuest: return SideQuestsManager::ActiveQuestJob_Check();
    default: return "";
  }
}

bool Job::HasArrived() const { return Player::area == area; }

bool Job::IsInAnotherTown() const {
  return IsTownArea(Player::area) && Player::IsInTown() && Player::area != startArea && !HasArrived();
}

bool Job::HasMissedFight() const {
  if (!mission) return false;
  // He may have put to sea to get away from a fight, and whoever lies off another shore was waylaid.
  return Player::openWorld ? Player::openWorldFromPort : IsTownArea(Player::area) && Player::area != startArea;
}

std::string Job::CheckPassenger() {
  Player::AddReputationPassenger(HasArrived() ? 1 : -1);
  if (!HasArrived()) return Fail(Trl::Get("tPassengerLeft"));
  return Pay(price, fmt::format("{} {} {}", Trl::Get("tPassengerPaid"), price, Trl::Get("tcoins")));
}

std::string Job::CheckCure() {
  Player::AddReputationPassenger(HasArrived() ? 1 : -1);
  if (!HasArrived()) return Fail(Trl::GetFormat("tJobCureWrongPort", Map::GetLocationName(area)));
  return Pay(price, Trl::GetFormat("tJobCureEndOK", price));
}

std::string Job::CheckEscort() {
  const std::string closedPorts =
      Reputation::Change(HasArrived() ? kEscortedReputation : kStrandedMerchantReputation, party);
  if (!HasArrived()) return Fail(Trl::Get("tJobEscortWrongPort") + closedPorts);
  return Pay(price, Trl::GetFormat("tJobEscortEndOK", price));
}

std::string Job::CheckCargo() {
  if (!HasArrived()) return Fail(Trl::Get("tJobCargoWrongPort"));
  const int delivered = Player::ClearCargoInAllShips(cargo);
  if (delivered <= 0) return Fail(Trl::Get("tJobCargoNoCargo"));
  return Pay(delivered * price, Trl::GetFormat("tJobCargoDelivered", delivered * price));
}

// The fight itself pays.
std::string Job::CheckCaptureShip() {
  Player::AddReputationPassenger(-1);
  return Fail(Trl::Get("tJobCaptureShipWrongPort"));
}

// The battle itself pays; here the job can only be lost.
std::string Job::CheckTownBattle(std::string_view wrongPortKey) {
  return IsInAnotherTown() ? Fail(Trl::Get(wrongPortKey)) : "";
}

std::string Job::Pay(int gold, std::string message) {
  Player::AddGold(gold);
  Clear();
  Player::SaveAfterReward();  // The port was saved before he was paid, and a job is in no save.
  SoundManager::Play(eSoundFX::mission_succeed);
  return message;
}

std::string Job::Fail(std::string message) {
  Clear();
  SoundManager::Play(eSoundFX::mission_failed);
  return message;
}
