/*
 * Lights a scene once at its start, from its own ambient or the table row for the hour, then
 * builds the sky and overwrites the shared weather state. The sea's materials are swapped last,
 * and only if the driver test failed.
 */
#include "world/scene/MainMenuSeaSetup.h"

#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "world/quality/TestShader.h"
#include "world/scene/SceneBuilder.h"
#include "world/sky/SkyBuilder.h"
#include "world/weather/Weather.h"

COMPONENT(MainMenuSeaSetup,
          FIELDS(ambient, ofTheHour, cloudSeed, sky, sea, seaBottom, specular, matSea_MaliFix, matBottom_MaliFix));

void MainMenuSeaSetup::Start() {
  if (ofTheHour) {
    // The table row replaces the whole ambient, so the scene's own bearing is kept aside and put
    // back.
    const float sunYaw = ambient.sunAngleH;
    ambient = ReadTable<Ambient>("ambience").at(size_t(SceneBuilder::AmbientOfTheHour()));
    ambient.sunAngleH = sunYaw;
  }
  ambient.LightScene();
  ambient.SetGlitter(*specular);
  specular->object->SetEulerAngles({0, ambient.sunAngleH, 0});
  PaintSky();
  // The last voyage may have left a storm behind.
  Weather::SetStorm(ambient.storm);
  Weather::dark = ambient.dark;
  Weather::sunDir = sky->sunLight->object->Forward();
  if (!TestShader::useMaliFix) return;
  sea->SetMaterial(matSea_MaliFix);
  seaBottom->SetMaterial(matBottom_MaliFix);
  Log::Info("#MainMenuSeaSetup using MaliFix");
}

void MainMenuSeaSetup::PaintSky() {
  // Seeding restarts the shared random stream; without the restore, the game would draw the same
  // numbers after every visit.
  const RandomStream gameRandom = Random::State();
  Random::Seed(cloudSeed);
  sky->Build(ambient, ambient.sunAngleH);
  sky->RemoveDome();
  Random::Restore(gameRandom);
}
