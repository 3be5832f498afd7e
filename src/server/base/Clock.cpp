/*
 * Adds an offset, 0 at first, to the system clock; setting a moment stores only its distance from
 * now.
 */
#include "server/base/Clock.h"

#include <fmt/chrono.h>

#include <ctime>

namespace {

int64_t shift = 0;

}  // namespace

int64_t Clock::Now() { return std::time(nullptr) + shift; }

void Clock::Set(int64_t now) { shift = now - std::time(nullptr); }

std::string Clock::DateText(int64_t moment) { return fmt::format("{:%Y-%m-%d}", fmt::gmtime(std::time_t(moment))); }
