// For the controller's own source files.
#pragma once

#include <tuple>

#include "match/MultiplayerGame.h"
#include "match/NetMessage.h"
#include "net/packets/NetByteStream.h"
#include "ships/Ship.h"

/// The catalogue: for each packet, who may send it, when it makes sense, and what takes it. The parameters of a handler
/// are the packet's fields, in order: a packet with others cannot be sent, and a received one is read and checked whole
/// before the handler is called.
class MatchPackets {
public:
  MatchPackets(MultiplayerGame& match, int sender, NetBytes payload)
      : match(match), sender(sender), payload(payload), recvStream(payload) {}

  /// False when the packet was refused.
  bool Dispatch(NetMessage type);

  template <NetMessage type, class... Values>
  static NetByteStream Write(const Values&... values);

private:
  using Rule = bool (MatchPackets::*)() const;

  template <NetMessage message, class HandlerType>
  struct Entry {
    static constexpr NetMessage type = message;
    using Handler = HandlerType;

    Rule who, when;
    Handler handler;
  };

  template <NetMessage type, class Handler>
  static constexpr Entry<type, Handler> On(Rule who, Rule when, Handler handler) {
    return {who, when, handler};
  }

public:
  static constexpr auto Catalogue() {
    using enum NetMessage;
    using It = MatchPackets;
    using Game = MultiplayerGame;
    return std::tuple{
        On<eMsg_SetPlayerInfo>(&It::FromWhoeverMayIntroduce, &It::IsRosterOpen, &Game::SetPlayerInfo),
        On<eMsg_SetGameConfig>(&It::FromHost, &It::Always, &Game::SetGameConfig),
        On<eMsg_OnRemovedPlayer>(&It::FromHost, &It::Always, &Game::OnRemovedPlayer),
        On<eMsg_RemoveFromSessionByHost>(&It::FromHost, &It::Always, &Game::Receive_RemoveFromSessionByHost),
        On<eMsg_ApplicationPause>(&It::FromNamedPlayer, &It::Always, &Game::Receive_ApplicationPause),
        On<eMsg_Chat>(&It::FromNamedPlayer, &It::MayChat, &Game::Receive_Chat),

        On<eMsg_LoadLevel>(&It::FromHost, &It::IsReadyToSail, &Game::Receive_LoadLevel),
        On<eMsg_SetPlayerStartingLevel>(&It::FromNamedPlayer, &It::IsUnderWay, &Game::SetPlayerStartingLevel),
        On<eMsg_RequestingRevenge>(&It::FromNamedPlayer, &It::HasSenderFinished, &Game::Receive_RequestingRevenge),
        On<eMsg_ReadyStartRevenge>(&It::FromNamedPlayer, &It::HasSenderFinished, &Game::Receive_ReadyStartRevenge),
        On<eMsg_PrepareStartRevenge>(&It::FromHost, &It::IsRematchWanted, &Game::Receive_PrepareStartRevenge),

        On<eMsg_OnSetControlledShip>(&It::FromNamedPlayer, &It::IsAtSea, &Game::OnSetControlledShip),
        On<eMsg_SetPlayerEventsPacket>(&It::FromNamedPlayer, &It::IsAtSea, &Game::SetPlayerEventsPacket),
        On<eMsg_SetPlayerEventsForClientPacket>(&It::FromNamedPlayer, &It::IsAtSea,
                                                &Game::Receive_SetPlayerEventsForClientPacket),
        On<eMsg_SetPlayerPositionsPacket>(&It::FromNamedPlayer, &It::IsAtSea, &Game::SetPlayerPositionsPacket),
        On<eMsg_SetDealtDamage>(&It::FromPlayer, &It::IsAtSea, &Game::Receive_SetDealtDamage),
        On<eMsg_SetReceivedOnPauseDamage>(&It::FromPlayer, &It::HaveWeBeenAway,
                                          &Game::Receive_SetReceivedOnPauseDamage),
        On<eMsg_SetOutsideAllowedArea>(&It::FromPlayer, &It::IsAtSea, &Game::Receive_SetOutsideAllowedArea),
        On<eMsg_ChangeWeatherWind>(&It::FromHost, &It::IsAtSea, &Game::Receive_ChangeWeatherWind),

        On<eMsg_SetThrowBarrel>(&It::FromShipsOwner, &It::MayThrow, &Ship::OnRemoteThrowBarrel),
        On<eMsg_OnShipRespawn>(&It::FromShipsOwner, &It::IsInRoyale, &Ship::OnRemoteShipRespawn),
        On<eMsg_SetDestroyedShip>(&It::FromShipsOwner, &It::IsAtSea, &Ship::OnRemoteDestroy),
        On<eMsg_OnRemovedPlayerShip>(&It::FromShipsOwner, &It::IsAtSea, &Ship::OnRemoteRemovedPlayerShip),
        On<eMsg_SetUsesRum>(&It::FromShipsOwner, &It::IsAtSea, &Ship::OnRemoteUsesRum),
        On<eMsg_MoveMortar>(&It::FromShipsOwner, &It::IsAtSea, &Ship::OnRemoteMoveMortar),
        On<eMsg_HitBatteryCannons>(&It::FromShipsOwner, &It::IsAtSea, &Ship::OnRemoteHitBatteryCannons),
        On<eMsg_ShipSunk>(&It::FromOwnerOfParty, &It::HasLifeLeft, &Game::ShowShipSunkMessage),
        On<eMsg_SetDestroyedBarrelTrap>(&It::FromPlayer, &It::IsAtSea, &Game::Receive_SetDestroyedBarrelTrap),
        On<eMsg_PickedCargoPickup>(&It::FromPlayer, &It::IsAtSea, &Game::Receive_PickedCargoPickup),
        On<eMsg_CreateNextPickupCargo>(&It::FromHost, &It::IsAtSea, &Game::Receive_CreateNextPickupCargo),

        On<eMsg_SetPlayerLostShips>(&It::FromRefereeOrRacer, &It::IsAtSea, &Game::SetPlayerLostShips),
        On<eMsg_SetPlayerDefeat>(&It::FromRefereeOrBoardPlayer, &It::IsAtSea, &Game::SetPlayerDefeat),
        On<eMsg_SetPlayerVictory>(&It::FromRefereeOrBoardPlayer, &It::IsAtSea, &Game::SetPlayerVictory),
        On<eMsg_SetPlayerDraw>(&It::FromReferee, &It::IsAtSea, &Game::SetPlayerDraw),

        On<eMsg_PlayerRacingCheckpoint>(&It::FromNamedPlayer, &It::IsInRace, &Game::Receive_PlayerRacingCheckpoint),
        On<eMsg_SetPlayerFinishedRacing>(&It::FromReferee, &It::IsInRace, &Game::Receive_SetPlayerFinishedRacing),
        On<eMsg_BattleshipsPacket>(&It::FromPlayer, &It::IsInBattleships, &Game::Receive_BattleshipsPacket),
        On<eMsg_FortHit>(&It::FromPlayer, &It::IsInPortAttack, &Game::Receive_FortHit),
        On<eMsg_SecondWaveShip>(&It::FromHost, &It::IsInPortAttack, &Game::Receive_SecondWaveShip),
        On<eMsg_SetPortAttackCompleted>(&It::FromReferee, &It::IsInPortAttack, &Game::Receive_SetPortAttackCompleted),
        On<eMsg_SetPlayerReachedFinishPortAttack>(&It::FromNamedPlayer, &It::IsPortTaken,
                                                  &Game::SetPlayerReachedFinishPortAttack)};
  }

private:
  static constexpr size_t IndexOf(NetMessage type) {
    size_t index = 0;
    std::apply([&](const auto&... entry) { ((entry.type == type || !++index) || ...); }, Catalogue());
    return index;
  }

  // The fields that a handler asks for. A ship's are preceded by her party and id.

  template <class Handler>
  struct Wire;
  template <class... Parameters>
  struct Wire<void (MultiplayerGame::*)(Parameters...)> {
    using Fields = std::tuple<Parameters...>;
  };
  template <class... Parameters>
  struct Wire<void (MultiplayerGame::*)(MultiplayerGame::Sender, Parameters...)> {
    using Fields = std::tuple<Parameters...>;
  };
  template <class... Parameters>
  struct Wire<void (Ship::*)(Parameters...)> {
    using Fields = std::tuple<eParty, int, Parameters...>;
  };
  template <class Value>
  using Sent = std::conditional_t<std::convertible_to<Value, std::string_view>, std::string, Value>;

  template <class T>
  static void Put(NetByteStream& stream, const T& value) {
    stream.Write(value);
  }
  /// A mask, then an amount for each bit of it.
  static void Put(NetByteStream& stream, const ReceivedMultiDamage& report);

  // Who speaks.

  bool FromPlayer() const { return match.FindPlayer(sender); }
  bool FromHost() const { return sender == match.serverPlayerNum; }
  /// The player whose number the payload begins with.
  bool FromNamedPlayer() const { return FromPlayer() && NamesSender(); }
  bool NamesSender() const { return NetByteStream(payload).Read<int>() == sender; }
  /// A newcomer introduces himself to the host, who introduces everybody to the others.
  bool FromWhoeverMayIntroduce() const { return match.isServer ? NamesSender() : FromHost(); }
  /// The host or, while he is paused, his deputy.
  bool FromReferee() const;
  /// One who has crossed the line takes himself out.
  bool FromRefereeOrRacer() const;
  /// Each player of battleships works out his own end.
  bool FromRefereeOrBoardPlayer() const;
  /// While an owner is paused, whoever shoots at his ships acts for him.
  bool FromOwner(const MultiplayerPlayer* owner) const;
  bool FromOwnerOfParty() const;
  /// That she has gone meanwhile is nobody's fault.
  bool FromShipsOwner() const;

  // When.

  bool Always() const { return true; }
  /// A strange player is turned away at any time, and one who has fought may choose anew for the rematch.
  bool IsRosterOpen() const;
  bool IsUnderWay() const { return match.IsLevelLoadingOrLoaded(); }
  bool IsReadyToSail() const;
  /// He too: until his game has told that it has loaded this sea, it speaks of the battle before the rematch.
  bool IsAtSea() const { return match.levelLoaded && FromPlayer() && match.FindPlayer(sender)->startingLevel != 0; }
  bool IsInRace() const { return IsAtSea() && match.Is(eMultiGameType::eMultiGameTypeRacing); }
  bool IsInBattleships() const { return IsAtSea() && match.Is(eMultiGameType::eMultiGameTypeBattleships); }
  bool IsInPortAttack() const { return IsAtSea() && match.Is(eMultiGameType::eMultiGameTypePortAttack); }
  bool IsInRoyale() const { return IsAtSea() && match.Is(eMultiGameType::eMultiGameTypeRoyale); }
  bool IsPortTaken() const;
  bool HasSenderFinished() const { return MultiplayerGame::IsPlayerVictoryDefeatOrDraw(match.FindPlayer(sender)); }
  /// Whoever's ship is said to have sunk.
  bool HasLifeLeft() const;
  bool HaveWeBeenAway() const;
  bool MayThrow() const;
  bool MayChat() const;
  bool IsRematchWanted() const { return match.IsRevengeRequestedByLocalPlayer(); }

  // Fields. Each tells whether its value is a possible one.

  /// Twice what an honest game ever sends, be it a ship's papers or the news of a whole fleet.
  static constexpr size_t kLongestText = 8192;

  template <class T>
  bool Take(T& value) {
    recvStream.Read(value);
    if constexpr (NamedEnum<T>) return ParseEnum<T>(std::to_string(int(value))).has_value();
    if constexpr (std::same_as<T, std::string>) return value.size() <= kLongestText;
    if constexpr (std::same_as<T, float>) return std::isfinite(value);
    if constexpr (std::same_as<T, Vec3>) return IsFinite(value);
    if constexpr (std::same_as<T, Quat>) return std::isnormal(glm::length(value));
    return true;
  }
  bool Take(MultiplayerGame::Sender& from) {
    from.networkNum = sender;
    return true;
  }
  bool Take(ReceivedMultiDamage& report);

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
  template <class... Fields>
  bool Call(void (Ship::*handler)(Fields...)) {
    eParty party{};
    int id = 0;
    if (!Take(party) || !Take(id)) return false;
    Ship* ship = ShipOf(party, id);
    return !ship || CallOn(*ship, handler);
  }
  static Ship* ShipOf(eParty party, int id);

  MultiplayerGame& match;
  const int sender;
  const NetBytes payload;
  NetByteStream recvStream;
};

template <NetMessage type, class... Values>
NetByteStream MatchPackets::Write(const Values&... values) {
  using Handler = std::tuple_element_t<IndexOf(type), decltype(Catalogue())>::Handler;
  static_assert(std::same_as<typename Wire<Handler>::Fields, std::tuple<Sent<Values>...>>,
                "the fields are not those that the packet's handler takes");
  NetByteStream stream;
  (Put(stream, values), ...);
  return stream;
}
