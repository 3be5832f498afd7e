/*
 * Collects log lines from the whole program and draws them over the picture. The first console
 * created becomes the shared instance and outlives scene changes. Log keeps text in a static
 * buffer while there is no instance; after that it hands the text to Take, which filters, echoes,
 * wraps, appends and clips it. Whichever comes first, Start or a Log to an active console, empties
 * the buffer.
 */
#include "frame/dev/DevConsole.h"

#include <utility>

#include "engine/input/Key.h"
#include "engine/render/Graphics.h"
#include "engine/render/Screen.h"
#include "engine/render/Text.h"
#include "ui/keyboard/KeyboardShortcuts.h"

COMPONENT(DevConsole, FIELDS(textUI, outputToGUI, outputToDebugLog, filterLogPrefixes));

namespace {

constexpr float fontSizeMM = 2.5f;
constexpr float kMillimetresPerInch = 25.4f;
constexpr int kBufferCharacters = 1024;

// An empty line adds nothing, and a line that already ends in a newline gets no second one, so
// ClipToScreenHeight can count newlines as lines.
void AppendLine(std::string& lines, const std::string& line) {
  lines += line;
  if (!line.empty() && !line.ends_with('\n')) lines += '\n';
}

}  // namespace

void DevConsole::OnCreated() {
  if (instance) {
    // A later console removes its own object and leaves the first in charge.
    object->Destroy();
    return;
  }
  instance = this;
  object->KeepAcrossScenes();
}

void DevConsole::Start() {
  if (!textUI) return;
  // At 254 dpi this gives 254 * 2.5 / 25.4 = 25 pixels. A display that reports no dpi keeps the
  // configured size.
  if (Screen::Dpi() > 0) textUI->size = float(RoundToInt(Screen::Dpi() * fontSizeMM / kMillimetresPerInch));
  if (startText.empty()) return;
  textUI->text = std::exchange(startText, "");
  ClipToScreenHeight();
}

void DevConsole::Update() {
  if (KeyboardShortcuts::WasPressed(Key::F1)) Clear();
}

void DevConsole::OnOverlay() {
  if (textUI) Graphics::DrawText({0, 0, Screen::Size().x, Screen::Size().y}, textUI->text, *textUI);
}

bool DevConsole::IsLogging() { return instance != nullptr; }

Text* DevConsole::ShownText() { return instance && instance->object->IsActive() ? instance->textUI.get() : nullptr; }

void DevConsole::Log(const std::string& text) {
  if (!instance) {
    // The length is tested before appending, so the last text accepted may carry the buffer past
    // the limit.
    if (Str::Length(startText) < kBufferCharacters) AppendLine(startText, text);
  } else if (instance->object->IsActive()) {
    // The waiting text goes first to keep the lines in order.
    if (!startText.empty()) instance->Take(std::exchange(startText, ""));
    instance->Take(text);
  }
}

void DevConsole::SetLogLine(const std::string& text) {
  Text* shown = ShownText();
  // Without a newline, find gives npos and the whole text is replaced.
  if (shown && instance->outputToGUI) shown->text.replace(0, shown->text.find('\n'), text);
}

void DevConsole::Clear() {
  startText.clear();
  if (Text* shown = ShownText()) shown->text.clear();
}

void DevConsole::Take(const std::string& entry) {
  const auto begins = [&](const std::string& prefix) { return Str::ToLower(entry).starts_with(Str::ToLower(prefix)); };
  if (!filterLogPrefixes.empty() && std::ranges::none_of(filterLogPrefixes, begins)) return;
  if (outputToDebugLog) ::Log::Info("{}", entry);
  if (!outputToGUI || !textUI) return;
  AppendLine(textUI->text, BreakToScreenWidth(entry));
  ClipToScreenHeight();
}

std::string DevConsole::BreakToScreenWidth(const std::string& entry) {
  std::string broken;
  std::string line;
  for (size_t start = 0; start < entry.size();) {
    // A word takes the space before it along to the next line.
    const size_t end = std::min(entry.find(' ', start + 1), entry.size());
    const std::string word = entry.substr(start, end - start);
    // A word wider than the screen still gets a line to itself, because an empty line is not
    // broken off.
    if (!line.empty() && textUI->Measure(line + word) > Screen::Size().x) broken += std::exchange(line, "") + '\n';
    line += word;
    start = end;
  }
  return broken + line;
}

void DevConsole::ClipToScreenHeight() {
  std::string& lines = textUI->text;
  // A height of 1080 with size 20 and spacing 1.2 fits 1080 / 24 = 45 lines; with 47 newlines the
  // two oldest lines go.
  const int fitting = TruncateToInt(Screen::Size().y / (textUI->size * textUI->lineSpacing));
  for (auto surplus = std::ranges::count(lines, '\n') - fitting; surplus > 0; --surplus) {
    lines.erase(0, lines.find('\n') + 1);
  }
}
