#pragma once

#include <string>

class CloudSave_ServerCoroutine;

/// The owner of an account request. A message is a text key or a server's reply.
class CloudSave_CoroutineCallback {
public:
  virtual void OnStartCoroutine(CloudSave_ServerCoroutine* request) = 0;
  /// The request's result can be read now.
  virtual void OnEndCoroutine(CloudSave_ServerCoroutine* request) = 0;
  virtual void InfoMessage(const std::string& strMsg, bool warning) = 0;

protected:
  ~CloudSave_CoroutineCallback() = default;
};
