#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A moment on the Gregorian calendar, to the millisecond and without a time zone. The default is the
/// first instant of year 1, which serves as "never".
class DateTime {
public:
  DateTime() = default;
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

  static DateTime Now();
  static DateTime UtcNow();
  /// Detaches both clocks from the device's: from `now` on they advance with the frames.
  static void SetClock(DateTime now);

  /// Reads "2026-03-19T14:05:00", the same with a blank for the T, or the date alone.
  static std::optional<DateTime> Parse(std::string_view text);
  /// "2026-03-19T14:05:00"
  std::string ToString() const;

  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const;
  int Minute() const;
  int Second() const;
  /// The same day at midnight.
  DateTime Date() const;
  int64_t MillisecondsSinceYear1() const { return milliseconds; }

  DateTime AddSeconds(double seconds) const;
  DateTime AddDays(double days) const;
  double SecondsSince(DateTime earlier) const;
  double DaysSince(DateTime earlier) const;

  auto operator<=>(const DateTime&) const = default;

private:
  int64_t milliseconds = 0;
};
