#pragma once

#include <chrono>

#include "Script.h"
#include "engine/Engine.h"
#include "harness/LogBook.h"

/// Why a journey went wrong.
class PilotFailure : public std::runtime_error {
public:
  using std::runtime_error::runtime_error;
};

/// Plays the game from a script: steps its frames, and runs the commands that `commands/` registers.
class Pilot {
public:
  static constexpr double kFrameSeconds = 1.0 / 60;

  struct Command {
    const char* usage;  ///< Its name, then its arguments.
    const char* help;
    void (*run)(Pilot& pilot, Words& words);
  };

  /// Returns true, so that a source file can call it in the initialiser of a constant.
  static bool AddCommands(std::initializer_list<Command> commands);
  static std::string CommandHelp();

  /// Keeps to the wall clock instead of running as fast as it can, as several pilots in one match must.
  bool realTime = false;
  /// Ends this process and goes on with the next line in a new one.
  std::function<void(bool killed)> restart;

  /// Throws PilotFailure.
  void Run(Words words);

  void RunFrames(int count = 1);
  /// Tells whether the condition came true in time.
  bool RunUntil(const std::function<bool()>& condition, int frames);
  void AllowError(std::string text);
  bool WasLogged(std::string_view text) const { return logBook.Has(text); }

private:
  void FailOnErrors();

  std::vector<std::string> allowedErrors;
  LogBook logBook;
  std::chrono::steady_clock::time_point frameDue;
};
