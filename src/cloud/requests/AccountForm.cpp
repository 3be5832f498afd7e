/*
 * Builds the forms for the account server in layers, from the anonymous head to the one signed for
 * the session, and keeps track of changes that have not been answered. `AddNumber` gives a form
 * its number and remembers it with the question, and `SetAnswered` must later get that same form
 * with the finished request. The list lives in memory only, so numbers do not outlast the program.
 */
#include "cloud/requests/AccountForm.h"

#include <random>

#include "cloud/account/CloudSave_Config.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountReply.h"
#include "cloud/requests/Outbox.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/Engine.h"
#include "engine/services/Settings.h"
#include "frame/server/CloudSave_Utils.h"
#include "ui/text/Trl.h"

namespace {

/// The changes that have no answer, the latest first, each with its number.
std::vector<std::pair<HttpFields, std::string>>& Unanswered() {
  static std::vector<std::pair<HttpFields, std::string>> changes;
  return changes;
}

/// Without what may differ from one try to the next.
HttpFields Question(HttpFields form) {
  // If these counted, a repeat that differs only in them would look like a new change and get a
  // new number. The password's digest does count.
  constexpr std::array kCircumstances{"FirstLogin", "CareerAccount", "CareerServer"};
  std::erase_if(form, [&](const auto& field) { return std::ranges::count(kCircumstances, field.first) > 0; });
  return form;
}

}  // namespace

HttpFields AccountForm::Anonymous(const std::string& action, const std::string& email) {
  const CloudSave_GameInterface& game = *CloudSave_GameInterface::instance;
  return {{"Action", action},
          {"Hash", CloudSave_Config::gameHashCode()},
          {"GameName", game.GetGameID()},
          {"GameVersion", game.GetGameVersion()},
          {"SID", CloudSave_UserSession::session_id},
          {"Mail", CloudSave_Utils::AES_encrypt(email)}};
}

HttpFields AccountForm::Signed(const std::string& action, const std::string& email, const std::string& password) {
  HttpFields form = Anonymous(action, email);
  // Expects the plain password; passing a digest would hash it twice.
  form.emplace_back("Password", CloudSave_Utils::MD5_encrypt(password));
  return form;
}

HttpFields AccountForm::OfSession(const std::string& action) {
  return Signed(action, CloudSave_UserSession::logged_email, CloudSave_UserSession::logged_password);
}

std::string AccountForm::ExplainSilence(const HttpRequest& failed) {
  // Appends a hint with the current value of the setting, so that the player sees what to correct.
  const auto because = [](std::string_view key, std::string_view setting) {
    return Trl::Get("tCloudServerCantBeReached") + " " + Trl::Format(Trl::Get(key), {Settings::Get(setting)});
  };
  switch (failed.Obstacle()) {
    case HttpObstacle::badAddress: return because("tCloudServerBadAddress", "server_url");
    case HttpObstacle::unknownHost: return because("tCloudServerUnknownHost", "server_url");
    case HttpObstacle::noAnswer: return because("tCloudServerNoAnswer", "server_url");
    case HttpObstacle::untrusted: return because("tCloudServerUntrusted", "trusted_certificate");
    case HttpObstacle::noTrustedCertificate: return because("tCloudServerNoCertificate", "trusted_certificate");
    default: return Trl::Get("tCloudServerCantBeReached");
  }
}

HttpRequest AccountForm::Post(const HttpFields& form) {
  return HttpRequest::Post(CloudSave_Utils::GetUrlWithSecureProtocol(CloudSave_Config::URLtoServer()), form);
}

void AccountForm::AddCareer(HttpFields& form) {
  const CloudSave_GameInterface& game = *CloudSave_GameInterface::instance;
  const uint32_t owner = game.GetSaveCloudUserId();
  // With 0 the save belongs to no account, and the form goes without both fields.
  if (owner == 0) return;
  form.emplace_back("CareerAccount", std::to_string(owner));
  form.emplace_back("CareerServer", game.GetSaveServerId());
}

void AccountForm::FreeCareer(const AccountReply& reply) {
  // A reply without the tag leaves the owner in place.
  if (reply.Int("CAREER_IS_FREE") == 1) CloudSave_GameInterface::instance->ReleaseSave();
}

std::string AccountForm::NewNumber() {
  std::random_device entropy;
  std::string number;
  // Four draws of eight hex digits each, padded with zeros, make 32 characters.
  for (int i = 0; i < 4; ++i) number += fmt::format("{:08x}", entropy());
  return number;
}

void AccountForm::AddNumber(HttpFields& form) {
  // Taken before the number is added, for a question that held its number would never match a
  // repeat.
  HttpFields question = Question(form);
  auto& changes = Unanswered();
  // One of the same kind may have undone it since.
  auto same = std::ranges::find_if(changes, [&](const auto& change) { return change.first[0] == question[0]; });
  // Only the latest change with the same Action is compared. Asking X, then Y, then X again gives
  // three numbers: the third finds Y first, so the server does not take it for a repeat of the
  // first and skip it.
  if (same == changes.end() || same->first != question) same = changes.insert(changes.begin(), {question, NewNumber()});
  // Has to stay the last field of the form, because `SetAnswered` reads the number from there.
  form.emplace_back("RequestId", same->second);
}

void AccountForm::SetAnswered(const HttpFields& form, const HttpRequest& request) {
  // A refusal drops just this number, so the next try gets a new one. Any other answer clears the
  // whole list. With no answer at all everything stays, and a repeat sends the old number.
  if (request.Body().starts_with("<ERROR=")) {
    std::erase_if(Unanswered(), [&](const auto& change) { return change.second == form.back().second; });
  } else if (Outbox::IsAnswer(request)) {
    ForgetNumbers();
  }
}

void AccountForm::ForgetNumbers() { Unanswered().clear(); }
