// The life of a request. WebActions.cpp has the factories.
#include "net/web/MultiplayerWWW.h"

#include <utility>

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountForm.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "net/web/ReplyCache.h"

COMPONENT(MultiplayerWWW);

namespace {

constexpr float kResendDelaySeconds = 1;

// A missing CloudSave_GameInterface is reported first, even when nobody is logged in either. An
// empty result means that the request may go on.
std::optional<MultiplayerWWWErrorCode> AccountProblem() {
  if (!CloudSave_GameInterface::instance) return MultiplayerWWWErrorCode::CloudSaveNotInitialized;
  if (!CloudSave_UserSession::IsLoggedIn()) return MultiplayerWWWErrorCode::CloudSaveNotLoggedIn;
  return std::nullopt;
}

}  // namespace

MultiplayerWWW* MultiplayerWWW::CreateRequest(const std::string& action, HttpFields parameters, OnReply returnCallback,
                                              OnError errorCallback) {
  Object* holder = Object::Create("MultiplayerWWW_" + action);
  holder->KeepAcrossScenes();
  // The fields are filled after Add, and the other factories set their flags on the returned
  // request, so this relies on Start running only after the factory has finished.
  auto* request = holder->Add<MultiplayerWWW>();
  request->action = action;
  request->parameters = std::move(parameters);
  request->returnCallback = std::move(returnCallback);
  request->errorCallback = std::move(errorCallback);
  return request;
}

MultiplayerWWW* MultiplayerWWW::CreateCachedRequest(const std::string& action, HttpFields parameters,
                                                    OnReply returnCallback, OnError errorCallback) {
  auto* request = CreateRequest(action, std::move(parameters), std::move(returnCallback), std::move(errorCallback));
  request->cached = true;
  return request;
}

MultiplayerWWW* MultiplayerWWW::CreateChange(const std::string& action, HttpFields parameters, OnReply effect,
                                             OnReply returnCallback, OnError errorCallback) {
  auto* request = CreateRequest(action, std::move(parameters), std::move(returnCallback), std::move(errorCallback));
  request->changesSomething = request->resendIfFailed = true;
  request->effect = std::move(effect);
  return request;
}

MultiplayerWWW* MultiplayerWWW::CreateErrand(const std::string& action, HttpFields parameters, OnReply returnCallback,
                                             OnError errorCallback, const std::string& note) {
  auto* request = CreateChange(action, std::move(parameters), {}, std::move(returnCallback), std::move(errorCallback));
  request->isErrand = true;
  request->note = note;
  return request;
}

MultiplayerWWW* MultiplayerWWW::CreateReport(const std::string& action, HttpFields parameters, std::string successTag,
                                             OnDone callbackResult, OnError errorCallback) {
  // Emptied now, and the score dropped again on the reply, because a score asked for in between
  // would be stored with the figures from before the report.
  ReplyCache::Clear();
  const auto onReply = [callbackResult](const std::string&) {
    ReplyCache::ResetCachedReplies("Multi_GetPlayerScore");
    if (callbackResult) callbackResult();
  };
  // Two reports may say the same, and yet be of two matches.
  auto* request =
      CreateErrand(action, std::move(parameters), onReply, std::move(errorCallback), AccountForm::NewNumber());
  request->successTag = std::move(successTag);
  return request;
}

void MultiplayerWWW::CancelRequest() {
  returnCallback = nullptr;
  errorCallback = nullptr;
  // Stops a request that is cancelled before StartYielded has run. Stopping the tasks also ends a
  // wait for the reply or for the resend, so the effect does not run either.
  cancelRequest = true;
  StopAllTasks();
  object->Destroy();
}

// The login is checked before the cache, so without an account even a stored reply is not served.
// Requests of all kinds look into the cache, but only those with `cached` set are stored there.
Task MultiplayerWWW::StartYielded() {
  if (cancelRequest) co_return;
  if (const auto problem = AccountProblem()) {
    co_await NextFrame();
    ErrorCallback(*problem);
  } else if (const std::optional<std::string> reply = ReplyCache::Find(action, parameters)) {
    ReturnResult(*reply);
  } else {
    FillForm();
    co_await SendRequest();
  }
}

// Makes one attempt, and at most one more by calling itself. Requests that only read have
// resendIfFailed false and fail at once.
Task MultiplayerWWW::SendRequest() {
  const HttpRequest request = AccountForm::Post(form);
  co_await request.Done();
  // This only logs. IsAccepted decides, and a body with this word may still be accepted.
  if (Str::ContainsIgnoreCase(request.Body(), "error"))
    Log::Warning("MultiplayerWWW: error result: {}", request.Body());
  // Each attempt is passed on, failed or not: an errand's to Outbox, any other change's to
  // AccountForm.
  if (changesSomething && !isErrand) AccountForm::SetAnswered(form, request);
  if (isErrand) Outbox::Settle(errand, request);
  if (IsAccepted(request)) {
    if (cached) ReplyCache::Store(action, parameters, request.Body());
    // If another account has logged in meanwhile, the effect would change the wrong one. The
    // caller's callback still runs.
    if (effect && account == CloudSave_UserSession::AccountKey()) effect(request.Body());
    ReturnResult(request.Body());
  } else if (std::exchange(resendIfFailed, false)) {
    // The exchange has cleared the flag, so a second failure ends in ErrorCallback. The form is
    // used again as it stands, and with it the number by which the server knows the repeat.
    Log::Info("MultiplayerWWW - resending failed request: {}", action);
    co_await Seconds(kResendDelaySeconds);
    co_await SendRequest();
  } else {
    ErrorCallback(MultiplayerWWWErrorCode::ErrorConnectingServer);
  }
}

/// Once, for the account may have changed when it is sent again.
void MultiplayerWWW::FillForm() {
  account = CloudSave_UserSession::AccountKey();
  if (isErrand) {
    errand = Outbox::Keep(action, parameters, note);
    form = errand.Form();
    return;
  }
  // An errand has taken its form from Outbox above. Here the session's fields come first, then the
  // parameters, and a change also gets its number.
  form = AccountForm::OfSession(action);
  form.insert(form.end(), parameters.begin(), parameters.end());
  if (changesSomething) AccountForm::AddNumber(form);
}

bool MultiplayerWWW::IsAccepted(const HttpRequest& request) const {
  return request.Succeeded() && Str::Contains(request.Body(), successTag) &&
         (!changesSomething || Outbox::IsAnswer(request));
}

// The callbacks are taken out before they run, for they may cancel this very request.

void MultiplayerWWW::ReturnResult(const std::string& reply) {
  // Destroy comes first and the callback last, from a local, so no member is touched once the
  // caller's code has run.
  object->Destroy();
  if (const OnReply callback = std::exchange(returnCallback, nullptr)) callback(reply);
}

void MultiplayerWWW::ErrorCallback(MultiplayerWWWErrorCode error) {
  Log::Info("MultiplayerWWW: ErrorCallback {}", EnumName(error));
  object->Destroy();
  if (const OnError callback = std::exchange(errorCallback, nullptr)) callback(error);
}
