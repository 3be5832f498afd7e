// Single things that happen on one device and must happen on all.
#include "match/controller/Sending.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/spawn/PlayerMulti.h"
#include "minigames/battleships/BattleshipsWindow.h"
#include "sea/controller/Mission_UI.h"
#include "sea/forts/Fort.h"
#include "sea/weapons/BarrelTrap.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/flotsam/CargoPickup.h"
#include "state/factions/Party.h"
#include "ui/text/Trl.h"
#include "world/weather/Weather.h"

using enum NetMessage;
using enum SendTarget;

namespace {

constexpr float kSunkMessageSeconds = 5;

/// A sinking as the local player sees it. Either side is null when it is no player's.
struct Sinking {
  // May be null. Each comparison with it comes after a null check of the other side, so two nulls
  // are never taken for the same player.
  const MultiplayerPlayer* local;
  const MultiplayerPlayer* victim;
  const MultiplayerPlayer* killer;
  bool respawned;

  std::string Victim() const { return MultiplayerGame::GetNameWithClan(victim); }
  std::string Killer() const { return MultiplayerGame::GetNameWithClan(killer); }

  // If he sank himself, or no player did it, the news names nobody.
  std::string OfOwnShip() const {
    const std::string news = killer && killer != local
                                 ? Trl::Format(Trl::Get("tNetLocalPlayerShipSankByOtherInfo"), {Killer()})
                                 : Trl::Get("tNetLocalPlayerShipSankInfo");
    return respawned ? news + "\n" + Trl::Get("tNetLocalPlayerRespawnedInfo") : news;
  }

  // The order of the cases matters: an accident or a captain's own doing comes first and names
  // only the victim. If B sinks A, B reads that he did it, while a third player reads both names.
  std::string OfOtherPlayer() const {
    const std::string news = !killer || killer == victim ? Trl::Format(Trl::Get("tNetPlayerShipSankInfo"), {Victim()})
                             : killer == local
                                 ? Trl::Format(Trl::Get("tNetPlayerShipSankByYouInfo"), {Victim()})
                                 : Trl::Format(Trl::Get("tNetPlayerShipSankByOtherInfo"), {Victim(), Killer()});
    return respawned ? news + "\n" + Trl::Format(Trl::Get("tNetOtherPlayerRespawnedInfo"), {Victim()}) : news;
  }

  // The empty string means no message, so a computer's ship that no player sank goes down without
  // news.
  std::string OfComputerShip() const {
    if (!killer) return "";
    return killer == local ? Trl::Get("tNetEnemyAIShipSankByYouInfo")
                           : Trl::Format(Trl::Get("tNetEnemyAIShipSankByOtherInfo"), {Killer()});
  }

  // The party decides first whether she was a player's ship. If she was, but no such player is
  // found, there is nothing to say, and she must not be announced as a computer's.
  std::string Describe(eParty shipParty) const {
    if (!Party::IsNetPlayer(shipParty)) return OfComputerShip();
    if (!victim) return "";
    return victim == local ? OfOwnShip() : OfOtherPlayer();
  }
};

}  // namespace

// Ships. Their packets begin with her party and id, and MatchPackets hands the rest to her copy.

void MultiplayerGame::OnThrowBarrel(Ship* ship, Vec3 pos, Quat rot, int barrelMultiplayerID, bool extra, bool oil) {
  Send<eMsg_SetThrowBarrel>(Others, ship->TrueParty(), ship->multiplayerID, pos, rot, barrelMultiplayerID, extra, oil);
}

void MultiplayerGame::OnShipRespawn(Ship* ship, Vec3 pos, float angle) {
  Send<eMsg_OnShipRespawn>(Others, ship->TrueParty(), ship->multiplayerID, pos, angle);
}

// Only the device for which she is not a client copy tells the others. Otherwise the removal of
// each copy would be sent out again.
void MultiplayerGame::OnDestroyedShip(Ship* ship) {
  // Those that go with their scene are nobody's loss.
  if (!levelLoaded || ship->IsMultiplayerClient()) return;
  Send<eMsg_SetDestroyedShip>(Others, ship->TrueParty(), ship->multiplayerID);
}

void MultiplayerGame::OnRemovedPlayerShip(Ship* ship) {
  Send<eMsg_OnRemovedPlayerShip>(Others, ship->TrueParty(), ship->multiplayerID);
}

void MultiplayerGame::OnUsesRum(Ship* ship) { Send<eMsg_SetUsesRum>(Others, ship->TrueParty(), ship->multiplayerID); }

void MultiplayerGame::OnMoveMortar(Ship* ship, float angle) {
  Send<eMsg_MoveMortar>(Others, ship->TrueParty(), ship->multiplayerID, angle);
}

void MultiplayerGame::OnHitBatteryCannons(Ship* ship, int side, int hitIdx) {
  Send<eMsg_HitBatteryCannons>(Others, ship->TrueParty(), ship->multiplayerID, side, hitIdx);
}

// The packet goes only to the others, so this device must show the message and count the loss
// itself.
void MultiplayerGame::OnShipSunk(Ship* ship, eParty hitByParty, bool respawned) {
  ShowShipSunkMessage(ship->TrueParty(), hitByParty, respawned);
  Send<eMsg_ShipSunk>(Others, ship->TrueParty(), hitByParty, respawned);
}

// Keeps the score as well as showing the news, so it must run once for each sinking on a device. A
// captain who sinks himself gets a death but no kill, and the counts change even when there is no
// message to show.
void MultiplayerGame::ShowShipSunkMessage(eParty shipParty, eParty hitByParty, bool respawned) {
  MultiplayerPlayer* victim = FindPlayerByParty(shipParty);
  MultiplayerPlayer* killer = FindPlayerByParty(hitByParty);
  if (victim) ++victim->deathsCount;
  if (killer && killer != victim) ++killer->killedShipsCount;
  const std::string news = Sinking{GetLocalPlayer(), victim, killer, respawned}.Describe(shipParty);
  if (!news.empty()) Mission_UI::MessageInfo(news, kSunkMessageSeconds, true);
}

// Things afloat.

void MultiplayerGame::OnExplodedBarrelTrap(BarrelTrap* barrel, bool bumWater) {
  Send<eMsg_SetDestroyedBarrelTrap>(Others, barrel->multiplayerID, bumWater);
}

// The id is shared by all devices, whose copies are different objects. A barrel that is not found
// here is passed over, as it may already be gone.
void MultiplayerGame::Receive_SetDestroyedBarrelTrap(int barrelMultiplayerID, bool bumWater) {
  if (BarrelTrap* barrel = ShipsManager::FindMultiplayerBarrel(barrelMultiplayerID)) barrel->OnRemoteExploded(bumWater);
}

void MultiplayerGame::OnPickedCargoPickup(CargoPickup* pickup) {
  Send<eMsg_PickedCargoPickup>(Others, pickup->multiplayerID);
}

// As with barrels, a pickup that is no longer found is passed over.
void MultiplayerGame::Receive_PickedCargoPickup(int pickupMultiplayerID) {
  if (CargoPickup* pickup = ShipsManager::FindMultiplayerCargoPickup(pickupMultiplayerID)) pickup->OnRemotePicked();
}

// Sends the new pickup's id along with its index, so that later packets about it can find the same
// one on each device.
void MultiplayerGame::OnCreateNextPickupCargo(int idxI, int multiplayerID) {
  Send<eMsg_CreateNextPickupCargo>(Others, idxI, multiplayerID);
}

void MultiplayerGame::Receive_CreateNextPickupCargo(int idxI, int pickupMultiplayerID) {
  PlayerMulti::OnRemoteCreateNextPickupCargo(idxI, pickupMultiplayerID);
}

// The wind, and what belongs to one mode.

void MultiplayerGame::SendChangeWeatherWind(float change) { Send<eMsg_ChangeWeatherWind>(All, localPlayerNum, change); }

// Nothing is changed when the packet is sent. It goes to all, so the sender's own wind changes
// here too, at the same step as everybody's.
void MultiplayerGame::Receive_ChangeWeatherWind(int senderNum, float change) {
  Weather::OnMultiplayerChangeWeatherWind(change, senderNum);
}

// Goes only to the others, so the caller has to deal with the hit on its own fort.
void MultiplayerGame::SendFortHit(float damage, bool die, int hitCannonIdx) {
  Send<eMsg_FortHit>(Others, localPlayerNum, damage, die, hitCannonIdx);
}

// A match without a fort, or one whose fort is not there yet, ignores the hit.
void MultiplayerGame::Receive_FortHit(int, float damage, bool die, int hitCannonIdx) {
  if (Fort::instance) Fort::instance->ReceiveHit(damage, die, hitCannonIdx);
}

// Sent to all and not created here, so that the sender's ship is made by the same path and with
// the same multiID as the others'.
void MultiplayerGame::SendCreateSecondWaveShips(int typeID, Vec3 posS, int multiID) {
  Send<eMsg_SecondWaveShip>(All, localPlayerNum, typeID, posS, multiID);
}

void MultiplayerGame::Receive_SecondWaveShip(int, int typeID, Vec3 position, int multiID) {
  PlayerMulti::ReceiveCreateSecondWaveShip(typeID, position, multiID);
}

void MultiplayerGame::SendPortAttackCompleted() { Send<eMsg_SetPortAttackCompleted>(All, true); }

// The arrival is the whole message: the flag is sent as true and not read.
void MultiplayerGame::Receive_SetPortAttackCompleted(bool) {
  if (Mission_Multiplayer::instance) Mission_Multiplayer::instance->ReceivePortAttackCompleted();
}

// The sender gets this as well, so his own progress is recorded through
// Receive_PlayerRacingCheckpoint like that of any other racer.
void MultiplayerGame::SendPlayerRacingCheckpoint(int checkpointIndex, int laps, bool recreateCargoPickups) {
  Send<eMsg_PlayerRacingCheckpoint>(All, localPlayerNum, checkpointIndex, laps, recreateCargoPickups);
}

void MultiplayerGame::Receive_PlayerRacingCheckpoint(int playerNum, int checkpointIndex, int laps,
                                                     bool recreateCargoPickups) {
  // Without a running mission there is nothing to record progress in, and the packet is dropped.
  if (Mission_Multiplayer* script = Mission_Multiplayer::instance) {
    script->ReceivePlayerRacingCheckpoint(playerNum, checkpointIndex, laps, recreateCargoPickups);
  }
}

// Any negative number means everybody, while 0 counts as a player's number. A packet for a player
// who is not in the match is not sent.
void MultiplayerGame::SendBattleshipsPacket(int toPlayerNum, int p1, int p2, int p3, int p4, const std::string& p5) {
  if (toPlayerNum < 0) return Send<eMsg_BattleshipsPacket>(All, p1, p2, p3, p4, p5);
  if (FindPlayer(toPlayerNum)) Send<eMsg_BattleshipsPacket>(toPlayerNum, p1, p2, p3, p4, p5);
}

// The window may not exist yet or any more, so each step to it is checked and the packet is
// dropped if one fails. The player's number comes from the Sender and not from the five values,
// which are passed on unread.
void MultiplayerGame::Receive_BattleshipsPacket(Sender from, int p1, int p2, int p3, int p4, std::string p5) {
  const Object* window = Mission_UI::inst ? Mission_UI::inst->windowMultiBattleships.get() : nullptr;
  if (auto* game = window ? window->Get<BattleshipsWindow>() : nullptr) {
    game->ReceiveBattleshipsPacket(from.networkNum, p1, p2, p3, p4, p5);
  }
}
