#pragma once

#include <deque>

#include "../../Captain.h"
#include "engine/core/Random.h"

/// A captain who leaves to chance what he does, and keeps a log of it.
class Drifter : public Captain {
public:
  using Captain::pilot;

  Drifter(Pilot& pilot, int seed) : Captain(pilot), dice(seed) {}

  bool Chance(int percent) { return Roll(0, 100) < percent; }
  /// Excludes `to`.
  int Roll(int from, int to) { return dice.Range(from, to); }
  template <class Choices>
  std::ranges::range_value_t<Choices> Pick(const Choices& choices) {
    return choices[size_t(Roll(0, int(std::size(choices))))];
  }

  template <class... Arguments>
  void Note(fmt::format_string<Arguments...> deed, Arguments&&... arguments) {
    Enter(fmt::format(deed, std::forward<Arguments>(arguments)...));
  }
  void PrintLastDeeds() const;
  void PrintTally() const;

  /// What kind of place he is in at sea, for the log.
  static std::string Place();

private:
  void Enter(const std::string& deed);

  RandomStream dice;
  std::deque<std::string> deeds;
  std::map<std::string, int> tally;  ///< Of his deeds, without places and days.
};
