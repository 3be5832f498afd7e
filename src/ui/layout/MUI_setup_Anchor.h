#pragma once

#include "engine/Engine.h"

/// Keeps an object that was placed for a 4:3 screen at the same part of a wider one, and out of the
/// screen's unsafe border. When it moves, it broadcasts "ContentsChanged".
class MUI_setup_Anchor : public Component {
public:
  bool hideOnStart = true;

  void UpdatePos(bool fromChanged);

private:
  void OnCreated() override;
  void OnEnabled() override;
  void Update() override;
  /// Tells whether the screen differs from the one last noted.
  bool NoteScreen();

  Vec3 localPos;
  /// 1 on a 4:3 screen.
  float currRatio = 1;
  Rect currSafeArea;
  /// -1 at the left edge, 1 at the right one, else 0.
  int anchorX = 0;
  int counter = 0;
  bool delayUpdatePos = false;  ///< The screen has changed, and has yet to hold still.
};
