#include "frame/startup/CommandLine.h"

#include "engine/Engine.h"
#include "frame/config/GameConfig.h"

namespace {

constexpr const char* kUsage = R"(Usage: galleonix [options]

  -res WIDTHxHEIGHTxFULL   opens at that size; FULL is 1 for full screen, else 0
  -login EMAIL PASSWORD    logs in, and plays the career of that account
  --version                prints the version
  --help                   prints this

The keys are listed in the game, under F1.
)";

}  // namespace

std::string CommandLine::Answer(const std::vector<std::string>& arguments) {
  const auto asks = [&](std::string_view word, std::string_view letter) {
    return std::ranges::count(arguments, word) + std::ranges::count(arguments, letter) > 0;
  };
  if (asks("--help", "-h")) return kUsage;
  return asks("--version", "-v") ? fmt::format("Galleonix {}\n", GameConfig::GetApplicationVersion()) : "";
}
