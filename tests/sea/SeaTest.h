#pragma once

#include "engine/input/Input.h"
#include "engine/render/Text.h"
#include "match/MultiplayerGame.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "support/EngineTest.h"

/// The real sea scene with its HUD, but on empty water: no area is built and no mission runs.
class SeaTest : public EngineTest {
protected:
  static constexpr int kKetch = 304;

  SeaTest();

  /// Loads the scene and waits until the fleet command has taken over these ketches, each with shot of every kind.
  void PutToSea(int shipCount = 1, const std::function<void(Manifest&)>& fitOut = nullptr);
  /// Makes the scene to come a town.
  static void EnterPort();
  static Ship* LaunchStranger(eParty party, Vec3 position);
  /// A match that exists but does nothing of its own.
  static MultiplayerGame& PretendMatch(eMultiGameType type);

  void Press(Key key);
  /// Sends "Click" to a button, which must be showing.
  static void Click(std::string_view name);
  static const std::string& TextOf(std::string_view name) { return Part(name).Require<Text>().text; }

  static ShipControl& Command() { return *ShipControl::instance; }
  static Ship& Flagship() { return *Command().ship; }
};
