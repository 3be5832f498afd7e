#pragma once

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Text.h"
#include "support/EngineTest.h"
#include "ui/input/MUI_Input.h"
#include "ui/settings/MUI_data.h"

/// A screen made of the widget kit, and a hand on its mouse and keyboard.
class UiTest : public EngineTest {
protected:
  /// Puts the widgets in the middle of the screen and lets them settle.
  void Show(const std::string& widgets) {
    MUI_data::Init();
    camera = Build(R"(<Use template="ui/Camera"><Use template="ui/Screen">)" + widgets + "</Use></Use>");
    RunFrames(3);
  }
  Object* Named(std::string_view name) { return camera->Find("~" + std::string(name)); }
  const std::string& TextOf(std::string_view name) { return Named(name)->Require<Text>().text; }
  /// In pixels; the offset is in UI units.
  Vec2 PointOf(std::string_view name, Vec2 offset = {}) {
    return MUI_Input::pCamera->WorldToScreen(Named(name)->Position() + Vec3(offset * MUI_data::scale, 0));
  }

  void MoveTo(Vec2 point) {
    Input::PostPointer(point);
    RunFrames();
  }
  void PressAt(Vec2 point) {
    Input::PostPointer(point);
    SetKey(Key::Mouse0, true);
  }
  void Release() { SetKey(Key::Mouse0, false); }
  void Click(std::string_view name, Vec2 offset = {}) {
    PressAt(PointOf(name, offset));
    Release();
  }
  void Tap(Key key) {
    SetKey(key, true);
    SetKey(key, false);
  }
  void Type(const std::string& text) {
    Input::PostText(text);
    RunFrames();
  }

  Ref<Object> camera;

private:
  void SetKey(Key key, bool down) {
    Input::PostKey(key, down);
    RunFrames();
  }
};
