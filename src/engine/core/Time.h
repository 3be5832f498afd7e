#pragma once

/// The frame clock, in seconds. Scaled time follows the game speed and stands still in a pause.
/// The clocks run on from scene to scene, while each scene starts at normal speed. Moments are doubles, for a float
/// grows coarse in a day of play; what lies between two of them fits one.
namespace Time {

double Now();
float Delta();
/// Time since the start as the player feels it, whatever the scale.
double Real();
float RealDelta();
int Frame();

float Scale();
void SetScale(float scale);

// For the frame loop, and for tests that need a particular time.

void BeginFrame(double realSeconds);
void Set(double scaled, double real);

}  // namespace Time
