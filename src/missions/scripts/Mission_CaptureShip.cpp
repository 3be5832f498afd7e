/*
 * Waits for the end of the fight, then settles the capture job with gold, reputation, a message
 * and a sound, according to whether a captured or white-flagged enemy is still counted alive.
 */
#include "missions/scripts/Mission_CaptureShip.h"

#include "missions/jobs/Job.h"
#include "missions/scripts/Referee.h"
#include "sea/controller/Mission_UI.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

COMPONENT(Mission_CaptureShip);

Task Mission_CaptureShip::Idle() {
  co_await Referee::UntilWon();

  // The boarders may have been quicker than this look.
  const bool taken = ShipsManager::CountAliveEnemyWhiteFlagOrCapturedShips(eParty::player) > 0;
  // Copied before Clear() because the closing message still names the price.
  const int price = Player::job.price;
  // The gold depends on the job still being a capture; the reputation does not.
  if (taken && Player::job.type == eJob::captureShip) Player::AddGold(price);
  Player::AddReputationPassenger(taken ? 1 : -1);
  Player::job.Clear();

  Mission_UI::MessageBoxNoTranslate(taken ? Trl::GetFormat("tJobCaptureShipEndOK", price)
                                          : Trl::Get("tJobCaptureShipFailure"));
  SoundManager::Play(taken ? eSoundFX::mission_succeed : eSoundFX::mission_failed);
  Mission_UI::EnableMap();
}
