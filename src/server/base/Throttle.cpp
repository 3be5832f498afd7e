/*
 * Tallies attempts per key under a mutex. Check only looks and may refuse; an attempt is counted
 * only by Count.
 */
#include "server/base/Throttle.h"

#include "server/base/Clock.h"
#include "server/web/Form.h"

void Throttle::Check(const std::string& key) {
  const std::lock_guard lock(mutex);
  const auto tally = tallies.find(key);
  if (tally != tallies.end() && tally->second.count >= allowed && Clock::Now() < tally->second.until) {
    throw Refusal("tCloudErrorTooManyAttempts");
  }
}

void Throttle::Count(const std::string& key) {
  const std::lock_guard lock(mutex);
  const int64_t now = Clock::Now();
  if (now >= nextSweep) {
    std::erase_if(tallies, [now](const auto& entry) { return now >= entry.second.until; });
    nextSweep = now + seconds;
  }
  Tally& tally = tallies[key];
  // A new tally has `until` 0 and starts here too; later attempts do not extend its time.
  if (now >= tally.until) tally = {0, now + seconds};
  ++tally.count;
}
