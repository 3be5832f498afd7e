#pragma once

#include <algorithm>

/// How much may be done: so much a second, and an amount at once that was saved up for. The time is in seconds, by
/// whichever clock the owner keeps to.
class Allowance {
public:
  constexpr Allowance(double perSecond, double most) : perSecond(perSecond), most(most), left(most) {}

  /// False when it does not cover that.
  bool Take(double now, double amount = 1) {
    left = std::min(most, left + perSecond * (now - refilled));
    refilled = now;
    if (left < amount) return false;
    left -= amount;
    return true;
  }

private:
  double perSecond, most, left;
  double refilled = 0;
};
