// Proves that the Spanish texts keep up with the English ones, and that the code asks for none that is missing.
#include <filesystem>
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

/// "tKey" in the code, or the beginning of one: "tKey_", "tKey{}", "tKey" + name, or "tKey" for tKey0 to tKey9.
void CheckMentions(const std::string& file, const std::string& code, const Entries& texts) {
  static const std::regex mention(R"re(([\w:]+\()?"(t\w+)(\{[^"]*)?"(\s*\+)?)re");
  for (std::sregex_iterator found(code.begin(), code.end(), mention), end; found != end; ++found) {
    const std::smatch& match = *found;
    const std::string caller = match[1], key = match[2];
    const bool mayBeMissing = caller.ends_with("Has(") || caller.ends_with("starts_with(");
    if (mayBeMissing || (!std::isupper(key[1]) && !caller.starts_with("Trl::Get"))) continue;

    const auto text = texts.lower_bound(key);
    const bool isBeginning = match[3].matched || match[4].matched || key.ends_with('_');
    const char next = text != texts.end() && text->first.starts_with(key) ? text->first[key.size()] : '?';
    if (next == '\0' || std::isdigit(next) || (isBeginning && next != '?')) continue;
    Log::Error("src/{}:{}: {} has no text", file, 1 + std::count(code.begin(), match[0].first, '\n'), key);
  }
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
  // The content beside the program is a link into the project.
  const std::filesystem::path palette = std::filesystem::canonical(Content::Locate("palette.xml").value());
  Content::Mount(palette.parent_path().parent_path() / "src");
  for (const char* kind : {".cpp", ".h"}) {
    for (const std::string& file : Content::List("", kind)) CheckMentions(file, Content::Read(file), spanish);
  }
}

const bool kRegistered = Checks::Add("texts", CheckTexts);

}  // namespace
