// Follows the story's chain of tasks, and cuts its sieges short.
#include "../Captain.h"
#include "../Target.h"
#include "sea/forts/Fort.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/factions/eParty.h"

namespace {

/// The story looks at its step every five seconds.
constexpr int kPatienceFrames = 15 * 60;

// Waits for exactly this step: if the story has already passed it, the wait runs out. The limit of
// 900 frames allows three looks of the story at 60 frames a second.
void AwaitTask(Pilot& pilot, Words& words) {
  const auto step = words.Enum<eTask>();
  if (!pilot.RunUntil([&] { return Player::task == step; }, kPatienceFrames)) {
    throw PilotFailure("the story is at " + EnumName(Player::task));
  }
}

/// A box shows one of two sets of buttons.
std::string ShownCloseButton() {
  for (const char* path : {"MessageBox/ButtonClose", "MessageBox/ButtonClose2"}) {
    // Target reads from the words it is given, so each path gets a fresh set.
    Words words(path);
    if (Target(words).ClickPoint()) return path;
  }
  return "";
}

void CloseNotices(Pilot& pilot, Words& words) {
  const int quiet = words.Frames();
  // The time of quiet starts anew after each box. With 120 frames, a box that shows up at frame
  // 100 is closed and another 120 frames must then pass without one.
  while (pilot.RunUntil([] { return !ShownCloseButton().empty(); }, quiet)) {
    pilot.Run(Words("click " + ShownCloseButton()));
  }
}

void RoutEnemy(Pilot&, Words&) {
  // The loop runs over a list of its own, so that sinking ships cannot change it underway. Entries
  // may be null.
  for (const Ref<Ship>& ship : ShipsManager::Ships(ShipsManager::GetShips())) {
    if (ship && ship->party != eParty::player) ship->Sink();
  }
  // The blow equals all the hit points the fort has left.
  if (Player::attackTown && Fort::instance) Fort::instance->Hit(float(Fort::instance->HP));
}

const bool kRegistered = Pilot::AddCommands({
    {"until-task STEP", "waits for the story to reach that step", AwaitTask},
    {"close-notices TIME", "closes message boxes until none has come for that long", CloseNotices},
    {"settle", "reads and closes windows until the HUD is free", [](Pilot& pilot, Words&) { Captain(pilot).Settle(); }},
    {"rout", "sinks every other ship, and razes the fort of a town under attack", RoutEnemy},
});

}  // namespace
