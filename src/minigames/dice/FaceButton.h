#pragma once

#include "engine/Engine.h"

/// The button that stands for a die beside the tray, and shows its face from a strip of eight pictures.
namespace FaceButton {

/// Shows it untinted. Face 0 is blank.
void Show(Renderer& button, int face);
void Tint(Renderer& button, Color tint);

}  // namespace FaceButton
