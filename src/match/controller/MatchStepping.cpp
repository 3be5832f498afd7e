// Events go reliably, a few times a second. Positions go unreliably and numbered, since only the newest matters.
#include <utility>

#include "match/controller/Sending.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/spawn/PlayerMulti.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerConfig.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"

using enum NetMessage;

// Sending.

void MultiplayerGame::StepSendGamePackets() {
  if (!session || session->IsAnyDestroying()) return;
  // Both results are stored before they are combined, so positions are sent even when events have
  // just gone out. The last step learns whether anything was sent.
  const bool sentEvents = gameStarted && SendEvents();
  const bool sentPositions = gameStarted && !Is(eMultiGameType::eMultiGameTypeBattleships) && SendPositions();
  StepSendReceivedDamage(sentEvents || sentPositions);
}

bool MultiplayerGame::SendEvents() {
  if (Time::Now() - lastEventsPacketTime <= MultiplayerConfig::sendGamePacketsRatio) return false;
  // Noted before the packets are gathered, so a round with nothing to tell also waits the full
  // interval.
  lastEventsPacketTime = Time::Now();
  bool sent = false;
  for (const bool ai : {false, true}) {
    const std::string events = PlayerMulti::GetPacketEvents(ai);
    if (events.empty()) continue;
    Send<eMsg_SetPlayerEventsPacket>(SendTarget::Others, localPlayerNum, ai, events);
    sent = true;
  }
  // These events are not split by ai, so there is at most one such packet in a round.
  const std::string damage = PlayerMulti::GetPacketEventsForClient();
  if (!damage.empty()) Send<eMsg_SetPlayerEventsForClientPacket>(SendTarget::Others, localPlayerNum, damage);
  return sent || !damage.empty();
}

bool MultiplayerGame::SendPositions() {
  // Milliseconds since the script started: 90 seconds give 90000. Subtracting before the
  // conversion matters, as the time since year 1 would not fit into an int.
  const int timeStamp = int(DateTime::UtcNow().MillisecondsSinceYear1() - startScriptTime.MillisecondsSinceYear1());
  bool sent = false;
  for (const bool ai : {false, true}) {
    const std::string positions = PlayerMulti::GetPacketPositions(ai);
    if (positions.empty()) continue;
    // Each of the two streams has its own counter, matching the two newest numbers the receiver
    // keeps. An empty packet uses up no number.
    const int packetNum = ++(ai ? lastAIPositionPacketNum : lastPlayerPositionPacketNum);
    // Goes round Send, which uses the reliable call, so the packet is written here and the message
    // type must agree in both places. The session was checked by StepSendGamePackets.
    session->SendUO(
        SendTarget::Others, uint8_t(eMsg_SetPlayerPositionsPacket),
        MatchPackets::Write<eMsg_SetPlayerPositionsPacket>(localPlayerNum, timeStamp, ai, packetNum, positions));
    sent = true;
  }
  return sent;
}

void MultiplayerGame::StepControlledShip() {
  if (!gameStarted) return;
  const Ship* ship = ShipControl::GetShip();
  // -1 stands for no ship, so losing control is reported like a change of ship.
  const int id = ship ? ship->multiplayerID : -1;
  // The exchange stores the new id and yields the old one, so a message goes out just when they
  // differ.
  if (std::exchange(lastControlledShip, id) != id) Send<eMsg_OnSetControlledShip>(SendTarget::All, localPlayerNum, id);
}

// Receiving.

void MultiplayerGame::OnSetControlledShip(int playerNum, int shipID) {
  if (MultiplayerPlayer* player = FindPlayer(playerNum)) player->controlledShipMultiplayerID = shipID;
}

void MultiplayerGame::SetPlayerEventsPacket(int playerNum, bool ai, std::string packetEvents) {
  // Actions caught up on after a pause are marked, and the mark is handed on with the events.
  const bool fireOnlyRemoveAmmo = TMGNet::instance && TMGNet::instance->IsExecutingGameActionFromPaused();
  if (const MultiplayerPlayer* player = FindPlayer(playerNum)) {
    PlayerMulti::SetPacketEvents(player->party, ai, packetEvents, fireOnlyRemoveAmmo);
  }
}

void MultiplayerGame::Receive_SetPlayerEventsForClientPacket(int playerNum, std::string packetEvents) {
  if (const MultiplayerPlayer* player = FindPlayer(playerNum)) {
    PlayerMulti::SetPacketEventsForClient(player->party, packetEvents);
  }
}

void MultiplayerGame::SetPlayerPositionsPacket(int playerNum, int timeStamp, bool ai, int packetNum,
                                               std::string packetPositions) {
  MultiplayerPlayer* player = FindPlayer(playerNum);
  // An empty packet is dropped before its number counts, so it cannot shut out a later one with
  // positions.
  if (!player || packetPositions.empty()) return;
  int& newest = ai ? player->lastAIPositionPacketNum : player->lastPlayerPositionPacketNum;
  // If 5, 7 and 6 arrive in that order, 6 is dropped, and so is a repeated 7. Applying them would
  // move ships back to where they were.
  if (packetNum <= newest) return;
  newest = packetNum;
  PlayerMulti::SetPacketPosition(player->party, timeStamp, ai, packetPositions);
}

// Watching.

Ship* MultiplayerGame::GetPlayerControlledShip(int networkNum) const {
  const MultiplayerPlayer* player = FindPlayer(networkNum);
  // Null for an unknown player, or when no ship is found for his party and id.
  return player ? ShipsManager::FindMultiplayerShip(player->party, player->controlledShipMultiplayerID) : nullptr;
}

bool MultiplayerGame::IsLocalPlayerObserver() const { return GetLocalPlayer() && GetLocalPlayer()->lostShips; }

Ship* MultiplayerGame::GetOtherTeamShipToFollow() const {
  if (Is(eMultiGameType::eMultiGameTypeRacing) && Mission_Multiplayer::instance) {
    // In a race another player who has not finished comes first. If he has no ship to show, the
    // search goes on among the team mates below.
    const MultiplayerPlayer* leader = Mission_Multiplayer::instance->GetOtherPlayerNotFinishedRacing(true);
    if (Ship* ship = leader ? GetPlayerControlledShip(leader->networkNum) : nullptr) return ship;
  }
  const MultiplayerPlayer* local = GetLocalPlayer();
  if (!local) return nullptr;
  for (const auto& player : players) {
    // What remains is a team mate still in the fight; the first with a ship is taken, and null
    // means there is nobody to follow.
    if (player.get() == local || player->team != local->team || player->lostShips || player->defeat) continue;
    if (Ship* ship = GetPlayerControlledShip(player->networkNum)) return ship;
  }
  return nullptr;
}
