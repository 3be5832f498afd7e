// The lists behind the menu's arrows. They wrap around at both ends.
#pragma once

#include <algorithm>
#include <vector>

inline int StepIndex(int index, int dir, size_t count) {
  index += dir;
  return index < 0 ? int(count) - 1 : index >= int(count) ? 0 : index;
}

/// A value that is not in the list steps to the first forwards, and to the last backwards.
template <class T>
T StepChoice(const std::vector<T>& choices, const T& current, int dir) {
  const int index = int(std::ranges::find(choices, current) - choices.begin());
  return choices[StepIndex(index, dir, choices.size())];
}

template <class T>
T ChoiceOr(const std::vector<T>& choices, const T& wanted, const T& fallback) {
  return std::ranges::count(choices, wanted) > 0 ? wanted : fallback;
}

/// The first line of a list of `count` items, kept between the top and the last full page.
inline int ClampFirstLine(int first, size_t count, size_t lines) {
  return std::max(0, std::min(first, int(count) - int(lines)));
}
