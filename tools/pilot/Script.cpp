/*
 * Splits command lines into words and reads script files into lines. A command takes its words
 * from the left, and each typed reader goes through Text, which moves on by one word and throws at
 * the end. ReadScript uses the same words to find includes, and keeps the origin of each line.
 */
#include "Script.h"

#include <fstream>

#include "Pilot.h"

// Pieces between quotes alternate: in 'click "Sail the open sea"' the second piece is quoted and
// stays whole, while unquoted pieces are split at blanks.
Words::Words(std::string_view line) {
  bool quoted = false;
  for (const std::string& piece : Str::Split(line, '"')) {
    for (std::string& word : quoted ? std::vector{piece} : Str::Words(piece))
      words.push_back({std::move(word), quoted});
    quoted = !quoted;
  }
}

bool Words::NextIsNumber() const { return !AtEnd() && !NextIsQuoted() && Str::ParseFloat(words[next].text); }

// A quoted word never matches, so quotes let a keyword be given as plain text.
bool Words::Take(std::string_view word) {
  const bool found = !AtEnd() && !NextIsQuoted() && words[next].text == word;
  next += found;
  return found;
}

std::string Words::Text() {
  if (AtEnd()) throw PilotFailure("an argument is missing");
  return words[next++].text;
}

std::string Words::Rest() {
  std::vector<std::string> rest;
  while (!AtEnd()) rest.push_back(Text());
  return Str::Join(rest, " ");
}

int Words::Int() {
  const std::string word = Text();
  if (const std::optional<int> number = Str::ParseInt(word)) return *number;
  Refuse(word, "whole number");
}

float Words::Float() {
  const std::string word = Text();
  if (const std::optional<float> number = Str::ParseFloat(word)) return *number;
  Refuse(word, "number");
}

// "1.5s" loses its last letter and becomes 1.5 times 60, or 90 frames; "30" stays 30.
int Words::Frames() {
  const std::string word = Text();
  const bool seconds = word.ends_with('s');
  const std::optional<float> amount = Str::ParseFloat(word.substr(0, word.size() - seconds));
  if (!amount) Refuse(word, "number of frames or seconds");
  return RoundToInt(seconds ? float(*amount / Pilot::kFrameSeconds) : *amount);
}

void Words::Refuse(std::string_view word, std::string_view wanted) {
  throw PilotFailure(fmt::format("\"{}\" is no {}", word, wanted));
}

std::vector<ScriptLine> ReadScript(std::istream& stream, const std::filesystem::path& file) {
  if (!stream) throw PilotFailure(fmt::format("the script {} cannot be read", file.string()));
  std::vector<ScriptLine> script;
  int number = 0;
  for (std::string line; std::getline(stream, line);) {
    // Counts blank lines and comments too, so that the place matches the file.
    ++number;
    line = Str::Trim(line);
    if (line.empty() || line.starts_with('#')) continue;
    if (Words words(line); words.Take("include")) {
      // The path is relative to the including script, not to the working directory. A file that
      // cannot be opened throws in the nested call.
      const std::filesystem::path included = file.parent_path() / words.Text();
      std::ifstream includedStream(included);
      for (ScriptLine& each : ReadScript(includedStream, included)) script.push_back(std::move(each));
    } else {
      script.push_back({line, fmt::format("{}:{}", file.string(), number)});
    }
  }
  return script;
}
