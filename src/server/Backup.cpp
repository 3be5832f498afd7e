#include "server/Backup.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sodium.h>
#include <sys/file.h>
#include <unistd.h>

#include "server/base/Clock.h"
#include "server/base/Database.h"

namespace {

namespace fs = std::filesystem;

const std::string kDatabase = "galleonix.db";
/// SQLite keeps these beside a database, and would apply them to another of the same name.
constexpr const char* kCompanions[] = {"-wal", "-shm", "-journal"};
/// All that the server keeps beside the database, or reads there.
constexpr const char* kOtherFiles[] = {"certificate.pem", "key.pem", "rooms.key", "outbox", "files"};

/// Follows links. Neither need exist.
bool IsWithin(const fs::path& path, const fs::path& folder) {
  const fs::path inner = fs::weakly_canonical(path), outer = fs::weakly_canonical(folder);
  return std::ranges::mismatch(outer, inner).in1 == outer.end();
}

/// What is being made, a file or a folder, until it is moved to its place. Nothing is left of it if that fails, for on
/// a full disk it would keep the server from running.
class Draft {
public:
  explicit Draft(fs::path chosen) : path(std::move(chosen)) { fs::remove_all(path); }
  ~Draft() {
    std::error_code ignored;
    fs::remove_all(path, ignored);
  }
  Draft(const Draft&) = delete;

  const fs::path path;
};

/// The copy is there as a whole or not at all, and can be changed though the original may lie on a read-only disk.
void CopyFile(const fs::path& from, const fs::path& to) {
  const Draft draft(to.parent_path() / ".half-copied");
  fs::copy_file(from, draft.path);
  fs::permissions(draft.path, fs::perms::owner_write, fs::perm_options::add);
  fs::rename(draft.path, to);
}

/// A link inside a folder stays one, so that it cannot lead the copy round in a circle.
void CopyFolder(const fs::path& from, const fs::path& to) {
  fs::create_directories(to);
  for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
    const fs::path copy = to / entry.path().filename();
    if (entry.is_symlink()) {
      fs::remove(copy);
      fs::copy_symlink(entry.path(), copy);
    } else if (entry.is_directory()) {
      CopyFolder(entry.path(), copy);
    } else if (entry.is_regular_file()) {
      CopyFile(entry.path(), copy);
    }
  }
}

void CopyOtherFiles(const fs::path& from, const fs::path& to) try {
  for (const char* name : kOtherFiles) {
    // A link of the operator's leads to what he keeps, and renews, elsewhere.
    if (!fs::exists(from / name) || fs::is_symlink(to / name)) continue;
    if (fs::is_directory(from / name)) {
      CopyFolder(from / name, to / name);
    } else {
      CopyFile(from / name, to / name);
    }
  }
} catch (const fs::filesystem_error& problem) {
  throw std::runtime_error(
      fmt::format("{} cannot be copied, or the disk is full ({})", problem.path1().string(), problem.code().message()));
}

/// It stays where it is as well until another is put there: a server that starts in between must not begin anew.
void KeepDatabase(const fs::path& database, const fs::path& kept) {
  for (const char* companion : kCompanions) {
    fs::remove(kept.string() + companion);
    if (fs::exists(database.string() + companion)) fs::rename(database.string() + companion, kept.string() + companion);
  }
  if (!fs::exists(database)) return;
  std::error_code noLinks;
  fs::create_hard_link(database, kept, noLinks);
  if (noLinks) fs::rename(database, kept);
}

/// "replaced.db", or with a number: whoever first restores the wrong backup still has what was there.
fs::path NameForReplaced(const fs::path& data) {
  fs::path name = data / "replaced.db";
  for (int i = 2; fs::exists(name); ++i) name = data / fmt::format("replaced-{}.db", i);
  return name;
}

/// 0 when there is no database, or it cannot be read any more.
int64_t HighestId(const fs::path& database) try {
  return fs::exists(database) ? Database(database).HighestId() : 0;
} catch (const std::exception&) {
  return 0;
}

/// Players' saves hold ids that the server has given since the backup, perhaps on a machine that is lost. None may be
/// given again: it is safe to go on from the time, for no circle of friends makes six accounts a minute for long. A
/// step at random leads past those of a busy evening.
int64_t LastUsedId(const fs::path& replaced) {
  constexpr int64_t kNewYear2026 = 1'767'225'600, kSecondsPerId = 10;
  constexpr uint32_t kLongestStep = 10'000;
  const int64_t passed = (Clock::Now() - kNewYear2026) / kSecondsPerId + randombytes_uniform(kLongestStep);
  return std::max(passed, HighestId(replaced));
}

/// Copies a backup's database into another folder. New ids go on there after `lastUsed`, and the last that is taken is
/// returned.
int64_t DraftDatabase(const fs::path& source, const fs::path& folder, int64_t lastUsed) try {
  fs::create_directory(folder);
  // In a folder that was copied by hand, the newest entries lie beside the database.
  for (const std::string part : {"", "-wal"}) {
    if (fs::exists(source / (kDatabase + part))) CopyFile(source / (kDatabase + part), folder / (kDatabase + part));
  }
  Database restored(folder / kDatabase);  // Proves that it is sound.
  restored.SkipIds(lastUsed);
  restored.Define("PRAGMA journal_mode = DELETE");  // Leaves a single file.
  return restored.HighestId();
} catch (const fs::filesystem_error& problem) {
  throw std::runtime_error(fmt::format("{} cannot be read, or the disk is full ({}). Nothing has been changed",
                                       source.string(), problem.code().message()));
} catch (const std::exception&) {
  throw std::runtime_error(
      fmt::format("{} is no sound backup, or the disk is full. Nothing has been changed", source.string()));
}

}  // namespace

DataFolderLock::DataFolderLock(const fs::path& folder) {
  fs::create_directories(folder);
  descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (descriptor >= 0 && flock(descriptor, LOCK_EX | LOCK_NB) == 0) return;
  if (descriptor >= 0) close(descriptor);
  throw std::runtime_error(fmt::format("a server is running on {}: end it first", folder.string()));
}

DataFolderLock::~DataFolderLock() { close(descriptor); }

void Backup::RequireData(const fs::path& data) {
  if (fs::exists(data / kDatabase)) return;
  throw std::runtime_error(fmt::format("{} holds no data: name the server's folder with --data", data.string()));
}

void Backup::Make(const fs::path& data, const fs::path& target) {
  RequireData(data);
  if (fs::exists(fs::symlink_status(target)))
    throw std::runtime_error(fmt::format("{} exists already", target.string()));
  // A folder of that name is always a whole backup.
  const fs::path whole = fs::absolute(target / "").parent_path();
  const std::string part = whole.string() + ".part";
  for (const fs::path& copied : {data, data / "files", data / "outbox"}) {
    if (IsWithin(whole, copied) || IsWithin(copied, part)) {
      throw std::runtime_error(
          fmt::format("{} lies in the data folder, of which it is to be a copy: choose another place", whole.string()));
    }
  }
  const Draft draft(part);
  fs::create_directories(draft.path);
  CopyOtherFiles(data, draft.path);
  Database(data / kDatabase).Execute("VACUUM INTO ?", (draft.path / kDatabase).string());
  fs::rename(draft.path, whole);
}

void Backup::Restore(const fs::path& data, const fs::path& source) {
  if (!fs::exists(source / kDatabase)) throw std::runtime_error(fmt::format("{} is no backup", source.string()));
  const DataFolderLock lock(data);
  if (fs::equivalent(source, data)) throw std::runtime_error("a backup cannot be put back onto itself");
  const Draft draft(data / "half-restored");
  const int64_t lastId = DraftDatabase(source, draft.path, LastUsedId(data / kDatabase));
  CopyOtherFiles(source, data);
  KeepDatabase(data / kDatabase, NameForReplaced(data));
  fs::rename(draft.path / kDatabase, data / kDatabase);
  fmt::print(
      "New accounts have ids from {} on, since a lower one may be in the save of a player whose account is lost.\n",
      lastId + 1);
}
