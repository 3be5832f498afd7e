#pragma once

#include <string>

/// Makes up ship names from the name lists.
class NameGenerator {
public:
  static std::string Get();
};
