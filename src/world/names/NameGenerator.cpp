/*
 * Parses a text once into word lists and patterns, and draws names from them. The text is cut at
 * '@'; what stands before the first one is skipped, and each later section gives one list. A
 * pattern such as "0+2" joins a random word of list 0 with one of list 2.
 */
#include "world/names/NameGenerator.h"

#include "engine/Engine.h"

namespace {

std::string ReadShipNames() {
  constexpr std::string_view kResource = "Localization/ShipNames";
  const std::optional<std::string> text = Content::TextResource(kResource);
  if (!text) Log::Info("Error cant load file :{}", kResource);
  return text.value_or("");
}

}  // namespace

std::string NameGenerator::Get() {
  static const NameGenerator shipNames(ReadShipNames());
  return shipNames.Draw();
}

NameGenerator::NameGenerator(std::string_view text) {
  const std::vector<std::string> sections = Str::Split(text, '@');
  std::vector<std::string> patterns;
  for (size_t section = 1; section < sections.size(); ++section) {
    const std::vector<std::string> lines = Str::Split(sections[section], '\n');
    NamesList& words = names.emplace_back();
    // The head and the last two lines are not words: of five lines, 1 and 2 are taken.
    for (size_t line = 1; line + 2 < lines.size(); ++line) words.push_back(Str::Trim(lines[line]));

    const std::vector<std::string> head = Str::Split(lines.front(), ' ');
    if (section + 1 < sections.size()) patterns.insert(patterns.end(), head.begin() + 1, head.end());
  }
  // Added only now, since a pattern may name a list from a later section.
  for (const std::string& pattern : patterns) AddPattern(pattern);
}

void NameGenerator::AddPattern(std::string_view text) {
  NameStructure pattern;
  for (const std::string& piece : Str::Split(text, '+')) {
    const int list = Str::ParseInt(piece).value_or(-1);
    if (list < 0 || list >= std::ssize(names) || names[size_t(list)].empty()) return;
    pattern.push_back(list);
  }
  data.push_back(std::move(pattern));
}

std::string NameGenerator::Draw() const {
  if (data.empty()) return "";
  std::vector<std::string> words;
  for (const int list : Random::Pick(data)) words.push_back(Random::Pick(names[size_t(list)]));
  return Str::Join(words, " ");
}
