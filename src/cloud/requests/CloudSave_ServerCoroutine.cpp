/*
 * Carries one request from start to end: it builds the form, posts it, looks once a frame whether
 * the transfer is done, judges the reply and tells the owner through the callback. Subclasses
 * supply the form, the marker of success and the handling of the data. The waiting task depends on
 * `transfer`, so `Destroy` ends it by clearing that.
 */
#include "cloud/requests/CloudSave_ServerCoroutine.h"

#include <utility>

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountForm.h"
#include "cloud/requests/AccountReply.h"

namespace {

/// A refusal is shown in one line. What is longer is somebody else's web page, or nonsense.
constexpr size_t kLongestRefusal = 256;

}  // namespace

Task CloudSave_ServerCoroutine::Run() {
  // The task may be the owner's, and outlive this request.
  const Ref<CloudSave_ServerCoroutine> alive = this;
  CallOnStart();
  if (CanSend()) {
    HttpFields form = BuildForm();
    if (ChangesSomething()) AccountForm::AddNumber(form);
    InfoMessage("tCloudInformationSend", false);
    transfer = AccountForm::Post(form);
    do {
      co_await NextFrame();
      // Both can change during the wait: the component may be gone, or `Destroy` may have cleared
      // the transfer. Leaving here skips `CallOnEnd` too.
      if (!alive || !transfer) co_return;
    } while (!transfer->IsDone());
    // Taken out first, for what a reply changes may end this very request.
    const HttpRequest ended = *std::exchange(transfer, std::nullopt);
    if (ChangesSomething()) AccountForm::SetAnswered(form, ended);
    Judge(ended);
  }
  // Also reached when `CanSend` fails; the result is then still false. Nothing may follow, because
  // the owner usually destroys this request in the callback.
  CallOnEnd();
}

void CloudSave_ServerCoroutine::Destroy() {
  callback = nullptr;
  transfer.reset();
  isRunning = false;
  object->Destroy();
}

void CloudSave_ServerCoroutine::InfoMessage(const std::string& strMsg, bool warning) const {
  if (callback) callback->InfoMessage(strMsg, warning);
}

bool CloudSave_ServerCoroutine::CanSend() const { return CloudSave_UserSession::IsLoggedIn(); }

void CloudSave_ServerCoroutine::CallOnStart() {
  isRunning = true;
  if (callback) callback->OnStartCoroutine(this);
}

void CloudSave_ServerCoroutine::CallOnEnd() {
  isRunning = false;
  if (callback) callback->OnEndCoroutine(this);
}

// A short refusal is shown as the server worded it. A failed transfer and an overlong reply share
// the explanation at the end.
void CloudSave_ServerCoroutine::Judge(const HttpRequest& ended) {
  if (CloudSave_Debug::debugLog) Log::Info("{}", ended.Body());
  const AccountReply reply(ended.Body());
  if (!ended.Succeeded()) {
    Log::Warning("The account server cannot be reached: {}", ended.Error());
  } else if (reply.Has(SuccessMarker())) {
    result = Accept(reply);
    return;
  } else if (reply.Tags().size() > kLongestRefusal) {
    Log::Warning("The account server's reply makes no sense");
  } else {
    Log::Warning("The account server refused: {}", reply.Tags());
    refused = reply.Has("tCloudErrorWrongLogin");
    return InfoMessage(reply.Tags(), true);
  }
  InfoMessage(AccountForm::ExplainSilence(ended), true);
}
