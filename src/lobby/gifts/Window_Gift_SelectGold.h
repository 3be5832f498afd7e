#pragma once

#include "engine/Engine.h"

class MUI_InputText;
class MUI_Slider;
class Window_GiftGiver;

/// Asks how much gold to give, with a field and a slider that follow each other.
class Window_Gift_SelectGold : public Component {
public:
  Ref<MUI_InputText> inputValue;
  Ref<MUI_Slider> sliderValue;
  Ref<Window_GiftGiver> windowGiftGiver;

  void OnShowGiftGiverWindow();

private:
  void OnEnabled() override;
  void Update() override { FollowField(); }

  void FollowSlider();
  void FollowField();
  void ShowAmount();

  /// Exact, where the slider's float is not.
  int amount = 0;
  std::string prevInputValue;
};
