#include "cloud/requests/CloudSave_ServerCoroutine.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountForm.h"
#include "cloud/requests/AccountReply.h"

namespace {

/// A refusal is shown in one line. What is longer is somebody else's web page, or nonsense.
constexpr size_t kLongestRefusal = 256;

}  // namespace

Task CloudSave_ServerCoroutine::Run() {
  // The task is the owner's, and may outlive this request.
  const Ref<CloudSave_ServerCoroutine> alive = this;
  CallOnStart();
  if (CanSend()) {
    transfer = AccountForm::Post(BuildForm());
    InfoMessage("tCloudInformationSend", false);
    do {
      co_await NextFrame();
      if (!alive || !transfer) co_return;
    } while (!transfer->IsDone());
    Judge(*transfer);
    transfer.reset();
  }
  CallOnEnd();
}

void CloudSave_ServerCoroutine::Destroy() {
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

void CloudSave_ServerCoroutine::Judge(const HttpRequest& finished) {
  if (CloudSave_Debug::debugLog) Log::Info("{}", finished.Body());
  if (!finished.Succeeded()) {
    Log::Warning("The account server cannot be reached: {}", finished.Error());
    return InfoMessage("tCloudServerCantBeReached", true);
  }
  const AccountReply reply(finished.Body());
  if (reply.Has(SuccessMarker())) {
    result = Accept(reply);
  } else if (reply.Tags().size() > kLongestRefusal) {
    Log::Warning("The account server's reply makes no sense");
    InfoMessage("tCloudServerCantBeReached", true);
  } else {
    Log::Warning("The account server refused: {}", reply.Tags());
    InfoMessage(reply.Tags(), true);
  }
}
