/*
 * Shows a one-time message about multiplayer, after a short delay and once the in-game interface
 * is visible.
 */
#include "lobby/MultiplayerNotice.h"

#include "engine/services/Prefs.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Said.h"
#include "ui/sound/SoundManager.h"

namespace {

constexpr const char* kShownKey = "ShowMultiplayerModeInfo";
constexpr float kDelaySeconds = 3.5f;

}  // namespace

Task CheckMultiplayerModeInfo() {
  const bool known = Prefs::HasKey("NetConfig_SelectedShip") || Said::ForGood(kShownKey);
  if (known || Player::task < eTask::map3 || !Player::IsInBaseOrTown()) co_return;
  co_await Seconds(kDelaySeconds);
  while (!IngameUI::IsVisible()) co_await Seconds(1);

  Mission_UI::MessageBox("tMultiplayerModeInfo");
  SoundManager::Play(eSoundFX::check_out);
  // Noted only after the box is up, so a wait that is cut short leaves the message for another
  // time.
  Said::Note(kShownKey);
}
