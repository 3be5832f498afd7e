/*
 * Shows the local and the cloud save, judges which is ahead and copies one over the other on
 * request. Activation exports the local save and either loads the cloud's or uses the one the
 * session already holds. UpdateAfterReceivedCloudSave then compares them and decides which buttons
 * work. A press passes through MayTransfer, which may ask for a second one; Update lets that
 * question lapse. Comparisons and transfers use the copy in `localSave`, so it has to be renewed
 * whenever this screen changes the game's save.
 */
#include "cloud/screens/CloudSave_Screen_Menu.h"

#include <utility>

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountRequests.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/render/Text.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "ui/UI.h"

COMPONENT(CloudSave_Screen_Menu, BASE(CloudSave_Screen),
          FIELDS(loginInfoText, loginInfoText2, checkboxShowEmail, previewLabelsText, localSavePreviewText,
                 cloudSavePreviewText, cloudSaveNoteText, importButton, exportButton),
          MESSAGES(OnClickImport, OnClickExport, OnSwitchShowEmail, OnClickSettings, OnClickSetPassword, OnClickLogout,
                   OnClickBack));

namespace {

using Session = CloudSave_UserSession;
using enum CloudSave_GameInterface::CompareSaveResult;

constexpr float kConfirmationSeconds = 5;

CloudSave_GameInterface& Game() { return *CloudSave_GameInterface::instance; }

// A four-letter name before the @ becomes four bullets, and everything from the @ on stays
// readable. Text without an @ comes back whole.
std::string Masked(const std::string& email) {
  const size_t at = email.find('@');
  if (at == email.npos) return email;
  return Str::Encode(std::u32string(Str::Length(email.substr(0, at)), U'•')) + email.substr(at);
}

}  // namespace

void CloudSave_Screen_Menu::OnActivated() {
  awaitingConfirmation = Transfer::none;
  FillLoginInfo();
  FillPreviewLabels();
  // Both stay off until there is a verdict on the two saves.
  EnableImportExportButtons(false, false);
  localSave = Game().ExportGameSave();
  UI::SetText(localSavePreviewText, Game().GetSavePreview(localSave));

  if (!Session::cloudSaveReceived) {
    ShowCloudSave("", "tCloudDownloadingCloudSaveInfo");
    return Send(NewRequest<CloudSave_ServerCoroutine_LoadGameSave>());
  }
  UpdateAfterReceivedCloudSave();
  // An empty cloud has nothing to lose.
  if (Session::cloudSave.empty() && Game().CompareCloudSave(Session::cloudSave, localSave) == Worse) OnClickExport();
}

// A question asked at 100 s still stands at 105 s; the first frame after that withdraws it and
// clears its text. The next press then counts as a first one again.
void CloudSave_Screen_Menu::Update() {
  if (awaitingConfirmation == Transfer::none || Time::Now() - confirmationAskedTime <= kConfirmationSeconds) return;
  awaitingConfirmation = Transfer::none;
  ClearInfoMessage();
}

void CloudSave_Screen_Menu::OnRequestEnded(CloudSave_ServerCoroutine& request) {
  if (request.WasRefused()) CloudSave_Controller::TakeNewPassword();  // For his next try.
  if (request.GetResult()) {
    if (const auto* load = dynamic_cast<CloudSave_ServerCoroutine_LoadGameSave*>(&request)) {
      Controller().OnReceivedCloudSave(this, load->GetResultLoadedSave(), false);
    } else {
      // Passes on the copy that was uploaded, so this must come before the new export replaces it.
      Controller().OnSendSaveToCloud(localSave);
      localSave = Game().ExportGameSave();  // It belongs to this account now.
    }
  } else if (const auto* store = dynamic_cast<CloudSave_ServerCoroutine_StoreGameSave*>(&request);
             store && store->WasOvertaken()) {
    // The warning has to wait for the reload to end, because starting a request clears the info
    // line. The flag carries it over to that later call.
    wasOvertaken = true;
    return Send(NewRequest<CloudSave_ServerCoroutine_LoadGameSave>());
  }
  if (std::exchange(wasOvertaken, false)) InfoMessage("tCloudErrorSaveChanged", true);
  UpdateAfterReceivedCloudSave();
}

// ---- Showing ----

void CloudSave_Screen_Menu::FillLoginInfo() {
  // Without a checkbox the address is shown in full.
  const bool masked = checkboxShowEmail && !checkboxShowEmail->isChecked();
  UI::SetText(loginInfoText, masked ? Masked(Session::logged_email) : Session::logged_email);
  UI::SetText(loginInfoText2, Session::GetStringUIDFromAccountID(Session::logged_account_id));
  if (checkboxShowEmail) checkboxShowEmail->object->Send("AdjustToText");
}

void CloudSave_Screen_Menu::FillPreviewLabels() {
  // Labels go to the texts by position. With four texts and three labels the fourth text is
  // blanked; a fifth label would be dropped.
  const std::vector<std::string> labels = Str::Split(Game().GetSavePreviewLabels(), '\n');
  for (size_t i = 0; i < previewLabelsText.size(); ++i)
    UI::SetText(previewLabelsText[i], i < labels.size() ? labels[i] : "");
}

// The note appears only for an empty save, so its key has no effect otherwise.
void CloudSave_Screen_Menu::ShowCloudSave(const std::string& save, const std::string& noteKey) {
  UI::SetText(cloudSavePreviewText, Game().GetSavePreview(save));
  UI::SetText(cloudSaveNoteText, save.empty() ? TranslateText(noteKey) : "");
}

void CloudSave_Screen_Menu::EnableImportExportButtons(bool canImport, bool canExport) {
  UI::SetEnabled(importButton, canImport);
  UI::SetEnabled(exportButton, canExport);
}

void CloudSave_Screen_Menu::UpdateAfterReceivedCloudSave() {
  // Nothing is offered over a save that has not been seen.
  if (!Session::cloudSaveReceived) return ShowCloudSave("", "");
  ShowCloudSave(Session::cloudSave, "tCloudNoSaveInCloudInfo");
  const auto verdict = Game().CompareCloudSave(Session::cloudSave, localSave);
  // The verdict is on the cloud save as against the local one: Better allows only the import,
  // Worse only the export, and any other result but Conflict allows neither.
  if (verdict != Conflict) return EnableImportExportButtons(verdict == Better, verdict == Worse);

  const uint32_t owner = Game().GetSaveCloudUserId();
  const bool ofAnotherAccount = owner != 0 && owner != Session::logged_account_id;
  // Purchases are named as the cause when CompareSave alone finds no conflict and at least one of
  // the two HasPurchasesOf checks, made in both directions, fails.
  const bool overPurchases =
      Game().CompareSave(Session::cloudSave, localSave) != Conflict &&
      !(Game().HasPurchasesOf(Session::cloudSave, localSave) && Game().HasPurchasesOf(localSave, Session::cloudSave));
  InfoMessage(ofAnotherAccount ? "tCloudMessageSavesConflictInfoCloudMenuDifferentCloudUsers"
              : overPurchases  ? "tCloudMessageSavesConflictInfoCloudMenuPurchases"
                               : "tCloudMessageSavesConflictInfoCloudMenu",
              true);
  // In a conflict the player chooses, except that a save of another account cannot be exported:
  // with owner 7 and account 9 only the import works.
  EnableImportExportButtons(true, !ofAnotherAccount);
}

// ---- Moving a save ----

bool CloudSave_Screen_Menu::MayTransfer(Transfer transfer, const std::string& from, const std::string& to,
                                        const std::string& questionKey) {
  // While one transfer awaits its second press, a press for the other is ignored. For a worse save
  // the first press asks and returns false; the second finds the question open, skips the
  // comparison and returns true. A save that is not worse passes at the first press.
  if (IsBusy() || (awaitingConfirmation != Transfer::none && awaitingConfirmation != transfer)) return false;
  if (awaitingConfirmation == Transfer::none && Game().CompareSave(from, to) == Worse) {
    InfoMessage(questionKey, false);
    awaitingConfirmation = transfer;
    confirmationAskedTime = Time::Now();
    return false;
  }
  awaitingConfirmation = Transfer::none;
  ClearInfoMessage();
  return true;
}

void CloudSave_Screen_Menu::OnClickExport() {
  if (!Session::cloudSaveReceived) return;
  if (!MayTransfer(Transfer::exporting, localSave, Session::cloudSave, "tCloudConfirmExportWorseSaveMessage")) return;
  // Turned off for the length of the request; the verdict after its end sets them again.
  EnableImportExportButtons(false, false);
  Controller().SetLastStoreTime();
  auto& request = NewRequest<CloudSave_ServerCoroutine_StoreGameSave>();
  request.saveGame = localSave;
  Send(request);
}

void CloudSave_Screen_Menu::OnClickImport() {
  if (Session::cloudSave.empty()) return;
  // Checked before the question and before anything is replaced, so a cloud save that cannot be
  // loaded leaves the local one untouched.
  if (!Game().CanLoad(Session::cloudSave)) return InfoMessage("tCloudErrorSaveDamaged", true);
  if (!MayTransfer(Transfer::importing, Session::cloudSave, localSave, "tCloudConfirmImportWorseSaveMessage")) return;
  EnableImportExportButtons(false, false);
  // Both sides now hold the same save, so the buttons stay off. No request is needed, since the
  // session already has the cloud's copy.
  localSave = Session::cloudSave;
  Game().ImportGameSave(localSave);
  UI::SetText(localSavePreviewText, Game().GetSavePreview(localSave));
}

// ---- Leaving ----

void CloudSave_Screen_Menu::OnClickSettings() { Controller().On_MenuScreen_Settings(); }

// This and logging out wait for a running request; the settings and back buttons do not.
void CloudSave_Screen_Menu::OnClickSetPassword() {
  if (!IsBusy()) Controller().On_MenuScreen_SetPassword();
}

void CloudSave_Screen_Menu::OnClickLogout() {
  if (!IsBusy()) Controller().On_MenuScreen_Logout();
}

void CloudSave_Screen_Menu::OnClickBack() { Controller().On_MenuScreen_Back(); }
