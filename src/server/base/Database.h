#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

/// The server's SQLite file, for one thread at a time. A change is on the disk when its statement, or
/// its outermost transaction, has ended. Failures throw.
///
/// Statements are literals, prepared once; whatever varies is bound to their "?" marks.
class Database {
public:
  using Value = std::variant<std::nullptr_t, int64_t, std::string>;

  struct Row {
    /// NULL reads as 0, or as an empty text.
    int64_t Int(size_t column) const;
    std::string Text(size_t column) const;
    bool IsNull(size_t column) const { return std::holds_alternative<std::nullptr_t>(values.at(column)); }

    std::vector<Value> values;
  };

  /// Keeps other threads and processes out while it lives, and undoes its changes unless committed. They nest.
  class Transaction {
  public:
    explicit Transaction(Database& db);
    ~Transaction();
    void Commit();

  private:
    Database& db;
    std::lock_guard<std::recursive_mutex> lock;
    bool outermost;
    bool committed = false;
  };

  explicit Database(const std::filesystem::path& file);

  /// Runs several statements without values, such as CREATE TABLE IF NOT EXISTS.
  void Define(const char* script);

  template <class... Values>
  std::vector<Row> Query(const char* sql, const Values&... values) {
    return Run(sql, {ToValue(values)...}).rows;
  }
  template <class... Values>
  std::optional<Row> First(const char* sql, const Values&... values) {
    std::vector<Row> rows = Query(sql, values...);
    return rows.empty() ? std::nullopt : std::optional(std::move(rows.front()));
  }
  /// Returns how many rows it changed. For a new row's id, use `First` with RETURNING.
  template <class... Values>
  int Execute(const char* sql, const Values&... values) {
    return Run(sql, {ToValue(values)...}).changes;
  }

  /// Of all that have ever been given to rows of AUTOINCREMENT tables.
  int64_t HighestId() { return First("SELECT max(seq) FROM sqlite_sequence")->Int(0); }
  /// New rows of those tables have higher ids than this.
  void SkipIds(int64_t last);

private:
  struct Result {
    std::vector<Row> rows;
    int changes = 0;
  };
  using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

  template <class T>
  static Value ToValue(const T& value) {
    if constexpr (std::is_null_pointer_v<T>) {
      return nullptr;
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
      return int64_t(value);
    } else {
      return std::string(value);
    }
  }

  Result Run(const char* sql, const std::vector<Value>& values);
  sqlite3_stmt* Prepared(const char* sql);
  void Check(int status) const;

  std::recursive_mutex mutex;
  std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection;
  std::map<std::string, Statement, std::less<>> statements;
};
