#pragma once

#include <memory>

/// Moves the bodies. Those with solid colliders go through Bullet's solver, together with whatever
/// stands near them; the others just fly.
class Solids {
public:
  Solids();
  ~Solids();

  void Move(float seconds);
  /// Calls the contact hooks for the last move.
  void ReportContacts();

private:
  class World;
  std::unique_ptr<World> world;
};
