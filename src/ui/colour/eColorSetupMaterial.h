#pragma once

#include "engine/Engine.h"

/// The colour style of a time of day and its weather.
ENUM(eColorSetupMaterial, _none_, midday, afternoon, misty_morning, cloudy_night, red_sunset, dark_storm, starry_night,
     sunrise_on_the_horizon, rainy_morning, rainy_midday, cloudy_midnight, num);
