#pragma once

#include "harness/ServerProcess.h"
#include "harness/TestAccount.h"
#include "support/EngineTest.h"

/// An engine whose settings point at a real, empty server of its own.
class ServerTest : public EngineTest {
protected:
  ServerTest() { server.Start(); }

  /// Runs frames no faster than the wall clock, and tells whether the condition came true in time.
  bool Await(const std::function<bool()>& condition, float timeoutSeconds = 20);

  ServerProcess server{DataFolder() + "/server"};
};
