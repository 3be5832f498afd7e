#pragma once

/// The arithmetic of a boarding fight. `ratio` is the attacker's advantage in deck height, from -1 to 1.
namespace Melee {

/// The damage of a blow is the whole part of a number drawn from this range.
struct Blow {
  float least = 0;
  float most = 0;

  int Roll() const;
  float Average() const { return (least + most - 1) / 2; }
};

float HeightRatio(float attackerDeck, float defenderDeck);
Blow PlayerBlow(int ownCrew, int enemyCrew, float ratio);
Blow EnemyBlow(int ownCrew, int enemyCrew, float ratio);
int WithLeadership(int damage, bool leader1, bool leader2);
/// Seconds until the weapon of that button can be used again.
float Cooldown(int attack, float ratio);

/// What awaits boarders on a ship without a soul on deck.
enum class Ghost { empty, gold, disease, pirates, treasure };
Ghost GhostAt(float x, bool hasTreasureMap);

}  // namespace Melee
