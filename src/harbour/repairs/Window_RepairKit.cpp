/*
 * Shows which repairs the player's ship can get at sea and carries them out, either with one unit
 * of material or all at once. ShowText picks up the ship and writes the counts and lines; Update
 * then greys out the buttons by the Can functions, and the handlers ask the same functions again
 * before they spend anything. The three crafts run through shared helpers driven by the tables at
 * the top, while kits have their own path, which a finished video can also enter. A repair ends in
 * ShowText, so goods and rations must be booked before that call.
 */
#include "harbour/repairs/Window_RepairKit.h"

#include "engine/physics/Collider.h"
#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/repairs/ShipDefects.h"
#include "match/MultiplayerGame.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Window_RepairKit, FIELDS(text), MESSAGES(RepairHull, RepairSail, MountCannon, RepairNow));

namespace {

constexpr int kPointsPerUnit = 5;
constexpr float kPointsPerKit = 1000;    ///< For each side of the hull and each end of the rig.
constexpr float kAsGoodAsWhole = 3.95f;  ///< The sum of those four conditions.
constexpr size_t kWoodLine = 1, kClothLine = 3, kGunLine = 5, kKitCount = 6, kKitLine = 7;

/// How often a match lets one ship make one kind of repair.
struct Ration {
  // Pointers to members let one type serve all four kinds of repair: the count lives in the ship,
  // and the limit is asked of the running match.
  int Ship::*used;
  int (MultiplayerGame::*limit)() const;
  const char* spentKey;

  // Needs a running match, since it goes through the instance without a check. IsSpent tests for
  // one first, and SpentText is called just where IsSpent has said yes.
  int Limit() const { return (MultiplayerGame::instance.get()->*limit)(); }
  // Outside a match nothing is rationed, though the counters still rise. With a limit of 3, the
  // third repair brings the count to 3 and a fourth is refused.
  bool IsSpent(const Ship& ship) const { return MultiplayerGame::instance && ship.*used >= Limit(); }
  std::string SpentText() const { return Trl::GetFormat(spentKey, Limit()); }
};

struct Craft {
  eCargo material;
  eSkill skill;
  const char* skilledKey;
  const char* unskilledKey;
  Ration ration;
};

constexpr Ration kKits{&Ship::usedRepairKits, &MultiplayerGame::GetMaxUsedRepairKits,
                       "tRepairsRapairKitUsedLimitInMultiplayerGame"};
constexpr Craft kCarpentry{
    eCargo::wood,
    eSkill::woodCraft,
    "tRepairsWood",
    "tRepairsWoodNo",
    {&Ship::usedWoodCraft, &MultiplayerGame::GetMaxUsedRepairWoodCraft, "tRepairsWoodUsedLimitInMultiplayerGame"}};
constexpr Craft kSailmaking{
    eCargo::sailCloth,
    eSkill::sailCraft,
    "tRepairsSail",
    "tRepairsSailNo",
    {&Ship::usedSailCraft, &MultiplayerGame::GetMaxUsedRepairSailCraft, "tRepairsSailUsedLimitInMultiplayerGame"}};
constexpr Craft kGunnery{
    eCargo::cannon,
    eSkill::cannonCraft,
    "tRepairsCannon",
    "tRepairsCannonNo",
    {&Ship::usedCannonRepair, &MultiplayerGame::GetMaxUsedCannonRepair, "tCannonRepairUsedLimitInMultiplayerGame"}};

// A null ship counts as not afloat, so callers may pass the window's reference before a ship has
// been found.
bool IsAfloat(const Ship* ship) { return ship && ship->manifest->GetHull() > 0 && ship->manifest->GetHullLeft() > 0; }

// IsAfloat comes first because the tests after it dereference the ship. The callers below rely on
// that too, and read the manifest just when this returns true.
bool CanPractise(const Craft& craft, const Ship* ship) {
  return IsAfloat(ship) && Player::upgrade.Has(craft.skill) && ship->GetCargoCount(craft.material) > 0 &&
         !craft.ration.IsSpent(*ship);
}

// The caller must have passed CanPractise, as nothing here checks that a unit is left in the hold.
void UseMaterial(const Craft& craft, Ship& ship) {
  ++(ship.*craft.ration.used);
  ship.manifest->hold->Add(craft.material, -1);
}

void ShowCraft(const Craft& craft, const Ship& ship, Text* count, Text* line) {
  UI::SetText(count, std::to_string(ship.GetCargoCount(craft.material)));
  // A spent ration is reported ahead of a missing skill.
  if (craft.ration.IsSpent(ship)) return UI::SetText(line, craft.ration.SpentText());
  UI::SetKey(line, Player::upgrade.Has(craft.skill) ? craft.skilledKey : craft.unskilledKey);
}

bool CanFreeRepairForVideo() { return !MultiplayerGame::instance && FreeForVideo::IsOnOffer(); }

bool CanRepairAll(const Ship* ship) {
  if (!IsAfloat(ship)) return false;
  const float condition =
      ship->HullCondition(true) + ship->HullCondition(false) + ship->SailConditionFront() + ship->SailConditionBack();
  // A little wear passes as whole: four conditions of 0.99 make 3.96 and are refused, while three
  // of 1 and one of 0.9 make 3.9 and can be mended.
  if (condition >= kAsGoodAsWhole) return false;
  // While there are kits in hand the video is not considered; with none, it is the one way left,
  // and that outside a match.
  return Player::special.GetRepairKitCount() > 0 ? !kKits.IsSpent(*ship) : CanFreeRepairForVideo();
}

bool CanRepairHull(const Ship* ship) {
  return CanPractise(kCarpentry, ship) && ShipDefects::Of(*ship->manifest).hull > 0;
}

bool CanRepairSail(const Ship* ship) {
  return CanPractise(kSailmaking, ship) && ShipDefects::Of(*ship->manifest).sails > 0;
}

bool CanMountCannon(const Ship* ship) {
  return CanPractise(kGunnery, ship) && ShipDefects::Of(*ship->manifest).guns > 0;
}

/// Greyed out, it still takes a click, to no effect: a fight may change what can be mended under his finger.
void Offer(const Text* line, bool possible) {
  // The button is found by name under the text's parent, so renaming or moving it in the scene
  // breaks this.
  Object* use = line->object->Parent()->Find("Use");
  UI::SetEnabled(use, possible);
  // Comes after SetEnabled, so that the collider ends up on whatever that call did to it.
  use->Require<BoxCollider>().Enable(true);
}

}  // namespace

void Window_RepairKit::Update() {
  Offer(text[kWoodLine], CanRepairHull(ship));
  Offer(text[kClothLine], CanRepairSail(ship));
  Offer(text[kGunLine], CanMountCannon(ship));
  Offer(text[kKitLine], CanRepairAll(ship));
}

void Window_RepairKit::ShowText() {
  ship = ShipControl::GetShip();
  if (!ship) return;
  ShowCraft(kCarpentry, *ship, text[0], text[1]);
  ShowCraft(kSailmaking, *ship, text[2], text[3]);
  ShowCraft(kGunnery, *ship, text[4], text[5]);
  ShowKits();
}

void Window_RepairKit::ShowKits() {
  const int kits = Player::special.GetRepairKitCount();
  UI::SetText(text[kKitCount], std::to_string(kits));
  // A spent ration is told first, even with kits in hand, to agree with CanRepairAll.
  if (kKits.IsSpent(*ship)) {
    UI::SetText(text[kKitLine], kKits.SpentText());
  } else if (kits > 0) {
    UI::SetKey(text[kKitLine], "tRepairsRapairKit");
  } else if (CanFreeRepairForVideo()) {
    // Replaces the 0 written above, as this offer needs no kit.
    UI::SetText(text[kKitCount], "");
    UI::SetKey(text[kKitLine], "tRepairsFreeRepairKidForVideoAd");
  } else {
    UI::SetKey(text[kKitLine], "tRepairsRapairKitNo");
  }
}

void Window_RepairKit::RepairHull() {
  if (!CanRepairHull(ship)) return;
  UseMaterial(kCarpentry, *ship);
  // The two sides are compared again before each of the five points, because a point just mended
  // may have changed the answer.
  for (int point = 0; point < kPointsPerUnit; ++point) {
    ship->RepairHull(ship->HullCondition(false) < ship->HullCondition(true), 1);
  }
  ShowText();
}

void Window_RepairKit::RepairSail() {
  if (!CanRepairSail(ship)) return;
  UseMaterial(kSailmaking, *ship);
  for (int point = 0; point < kPointsPerUnit; ++point) {
    ship->RepairSail(ship->SailConditionBack() < ship->SailConditionFront(), 1);
  }
  ShowText();
}

void Window_RepairKit::MountCannon() {
  if (!CanMountCannon(ship)) return;
  ship->RepairCannons(1);
  UseMaterial(kGunnery, *ship);
  if (Player::special.Has(eSpecial::ownGuns)) Player::special.Add(eSpecial::ownGuns, -1);
  ShowText();
}

void Window_RepairKit::RepairNow() {
  ship = ShipControl::GetShip();
  if (!CanRepairAll(ship)) return;
  if (Player::special.GetRepairKitCount() > 0) {
    // The kit is booked before the repair because DoFullRepair ends by rewriting the counts.
    Player::special.AddRepairKit(-1);
    ++ship->usedRepairKits;
    DoFullRepair();
  } else {
    // No kit or ration is booked on this path. Question, video and repair follow one another
    // through the two callbacks below, and a no or an unfinished video ends it without a repair.
    FreeForVideo::Ask("tFreeRepairForVideoQuestion", CallbackTo(this, &Window_RepairKit::OnResultFreeRepairForVideoAd));
  }
}

void Window_RepairKit::DoFullRepair() {
  // Checked again because time passes between the question and the end of a video, and the ship
  // may be lost meanwhile.
  if (!IsAfloat(ship)) return;
  for (bool side : {true, false}) {
    ship->RepairHull(side, kPointsPerKit);
    ship->RepairSail(side, kPointsPerKit);
  }
  // The shortfall is read once, before the first gun goes in: 4 missing guns mean 4 calls.
  for (int missing = ShipDefects::Of(*ship->manifest).guns; missing > 0; --missing) ship->RepairCannons(1);
  ShowText();
}

void Window_RepairKit::OnResultFreeRepairForVideoAd(bool yes) {
  if (yes) FreeForVideo::Play(CallbackTo(this, &Window_RepairKit::RewardVideoAdFinishedCallback));
}

void Window_RepairKit::RewardVideoAdFinishedCallback(bool completed, eVideoRewardType, int, int) {
  if (completed) DoFullRepair();
}
