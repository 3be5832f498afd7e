/*
 * Answers questions that need no running game, by searching the arguments for a known word and
 * returning the text to print. Other options listed in the usage text are not handled here.
 */
#include "frame/startup/CommandLine.h"

#include "engine/Engine.h"
#include "frame/config/GameConfig.h"

namespace {

constexpr const char* kUsage = R"(Usage: galleonix [options]

  -res WIDTHxHEIGHTxFULL   opens at that size; FULL is 1 for full screen, else 0
  -login EMAIL PASSWORD    deletes the career here, and plays that of the account
  --version                prints the version
  --help                   prints this

The keys are listed in the game, under F1.
)";

}  // namespace

std::string CommandLine::Answer(const std::vector<std::string>& arguments) {
  // With one dash or two, whole or by its first letter.
  const auto asks = [&](const std::string& word) {
    return std::ranges::any_of(arguments, [&](const std::string& argument) {
      // For "help" this accepts "--help", "-help" and "-h", in exact case.
      return argument == "--" + word || argument == "-" + word || argument == "-" + word.substr(0, 1);
    });
  };
  // Help is tested first and wins when both are asked for.
  if (asks("help")) return kUsage;
  return asks("version") ? fmt::format("Galleonix {}\n", GameConfig::GetApplicationVersion()) : "";
}
