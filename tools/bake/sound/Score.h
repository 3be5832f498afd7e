#pragma once

#include <pugixml.hpp>

#include <vector>

namespace sound {

/// A tune of `content/music/`, written out as the notes that each player plays.
/// docs/sound.md describes the format.
struct Score {
  struct Player {
    int program;  ///< General MIDI instrument, counted from 0
    bool drums;
    int volume;  ///< 0..127
    int pan;     ///< 0 left, 64 middle, 127 right
  };
  struct Note {
    int player;
    int key;  ///< MIDI note number
    int velocity;
    double start, length;  ///< seconds
  };

  std::vector<Player> players;
  std::vector<Note> notes;

  /// Throws std::runtime_error for a faulty tune, such as one with a bar of the wrong length.
  static Score Read(pugi::xml_node tune);
};

}  // namespace sound
