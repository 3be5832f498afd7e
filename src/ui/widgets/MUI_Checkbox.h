#pragma once

#include "engine/Engine.h"
#include "ui/settings/MUI_data.h"

/// A checkbox bound to a setting. It does not save: its window does, on closing.
class MUI_Checkbox : public Component {
public:
  eCheck stateNum = eCheck::soundInterface;
  /// Takes precedence unless it is `none`.
  eCheckNotSaved stateNumNS = eCheckNotSaved::none;
  /// Told the new state after a click.
  Ref<Object> objectToCall;
  std::string functionToCall;
  std::shared_ptr<Material> materialOff;
  /// The object's own material when not set.
  std::shared_ptr<Material> materialOn;

  void Click();
  /// Shows the setting's present state.
  void changeMaterial();
  bool IsOn() const;

  void Verify() const override;

private:
  void Start() override;
  void OnEnabled() override;
};
