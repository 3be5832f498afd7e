#pragma once

#include "engine/Engine.h"

/// A small window whose texts, buttons and picture are filled by index. Other indices are ignored.
class MUI_DialogWindow : public Component {
public:
  std::vector<Ref<Text>> textMesh;
  std::vector<Ref<Object>> button;
  Ref<Object> picture;

  void SetText(int index, const std::string& text);
  void SetText0(const std::string& text) { SetText(0, text); }
  void SetText1(const std::string& text) { SetText(1, text); }
  void SetText2(const std::string& text) { SetText(2, text); }
  void SetText3(const std::string& text) { SetText(3, text); }
  void ShowButton(int index) { SetButtonActive(index, true); }
  void HideButton(int index) { SetButtonActive(index, false); }
  void SetPictureMaterial(const std::shared_ptr<Material>& material);

private:
  void SetButtonActive(int index, bool on);
};
