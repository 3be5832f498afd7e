#pragma once

#include "engine/Engine.h"

class Manifest;

/// The controller of the multiplayer menu.
class MultiplayerSession : public Component {
public:
  static inline Ref<MultiplayerSession> instance;
  static inline bool isComingBackFromMultiplayerMission = false;

  static void SetIsComingBackFromMultiplayerMission() { isComingBackFromMultiplayerMission = true; }
  /// The tier by which a ship type is matched against others.
  static int GetSessionTier(int id);
  static bool IsCivilTier(int id);
  static constexpr int civilTierOffset = 10;

  // The choice of a ship, and the shop.
  bool IsShipSelected(int id, int localIndex) const;
  void SetSelectedShip(bool selected, const std::shared_ptr<Manifest>& m, int idx);
  bool CanShipBeSelectedToMultiplayer() const { return true; }
  int GetSelectedShipsCount() const { return 1; }
  int GetMaxSelectShipsCount() const { return 1; }
  std::shared_ptr<Manifest> GetSelectedShipManifestForShop() const;
  void OnBackFromSelectShipsScreen();
  void OnBackFromCargoShop();
};
