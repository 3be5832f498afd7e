#pragma once

#include "engine/Engine.h"

/// For testers: fetches a page and shows it in the text of its own object.
class ConnectionTest : public Component {
public:
  /// When empty, the setting `connection_test_url`.
  std::string url;

private:
  void Start() override { StartTask(Fetch()); }
  Task Fetch();
};
