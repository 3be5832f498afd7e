#pragma once

#include "match/MultiplayerGame.h"
#include "match/NetMessage.h"
#include "net/packets/NetByteStream.h"
#include "ships/Ship.h"
#include "support/EngineTest.h"

using enum eMultiGameType;
using enum NetMessage;

/// A real match controller in a room without a server: what it sends to itself comes back, and the test speaks for
/// the other players. Player 1 hosts, and player N has the account 100 + N.
class MatchTest : public EngineTest {
protected:
  static constexpr int kKetch = 304;

  /// Changes the configuration; before anything has read it.
  void Configure(std::string_view lines) const;
  /// With all players announced and ready.
  void OpenRoom(eMultiGameType type, int playerCount, int localNum = 1);
  void Announce(int from, int num, uint32_t clanId = 0, std::optional<std::string> ships = std::nullopt);
  /// Loads the sea, and returns once it is filled.
  void LoadSea(int seed = 7);
  void StartBattle();

  template <class... Values>
  void Hear(int from, NetMessage type, const Values&... values) {
    NetByteStream stream;
    stream.Write(values...);
    match->Event_receivePacket(from, uint8_t(type), stream.GetData());
  }

  MultiplayerPlayer& Captain(int num) const { return *match->FindPlayer(num); }
  Ship& ShipOf(int num) const;
  /// As its owner would report it.
  void SinkShipOf(int num) const { ShipOf(num).OnRemoteDestroy(); }
  static bool ScreenSays(std::string_view text);

  MultiplayerGameConfig config;
  Ref<MultiplayerGame> match;

private:
  MultiplayerShipInfo ketch;
};
