/*
 * Builds a table of names and values from the text of an enum declaration on first use, and keeps
 * it for all later lookups in either direction.
 */
#include "engine/core/Enum.h"

#include <mutex>
#include <unordered_map>

#include "engine/core/Str.h"

namespace {

EnumTable ParseDeclaration(std::string_view declaration) {
  EnumTable table;
  int next = 0;
  for (const std::string& enumerator : Str::Words(declaration, ",")) {
    const std::vector<std::string> words = Str::Words(enumerator, " =");
    if (words.empty()) continue;
    // An explicit value restarts the count, as in C++: "ebb, flood, spring = 10" gives 0, 1 and
    // 10, and a name after it would get 11.
    if (words.size() > 1) next = Str::ParseInt(words[1]).value();
    table.entries.push_back({words[0], next++});
  }
  return table;
}

}  // namespace

const EnumTable& EnumTable::Of(const char* declaration) {
  static std::mutex mutex;
  static std::unordered_map<const char*, EnumTable> tables;
  const std::scoped_lock lock(mutex);
  // The key is the address of the text, not its content. References into this map survive later
  // insertions, so the result may be used after the lock is released.
  const auto [table, isNew] = tables.try_emplace(declaration);
  if (isNew) table->second = ParseDeclaration(declaration);
  return table->second;
}

std::string EnumTable::Name(int value) const {
  for (const Entry& entry : entries) {
    if (entry.value == value) return entry.name;
  }
  return std::to_string(value);
}

std::optional<int> EnumTable::Value(std::string_view name) const {
  const std::optional<int> number = Str::ParseInt(name);
  // Text that is no number leaves `number` empty, which equals no entry's value.
  for (const Entry& entry : entries) {
    if (entry.name == name || entry.value == number) return entry.value;
  }
  return std::nullopt;
}
