#pragma once

#include "../../Captain.h"
#include "missions/quests/SideQuestsManager.h"
#include "state/cargo/eCargo.h"

enum class eJob;

/// What a captain would miss, as it is when this is made.
struct Belongings {
  struct OwnShip {
    int uid = 0;
    std::string type, name;
    int crew = 0;
    std::array<int, kCargoKinds> hold{};
  };

  int area, gold, bases;
  eCargo dear, cheap;
  std::vector<int> grantedBases, towns, hiddenTowns;
  std::map<int, int> solvedQuests;  ///< The last of each line.
  std::vector<int> heardOf;         ///< The places at sea that his chart shows, until his next voyage.
  std::vector<OwnShip> ships;
  eJob job;
  int jobArea;
  const SideQuestsManager::Quest* quest;
  /// Each with its name.
  std::map<std::string_view, int> riches;
  std::array<int, kCargoKinds> goods{};  ///< In all holds and warehouses.
  std::string allButGold;                ///< His career, but for his purse and the minutes.
  /// Fights and storms take their toll of these, but no restart does.
  int hands = 0, planks = 0, canvas = 0, guns = 0;
  int skills = 0, fittings = 0;
  eParty home;         ///< Whose letter of marque he holds, or `freelancer`.
  int worth = 0;       ///< What it would all fetch here, skill points included.
  std::string market;  ///< All that sets the prices. Empty while the port is being left.

  Belongings();

  /// Throws PilotFailure if what one click in port has taken from him was for nothing, or if he could now sell out for
  /// more than before. Done again and again, that would be gold without end.
  void RequireFairDeal() const;
  /// What he has sold, spent and given up by his own hand since then is no loss.
  void Forgo();
  /// Throws PilotFailure if something has gone of which no window told him.
  void RequireKept(const Captain& captain) const;
  /// Of one who has not put to sea.
  void RequireKeptAshore(const Captain& captain) const;
  /// Throws PilotFailure unless he has it all, in the same port. Jobs and quests are not saved.
  void RequireRestored(const Captain& captain) const;

private:
  bool Has(const OwnShip& ship) const;
  void RequireProperty(const Belongings& now, const Captain& captain) const;
  void RequireShipsAndGoods(const Belongings& now, const Captain& captain) const;
};
