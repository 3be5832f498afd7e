#pragma once

#include "cloud/requests/CloudSave_CoroutineCallback.h"
#include "engine/Engine.h"
#include "engine/services/HttpRequest.h"

class AccountReply;

struct CloudSave_Debug {
  /// Logs whole replies and uploaded saves.
  static inline bool debugLog = false;
};

/// One action on the account server, on an object of its own. Its owner makes it, sets its parameters,
/// starts it, and destroys it once `OnEndCoroutine` has come. It is sent once, and has no time-out.
class CloudSave_ServerCoroutine : public Component {
public:
  /// The callback may be null.
  template <class Request>
  static Request* Instantiate(CloudSave_CoroutineCallback* callback, bool dontDestroyOnLoad = false) {
    Request* request = Object::Create("AccountRequest")->Add<Request>();
    request->callback = callback;
    if (dontDestroyOnLoad) request->object->KeepAcrossScenes();
    return request;
  }

  void Begin() { StartTask(Run()); }
  Task Run();
  bool IsRunning() const { return isRunning; }
  bool GetResult() const { return result; }
  /// The server answered that the e-mail or the password is wrong.
  bool WasRefused() const { return refused; }
  /// Abandons a running request: its reply changes nothing, and no callback follows.
  void Destroy();

protected:
  void InfoMessage(const std::string& strMsg, bool warning) const;
  virtual void Judge(const HttpRequest& ended);

private:
  /// When this fails, the request ends at once and in silence. Most need a login.
  virtual bool CanSend() const;
  virtual HttpFields BuildForm() = 0;
  virtual std::string_view SuccessMarker() const { return "<OK>"; }
  /// Takes the data of a reply that bears the marker; false when they are unusable.
  virtual bool Accept(const AccountReply&) { return true; }
  virtual bool ChangesSomething() const { return false; }

  void CallOnStart();
  void CallOnEnd();

  CloudSave_CoroutineCallback* callback = nullptr;
  std::optional<HttpRequest> transfer;
  bool isRunning = false;
  bool result = false;
  bool refused = false;
};
