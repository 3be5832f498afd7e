#pragma once

#include <string>

/// From the next `Audio::Open` on, what would be heard goes into this wave file, for as long as the clock runs.
void PlayIntoFile(const std::string& file);
