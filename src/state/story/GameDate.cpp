/*
 * Turns Player::day into a calendar date: day 300 makes 378 days, which is 19 January 1769.
 */
#include "state/story/GameDate.h"

#include "state/Player.h"

namespace {

constexpr int kDaysBeforeCareer = 78;  // A career begins on 19 March.
constexpr int kDaysPerMonth = 30;
constexpr int kDaysPerYear = 360;

}  // namespace

void GameDate::Init() {
  // Held at 0, since a negative remainder would give months and days below 1.
  const int days = std::max(Player::day + kDaysBeforeCareer, 0);
  year = firstYear + days / kDaysPerYear;
  month = days % kDaysPerYear / kDaysPerMonth + 1;
  day = days % kDaysPerMonth + 1;
}
