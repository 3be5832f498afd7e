#pragma once

/// Today in the game's own calendar, which has twelve months of 30 days.
class GameDate {
public:
  GameDate() = delete;

  static constexpr int firstYear = 1768;
  static inline int year = 1789;
  static inline int month = 3;  ///< 1 to 12.
  static inline int day = 1;    ///< 1 to 30.

  /// Call when Player::day has been set. Player::AddDays does so itself.
  static void Init();
  /// Whether that month has begun.
  static bool HasReached(int inYear, int inMonth) { return year > inYear || (year == inYear && month >= inMonth); }
};
