/*
 * Carries a match from its end into a rematch, in stages that the players agree on by packets.
 * Once every player has requested it, the host sends the order to prepare, on which each device
 * closes the old battle. The players then send their ship and a new seed, and when all are ready
 * the host starts the game again. The flags of each player and restartingRevenge hold how far this
 * has come.
 */
#include <utility>

#include "match/controller/Sending.h"
#include "match/rules/MatchRules.h"
#include "match/rules/SharedRandom.h"
#include "match/spawn/PlayerMulti.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "state/fleet/StrangersPapers.h"

using enum NetMessage;

namespace {

/// Keeps who he is, his side and his ship.
void ForgetBattle(MultiplayerPlayer& player) {
  // Whatever is not copied below falls back to its default, among it the results, lostShips and
  // both rematch flags. A new field that must outlast a battle has to be added here.
  MultiplayerPlayer fresh;
  fresh.networkNum = player.networkNum;
  fresh.name = player.name;
  fresh.clanId = player.clanId;
  fresh.clanTag = player.clanTag;
  fresh.accountUID = player.accountUID;
  fresh.team = player.team;
  fresh.party = player.party;
  fresh.selectedShips = player.selectedShips;
  fresh.isReady = player.isReady;
  // The running holdRand is dropped: both start from the seed that came with
  // eMsg_ReadyStartRevenge.
  fresh.initHoldRand = fresh.holdRand = player.initHoldRand;
  fresh.isPaused = player.isPaused;
  fresh.setPausedTimeUnscaled = player.setPausedTimeUnscaled;
  player = std::move(fresh);
}

}  // namespace

bool MultiplayerGame::IsRevengePossible() const {
  // If four started and one has left, 3 != 4 rules the rematch out.
  return !Is(eMultiGameType::eMultiGameTypeRacing) && MatchRules::IsContested(*this) &&
         players.size() == allPlayersOnStart.size() &&
         std::ssize(players) >= MatchRules::FewestPlayers(gameConfig.gameType);
}

bool MultiplayerGame::IsRevengeRequestedByAnyPlayer() const {
  return std::ranges::any_of(players, &MultiplayerPlayer::requestingRevenge);
}

bool MultiplayerGame::IsRevengeRequestedByLocalPlayer() const {
  return GetLocalPlayer() && GetLocalPlayer()->requestingRevenge;
}

bool MultiplayerGame::IsReadyStartRevengeByLocalPlayer() const {
  return GetLocalPlayer() && GetLocalPlayer()->readyStartRevenge;
}

void MultiplayerGame::RequestLocalPlayerRevenge() {
  if (!GetLocalPlayer() || IsRevengeRequestedByLocalPlayer()) return;
  // The flag is set only when the packet is received, so a second call before that sends again,
  // which does no harm.
  Send<eMsg_RequestingRevenge>(SendTarget::All, localPlayerNum);
}

void MultiplayerGame::Receive_RequestingRevenge(int playerNum) {
  if (MultiplayerPlayer* player = FindPlayer(playerNum)) player->requestingRevenge = true;
}

void MultiplayerGame::SetReadyLocalPlayerRevenge() {
  if (!GetLocalPlayer() || IsReadyStartRevengeByLocalPlayer()) return;
  auto& ship = gameConfig.localPlayerShip;
  if (const ManifestPtr papers = GetSelectedShipManifestForShop()) ship->save = papers->GetSaveString();
  const std::string save = ship ? ship->save : "";
  Send<eMsg_ReadyStartRevenge>(SendTarget::All, localPlayerNum, save, uint32_t(SharedRandom::NewSeed()));
}

void MultiplayerGame::Receive_ReadyStartRevenge(int playerNum, std::string shipSave, uint32_t newHoldRand) {
  MultiplayerPlayer* player = FindPlayer(playerNum);
  if (!player) return;
  player->initHoldRand = newHoldRand;
  player->readyStartRevenge = true;
  const ManifestPtr papers = ReadStrangersPapers(shipSave);
  // Only papers for the same type of ship replace the save. Otherwise the former ship stays, and
  // the player still counts as ready.
  const bool isSameShip = papers && !player->selectedShips.empty() && player->selectedShips[0].id == papers->typeID;
  if (isSameShip) player->selectedShips[0].save = std::move(shipSave);
}

void MultiplayerGame::StepStartRevenge() {
  if (!isServer || !IsRevengePossible() || Mission_UI::IsClosingGame()) return;
  if (restartingRevenge) {
    if (std::ranges::all_of(players, &MultiplayerPlayer::readyStartRevenge)) StartGame(true);
  } else if (std::ranges::all_of(players, &MultiplayerPlayer::requestingRevenge)) {
    // Set before sending, so that later calls wait for readiness instead of sending the order
    // again.
    restartingRevenge = true;
    Send<eMsg_PrepareStartRevenge>(SendTarget::All);
  }
}

void MultiplayerGame::Receive_PrepareStartRevenge() {
  // One who is closing the game stays out of the rematch, unless restartingRevenge is already set,
  // as it is on the host.
  const bool isLeaving = Mission_UI::IsClosingGame() && !restartingRevenge;
  if (isLeaving) return;
  using enum eBackFromMulti;
  // The outcome is read from the player's flags, so this must come before ResetAllOnRestart clears
  // them. Neither victory nor draw counts as defeat.
  Player::BackFromMulti(IsLocalPlayerVictory() ? Victory : IsLocalPlayerDraw() ? Draw : Defeat, gameConfig.gameType);
  Player::EndMultiMission();
  PlayerMulti::EndMultiMission();
  restartingRevenge = true;
}

void MultiplayerGame::ResetAllOnRestart() {
  // Resets only the MatchRound part of the game. The players are overwritten in place, so pointers
  // to them stay valid.
  static_cast<MatchRound&>(*this) = {};
  for (const auto& player : players) ForgetBattle(*player);
}
