#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

/// Declares, at namespace scope, an `enum class` that knows its names, for content files, text keys
/// and logs. Explicit values must be decimal literals:
///
///     ENUM(eTide, ebb, flood, spring = 10);
#define ENUM(Name, ...)                                                \
  enum class Name : int { __VA_ARGS__ };                               \
  constexpr const char* EnumDeclaration(Name) { return #__VA_ARGS__; } \
  static_assert(true)

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) {
  EnumDeclaration(value);
};

/// The names and values of one enumeration, in the order of declaration.
class EnumTable {
public:
  struct Entry {
    std::string name;
    int value;
  };

  static const EnumTable& Of(const char* declaration);
  std::string Name(int value) const;
  std::optional<int> Value(std::string_view name) const;

  std::vector<Entry> entries;
};

/// The value's name, or its number when it has none.
template <NamedEnum E>
std::string EnumName(E value) {
  return EnumTable::Of(EnumDeclaration(value)).Name(int(value));
}

/// Takes a name, or the number of a declared value.
template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view name) {
  if (auto value = EnumTable::Of(EnumDeclaration(E{})).Value(name)) return E(*value);
  return std::nullopt;
}

template <NamedEnum E>
std::vector<E> EnumValues() {
  std::vector<E> values;
  for (const auto& entry : EnumTable::Of(EnumDeclaration(E{})).entries) values.push_back(E(entry.value));
  return values;
}
