#pragma once

#include "harbour/fleet/ShipList.h"

/// One ship's orders. They are ignored in a match that has not given the start, and once she has sunk.
class Ship_UI_AI_ShipLine : public ShipListLine {
public:
  /// Name, type, crew, guns and load.
  std::array<Ref<Text>, 5> text;
  /// The marks for staying, escaping, attacking and following.
  std::array<Ref<Object>, 4> button;
  /// The four kinds of shot, then double shot.
  std::array<Ref<Object>, 5> ammoButton;

  void Init(ManifestPtr mi);
  /// Takes an eAI.
  void SetAIType(int type);
  /// Takes an eCargo, or a negative number for double shot.
  void SetAmmo(int type);

private:
  bool TakesOrders() const;
  void UpdateText();
};
