/*
 * Keeps one frame count per pilot in a file mapped as shared memory, so that processes which map
 * the same file see each other's counts. Tick raises the caller's own count, then naps until the
 * slowest is near enough. Retire sets a count to the largest int, so that Slowest no longer picks
 * it.
 */
#include "harness/ConvoyClock.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <climits>
#include <stdexcept>
#include <thread>

namespace {

constexpr int kLongestLead = 20;  // frames
constexpr auto kNap = std::chrono::milliseconds(2);

}  // namespace

ConvoyClock::ConvoyClock(const std::filesystem::path& folder, size_t pilots) {
  const size_t bytes = pilots * sizeof(int);
  const int file = open((folder / "frames").c_str(), O_RDWR | O_CREAT, S_IRUSR | S_IWUSR);
  // Bytes that this adds to the file read as zero, so new counts start at 0.
  const bool sized = file >= 0 && ftruncate(file, off_t(bytes)) == 0;
  void* memory = sized ? mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_SHARED, file, 0) : MAP_FAILED;
  if (file >= 0) close(file);
  if (memory == MAP_FAILED) throw std::runtime_error("the convoy's clock cannot be shared");
  frames = {static_cast<int*>(memory), pilots};
}

ConvoyClock::~ConvoyClock() { munmap(frames.data(), frames.size_bytes()); }

void ConvoyClock::Tick(size_t pilot, const std::function<void()>& whileWaiting) {
  const int frame = ++std::atomic_ref(frames[pilot]);
  // At frame 25 a pilot waits while the slowest is below 5.
  while (frame - kLongestLead > Slowest()) {
    whileWaiting();
    std::this_thread::sleep_for(kNap);
  }
}

void ConvoyClock::Retire(size_t pilot) { std::atomic_ref(frames[pilot]).store(INT_MAX); }

int ConvoyClock::Slowest() const {
  int slowest = INT_MAX;
  for (int& frame : frames) slowest = std::min(slowest, std::atomic_ref(frame).load());
  return slowest;
}
