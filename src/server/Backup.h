#pragma once

#include <filesystem>

/// Held by whoever needs the data folder for himself: a server while it runs, and the restoring of a backup.
class DataFolderLock {
public:
  /// Throws when another has it.
  explicit DataFolderLock(const std::filesystem::path& folder);
  ~DataFolderLock();
  DataFolderLock(const DataFolderLock&) = delete;

private:
  int descriptor;
};

namespace Backup {

/// Copies all that the server keeps into a new folder. The server may be running.
void Make(const std::filesystem::path& data, const std::filesystem::path& target);
/// Puts a backup back. The database that was there stays beside it as "replaced.db".
void Restore(const std::filesystem::path& data, const std::filesystem::path& source);

}  // namespace Backup
