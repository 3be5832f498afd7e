#pragma once

#include <string>
#include <vector>

namespace CommandLine {

/// What `--help` or `--version` prints, without starting the game. Empty when neither is asked for.
std::string Answer(const std::vector<std::string>& arguments);

}  // namespace CommandLine
