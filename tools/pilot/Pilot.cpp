/*
 * Runs script commands by name and steps the game frame by frame, throwing PilotFailure as soon as
 * the log holds an error that was not allowed. Commands come from a table that other sources fill
 * through AddCommands. They get the pilot itself, so they can run frames or wait with RunUntil.
 */
#include "Pilot.h"

#include <thread>

#include "engine/services/HttpRequest.h"
#include "engine/services/Settings.h"
#include "harness/ConvoyClock.h"

namespace {

using Clock = std::chrono::steady_clock;

// A static inside the function exists from its first use, so constants in other sources can
// register commands before main, in whatever order they are initialised.
std::map<std::string, Pilot::Command>& Commands() {
  static std::map<std::string, Pilot::Command> commands;
  return commands;
}

// The place is read once; below 0, the default, there is no convoy and no clock is made.
void KeepStationInConvoy() {
  static const int place = Settings::GetInt("convoy_place", -1);
  if (place < 0) return;
  static ConvoyClock clock(Settings::Get("convoy_folder"), size_t(Settings::GetInt("convoy_size", 1)));
  // Counting the requests also moves them along; the server would hang up on one left half sent.
  clock.Tick(size_t(place), HttpRequest::RunningCount);
}

}  // namespace

bool Pilot::AddCommands(std::initializer_list<Command> commands) {
  for (const Command& command : commands) Commands()[Str::Words(command.usage).front()] = command;
  return true;
}

std::string Pilot::CommandHelp() {
  std::string help;
  for (const auto& [name, command] : Commands()) help += fmt::format("  {:34} {}\n", command.usage, command.help);
  return help;
}

void Pilot::Run(Words words) {
  const std::string name = words.Text();
  const auto command = Commands().find(name);
  if (command == Commands().end()) throw PilotFailure(fmt::format("there is no command \"{}\"", name));
  command->second.run(*this, words);
  // Checked only after the command has run, so a surplus word fails the script but does not
  // prevent the effect.
  if (!words.AtEnd()) throw PilotFailure(fmt::format("the command is \"{}\"", command->second.usage));
  FailOnErrors();
}

void Pilot::RunFrames(int count) {
  constexpr auto kFrame = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(kFrameSeconds));
  for (int i = 0; i < count; ++i) {
    // A request's time-out must not run faster than the server that it waits for.
    if (realTime || HttpRequest::RunningCount() > 0) {
      // After a delay, real time catches up on at most 60 frames. Otherwise the lag is cut to one
      // frame, so that frames run without waiting are not followed by a burst.
      frameDue = std::max(frameDue + kFrame, Clock::now() - (realTime ? 60 * kFrame : kFrame));
      std::this_thread::sleep_until(frameDue);
    }
    KeepStationInConvoy();
    App::Step(kFrameSeconds, false);
    FailOnErrors();
  }
}

// Looks before the first frame and after every 3, so a limit of 10 runs up to 12 frames.
bool Pilot::RunUntil(const std::function<bool()>& condition, int frames) {
  constexpr int kFramesBetweenLooks = 3;
  for (; !condition(); frames -= kFramesBetweenLooks) {
    if (frames <= 0) return false;
    RunFrames(kFramesBetweenLooks);
  }
  return true;
}

void Pilot::AllowError(std::string text) { allowedErrors.push_back(std::move(text)); }

// Errors that are not forgiven stay in the book, so each later check throws too.
void Pilot::FailOnErrors() {
  for (const std::string& allowed : allowedErrors) logBook.Forgive(allowed);
  if (!logBook.Errors().empty()) throw PilotFailure("the game logged an error: " + logBook.Errors().front());
}
