// Proves that the Spanish texts keep up with the English ones.
#include <regex>

#include "Checks.h"
#include "engine/Engine.h"

namespace {

struct Entry {
  std::string place, text;
};
using Entries = std::map<std::string, Entry>;

Entries ReadEntries(std::string_view language) {
  Entries entries;
  for (const std::string& file : Content::List(fmt::format("text/Localization/loc{}", language), ".txt")) {
    int number = 0;
    for (const std::string& line : Str::Split(Content::Read(file), '\n')) {
      const std::string place = fmt::format("content/{}:{}", file, ++number);
      const size_t equals = line.find('=');
      if (!line.starts_with('t') || equals == line.npos) continue;
      const std::string key = Str::Trim(line.substr(0, equals));
      const auto [entry, isNew] = entries.emplace(key, Entry{place, line.substr(equals + 1)});
      if (!isNew) Log::Error("{}: {} is already at {}", place, key, entry->second.place);
    }
  }
  return entries;
}

/// What the game reads in a text: placeholders, a quest's speakers ("#mags") and conditions ("<net>").
std::set<std::string> Marks(const std::string& text) {
  static const std::regex mark(R"(\{\d|#\w+|<\w+>)");
  return {std::sregex_token_iterator(text.begin(), text.end(), mark), std::sregex_token_iterator()};
}

void CheckTexts() {
  const Entries english = ReadEntries("EN"), spanish = ReadEntries("ES");
  for (const auto& [key, entry] : english) {
    if (!spanish.contains(key)) Log::Error("{}: {} has no text in locES", entry.place, key);
  }
  for (const auto& [key, entry] : spanish) {
    if (key.starts_with("tPlace_")) continue;  // Their English names are in tables/places.xml.
    if (!english.contains(key)) {
      Log::Error("{}: {} has no text in locEN", entry.place, key);
    } else if (Marks(entry.text) != Marks(english.at(key).text)) {
      Log::Error("{}: {} has other placeholders or tags than in English", entry.place, key);
    }
  }
}

const bool kRegistered = Checks::Add("texts", CheckTexts);

}  // namespace
