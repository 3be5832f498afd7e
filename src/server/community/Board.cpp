/*
 * Keeps games and points per holder and board in one table, where `of_clans` tells whether a
 * holder is a clan or an account. AddGame writes, Between and StandingOf read standings, and Rows
 * turns these into text blocks. More points rank higher, and on equal points fewer games do; the
 * index and both queries must agree on that order. Positions are worked out at each reading and
 * not stored.
 */
#include "server/community/Board.h"

#include "engine/core/Encoding.h"
#include "server/base/Database.h"
#include "server/community/Community.h"

namespace {

// A holder points into one of two tables, so triggers, not a foreign key, remove its scores. They
// need `accounts` and `clans` to exist already.
constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS scores (
    of_clans INTEGER NOT NULL,
    holder INTEGER NOT NULL,
    board TEXT NOT NULL,
    games INTEGER NOT NULL,
    points INTEGER NOT NULL,
    PRIMARY KEY (of_clans, holder, board));
  CREATE INDEX IF NOT EXISTS ranking ON scores (of_clans, board, points DESC, games, holder);
  CREATE TRIGGER IF NOT EXISTS scores_end_with_account AFTER DELETE ON accounts BEGIN
    DELETE FROM scores WHERE of_clans = 0 AND holder = OLD.id;
  END;
  CREATE TRIGGER IF NOT EXISTS scores_end_with_clan AFTER DELETE ON clans BEGIN
    DELETE FROM scores WHERE of_clans = 1 AND holder = OLD.id;
  END)";

std::string PlayerFields(Database& db, int64_t account) {
  const auto row = db.First(R"(
    SELECT player_name, tag FROM accounts
    LEFT JOIN clan_members ON account = accounts.id LEFT JOIN clans ON clans.id = clan WHERE accounts.id = ?)",
                            account)
                       .value();
  const std::string name =
      row.Text(0).empty() || row.IsNull(1) ? row.Text(0) : fmt::format("{}[{}]", row.Text(0), row.Text(1));
  return fmt::format("ACCOUNT_ID={},NAME={}", account, Encoding::ToBase64(name));
}

std::string ClanFields(Database& db, int64_t clan) {
  return fmt::format("CLAN_ID={},TAG={}", clan, db.First("SELECT tag FROM clans WHERE id = ?", clan).value().Text(0));
}

}  // namespace

void Board::Define(Database& db) { db.Define(kTables); }

void Board::AddGame(int64_t holder, int64_t points) const {
  db.Execute(
      "INSERT INTO scores VALUES (?, ?, ?, 1, ?) ON CONFLICT DO UPDATE SET games = games + 1, points = points + "
      "excluded.points",
      ofClans, holder, name, points);
}

std::vector<Board::Standing> Board::Between(int64_t first, int64_t last, int64_t mostRows) const {
  std::vector<Standing> standings;
  // Full ties share a position and leave a gap: 50, 50 and 40 points in equal games rank 1, 1 and
  // 3. Ties can thus bring more rows than the range has positions, which `mostRows` caps.
  for (const auto& row : db.Query(R"(
         SELECT * FROM (SELECT holder, rank() OVER (ORDER BY points DESC, games) AS position, games, points
                        FROM scores WHERE of_clans = ? AND board = ?)
         WHERE position BETWEEN ? AND ? ORDER BY position, holder LIMIT ?)",
                                  ofClans, name, first, last, mostRows)) {
    standings.push_back({row.Int(0), row.Int(1), row.Int(2), row.Int(3)});
  }
  return standings;
}

std::optional<Board::Standing> Board::StandingOf(int64_t holder) const {
  // Counts those strictly ahead, plus 1, which matches rank(). For 40 points in 5 games, rivals
  // with 50 in 9 and 40 in 3 are ahead and one with 40 in 5 is not: position 3. The test on points
  // alone changes no result but lets the index narrow the search.
  const auto row = db.First(R"(
    SELECT games, points,
           (SELECT 1 + count(*) FROM scores other WHERE other.of_clans = own.of_clans AND other.board = own.board
            AND other.points >= own.points AND (-other.points, other.games) < (-own.points, own.games))
    FROM scores own WHERE of_clans = ? AND holder = ? AND board = ?)",
                            ofClans, holder, name);
  if (!row) return std::nullopt;
  return Standing{holder, row->Int(2), row->Int(0), row->Int(1)};
}

std::string Board::Rows(const std::vector<Standing>& standings) const {
  std::string rows;
  for (const Standing& each : standings) {
    rows += Community::Block(
        ofClans ? "SCORE_CLAN" : "SCORE_PLAYER",
        fmt::format("{},POSITION={},GAMES_PLAYED={},POINTS={}", (ofClans ? ClanFields : PlayerFields)(db, each.holder),
                    each.position, each.games, each.points));
  }
  return rows;
}

std::string Board::RowBelowTop(int64_t holder) const {
  const std::optional<Standing> own = StandingOf(holder);
  const std::vector<Standing> top = Top();
  // Empty also for a holder without a score, not just for one whom the top rows already show.
  return own && std::ranges::count(top, holder, &Standing::holder) == 0 ? Rows({*own}) : "";
}
