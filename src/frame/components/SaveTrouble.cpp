#include "frame/components/SaveTrouble.h"

#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(SaveTrouble, FIELDS(notice, text));

namespace {

constexpr float kSecondsBetweenTries = 5;

std::string Reason(std::error_code trouble) {
  if (trouble == std::errc::no_space_on_device) return Trl::Get("tSaveTroubleFull");
  const bool forbidden = trouble == std::errc::permission_denied || trouble == std::errc::read_only_file_system;
  return forbidden ? Trl::Get("tSaveTroubleForbidden") : trouble.message();
}

}  // namespace

void SaveTrouble::OnCreated() {
  if (instance) return object->Destroy();
  instance = this;
  object->KeepAcrossScenes();
}

void SaveTrouble::Update() {
  if (told && Time::Real() >= nextTry) {
    nextTry = Time::Real() + kSecondsBetweenTries;
    Prefs::Save();
  }
  if (told != Prefs::Trouble()) Tell(Prefs::Trouble());
}

void SaveTrouble::Tell(std::error_code trouble) {
  told = trouble;
  nextTry = Time::Real() + kSecondsBetweenTries;
  SetActive(notice, bool(trouble));
  if (trouble) UI::SetText(text, Trl::GetFormat("tSaveTrouble", Reason(trouble)));
}
