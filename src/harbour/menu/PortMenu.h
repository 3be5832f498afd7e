// The bar along the foot of the screen in port, and the trays that open above it.
#pragma once

#include "engine/Engine.h"

/// A row of buttons on an oak rail. It closes ranks around the buttons that are of no use here and now.
class PortMenuRow : public Component {
public:
  Ref<Object> entries;  ///< Its children are the buttons.
  Ref<Object> guests;   ///< So are these, which come and go from day to day: at the end they move no other button.
  Ref<Object> rail;
  float pitch = 1.85f;

  std::vector<Object*> ShownEntries() const;
  /// How far its middle may lie from that of the screen.
  float Reach() const;
  /// A click on a button of a tray puts the tray away.
  void OnEntryClicked();

private:
  void LateUpdate() override;
  float Width() const;

  int shownCount = 0;
};

/// A button of the bar that opens a tray of further buttons. A closed tray waits below the screen instead of being
/// switched off, so that its buttons go on checking their conditions and answering their keys.
class PortMenuGroup : public Component {
public:
  Ref<Object> button;
  Ref<PortMenuRow> tray;
  Ref<Object> whileOpen;
  /// Shown while a button in the closed tray shows a child whose name ends in "Marker".
  Ref<Object> marker;

  void Toggle() { SetOpen(!open); }
  void Close() { SetOpen(false); }
  bool IsEmpty() const { return tray->ShownEntries().empty(); }

private:
  void OnEnabled() override { Close(); }
  void Update() override;
  void SetOpen(bool on);

  bool open = false;
};
