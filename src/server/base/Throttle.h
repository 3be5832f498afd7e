#pragma once

#include <map>
#include <mutex>
#include <string>

/// Counts attempts by key, and forgets a key some time after its first attempt.
class Throttle {
public:
  Throttle(int allowed, int64_t seconds) : allowed(allowed), seconds(seconds) {}

  /// Throws a `Refusal` when the key has used up its attempts.
  void Check(const std::string& key);
  void Count(const std::string& key);

private:
  struct Tally {
    int count = 0;
    int64_t until = 0;
  };

  const int allowed;
  const int64_t seconds;
  std::mutex mutex;
  std::map<std::string, Tally> tallies;
  int64_t nextSweep = 0;
};
