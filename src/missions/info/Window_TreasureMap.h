#pragma once

#include "engine/Engine.h"

class Ship_UI_Payment;

/// The treasure map in hand, or that of the active quest: how far from which town the island lies, and on what bearing.
class Window_TreasureMap : public Component {
public:
  Ref<Text> mapText;
  Ref<Object> buttonShowOnMap;
  /// While the crew waits for its pay the chart stays closed.
  Ref<Ship_UI_Payment> paymentUI;

  void OnShowOnMap();

  /// Degrees anticlockwise from north.
  static float GetDir(float y, float x);
  /// The nearest of the eight points of the compass; both positions are on the chart.
  static std::string GetDirString(Vec3 town, Vec3 island);

private:
  void OnEnabled() override;
};
