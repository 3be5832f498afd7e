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

/// Throws unless a server has been at work there. An operator's command for a misspelt folder would do nothing.
void RequireData(const std::filesystem::path& data);
/// Copies all that the server keeps into a new folder outside its own. The server may be running.
void Make(const std::filesystem::path& data, const std::filesystem::path& target);
/// Puts a backup back. The database that was there stays beside it, as "replaced.db" or "replaced-2.db". No id is given
/// twice over it.
void Restore(const std::filesystem::path& data, const std::filesystem::path& source);

}  // namespace Backup
