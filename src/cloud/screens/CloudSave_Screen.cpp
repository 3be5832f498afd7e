/*
 * Gives the account screens their common course: activation, one server request at a time, and an
 * info line for the outcome. A request passed to Send is remembered until OnEndCoroutine receives
 * it or the screen lets go of it. The Require methods check input and write the warning
 * themselves.
 */
#include "cloud/screens/CloudSave_Screen.h"

#include "cloud/account/CloudSave_Config.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "cloud/screens/CloudSave_InfoMessage.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "frame/server/CloudSave_Utils.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(CloudSave_Screen, FIELDS(infoMessage, passwordFields, togglesShowPassword), MESSAGES(OnSwitchShowPassword));

CloudSave_Controller& CloudSave_Screen::Controller() { return *CloudSave_Controller::Instance(); }

void CloudSave_Screen::ActivateScreen() {
  object->SetActive(true);
  ClearInfoMessage();
  for (MUI_InputText* field : passwordFields) field->SetText("");
  // Comes last, so that what a screen fills in here is not emptied by the lines above.
  OnActivated();
}

void CloudSave_Screen::DeactivateScreen() {
  // A hidden screen must not be left with a request that could still report to it.
  LetGoOfRequest();
  object->SetActive(false);
}

void CloudSave_Screen::LetGoOfRequest() {
  if (runningCoroutine) runningCoroutine->Destroy();
  runningCoroutine = nullptr;
}

void CloudSave_Screen::OnSwitchShowPassword(bool on) {
  for (CloudSave_Checkbox* toggle : togglesShowPassword) toggle->SetChecked(on);
  for (MUI_InputText* field : passwordFields) {
    field->passwordInput = !on;
    field->UpdateText();
  }
}

// ---- The request ----

void CloudSave_Screen::Send(CloudSave_ServerCoroutine& request) {
  // Noted before Begin, because OnEndCoroutine turns away a request that is not the running one.
  runningCoroutine = &request;
  request.Begin();
}

void CloudSave_Screen::OnEndCoroutine(CloudSave_ServerCoroutine* request) {
  if (request != runningCoroutine) return Log::Error("coroutine != runningCoroutine");
  // Cleared before OnRequestEnded, which may thus send the next request or change the screen.
  // After a failure the info line is left as it is.
  runningCoroutine = nullptr;
  request->Destroy();
  if (request->GetResult()) ClearInfoMessage();
  OnRequestEnded(*request);
}

// ---- The info line ----

std::string CloudSave_Screen::TranslateText(const std::string& msg) {
  return CloudSave_GameInterface::instance->TranslateText(msg);
}

std::string CloudSave_Screen::TranslateTextWithErrorParse(const std::string& msg) {
  std::string key, extra;
  if (!CloudSave_Utils::ParseErrorCode(msg, key, extra)) return TranslateText(msg);
  // A key with the extra "42" gives the translated key followed by " 42".
  return extra.empty() ? TranslateText(key) : TranslateText(key) + " " + extra;
}

void CloudSave_Screen::InfoMessage(const std::string& strMsg, bool warning) {
  SetInfoMessageText(TranslateTextWithErrorParse(strMsg), warning);
}

void CloudSave_Screen::SetInfoMessageText(const std::string& strMsg, bool warning) {
  if (infoMessage) infoMessage->ShowText(strMsg, warning);
}

void CloudSave_Screen::CopyInfoMessage(const CloudSave_Screen& from) {
  // The text is already translated, so it bypasses InfoMessage.
  if (from.infoMessage) SetInfoMessageText(from.infoMessage->GetText(), from.infoMessage->IsWarning());
}

bool CloudSave_Screen::Require(bool condition, const std::string& warningKey) {
  if (!condition) InfoMessage(warningKey, true);
  return condition;
}

bool CloudSave_Screen::RequireEmail(const std::string& email) {
  return Require(CloudSave_Utils::TestValidEmailFormat(email), "tCloudEnterValidEmailMessage");
}

bool CloudSave_Screen::RequireLongPassword(const std::string& password) {
  // The minimum itself is long enough.
  if (Str::Length(password) >= CloudSave_Config::minPasswordLength) return true;
  const std::string least = std::to_string(CloudSave_Config::minPasswordLength);
  SetInfoMessageText(
      Str::Replace(Str::Replace(TranslateText("tCloudPasswordTooShortMessage"), "%d", least), "{0}", least), true);
  return false;
}
