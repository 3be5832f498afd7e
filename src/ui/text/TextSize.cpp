/*
 * Wraps a text by adding up the widths of its characters in world units and putting line feeds
 * where a line would reach the wanted width. BreakLongWords and FitToWidth both rewrite the text
 * object in place, and the former goes first so that the wrapping sees its breaks. FitToWidth
 * takes out old breaks if asked, hands the remaining lines to wrapLine one by one and joins the
 * results. wrapLine has JustifyLine put each finished line together.
 */
#include "ui/text/TextSize.h"

#include <utility>

#include "engine/render/Text.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/MUI_setup_LineBreak.h"

namespace {

bool IsAsciiLetter(char32_t c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

/// Even in Chinese or Korean, a line that is mostly Latin wraps at its spaces only.
bool BreaksBetweenCharacters(const std::u32string& line) {
  // Other characters, spaces included, count for the length: of 5 characters, up to 2 may be Latin
  // letters.
  return MUI_data::lineBreakCH && std::ranges::count_if(line, IsAsciiLetter) <= std::ssize(line) / 2;
}

}  // namespace

TextSize::TextSize(Text* textMesh) : textMesh(textMesh) {}

float TextSize::width() const { return GetTextWidth(textMesh->text); }

float TextSize::height() const { return textMesh->WorldBounds().Size().y; }

float TextSize::GetTextWidth(std::string_view text) const {
  return textMesh->Measure(text) * std::abs(textMesh->object->WorldScale().x);
}

void TextSize::FitToWidth(float wantedWidth, bool removeLineBreaks, bool removeSingleLineBreaks, int leaveFirstNbreaks,
                          bool justifyLines) {
  std::string text = textMesh->text;
  // Measured as a single line, so a text that fits keeps its own breaks even when their removal is
  // asked for.
  if (GetTextWidth(Str::Replace(text, "\n", "")) <= wantedWidth) return;

  if (!MUI_setup_LineBreak::dontRemoveLineBreaks) {
    if (removeSingleLineBreaks) {
      text = RemoveSingleLineBreaks(text, leaveFirstNbreaks);
    } else if (removeLineBreaks) {
      text = RemoveLineBreaks(text, leaveFirstNbreaks);
    }
  }
  std::vector<std::string> lines = Str::Split(text, '\n');
  // With a width of zero the breaks are taken out but nothing is wrapped.
  if (wantedWidth != 0) {
    for (std::string& line : lines) line = Str::Encode(wrapLine(Str::Decode(line), wantedWidth, justifyLines));
  }
  textMesh->text = Str::Join(lines, "\n");
}

void TextSize::BreakLongWords(float wantedWidth) {
  std::u32string result;
  float wordWidth = 0;
  for (const char32_t c : Str::Decode(textMesh->text)) {
    const float width = GetTextWidth(Str::Encode(c));
    if (c == ' ' || c == '\n') {
      wordWidth = 0;
    } else if (wordWidth + width > wantedWidth) {
      result += '\n';
      wordWidth = width;
    } else {
      wordWidth += width;
    }
    result += c;
  }
  textMesh->text = Str::Encode(result);
}

std::string TextSize::RemoveLineBreaks(std::string text, int leaveFirstNbreaks) {
  for (char& c : text) {
    // With 2, the first two breaks count it down and stay, and the third becomes a space.
    if (c == '\n' && leaveFirstNbreaks-- <= 0) c = ' ';
  }
  return text;
}

std::string TextSize::RemoveSingleLineBreaks(std::string text, int leaveFirstNbreaks) {
  for (size_t i = 1; i + 1 < text.size(); ++i) {
    const bool single = text[i] == '\n' && text[i - 1] != '\n' && text[i + 1] != '\n';
    if (single && leaveFirstNbreaks-- <= 0) text[i] = ' ';
  }
  return text;
}

std::u32string TextSize::wrapLine(const std::u32string& line, float wantedWidth, bool justify) const {
  const bool anywhere = BreaksBetweenCharacters(line);
  std::u32string result;
  std::vector<std::u32string> words;
  // A word begins with the space before it, which becomes the line feed if the word has to move down.
  std::u32string word;
  float lineWidth = 0;
  float wordWidth = 0;

  const auto endLine = [&](bool padded) {
    result += JustifyLine(std::exchange(words, {}), padded ? wantedWidth - lineWidth : 0);
    lineWidth = 0;
  };
  const auto takeWord = [&] {
    words.push_back(std::exchange(word, {}));
    lineWidth += std::exchange(wordWidth, 0);
  };

  for (size_t i = 0; i < line.size(); ++i) {
    const char32_t c = line[i];
    const float width = GetTextWidth(Str::Encode(c));
    const bool last = i + 1 == line.size();
    // Between two wide characters the line may end without a space. The word so far closes the
    // line, and this character begins the next one.
    if (anywhere && i > 0 && IsCHchar(c) && IsCHchar(line[i - 1]) && lineWidth + wordWidth + width >= wantedWidth) {
      word += '\n';
      takeWord();
      endLine(false);
    }
    if (c == ' ' || last) {
      if (c != ' ') word += c;
      if (lineWidth + wordWidth >= wantedWidth) {
        endLine(justify && !anywhere);
        std::ranges::replace(word, U' ', U'\n');
      }
      takeWord();
    }
    // A space opens the next word. What the last character adds here is dropped, since no takeWord
    // follows.
    word += c;
    wordWidth += width;
  }
  endLine(false);
  return result;
}

std::u32string TextSize::JustifyLine(std::vector<std::u32string> words, float freeWidth) const {
  const float space = GetTextWidth(" ");
  if (!words.empty() && space > 0 && freeWidth >= space) {
    // Rounds to the nearest number of spaces: 1.0 free and spaces of 0.3 give 3, and among three
    // words the first gets two, the second one and the last none.
    const int extra = CeilToInt(freeWidth / space - 0.5f);
    const int gaps = std::max(1, int(words.size()) - 1);
    for (int i = 0; i < extra; ++i) words[i % gaps] += ' ';
  }
  std::u32string line;
  for (const std::u32string& word : words) line += word;
  return line;
}
