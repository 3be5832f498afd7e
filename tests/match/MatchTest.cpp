/*
 * Takes a match from an empty room to a running battle for the tests derived from it. OpenRoom
 * gives the player a single known ship, opens the room and announces the players; StartBattle then
 * loads the sea and reports everybody as arrived. Announce hands out copies of the ship that
 * OpenRoom stored, so OpenRoom has to come first.
 */
#include "MatchTest.h"

#include <fstream>

#include "cloud/save/CloudSave_Game.h"
#include "engine/render/Text.h"
#include "match/OfflineRoom.h"
#include "match/modes/Mission_Multiplayer.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/settings/MUI_data.h"

namespace {

constexpr int kTown = 101;

}  // namespace

void MatchTest::Configure(std::string_view lines) const { std::ofstream(DataFolder() + "/dev_mode") << lines; }

void MatchTest::OpenRoom(eMultiGameType type, int playerCount, int localNum) {
  Object::Create("Game")->Add<CloudSave_Game>();
  MUI_data::Load();
  KeyboardShortcuts::Init();
  Player::Init();
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) Player::RemoveManifest(ship);
  Player::area = kTown;
  const ManifestPtr papers = Player::AddShip(kKetch);
  ketch = {kKetch, 0, papers->uid, papers->GetSaveString()};
  Player::SaveMultiplayerChanges();

  config.gameType = type;
  config.playersCount = playerCount;
  config.localPlayerName = "Local";
  config.localPlayerShip = ketch;
  match = OpenOfflineRoom(config, localNum);
  RunFrames();
  match->SetLocalPlayerReady(true);
  // If the local player hosts, the others introduce themselves. Otherwise the host introduces
  // everybody, the local player included: as number 2 of 2 he hears Announce(1, 1) and Announce(1,
  // 2).
  for (int num = 1; num <= playerCount; ++num) {
    if (num != localNum || localNum != 1) Announce(localNum == 1 ? num : 1, num);
  }
}

void MatchTest::Announce(int from, int num, uint32_t clanId, std::optional<std::string> ships) {
  // A guest in a PvP room is told alternating teams, 0 for player 1 and 1 for player 2; in other
  // rooms, and to a host, the team sent is 0.
  Hear(from, eMsg_SetPlayerInfo, num, fmt::format("Captain{}", num), clanId, "", 0, Party::netPlayers[size_t(num - 1)],
       match->isServer || !match->Is(eMultiGameTypePvP) ? 0 : 1 - num % 2,
       ships.value_or(fmt::format("{}|0|{}|{}", ketch.id, ketch.uid, ketch.save)), true, 0);
}

void MatchTest::LoadSea(int seed) {
  Hear(1, eMsg_LoadLevel, "sea", seed, seed, false);
  ASSERT_TRUE(RunUntil([] { return bool(Mission_Multiplayer::instance); }));
  RunFrames(3);
}

void MatchTest::StartBattle() {
  LoadSea();
  for (const auto& player : match->players) {
    Hear(player->networkNum, eMsg_SetPlayerStartingLevel, player->networkNum, 1);
    Hear(player->networkNum, eMsg_OnSetControlledShip, player->networkNum, 1);
  }
  ASSERT_TRUE(RunUntil([this] { return match->gameStarted; }));
}

Ship& MatchTest::ShipOf(int num) const { return *Ref<Ship>(ShipsManager::FindMultiplayerShip(Captain(num).party, 1)); }

bool MatchTest::ScreenSays(std::string_view text) {
  return std::ranges::any_of(Scene::FindComponents<Text>(),
                             [&](const Text* shown) { return Str::Contains(shown->text, text); });
}
