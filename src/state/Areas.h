// How the places of the world are numbered.
#pragma once

namespace Areas {

inline constexpr int kLastPirateBase = 14;
inline constexpr int kFirstTown = 100;
inline constexpr int kFirstSeaSpot = 200;
inline constexpr int kFirstHiddenTown = 1000;

inline constexpr int kMaracaibo = 101;
inline constexpr int kFirstSalvage = 267;
inline constexpr int kSecondSalvage = 260;
inline constexpr int kMultiplayerHarbour = 500;

// The upper bound is excluded: 199 is a town, 200 is not.
constexpr bool IsChartedTown(int area) { return area >= kFirstTown && area < kFirstSeaSpot; }
// Runs from 200 to 999, so both salvage areas and the multiplayer harbour at 500 count as sea
// spots.
constexpr bool IsSeaSpot(int area) { return area >= kFirstSeaSpot && area < kFirstHiddenTown; }

}  // namespace Areas
