#pragma once

#include <chrono>

#include "engine/core/Allowance.h"

/// An allowance by the clock that nobody can set.
class RateLimit : Allowance {
public:
  using Allowance::Allowance;

  /// False when it does not cover that.
  bool Spend(double amount = 1) {
    const std::chrono::duration<double> now = std::chrono::steady_clock::now().time_since_epoch();
    return Take(now.count(), amount);
  }
};
