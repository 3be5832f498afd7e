#pragma once

#include "Drifter.h"

/// What he does in a port before he sails on, through its real windows.
class Errands {
public:
  explicit Errands(Drifter& captain) : captain(captain) {}

  /// A `frugal` captain pays for everything himself.
  void Run(bool frugal);
  /// Stays in port with gold for anything.
  void Haggle(int clicks);

private:
  /// The calendar brings that too seldom.
  void BesiegeBase();
  void AskForWork();
  void SeeGiver();
  void WaitAshore();
  void LookInAtDice();
  void LookInAtMultiplayer();
  void SendShipAway();
  /// Buys, sells, builds, signs on, pays off: whatever the windows of the port let him do.
  void DoBusiness(int clicks);

  Drifter& captain;
};
