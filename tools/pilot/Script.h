#pragma once

#include <filesystem>

#include "engine/Engine.h"

/// The words of one command, taken from the left. Double quotes make one word of several. A word that is
/// missing or of the wrong kind throws PilotFailure.
class Words {
public:
  explicit Words(std::string_view line);

  bool AtEnd() const { return next == words.size(); }
  bool NextIsQuoted() const { return !AtEnd() && words[next].quoted; }
  bool NextIsNumber() const;
  /// Takes the next word only if it is this one.
  bool Take(std::string_view word);

  std::string Text();
  /// All that is left, joined by blanks.
  std::string Rest();
  int Int();
  float Float();
  /// "30" is frames and "1.5s" is seconds.
  int Frames();
  int Frames(int fallback) { return AtEnd() ? fallback : Frames(); }

  template <NamedEnum E>
  E Enum() {
    const std::string name = Text();
    const std::optional<E> value = ParseEnum<E>(name);
    if (!value) Refuse(name, Reflection::TypeName(typeid(E)));
    return *value;
  }

private:
  struct Word {
    std::string text;
    bool quoted;
  };

  [[noreturn]] static void Refuse(std::string_view word, std::string_view wanted);

  std::vector<Word> words;
  size_t next = 0;
};

struct ScriptLine {
  std::string text;
  std::string place;  ///< "file:line"
};

/// The commands of a script, without blank lines and "#" comments, and with each "include FILE" read in.
std::vector<ScriptLine> ReadScript(std::istream& stream, const std::filesystem::path& file);
