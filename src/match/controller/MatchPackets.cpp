#include <tuple>

#include "match/MultiplayerGame.h"
#include "match/NetMessage.h"
#include "net/packets/NetByteStream.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"

using enum NetMessage;

/// The catalogue: for each packet, who may send it and what handles it. A handler's parameters are the packet's
/// fields, in order; all are read and checked before it is called.
class MatchPackets {
public:
  MatchPackets(MultiplayerGame& match, int sender, NetBytes payload)
      : match(match), sender(sender), payload(payload), recvStream(payload) {}

  /// False when the packet was refused.
  bool Dispatch(NetMessage type) {
    using Game = MultiplayerGame;
    switch (type) {
      case eMsg_SetPlayerInfo: return (match.isServer ? FromNamedPlayer() : FromHost()) && Call(&Game::SetPlayerInfo);
      case eMsg_SetGameConfig: return FromHost() && Call(&Game::SetGameConfig);
      case eMsg_LoadLevel: return FromHost() && Call(&Game::Receive_LoadLevel);
      case eMsg_OnRemovedPlayer: return FromHost() && Call(&Game::OnRemovedPlayer);
      case eMsg_RemoveFromSessionByHost: return FromHost() && Call(&Game::Receive_RemoveFromSessionByHost);
      case eMsg_PrepareStartRevenge: return FromHost() && Call(&Game::Receive_PrepareStartRevenge);
      case eMsg_CreateNextPickupCargo: return FromHost() && Call(&Game::Receive_CreateNextPickupCargo);
      case eMsg_ChangeWeatherWind: return FromHost() && Call(&Game::Receive_ChangeWeatherWind);

      case eMsg_OnSetControlledShip: return FromNamedPlayer() && Call(&Game::OnSetControlledShip);
      case eMsg_SetPlayerStartingLevel: return FromNamedPlayer() && Call(&Game::SetPlayerStartingLevel);
      case eMsg_SetPlayerEventsPacket: return FromNamedPlayer() && Call(&Game::SetPlayerEventsPacket);
      case eMsg_SetPlayerEventsForClientPacket:
        return FromNamedPlayer() && Call(&Game::Receive_SetPlayerEventsForClientPacket);
      case eMsg_SetPlayerPositionsPacket: return FromNamedPlayer() && Call(&Game::SetPlayerPositionsPacket);
      case eMsg_SetPlayerReachedFinishPortAttack:
        return FromNamedPlayer() && Call(&Game::SetPlayerReachedFinishPortAttack);
      case eMsg_Chat: return FromNamedPlayer() && Call(&Game::Receive_Chat);
      case eMsg_RequestingRevenge: return FromNamedPlayer() && Call(&Game::Receive_RequestingRevenge);
      case eMsg_ReadyStartRevenge: return FromNamedPlayer() && Call(&Game::Receive_ReadyStartRevenge);
      case eMsg_ApplicationPause: return FromNamedPlayer() && Call(&Game::Receive_ApplicationPause);
      case eMsg_PlayerRacingCheckpoint: return FromNamedPlayer() && Call(&Game::Receive_PlayerRacingCheckpoint);

      case eMsg_SetPlayerLostShips: return (FromReferee() || FromNamedRacer()) && Call(&Game::SetPlayerLostShips);
      case eMsg_SetPlayerDefeat: return (FromReferee() || FromNamedBoardPlayer()) && Call(&Game::SetPlayerDefeat);
      case eMsg_SetPlayerVictory: return (FromReferee() || FromNamedBoardPlayer()) && Call(&Game::SetPlayerVictory);
      case eMsg_SetPlayerDraw: return FromReferee() && Call(&Game::SetPlayerDraw);
      case eMsg_SetPlayerFinishedRacing: return FromReferee() && Call(&Game::Receive_SetPlayerFinishedRacing);
      case eMsg_SecondWaveShip: return FromReferee() && Call(&Game::Receive_SecondWaveShip);
      case eMsg_SetPortAttackCompleted: return FromReferee() && Call(&Game::Receive_SetPortAttackCompleted);

      case eMsg_SetThrowBarrel: return Call(&Ship::OnRemoteThrowBarrel);
      case eMsg_OnShipRespawn: return Call(&Ship::OnRemoteShipRespawn);
      case eMsg_SetDestroyedShip: return Call(&Ship::OnRemoteDestroy);
      case eMsg_OnRemovedPlayerShip: return Call(&Ship::OnRemoteRemovedPlayerShip);
      case eMsg_SetUsesRum: return Call(&Ship::OnRemoteUsesRum);
      case eMsg_MoveMortar: return Call(&Ship::OnRemoteMoveMortar);
      case eMsg_HitBatteryCannons: return Call(&Ship::OnRemoteHitBatteryCannons, false);

      case eMsg_SetDestroyedBarrelTrap: return FromPlayer() && Call(&Game::Receive_SetDestroyedBarrelTrap);
      case eMsg_PickedCargoPickup: return FromPlayer() && Call(&Game::Receive_PickedCargoPickup);
      case eMsg_SetDealtDamage: return FromPlayer() && Call(&Game::Receive_SetDealtDamage);
      case eMsg_SetReceivedOnPauseDamage: return FromPlayer() && Call(&Game::Receive_SetReceivedOnPauseDamage);
      case eMsg_ShipSunk: return FromPlayer() && Call(&Game::ShowShipSunkMessage);
      case eMsg_SetOutsideAllowedArea: return FromPlayer() && Call(&Game::Receive_SetOutsideAllowedArea);
      case eMsg_BattleshipsPacket: return FromPlayer() && Call(&Game::Receive_BattleshipsPacket);
      case eMsg_FortHit: return FromPlayer() && Call(&Game::Receive_FortHit);
    }
    return false;
  }

private:
  // Who may speak.

  bool FromPlayer() const { return match.FindPlayer(sender); }
  bool FromHost() const { return sender == match.serverPlayerNum; }
  /// The player whose number the payload begins with.
  bool FromNamedPlayer() const { return NetByteStream(payload).Read<int>() == sender; }
  bool FromNamedRacer() const { return match.Is(eMultiGameType::eMultiGameTypeRacing) && FromNamedPlayer(); }
  bool FromNamedBoardPlayer() const { return match.Is(eMultiGameType::eMultiGameTypeBattleships) && FromNamedPlayer(); }
  bool FromReferee() const {
    return FromHost() || (FromPlayer() && match.FindPlayer(sender) == match.GetDeputyPlayer());
  }
  /// While her owner is paused, whoever shoots at her acts for him.
  bool FromOwnerOf(const Ship& ship) const {
    const MultiplayerPlayer* owner =
        ship.IsMultiplayerAI() ? match.GetServerPlayer() : match.FindPlayerByParty(ship.TrueParty());
    return owner && (owner->networkNum == sender || owner->isPaused);
  }

  // Fields. Each tells whether its value is a possible one.

  template <class T>
  bool Take(T& value) {
    recvStream.Read(value);
    if constexpr (NamedEnum<T>) return ParseEnum<T>(std::to_string(int(value))).has_value();
    if constexpr (std::same_as<T, float>) return std::isfinite(value);
    if constexpr (std::same_as<T, Vec3>) return IsFinite(value);
    if constexpr (std::same_as<T, Quat>) return std::isnormal(glm::length(value));
    return true;
  }
  bool Take(MultiplayerGame::Sender& from) {
    from.networkNum = sender;
    return true;
  }
  /// A mask, then an amount for each bit of it.
  bool Take(ReceivedMultiDamage& report) {
    const int mask = recvStream.Read<uint8_t>();
    const auto amount = [&](int bit, float& value) { return !(mask & bit) || (Take(value) && value >= 0); };
    return amount(1, report.hull) && amount(2, report.sail) && amount(4, report.crew);
  }

  template <class Target, class... Fields>
  bool CallOn(Target& target, void (Target::*handler)(Fields...)) {
    const auto readAndCall = [&](Fields&... field) {
      if (!(Take(field) && ...)) return false;
      (target.*handler)(std::move(field)...);
      return true;
    };
    std::tuple<Fields...> fields;
    return std::apply(readAndCall, fields);
  }

  template <class... Fields>
  bool Call(void (MultiplayerGame::*handler)(Fields...)) {
    return CallOn(match, handler);
  }

  /// On the ship whose party and id come first. That she has gone meanwhile is nobody's fault.
  template <class... Fields>
  bool Call(void (Ship::*handler)(Fields...), bool ownerOnly = true) {
    eParty party{};
    int id = 0;
    if (!FromPlayer() || !Take(party) || !Take(id)) return false;
    Ship* ship = ShipsManager::FindMultiplayerShip(party, id);
    return !ship || ((!ownerOnly || FromOwnerOf(*ship)) && CallOn(*ship, handler));
  }

  MultiplayerGame& match;
  const int sender;
  const NetBytes payload;
  NetByteStream recvStream;
};

void MultiplayerGame::Event_receivePacket(int fromPlayerID, uint8_t packetType, std::span<const uint8_t> data) {
  if (!MatchPackets(*this, fromPlayerID, data).Dispatch(NetMessage(packetType))) {
    Log::Warning("Dropped match packet {} of player {}", packetType, fromPlayerID);
  }
}
