#pragma once

/// The frame clock, in seconds. Scaled time follows the game speed and stands still in a pause.
/// Neither the clocks nor the scale restart with a scene.
namespace Time {

float Now();
float Delta();
/// Time since the start as the player feels it, whatever the scale.
float Real();
float RealDelta();
int Frame();

float Scale();
void SetScale(float scale);

// For the frame loop, and for tests that need a particular time.

void BeginFrame(double realSeconds);
void Set(double scaled, double real);
double PreciseNow();
double PreciseReal();

}  // namespace Time
