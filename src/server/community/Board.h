#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class Database;

/// One ranking, of players or of clans. More points rank higher, then fewer games. Equals share a position, and the
/// next ones after it stay empty.
struct Board {
  static constexpr int kShownRows = 10;

  struct Standing {
    int64_t holder = 0;  ///< An account's id, or a clan's.
    int64_t position = 0, games = 0, points = 0;
  };

  static void Define(Database& db);

  void AddGame(int64_t holder, int64_t points) const;
  /// From one position to another; all rows for -1.
  std::vector<Standing> Between(int64_t first, int64_t last, int64_t mostRows = -1) const;
  /// Those that the game shows.
  std::vector<Standing> Top() const { return Between(1, kShownRows, kShownRows); }
  std::optional<Standing> StandingOf(int64_t holder) const;

  /// As "SCORE_PLAYER" or "SCORE_CLAN" blocks.
  std::string Rows(const std::vector<Standing>& standings) const;
  /// The row of one who is on the board, but not among the shown ones; otherwise empty.
  std::string RowBelowTop(int64_t holder) const;

  Database& db;
  /// "TOTAL", a score type, "month202612", "tournament7" or "challenge".
  std::string name;
  bool ofClans = false;
};
