/*
 * Leaves the game by its menu, by closing the window or without warning, and then starts it again
 * within the same process. Two measures tell whether all came back: the Belongings last
 * remembered, and the save text read before the state is cleared. ComeBack compares the text right
 * after loading, and again once he has reached the sea and settled.
 */
#include "Restarts.h"

#include <regex>

#include "../../Survey.h"
#include "engine/CloseRequest.h"
#include "engine/scene/Hooks.h"
#include "missions/jobs/Job.h"
#include "state/Player.h"

namespace {

/// What a save must come back with, field by field. Reading puts some figures of ships and warehouses right, the
/// minutes only count changes, and every arrival brings new missions.
std::vector<std::string> Lasting(const std::string& save) {
  constexpr size_t kMinutes = 5, kStep = 8, kItems = 23;
  static const std::regex kShip("s,\\d,(-?\\d+,[^,]*,\\d+),\\d+,\\d+,\\d+,\\d+,\\d+"),
      kWarehouse("(b,\\d+,0,\\d+,\\d+,\\d+,)\\d+");
  std::vector<std::string> fields = Str::Split(save, ';');
  // Emptied and not erased, so that the fields after them keep their places.
  for (const size_t passing : {kMinutes, kStep}) fields.at(passing).clear();
  // Field 23 counts the items after it. If it says 2, they are 24 and 25, and field 26 counts the
  // missions; if that says 3, fields 26 to 29 are erased.
  const auto missions = fields.begin() + kItems + 1 + Str::ParseInt(fields.at(kItems)).value();
  fields.erase(missions, missions + 1 + Str::ParseInt(*missions).value());
  // "s,1,304,Anne,7,1,2,3,4,5" shrinks to "304,Anne,7", and "b,4,0,1,2,3,99" to "b,4,0,1,2,3,".
  for (std::string& field : fields)
    field = std::regex_replace(std::regex_replace(field, kShip, "$1"), kWarehouse, "$1");
  return fields;
}

void RequireSame(const std::string& stored) {
  const std::vector<std::string> before = Lasting(stored), now = Lasting(Player::GetSaveString());
  // Runs to the end of the longer list, so a field too many or too few fails as well.
  for (size_t i = 0; i < std::max(before.size(), now.size()); ++i) {
    if (i >= before.size() || i >= now.size() || before[i] != now[i])
      throw PilotFailure(
          fmt::format("field {} of the save reads back differently:\n{}\n{}", i, stored, Player::GetSaveString()));
  }
}

/// Whatever happens next, he can come back to what he has now.
bool IsSavedOnLeaving() {
  const bool baseWon = Player::attackingEnemyBase && Player::IsOwnBase(Player::area) &&
                       Player::area != Player::special.GetBaseUnderSiege();
  const bool cruising = Player::openWorld && Player::openWorldFromPort;
  return Player::IsInBaseOrTown() || Player::attackTownVictory || baseWon || cruising;
}

}  // namespace

void Restarts::TakeLeave() {
  // Otherwise the older memory stands, since that is what a restart would bring him.
  if (IsSavedOnLeaving()) Remember();
}

void Restarts::ComeBackLater() {
  captain.Settle();
  if (Player::IsInBaseOrTown()) Remember();
  // Of 100 times, about 30 end in a crash, 21 by closing the window and 49 through the menu.
  if (captain.Chance(30)) return CrashAndComeBack();
  if (captain.Chance(30)) return CloseGameWindow();
  captain.Note("quits from {}, and comes back", Drifter::Place());
  captain.Do("click MenuButton");
  captain.Do("click Menu/Exit");
  captain.pilot.RunFrames(5);
  if (Captain::CanClick("ExitWarning/Yes")) captain.Do("click ExitWarning/Yes");
  captain.Do("until-scene mainmenu");
  ComeBack();
}

void Restarts::CloseGameWindow() {
  captain.Note("closes the window in {}", Drifter::Place());
  // Settled before the request is made. A missing question is only allowed if nothing would be
  // lost.
  const bool losesNothing = IsSavedOnLeaving();
  CloseRequest::Make();
  captain.pilot.RunFrames(3);
  if (Captain::CanClick("CloseWarning/Question/No")) {
    if (captain.Chance(50)) {
      captain.Do("click CloseWarning/Question/No");
      return captain.Settle();
    }
    // He leaves the question unanswered, and a second request closes the window in spite of it.
    captain.Do("wait 3s");
    CloseRequest::Make();
  } else if (!losesNothing) {
    throw PilotFailure("nobody asks him before the game ends at sea");
  }
  // The process lives on, so the hooks for quitting are called by hand. CrashAndComeBack leaves
  // them out, as a crash gives no chance to save.
  Hooks::Quitting();
  Scene::Load("mainmenu");
  captain.pilot.RunFrames(2);
  ComeBack();
}

void Restarts::CrashAndComeBack() {
  captain.Note("is thrown out of the game from {}, and comes back", Drifter::Place());
  Scene::Load("mainmenu");
  captain.pilot.RunFrames(2);
  ComeBack();
}

void Restarts::LookAway() {
  captain.Note("is thrown out of the game as he arrives");
  Scene::Load("mainmenu");
  captain.pilot.RunFrames(2);
  // Nothing is compared here; Voyages::ByChart does that after he has settled.
  Player::ClearAllMembers();
  LeaveMainMenu();
}

void Restarts::ComeBack() {
  const std::string stored = Player::LoadGameSave();
  // Wiped before Init, or figures left in memory could hide that the save lacks them.
  Player::ClearAllMembers();
  Player::Init();
  RequireSame(stored);
  if (captain.Chance(20)) Survey::PlayIn(captain.Pick(std::array{"EN", "ES"}));
  LeaveMainMenu();
  RequireRestored(stored);
}

void Restarts::LeaveMainMenu() {
  captain.Await("the sea", [&] {
    // Both buttons are tried in each round, so it does not matter which of them shows up first.
    captain.pilot.RunFrames(30);
    if (Captain::CanClick("Stage/Done")) captain.Do("click Stage/Done");  // An advertisement.
    if (Captain::CanClick("Play")) captain.Do("click Play");
    return Scene::Name() == "sea";
  });
}

void Restarts::RequireRestored(const std::string& stored) {
  // Read before settling, because the job may be paid on arrival. The save then differs rightly,
  // and only his belongings are compared.
  const bool wasHired = Player::job.Has();
  captain.Settle();
  // He may have taken the town by storm, and sailed on before he could deliver anything.
  const bool isPaidOnlyNow = wasHired && !Player::job.Has();
  if (!isPaidOnlyNow) RequireSame(stored);
  RequireBelongings();
}
