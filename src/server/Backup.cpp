#include "server/Backup.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include "server/base/Database.h"

namespace {

namespace fs = std::filesystem;

constexpr const char* kDatabase = "galleonix.db";
constexpr const char* kReplaced = "replaced.db";
/// SQLite keeps these beside a database, and would apply them to another of the same name.
constexpr const char* kCompanions[] = {"-wal", "-shm"};

bool BelongsToADatabase(const fs::path& file) {
  const std::string name = file.filename().string();
  return name.starts_with(kDatabase) || name.starts_with(kReplaced);
}

void CopyOtherFiles(const fs::path& from, const fs::path& to) {
  for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
    if (BelongsToADatabase(entry.path())) continue;
    fs::copy(entry.path(), to / entry.path().filename(),
             fs::copy_options::recursive | fs::copy_options::overwrite_existing);
  }
}

void MoveDatabase(const fs::path& from, const fs::path& to) {
  for (const char* companion : kCompanions) {
    fs::remove(to.string() + companion);
    if (fs::exists(from.string() + companion)) fs::rename(from.string() + companion, to.string() + companion);
  }
  if (fs::exists(from)) fs::rename(from, to);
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

void Backup::Make(const fs::path& data, const fs::path& target) {
  if (!fs::exists(data / kDatabase)) throw std::runtime_error(fmt::format("{} holds no data", data.string()));
  if (fs::exists(target)) throw std::runtime_error(fmt::format("{} exists already", target.string()));
  // A folder of that name is always a whole backup.
  const fs::path whole = fs::absolute(target / "").parent_path();
  const fs::path draft = whole.string() + ".part";
  fs::remove_all(draft);
  fs::create_directories(draft);
  CopyOtherFiles(data, draft);
  Database(data / kDatabase).Execute("VACUUM INTO ?", (draft / kDatabase).string());
  fs::rename(draft, whole);
}

void Backup::Restore(const fs::path& data, const fs::path& source) {
  if (!fs::exists(source / kDatabase)) throw std::runtime_error(fmt::format("{} is no backup", source.string()));
  const DataFolderLock lock(data);
  const fs::path draft = data / (std::string(kDatabase) + ".new");
  for (const char* leftover : {"", "-wal", "-shm"}) fs::remove(draft.string() + leftover);
  fs::copy_file(source / kDatabase, draft);
  Database(draft).Define("PRAGMA journal_mode = DELETE");  // Proves that it is sound, and leaves a single file.
  CopyOtherFiles(source, data);
  MoveDatabase(data / kDatabase, data / kReplaced);
  fs::rename(draft, data / kDatabase);
}
