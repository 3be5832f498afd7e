/*
 * Passes actions between threads in the order they were added; `Take` moves one out under the
 * lock, so its caller can run it unlocked.
 */
#include "net/rooms/GameThreadQueue.h"

void GameThreadQueue::Add(std::function<void()> action) {
  const std::lock_guard lock(threadMutex);
  gameThreadActions.push_back({std::move(action), applicationIsPaused});
}

std::optional<GameThreadQueue::GameAction> GameThreadQueue::Take() {
  const std::lock_guard lock(threadMutex);
  if (gameThreadActions.empty()) return std::nullopt;
  GameAction first = std::move(gameThreadActions.front());
  gameThreadActions.pop_front();
  return first;
}
