// The small requests to the account server. Their public fields are their parameters.
#pragma once

#include "cloud/requests/CloudSave_ServerCoroutine.h"

class CloudSave_ServerCoroutine_LoadGameSave : public CloudSave_ServerCoroutine {
public:
  const std::string& GetResultLoadedSave() const { return loadedSave; }

private:
  HttpFields BuildForm() override;
  std::string_view SuccessMarker() const override { return "<SAVE_DATA>"; }
  bool Accept(const AccountReply& reply) override;

  std::string loadedSave;
};

class CloudSave_ServerCoroutine_StoreGameSave : public CloudSave_ServerCoroutine {
public:
  std::string saveGame;

private:
  HttpFields BuildForm() override;
  std::string_view SuccessMarker() const override { return "<SAVE_OK>"; }
};

class CloudSave_ServerCoroutine_ChangePassword : public CloudSave_ServerCoroutine {
public:
  std::string oldPassword;
  std::string newPassword;

private:
  bool CanSend() const override;
  HttpFields BuildForm() override;
  std::string_view SuccessMarker() const override { return "<CHANGE_OK>"; }
};

/// The one request that needs no password.
class CloudSave_ServerCoroutine_SendResetPassword : public CloudSave_ServerCoroutine {
public:
  std::string email;

private:
  bool CanSend() const override { return !email.empty(); }
  HttpFields BuildForm() override;
  std::string_view SuccessMarker() const override { return "<SEND_RESETPASSWORD_OK>"; }
};

class CloudSave_ServerCoroutine_SetNewsletter : public CloudSave_ServerCoroutine {
public:
  bool consent = false;

private:
  HttpFields BuildForm() override;
};

class CloudSave_ServerCoroutine_DeleteAccount : public CloudSave_ServerCoroutine {
public:
  /// As typed to confirm the deletion.
  std::string password;

private:
  HttpFields BuildForm() override;
};

class CloudSave_ServerCoroutine_RedeemCode : public CloudSave_ServerCoroutine {
public:
  std::string code;

  /// The product that the code grants.
  const std::string& GetResultSku() const { return resultSku; }

private:
  HttpFields BuildForm() override;
  bool Accept(const AccountReply& reply) override;

  std::string resultSku;
};
