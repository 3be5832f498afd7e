#pragma once

#include <atomic>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>

/// Work that other threads hand to the game thread. They share its ownership, so it may outlive the networking.
class GameThreadQueue {
public:
  struct GameAction {
    std::function<void()> action;
    bool inPaused = false;  ///< The application was paused when it was queued.
  };

  std::atomic<bool> applicationIsPaused = false;

  void Add(std::function<void()> action);
  std::optional<GameAction> Take();

private:
  std::mutex threadMutex;
  std::deque<GameAction> gameThreadActions;
};
