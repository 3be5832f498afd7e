#pragma once

#include <string>

/// The question that a `ShowGameCondition` puts to a `GameCondition_` message, which takes it by reference.
struct GameConditionResult {
  std::string param;
  bool result = false;
};
