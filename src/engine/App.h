#pragma once

#include <string>
#include <vector>

/// The process and its frame loop.
namespace App {

enum class Display {
  window,
  offscreen,  ///< Draws without a screen, and makes no sound.
  none,       ///< Neither draws nor sounds; everything else runs as ever.
};

struct Options {
  Display display = Display::window;
  std::string title;
  int width = 1280;
  int height = 720;
  /// The command line, with the program first.
  std::vector<std::string> arguments;
};

/// Throws, with one sentence for the player, when the machine cannot run the game.
void Open(const Options& options);
/// Runs one frame that lasts the given real time. `draw` false skips only the picture.
void Step(double seconds, bool draw = true);
/// Runs frames against the wall clock until `Quit`.
void Run();
void Close();

/// Ends the program after this frame.
void Quit();
bool IsQuitting();
const std::vector<std::string>& Arguments();

}  // namespace App
