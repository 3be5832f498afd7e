// What the writers of the save string and of its inner fields share.
#pragma once

#include "engine/Engine.h"

struct Career;

/// Builds a text of fields that each end in the separator.
class FieldWriter {
public:
  explicit FieldWriter(char fieldEnd) : separator(fieldEnd) {}

  template <class... Values>
  void Add(const Values&... values) {
    ((text += fmt::format("{}{}", values, separator)), ...);
  }

  /// The count, then one field for each value.
  template <class T, class Convert = std::identity>
  void AddList(const std::vector<T>& values, Convert convert = {}) {
    Add(values.size());
    for (const T& value : values) Add(convert(value));
  }

  std::string text;

private:
  char separator;
};

/// The text with blanks where it would break the save apart.
std::string WithoutSeparators(std::string text);

/// An id from the game clock and a random fraction of a second. It wraps round after a long sitting.
int DrawClockUID(int ticksPerSecond, float fraction = Random::Value());
/// For a ship whose uid is taken.
int DrawReplacementShipUID();

/// A career as the text of a save. Only the names of ships change, where they would break it apart.
std::string WriteSave(const Career& career, bool emptySaveUID = false);
/// Nothing when the text is not a sound save of this version.
std::optional<Career> ReadSave(std::string_view text);
/// Whether the whole save would load. Changes nothing.
bool IsSoundSave(std::string_view text);
