#pragma once

#include <set>
#include <string>
#include <vector>

class Pilot;

/// Proof-reads the screens that a script passes through, so that any journey serves as a check of layout, at any
/// size and in any language.
class Survey {
public:
  /// Pictures go into this folder.
  explicit Survey(std::string folder) : folder(std::move(folder)) {}

  /// Prints the faults that are new, and takes a picture if the screen is.
  void Look(Pilot& pilot, size_t scriptLine);
  /// A line for each text that is too small to read, untranslated, partly off the screen or on top of another.
  static std::vector<std::string> Faults();

  static void PlayIn(const std::string& language);
  /// An English text of a script, and what the language of `PlayIn` may show in its place.
  static std::vector<std::string> Wordings(const std::string& english);

private:
  std::string folder;
  std::set<std::string> reported;
  std::set<std::set<std::string>> pictured{std::set<std::string>()};
};
