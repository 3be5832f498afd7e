// The work that a tavern offers on each day, and what it pays.
#include "missions/jobs/Job.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/factions/Party.h"
#include "state/fleet/ShipData.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

/// The last two days of the cycle bring the town battles, which no governor entrusts to a freelancer.
constexpr int kCycleDays = 8;
constexpr int kFreelancerCycleDays = 6;

constexpr int kEscortLevel = 6;
constexpr int kCaptureLevel = 3;
constexpr int kCaptureRangeMiles = 160;
constexpr int kLongestPaidMiles = 500;
constexpr int kMilesPerStage = 16;
constexpr int kAttackTownGold = 1500;
constexpr int kProtectTownGold = 1000;

// Whole stages only, after the cap: 100 miles make 6 stages, and 500 miles or more make 31.
int StagesTo(int area) {
  return std::min(kLongestPaidMiles, Map::GetDistanceInMiles(Player::area, area)) / kMilesPerStage;
}

eCargo GoodsOfDay(int day) { return eCargo(day % kTradeGoods + int(eCargo::cannon)); }

// A freelancer works for whoever holds the port. Where no location is found, he stays his own
// party.
eParty Employer() {
  const Location* port = Player::homeParty == eParty::freelancer ? Map::GetLocation(Player::area) : nullptr;
  return port ? port->party : Player::homeParty;
}

/// While it lives, the shared generator gives the draws of the day; afterwards it goes on where it was.
class DrawsOfTheDay {
public:
  // The member below is initialised before this body runs, so it holds the state from before the
  // new seed.
  DrawsOfTheDay() { Random::Seed(Player::day); }
  ~DrawsOfTheDay() { Random::Restore(before); }

private:
  RandomStream before = Random::State();
};

}  // namespace

// The reference is to the one shared offer, which the next Generate overwrites in place. A new day
// or another port is enough to replace it.
const Job& Job::TodaysOffer() {
  Job& offer = Player::jobOffer;
  if (!offer.Has() || offer.day != Player::day || offer.startArea != Player::area) offer.Generate();
  return offer;
}

// The party and the port are set first because the generators read them. lastJobType is written
// last, so that GenerateCure still sees the kind of the offer before.
void Job::Generate() {
  party = Employer();
  startArea = Player::area;
  day = Player::day;
  // On day 14 a freelancer is at 14 % 6 = 2, an escort, while the others are at 14 % 8 = 6, an
  // attack on a town.
  GenerateFor(Player::day % (Player::homeParty == eParty::freelancer ? kFreelancerCycleDays : kCycleDays));
  lastJobType = type;
}

// Day 4 has no branch of its own, and a day whose condition fails falls through to cargo: day 2 at
// level 5 is a plain cargo run.
void Job::GenerateFor(int dayOfCycle) {
  const bool ferryman = Player::upgrade.Has(eSkill::ferryman);
  const bool seasoned = Player::task > eTask::abordage && Player::GetLevel() >= kCaptureLevel;
  if (dayOfCycle == 0 && ferryman) return GeneratePassenger();
  if (dayOfCycle == 1 && Player::upgrade.Has(eSkill::smuggler)) return GenerateSmuggle();
  if (dayOfCycle == 2 && Party::IsNation(party) && Player::GetLevel() >= kEscortLevel) return GenerateEscort();
  if (dayOfCycle == 3 && ferryman) return GenerateCure();
  if (dayOfCycle == 5 && seasoned) {
    return GenerateCaptureShip(Map::GetFreeMissionLocationAround(Player::area, kCaptureRangeMiles));
  }
  if (dayOfCycle == 6) return GenerateAttackTown();
  if (dayOfCycle == 7) return GenerateProtectTown();
  GenerateCargo();
}

void Job::GenerateTrip(eJob kind) {
  type = kind;
  area = Map::GetJobTown(Player::area);
}

void Job::GeneratePassenger() {
  GenerateTrip(eJob::passenger);
  // 100 miles give 6 + 10 = 16 before the multiplier. The 10 is paid however short the trip.
  price = TruncateToInt(Player::FerryPriceMul() * float(StagesTo(area) + 10));
}

void Job::GenerateCargo() {
  GenerateTrip(eJob::cargo);
  cargo = GoodsOfDay(Player::day);
  // Goods that an event has made dear are passed over for those of two days later.
  if (cargo == Cargo::GetEventExpensiveCargo()) cargo = GoodsOfDay(Player::day + 2);
  price = Cargo::SellPriceJob(cargo);
}

void Job::GenerateSmuggle() {
  // Borrows the town and the goods, then overwrites the type and the price that GenerateCargo has
  // set.
  GenerateCargo();
  type = eJob::smuggle;
  price = Cargo::SellPriceSmuggler(cargo);
}

void Job::GenerateEscort() {
  GenerateTrip(eJob::escort);
  const DrawsOfTheDay draws;
  ship = ShipData::GetCivilShip(Player::maxMap);
  price = ShipData::GetPortFee(ship) * 50 + 50;
}

void Job::GenerateCure() {
  // Two cures do not follow each other; the second becomes a passenger.
  if (lastJobType == eJob::cure) return GeneratePassenger();
  GenerateTrip(eJob::cure);
  price = StagesTo(area) * 5 + 50;
}

void Job::GenerateCaptureShip(const std::vector<int>& freeMisLoc) {
  if (freeMisLoc.empty()) return GenerateCargo();
  type = eJob::captureShip;
  const DrawsOfTheDay draws;
  // Pick needs at least one spot, hence the way out to cargo above.
  area = Random::Pick(freeMisLoc);
  price = Random::Range(0, 3) * 50 + 100;
}

void Job::GenerateAttackTown() {
  area = Map::GetJobAttackTown(Player::area);
  // A negative area means that no town was found, and GenerateCargo then replaces it with a
  // destination of its own.
  if (area < 0) return GenerateCargo();
  type = eJob::attackTown;
  price = kAttackTownGold;
}

void Job::GenerateProtectTown() {
  area = Map::GetJobProtectTown(Player::area);
  if (area < 0) return GenerateCargo();
  type = eJob::protectTown;
  party = Party::GetRandomEnemyParty();
  price = kProtectTownGold;
}
