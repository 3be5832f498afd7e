#include "match/MultiplayerGame.h"

COMPONENT(MultiplayerGame);

MultiplayerPlayer* MultiplayerGame::FindPlayer(int networkNum) const {
  for (const auto& player : players) {
    if (player->networkNum == networkNum) return player.get();
  }
  return nullptr;
}

MultiplayerPlayer* MultiplayerGame::GetLocalPlayer() const { return FindPlayer(localPlayerNum); }

MultiplayerPlayer* MultiplayerGame::GetServerPlayer() const { return FindPlayer(serverPlayerNum); }

MultiplayerPlayer* MultiplayerGame::FindPlayerByParty(eParty party) const {
  for (const auto& player : players) {
    if (player->party == party) return player.get();
  }
  return nullptr;
}

std::string MultiplayerGame::GetNameWithClan(const MultiplayerPlayer*) {
  // TODO
  return {};
}

int MultiplayerGame::GetPlayerRTT(int) const {
  // TODO
  return {};
}

bool MultiplayerGame::ArePartiesEnemies(eParty, eParty) const {
  // TODO
  return false;
}

bool MultiplayerGame::IsLocalPlayerObserver() const {
  // TODO
  return false;
}

Ship* MultiplayerGame::GetOtherTeamShipToFollow() const {
  // TODO
  return nullptr;
}

std::shared_ptr<Manifest> MultiplayerGame::GetSelectedShipManifestForShop() const {
  // TODO
  return {};
}

void MultiplayerGame::AfterPlayerStartMissionMulti() {
  // TODO
}

bool MultiplayerGame::IsGameStartedCanSail() const {
  // TODO
  return false;
}

bool MultiplayerGame::IsPointOutsideAllowedArea(Vec3, Vec3) const {
  // TODO
  return false;
}

int MultiplayerGame::Rand() {
  // TODO
  return {};
}

float MultiplayerGame::Rand0_1() {
  // TODO
  return {};
}

int MultiplayerGame::ReefRand() {
  // TODO
  return {};
}

float MultiplayerGame::ReefRand0_1() {
  // TODO
  return {};
}

void MultiplayerGame::OnShipShoot(Ship*, Vec3, bool) {
  // TODO
}

void MultiplayerGame::OnShipHit(Ship*, eParty) {
  // TODO
}

void MultiplayerGame::OnShipSunk(Ship*, eParty, bool) {
  // TODO
}

void MultiplayerGame::OnDestroyedShip(Ship*) {
  // TODO
}

void MultiplayerGame::OnShipRespawn(Ship*, Vec3, float) {
  // TODO
}

void MultiplayerGame::OnRemovedPlayerShip(Ship*) {
  // TODO
}

void MultiplayerGame::OnHitBatteryCannons(Ship*, int, int) {
  // TODO
}

void MultiplayerGame::OnMoveMortar(Ship*, float) {
  // TODO
}

void MultiplayerGame::OnUsesRum(Ship*) {
  // TODO
}

void MultiplayerGame::OnThrowBarrel(Ship*, Vec3, Quat, int, bool, bool) {
  // TODO
}

void MultiplayerGame::AddThrowBarrel(bool) {
  // TODO
}

void MultiplayerGame::AddThrowOil() {
  // TODO
}

void MultiplayerGame::OnExplodedBarrelTrap(BarrelTrap*, bool) {
  // TODO
}

void MultiplayerGame::OnPickedCargoPickup(CargoPickup*) {
  // TODO
}

void MultiplayerGame::SendFortHit(float, bool, int) {
  // TODO
}

void MultiplayerGame::AddReceivedHullDamage(Ship*, float, eParty) {
  // TODO
}

void MultiplayerGame::AddReceivedSailDamage(Ship*, float, eParty) {
  // TODO
}

void MultiplayerGame::AddReceivedCrewDamage(Ship*, float, eParty) {
  // TODO
}

void MultiplayerGame::AddDealtHullDamageOnPaused(Ship*, float, eParty) {
  // TODO
}

void MultiplayerGame::AddDealtSailDamageOnPaused(Ship*, float, eParty) {
  // TODO
}

void MultiplayerGame::AddDealtCrewDamageOnPaused(Ship*, float, eParty) {
  // TODO
}

bool MultiplayerGame::IsExitGameWithoutWarning() const {
  // TODO
  return false;
}

bool MultiplayerGame::IsExitGameWithoutPenalty() const {
  // TODO
  return false;
}

bool MultiplayerGame::IsExitGameWithoutFairnessPenalty() const {
  // TODO
  return false;
}

bool MultiplayerGame::HaveScorePointsToSend(bool) const {
  // TODO
  return false;
}

void MultiplayerGame::SendScoreToServer() {
  // TODO
}

bool MultiplayerGame::IsRevengePossible() const {
  // TODO
  return false;
}

bool MultiplayerGame::IsRevengeRequestedByAnyPlayer() const {
  // TODO
  return false;
}

bool MultiplayerGame::IsRevengeRequestedByLocalPlayer() const {
  // TODO
  return false;
}

bool MultiplayerGame::IsReadyStartRevengeByLocalPlayer() const {
  // TODO
  return false;
}

void MultiplayerGame::RequestLocalPlayerRevenge() {
  // TODO
}

void MultiplayerGame::SetReadyLocalPlayerRevenge() {
  // TODO
}

void MultiplayerGame::ShutdownNetwork() {
  // TODO
}

void MultiplayerGame::SendChangeWeatherWind(float) {
  // TODO
}

int MultiplayerGame::GetLocalPlayerSelectedShipsCount() const {
  // TODO
  return {};
}

int MultiplayerGame::GetMaxUsedRepairKits() const {
  // TODO
  return 0;
}

int MultiplayerGame::GetMaxUsedRepairWoodCraft() const {
  // TODO
  return 0;
}

int MultiplayerGame::GetMaxUsedRepairSailCraft() const {
  // TODO
  return 0;
}

int MultiplayerGame::GetMaxUsedCannonRepair() const {
  // TODO
  return 0;
}

void MultiplayerGame::OnPlayerReachedFinishPortAttack(int) {
  // TODO
}

void MultiplayerGame::Init(const MultiplayerGameConfig&) {
  // TODO
}

void MultiplayerGame::SetLocalPlayerSelectedShip(int, int, int, const std::string&) {
  // TODO
}

bool MultiplayerGame::IsLevelLoadingOrLoaded() const {
  // TODO
  return false;
}
