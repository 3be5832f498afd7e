/*
 * Shows a text with either OK and Cancel or a single Close, and reports the answer through a
 * callback. Init has to set the text, buttons, target and callback for each use, since Finish
 * leaves them as they were.
 */
#include "cloud/screens/CloudSave_Screen_Message.h"

#include "cloud/save/CloudSave_Controller.h"
#include "engine/render/Text.h"
#include "ui/UI.h"

COMPONENT(CloudSave_Screen_Message, BASE(CloudSave_Screen),
          FIELDS(messageText, textWarning, buttonOK, buttonCancel, buttonClose),
          MESSAGES(OnClickOK, OnClickClose, OnClickCancel));

void CloudSave_Screen_Message::Init(const std::string& text, bool okcancel, bool warning, CloudSave_Screen* backTo,
                                    std::function<void(bool)> callback) {
  UI::SetText(messageText, text);
  backToScreen = backTo;
  resultCallback = std::move(callback);
  SetActive(buttonOK, okcancel);
  SetActive(buttonCancel, okcancel);
  SetActive(buttonClose, !okcancel);
  SetActive(textWarning, warning);
}

void CloudSave_Screen_Message::Finish(bool result) {
  // A copy, for the callback may open this screen again.
  const std::function<void(bool)> callback = resultCallback;
  // Shown before the callback runs, so that a screen opened by the callback is not replaced by
  // this one.
  Controller().ShowScreen(backToScreen);
  if (callback) callback(result);
}
