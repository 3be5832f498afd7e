#pragma once

#include "engine/Engine.h"
#include "ui/colour/eColorSetupMaterial.h"

/// The light, sky and water of one time of day in one kind of weather: a row of `tables/ambience.xml`.
struct Ambient {
  Color colorLight = kBlack;
  Color colorAmbient = kBlack;
  Color colorSky = kBlack;
  Color colorSkySun = kBlack;
  Color colorHorizon = kBlack;
  Color colorHorizonSun = kBlack;
  Color colorClouds = kBlack;
  Color colorWater = kBlack;
  Color colorWaterNoSurf = kBlack;  ///< The water itself, as it shows over sand.
  int fogStart = 300;
  int fogEnd = 900;

  // The sun's yaw at sea, at a base, in a town and in the open world; then its elevation. Degrees.
  float sunAngleH = 180;
  float sunAngleHBase = 180;
  float sunAngleHTown = 180;
  float sunAngleHOW = 0;
  float sunAngleV = 40;

  int specularPower = 128;  ///< The higher, the narrower the path of glitter.
  float specularWave = 1;   ///< How far the ripples scatter it.
  float overcast = 0;       ///< From 0 to 1: how much of the sky a high sheet of cloud hides.

  bool clouds = true;
  bool heavyClouds = false;
  bool stars = false;
  bool moon = false;
  bool rain = false;
  bool storm = false;
  bool dark = false;
  eColorSetupMaterial colorSetupMaterial = eColorSetupMaterial::_none_;

  /// Hands the colours and the haze to every shader. `visibility` stretches the haze.
  void LightScene(float visibility = 1) const;
  void SetGlitter(Renderer& specular) const;
};
