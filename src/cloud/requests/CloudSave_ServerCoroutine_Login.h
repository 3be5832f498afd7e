#pragma once

#include "cloud/requests/AccountReply.h"
#include "cloud/requests/CloudSave_ServerCoroutine.h"

/// Logs in or registers, and fills the session from the reply, all but its e-mail and password.
/// A login that is given the local save asks for the cloud save too.
class CloudSave_ServerCoroutine_Login : public CloudSave_ServerCoroutine {
public:
  static inline bool firstLogin = true;

  bool registering = false;
  std::string email;
  std::string password;
  bool newsletter = false;
  std::string localSaveToCompare;

  bool GetLoadSaveResult() const { return loadedSave.has_value(); }
  std::string GetLoadedSave() const { return loadedSave.value_or(""); }
  /// Done on success; call it again if the session has been cleared since.
  void FillSession() const;

private:
  bool CanSend() const override { return !email.empty() && !password.empty(); }
  HttpFields BuildForm() override;
  std::string_view SuccessMarker() const override { return "<LOGIN_OK>"; }
  bool Accept(const AccountReply& received) override;
  bool ChangesSomething() const override { return registering; }

  bool AsksForSave() const { return !registering && !localSaveToCompare.empty(); }
  std::optional<std::string> ReadSave() const;

  AccountReply reply;
  std::optional<std::string> loadedSave;
};
