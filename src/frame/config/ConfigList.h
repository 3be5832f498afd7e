#pragma once

#include <string>
#include <string_view>
#include <vector>

/// One "key = value" line of the configuration.
struct ConfigEntry {
  std::string key;
  std::string value;
};

/// The lines of a configuration text in file order. Keys may repeat, and their case is ignored.
using ConfigList = std::vector<ConfigEntry>;

/// Keys (`array1`) and their values (`array2`), of equal length.
struct TwoStringArrays {
  std::vector<std::string> array1;
  std::vector<std::string> array2;
};

/// A language that the configuration offers in a "loc" line.
struct LocalizationInfo {
  std::string fileName;
  std::string languageCode;
  std::string version;
  std::string name;                    ///< The language's own name for itself.
  std::string changeLanguageQuestion;  ///< Put to the player in that language.
};
