#pragma once

#include "state/fleet/Manifest.h"

/// Signs on sailors for the selected ship, or pays them off. Each port has only so many to offer, and word gets about
/// of a captain who puts men ashore.
class Window_Crew : public Component {
public:
  // The market, which belongs to the visit.
  static int& area;
  static int& crew;
  static int& hirePrice;

  Ref<Text> shipName, text, textCrew, textMin;
  /// The captions of hiring 1, 10 and 100, then of dismissing as many.
  std::array<Ref<Text>, 6> textB;

  static void UpdateCrew();
  /// A negative number dismisses.
  void AddCrew(int i);

private:
  void OnEnabled() override;
  void OnDisabled() override;
  void UpdateTextStart();
  void UpdateText();
  int Room() const;

  ManifestPtr ship;
  int sum = 0;  ///< Hired less dismissed, since the window was shown.
};
