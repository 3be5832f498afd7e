/*
 * Prepares the player, the sea scene and the ships that sea tests act on. The constructor leaves
 * the player without ships in his first area and moves him to open sea; PutToSea then loads the
 * scene and spawns his ketches into it. EnterPort and PretendMatch plant objects that outlast a
 * change of scene, so they can be called before one is loaded.
 */
#include "SeaTest.h"

#include "state/cargo/CargoHold.h"
#include "state/factions/Party.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/settings/MUI_data.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/scene/SceneBuilder.h"

namespace {

constexpr int kOpenSea = 267;
constexpr int kTown = 101;

ManifestPtr AddKetch(int type) {
  const ManifestPtr papers = Player::AddShip(type);
  for (eCargo shot : {eCargo::ball, eCargo::chainball, eCargo::crewball, eCargo::explball}) papers->hold->Add(shot, 40);
  return papers;
}

}  // namespace

SeaTest::SeaTest() {
  MUI_data::Load();
  KeyboardShortcuts::Init();
  Player::Init();
  // Must come before the area changes, because the ships are looked up by Player::area.
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) Player::RemoveManifest(ship);
  Player::area = kOpenSea;
}

void SeaTest::PutToSea(int shipCount, const std::function<void(Manifest&)>& fitOut) {
  Scene::Load("sea");
  RunFrames();
  Scene::FindComponent<SceneBuilder>()->Enable(false);
  Party::SetPlayer(eParty::player);
  for (int i = 0; i < shipCount; ++i) {
    const ManifestPtr papers = AddKetch(kKetch);
    // The changes go into the manifest before the ship is spawned from it. Ships lie 80 apart
    // along z: the third one starts at -160.
    if (fitOut) fitOut(*papers);
    papers->SpawnShip({0, 0, -80.0f * float(i)}, 0);
  }
  RunFrames(15);
}

void SeaTest::EnterPort() {
  Object* holder = Object::Create("Town");
  // Switched off before the component is added, so that the Location only holds data and does
  // nothing by itself.
  holder->SetActive(false);
  holder->KeepAcrossScenes();
  auto* town = holder->Add<Location>();
  town->type = eLoc::town;
  town->party = eParty::spain;
  town->area = Player::area = kTown;
  Map::locations.emplace_back(town);
}

Ship* SeaTest::LaunchStranger(eParty party, Vec3 position) {
  const ManifestPtr papers = Manifest::NewShip(kKetch);
  papers->SpawnShip(position, 0);
  papers->ship->party = party;
  papers->ship->object->Send("SetBehaviour", "stay");
  return papers->ship;
}

MultiplayerGame& SeaTest::PretendMatch(eMultiGameType type) {
  Object* holder = Object::Create("Match");
  holder->SetActive(false);
  holder->KeepAcrossScenes();
  MultiplayerGame::instance = holder->Add<MultiplayerGame>();
  MultiplayerGame::instance->gameConfig.gameType = type;
  return *MultiplayerGame::instance;
}

void SeaTest::Press(Key key) {
  Input::PostKey(key, true);
  Input::PostKey(key, false);
  RunFrames(2);
}

void SeaTest::Click(std::string_view name) {
  // A failed assertion leaves this method before Part is asked for a missing button, but the
  // calling test goes on.
  ASSERT_TRUE(Shows(name)) << name;
  Part(name).Send("Click");
}
