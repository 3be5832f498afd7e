#pragma once

#include <filesystem>
#include <functional>
#include <span>

/// Counts the frames of a convoy's pilots, in a file that they share, and lets none run ahead of the slowest. A pilot
/// measures its patience and the game its countdowns in frames, so a busy machine slows a convoy but changes nothing.
class ConvoyClock {
public:
  ConvoyClock(const std::filesystem::path& folder, size_t pilots);
  ~ConvoyClock();
  ConvoyClock(const ConvoyClock&) = delete;
  ConvoyClock& operator=(const ConvoyClock&) = delete;

  /// Counts a frame of this pilot, and returns once the others are near enough.
  void Tick(size_t pilot, const std::function<void()>& whileWaiting);
  /// Nobody waits for it any more.
  void Retire(size_t pilot);

private:
  int Slowest() const;

  std::span<int> frames;
};
