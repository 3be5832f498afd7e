#pragma once

#include "cloud/screens/CloudSave_Screen.h"

/// Deletes the account of a player who types its password.
class CloudSave_Screen_DeleteAccount : public CloudSave_Screen {
public:
  Ref<MUI_InputText> passwordField;

  void OnClickDelete();
  void OnClickBack();

private:
};
