#pragma once

#include "engine/Engine.h"

/// A patch of colour on the repaint screen. A sibling named "Selection", if it has one, marks the colour in use.
class Ship_UI_Repaint_Color : public Component {
public:
  Color GetColor() const { return color; }
  void SetColor(Color shown);
  /// Colours that a save could not tell apart count as the same.
  void UpdateSelected(Color inUse);

private:
  Color color = kWhite;
};
