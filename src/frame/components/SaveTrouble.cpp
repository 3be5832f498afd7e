/*
 * Each frame Update compares the trouble Prefs reports with the one last told, and Tell changes
 * the notice when the two differ. While a trouble stands the save is repeated every five seconds,
 * and a try that clears it also hides the notice. The warning about an unreadable career shares
 * that notice, so it waits until no save trouble is told.
 */
#include "frame/components/SaveTrouble.h"

#include <cerrno>

#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "sea/camera/LockGameInput.h"
#include "state/Player.h"
#include "state/player/SaveFields.h"
#include "ui/UI.h"
#include "ui/hints/IngameUI.h"
#include "ui/text/Trl.h"

COMPONENT(SaveTrouble, FIELDS(notice, text), MESSAGES(LanguageChanged));

namespace {

constexpr float kSecondsBetweenTries = 5;
constexpr float kAtTheTop = -0.85f;
/// Clear of the buttons for the menu and the chart, of the port's name and of hints.
constexpr float kBelowTheHud = -4.95f;

bool IsCareerUnreadable() {
  // An empty save alone is no loss, as a player without a career has one too.
  const std::string save = Player::LoadGameSave();
  return Prefs::WereDamaged() || (!save.empty() && !IsSoundSave(save));
}

}  // namespace

std::string SaveTrouble::Reason() {
  const std::error_code trouble = Prefs::Trouble();
  // An exceeded quota has no std::errc name, so its errno value is compared directly.
  if (trouble == std::errc::no_space_on_device || trouble.value() == EDQUOT) return Trl::Get("tSaveTroubleFull");
  const bool missing = trouble == std::errc::no_such_file_or_directory || trouble == std::errc::not_a_directory;
  if (missing) return Trl::Get("tSaveTroubleMissing");
  const bool forbidden = trouble == std::errc::permission_denied || trouble == std::errc::read_only_file_system;
  return forbidden ? Trl::Get("tSaveTroubleForbidden") : trouble.message();
}

void SaveTrouble::OnCreated() {
  if (instance) return object->Destroy();
  instance = this;
  object->KeepAcrossScenes();
  careerLost = IsCareerUnreadable();
}

void SaveTrouble::Update() {
  // A question over the HUD stands where the notice otherwise does.
  const bool hudInUse = IngameUI::IsVisible() && !LockGameInput::IsLockedInputKeys();
  notice->SetLocalPosition(WithY(notice->LocalPosition(), hudInUse ? kBelowTheHud : kAtTheTop));
  if (told && Time::Real() >= nextTry) {
    nextTry = Time::Real() + kSecondsBetweenTries;
    Prefs::Save();
  }
  if (told != Prefs::Trouble()) Tell(Prefs::Trouble());
  // Save trouble takes precedence. Once the player is initialized careerLost turns false, the
  // empty words hide the notice, and later frames return here.
  if (told || !careerLost) return;
  careerLost = !Player::initialized;
  ShowNotice(careerLost ? Trl::Get("tCareerUnreadable") : "");
}

void SaveTrouble::LanguageChanged() {
  // Only the save notice needs rebuilding, because Update fetches the career warning anew each
  // frame.
  if (told) Tell(told);
}

void SaveTrouble::Tell(std::error_code trouble) {
  told = trouble;
  nextTry = Time::Real() + kSecondsBetweenTries;
  ShowNotice(trouble ? Trl::GetFormat("tSaveTrouble", Reason()) : "");
}

void SaveTrouble::ShowNotice(const std::string& words) {
  SetActive(notice, !words.empty());
  UI::SetText(text, words);
}
