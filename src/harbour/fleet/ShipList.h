// What the fleet list and the fleet's orders share: a scrolling list with a line for each ship.
#pragma once

#include "state/fleet/Manifest.h"

class Ship_HP_bar;

/// A screen whose lines are copies of a hidden one, and exist only while it is shown.
class ShipList : public Component {
public:
  float height = 1;  ///< From one line to the next.
  Ref<Object> linePrefab;

protected:
  void OnDisabled() override;
  Object* AddLine();
  void ClearLines();

  std::vector<Ref<Object>> line;
};

/// A line of such a list. That of the selected ship is the brightest.
class ShipListLine : public Component {
public:
  Ref<Renderer> bkg;
  Ref<Ship_HP_bar> shipHP;

  const ManifestPtr& GetManifest() const { return m; }
  /// Selects the line's ship.
  void Center();

protected:
  void Update() override;
  void SetManifest(ManifestPtr item);

  ManifestPtr m;
};
