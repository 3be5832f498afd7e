#pragma once

#include <string>

/// Tells the player why there is no game, also when he has no terminal to read.
void ShowProblem(const std::string& sentence);
