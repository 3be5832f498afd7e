/*
 * Sends each line to standard error and to the registered listeners under a single lock, so lines
 * from different threads do not mix. The formatting helpers all end in Write.
 */
#include "engine/core/Log.h"

#include <cstdio>
#include <mutex>
#include <vector>

#include "engine/core/Immortal.h"

namespace {

struct Outlets {
  // Recursive, so that a listener may itself write to the log while it hears a line.
  std::recursive_mutex mutex;
  std::vector<const Log::Listener*> listeners;
  Log::Level printLevel = Log::Level::info;
};

Outlets& TheOutlets() {
  // Never destroyed, so destructors of other statics can still log and unregister listeners.
  static Immortal<Outlets> outlets;
  return *outlets;
}

}  // namespace

void Log::Write(Level level, std::string_view line) {
  // One prefix for each level that a line may have; `nothing` has none and must not be passed
  // here.
  constexpr const char* kPrefixes[] = {"", "warning: ", "error: "};
  Outlets& outlets = TheOutlets();
  const std::scoped_lock lock(outlets.mutex);
  if (level >= outlets.printLevel)
    std::fprintf(stderr, "%s%.*s\n", kPrefixes[int(level)], int(line.size()), line.data());
  for (const Listener* listener : outlets.listeners) listener->hear(level, line);
}

void Log::WriteFormatted(Level level, fmt::string_view format, fmt::format_args values) {
  Write(level, fmt::vformat(format, values));
}

void Log::SetPrintLevel(Level level) {
  const std::scoped_lock lock(TheOutlets().mutex);
  TheOutlets().printLevel = level;
}

Log::Listener::Listener(std::function<void(Level, std::string_view)> hear) : hear(std::move(hear)) {
  const std::scoped_lock lock(TheOutlets().mutex);
  // Registers the address, which is why a listener cannot be copied.
  TheOutlets().listeners.push_back(this);
}

Log::Listener::~Listener() {
  // Waits for a line being written on another thread, so `hear` is not called from there once the
  // listener is gone.
  const std::scoped_lock lock(TheOutlets().mutex);
  std::erase(TheOutlets().listeners, this);
}
