/*
 * Splits a long text into pages and turns them with buttons. Preparing a text breaks it to the
 * label's width and keeps the result in `lines`, since the label itself then holds just one page.
 * `ShowPage` starts at `lineToShow`, moves it past the lines it used and records the start in
 * `pageStarts`, whose last entry is thus the page on show. Whoever restarts the text must reset
 * both.
 */
#include "ui/text/MUI_multipage_text.h"

#include "engine/render/Text.h"
#include "ui/text/MUI_setup_LineBreak.h"
#include "ui/text/Trl.h"

COMPONENT(MUI_multipage_text,
          FIELDS(maxLines, activateOnStart, resetOnOpen, closeOnEnd, translate, buttonClose, buttonNext, buttonPrev,
                 text),
          MESSAGES(PrepareText, PrepareTextTranslated, Next, Prev, CloseNow));

namespace {
constexpr std::string_view kPageBreak = "<page_break>";
constexpr std::string_view kCentre = "<center>";
}  // namespace

void MUI_multipage_text::Start() {
  if (!text) text = &object->Require<Text>();
  // A text prepared before `Start` is kept; otherwise the label's own text is used.
  if (activateOnStart && lines.empty()) PrepareText(std::string(text->text));
}

void MUI_multipage_text::OnEnabled() {
  if (!resetOnOpen || lines.empty()) return;
  lineToShow = 0;
  pageStarts.clear();
  ShowPage();
}

void MUI_multipage_text::PrepareText(const std::string& textOrKey) {
  PrepareTextTranslated(translate ? Trl::Get(textOrKey) : textOrKey);
}

void MUI_multipage_text::PrepareTextTranslated(const std::string& translated) {
  if (!text) text = &object->Require<Text>();
  text->text = translated.substr(0, translated.size() - translated.ends_with('\r'));
  // Must come before the split, so that `maxLines` counts lines as they are broken for display.
  text->object->Require<MUI_setup_LineBreak>().BreakNow();
  lines = Str::Split(text->text, '\n');
  lineToShow = 0;
  pageStarts.clear();
  ShowPage();
}

void MUI_multipage_text::Next() {
  if (lineToShow < std::ssize(lines)) {
    ShowPage();
  } else if (closeOnEnd) {
    CloseNow();
  }
}

void MUI_multipage_text::Prev() {
  if (pageStarts.size() < 2) return;
  lineToShow = pageStarts[pageStarts.size() - 2];
  // Drops the current page and the one before it, because `ShowPage` records the latter again: {0,
  // 8, 15} becomes {0}, then {0, 8}.
  pageStarts.resize(pageStarts.size() - 2);
  ShowPage();
}

bool MUI_multipage_text::IsEmpty(std::string_view line) { return line.find_first_not_of(" \r\n") == line.npos; }

void MUI_multipage_text::ShowPage() {
  const int first = lineToShow;
  const int end = std::min(int(lines.size()), first + maxLines);
  pageStarts.push_back(first);

  std::vector<std::string> page;
  bool centred = false;
  while (lineToShow < end) {
    const int index = lineToShow++;
    std::string line = lines[index];
    // Blank lines at the page's edges are left out but still count towards `maxLines`.
    if (IsEmpty(line) && (index == first || index == end - 1)) continue;
    if (Str::Trim(line) == kPageBreak) {
      // A break at the very top has nothing to end, so it gives no blank page. Further down it
      // ends the page, and as `lineToShow` is already past it, the next page starts with the line
      // after.
      if (index == first) continue;
      break;
    }
    if (const size_t mark = line.find(kCentre); mark != line.npos) {
      line.erase(mark, kCentre.size());
      // One mark centres the whole page, not just its own line.
      centred = true;
    }
    page.push_back(std::move(line));
  }
  text->text = Str::Join(page, "\n");
  PlacePage(centred);

  const bool more = lineToShow < std::ssize(lines);
  SetActive(buttonNext, more);
  SetActive(buttonClose, !more);
  SetActive(buttonPrev, pageStarts.size() > 1);
}

void MUI_multipage_text::PlacePage(bool centred) {
  const Vec3 position = text->object->LocalPosition();
  // The layout is remembered before the first change, so that an ordinary page after a centred one
  // gets it back.
  if (!designed) designed = Placement{position.x, text->anchor, text->alignment};
  const Placement placement = centred ? Placement{0, TextAnchor::top, TextAlignment::center} : *designed;
  text->object->SetLocalPosition(WithX(position, placement.x));
  text->anchor = placement.anchor;
  text->alignment = placement.alignment;
}
