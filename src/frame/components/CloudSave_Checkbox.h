#pragma once

#include "engine/Engine.h"

/// The general checkbox, for a state that is not a stored option. A click flips it and calls
/// `functionToCall` with the checkbox itself (`callbackWithObject`), else with
/// `functionCallParam`, else with the new state.
class CloudSave_Checkbox : public Component {
public:
  bool isCheckedVal = false;
  Ref<Object> objectToCall;
  std::string functionToCall;
  std::string functionCallParam;
  std::shared_ptr<Material> materialOff;
  std::shared_ptr<Material> materialOn;  ///< The renderer's own, unless given.
  bool callbackWithObject = false;
  std::string customParamStr;

  void Start() override;
  void Click();

  bool isChecked() const { return isCheckedVal; }
  /// Changes the state without the callback.
  void SetChecked(bool checked);
  void SetCallbackWithObject(bool on) { callbackWithObject = on; }
  void SetCustomParam(std::string param) { customParamStr = std::move(param); }
  const std::string& GetCustomParam() const { return customParamStr; }

private:
  void Repaint();
};
