#include "missions/jobs/IndependentMissionsReport.h"

#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/hints/IngameUI.h"
#include "ui/sound/SoundManager.h"

Task CheckInfoAboutIndependentMissions() {
  std::vector<std::string>& reports = Player::independentMissionsReport;
  do {
    co_await Seconds(1);
  } while (!reports.empty() && !IngameUI::IsVisible());
  if (!reports.empty()) SoundManager::Play(eSoundFX::check_out);

  // A box hides the HUD, so each report waits for the one before it to be closed.
  while (!reports.empty()) {
    if (IngameUI::IsVisible()) {
      Mission_UI::MessageBoxNoTranslate(reports.front());
      reports.erase(reports.begin());
    }
    co_await NextFrame();
  }
}
