#pragma once

#include <algorithm>

/// What a voyage by the chart teaches the captain: nothing, if he puts in again where he lies.
constexpr int TripExperience(int miles) {
  constexpr int kMilesPerPoint = 40;
  constexpr int kMostPoints = 8;
  return miles <= 0 ? 0 : std::min(miles / kMilesPerPoint + 1, kMostPoints);
}
