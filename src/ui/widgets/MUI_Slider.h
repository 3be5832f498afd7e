#pragma once

#include "engine/Engine.h"
#include "ui/settings/MUI_data.h"

/// What the two sliders share. The component sits on the track, whose local axis runs from -0.5 to 0.5,
/// and edits either a setting or a value of its own.
class MUI_SliderBase : public Component {
public:
  /// The handle.
  Ref<Object> square;
  /// Optional: a unit quad under the track that is stretched from its start to the handle.
  Ref<Object> fill;
  eSlider val = eSlider::tmp;
  /// The part of the track that the handle takes up.
  float margin = 0.2f;
  bool isCustom = false;
  float customVal = 0;

  /// Unbinds the slider from its setting. Does not clamp, and calls no callback.
  void SetCustomVal(float value);
  float GetCustomVal() const { return customVal; }
  /// The custom value or the setting, whichever it shows.
  float Value() const;
  void UpdateSquarePos();

  void Down() { FollowPointer(); }
  void Click() { FollowPointer(); }
  void MoveSlider() { FollowPointer(); }

protected:
  explicit MUI_SliderBase(int axis) : axis(axis) {}
  virtual void ReportChange(float oldValue, float newValue) = 0;

private:
  void OnEnabled() override;
  void FollowPointer();

  const int axis;
};

class MUI_Slider : public MUI_SliderBase {
public:
  using Callback = std::function<void(MUI_Slider* slider, float oldValue, float newValue)>;

  /// Called on every step of the pointer, even when the value stays the same.
  Callback valChangedCallback;

  MUI_Slider() : MUI_SliderBase(0) {}
  /// Only for a slider bound to a setting.
  void SetVal(float value, bool callback);
  void SetValChangedCallback(Callback callback) { valChangedCallback = std::move(callback); }

private:
  void ReportChange(float oldValue, float newValue) override;
};

class MUI_SliderVertical : public MUI_SliderBase {
public:
  using Callback = std::function<void(MUI_SliderVertical* slider, float oldValue, float newValue)>;

  Callback valChangedCallback;

  MUI_SliderVertical() : MUI_SliderBase(1) {}
  void SetValChangedCallback(Callback callback) { valChangedCallback = std::move(callback); }

private:
  void ReportChange(float oldValue, float newValue) override;
};
