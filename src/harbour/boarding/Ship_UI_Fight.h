#pragma once

#include "engine/Engine.h"
#include "sea/camera/FightView.h"

class Ship;

/// A boarding fight: two ships grappled together, whose crews cut each other down until one of them strikes. The
/// player starts one once he knows the use of hooks; an enemy with far more men starts one by himself. There are no
/// such fights in a match.
class Ship_UI_Fight : public Component {
public:
  /// Sabres, pistols, muskets and two falconets.
  static constexpr int kAttacks = 5;
  static inline bool fight = false;

  Ref<Object> fightButton, fightScreen, mainScreen;
  Ref<Text> odds;  ///< On the button: how many can fight on either side.
  Ref<Text> name1, name2, crew1, crew2;
  Ref<Text> state;  ///< The last blow struck.
  Ref<Text> broadSideRatio;
  Ref<Object> lesson;  ///< How to fight.
  std::array<Ref<Object>, kAttacks> fireButton;
  Ref<Object> fireOnWater;

  void StartFight() { StartFightMode(false); }
  void Fight(int i) { StartTask(FightYielded(i)); }

private:
  void OnCreated() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroyed() override;

  void LookForEnemy();
  void CheckAIFight();
  void StartFightMode(bool fromAI);
  /// False when the ship was not deserted after all.
  bool SettleGhostShip();
  void Grapple(bool fromAI);
  void ExplainOnce();

  bool CanGoOn() const;
  void StepFight();
  void EnemyAttack();
  Task FightYielded(int i);
  Task RandomFightSounds();
  void UpdateText();

  void EndFightNow();
  void CloseWindow();

  Ref<Ship> aShip, myShip;
  std::array<Ref<Object>, 2> boarders;
  FightView::Stance viewBefore;
  double time = 0;         ///< Of the next search, or in a fight of the enemy's next blow.
  double respite = 0;      ///< Until then the enemy lets him read the lesson.
  double AIFightTime = 0;  ///< When an enemy may next think of boarding.
  int falconetEnemy = 0;   ///< Shots that he still has.
  std::array<float, kAttacks> delay{};
  std::array<bool, kAttacks> showButton{};
  float fightDist = 10;
};
