/*
 * Shows the newest lines of a chat above the input and passes on what the player enters. Derived
 * chats supply the lines and the sending through virtual methods; FillChatLines wraps those lines
 * to the label width and spreads them over the fixed labels. It runs on opening and whenever a
 * chat message is received.
 */
#include "lobby/chat/ChatScreenKeyboard.h"

#include "engine/render/Text.h"
#include "net/session/MultiplayerSession.h"
#include "ui/UI.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(ChatScreenKeyboard, BASE(MUI_ScreenKeyboard),
          FIELDS(chatLines, inputLineOnly, switchToKeyboard, textColorTeam), MESSAGES(OnSwitchInputOnlyChat));

void ChatScreenKeyboard::OnCreated() {
  if (inputLineOnly) errorMissingButtons = false;
  // Read before FillChatLines can paint the first label in the team colour.
  if (!chatLines.empty()) textColorNormal = chatLines.front()->color;
}

void ChatScreenKeyboard::OnEnabled() {
  MUI_ScreenKeyboard::OnEnabled();
  // A real keyboard types into either variant. A device's touch keyboard would cover the lines, so it waits for a tap.
  const bool touch = MUI_InputText::TouchScreenKeyboardSupported();
  if (inputLineOnly || !touch) inputText->SetAllowInputInScreenKeyboard();
  if (!inputLineOnly || !touch) inputText->SetKeyboardInputActive(true);
  FillChatLines();
}

void ChatScreenKeyboard::CloseKeyboard() {
  const std::string text = TrimEndLineCharacters(inputText->GetText());
  // The field is emptied even if nothing is sent, as when the text held only line ends.
  inputText->SetText("");
  if (!text.empty()) SendChat(MultiplayerSession::FilterBadWordChat(text));
}

void ChatScreenKeyboard::OnSwitchInputOnlyChat() {
  object->SetActive(false);
  SetActive(switchToKeyboard, true);
  // Remembers the variant switched to, not the one being left.
  showInputOnlyKeyboard = switchToKeyboard->inputLineOnly;
}

void ChatScreenKeyboard::FillChatLines() {
  if (chatLines.empty()) return;
  std::vector<std::string> rows;
  std::vector<bool> teamOnly;
  PrepareWrappedChatLines(chatLines.front(), int(chatLines.size()), GetChatLines(), GetChatLinesForTeamOnly(), rows,
                          teamOnly);
  // Pads with empty rows at the end, so a short chat starts at the top: 3 rows on 10 labels leave
  // the last 7 blank and in the normal colour.
  rows.resize(chatLines.size());
  teamOnly.resize(chatLines.size());
  for (size_t i = 0; i < chatLines.size(); ++i) {
    chatLines[i]->text = rows[i];
    chatLines[i]->color = teamOnly[i] ? textColorTeam : textColorNormal;
  }
}

void ChatScreenKeyboard::PrepareWrappedChatLines(Text* textLB, int maxLines, const std::vector<std::string>& lines,
                                                 const std::vector<bool>& linesForTeamOnly,
                                                 std::vector<std::string>& wrappedLines,
                                                 std::vector<bool>& wrappedLinesForTeamOnly) {
  wrappedLines.clear();
  wrappedLinesForTeamOnly.clear();
  const std::string shown = textLB->text;
  const auto hasRoom = [&] { return int(wrappedLines.size()) < maxLines; };
  // Walks from the newest line back, and within a line from its last piece, so that the oldest
  // text is what gets cut. With room for 3 and two lines that wrap to o1, o2 and n1, n2, it
  // collects n2, n1, o2; the reversal below makes that o2, n1, n2.
  for (size_t line = lines.size(); line-- > 0 && hasRoom();) {
    textLB->text = lines[line];
    // Has to come before the split, which reads the wrapped text back from the label.
    UI::TextChanged(*textLB);
    const std::vector<std::string> pieces = Str::Split(textLB->text, '\n');
    for (size_t piece = pieces.size(); piece-- > 0 && hasRoom();) {
      // A leading space marks a piece that continues the line above it.
      wrappedLines.push_back((piece > 0 ? " " : "") + pieces[piece]);
      wrappedLinesForTeamOnly.push_back(line < linesForTeamOnly.size() && linesForTeamOnly[line]);
    }
  }
  std::reverse(wrappedLines.begin(), wrappedLines.end());
  std::reverse(wrappedLinesForTeamOnly.begin(), wrappedLinesForTeamOnly.end());
  // The label served only for measuring, so it gets its own text back.
  textLB->text = shown;
}
