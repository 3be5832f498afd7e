/*
 * Shows what the people of a quest say and reports the player's answer. ShowText keeps the buttons
 * and the callback and splits the text into speeches at its # lines; a text without them belongs
 * whole to the name and portrait passed in. Next turns the pages of a speech and then moves to the
 * following one, and UpdateButtons, run after each step, offers the answers only when everything
 * has been read. Close hides the window and hands the result to the callback.
 */
#include "missions/quests/Window_Quest.h"

#include <utility>

#include "engine/render/Text.h"
#include "ui/UI.h"
#include "ui/hints/IngameUI.h"
#include "ui/text/MUI_multipage_text.h"
#include "ui/text/Trl.h"
#include "world/treasure/TreasureIsland.h"

COMPONENT(Window_Quest,
          FIELDS(dialogText, dialogTextFullWidth, characterName, icon, buttonYes, buttonNo, buttonClose,
                 buttonCloseSingle, buttonResign, buttonNextLine, customChoiceButtons),
          MESSAGES(Next, OnYes, OnNo, OnClose, OnResign, OnCustomChoice));

// A line with # names the speaker of the lines below it: "#pedro", "Hello", "there", "#null",
// "Night falls" gives pedro two lines and the narrator one. Lines before the first # are dropped,
// and a text without any gives an empty list. Blank lines at the start of a speech vanish; later
// ones stay.
std::vector<Window_Quest::Speech> Window_Quest::ReadMulticharacter(std::string_view text) {
  std::vector<Speech> speeches;
  for (const std::string& line : Str::Split(Str::Replace(text, "\r\n", "\n"), '\n')) {
    if (line.starts_with('#')) {
      speeches.push_back({Str::Trim(line.substr(1)), ""});
    } else if (!speeches.empty()) {
      std::string& said = speeches.back().text;
      said += said.empty() ? line : "\n" + line;
    }
  }
  return speeches;
}

std::string Window_Quest::WithNarrator(const std::string& text, const std::string& speaker,
                                       const std::string& lastWord) {
  // An unmarked text needs its speaker's tag here, or ReadMulticharacter would drop everything
  // before #null.
  const std::string opening = text.starts_with('#') ? "" : "#" + speaker + "\n";
  return opening + text + "\n#null\n" + lastWord;
}

void Window_Quest::ShowText(const std::string& text, std::vector<std::string> choices, const std::string& name,
                            std::shared_ptr<Material> portrait, bool yesno, bool resign, Answer callback) {
  if (!TreasureIsland::instance) IngameUI::Hide();
  object->SetActive(true);
  customChoiceTexts = std::move(choices);
  showYesNo = yesno;
  showResign = resign;
  resultCallback = std::move(callback);

  script = ReadMulticharacter(text);
  // With no script, -1 makes the check in UpdateButtons 0 < 0, so no further speech is offered.
  currMultiCharacterIndex = script.empty() ? -1 : 0;
  script.empty() ? ShowSpeaker(text, name, std::move(portrait)) : ShowCurrMulticharacter();
  UpdateButtons();
}

void Window_Quest::ShowCurrMulticharacter() {
  const Speech& speech = script[currMultiCharacterIndex];
  // The narrator has neither name nor portrait, and his text takes the full width.
  if (Str::EqualsIgnoreCase(speech.tag, "null")) return ShowSpeaker(speech.text, "", nullptr);
  const std::string nameKey = "tQuestCharName_" + speech.tag;
  ShowSpeaker(speech.text, Trl::Has(nameKey) ? Trl::Get(nameKey) : "", Material::Load("Quests/icon_" + speech.tag));
}

// Leaves exactly one of the two text fields active; Next relies on this to find the one whose
// pages it turns.
void Window_Quest::ShowSpeaker(const std::string& text, const std::string& name, std::shared_ptr<Material> portrait) {
  const bool hasFace = portrait != nullptr;
  UI::SetText(characterName, name);
  if (hasFace) icon->SetMaterial(std::move(portrait));
  SetActive(icon, hasFace);
  SetActive(dialogText, hasFace);
  SetActive(dialogTextFullWidth, !hasFace);
  (hasFace ? dialogText : dialogTextFullWidth)->PrepareText(text);
}

void Window_Quest::Next() {
  if (showNextTextMultiCharacter) {
    ++currMultiCharacterIndex;
    ShowCurrMulticharacter();
  } else {
    (dialogText->object->IsActiveSelf() ? dialogText : dialogTextFullWidth)->Next();
  }
  UpdateButtons();
}

void Window_Quest::UpdateButtons() {
  // Read before the button is switched on below: if it is already on, the present speech has pages
  // left. Only when it is off does the following speech take it over, and the flag tells Next
  // which of the two a click means.
  showNextTextMultiCharacter = !buttonNextLine->IsActiveSelf() && currMultiCharacterIndex + 1 < std::ssize(script);
  if (showNextTextMultiCharacter) buttonNextLine->SetActive(true);

  const bool allRead = !buttonNextLine->IsActiveSelf();
  // Custom choices replace all the other answers. Otherwise there is yes and no, with resign
  // beside them if asked for; or resign with close; or a single close button.
  const bool answers = allRead && customChoiceTexts.empty();
  SetActive(buttonYes, answers && showYesNo);
  SetActive(buttonNo, answers && showYesNo);
  SetActive(buttonResign, answers && showResign);
  SetActive(buttonClose, answers && !showYesNo && showResign);
  SetActive(buttonCloseSingle, answers && !showYesNo && !showResign);
  for (size_t i = 0; i < customChoiceButtons.size(); ++i) {
    // Choices beyond the number of buttons are not shown.
    const bool offered = allRead && i < customChoiceTexts.size();
    SetActive(customChoiceButtons[i], offered);
    if (offered) UI::SetText(customChoiceButtons[i], customChoiceTexts[i]);
  }
}

// Hiding comes before the callback, or a window that the callback opens would be closed again. The
// stored callback is emptied before it runs, so one set by a new ShowText survives.
void Window_Quest::Close(int result) {
  object->SetActive(false);
  if (!TreasureIsland::instance) IngameUI::Show();
  // The callback may open this window again, with another.
  if (const Answer callback = std::exchange(resultCallback, nullptr)) callback(result);
}
