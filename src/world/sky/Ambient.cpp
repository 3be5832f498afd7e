/*
 * Passes one ambience to the renderer: LightScene fills the ambient light and the global shader
 * values, and SetGlitter writes the sun's path into the material of one renderer. Neither touches
 * the sun's direction, which SkyBuilder sets.
 */
#include "world/sky/Ambient.h"

#include "engine/render/Graphics.h"
#include "engine/render/Renderer.h"

RECORD(Ambient, FIELDS(colorLight, colorAmbient, colorSky, colorSkySun, colorHorizon, colorHorizonSun, colorClouds,
                       colorWater, colorWaterNoSurf, fogStart, fogEnd, sunAngleH, sunAngleHBase, sunAngleHTown,
                       sunAngleHOW, sunAngleV, specularPower, specularWave, overcast, clouds, heavyClouds, stars, moon,
                       rain, storm, dark, colorSetupMaterial));

namespace {

constexpr float kFogHeightMetres = 100;

}  // namespace

void Ambient::LightScene(float visibility) const {
  Graphics::ambientLight = colorAmbient;
  Properties& globals = Graphics::globals;
  globals.SetFloat("_Latern", dark ? 1 : 0);
  globals.SetFloat("_Gale", storm ? 1 : 0);
  globals.SetFloat("_Overcast", overcast);
  globals.SetColor("_ColorSun", colorLight);
  globals.SetColor("_ColorSky", colorSky);
  globals.SetColor("_ColorSkySun", colorSkySun);
  globals.SetColor("_ColorClouds", colorClouds);
  globals.SetColor("_ColorWater", colorWater);
  globals.SetColor("_ColorShallows", colorWaterNoSurf);
  globals.SetColor("_ColorFog", colorHorizon);
  globals.SetColor("_ColorFogSun", colorHorizonSun);
  globals.SetFloat("_FogStart", float(fogStart));
  // Visibility stretches only the distance over which the fog thickens, and its start stays put:
  // from 300 to 900 at 0.5 gives a length of 300.
  globals.SetFloat("_FogLength", float(fogEnd - fogStart) * visibility);
  globals.SetFloat("_FogHeight", kFogHeightMetres);
}

void Ambient::SetGlitter(Renderer& specular) const {
  // SeaGlitter reads its settings from a material under these same two names.
  specular.OwnMaterial()->SetFloat("_power", float(specularPower));
  specular.OwnMaterial()->SetFloat("_wave", specularWave);
}
