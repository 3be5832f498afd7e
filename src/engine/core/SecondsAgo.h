#pragma once

#include "engine/core/DateTime.h"

/// From a noted moment until now. One that lies in the future was noted while the device's clock ran fast. It counts as
/// long ago, so that nobody waits for it to come.
inline double SecondsAgo(DateTime noted, DateTime now = DateTime::Now()) {
  constexpr double kLongAgo = 1e9;
  return noted > now ? kLongAgo : now.SecondsSince(noted);
}
