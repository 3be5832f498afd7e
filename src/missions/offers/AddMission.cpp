/*
 * Sells one mission for ten coins, turning him away uncharged if his errand would waste it or his
 * purse is short, and marks the place on the chart.
 */
#include "missions/offers/AddMission.h"

#include "missions/offers/MissionManagerNew.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/sound/SoundManager.h"

COMPONENT(AddMission, MESSAGES(ClickAddMission));

void AddMission::ClickAddMission() {
  constexpr int kPrice = 10;
  if (MissionManagerNew::IsWordWasted()) return Mission_UI::MessageBox("tAddMission_Busy");
  // Exactly ten coins are enough.
  if (Player::GetGold() < kPrice) return Mission_UI::MessageBox("tAddMission_Fail");

  Player::AddGold(-kPrice);
  if (const MissionPtr mission = MissionManagerNew::AddMission()) {
    MissionManagerNew::PointOut(*mission);
    Mission_UI::MessageBox(MissionManagerNew::KeyForMarked("tAddMission_Success"));
    SoundManager::Play(eSoundFX::new_mission);
  } else {
    Mission_UI::MessageBox("tAddMission_Fail");
    object->Destroy();
  }
}
