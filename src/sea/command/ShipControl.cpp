// The fleet command's life, its list of ships, the news in port and the way out to the main menu.
#include "sea/command/ShipControl.h"

#include "cloud/account/GrantedItems.h"
#include "engine/render/Material.h"
#include "engine/render/Text.h"
#include "frame/startup/LoadingLevel.h"
#include "harbour/boarding/Ship_UI_Fight.h"
#include "harbour/fleet/MerchantsReport.h"
#include "lobby/MultiplayerNotice.h"
#include "lobby/gifts/ReceiveGifts.h"
#include "missions/jobs/IndependentMissionsReport.h"
#include "sea/MatchQueries.h"
#include "sea/camera/CameraMovement.h"
#include "sea/camera/FightView.h"
#include "sea/command/Consorts.h"
#include "sea/command/HudParts.h"
#include "sea/controller/Mission_UI.h"
#include "sea/hud/Ship_HP_bar.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "store/ads/AdsManager.h"
#include "store/offers/PortOffers.h"
#include "store/shop/GameIAPShop.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Slider.h"

COMPONENT(ShipControl,
          FIELDS(marks, rangeR, rangeL, rangeIcon, rangeIcon2, mortarRange, rangeIconMaterial, deadAngleMeter,
                 deadAngleMaterial, fireUI, showFireUIbutton, showBatteriesButton, hideBatteriesButton, gunsModeCompass,
                 noMortarBlocker, batteryPivot, batteryInfo, batteryPos, ammoText, extraText, ammoButton,
                 ammoButtonMaterial, buttonAmmoDoubleBall, throwBarrelDirButton, throwBarrelDirIcons),
          FIELDS(sailOnButton, sailOffButton, sailOnBackButton, sailOffBackButton, sailSpeedSlider, sailsRootObject,
                 sailsPosForWheelVisible, sailsPosForWheelInvisible, sailsPosForWheelInvisiblePause, zoomOnOffScreen,
                 infoLuneta, enemyHPbar, hideSpyglassButton, exitWarning, exitWarningText),
          FIELDS(keyboardHelpScreen, showShipInfoButton, hideShipInfoButton1, hideShipInfoButton2,
                 showShipsManageButton, hideShipsManageButton, showAIManageButton, hideAIManageButton, ordersWanted,
                 showCargoShopButton, hideCargoShopButton1, hideCargoShopButton2, showMapButton, hideMapButton,
                 mapOffButtons, showKeyboardInputButton, showTavernButton, showCompassButton, hideCompassButton,
                 iapShopScript),
          MESSAGES(NextShip, PreviousShip, ChangeShip, SetShipMode, ChangeShipMode, SetSail, SetSailBack,
                   OnClickBattery, Fire, FireAuto, OnChangedAutoFire, SetAmmo, SetDouble, ThrowBarrel, ThrowOil,
                   SetThrowDir, UseRum, FireMortar, MoveMortar, ZoomOnOff, ZoomOff, SwitchTopView, OnPrepareScreenshot,
                   ExitGame, ExitGameNow, ClearSavegame),
          MESSAGES(GameCondition_IsShowSteeringWheel, GameCondition_IsTopViewOn, GameCondition_IsTopViewOff,
                   GameCondition_IsTopViewDisabled));

namespace {

constexpr int kFramesBeforeFleet = 7;
constexpr int kFramesForBatteries = 3;
/// Metres. From where the camera starts, a longer ship would hide the sea behind her sails.
constexpr float kLongestHullInView = 38;
/// Degrees, with the town on the left. The camera steps aside by itself from the next ship of his row.
constexpr float kTurnToTown = -15;

// The list is replaced whole, but `index` and `ship` stay as they were. A caller must then look
// the controlled ship up again, as StepThroughFleet and UpdateShips do.
void ReadFleet(ShipControl& command) {
  const std::vector<Ship*> spawned = Player::GetSpawnedShipsInThisArea();
  command.ships.assign(spawned.begin(), spawned.end());
}

std::optional<int> PlaceInFleet(const ShipControl& command, const Ship* ship) {
  for (size_t i = 0; i < command.ships.size(); ++i) {
    if (command.ships[i].get() == ship) return int(i);
  }
  return std::nullopt;
}

/// Steps from wherever the controlled ship stands in the fleet as it is now.
void StepThroughFleet(ShipControl& command, int step) {
  ReadFleet(command);
  // The new list may hold her at another place. If `index` was 2 and she now stands at 0, a step
  // forward goes to 1, not 3. If she has left the fleet, the old number is the starting point.
  command.index = PlaceInFleet(command, command.ship).value_or(command.index);
  command.ChangeShip(step);
}

bool HasUsableMortar(const Ship& ship) {
  const MultiplayerGame* match = MultiplayerGame::instance;
  return ship.manifest->upgrade.Has(eUpgrade::mortar1) && (!match || match->gameConfig.useMortars);
}

}  // namespace

ShipControl::ShipControl() = default;
ShipControl::~ShipControl() = default;

void ShipControl::OnCreated() {
  // The scene may be the first of the run.
  if (!MUI_data::ready) MUI_data::Load();
  instance = this;
  follow = rangeIcon->Find("Follow");
  rIr = rangeIcon->GetInChildren<Renderer>();
  rI2r = rangeIcon2->GetInChildren<Renderer>();
  rRr = rangeR->GetInChildren<Renderer>();
  rLr = rangeL->GetInChildren<Renderer>();
  // PlaceNoGoWedge gives these parts a position and heading in the world, so they are cut loose
  // from their parents and no parent's turning carries them along.
  for (Object* part : deadAngleMeter) part->SetParent(nullptr);
  SetActive(zoomOnOffScreen[1], false);
  SetActive(noMortarBlocker, false);
}

Task ShipControl::StartYielded() {
  co_await Frames(kFramesBeforeFleet);
  throwTime = Time::Now();
  if (Player::IsInBaseOrTown()) HudParts::HideNoGoWedge(*this);
  // Ships may spawn later than the scene, so the list is read once a frame until it has somebody.
  // Until then `ready` stays false and Update does nothing.
  for (ReadFleet(*this); ships.empty(); ReadFleet(*this)) co_await NextFrame();

  if (sailSpeedSlider)
    sailSpeedSlider->valChangedCallback = std::bind_front(&ShipControl::OnSailSpeedChangedCallback, this);
  ready = true;
  MUI_data::SetFloat(eSlider::shipSpeed, 1);
  for (Ship* member : ships) member->object->Send("SetBehaviour", member->manifest->aiType);
  ActivateShip();
  if (ship && ship->sizeV.z > kLongestHullInView && !Player::IsInBaseOrTown()) CameraMovement::FrameShip(*ship);
  co_await Frames(kFramesForBatteries);

  // ActivateShip picks no battery in port, so this is where one is first selected there. At sea it
  // asks for starboard a second time, after the wait.
  SetBattery(batteryDirection::right);
  UpdateAmmoText();
  StartTask(UpdateBatteryInfoCoroutine());
  StartTask(UpdatePlayerAndEnemyInfo());
  UpdateThrowBarrelDir();
  if (Player::IsInBaseOrTown()) {
    ArriveInPort();
  } else if (!MultiplayerGame::instance) {
    StartTask(Consorts::Watch(ordersWanted, hideAIManageButton));
  }
}

void ShipControl::ArriveInPort() {
  if (ship) ship->Stop();
  if (ships.size() > 1) CameraMovement::TurnOrbitTo(kTurnToTown);
  UpdateShipMode();
  for (Ship* member : ships) {
    if (member) member->Stop();
  }
  Message::Hide();

  CheckInfoAboutIndependentMissions();
  if (Player::IsInBase()) CheckInfoAboutMerchantsAuto();
  CheckAddItemsFromCloud();
  CheckAddPlayerGiftsFromCloud();
  CheckAddItemsFromPromoSku();
  CheckMultiplayerModeInfo();
  ShowOfferWallPromotion();
}

void ShipControl::Update() {
  if (!ready) return;
  KeepBusiness();
  // A sunk ship may still be the controlled one, so being afloat is tested apart from having a
  // ship: the readouts further down need just the ship, the wedge also needs her alive.
  const bool afloat = ship && ship->IsAlive();
  if (!afloat) ZoomOff();
  if (afloat && !Player::IsInBaseOrTown() && !Ship_UI_Fight::fight) {
    HudParts::PlaceNoGoWedge(*this);
  } else {
    HudParts::HideNoGoWedge(*this);
  }
  // One who only watches a match can still chat.
  if (!ship) return MultiplayerGame::instance ? UpdateKeyboard() : void();
  HudParts::TurnBatteryDial(*this);
  UpdateReloadRings();
  UpdateKeyboard();
  HudParts::SteerByTilt(*this);
  if (AreMortarsOutOfPlay()) SetActive(noMortarBlocker, true);
}

/// Neither a power cut nor a display that goes away undoes what he has settled.
void ShipControl::KeepBusiness() {
  const bool hudShown = IngameUI::IsVisible();
  // True for the one frame in which the HUD comes back after being hidden, which is taken as a
  // window closing. `hudWasShown` starts out true, so a scene that opens with the HUD up does not
  // count as a closing.
  const bool windowClosed = hudShown && !hudWasShown;
  hudWasShown = hudShown;
  if (windowClosed && Player::IsInBaseOrTown() && Player::HasUnsavedBusiness()) Player::Save();
}

void ShipControl::LateUpdate() {
  CarryMarks();
  if (ready && ship) UpdateSailsUIPos();
}

void ShipControl::CarryMarks() {
  // With no ship the marks are hidden first and the method leaves after that, so they do not stay
  // behind on the water.
  marks->SetActive(ship && ship->IsAlive() && !Ship_UI_Fight::fight);
  if (!ship) return;
  marks->SetPosition(ship->object->Position());
  marks->SetRotation(ship->object->Rotation());
  // The camera goes over to the ring only with somebody to see there.
  const bool aiming = battery && fireUI->IsActiveSelf();
  const bool hasTarget = FightView::Face(*ship, aiming ? std::optional(batteryDir) : std::nullopt);
  // `follow` hangs under the ring, so its place is set anew on each call: on the ring when there
  // is a target, else back on the ship. GetShipCameraCenter hands out `follow` in battle stance,
  // so this choice decides what the camera circles.
  follow->SetPosition((hasTarget ? rangeIcon.get() : ship->object)->Position());
}

// The fleet.

Ship* ShipControl::GetShip() { return instance ? instance->ship.get() : nullptr; }

std::vector<Ref<Ship>> ShipControl::GetShips() { return instance ? instance->ships : std::vector<Ref<Ship>>(); }

bool ShipControl::HasShips() { return instance && !instance->ships.empty(); }

Object* ShipControl::GetShipCameraCenter() {
  Ship* controlled = GetShip();
  if (!controlled) return nullptr;
  const bool laysGuns = controlled->mode == eShipMode::guns && !Ship_UI_Fight::fight;
  return laysGuns && instance->follow ? instance->follow.get() : controlled->object;
}

void ShipControl::SelectShip(Ship* s) {
  if (!instance) return;
  // Searches the list as it stands, without reading the fleet again; a ship that is not in it
  // changes nothing.
  if (const auto place = PlaceInFleet(*instance, s)) {
    instance->index = *place;
    instance->ActivateShip();
  }
}

void ShipControl::AddShip(Ship* s) {
  if (instance && !PlaceInFleet(*instance, s)) instance->ships.emplace_back(s);
}

void ShipControl::RemoveShip(Ship* s) {
  if (!instance) return;
  // Control passes on while she is still in the list, since the step counts from her place.
  if (s == instance->ship) instance->ChangeShip(1);
  if (const auto place = PlaceInFleet(*instance, s)) {
    // The last ship fills the gap, so the order changes and `index` can go stale. With A, B, C and
    // C controlled at 2, removing A leaves C, B, and C is now at 0. StepThroughFleet looks her up
    // again before it counts.
    instance->ships[*place] = instance->ships.back();
    instance->ships.pop_back();
  }
}

void ShipControl::UpdateShips() {
  if (!instance) return;
  ReadFleet(*instance);
  if (instance->ships.empty()) {
    instance->ship = nullptr;
  } else if (!PlaceInFleet(*instance, instance->ship)) {
    // The step then lands on (-1 + 1) % count = 0, the first ship. While the controlled ship is
    // still in the fleet this is skipped, so that a refresh does not disturb her battery or
    // stance.
    instance->index = -1;
    instance->ChangeShip(1);
  }
}

void ShipControl::NextShip() { StepThroughFleet(*this, 1); }

void ShipControl::PreviousShip() { StepThroughFleet(*this, -1); }

void ShipControl::ChangeShip(int i) {
  MUI_data::SetFloat(eSlider::shipSpeed, 1);
  if (sailSpeedSlider) sailSpeedSlider->UpdateSquarePos();
  CameraMovement::town = nullptr;
  if (const int count = int(ships.size()); count > 0) {
    // Wraps round at both ends. With three ships, forward from 2 gives 3 % 3 = 0 and back from 0
    // gives 2. A fleet of one gives the same ship, who is then activated afresh.
    index = i > 0 ? (index + 1) % count : index > 0 ? index - 1 : count - 1;
  }
  ActivateShip();
  UpdateBattery();
}

void ShipControl::ActivateShip() {
  // An empty fleet gets here too, since ChangeShip calls this whatever the count; the controlled
  // ship then stays as she was.
  if (index < 0 || index >= int(ships.size())) return;
  // The spyglass goes down with the ship that it was used on.
  if (ship != ships[index]) ZoomOff();
  ship = ships[index];
  if (!ship) return;

  if (sailSpeedSlider) sailSpeedSlider->UpdateSquarePos();
  // Brings the marks to the new ship at once instead of leaving them at the old one until
  // LateUpdate.
  CarryMarks();
  hasMortar = HasUsableMortar(*ship);
  mortarRange->SetActive(hasMortar);
  // The old battery may belong to the previous ship. In port no new one is picked here, and
  // UpdateBattery and UpdateReloadRings take null as nothing to aim.
  battery = nullptr;
  if (!Player::IsInBaseOrTown()) SetBattery(batteryDirection::right);
  SetShipMode(ship->mode);
  UpdateAmmoText();
  UpdateShipMode();
  UpdateThrowBarrelDir();
}

// Leaving.

std::string ShipControl::LeavingWarning() {
  const MultiplayerGame* match = MultiplayerGame::instance;
  // Outside a match this saves the game as a side effect, and a save that succeeds leaves nothing
  // to warn of. In a match nothing is saved here, and the match itself says whether leaving is
  // free.
  if (match ? match->IsExitGameWithoutWarning() : Player::Save()) return "";
  if (!match) return Trl::Get(Player::job.Has() ? "tExitWarningWithJob" : "tExitWarning");
  std::string warning =
      Trl::Get(match->IsExitGameWithoutPenalty() ? "tExitWarningMultiNoPenalty" : "tExitWarningMultiWithPenalty");
  if (!match->IsExitGameWithoutFairnessPenalty()) warning += "\n" + Trl::Get("tExitWarningMulti2FairnessRating");
  return warning;
}

void ShipControl::ExitGame() {
  const std::string warning = LeavingWarning();
  if (warning.empty()) return ExitGameNow();
  exitWarning->SetActive(true);
  exitWarningText->text = warning;
  exitWarningText->object->Send("TextChanged");
}

void ShipControl::ExitGameNow() { StartTask(ExitGameNowYielded()); }

Task ShipControl::ExitGameNowYielded() {
  if (MultiplayerGame::instance) {
    // A match is left by way of its own return to base; the save and the main menu further down
    // are not reached.
    co_await Mission_UI::inst->BackFromMissionToBase(eBackFromMulti::Exit);
    co_return;
  }
  Player::SaveOnExitToMainMenu();
  // Cleared after the save, so that OnQuitting finds nothing to do if the game is closed before
  // the menu has loaded.
  Player::initialized = false;
  co_await NextFrame();
  LoadingLevel::LoadLevel(LoadingLevel::levelMainMenu, false);
}

/// Whoever closes the window in port has done his business there all the same.
void ShipControl::OnQuitting() {
  if (!Player::initialized || MultiplayerGame::instance) return;
  SetActive(Scene::Find("MUI_Camera"), false);  // Some windows book a deal's effect on his name as they close.
  Player::SaveOnExitToMainMenu();
}

void ShipControl::ClearSavegame() { Player::ClearSavegame(false); }

// The news in port.

void ShipControl::CheckInfoAboutIndependentMissions() { StartTask(::CheckInfoAboutIndependentMissions()); }
// The leading `::` picks the free function of the same name, here and in its neighbours. Without
// it the name would find this member, which returns no task to start.
void ShipControl::CheckInfoAboutMerchantsAuto() { StartTask(::CheckInfoAboutMerchantsAuto()); }
void ShipControl::CheckAddItemsFromCloud() { StartTask(::CheckAddItemsFromCloud()); }
void ShipControl::CheckAddPlayerGiftsFromCloud() { StartTask(::CheckAddPlayerGiftsFromCloud()); }
void ShipControl::CheckAddItemsFromPromoSku() { StartTask(::CheckAddItemsFromPromoSku()); }
void ShipControl::CheckMultiplayerModeInfo() { StartTask(::CheckMultiplayerModeInfo()); }
void ShipControl::ShowOfferWallPromotion() { StartTask(::ShowOfferWallPromotion()); }

void ShipControl::ShowOfferWallPromotionResultCallback(bool ret) {
  if (ret) AdsManager::ShowAdNetworkOfferWall();
}
