// Random ship types for missions, shipyards and the computer's ships in a match.
#include "state/Player.h"
#include "state/fleet/ShipClass.h"
#include "state/fleet/ShipData.h"

namespace {

// Each fallback is a type id: 201 is variant 1 of class 2, a civil cutter, and 251 is a military
// one.
constexpr int kFallbackCivil = 201;
constexpr int kFallbackMilitary = 251;
constexpr int kFallbackWhaler = 403;
constexpr int kFallbackPremium = 1981;
constexpr int kHighestMapForSale = 5;  // Ships of the line are neither sold nor sailed by common pirates.
constexpr int kSmugglerRedraws = 10;

std::vector<int> IDsWhere(const std::function<bool(const ShipDataElement&)>& test) {
  std::vector<int> ids;
  for (const ShipDataElement& row : ShipData::Rows()) {
    if (test(row)) ids.push_back(row.id);
  }
  return ids;
}

std::vector<int> VariantsOf(eShipType type, eShipPurpose purpose) {
  return IDsWhere([&](const ShipDataElement& row) { return row.type == type && row.purpose == purpose; });
}

// Draws until a class fits, so at least one class that can be drawn must have the flag and lie
// within the map, or the loop would not end. A map below zero counts as zero.
eShipType DrawClass(int map, bool ShipClass::*allowed) {
  while (true) {
    const ShipClass& drawn = ShipClass::Of(ShipData::GetRandomShipType(map));
    if (drawn.shipMap <= std::max(map, 0) && drawn.*allowed) return drawn.type;
  }
}

/// Draws once and then `redraws` times more, keeping the first that no later one beats.
template <class Better>
int BestOf(int redraws, int (*draw)(int), int map, int ShipDataElement::*figure, Better isBetter) {
  int best = draw(map);
  for (int i = 0; i < redraws; ++i) {
    const int rival = draw(map);
    // The comparisons passed in are strict, so on a tie the earlier draw stays.
    if (isBetter(ShipData::Get(rival).*figure, ShipData::Get(best).*figure)) best = rival;
  }
  return best;
}

/// Counts round the candidates; both 0 and 1 stop at the first.
int CountOut(const std::vector<int>& ids, int rand, int fallback) {
  if (ids.empty()) return fallback;
  // The modulus limits the count to the size of the ship table, and the list is then walked round.
  // With 60 ships, a rand of 5 gives 4 steps, which among 3 candidates lands on the second. A
  // negative rand ends at the first.
  const int steps = std::max(rand % (ShipData::GetShipsCount() + 1) - 1, 0);
  return ids[size_t(steps) % ids.size()];
}

// Widens the search one tier at a time, up and down alike, and returns the whole first group that
// is not empty. The tiers run from -1 to 5, so a gap of 6 covers the widest distance.
std::vector<int> WarshipsNearestInTier(eShipType type) {
  for (int gap = 0; gap <= ShipData::tierMulti6Premium; ++gap) {
    std::vector<int> ids = IDsWhere([&](const ShipDataElement& row) {
      return row.purpose == eShipPurpose::military &&
             std::abs(ShipData::tier[size_t(row.type)] - ShipData::tier.at(size_t(type))) == gap;
    });
    if (!ids.empty()) return ids;
  }
  return {};
}

}  // namespace

eShipType ShipData::GetRandomShipType(int map) {
  // In the far sections three draws in four pass over the smallest classes.
  const bool anySize = Random::Range(0, 4) == 0;
  // Starting from the sloop leaves out class 0, which is cargo and no ship.
  eShipType smallest = eShipType::sloop;
  if (!anySize && map >= 5)
    smallest = map == 5 ? eShipType::schooner : map == 6 ? eShipType::brigantine : eShipType::brig;
  // The upper bound is not itself drawn, so the last class possible is the one before num.
  return eShipType(Random::Range(int(smallest), kShipClasses));
}

// The class is drawn first and the variant after it, so a class with many variants comes up no
// more often than one with few. The fallback serves a class that is flagged civil but has no civil
// row.
int ShipData::GetCivilShip(int map) {
  const std::vector<int> ids = VariantsOf(DrawClass(map, &ShipClass::civil), eShipPurpose::civil);
  if (!ids.empty()) return Random::Pick(ids);
  Log::Error("Civil Ship Not Found for map {}", map);
  return kFallbackCivil;
}

int ShipData::GetMilitaryShip(int map) {
  const std::vector<int> ids = VariantsOf(DrawClass(map, &ShipClass::military), eShipPurpose::military);
  if (!ids.empty()) return Random::Pick(ids);
  Log::Error("Military Ship Not Found for map {}", map);
  return kFallbackMilitary;
}

int ShipData::GetSlaveShip() {
  const auto type = eShipType(Random::Range(int(eShipType::barque), int(eShipType::flute) + 1));
  // The purpose is not tested, so military and premium variants of these five classes can come up
  // too.
  const std::vector<int> ids = IDsWhere([&](const ShipDataElement& row) { return row.type == type; });
  if (!ids.empty()) return Random::Pick(ids);
  Log::Error("Slave Ship Not Found!");
  return kFallbackCivil;
}

int ShipData::GetSmugglerShip(int map) {
  int id = GetCivilShip(map);
  // Sloops and cutters are drawn again, but ten times at most. After that even a small one is
  // accepted, which keeps the loop finite where larger classes are rare.
  for (int i = 0; i < kSmugglerRedraws && GetTypeByID(id) < eShipType::ketch; ++i) id = GetCivilShip(map);
  return id;
}

int ShipData::GetMerchantCivilShip(int map) {
  // The smaller hold wins here, so a lone merchant is the least laden of four draws, while an
  // escorted one has the largest hold of five.
  return BestOf(3, GetCivilShip, map, &ShipDataElement::cargo, std::less());
}

int ShipData::GetEscortedCivilShip(int map) {
  return BestOf(4, GetCivilShip, map, &ShipDataElement::cargo, std::greater());
}

int ShipData::GetEscortMilitaryShip(int map) {
  return BestOf(3, GetMilitaryShip, map, &ShipDataElement::hull, std::greater());
}

int ShipData::GetWhalerShip() {
  const int id = GetIDByType(eShipType::whaler);
  return id != 0 ? id : kFallbackWhaler;
}

int ShipData::GetCivilShipForShop(int map, int area, int offset) {
  // The seed must be set before the first draw, since both the class and the variant come from the
  // generator. The map still matters, because it decides which drawn classes are accepted.
  Random::Seed(area + offset);
  return GetCivilShip(map);
}

int ShipData::GetMilitaryShipForShop(int map, int area, int offset) {
  Random::Seed(area + offset);
  return GetMilitaryShip(std::min(map, kHighestMapForSale));
}

int ShipData::GetPirateShip(int map, int index) { return GetMilitaryShipForShop(map, Player::area, index); }

int ShipData::GetMilitaryShipByType(eShipType type, int rand) {
  // Zero serves as the sign that the class has no warship, and only then are other classes of a
  // near tier tried. The caller gets zero if the table has no warship at all.
  if (const int id = CountOut(VariantsOf(type, eShipPurpose::military), rand, 0)) return id;
  const std::vector<int> substitutes = WarshipsNearestInTier(type);
  return substitutes.empty() ? 0 : substitutes[size_t(rand) % substitutes.size()];
}

int ShipData::GetPremiumShipByType(eShipType type, int rand) {
  return CountOut(VariantsOf(type, eShipPurpose::premium), rand, kFallbackPremium);
}

int ShipData::GetPremiumShipByTier(int ofTier, int rand) {
  const auto fits = [&](const ShipDataElement& row) {
    // The tier is taken by the multiplayer reckoning, which the first argument asks for.
    return row.purpose == eShipPurpose::premium && GetTierFromTypeID(true, row.id) == ofTier;
  };
  return CountOut(IDsWhere(fits), rand, kFallbackPremium);
}
