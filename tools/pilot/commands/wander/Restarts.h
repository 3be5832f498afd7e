#pragma once

#include "Belongings.h"
#include "Drifter.h"

/// Ends the game in every way there is, and looks whether the next one brings back all that was saved.
class Restarts {
public:
  explicit Restarts(Drifter& captain) : captain(captain) {}

  /// From now on, all that he has must come back to him.
  void Remember() { saved = {}; }
  /// Before he sails on: the same, if the game saves it.
  void TakeLeave();

  void ComeBackLater();
  void CrashAndComeBack();
  /// The game ends before he has heard any news, and the next one has to bring it. A job would end with it.
  void LookAway();

  /// Throws PilotFailure unless he has again what he remembers.
  void RequireBelongings() const { saved.RequireRestored(captain); }
  /// The same, and that his career is the `stored` one.
  void RequireRestored(const std::string& stored);

private:
  void CloseGameWindow();
  void ComeBack();
  void LeaveMainMenu();

  Drifter& captain;
  Belongings saved;
};
