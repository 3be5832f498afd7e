/*
 * Logs a test player in through the static fields of CloudSave_UserSession and supplies further
 * relay clients to play against. The constructor registers the account and fills the session
 * before a test body runs. Connect and Host add peers, each with its own RoomsClient and its own
 * record of listings and events. Settle updates those clients on each poll, so a wait that depends
 * on a peer goes through it.
 */
#pragma once

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_Game.h"
#include "engine/services/rooms/RoomsClient.h"
#include "frame/config/GameConfig.h"
#include "state/Player.h"
#include "support/ServerTest.h"

/// Another player's end of the relay, which writes down the events it gets.
struct Peer final : RoomsListener {
  Peer() { client.AddListener(this); }

  void OnRoomListUpdate(const std::vector<RoomInfo>& changed) override {
    // Keyed by name, so a later update of a room replaces the earlier one.
    for (const RoomInfo& room : changed) listed[room.name] = room;
  }
  void OnEvent(uint8_t code, int, std::span<const uint8_t> payload) override {
    // Copies the bytes, as the span only views them, and keeps just the latest payload of each
    // code.
    events[code].assign(payload.begin(), payload.end());
  }

  RoomsClient client;
  std::map<std::string, RoomInfo> listed;
  std::map<int, std::vector<uint8_t>> events;
};

/// A new career, logged in to a real server as Anne, with other players on call.
class NetTest : public ServerTest {
protected:
  NetTest() {
    Object* game = Object::Create("Game");
    game->Add<CloudSave_Game>();
    game->KeepAcrossScenes();
    Player::Init();
    CloudSave_UserSession::logged_account_id = anne.Register();
    CloudSave_UserSession::logged_email = anne.email;
    CloudSave_UserSession::logged_password = anne.password;
    CloudSave_UserSession::logged_player_name = "Anne";
  }

  /// Like `Await`, with the other players running too.
  bool Settle(const std::function<bool()>& condition, float timeoutSeconds = 20) {
    return Await(
        [&] {
          for (const auto& peer : peers) peer->client.Update();
          return condition();
        },
        timeoutSeconds);
  }

  Peer& Connect(const TestAccount& account = bess) {
    // Zero means not registered yet, so Bess is registered once however many peers connect.
    // Another account passed in is not registered here.
    if (bessId == 0) bessId = uint32_t(bess.Register());
    // The peers are held by pointer, so this reference stays valid when the vector grows.
    Peer& peer = *peers.emplace_back(std::make_unique<Peer>());
    peer.client.SetLocalProperties({{"ClanId", "7"}, {"ClanTag", "RUM"}});
    peer.client.Connect({.applicationId = GameConfig::GetConfigValue("MultiplayerRoomsAppId"),
                         .version = GameConfig::GetApplicationVersion(),
                         .nickname = "Jack",
                         .ticketUrl = server.Url() + "/Game/Server.php",
                         .ticketForm = account.Form("Rooms_GetTicket")});
    EXPECT_TRUE(Settle([&] { return peer.client.IsConnected(); }));
    return peer;
  }

  /// A player who hosts a room of his own.
  Peer& Host(int maxPlayers, const TestAccount& account = bess) {
    Peer& peer = Connect(account);
    peer.client.CreateRoom(maxPlayers, {}, {});
    EXPECT_TRUE(Settle([&] { return peer.client.CurrentRoom(); }));
    return peer;
  }

  static inline const TestAccount bess{"bess@example.org"};

  uint32_t bessId = 0;
  TestAccount anne{"anne@example.org"};
  std::vector<std::unique_ptr<Peer>> peers;
};
