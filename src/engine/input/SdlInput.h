#pragma once

union SDL_Event;

/// Where the window's events become `Input`'s.
namespace SdlInput {

/// Starts the accelerometer, if there is one. Call it once the window is open.
void Open();
/// Posts the event to `Input` if it is one of keyboard, mouse, touch screen or accelerometer.
void Translate(const SDL_Event& event);

}  // namespace SdlInput
