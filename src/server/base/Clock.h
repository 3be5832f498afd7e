#pragma once

#include <cstdint>
#include <string>

/// The server's calendar, in seconds since 1970, UTC.
namespace Clock {

inline constexpr int64_t kMinute = 60;
inline constexpr int64_t kHour = 60 * kMinute;
inline constexpr int64_t kDay = 24 * kHour;

int64_t Now();
/// The clock runs on from there. Call it before any thread starts.
void Set(int64_t now);
/// "2026-03-19"
std::string DateText(int64_t moment);

}  // namespace Clock
