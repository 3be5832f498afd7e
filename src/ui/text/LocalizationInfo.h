#pragma once

#include <string>

/// One language that the configuration offers.
struct LocalizationInfo {
  std::string fileName;
  std::string languageCode;
  std::string version;
  std::string name;
  /// Asked, in that language, when it becomes available on a device that uses it.
  std::string changeLanguageQuestion;
};
