/*
 * Sleeps one frame's length before each frame, so that a server in another process gets real time
 * to answer.
 */
#include "support/ServerTest.h"

#include <thread>

bool ServerTest::Await(const std::function<bool()>& condition, float timeoutSeconds) {
  for (double waited = 0; !condition(); waited += kFrameSeconds) {
    if (waited > timeoutSeconds) return false;
    std::this_thread::sleep_for(std::chrono::duration<double>(kFrameSeconds));
    RunFrames();
  }
  return true;
}
