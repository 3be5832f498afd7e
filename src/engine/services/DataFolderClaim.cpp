#include "engine/services/DataFolderClaim.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/services/Device.h"

namespace {

/// A game that has just been closed may still be saving.
constexpr int kAttempts = 20;
constexpr std::chrono::milliseconds kBetweenAttempts{50};

/// A folder that cannot be locked, as on some network drives, counts as free.
bool IsFree(int folder) { return flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }

}  // namespace

DataFolderClaim::DataFolderClaim() : folder(open(Device::DataFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
  for (int attempt = 0; !IsFree(folder); ++attempt) {
    if (attempt == kAttempts) {
      close(folder);
      throw std::runtime_error("it is already running, in another window.");
    }
    std::this_thread::sleep_for(kBetweenAttempts);
  }
}

DataFolderClaim::~DataFolderClaim() { close(folder); }
