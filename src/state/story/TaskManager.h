#pragma once

#include "engine/Engine.h"
#include "state/story/eTask.h"

/// Leads the player through the tutorial and the story: it watches for the goal of the current step, moves on to the
/// next and opens the task window. Screens report what it cannot see for itself.
class TaskManager : public Component {
public:
  /// Switched on, and off, when a step begins.
  std::vector<Ref<Object>> windowToOpen;
  std::vector<Ref<Object>> objectToHide;

  static constexpr int kShotForBattle = 50;

  static inline Ref<TaskManager> inst;
  static bool& windowOpened;  ///< The player has seen the current step's text.
  static bool& movedCargo;
  static bool& townsSolved;
  static bool& attackTown;
  static bool& abordageDone;

  static void NextTask();
  static void SetTask(eTask step);
  static void OpenWindow();
  static bool IsReadyForBattle();

  /// He has held the gold that his orders ask for, if only until he spent it in the same shop.
  bool hadFortune = false;

  // ---- Reports ----

  static void AttackTown();
  static void SolveTownsTask() { townsSolved = true; }
  static void MoveCargo() { movedCargo = true; }
  static void SolveAbordage();

protected:
  void OnCreated() override;
  void Update() override;

private:
  int time = 0;  ///< The game second of the next check.
};
