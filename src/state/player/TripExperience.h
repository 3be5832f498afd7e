#pragma once

#include <algorithm>

/// What a voyage by the chart teaches the captain.
constexpr int TripExperience(int miles) {
  constexpr int kMilesPerPoint = 40;
  constexpr int kMostPoints = 8;
  return std::min(miles / kMilesPerPoint + 1, kMostPoints);
}
