#pragma once

#include "engine/render/Renderer.h"
#include "ships/Ship.h"
#include "ships/ai/ShipAI.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "support/EngineTest.h"
#include "ui/settings/MUI_data.h"
#include "world/weather/Weather.h"

/// Open water with the wind along +z, for ships with their real models.
class ModelTest : public EngineTest {
protected:
  ModelTest() {
    ShipData::Initiate();
    MUI_data::SetFloat(eSlider::graphicsQuality, 1);
    Weather::windDir = kForward;
  }

  /// Rigged and manned, with a captain who gives no orders.
  Ship& Launch(int typeID, std::initializer_list<eUpgrade> upgrades = {}) {
    const auto papers = Manifest::NewShip(typeID);
    for (const eUpgrade upgrade : upgrades) papers->AddUpgrade(upgrade);
    papers->SpawnShip(kRight * 100.0f * float(launched++), 0);
    papers->ship->party = eParty::british;
    papers->ship->object->Require<ShipAI>().Enable(false);
    RunFrames(8);
    return *papers->ship;
  }

private:
  int launched = 0;
};
