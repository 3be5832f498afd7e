#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The named values that a content file can use between braces, and the little language of arithmetic
/// and choices that goes with them. Every value is a text; it is a number where it spells one.
class Parameters {
public:
  void Set(std::string name, std::string value);
  const std::string* Find(std::string_view name) const;

  /// The text with each "{expression}" replaced by its value. Throws ContentError.
  std::string Substitute(std::string_view text) const;
  static bool IsTrue(std::string_view value);

private:
  std::vector<std::pair<std::string, std::string>> values;
};
