/*
 * Starts a fresh game in a chosen port with chosen ships, buildings and 1000 gold, then loads the
 * sea scene, so that tests can open its screens and inspect the shared Player state.
 */
#pragma once

#include "engine/render/Text.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/fleet/Manifest.h"
#include "support/EngineTest.h"
#include "ui/settings/MUI_data.h"

/// The real sea scene, in a port of the test's choosing.
class PortTest : public EngineTest {
protected:
  static constexpr int kMaracaibo = 101;
  static constexpr int kKetch = 304;
  static constexpr int kFrigate = 951;

  /// Returns the first ship.
  ManifestPtr Arrive(int area, std::initializer_list<int> shipTypes, std::initializer_list<eBuilding> buildings = {}) {
    MUI_data::Init();
    Player::Init();
    // Ships that a new game brings along must go, or front() below might return one of them.
    for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) Player::RemoveManifest(ship);
    Player::area = area;
    Player::maxBaseArea = area < kMaracaibo ? area : 0;
    Player::task = eTask::nextMap;
    Player::SetGold(1000);
    for (const int type : shipTypes) Player::AddShip(type);
    for (const eBuilding kind : buildings) Player::AddManifest(BData::Construct(kind));
    Scene::Load("sea");
    RunSeconds(1);
    return Player::GetShipsManifestsInArea(area).front();
  }

  template <class Screen>
  Screen& Open() {
    // The flag includes inactive objects, as a screen is hidden until opened.
    Screen& screen = *Scene::FindComponent<Screen>(true);
    screen.object->SetActive(true);
    RunFrames(2);
    return screen;
  }
};
