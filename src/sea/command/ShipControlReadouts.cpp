// The HUD's counts, labels and layout, and the offer of cannonballs to a ship that has none left.
#include <utility>

#include "engine/render/Material.h"
#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "match/MultiplayerGame.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/HudParts.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/Manifest.h"
#include "store/ads/AdsManager.h"
#include "ui/UI.h"
#include "ui/hints/Message.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

namespace {

// Places in ammoText. Labels 0 to 3 are filled by casting the index to eCargo, so they must keep
// the order of its first four values. Label 4 is the mortar's and shows explball.
enum AmmoText { ballCount = 0, mortarCount = 4 };
// Places in extraText. They must match the order in which the labels are set up there.
enum ExtraText { barrelCount = 0, oilCount = 1, ballTotal = 2, rumCount = 5, ballCaption = 6 };

constexpr float kFirstLabelDelay = 1;  // Seconds.
constexpr float kLabelPeriod = 0.5f;
constexpr Color kIdleBattery{0.7f, 0.62f, 0.47f, 1};
constexpr Color kEmptyBattery{1, 0, 0, 1};
/// Red alone is lost on the dark dial.
constexpr Color kEmptyBatteryOutline{1, 0.94f, 0.8f, 1};
constexpr Color kBatteryOutline{0.08f, 0.05f, 0.03f, 0.75f};

/// A store's button hangs under its count, and comes and goes with it.
void ShowCount(Text& label, int count, bool shown) {
  // The text is written even to a hidden label, so it is right as soon as the label is shown.
  label.object->SetActive(shown);
  label.text = std::to_string(count);
}

bool ShowStore(Text& label, int count, bool usable) {
  ShowCount(label, count, count > 0 && usable);
  return count > 0 && usable;
}

// How many balls may be offered; 0 means no offer. One ball or shell in the hold is enough to rule
// it out. Otherwise the free space limits it: with room for 30 and a configured maximum of 50 it
// is 30, and with a full hold there is nothing to offer.
int EmergencyAmmoCount(const Ship& ship) {
  if (ship.GetCargoCount(eCargo::ball) > 0 || ship.GetCargoCount(eCargo::explball) > 0) return 0;
  if (!ShipControl::CanAddFreeEmergencyAmmoForVideo()) return 0;
  const int most = GameConfig::GetConfigValueAsInt("RewardVideoEmergencyAmmoMaxCount");
  return std::min(ship.manifest->hold->GetFreeSpace(), most);
}

/// An empty battery only loads again when its kind of shot changes, so it is taken through double shot and back.
void Rearm(Ship& ship, batteryDirection side) {
  const CannonBattery* guns = ship.GetBattery(side);
  // Batteries that still have shot are left as they are, which makes it harmless to call this
  // twice for the same side.
  if (!guns || !guns->NoAmmo()) return;
  ship.SetAmmo(side, eCargo::ball);
  ship.SetDouble(side, true);
  ship.SetDouble(side, false);
}

// "X" stands for empty, "..." for loading. A ready battery shows its cannons, and with double shot
// shows them twice: 8 cannons give an 8 above another 8.
std::string BatteryLabel(const CannonBattery& guns) {
  if (!guns.Ready()) return guns.NoAmmo() ? "X" : "...";
  const std::string count = std::to_string(guns.GetCannonsCount());
  return guns.IsDouble() ? count + "\n" + count : count;
}

void LabelBattery(ShipControl& command, batteryDirection side) {
  Text& label = *command.batteryInfo[size_t(side)];
  Renderer& marker = *command.batteryPos[size_t(side)];
  const CannonBattery* guns = command.ship ? command.ship->GetActiveBattery(side) : nullptr;
  // A side without an active battery loses both label and marker, and the rest is skipped. They
  // return by themselves once there is a battery again.
  label.object->SetActive(guns);
  marker.object->SetActive(guns);
  if (!guns) return;

  const Color color = side == command.batteryDir ? kWhite : kIdleBattery;
  marker.OwnMaterial()->SetColor(color);
  label.text = BatteryLabel(*guns);
  // The same condition that makes BatteryLabel write "X", so the red always goes with that letter.
  // A loading battery keeps the colour of its side, white if selected.
  const bool empty = guns->NoAmmo() && !guns->Ready();
  label.color = empty ? kEmptyBattery : color;
  label.outline = empty ? kEmptyBatteryOutline : kBatteryOutline;
}

void LabelBatteries(ShipControl& command) {
  // The index is the value of batteryDirection, so batteryInfo and batteryPos must be laid out in
  // its order and be equally long.
  for (int side = 0; side < int(command.batteryInfo.size()); ++side) LabelBattery(command, batteryDirection(side));
}

}  // namespace

// Static, so that code without a ShipControl at hand can call it. Without an instance it does
// nothing.
void ShipControl::UpdateUI() {
  if (!instance) return;
  instance->UpdateBattery();
  instance->UpdateAmmoText();
}

void ShipControl::UpdateAmmoText() {
  // The first label of each array stands for the whole set: if it is there, the others are used
  // without a check.
  if (!ship || Player::IsInBaseOrTown() || !ammoText[ballCount] || !extraText[barrelCount]) return;
  for (int kind = 0; kind < mortarCount; ++kind) ShowStore(*ammoText[kind], ship->GetCargoCount(eCargo(kind)), true);
  // Shown even at zero, unlike the other kinds: an owner of a mortar should see that it has no
  // shells.
  ShowCount(*ammoText[mortarCount], ship->GetCargoCount(eCargo::explball), hasMortar);
  extraText[ballTotal]->text = std::to_string(ship->GetCargoCount(eCargo::ball));

  // With the last shells in the guns there must be no offer, or SetAmmo would open it instead of
  // passing the order for balls to LoadWith, which draws those shells for the mortar.
  freeEmergencyAmmoForVideoCurrCount = GunsHoldLastShells() ? 0 : EmergencyAmmoCount(*ship);
  const bool offered = freeEmergencyAmmoForVideoCurrCount > 0;
  buttonAmmoDoubleBall->SetActive(!offered);
  // The usual caption is put back each time and replaced only while the offer stands, so it
  // returns as soon as the offer is gone.
  UI::SetKey(extraText[ballCaption], "tAmmoBallD");
  if (offered) {
    // ShowStore has just hidden this label, because there are no balls. Its button hangs under it
    // and is needed to accept the offer, so the label comes back with no number.
    ammoText[ballCount]->object->SetActive(true);
    ammoText[ballCount]->text.clear();
    UI::SetText(extraText[ballCaption],
                Trl::GetFormat("tFreeEmergencyAmmoForVideoAd", std::to_string(freeEmergencyAmmoForVideoCurrCount)));
  }

  const bool barrels = ShowStore(*extraText[barrelCount], ship->BarrelsCount(), Player::upgrade.Has(eSkill::barrel1));
  const bool oil =
      ShowStore(*extraText[oilCount], ship->GetCargoCount(eCargo::oil), Player::upgrade.Has(eSkill::burningOil));
  ShowStore(*extraText[rumCount], ship->GetCargoCount(eCargo::rum), !ship->UsesRum());
  // One button sets the direction for both, so either of them is enough to show it.
  throwBarrelDirButton->SetActive(barrels || oil);
  // So that the dial answers an order at once.
  LabelBatteries(*this);
}

void ShipControl::UpdateThrowBarrelDir() {
  for (size_t i = 0; i < throwBarrelDirIcons.size(); ++i) {
    SetActive(throwBarrelDirIcons[i], ship && ship->GetThrowBarrelDir() == int(i));
  }
}

Task ShipControl::UpdateBatteryInfoCoroutine() {
  // The first labels come after 1.5 seconds, this delay and one period, and then every half
  // second. The loop has no end of its own.
  co_await Seconds(kFirstLabelDelay);
  while (true) {
    co_await Seconds(kLabelPeriod);
    LabelBatteries(*this);
  }
}

void HudParts::TurnBatteryDial(ShipControl& command) {
  if (!CameraMovement::t || !command.batteryPivot->IsActive()) return;
  // The heading of the camera relative to the ship, less the dial's fixed 45 degrees. With the
  // camera at 90 and the ship at 30 the dial stands at 15. It turns when either of them turns.
  const float turn = CameraMovement::t->EulerAngles().y - command.ship->object->EulerAngles().y - 45;
  command.batteryPivot->SetLocalEuler(WithZ(command.batteryPivot->LocalEuler(), turn));
  for (size_t side = 0; side < command.batteryInfo.size(); ++side) {
    Object& label = *command.batteryInfo[side]->object;
    // The labels take only the place of their markers, not their rotation, and keep their own
    // depth.
    label.SetPosition(WithZ(command.batteryPos[side]->object->Position(), label.Position().z));
  }
}

void ShipControl::UpdateSailsUIPos() {
  if (!sailsRootObject || !sailsPosForWheelVisible || !sailsPosForWheelInvisible || !sailsPosForWheelInvisiblePause) {
    return;
  }
  if (showSteeringWheelFirstDelay > 0) {
    // Counted in calls, not seconds: the sails stay where they are until this many calls have
    // passed.
    --showSteeringWheelFirstDelay;
    return;
  }
  const bool paused = Time::Scale() == 0;
  const bool wheel = IsShowSteeringWheel();
  // One number for both conditions: 0 for neither, 1 for the wheel, 2 for a pause, 3 for both. The
  // position is written only when it changes. Layouts 1 and 3 lead to the same place, since the
  // pause matters only without the wheel.
  const int layout = (paused ? 2 : 0) + (wheel ? 1 : 0);
  if (std::exchange(lastShowSteeringWheel, layout) == layout) return;

  const Ref<Object>& withoutWheel = paused ? sailsPosForWheelInvisiblePause : sailsPosForWheelInvisible;
  sailsRootObject->SetPosition((wheel ? sailsPosForWheelVisible : withoutWheel)->Position());
}

void ShipControl::OnPrepareScreenshot() {
  UpdateAmmoText();
  Message::Hide();
}

// Cannonballs for a video.

bool ShipControl::CanAddFreeEmergencyAmmoForVideo() {
  return !MultiplayerGame::instance && AdsManager::CanShowRewardedVideo(eVideoRewardType::doubleReward);
}

void ShipControl::OfferEmergencyAmmo() {
  const std::string count = std::to_string(freeEmergencyAmmoForVideoCurrCount);
  Mission_UI::MessageBoxNoTranslate(Trl::GetFormat("tFreeEmergencyAmmoForVideoQuestion", count), true,
                                    std::bind_front(&ShipControl::OnResultEmergencyAmmoForVideoAd, this));
  SoundManager::Play(eSoundFX::check_out);
}

void ShipControl::OnResultEmergencyAmmoForVideoAd(bool yes) {
  if (!yes) return;
  // The video may end after this control is gone, so it is held as a Ref and tested before the
  // result is passed on.
  AdsManager::ShowRewardedVideo(eVideoRewardType::doubleReward, 0, 0, [self = Ref<ShipControl>(this)](auto... result) {
    if (self) self->RewardVideoAdFinishedCallback(result...);
  });
}

void ShipControl::RewardVideoAdFinishedCallback(bool completed, eVideoRewardType /*type*/, int /*param1*/,
                                                int /*param2*/) {
  if (!completed || !ship) return;
  // Grants exactly the number last counted and clears it in the same step. A second call finds 0,
  // and orders for balls no longer lead to the offer.
  ship->AddAmmo(eCargo::ball, std::exchange(freeEmergencyAmmoForVideoCurrCount, 0));
  if (battery) {
    // The selected side goes first, so that it has the first claim on the new balls. The loop
    // comes to it again, but Rearm passes over a battery that has shot.
    Rearm(*ship, batteryDir);
    for (int side = 0; side < int(ship->battery.size()); ++side) Rearm(*ship, batteryDirection(side));
  }
  UpdateUI();
}
