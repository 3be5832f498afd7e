#pragma once

class Bakery;

/// The texture "chart/coast", from the real coastlines. Both of its channels hold the distance to the nearest shore,
/// above 0.5 on land: red reaches 32 texels each way, for the chart's shading, and green 8, for the line of the coast
/// and the height of the open world's land.
/// And "Shoreline.bytes", a coarse grid of the same lands for the developers' view.
void AddCoasts(Bakery& bakery);
