#pragma once

#include "engine/Engine.h"
#include "state/factions/eParty.h"

class Ship;

/// A flag on a ship, a town or a base. It shows its owner's colours and streams with the wind;
/// a ship's flag frays along with the sails.
class Flag : public Component {
public:
  /// Set it after the player's flag or home nation has changed.
  static inline bool updateFlags = false;

  bool changeMaterial = true;   ///< On the player's ships it is the player's own flag.
  bool changeMaterial2 = true;  ///< Without `changeMaterial`: on the player's ships it is the home nation's.
  bool town = false;
  bool townOpenWorld = false;
  bool isBase = false;

  /// From 0, whole, to 3, in rags.
  static int WearStage(float sailCondition);

private:
  void OnCreated() override;
  void OnEnabled() override;
  void Start() override;
  void Update() override;
  Task UpdateFlags();

  void TurnWithWind();
  void FollowShip();
  eParty PartyOfPlace() const;
  eParty PartyShownFor(eParty owner) const;
  void Hoist(eParty colours);
  void ShowWear();

  Ref<Ship> ship;
  Ref<Renderer> r;
  int counter = 0;
  eParty party = eParty::num;
  int lastState = -1;
};

/// The flag of the player's home nation, on a screen.
class FlagHomeParty : public Component {
  void OnEnabled() override;
};

/// The player's own flag, on a screen.
class FlagInMenu : public Component {
  void OnEnabled() override;
};
