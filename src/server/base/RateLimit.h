#pragma once

#include <algorithm>
#include <chrono>

/// An allowance that refills steadily and can be saved up to a limit.
class RateLimit {
public:
  RateLimit(double perSecond, double burst) : perSecond(perSecond), burst(burst), left(burst) {}

  /// False when the allowance does not cover it.
  bool Spend(double amount = 1) {
    const Clock::time_point now = Clock::now();
    left = std::min(burst, left + perSecond * std::chrono::duration<double>(now - refilled).count());
    refilled = now;
    if (amount > left) return false;
    left -= amount;
    return true;
  }

private:
  using Clock = std::chrono::steady_clock;

  double perSecond, burst, left;
  Clock::time_point refilled = Clock::now();
};
