#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Makes up ship names from the word lists and patterns of the text "Localization/ShipNames", which explains its own
/// format.
class NameGenerator {
public:
  /// Empty when there is no usable pattern.
  static std::string Get();

  /// Patterns that are malformed, or that name a missing or empty list, are left out.
  explicit NameGenerator(std::string_view text);
  std::string Draw() const;

private:
  using NamesList = std::vector<std::string>;
  /// The lists that give the words of a name, in order.
  using NameStructure = std::vector<int>;

  void AddPattern(std::string_view text);

  std::vector<NamesList> names;
  std::vector<NameStructure> data;
};
