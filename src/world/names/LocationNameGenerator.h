#pragma once

#include <string>

/// Names a spot at sea from its area alone, so that it keeps its name without anything being stored.
class LocationNameGenerator {
public:
  static std::string Get(int area);
};
