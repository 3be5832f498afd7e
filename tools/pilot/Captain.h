#pragma once

#include "Pilot.h"

/// A player who knows the game: he gets from place to place by the real chart and buttons, and deals with whatever
/// comes up on the way. Only fights and long passages are cut short. For commands that go through a whole table.
class Captain {
public:
  explicit Captain(Pilot& pilot) : pilot(pilot) {}

  template <class... Arguments>
  void Do(fmt::format_string<Arguments...> command, Arguments&&... arguments) {
    pilot.Run(Words(fmt::format(command, std::forward<Arguments>(arguments)...)));
  }
  /// Throws PilotFailure, naming what he waited for.
  void Await(std::string_view what, const std::function<bool()>& condition);
  static bool CanClick(std::string_view target);
  static bool HasFoes();
  /// He has lost his last ship, and can only go back to port.
  static bool IsBeaten();
  static bool IsWindowOpen();

  /// Whether one of the windows that he has closed said this. The places of its parameters may hold anything.
  bool HasRead(std::string_view textKey) const;
  bool HasReadText(const std::string& sentence) const;
  /// Reads whatever is on the screen.
  void Look();
  bool HasReadAnything() const { return !pagesRead.empty(); }
  void Forget() { pagesRead.clear(); }

  /// False when no window is open.
  bool AnswerWindow();
  /// Reads and closes windows until the HUD has been his for a moment, or he is beaten.
  void Settle();
  /// Sinks all comers, until the chart may be opened.
  void ClearTheSea();

  void OpenChart();
  /// False while an enemy is too near.
  bool TryChart();
  void ClickForNextScene(std::string_view button);
  /// Presses that button of the place's description, and waits for the next scene.
  void Depart(int area, std::string_view button = "Sail");
  /// Through any encounters; a port that is on no chart is found in the open world.
  void SailTo(int area);
  /// To the nearest that will have him, unless he lies in one.
  void ReturnToPort();
  void PutToOpenSea();
  /// From the open world. The area -1 is the treasure island that he seeks.
  void Dock(int area);
  /// On a treasure island, follows the clues and digs.
  void DigUpTreasure();

protected:
  Pilot& pilot;

private:
  void ChooseRewardBase();

  std::string pagesRead;
};
