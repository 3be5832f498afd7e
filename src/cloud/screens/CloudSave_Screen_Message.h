#pragma once

#include "cloud/screens/CloudSave_Screen.h"

/// A question or a notice between two account screens.
class CloudSave_Screen_Message : public CloudSave_Screen {
public:
  Ref<Text> messageText;
  Ref<Object> textWarning;
  Ref<Object> buttonOK, buttonCancel, buttonClose;

  /// Offers OK and Cancel, or only Close. The callback comes after `backTo` is shown; either may be null.
  void Init(const std::string& text, bool okcancel, bool warning, CloudSave_Screen* backTo,
            std::function<void(bool)> callback);
  void OnClickOK() { Finish(true); }
  void OnClickClose() { Finish(true); }
  void OnClickCancel() { Finish(false); }

private:
  void Finish(bool result);

  Ref<CloudSave_Screen> backToScreen;
  std::function<void(bool)> resultCallback;
};
