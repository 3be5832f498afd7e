#pragma once

#include "engine/Engine.h"

class CloudSave_Checkbox;

/// The two frame rates that suit the display, and the pair of checkboxes that chooses between them.
class FPSSetup : public Component {
public:
  static inline int valLimited = 30;
  static inline int valHigh = 60;

  Ref<CloudSave_Checkbox> checkboxLimited;
  Ref<CloudSave_Checkbox> checkboxHigh;
  Ref<Text> textLimited;
  Ref<Text> textHigh;

  static void Init();
  static void UpdateFramerate();

  void OnEnabled() override;
  void OnClickLimited();
  void OnClickHigh();

private:
  void Choose(bool high);
  void ShowChoice();
};
