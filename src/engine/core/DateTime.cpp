/*
 * Keeps a moment as one count of milliseconds since the start of year 1 and derives calendar
 * fields from it on demand. Arithmetic and differences work on the count alone; only construction
 * and the day, month and year go through the calendar. The current time comes from the system
 * clock until SetClock stores an origin, after which it follows Time::Real.
 */
#include "engine/core/DateTime.h"

#include <fmt/core.h>

#include <chrono>
#include <cmath>
#include <ctime>

#include "engine/core/Str.h"
#include "engine/core/Time.h"

namespace {

namespace chrono = std::chrono;

constexpr int64_t kDayMilliseconds = 24 * 60 * 60 * 1000;
constexpr chrono::sys_days kFirstDay = chrono::year(1) / 1 / 1;

/// What the calendar read when the real-time clock stood at zero, once a test has set it.
std::optional<DateTime> clockOrigin;

// Division drops the time of day. It rounds towards zero, so the count must not be negative.
chrono::year_month_day CalendarDay(int64_t milliseconds) {
  return kFirstDay + chrono::days(milliseconds / kDayMilliseconds);
}

}  // namespace

// Does not check its arguments; Parse does so before it calls this.
DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
  const int64_t days = (chrono::sys_days(chrono::year(year) / month / day) - kFirstDay).count();
  milliseconds = days * kDayMilliseconds + ((hour * 60 + minute) * 60 + second) * int64_t(1000);
}

DateTime DateTime::UtcNow() {
  if (clockOrigin) return clockOrigin->AddSeconds(Time::Real());
  const chrono::duration<double> sinceEpoch = chrono::system_clock::now().time_since_epoch();
  return DateTime(1970, 1, 1).AddSeconds(sinceEpoch.count());
}

DateTime DateTime::Now() {
  // A set clock has no time zone, so local time and UTC are then the same.
  if (clockOrigin) return UtcNow();
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  // The offset is in seconds east of UTC and includes daylight saving time.
  return UtcNow().AddSeconds(double(local.tm_gmtoff));
}

// Setting noon when Time::Real is 5 stores 11:59:55, so at 8 the clock reads 12:00:03.
void DateTime::SetClock(DateTime now) { clockOrigin = now.AddSeconds(-Time::Real()); }

std::optional<DateTime> DateTime::Parse(std::string_view text) {
  constexpr std::string_view kForm = "0000-00-00T00:00:00";
  std::string whole = Str::Trim(text);
  // A date alone has 10 characters, the position of the T, and is completed to midnight.
  if (whole.size() == kForm.find('T')) whole += "T00:00:00";
  if (whole.size() != kForm.size()) return std::nullopt;
  for (size_t i = 0; i < kForm.size(); ++i) {
    const char c = whole[i];
    const bool fits = kForm[i] == '0' ? c >= '0' && c <= '9' : c == kForm[i] || (kForm[i] == 'T' && c == ' ');
    if (!fits) return std::nullopt;
  }
  // The loop above has proved every character read here to be a digit, so the result is used
  // without a check.
  const auto number = [&](size_t first, size_t digits) { return *Str::ParseInt(whole.substr(first, digits)); };
  const int year = number(0, 4), month = number(5, 2), day = number(8, 2);
  const int hour = number(11, 2), minute = number(14, 2), second = number(17, 2);
  // The calendar check refuses days such as 29 February 2026. A leap second, written as 60, is
  // refused too.
  if (year < 1 || !(chrono::year(year) / month / day).ok() || hour > 23 || minute > 59 || second > 59) {
    return std::nullopt;
  }
  return DateTime(year, month, day, hour, minute, second);
}

std::string DateTime::ToString() const {
  return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", Year(), Month(), Day(), Hour(), Minute(), Second());
}

int DateTime::Year() const { return int(CalendarDay(milliseconds).year()); }
int DateTime::Month() const { return int(unsigned(CalendarDay(milliseconds).month())); }
int DateTime::Day() const { return int(unsigned(CalendarDay(milliseconds).day())); }
// The count starts at midnight, so whole hours modulo 24 give the hour of the day.
int DateTime::Hour() const { return int(milliseconds / 3'600'000 % 24); }
int DateTime::Minute() const { return int(milliseconds / 60'000 % 60); }
int DateTime::Second() const { return int(milliseconds / 1000 % 60); }
DateTime DateTime::Date() const { return {Year(), Month(), Day()}; }

DateTime DateTime::AddSeconds(double seconds) const {
  DateTime later;
  // Rounds to the nearest millisecond and stops at the start of year 1, which keeps the count from
  // going negative here.
  later.milliseconds = std::max<int64_t>(0, milliseconds + std::llround(seconds * 1000));
  return later;
}

DateTime DateTime::AddDays(double days) const { return AddSeconds(days * (kDayMilliseconds / 1000.0)); }

double DateTime::SecondsSince(DateTime earlier) const { return double(milliseconds - earlier.milliseconds) / 1000; }

double DateTime::DaysSince(DateTime earlier) const {
  return double(milliseconds - earlier.milliseconds) / kDayMilliseconds;
}
