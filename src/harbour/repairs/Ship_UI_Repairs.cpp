/*
 * Sells repairs in single steps and builds the full repair out of the same steps. UpdateStatus
 * measures the damage and sets a flag for each trade that has something to mend and gold for one
 * step; the buttons, the quoted price and the discount follow from those flags. DoFullRepair
 * starts from the flags and discount of the last refresh, uses the flags up as it goes, and
 * refreshes at the end. The repair earned by a video goes through the same loop without touching
 * the gold.
 */
#include "harbour/repairs/Ship_UI_Repairs.h"

#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/repairs/ShipDefects.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_Repairs,
          FIELDS(shipName, statusHull, statusSail, statusGuns, barHull, barSail, barGuns, statusWood, statusSailcloth,
                 statusCannons, buttonRepairHull, buttonRepairSails, buttonRepairGuns, buttonFullRepair,
                 fullRepairPrice, beyondMeans),
          MESSAGES(OnRepairHull, OnRepairSails, OnRepairGuns, OnFullRepair, GameCondition_CanShowFreeRepairForVideo,
                   OnFreeRepairForVideoAd));

namespace {

// A limit on the loop of the full repair, which otherwise ends only when every trade reports that
// it can do no more.
constexpr int kMostRounds = 10000;

/// A tenth for each level of the base's shipyard.
int Discount(int price) {
  const ManifestPtr shipyard = Player::GetShipyardManifestInThisBase();
  // Whole numbers, rounded down: a price of 95 at level 1 gives 95 * 1 / 10 = 9. Without a
  // shipyard here there is no discount.
  return shipyard ? price * shipyard->b_level / 10 : 0;
}

int PriceOf(const ShipDefects& defects) {
  return defects.hull * Cargo::hullRepairPrice + defects.sails * Cargo::sailRepairPrice +
         defects.guns * Cargo::cannonMountPrice;
}

bool PayForStep(int price, bool forFree) {
  // Gold equal to the price is enough. A free step skips both the test and the charge but still
  // raises the changes counter.
  if (!forFree && Player::GetGold() < price) return false;
  if (!forFree) Player::AddGold(-price);
  Player::RaiseChangesCounter();
  return true;
}

/// Tells whether a step can be bought.
bool ShowOffer(int defect, int price, Text* priceLabel, Object* button) {
  // The price is that of one step, not of the whole defect: 40 points at 3 gold each can be
  // started with 5 gold.
  const bool possible = defect > 0 && Player::GetGold() >= price;
  UI::SetText(priceLabel, std::to_string(price));
  UI::SetEnabled(button, possible);
  return possible;
}

}  // namespace

void Ship_UI_Repairs::OnEnabled() { SetManifest(SelectedManifest()); }

void Ship_UI_Repairs::SetManifest(ManifestPtr mi) {
  m = std::move(mi);
  if (!m) return UI::SetText(shipName, "");
  ShipControl::SelectShip(m->ship);
  UpdateStatus();
}

bool Ship_UI_Repairs::HasShip() const { return m && m->ship; }

void Ship_UI_Repairs::UpdateStatus() {
  // The figures come from the manifest but the bars from the live ship, so both are needed.
  if (!HasShip()) return;
  const int gunPlaces = ShipDefects::GunPlaces(*m);
  UI::SetText(shipName, fmt::format("{} {}", ShipData::GetTypeName(m->typeID), m->myName));
  UI::SetText(statusHull,
              fmt::format("{}  {}/{}/{}", Trl::Get("tHull"), m->GetHull(), m->GetHullLeft(), ShipData::GetHull(*m)));
  UI::SetText(statusSail,
              fmt::format("{}  {}/{}/{}", Trl::Get("tSail"), m->GetSail(), m->GetSailBack(), ShipData::GetSail(*m)));
  UI::SetText(statusGuns, fmt::format("{}  {}/{}", Trl::Get("tGunsE"), m->GetTotalGunsCount(), gunPlaces));
  // The mean of the two sides: 0.8 and 0.6 show as 0.7.
  UI::SetProgress(barHull, (m->ship->HullCondition(true) + m->ship->HullCondition(false)) / 2);
  UI::SetProgress(barSail, m->ship->SailCondition());
  // At least 1 below the line, so that a ship with no place for guns does not divide by zero.
  UI::SetProgress(barGuns, float(m->GetTotalGunsCount()) / float(std::max(1, gunPlaces)));

  const ShipDefects defects = ShipDefects::Of(*m);
  // The three flags must be set before UpdateFullRepair, which prices only the trades they allow.
  repair_hull = ShowOffer(defects.hull, Cargo::hullRepairPrice, statusWood, buttonRepairHull);
  repair_sails = ShowOffer(defects.sails, Cargo::sailRepairPrice, statusSailcloth, buttonRepairSails);
  repair_guns = ShowOffer(defects.guns, Cargo::cannonMountPrice, statusCannons, buttonRepairGuns);
  UpdateFullRepair();
}

void Ship_UI_Repairs::UpdateFullRepair() {
  const int price = CalcGoldForFullRepair();
  discount = Discount(price);
  std::string line = fmt::format("{}: {}", Trl::Get("tFullRepairPrice"), price);
  if (discount > 0) line += fmt::format(" - {}", discount);
  UI::SetText(fullRepairPrice, CanRepairAnything() ? line : "");
  SetActive(fullRepairPrice->object->Find("Discounted"), discount > 0);
  UI::SetEnabled(buttonFullRepair, CanRepairAnything());
  // Priced without regard to the flags, unlike the sum above. It is shown when there is damage but
  // not the gold for even one step.
  const int fullPrice = PriceOf(ShipDefects::Of(*m));
  const bool beyond = fullPrice > 0 && !CanRepairAnything();
  UI::SetText(beyondMeans, beyond ? Trl::GetFormat("tRepairBeyondMeans", fullPrice) : "");
}

// A trade whose single step is too dear is left out entirely. With 30 gold, 10 points of hull at 2
// and one gun at 50 are quoted as 20, not 70.
int Ship_UI_Repairs::CalcGoldForFullRepair() const {
  const ShipDefects defects = ShipDefects::Of(*m);
  return PriceOf({.hull = repair_hull ? defects.hull : 0,
                  .sails = repair_sails ? defects.sails : 0,
                  .guns = repair_guns ? defects.guns : 0});
}

void Ship_UI_Repairs::OnRepairHull() {
  if (RepairHull(false)) UpdateStatus();
}

void Ship_UI_Repairs::OnRepairSails() {
  if (RepairSails(false)) UpdateStatus();
}

void Ship_UI_Repairs::OnRepairGuns() {
  if (RepairGuns(false)) UpdateStatus();
}

bool Ship_UI_Repairs::RepairHull(bool forFree) {
  // Payment is tested last because it takes the gold at once; put earlier, it would charge for a
  // ship with nothing to mend.
  if (!HasShip() || ShipDefects::Of(*m).hull <= 0 || !PayForStep(Cargo::hullRepairPrice, forFree)) return false;
  // The two sides are compared anew at every step, and equal values give true. The 1 is the single
  // point just paid for.
  m->ship->RepairHull(m->GetHull() >= m->GetHullLeft(), 1);
  return true;
}

bool Ship_UI_Repairs::RepairSails(bool forFree) {
  if (!HasShip() || ShipDefects::Of(*m).sails <= 0 || !PayForStep(Cargo::sailRepairPrice, forFree)) return false;
  m->ship->RepairSail(m->GetSail() >= m->GetSailBack(), 1);
  return true;
}

bool Ship_UI_Repairs::RepairGuns(bool forFree) {
  if (!HasShip() || ShipDefects::Of(*m).guns <= 0 || !PayForStep(Cargo::cannonMountPrice, forFree)) return false;
  m->ship->RepairCannons(1);
  return true;
}

/// The three trades take turns, so that too little gold is spread over all of them.
void Ship_UI_Repairs::DoFullRepair(bool forFree) {
  // Credited before the steps, which then charge their full prices. With gold enough for a quoted
  // 200 and a shipyard of level 2, he gets 40 and pays 200, so 160 in all.
  if (!forFree) Player::AddGold(discount);
  for (int round = 0; round < kMostRounds && CanRepairAnything(); ++round) {
    // A flag that has fallen is not tried again, so the flags only go from true to false. With 2
    // points of hull, 1 of sails and no guns missing, the first round mends both, the second the
    // hull alone, and the third finds nothing and ends the loop.
    repair_hull = repair_hull && RepairHull(forFree);
    repair_sails = repair_sails && RepairSails(forFree);
    repair_guns = repair_guns && RepairGuns(forFree);
  }
  Player::RaiseChangesCounter();
  // The loop has used the flags up, so they are worked out again here along with the labels and
  // buttons.
  UpdateStatus();
}

void Ship_UI_Repairs::GameCondition_CanShowFreeRepairForVideo(GameConditionResult& condition) {
  // Only ever sets the result to true; otherwise the condition keeps the value it came with.
  if (FreeForVideo::IsOnOffer() && CanRepairAnything()) condition.result = true;
}

void Ship_UI_Repairs::OnFreeRepairForVideoAd() {
  // The question, the video and the repair are chained by callbacks, and a refusal or an
  // unfinished video ends the chain with nothing changed.
  FreeForVideo::Ask("tFreeRepairForVideoQuestion", CallbackTo(this, &Ship_UI_Repairs::OnResultFreeRepairForVideoAd));
}

void Ship_UI_Repairs::OnResultFreeRepairForVideoAd(bool yes) {
  if (yes) FreeForVideo::Play(CallbackTo(this, &Ship_UI_Repairs::RewardVideoAdFinishedCallback));
}

void Ship_UI_Repairs::RewardVideoAdFinishedCallback(bool completed, eVideoRewardType, int, int) {
  if (completed) DoFullRepair(true);
}
