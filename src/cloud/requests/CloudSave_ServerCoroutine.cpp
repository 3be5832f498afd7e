#include "cloud/requests/CloudSave_ServerCoroutine.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountForm.h"
#include "cloud/requests/AccountReply.h"

namespace {

/// A refusal is shown in one line. What is longer is somebody else's web page, or nonsense.
constexpr size_t kLongestRefusal = 256;
/// Before a change is asked for again: at first, and at most.
constexpr float kFirstPauseSeconds = 1, kLongestPauseSeconds = 60;

}  // namespace

Task CloudSave_ServerCoroutine::Run() {
  // The task may be the owner's, and outlive this request.
  const Ref<CloudSave_ServerCoroutine> alive = this;
  CallOnStart();
  if (CanSend()) {
    HttpFields form = BuildForm();
    if (ChangesSomething()) {
      AccountForm::AddNumber(form);
      object->KeepAcrossScenes();
    }
    InfoMessage("tCloudInformationSend", false);
    for (float pause = kFirstPauseSeconds;; pause = std::min(2 * pause, kLongestPauseSeconds)) {
      transfer = AccountForm::Post(form);
      do {
        co_await NextFrame();
        if (!alive || !transfer) co_return;
      } while (!transfer->IsDone());
      finished = Judge(*transfer) || !ChangesSomething();
      transfer.reset();
      if (finished) break;
      CallOnEnd();
      co_await RealSeconds(pause);
      if (!alive) co_return;
      if (IsObsolete()) break;
    }
    AccountForm::SetAnswered(form);
  }
  finished = true;
  if (!unheard) co_return CallOnEnd();
  if (result) SucceedUnheard();
  object->Destroy();
}

void CloudSave_ServerCoroutine::Destroy() {
  callback = nullptr;
  unheard = true;
  if (ChangesSomething() && !finished) return;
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

bool CloudSave_ServerCoroutine::Judge(const HttpRequest& ended) {
  if (CloudSave_Debug::debugLog) Log::Info("{}", ended.Body());
  const AccountReply reply(ended.Body());
  if (!ended.Succeeded()) {
    Log::Warning("The account server cannot be reached: {}", ended.Error());
  } else if (reply.Has(SuccessMarker())) {
    result = Accept(reply);
    return true;
  } else if (reply.Tags().size() > kLongestRefusal) {
    Log::Warning("The account server's reply makes no sense");
  } else {
    Log::Warning("The account server refused: {}", reply.Tags());
    InfoMessage(reply.Tags(), true);
    return !reply.Has("ServerFault");
  }
  InfoMessage(AccountForm::ExplainSilence(ended), true);
  return false;
}
