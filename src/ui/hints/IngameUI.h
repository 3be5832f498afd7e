#pragma once

#include "engine/Engine.h"

/// Marks the root of the HUD, which full-screen windows hide while they are open.
class IngameUI : public Component {
public:
  static inline Ref<Object> go;

  static bool IsVisible() { return go && go->IsActiveSelf(); }
  static void Hide() { SetActive(go, false); }
  static void Show() { SetActive(go, true); }
  static Object* GetWindow() { return go; }

private:
  void OnCreated() override { go = object; }
};
