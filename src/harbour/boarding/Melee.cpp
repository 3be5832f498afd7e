/*
 * Turns crew sizes and deck heights into ranges of damage, waiting times and finds, and keeps no
 * state. Both blows share one strength formula and differ in their constants. Results are cut to
 * whole numbers at several steps, so changing the order of the sums changes the damage.
 */
#include "harbour/boarding/Melee.h"

#include "engine/Engine.h"

namespace {

constexpr float kFullAdvantageMetres = 6;

/// Every so many pairs of fighters add a point, and so do every `surplusPerPoint` unopposed attackers.
int Strength(int attackers, int defenders, float ratio, float surplusPerPoint) {
  // At ratio 0, 60 attackers against 30 defenders engage with 30 / 15 + 1 = 3. With 30 surplus per
  // point the other 30 add one more, which makes 4.
  const int engaged = TruncateToInt(float(std::min(attackers, defenders)) / (15 - 3 * ratio) + 1);
  if (attackers <= defenders) return engaged;
  return TruncateToInt(float(attackers - defenders) / (surplusPerPoint - 3 * ratio) + float(engaged));
}

}  // namespace

int Melee::Blow::Roll() const { return TruncateToInt(Random::Range(least, most)); }

float Melee::HeightRatio(float attackerDeck, float defenderDeck) {
  return Clamp((attackerDeck - defenderDeck) / kFullAdvantageMetres, -1, 1);
}

Melee::Blow Melee::PlayerBlow(int ownCrew, int enemyCrew, float ratio) {
  const auto strength = float(Strength(ownCrew, enemyCrew, ratio, 30));
  return {std::max(1.0f, strength / (5 - 2 * ratio)), strength + 1};
}

Melee::Blow Melee::EnemyBlow(int ownCrew, int enemyCrew, float ratio) {
  // The crews swap places because the enemy attacks here, and `ratio` is then his advantage.
  const auto strength = float(Strength(enemyCrew, ownCrew, ratio, 20));
  return {std::max(1.0f, strength / (4 - ratio)), strength + 1};
}

int Melee::WithLeadership(int damage, bool leader1, bool leader2) {
  // The order counts: with both leaders 100 becomes 105 and then 115. The minimum of 1 lets a
  // leader tell even on small blows.
  if (leader2) damage += std::max(1, damage / 20);
  if (leader1) damage += std::max(1, damage / 10);
  return damage;
}

float Melee::Cooldown(int attack, float ratio) { return (1.37f - 0.3f * ratio) * float(attack) + 1.5f; }

Melee::Ghost Melee::GhostAt(float x, bool hasTreasureMap) {
  // With a map the remainder stops at 3, which rules out treasure: 7.9 gives pirates with a map
  // and disease without.
  return Ghost(TruncateToInt(std::abs(x)) % (hasTreasureMap ? 4 : 5));
}
