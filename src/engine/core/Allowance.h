#pragma once

#include <algorithm>

#include "engine/core/Time.h"

/// How often something may happen: so many times a second, and a number at once that were saved up for.
class Allowance {
public:
  constexpr Allowance(double perSecond, double most) : perSecond(perSecond), most(most), left(most) {}

  /// False when it is used up.
  bool Take() {
    const double now = Time::Real();
    left = std::min(most, left + perSecond * (now - refilled));
    refilled = now;
    if (left < 1) return false;
    --left;
    return true;
  }

private:
  double perSecond, most, left;
  double refilled = 0;
};
