/*
 * Plays the rescue as one task: the ships settle, a merchant is picked, and regular looks follow
 * until the pirates are gone or she is lost. Each look may also send her away, and `sailAway`
 * keeps that order from being repeated. The loop gives no verdict unless Referee::MayJudge()
 * agrees.
 */
#include "missions/scripts/Mission_HelpMerchant.h"

#include "missions/scripts/Referee.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "ui/sound/SoundManager.h"

COMPONENT(Mission_HelpMerchant);

namespace {

constexpr float kOpeningSeconds = 10;
constexpr float kCheckSeconds = 1.23f;
constexpr float kHailingMetres = 120;

bool NoPirateLeft() { return ShipsManager::GetNumberShipsOfPartyRange(eParty::pirate1, eParty::lastPirate) == 0; }

}  // namespace

Task Mission_HelpMerchant::Idle() {
  co_await Frames(Referee::kSettlingFrames);
  FindMerchant();
  co_await Referee::Watch(kOpeningSeconds, NoPirateLeft);
  do {
    co_await Referee::Watch(kCheckSeconds, NoPirateLeft);
    SendMerchantAwayIfNear();
  } while (!Referee::MayJudge() || (IsMerchantSafe() && !NoPirateLeft()));

  // Pirates are tested first, so a merchant lost at the same look as the last pirate still leads
  // to Win(), which then pays the ordinary victory.
  if (NoPirateLeft()) {
    Win();
  } else {
    Mission_UI::MessageBox("tMerchantDestroyed");
    SoundManager::Play(eSoundFX::mission_failed);
  }
}

void Mission_HelpMerchant::FindMerchant() {
  merchant = Referee::FindNationShip();
  if (!merchant) return Log::Error("Missing merchant ship");
  Party::SetFriend(eParty::player, merchant->party);
}

void Mission_HelpMerchant::SendMerchantAwayIfNear() {
  const Ship* own = ShipControl::GetShip();
  if (sailAway || !merchant || !own) return;
  sailAway = Distance(merchant->object->Position(), own->object->Position()) < kHailingMetres;
  if (sailAway) merchant->object->Send("SetBehaviour", eAI::sailAway);
}

bool Mission_HelpMerchant::IsMerchantSafe() const {
  // She also counts as lost once her party is no longer a nation, even if she is still afloat.
  return merchant && !merchant->sinking && Party::IsNation(merchant->party);
}

void Mission_HelpMerchant::Win() {
  if (!IsMerchantSafe()) return Referee::Win();
  Player::VictoryMerchant();
  merchant->Remove();
  Mission_UI::Victory();
  Mission_UI::EnableMap();
}
