/*
 * Runs SQL on one SQLite connection. Query, First and Execute come down to Run, which takes the
 * mutex, fetches the prepared statement, binds the values, steps to the end and copies the rows
 * out, so results outlive the statement. A Transaction holds the same recursive mutex for its
 * whole life, so its own thread can go on calling Run while others wait. SQLite's failures pass
 * through Check and become exceptions, except in the Transaction's destructor.
 */
#include "server/base/Database.h"

#include <sqlite3.h>

namespace {

constexpr int kBusyMilliseconds = 10'000;

int Bind(sqlite3_stmt* statement, int mark, const Database::Value& value) {
  if (const auto* number = std::get_if<int64_t>(&value)) return sqlite3_bind_int64(statement, mark, *number);
  if (const auto* text = std::get_if<std::string>(&value)) {
    return sqlite3_bind_text64(statement, mark, text->data(), text->size(), SQLITE_TRANSIENT, SQLITE_UTF8);
  }
  return sqlite3_bind_null(statement, mark);
}

Database::Value ReadColumn(sqlite3_stmt* statement, int column) {
  const int type = sqlite3_column_type(statement, column);
  if (type == SQLITE_NULL) return nullptr;
  if (type == SQLITE_INTEGER || type == SQLITE_FLOAT) return int64_t(sqlite3_column_int64(statement, column));
  const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
  return bytes ? std::string(bytes, sqlite3_column_bytes(statement, column)) : std::string();
}

Database::Row ReadRow(sqlite3_stmt* statement) {
  Database::Row row;
  for (int i = 0; i < sqlite3_column_count(statement); ++i) row.values.push_back(ReadColumn(statement, i));
  return row;
}

}  // namespace

int64_t Database::Row::Int(size_t column) const { return IsNull(column) ? 0 : std::get<int64_t>(values[column]); }

std::string Database::Row::Text(size_t column) const {
  if (const auto* number = std::get_if<int64_t>(&values.at(column))) return std::to_string(*number);
  return IsNull(column) ? "" : std::get<std::string>(values[column]);
}

// The lock comes before the autocommit test, which could otherwise see another thread's
// transaction. BEGIN IMMEDIATE takes the write lock at once, so waiting for another process
// happens here and not at a later change.
Database::Transaction::Transaction(Database& db)
    : db(db), lock(db.mutex), outermost(sqlite3_get_autocommit(db.connection.get())) {
  db.Execute(outermost ? "BEGIN IMMEDIATE" : "SAVEPOINT inner");
}

void Database::Transaction::Commit() {
  // If this throws, `committed` stays false and the destructor undoes the changes.
  db.Execute(outermost ? "COMMIT" : "RELEASE inner");
  committed = true;
}

Database::Transaction::~Transaction() {
  if (committed) return;
  // This fails only when SQLite has already undone everything by itself.
  sqlite3_exec(db.connection.get(), outermost ? "ROLLBACK" : "ROLLBACK TO inner; RELEASE inner", nullptr, nullptr,
               nullptr);
}

Database::Database(const std::filesystem::path& file) : connection(nullptr, sqlite3_close) {
  std::filesystem::create_directories(file.parent_path());
  sqlite3* opened = nullptr;
  const int status = sqlite3_open(file.c_str(), &opened);
  // Owned before the check: a failed open can still hand back a handle, whose message Check reads
  // and which must be closed.
  connection.reset(opened);
  Check(status);
  sqlite3_busy_timeout(opened, kBusyMilliseconds);
  Define("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON");
  if (First("PRAGMA quick_check(1)")->Text(0) != "ok") Check(SQLITE_CORRUPT);
}

void Database::Define(const char* script) {
  const std::lock_guard lock(mutex);
  Check(sqlite3_exec(connection.get(), script, nullptr, nullptr, nullptr));
}

void Database::SkipIds(int64_t last) {
  Transaction transaction(*this);
  // A table that has never had a row has no entry.
  Execute(R"(INSERT INTO sqlite_sequence SELECT name, 0 FROM sqlite_master
             WHERE sql LIKE '%AUTOINCREMENT%' AND name NOT IN (SELECT name FROM sqlite_sequence))");
  // Ids only move up: with `last` 100, a table at 40 goes on from 101 and one at 150 from 151.
  Execute("UPDATE sqlite_sequence SET seq = max(seq, ?)", last);
  transaction.Commit();
}

Database::Result Database::Run(const char* sql, const std::vector<Value>& values) {
  const std::lock_guard lock(mutex);
  // Resets the statement on every way out, a throw too, so that it can run again; the map still
  // owns it.
  const Statement running(Prepared(sql), sqlite3_reset);
  // Bindings survive a reset, so a missing value would silently leave that of the last run.
  if (sqlite3_bind_parameter_count(running.get()) != std::ssize(values)) {
    throw std::logic_error(fmt::format("{} values do not fit: {}", values.size(), sql));
  }
  for (int mark = 0; const Value& value : values) Check(Bind(running.get(), ++mark, value));

  Result result;
  int status = SQLITE_OK;
  while ((status = sqlite3_step(running.get())) == SQLITE_ROW) result.rows.push_back(ReadRow(running.get()));
  Check(status);
  // Only meaningful after INSERT, UPDATE or DELETE; other statements leave SQLite's earlier count
  // standing.
  result.changes = sqlite3_changes(connection.get());
  return result;
}

sqlite3_stmt* Database::Prepared(const char* sql) {
  if (const auto known = statements.find(sql); known != statements.end()) return known->second.get();
  sqlite3_stmt* statement = nullptr;
  Check(sqlite3_prepare_v2(connection.get(), sql, -1, &statement, nullptr));
  // Declared after `connection`, the map is destroyed first, and sqlite3_close needs its
  // statements finalized.
  statements.emplace(sql, Statement(statement, sqlite3_finalize));
  return statement;
}

void Database::Check(int status) const {
  if (status == SQLITE_OK || status == SQLITE_DONE) return;
  if (status == SQLITE_CORRUPT || status == SQLITE_NOTADB) {
    throw std::runtime_error(
        fmt::format("{} is damaged. Stop the server and run \"galleonix-server restore\" on a backup",
                    sqlite3_db_filename(connection.get(), "main")));
  }
  throw std::runtime_error(fmt::format("database: {}", sqlite3_errmsg(connection.get())));
}
