#pragma once

/// Keeps other games off the data folder while it lives, for each would undo what the other saves.
class DataFolderClaim {
public:
  /// Throws when another game has the folder, and does not leave it within a moment.
  DataFolderClaim();
  ~DataFolderClaim();
  DataFolderClaim(const DataFolderClaim&) = delete;
  DataFolderClaim& operator=(const DataFolderClaim&) = delete;

private:
  int folder;
};
