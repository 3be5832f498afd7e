// Raises the sea scene's results and notices without the mission that would lead to them.
#include "../Pilot.h"
#include "sea/controller/Mission_UI.h"

namespace {

void Win(Pilot&, Words& words) {
  Mission_UI::SetVictoryText(words.Text());
  Mission_UI::Victory();
}

const bool kRegistered = Pilot::AddCommands({
    {"victory \"TEXT\"", "opens the victory window", Win},
    {"defeat", "opens the defeat window", [](Pilot&, Words&) { Mission_UI::Defeat(); }},
});

}  // namespace
