#pragma once

#include "cloud/screens/CloudSave_Screen.h"

/// Trades a code for a product, which is handed over in the next port.
class CloudSave_Screen_RedeemCode : public CloudSave_Screen {
public:
  Ref<MUI_InputText> codeField;
  Ref<Object> messageWnd;
  Ref<Text> messageText;

  void OnClickRedeemCode();
  void OnClickBack();
  void ShowReward(const std::string& sku);

private:
  void OnActivated() override;
};
