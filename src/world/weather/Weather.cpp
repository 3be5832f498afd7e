#include "world/weather/Weather.h"

COMPONENT(Weather);

void Weather::SetStorm(bool) {
  // TODO
}

void Weather::SetWindDirection(Vec3 newDir) {
  // TODO
  windDir = Normalize(-newDir);
  windAngle = ToEuler(LookRotation(windDir)).y;
}
