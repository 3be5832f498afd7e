#pragma once

#include "Fights.h"

enum class eParty;

/// How he gets from one place to another, which must be the one he wanted, or a fight on the way.
class Voyages {
public:
  Voyages(Drifter& captain, Restarts& restarts, Fights& fights)
      : captain(captain), restarts(restarts), fights(fights) {}

  void ByChart();
  void ByOpenSea();

private:
  struct Way {
    int area;
    eParty owner;
    const char* button;
  };

  /// By the open chart.
  Way Depart(Belongings& before);
  void TakeLeave();
  Way ChooseWay();
  /// In port he has the chart open again before he has heard any news.
  bool HurriesOn();
  void DigUpTreasure(const Belongings& before);
  void LeaveTreasure(const Belongings& before);
  void OpenChart();
  /// Whatever he has spent, sold and paid off, one ship can always put to sea.
  void ReadyOneShip();
  /// After a voyage there.
  void RequireCompany(int area);

  Drifter& captain;
  Restarts& restarts;
  Fights& fights;
  int fleetLimit = 0;  ///< Prizes may go home with him.
};
