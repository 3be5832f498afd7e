/*
 * Three tasks run side by side: one places the smuggler and the ring, one looks several times a
 * second for damage or a ship alongside, and one brings a patrol after a delay. They share
 * `smuggler`, `myShip` and the flags `fight` and `dealDone`, which decide whether trade is still
 * open. A deal, an offence and the patrol all end in SendOff(), which gives her new orders and
 * hides the ring.
 */
#include "missions/scripts/Mission_Smuggler.h"

#include "engine/render/Renderer.h"
#include "frame/components/GameAnalytics.h"
#include "missions/scripts/Referee.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/cargo/CargoHold.h"
#include "state/factions/Party.h"
#include "state/factions/Reputation.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/IngameUI.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/weather/Weather.h"

COMPONENT(Mission_Smuggler, FIELDS(circle));

namespace {

constexpr float kRendezvousMetres = 200;
constexpr float kDealMetres = 50;
constexpr float kDealTenthKnots = 40;
/// They buy this much even with a full hold.
constexpr int kSmallestLot = 5;
constexpr float kPatrolStepSeconds = 15;
constexpr std::array kPatrolMetres{400.0f, 500.0f};

constexpr int kDealReputation = 1;
constexpr int kEmptyHandedReputation = -1;
constexpr int kTreacheryReputation = -5;
constexpr int kSeenByPatrolReputation = -3;

}  // namespace

void Mission_Smuggler::OnCreated() {
  if (!circle) return;
  circle->SetActive(false);
  cr = circle->Get<Renderer>();
}

void Mission_Smuggler::Start() {
  Party::SetFriend(eParty::player, eParty::smugglers);
  StartTask(SmugglersShip());
  StartTask(Idle());
  StartTask(OtherShip());
  Mission_UI::MessageBox("tMeetSmuggler");
}

Task Mission_Smuggler::SmugglersShip() {
  co_await Frames(3);
  co_await Referee::UntilPlayerHasShip();
  myShip = ShipControl::GetShip();

  const int typeID = ShipData::GetSmugglerShip(Player::maxMap);
  const Vec3 spot = Referee::PointNearPlayer(kRendezvousMetres, Referee::kCloseRoom);
  smuggler = &Referee::Launch(typeID, spot, eParty::smugglers, eAI::stay);
  // Kinds up to eCargo::ball keep their stock; the later ones are emptied, which makes room for
  // what she is to buy.
  for (int goods = int(eCargo::ball) + 1; goods < kCargoKinds; ++goods) {
    smuggler->manifest->hold->ClearCargo(eCargo(goods));
  }
  if (circle) {
    circle->SetActive(true);
    circle->SetPosition(smuggler->object->Position());
    circle->SetParent(smuggler->object);
  }
  Weather::SetWindDirection(myShip->object->Position() - smuggler->object->Position());
}

Task Mission_Smuggler::Idle() {
  while (true) {
    co_await Seconds(0.1f);
    if (MUI_Fade::IsFading() || !IngameUI::IsVisible()) continue;
    // This comes before the deal, so that damage closes the trade within the same pass. `dealDone`
    // is not asked, so shooting at her after the sale still costs reputation.
    if (!fight && AreSmugglersHurt()) TakeOffence("tSmugglersAttacked", kTreacheryReputation);
    // Read afresh on each pass, because the ship under command can change or be gone;
    // IsAlongside() copes with null.
    myShip = ShipControl::GetShip();
    if (!fight && !dealDone && IsAlongside()) MakeDeal();
    if (cr) cr->Enable(MUI_data::Get(eCheck::showHelpers));
  }
}

bool Mission_Smuggler::AreSmugglersHurt() const {
  // Each condition counts as 1 when whole, so 1 + 1 + 0.9 = 2.9 already means harm.
  return smuggler && smuggler->HullCondition(true) + smuggler->HullCondition(false) + smuggler->SailCondition() < 3;
}

bool Mission_Smuggler::IsAlongside() const {
  return smuggler && myShip && Distance(smuggler->object->Position(), myShip->object->Position()) < kDealMetres &&
         myShip->GetSpeedKN() < kDealTenthKnots;
}

void Mission_Smuggler::MakeDeal() {
  const eCargo goods = Cargo::GetSmugglerCargo(Player::area);
  CargoHold& ours = *myShip->manifest->hold;
  CargoHold& theirs = *smuggler->manifest->hold;
  // With 30 aboard and room for 2, max(5, 2) allows 5 and 5 are sold; with only 3 aboard, 3 are
  // sold. An empty hold gives 0 and offends them.
  const int amount = std::min(ours.GetCount(goods), std::max(kSmallestLot, theirs.GetFreeSpaceFor(goods)));
  if (amount <= 0) return TakeOffence("tSmugglersNotHappy", kEmptyHandedReputation);

  const int price = amount * Cargo::SellPriceSmuggler(goods);
  Player::AddGold(price);
  Player::AddReputationSmuggler(kDealReputation);
  ours.Add(goods, -amount);
  theirs.Add(goods, amount);
  // Without this the next pass of Idle() would sell again, as the ships are still alongside.
  dealDone = true;

  Mission_UI::MessageBoxNoTranslate(fmt::format("{} {} {}", Trl::Get("tSmugglerDealDone"), price, Trl::Get("tcoins")));
  SendOff(eAI::sailAway);
  GameAnalytics::LogMissionVictory(eMission::smuggler);
  SoundManager::Play(eSoundFX::mission_succeed);
}

void Mission_Smuggler::TakeOffence(const std::string& complaintKey, int reputation) {
  fight = true;
  Mission_UI::MessageBox(complaintKey);
  Player::AddReputationSmuggler(reputation);
  // Takes back the friendship that Start() declared.
  Party::ResetFriends();
  SendOff(eAI::escape);
  SoundManager::Play(eSoundFX::mission_failed);
}

void Mission_Smuggler::SendOff(eAI behaviour) {
  if (smuggler) smuggler->object->Send("SetBehaviour", behaviour);
  SetActive(circle, false);
}

Task Mission_Smuggler::OtherShip() {
  // A draw of 6 makes the patrol wait 90 seconds. It comes whether or not the deal is done by
  // then.
  co_await Seconds(kPatrolStepSeconds * float(Random::Range(4, 10)));
  co_await Referee::UntilHudShows();
  co_await Referee::UntilPlayerHasShip();

  const int typeID = ShipData::GetMilitaryShip(Player::maxMap);
  const eParty nation = Party::GetRandomParty();
  const std::string closedPorts = Reputation::Change(kSeenByPatrolReputation, nation);
  for (float distance : kPatrolMetres) {
    Referee::Launch(typeID, Referee::PointNearPlayer(distance, Referee::kSeaRoom), nation, eAI::attackWeaker);
  }
  Mission_UI::MessageBoxNoTranslate(Trl::Get("tSmugglersPatrol") + closedPorts);
  // Set directly and not through TakeOffence(), so the smugglers' reputation is untouched. It also
  // stops Idle() from punishing later damage to them.
  fight = true;
  SendOff(eAI::escape);
}
