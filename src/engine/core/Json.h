#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

/// A JSON value to read from. A malformed text, and a member or item that is not there, all read as
/// a missing value, so that a path can be followed without a check at every step.
class Json {
public:
  static Json Parse(std::string_view text);

  Json operator[](std::string_view member) const;
  Json operator[](size_t index) const;
  /// The number of items; 0 for anything but an array.
  size_t Size() const;

  std::optional<int> AsInt() const;
  std::optional<std::string> AsString() const;

private:
  /// A node of the library's document, sharing the ownership of the whole.
  std::shared_ptr<const void> node;
};
