/*
 * Runs a boarding from the search for a ship to casting off. While the panel is shut, Update looks
 * for a target at intervals and leaves the pair in `myShip` and `aShip`, on which the panel then
 * opens. A move takes two steps: a Pick method notes the kind, giver and taker through BeginMove
 * and starts the helper, and CargoHelperEnd carries the move out with the chosen amount. Moving
 * hands can also change who owns a ship. While the panel is open, Update closes it if either ship
 * is lost or the player is stranded.
 */
#include "harbour/boarding/Ship_UI_Abordage.h"

#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/boarding/BoardingHints.h"
#include "harbour/trade/CargoHelper.h"
#include "harbour/trade/HoldView.h"
#include "match/MultiplayerGame.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/story/TaskManager.h"
#include "ui/UI.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_Abordage,
          FIELDS(floatingCargoButton, circle, mainScreen, abordageScreen, title, name1, weight1, crew1, cannon1, bkg1,
                 name2, weight2, crew2, cannon2, bkg2, cargo1, cargo2, takeAllButton, captureShipButton,
                 noCaptureShipButton, castOffButton, prizeNote, hint, arrowDown, arrowUp, noSpaceWondow, helper,
                 matShip, matEnemy, matCargo),
          MESSAGES(Abordage, AbordageTakeAll, AbordageCaptureShip, AbordageMoveCrew1, AbordageMoveCrew2,
                   AbordageMoveCannon1, AbordageMoveCannon2, PutCargo, GetCargo, CargoHelperEnd, EndAbordage));

namespace {

constexpr float kSecondsToFirstSearch = 5;
constexpr float kSecondsBetweenSearches = 0.5f;
constexpr float kReachInShipLengths = 1.2f;
constexpr float kRingModelRadius = 30;
constexpr float kMaxBoardingSpeed = 3;  ///< Metres a second.
constexpr float kFreedSlaves = 1000;    ///< Enough to fill any ship.
constexpr int kCaptureExperience = 20;
constexpr int kMovingCrew = -1;
constexpr int kMovingCannons = -2;

bool IsOurs(const Ship& ship) { return ship.party == eParty::player; }

/// Negative for a ship with hands to spare.
int MissingCrew(const Manifest& m) { return ShipData::GetMinCrew(m.typeID) - m.GetCrew(); }

// A ship short of hands is measured against what she needs to sail, any other against what she can
// hold. With a minimum of 5 and berths for 40, 3 hands read "3/5" and 12 read "12/40".
std::string CrewText(const Manifest& m) {
  return fmt::format("{}/{}", m.GetCrew(), MissingCrew(m) > 0 ? ShipData::GetMinCrew(m.typeID) : ShipData::GetCrew(m));
}

std::string StatusText(const Ship& ship) {
  return fmt::format("{}: {}", Trl::Get(IsOurs(ship) ? "tYourShip" : "tOtherShip"), ship.manifest->myName);
}

/// Or the plate that says that there are none.
void ShowButtonOf(const Text& figure, bool show) {
  Object* button = figure.object->Parent();
  button->SetActive(show);
  // The plate is a sibling of the button and is found by name, "No" before the button's own, so
  // renaming one in the scene breaks the pair.
  SetActive(button->Parent()->Find("No" + button->name), !show);
}

void ShowFigures(const Ship& ship, Text* weight, Text* crew, Text* cannons) {
  UI::SetText(weight, HoldView::LoadText(*ship.manifest));
  UI::SetText(crew, CrewText(*ship.manifest));
  UI::SetText(cannons, std::to_string(ship.GetGunsTotalCount()));
  ShowButtonOf(*crew, ship.manifest->GetCrew() > 0);
  ShowButtonOf(*cannons, ship.GetGunsTotalCount() > 0);
}

void Offer(Text* figure, bool offered) { figure->object->Parent()->Send(offered ? "Enable" : "Disable"); }

// Makes a ship the player's, whether she was manned by MoveCrew, needed no more hands, or was a
// slave ship. The fleet is refreshed last, when her party and papers are already his.
void TakeShip(Ship& prize) {
  Player::captureExp = kCaptureExperience;
  TaskManager::SolveAbordage();
  prize.manifest->activeShip = true;
  prize.manifest->area = Player::area;
  prize.manifest->UpdateCargoSize();  // She may lack guns, which leave room.
  prize.party = eParty::player;
  prize.radarColor = -1;
  prize.object->Send("SetBehaviour", eAI::stay);
  prize.Stop();
  // A ship he had lost and now recovers must leave the list of losses.
  const auto isHer = [&](const LostShip& lost) { return lost.papers == prize.manifest; };
  if (std::erase_if(Player::lostShips, isHer) > 0) Mission_UI::MessageInfo("");
  // Her papers may still be in his manifest, and must not stand there twice.
  if (Player::FindManifestIndex(prize.manifest) < 0) Player::AddManifest(prize.manifest);
  ShipControl::UpdateShips();
}

void AbandonShip(Ship& ship) {
  ship.RemovePlayerShip();
  ship.object->Send("SetBehaviour", eAI::stay);
}

}  // namespace

void Ship_UI_Abordage::OnCreated() {
  // The flags are static and outlive the component, so a new one has to reset them.
  abordage = false;
  ShowBoardButton(false);
  for (Object* part : {abordageScreen.get(), cargo1.get(), cargo2.get(), circle.get()}) SetActive(part, false);
  // In a match the component goes after hiding its parts and before it becomes `instance`.
  if (MultiplayerGame::instance) return object->Destroy();
  instance = this;
  time = Time::Now() + kSecondsToFirstSearch;
}

void Ship_UI_Abordage::OnDestroyed() {
  // One that never became the instance, or has been replaced, must not clear the flags of the one
  // in use.
  if (instance.get() == this) abordage = buttonVisible = false;
}

bool Ship_UI_Abordage::IsAShip(const Ship* ship) const { return ship && ship == aShip.get(); }

// Needs `aShip`, so callers check for it first.
bool Ship_UI_Abordage::IsFloatingCargo() const { return ShipData::IsCargo(aShip->manifest->typeID); }

void Ship_UI_Abordage::Update() {
  // A change of ship starts a search at once, so that the button does not linger for the ship he
  // left.
  const bool leftShip = myShip && myShip.get() != ShipControl::GetShip();
  if (!abordage && (Time::Now() > time || leftShip)) {
    time = Time::Now() + kSecondsBetweenSearches;
    if (Player::IsInBaseOrTown()) return;
    LookForTarget();
  }
  if (!abordageScreen->IsActiveSelf()) {
    // The state of the screen decides. If something else put the panel away, the flag drops here
    // and the search resumes.
    abordage = false;
  } else if (!HasBothShips() || !aShip->IsAlive() || !myShip->IsAlive() || IsStranded()) {
    // This skips the refusal in EndAbordage, since a lost ship or a lack of hands leaves nothing
    // to wait for.
    EndAbordageNow();
  } else if (handsShown != Hands()) {
    // Whatever befell them.
    UpdateButtons();
    UpdateText();
  }
}

// Picks the pair afresh and updates the ring, the button and the hints from it. A ship that is
// sunk or has struck cannot board, so she gets no target.
void Ship_UI_Abordage::LookForTarget() {
  myShip = ShipControl::GetShip();
  const Ship* ship = myShip;
  const bool commands = ship && ship->IsAlive() && ship->party != eParty::whiteFlag;
  aShip = commands ? ShipsManager::FindShipToBoard(ship) : nullptr;
  SetActive(circle, aShip && MUI_data::Get(eCheck::showHelpers));
  // Comes before the return below, because an enemy who has not struck may be the very reason why
  // there is no target.
  if (commands) BoardingHints::ExplainDefiance(*ship);
  if (!aShip) return ShowBoardButton(false);

  // The longer of the two ships sets the reach: lengths of 30 and 20 give 36, and the ring model
  // of radius 30 is scaled by 1.2 to show it.
  const float reach = std::max(aShip->sizeV.z, ship->sizeV.z) * kReachInShipLengths;
  circle->SetPosition(aShip->object->Position());
  circle->SetLocalScale({reach / kRingModelRadius, 1, reach / kRingModelRadius});
  const float distance = Distance(aShip->object->Position(), ship->object->Position());
  // Sternway is a negative speed and passes as still.
  const bool isStill = ship->currentSpeed < kMaxBoardingSpeed;
  ShowBoardButton(distance < reach && isStill);
  if (!buttonVisible && !IsOurs(*aShip)) BoardingHints::ExplainApproach(*ship, isStill, distance, reach);
}

void Ship_UI_Abordage::ShowBoardButton(bool show) {
  buttonVisible = show;
  SetActive(floatingCargoButton, show);
  // Hiding must work without a target, while everything below reads `aShip`.
  if (!show) return;
  SetActive(floatingCargoButton->Find("TaskMarker"), !IsOurs(*aShip));  // No lesson is about his own consorts.
  UI::SetText(floatingCargoButton->Find("Whom"),
              IsFloatingCargo() ? Trl::Get("tCargoFloating") : aShip->manifest->myName);
}

void Ship_UI_Abordage::Abordage() {
  // He may have changed ships since the last search.
  myShip = ShipControl::GetShip();
  if (!HasBothShips()) return;
  myShip->Stop();
  // A slave ship does not open the panel on this click. FreeSlaves clears her mark, so a later one
  // can.
  if (aShip->IsSlaveShip()) return FreeSlaves();

  ShowBoardButton(false);
  abordageScreen->SetActive(true);
  mainScreen->SetActive(false);
  // These may still show from the last boarding.
  for (Object* part : {arrowDown.get(), arrowUp.get(), noSpaceWondow.get(), helper->object}) SetActive(part, false);
  ShowHolds();
  UI::SetKey(title, IsFloatingCargo()               ? "tPickupCargo"
                    : aShip->party == myShip->party ? "tExchangeCargo"
                                                    : "tBoarding");
  abordage = true;
  UpdateButtons();
  UpdateText();
  // Comes last, so that its message finds the panel already open.
  SearchForTreasureMap();
}

void Ship_UI_Abordage::FreeSlaves() {
  myShip->RepairCrew(kFreedSlaves);
  aShip->RepairCrew(kFreedSlaves);
  Mission_UI::MessageBox("tAbordageSlaveShip");
  aShip->SetSlaveShip(false);
  if (!IsOurs(*aShip)) TakeShip(*aShip);
}

void Ship_UI_Abordage::SearchForTreasureMap() {
  // A ship that has struck flies the white flag, so her former party has to tell whether she was a
  // pirate.
  const bool beatenPirate = aShip->party == eParty::whiteFlag && Party::IsPirate(aShip->GetPartyBeforWhiteFlag());
  if (!CanCaptureShip() || !beatenPirate || aShip->DidCheckedFindTreasureMapInCapturedShip()) return;
  // Marked before the draw, so each ship gives one chance, whatever comes of it.
  aShip->SetCheckedFindTreasureMapInCapturedShip();
  if (Player::FoundNextTreasureMap_FromCapturedPirateShip()) TellOverScreen(Trl::Get("tFoundTreasureMapInPirateShip"));
}

void Ship_UI_Abordage::EndAbordage() {
  Player::GetNumberOfShipsReadyToSail() > 0 ? EndAbordageNow() : Refuse("tCastOffNoHands");
}

int Ship_UI_Abordage::Hands() const { return myShip->GetCrewCount() + aShip->GetCrewCount(); }

// With minimums of 8 and 12, 8 hands between the ships can still be gathered on the smaller one,
// but 7 can man neither. Beside floating cargo there is no second ship to man, so having none
// ready to sail is enough.
bool Ship_UI_Abordage::IsStranded() const {
  if (Player::GetNumberOfShipsReadyToSail() > 0) return false;
  const int fewest =
      std::min(ShipData::GetMinCrew(myShip->manifest->typeID), ShipData::GetMinCrew(aShip->manifest->typeID));
  return IsFloatingCargo() || Hands() < fewest;
}

void Ship_UI_Abordage::EndAbordageNow() {
  if (ShipControl::instance) ShipControl::instance->UpdateUI();
  ShowBoardButton(false);
  abordageScreen->SetActive(false);
  mainScreen->SetActive(true);
  HideHolds();
  SetActive(helper, false);
  // Emptied cargo leaves the sea. One with goods left stays and can be boarded again. The panel
  // may be closing because `aShip` is gone, hence the first test.
  if (aShip && IsFloatingCargo() && aShip->manifest->hold->GetTotalWeight() <= 0) aShip->Remove();
  abordage = false;
}

void Ship_UI_Abordage::AbordageMoveCrew1() {
  // Floating cargo can take neither hands nor guns. AbordageMoveCrew2 needs no such test, as it
  // only takes.
  if (aShip && !IsFloatingCargo()) PickCrew(true);
}

void Ship_UI_Abordage::AbordageMoveCannon1() {
  if (aShip && !IsFloatingCargo()) PickCannons(true);
}

// Notes the kind and both sides for CargoHelperEnd. It has to succeed before a Pick method reads
// `from` or `to`.
bool Ship_UI_Abordage::BeginMove(int kind, bool giving) {
  if (!HasBothShips()) return false;
  // Puts back the usual note or hint in place of an earlier refusal.
  UpdateButtons();
  cargoType = kind;
  from = (giving ? myShip : aShip)->manifest;
  to = (giving ? aShip : myShip)->manifest;
  arrowDown->SetActive(giving);
  arrowUp->SetActive(!giving);
  return true;
}

void Ship_UI_Abordage::Refuse(std::string_view reasonKey) const {
  UI::SetText(prizeNote, Trl::Get(reasonKey));
  hint->SetActive(false);
}

void Ship_UI_Abordage::PickCrew(bool giving) {
  if (!BeginMove(kMovingCrew, giving)) return;
  // Limited by the giver's hands and the taker's free berths: 30 hands for a ship with 25 of 40
  // berths filled leave 15 to move.
  const int most = std::min(from->GetCrew(), ShipData::GetCrew(*to) - to->GetCrew());
  if (most <= 0) return Refuse("tCrewNoBerth");
  // A ship of his that gave more would leave his fleet.
  const int spare = IsOurs(*from->ship) ? std::max(-MissingCrew(*from), 1) : most;
  // From his own ship, 12 hands with a minimum of 8 make `spare` 4. One with none to spare still
  // gets 1, and moving that one makes her leave the fleet.
  helper->StartHelper(most - 1, 0, Trl::Get("tCrew"), Material::Load("cargo/crew"), object, spare);
}

void Ship_UI_Abordage::PickCannons(bool giving) {
  if (!BeginMove(kMovingCannons, giving)) return;
  // Guns come off the giver's mounts but go into the taker's hold, so it is hold space that limits
  // them.
  const int most = std::min(from->ship->GetGunsTotalCount(), to->hold->GetFreeSpaceFor(eCargo::cannon));
  if (most <= 0) return Refuse("tNoRoomAboard");
  helper->StartHelper(most - 1, Cargo::GetWeight(eCargo::cannon), Trl::Get("tCannon"), Material::Load("cargo/cannon"),
                      object);
}

void Ship_UI_Abordage::PickCargo(int kind, bool giving) {
  if (!BeginMove(kind, giving)) return;
  const auto good = eCargo(kind);
  const int room = to->hold->GetFreeSpaceFor(good);
  if (room <= 0) return noSpaceWondow->SetActive(true);
  const int most = std::min(room, from->hold->GetCount(good));
  helper->StartHelper(most - 1, Cargo::GetWeight(good), Cargo::GetName(good), Cargo::GetIcon(good), object);
}

void Ship_UI_Abordage::CargoHelperEnd(int amount) {
  // The ships may have gone while the helper was open, so they are checked again, although the
  // papers are kept alive by `from` and `to`.
  if (!from || !to || !HasBothShips()) return;
  // The negative marks are sorted out first, because MoveCargo reads `cargoType` as a good.
  if (cargoType == kMovingCannons) {
    MoveCannon(*from, *to, amount);
  } else if (cargoType == kMovingCrew) {
    MoveCrew(*from, *to, amount);
  } else {
    MoveCargo(*from->hold, *to->hold, amount);
  }
  UpdateButtons();
  UpdateText();
}

// Each move is cut to what is still there.

void Ship_UI_Abordage::MoveCargo(CargoHold& giver, CargoHold& taker, int amount) {
  const auto good = eCargo(cargoType);
  amount = std::min(amount, giver.GetCount(good));
  giver.Add(good, -amount);
  taker.Add(good, amount);
  // Guns that had none of it would stay empty.
  if (good <= eCargo::crewball) to->ship->UpdateBatteryAmmoAfterAddAmmo(good);
  // The views are built anew to show the new counts.
  ShowHolds();
}

void Ship_UI_Abordage::MoveCannon(Manifest& m1, Manifest& m2, int amount) {
  amount = std::min(amount, m1.ship->GetGunsTotalCount());
  // Guns from a prize that was never his do not count as his own. This stands before the loop,
  // which runs `amount` down to 0.
  if (IsOurs(*m1.ship) || m1.ship->hasLeftFleet) Player::special.Add(eSpecial::ownGuns, amount);
  for (; amount > 0; --amount) {
    m1.ship->RemoveOneCannon();
    m2.hold->Add(eCargo::cannon, 1);
  }
  ShowHolds();
}

// Moves hands and then settles who owns the ships. If he has 10 with a minimum of 8 and gives the
// 3 that a prize lacks, she becomes his, and his old ship, left with 7, is abandoned.
void Ship_UI_Abordage::MoveCrew(Manifest& m1, Manifest& m2, int amount) {
  if (m1.GetCrew() < 1 || m2.GetCrew() >= ShipData::GetCrew(m2)) return;
  amount = std::min(amount, m1.GetCrew());
  m1.SetCrew(m1.GetCrew() - amount);
  m2.SetCrew(m2.GetCrew() + amount);
  // The prize is taken before the giver is given up, so that he gains the one before he loses the
  // other.
  if (!IsOurs(*m2.ship) && MissingCrew(m2) <= 0) TakeShip(*m2.ship);
  if (IsOurs(*m1.ship) && MissingCrew(m1) > 0) AbandonShip(*m1.ship);
}

void Ship_UI_Abordage::AbordageTakeAll() {
  if (!HasBothShips()) return;
  CargoHold& found = *aShip->manifest->hold;
  // Room is not tested here. UpdateButtons shows this button only while the whole load fits.
  for (int good = 0; good < kCargoKinds; ++good)
    myShip->manifest->hold->Add(eCargo(good), found.GetCount(eCargo(good)));
  found.Clear();
  ShowHolds();
  UpdateButtons();
  UpdateText();
}

bool Ship_UI_Abordage::CanCaptureShip() const {
  if (!HasBothShips() || IsFloatingCargo() || IsOurs(*aShip)) return false;
  // With 12 hands and a minimum of 8 he can spare 4, which is just enough for a prize that lacks
  // 4. He then keeps exactly his minimum, so MoveCrew does not abandon his ship.
  return -MissingCrew(*myShip->manifest) >= MissingCrew(*aShip->manifest);
}

void Ship_UI_Abordage::AbordageCaptureShip() {
  if (!HasBothShips()) return;
  // Asked again, since hands may have been lost after the button was shown.
  if (CanCaptureShip()) {
    const int missing = MissingCrew(*aShip->manifest);
    if (missing > 0) {
      // MoveCrew takes the ship itself once she lacks nobody, so TakeShip must not follow here.
      MoveCrew(*myShip->manifest, *aShip->manifest, missing);
    } else {
      // With no hands to move, MoveCrew has no part in it and she is taken directly.
      TakeShip(*aShip);
    }
  }
  UpdateButtons();
  UpdateText();
}

void Ship_UI_Abordage::ShowHolds() {
  // The old views have to go first, as their references are overwritten below.
  HideHolds();
  // A click on his own hold gives and one on the other takes, through PutCargo and GetCargo.
  myShipHold = myShip->manifest->hold->Show(cargo1->Position(), object, "PutCargo", false);
  aShipHold = aShip->manifest->hold->Show(cargo2->Position(), object, "GetCargo", false);
  // So that they go with the panel when a result or a message puts it away.
  myShipHold->SetParent(cargo1->Parent());
  aShipHold->SetParent(cargo2->Parent());
}

void Ship_UI_Abordage::HideHolds() {
  if (myShipHold) myShipHold->Destroy();
  if (aShipHold) aShipHold->Destroy();
}

std::string Ship_UI_Abordage::DoubtsAboutPrize() const {
  const int missing = MissingCrew(*aShip->manifest), spare = -MissingCrew(*myShip->manifest);
  // A surplus counts as negative missing hands, and a shortage as negative spare ones. Both are
  // shown as 0.
  if (!CanCaptureShip()) return Trl::GetFormat("tCaptureCrewMissing", std::max(missing, 0), std::max(spare, 0));
  const int allowed = Player::GetMaxFleetSize();
  // A full fleet brings a warning and no more: CanCaptureShip does not ask about it.
  return Player::GetNumberOfShipsReadyToSail() < allowed ? "" : Trl::GetFormat("tCaptureFleetFull", allowed);
}

// Sets what can be done with the pair as it now stands. It reads both ships, so they must be
// there, and it writes over whatever Refuse left in the note.
void Ship_UI_Abordage::UpdateButtons() {
  const bool prize = !IsFloatingCargo() && !IsOurs(*aShip);
  captureShipButton->SetActive(CanCaptureShip());
  UI::SetKey(captureShipButton, aShip->hasLeftFleet ? "tRecoverShip" : "tCaptureShip");
  noCaptureShipButton->SetActive(prize && !CanCaptureShip());
  const int load = aShip->manifest->hold->GetTotalWeight();
  takeAllButton->SetActive(IsFloatingCargo() && load > 0 && myShip->manifest->hold->GetFreeSpace() >= load);
  const float beside = takeAllButton->LocalPosition().x;
  const bool alone = !prize && !takeAllButton->IsActiveSelf();
  // Cast off mirrors the take-all button: with that at -120 it stands at 120. When neither that
  // button nor a capture button shows, it moves to the middle.
  castOffButton->SetLocalPosition(WithX(castOffButton->LocalPosition(), alone ? 0 : -beside));

  const std::string doubts = prize ? DoubtsAboutPrize() : "";
  UI::SetText(prizeNote, doubts);
  hint->SetActive(doubts.empty());
  weight2->object->Parent()->SetActive(!IsFloatingCargo());
  // These two give, which floating cargo cannot accept.
  for (Text* figure : {crew1.get(), cannon1.get()}) Offer(figure, !IsFloatingCargo());
}

void Ship_UI_Abordage::UpdateText() {
  // Update compares this sum to notice losses. A move between the ships leaves it the same, 10 + 5
  // or 8 + 7, so whatever moves hands has to refresh the panel itself.
  handsShown = Hands();
  UI::SetText(name1, StatusText(*myShip));
  bkg1->SetMaterial(IsOurs(*myShip) ? matShip : matEnemy);
  ShowFigures(*myShip, weight1, crew1, cannon1);

  UI::SetText(name2, IsFloatingCargo() ? Trl::Get("tCargoFloating") : StatusText(*aShip));
  bkg2->SetMaterial(IsFloatingCargo() ? matCargo : IsOurs(*aShip) ? matShip : matEnemy);
  ShowFigures(*aShip, weight2, crew2, cannon2);
}
