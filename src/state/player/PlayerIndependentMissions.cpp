// Ships that trade or plunder on their own. They pay, come home or are lost whenever the player arrives in a port.
#include "frame/config/GameConfig.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/factions/Reputation.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

// Runs the missions of ships that sail without the player, from sending them out to their pay,
// loss or return. SendShipToIndependentMission adds a record to shipsOnIndependentMission and
// moves the ship to a special area; ReturnShipFromIndependentMission only sets the day of her
// return. Nothing else happens until StepShipsOnIndependentMissions runs in a base or town, where
// a Report goes through the records, settles what is due and gathers the news. Ranges for pay,
// risk and duration come from GameConfig and are drawn at random when needed.
constexpr float kDaysPerWeek = 7;
constexpr size_t kLinesPerReport = 6;

// A ship is safe for her first two pay periods; after fifteen the risk has doubled, and it grows by 150 % at most.
constexpr int kSafePeriods = 2;
constexpr int kPeriodsToDoubleRisk = 15;
constexpr float kMostExtraRisk = 1.5f;

// Depends on the three kinds being consecutive in the enum. TuningKey also uses the value as an
// index into its names, so a new kind needs a change in both places.
bool IsKnown(eIndependentMissionType type) {
  return type >= eIndependentMissionType::safeTrade && type <= eIndependentMissionType::piracy;
}

/// Such as "indepMissPiracy_ReturnDaysMax". An unknown type has the minima of safe trade.
std::string TuningKey(eIndependentMissionType type, std::string_view value, bool max) {
  constexpr std::array kNames{"SafeTrade", "RiskyTrade", "Piracy"};
  // The call passes false whatever max was, so both ends of a range are the same for an unknown
  // type and a draw gives that minimum.
  if (!IsKnown(type)) return TuningKey(eIndependentMissionType::safeTrade, value, false);
  return fmt::format("indepMiss{}_{}{}", kNames[size_t(type)], value, max ? "Max" : "Min");
}

int TuningDays(eIndependentMissionType type, std::string_view value, bool max) {
  return GameConfig::GetConfigValueAsInt(TuningKey(type, value, max));
}

float TuningFactor(eIndependentMissionType type, std::string_view value, bool max) {
  return GameConfig::GetConfigValueAsFloat(TuningKey(type, value, max));
}

// The upper end of the integer range is exclusive, hence the added 1: 3 and 5 can give 3, 4 or 5.
int DrawBetween(int least, int most) { return Random::Range(least, most + 1); }

bool IsLost(const IndependentMissionShip& away) {
  // Measured in the shortest pay period of this kind, not in the interval drawn for this ship.
  const int period = Player::GetIndependentMissionEarningsDays(away.missionType, false);
  const int daysAway = Player::day - away.startDay;
  // With a period of 7 days she is safe up to and including day 14.
  if (daysAway <= kSafePeriods * period) return false;
  const float luck = Random::Value();
  const float chance = Player::GetIndependentMissionLostChance(away.missionType);
  // With a period of 7, day 105 gives 105 / (7 * 15) = 1, so a chance of 0.04 becomes 0.08. The
  // cap is reached after 22.5 periods, at 0.1. A period of zero would divide by zero, so it takes
  // the cap at once.
  const float extraRisk = period > 0 ? float(daysAway) / float(period * kPeriodsToDoubleRisk) : kMostExtraRisk;
  return luck <= chance + chance * std::min(extraRisk, kMostExtraRisk);
}

/// The news gathered on one arrival.
class Report {
public:
  /// False once the ship is no longer away.
  bool HearFrom(IndependentMissionShip& away) {
    const ManifestPtr ship = Player::FindManifestByUID(away.shipUID);
    if (!ship) return false;
    // A set return day means that she has been recalled. From then on she neither earns nor risks
    // being lost, and just waits for the day.
    if (away.returnDay > 0) {
      if (Player::day < away.returnDay) return true;
      BringHome(ship, Player::GetReturnFromIndependentMissionArea(away));
      return false;
    }
    if (Player::day < away.nextEarningsDay) return true;
    // Loss is drawn before the pay, so a lost ship brings nothing for her last days. It is drawn
    // once for each arrival on which pay is due, however many periods have gone by.
    if (IsLost(away)) {
      WriteOff(ship);
      return false;
    }
    CollectPay(away, *ship);
    return true;
  }

  std::vector<std::string> Pages() {
    // The pay of all ships makes a single line at the end, so this must be called once, after the
    // last HearFrom.
    if (gold > 0) lines.push_back(Trl::GetFormat("tInfoGoldEarnedFromIndependentMissionFormat", gold));
    std::vector<std::string> pages;
    for (size_t i = 0; i < lines.size(); ++i) {
      if (i % kLinesPerReport == 0) pages.push_back(Trl::Get("tReportFromIndependentMissionInfo"));
      pages.back() += '\n' + lines[i];
    }
    return pages;
  }

private:
  void BringHome(const ManifestPtr& ship, int port) {
    ship->area = port;
    // Spawned now only if the player is in that very port; elsewhere the changed area is enough.
    if (port == Player::area) Player::SpawnNewShip(ship, false, false);
    lines.push_back(Trl::Format(Trl::Get("tInfoShipReturnedFromIndependentMissionFormat"),
                                {ShipData::GetTypeName(ship->typeID), ship->myName, Map::GetLocationName(port)}));
  }

  void WriteOff(const ManifestPtr& ship) {
    const bool salvaged = Player::LoseShip(ship);
    const char* news = salvaged ? "tInfoShipSalvagedFormat" : "tInfoShipLostOnIndependentMissionFormat";
    lines.push_back(Trl::Format(Trl::Get(news),
                                {ShipData::GetTypeName(ship->typeID), ship->myName, Map::GetLocationName(ship->area)}));
  }

  void CollectPay(IndependentMissionShip& away, const Manifest& ship) {
    const int weekly = Player::GetIndependentMissionEarningsWeekly(ship, away.missionType);
    // Pays for all days since the last pay, not just for the interval that was due: 70 a week over
    // 10 days gives 700 / 7 = 100. Fractions of a coin are dropped.
    const int pay = TruncateToInt(float(weekly * (Player::day - away.lastEarningsDay)) / kDaysPerWeek);
    Player::AddGold(pay);
    gold += pay;
    away.totalEarningsGold += pay;
    away.lastEarningsDay = Player::day;
    // The next interval runs from today, so a late arrival moves the later pay days too.
    away.nextEarningsDay = Player::day + Player::GetIndependentMissionEarningsDays(away.missionType);
    Player::RaiseChangesCounter();
  }

  std::vector<std::string> lines;
  int gold = 0;
};

}  // namespace

void Player::SendShipToIndependentMission(Ship* ship, eIndependentMissionType type) {
  const ManifestPtr item = ship->manifest;
  shipsOnIndependentMission.push_back({.shipUID = item->uid,
                                       .missionType = type,
                                       .startDay = day,
                                       .lastEarningsDay = day,
                                       .nextEarningsDay = day + GetIndependentMissionEarningsDays(type),
                                       .returnToArea = area});
  // She leaves the sea before her area changes. The mission area then keeps her out of the queries
  // for the player's own area.
  item->DespawnShip();
  item->area = areaShipOnIndependentMission;
  RaiseChangesCounter();
}

void Player::ReturnShipFromIndependentMission(int uid) {
  IndependentMissionShip* away = FindShipOnIndependentMissionFromUID(uid);
  if (!away) return;
  // The way home takes no longer than she has been away: with 8 days drawn, a ship sent out 3 days
  // ago is back in 3.
  away->returnDay = day + std::min(GetIndependentMissionReturnDays(away->missionType), day - away->startDay);
  RaiseChangesCounter();
}

void Player::StepShipsOnIndependentMissions() {
  if (!IsInBaseOrTown()) return;
  Report report;
  std::vector<IndependentMissionShip> stillAway;
  // Works on a copy of each record, and those still away go into a new list that replaces the old
  // one. A record whose ship is gone from the fleet is dropped without news.
  for (IndependentMissionShip away : shipsOnIndependentMission) {
    if (report.HearFrom(away)) stillAway.push_back(away);
  }
  shipsOnIndependentMission = std::move(stillAway);
  // Replaces the report of the previous arrival, even with an empty one.
  independentMissionsReport = report.Pages();
}

IndependentMissionShip* Player::FindShipOnIndependentMissionFromUID(int uid) {
  const auto found = std::ranges::find(shipsOnIndependentMission, uid, &IndependentMissionShip::shipUID);
  return found == shipsOnIndependentMission.end() ? nullptr : &*found;
}

int Player::GetIndependentMissionEarningsDays(eIndependentMissionType type, bool max) {
  return TuningDays(type, "EarningsDays", max);
}

int Player::GetIndependentMissionEarningsDays(eIndependentMissionType type) {
  return DrawBetween(GetIndependentMissionEarningsDays(type, false), GetIndependentMissionEarningsDays(type, true));
}

int Player::GetIndependentMissionEarningsWeekly(const Manifest& item, eIndependentMissionType type, bool max) {
  // Without this an unknown type would earn the minimum of safe trade, through the fallback in
  // TuningKey.
  if (!IsKnown(type)) return 0;
  // Factors of 0.5 for the hold and 2 for the guns give a ship with a hold of 200 and 20 guns 100
  // + 40 = 140 a week.
  return TruncateToInt(TuningFactor(type, "EarningsWeeklyMulHoldSize", max) * float(item.hold->GetSize()) +
                       TuningFactor(type, "EarningsWeeklyMulCannons", max) * float(item.GetTotalGunsCount()));
}

int Player::GetIndependentMissionEarningsWeekly(const Manifest& item, eIndependentMissionType type) {
  return DrawBetween(GetIndependentMissionEarningsWeekly(item, type, false),
                     GetIndependentMissionEarningsWeekly(item, type, true));
}

float Player::GetIndependentMissionLostChance(eIndependentMissionType type) {
  // Drawn anew on each call, so a ship's basic chance differs from one pay day to the next.
  return Random::Range(TuningFactor(type, "LostChance", false), TuningFactor(type, "LostChance", true));
}

int Player::GetIndependentMissionReturnDays(eIndependentMissionType type) {
  return DrawBetween(TuningDays(type, "ReturnDays", false), TuningDays(type, "ReturnDays", true));
}

// Gives the area she was sent from if that port is charted and will take her, otherwise 0, which
// BringHome then enters as her area.
int Player::GetReturnFromIndependentMissionArea(const IndependentMissionShip& away) {
  const Location* port = Map::GetLocation(away.returnToArea);
  if (!port || !port->IsCharted()) return 0;
  const bool welcome = IsExtraBaseReward(port->area) || GetReputation(port->party) >= Reputation::smuggler;
  // A base takes her regardless of reputation. A town does so if it is an extra base reward or its
  // party rates the player at least as a smuggler.
  return port->type == eLoc::isBase || (port->type == eLoc::town && welcome) ? port->area : 0;
}
