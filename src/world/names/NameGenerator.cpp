#include "world/names/NameGenerator.h"

std::string NameGenerator::Get() {
  // TODO
  return "Good Hope";
}
