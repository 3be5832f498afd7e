#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class Database;

/// One ranking, of players or of clans. More points rank higher, then fewer games, then whoever is older.
struct Board {
  static constexpr int kShownPlaces = 10;

  struct Standing {
    int64_t holder = 0;  ///< An account's id, or a clan's.
    int64_t position = 0, games = 0, points = 0;
  };

  static void Define(Database& db);

  void AddGame(int64_t holder, int64_t points) const;
  std::vector<Standing> Top(int64_t places = kShownPlaces) const;
  std::optional<Standing> StandingOf(int64_t holder) const;

  /// As "SCORE_PLAYER" or "SCORE_CLAN" blocks.
  std::string Rows(const std::vector<Standing>& standings) const;
  /// The row of one who ranks below the shown places; otherwise empty.
  std::string RowBelowTop(int64_t holder) const;

  Database& db;
  /// "TOTAL", a score type, "month202612", "tournament7" or "challenge".
  std::string name;
  bool ofClans = false;
};
