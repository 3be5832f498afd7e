// The small requests to the account server. Their public fields are their parameters.
#pragma once

#include "cloud/requests/CloudSave_ServerCoroutine.h"
#include "cloud/requests/Outbox.h"

class CloudSave_ServerCoroutine_LoadGameSave : public CloudSave_ServerCoroutine {
public:
  const std::string& GetResultLoadedSave() const { return loadedSave; }

private:
  HttpFields BuildForm() override;
  std::string_view SuccessMarker() const override { return "<SAVE_DATA>"; }
  bool Accept(const AccountReply& reply) override;

  std::string loadedSave;
};

/// Replaces the cloud save that this session knows, and is refused if the server holds another by now.
class CloudSave_ServerCoroutine_StoreGameSave : public CloudSave_ServerCoroutine {
public:
  std::string saveGame;
  /// The player has given up the career that this session knows.
  bool isDeletion = false;

  bool WasOvertaken() const { return overtaken; }

private:
  void Judge(const HttpRequest& ended) override;
  HttpFields BuildForm() override;
  std::string_view SuccessMarker() const override { return "<SAVE_OK>"; }

  bool overtaken = false;
};

/// Asks whether the local save is free to go to another account here. It is if the account that it belongs to is
/// another server's, or deleted.
class CloudSave_ServerCoroutine_GetCareerOwner : public CloudSave_ServerCoroutine {
private:
  bool CanSend() const override { return true; }
  HttpFields BuildForm() override;
  bool Accept(const AccountReply& reply) override;
};

class CloudSave_ServerCoroutine_ChangePassword : public CloudSave_ServerCoroutine {
public:
  std::string oldPassword;
  std::string newPassword;

private:
  bool CanSend() const override;
  HttpFields BuildForm() override;
  std::string_view SuccessMarker() const override { return "<CHANGE_OK>"; }
  bool ChangesSomething() const override { return true; }
  void Judge(const HttpRequest& ended) override;
  bool Accept(const AccountReply& reply) override;

  /// Earlier new passwords without an answer.
  std::string unanswered;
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

/// A change that the `Outbox` asks for again until there is an answer.
class CloudSave_ServerCoroutine_Errand : public CloudSave_ServerCoroutine {
protected:
  HttpFields Keep(const std::string& action, const HttpFields& fields);

private:
  void Judge(const HttpRequest& ended) override;

  Errand errand;
};

class CloudSave_ServerCoroutine_SetNewsletter : public CloudSave_ServerCoroutine_Errand {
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
  bool ChangesSomething() const override { return true; }
  bool Accept(const AccountReply& reply) override;
};

class CloudSave_ServerCoroutine_RedeemCode : public CloudSave_ServerCoroutine_Errand {
public:
  std::string code;

private:
  HttpFields BuildForm() override;
};
