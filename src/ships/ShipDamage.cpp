// What hits and collisions do to a ship, how she strikes or sinks, and how she is mended.
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "match/MultiplayerGame.h"
#include "net/session/MultiplayerConfig.h"
#include "sea/ambience/CrashSound.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/Consorts.h"
#include "sea/command/ShipControl.h"
#include "sea/weapons/CannonBall.h"
#include "sea/weapons/CannonBattery.h"
#include "sea/weapons/Effects.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/Ship_Collision.h"
#include "ships/ShipsManager.h"
#include "ships/ai/ShipAI.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/hints/Said.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundManager.h"
#include "ui/sound/eSoundFX.h"
#include "ui/text/Trl.h"

using ShipRules::Loss;
using ShipRules::Verdict;

namespace {

// A cosine: 0.9 is about 26 degrees, so a hit within that angle of the keel line goes to the bow
// or stern and the rest to a broadside.
constexpr float kEndOnAlignment = 0.9f;
constexpr int kHitCannonsChance = 7;  // percent
/// Round shot also costs this fraction of its damage in canvas and in men.
constexpr float kSplinterDivisor = 10;
/// Keeps a peer's absurd amount within an int.
constexpr float kLargestDamage = 1e9f;

constexpr float kScreamGapSeconds = 0.5f;
constexpr float kScreamSeconds = 2;
constexpr float kScreamRange = 200;
constexpr float kCrashGapSeconds = 7;
constexpr float kHardestCrash = 5;  // metres a second
constexpr float kReefHullShare = 0.07f;
constexpr float kSinkingEffectSeconds = 30;
constexpr float kCargoSurfacesSeconds = 6;
constexpr float kAgroundSeconds = 4;
constexpr float kSoundSideExposure = 0.3f;  ///< Of her crew to grape.

// The hit point is a static of CannonBall, so it has to be set before damage is applied: the side,
// the sail sector and the battery that suffer are read from it. BeginCrash sets it for collisions.
Vec3 ToHitPoint(const Ship& ship) { return Normalize(CannonBall::hitPos - ship.object->Position()); }

bool IsHitToStarboard(const Ship& ship) { return Dot(ToHitPoint(ship), ship.object->Right()) > 0; }

batteryDirection StruckBattery(const Ship& ship) {
  const float ahead = Dot(ToHitPoint(ship), ship.object->Forward());
  if (ahead > kEndOnAlignment) return batteryDirection::front;
  if (ahead < -kEndOnAlignment) return batteryDirection::back;
  return IsHitToStarboard(ship) ? batteryDirection::right : batteryDirection::left;
}

bool StrikesGun(const Ship& ship, batteryDirection side) {
  const int chance = ship.isMultiplayer ? MultiplayerConfig::hitCannonsChance : kHitCannonsChance;
  return ship.GetBattery(side) && Random::Range(0, 100) < chance;
}

void KnockOutGun(Ship& ship, batteryDirection side) {
  const int index = ship.HitBatteryCannons(side);
  if (index >= 0 && MultiplayerGame::instance) MultiplayerGame::instance->OnHitBatteryCannons(&ship, int(side), index);
}

void Scream(const Ship& ship) {
  // The clock belongs to the class, not to the ship, so screams come at least half a second apart
  // whoever utters them. BeginCrash reads and stamps the same clock.
  if (ship.CrewCondition() <= 0 || Time::Now() <= Ship::soundTime + kScreamGapSeconds || !CameraMovement::t) return;
  if (DistanceSquared(CameraMovement::t->Position(), ship.object->Position()) >= Square(kScreamRange)) return;
  Ship::soundTime = Time::Now();
  Effects::Show(ship.screams, ship.object->Position(), kScreamSeconds);
}

/// Until she strikes: by the same volley, perhaps.
void ExplainSoundSide(Ship& ship, float exposure) {
  const auto resists = ShipRules::Resists(ship);
  // By CrewExposure, less than 0.3 means that the struck side has more than 0.8 of its hull left.
  // A side at 0.9 gives 0.2 and earns the hint, one at 0.7 gives 0.4 and does not.
  if (exposure >= kSoundSideExposure || !resists()) return;
  if (MultiplayerGame::instance || !MUI_data::Get(eCheck::showHelpers)) return;
  if (!Said::Before("tMsgSoundSide")) Message::Tell(Trl::Get("tMsgSoundSide"), resists);
}

/// Her flag comes down, but the balls of the same broadside are on their way.
void ReportLostPrize(Ship& ship, eParty byParty) {
  const bool prize = ship.party == eParty::whiteFlag && !Party::IsPlayer(ship.GetPartyBeforWhiteFlag()) &&
                     !ShipData::IsCargo(ship.manifest->typeID);
  if (MultiplayerGame::instance || ship.IsAlive() || byParty != eParty::player || !prize) return;
  Message::Tell(Trl::Get("tMsgPrizeSunk"));
}

/// One crash counts once, however long the two grind together.
bool BeginCrash(const Ship& ship, const Contact& contact, CrashSound::Kind kind) {
  // A true answer starts the seven-second wait and plays the sound, so callers check the strength
  // of the blow first. It also moves the shared hit point to the contact, from which HitHull then
  // picks the side.
  if (!ship.IsAlive() || Time::Now() <= Ship::soundTime + kCrashGapSeconds) return false;
  Ship::soundTime = Time::Now();
  CrashSound::Play(kind, ship.object->Position());
  CannonBall::hitPos = contact.point;
  return true;
}

/// Land or a reef. The tag of land tells only where trees grow.
bool IsWithGround(const Contact& contact) {
  static const LayerMask ground = Layers::Mask("Island") | Layers::Mask("Reefs");
  return ground.Has(contact.other->object->Layer());
}

void RunOntoReef(Ship& ship, const Contact& contact, float impact) {
  if (impact <= 1 || !BeginCrash(ship, contact, CrashSound::rock)) return;
  // The loss grows with the hull, so large ships do not shrug off a reef. With 400 points a side,
  // an impact of 3 costs 84 points, and one of 5 or more costs 140.
  const float damage = std::min(impact, kHardestCrash) * float(ShipData::GetHull(*ship.manifest)) * kReefHullShare;
  ship.HitHull(damage, ship.party, true);
  if (ship.IsControlled()) Message::Tell(Trl::Get("tMsgReef"));
}

void BeRammed(Ship& ship, const Contact& contact, float impact) {
  const auto* zone = contact.other->object->Get<Ship_Collision>();
  const Ship* rammer = zone ? zone->GetShip() : nullptr;
  const eParty byParty = rammer ? rammer->party : ship.party;
  // Of the two ships in a collision a match leaves one to another device. She must not use up the crash for both.
  if (impact <= 2 || ShipRules::Judge(ship, byParty) == Verdict::ignore) return;
  if (!BeginCrash(ship, contact, CrashSound::ship)) return;
  // Outside a match the player's ships sound the crash but lose no hull to the other ship.
  if (ship.party == eParty::player && !MultiplayerGame::instance) return;
  // Impact counts from one metre a second and stops growing at six. An impact of 4 by a rammer
  // whose multiplier is 10 costs 30 points, before random rounding.
  const float damage = std::min(impact - 1, kHardestCrash) * (rammer ? rammer->GetRamMul() : 1);
  ship.HitHull(damage, byParty, true);
}

void RunAground(const Ship& ship, float impact) {
  if (!ship.IsControlled() || Player::IsInBaseOrTown()) return;
  SoundManager::Play(eSoundFX::run_aground);
  Message::Remind(Trl::Get("tMsgAground"), kAgroundSeconds);
  if (impact > 2 && ship.IsAlive()) CrashSound::Play(CrashSound::sand, ship.object->Position());
}

bool IsBoarded(const Ship& ship) { return ship.aiShip && ship.aiShip->abordageFight; }

/// Two hulls would hold each other by their sails for as long as these draw. So who has any set slips off sideways,
/// towards the nearer end of the other.
void SlipClear(Ship& ship, const Ship& other, const Contact& contact) {
  constexpr float kSlipSpeed = 3;  // metres a second
  constexpr float kHelmOver = 25;  // degrees
  const bool drives = ship.IsAlive() && !ship.anchored && !ship.updateFromNet && ship.sailState != eSailState::none;
  if (!drives || IsBoarded(ship) || IsBoarded(other)) return;
  const Vec3 starboard = ship.object->Right();
  // The offset between the two centres, measured along her own beam, picks the side: if she lies
  // to starboard of the other, she slips to starboard.
  Vec3 way = starboard * Sign(Dot(ship.object->Position() - other.object->Position(), starboard));
  if (other.party == eParty::whiteFlag && &ship == ShipControl::GetShip()) {
    // He may well have run into a beaten ship in order to board her, until he steers away from her. Off a crate, any
    // touch of the helm would slip him.
    way = starboard * Sign(ship.stern);
    // The helm must be at least 25 degrees over, and the way must not point steeply against the
    // contact normal: a product below -0.5 is an angle of more than 120 degrees.
    const bool steersAway = std::abs(ship.stern) >= kHelmOver && Dot(way, contact.normal) >= -0.5f;
    if (!steersAway || ShipData::IsCargo(other.manifest->typeID)) return;
  }
  ship.PushTo(way * kSlipSpeed);
}

/// A crew from an old save may already be above the most.
int Raised(int value, float by, int most) {
  // Fractions are dropped and the value never falls. With a most of 100, 40 plus 2.6 gives 42, 95
  // plus 12.7 gives 100, and 110 stays 110.
  return std::max(value, TruncateToInt(std::min(float(value) + by, float(most))));
}

}  // namespace

bool Ship::IsAlive() const { return manifest->hull > 0 && manifest->hullLeft > 0; }

float Ship::HullCondition(bool right) const { return HullCondition(*manifest, right); }

// Each side is measured against the whole of GetHull, not half of it: 150 points to starboard out
// of 200 is 0.75, whatever port has left.
float Ship::HullCondition(const Manifest& papers, bool right) {
  return float(right ? papers.hull : papers.hullLeft) / float(ShipData::GetHull(papers));
}

// The mean of both sectors, each with GetSail as its full value: 80 and 40 out of 100 give 0.6.
// The floor of one avoids a division by zero for a ship without sails.
float Ship::SailCondition() const {
  return (float(manifest->sail) + float(manifest->sailBack)) * 0.5f / float(std::max(ShipData::GetSail(*manifest), 1));
}

float Ship::SailSectorCondition(bool front) const { return SailSectorCondition(*manifest, front); }

float Ship::SailSectorCondition(const Manifest& papers, bool front) {
  return float(front ? papers.sail : papers.sailBack) / float(std::max(ShipData::GetSail(papers), 1));
}

float Ship::CrewCondition() const { return float(manifest->crew) / float(std::max(ShipData::GetCrew(*manifest), 1)); }

int Ship::GetCrewCount() const { return manifest->crew; }

int Ship::GetHP(hpType kind) const {
  switch (kind) {
    case hpType::hull: return manifest->hull;
    case hpType::sail: return manifest->sail;
    case hpType::crew: return manifest->crew;
    default: return 0;
  }
}

// Rounds at random so that the average is kept: 2.3 becomes 3 in about three cases of ten,
// otherwise 2. Plain truncation would lose small shares such as 0.4 entirely.
int Ship::ProcessDamage(float damage) {
  damage = std::min(damage, kLargestDamage);
  const int whole = TruncateToInt(damage);
  return Random::Value() < damage - float(whole) ? whole + 1 : whole;
}

void Ship::Hit(float damage, hpType kind, eParty byParty) {
  if (IsImmuneOn() || !IsAlive()) return;
  switch (kind) {
    case hpType::expl: HitHull(damage, byParty, false); break;
    case hpType::crew: HitCrew(damage, true, byParty); break;
    case hpType::sail: HitSail(damage, byParty); break;
    // Kinds without a case of their own count as round shot: 50 points of damage put 50 to the
    // hull, 5 to the sails and 5 to the crew.
    default:
      // A match takes the hull's share first, as from a report: a crew that gives up lets the sea have the rest.
      if (MultiplayerGame::instance) HitHull(damage, byParty, false);
      HitSail(damage / kSplinterDivisor, byParty);
      HitCrew(damage / kSplinterDivisor, false, byParty);
      if (!MultiplayerGame::instance) HitHull(damage, byParty, false);
  }
  ReportLostPrize(*this, byParty);
  // The match hears of the blow even if Judge had the damage ignored, but not of one without a
  // party.
  if (byParty != eParty::num && MultiplayerGame::instance) MultiplayerGame::instance->OnShipHit(this, byParty);
}

void Ship::HitHull(float damage, eParty byParty, eParty hitByParty, bool fromColl) {
  const bool playerIsInAMenu = !MultiplayerGame::instance && party == eParty::player && !IngameUI::IsVisible();
  if (IsImmuneOn() || playerIsInAMenu) return;
  const batteryDirection side = StruckBattery(*this);
  const bool right = IsHitToStarboard(*this);

  const Verdict verdict = ShipRules::Judge(*this, byParty);
  if (verdict == Verdict::ignore) return;
  if (verdict == Verdict::reportToOwner) {
    // Here another device owns her, so her points stay as they are. Only the totals for the owner
    // grow, with the damage not yet rounded.
    if (StrikesGun(*this, side)) ++netClientHitBattery[size_t(side)];
    (right ? netClientDamageHull : netClientDamageHullLeft) += damage;
    netClientDamageHullFromColl = fromColl;
    return;
  }

  const int points = ProcessDamage(damage);
  if (StrikesGun(*this, side)) KnockOutGun(*this, side);
  ShipRules::Take(*this, right ? Loss::hullRight : Loss::hullLeft, points, byParty, verdict);
  UpdateHullTexture();
  if (!fromColl) ShipRules::WarnUnderAttack(*this, points, hitByParty);
  Consorts::WarnIfHoled(*this, "tConsortHoled");
  // Take has already lowered the struck side, so this shows whether she is lost. Later balls can
  // bring a lost ship here again, and Founder itself stops at one that is already sinking.
  if (IsAlive()) return;

  ShipRules::Founder(*this, byParty, hitByParty);
  if (verdict == Verdict::applyForPausedOwner) {
    Log::Info("netPausedSink = true");
    netPausedSink = true;
  }
}

void Ship::HitSail(float damage, eParty byParty) {
  // Without this, a ship that never had sails would reach RetireIfDismasted, which takes two
  // sectors at zero for a ship shot to a standstill.
  if (ShipData::GetSail(*manifest) <= 0) return;
  const bool back = Dot(ToHitPoint(*this), object->Forward()) < 0;

  const Verdict verdict = ShipRules::Judge(*this, byParty);
  if (verdict == Verdict::ignore) return;
  if (verdict == Verdict::reportToOwner) {
    (back ? netClientDamageSailBack : netClientDamageSail) += damage;
    return;
  }

  // The fold of the sails scales the damage only where it is applied. The totals for the owner are
  // kept without it.
  const int points = ProcessDamage(damage * GetSailFold(back));
  ShipRules::Take(*this, back ? Loss::sailBack : Loss::sailFront, points, byParty, verdict);
  ShipRules::WarnUnderAttack(*this, points, byParty);
  ShipRules::TearSails(*this, back, float(points));
  ShipRules::RetireIfDismasted(*this, byParty);
}

void Ship::HitCrew(float damage, bool reduceByHull, eParty byParty) {
  if (IsImmuneOn()) return;
  const bool right = IsHitToStarboard(*this);
  // Grape is held off by what is left of the struck side, while splinters from round shot reach
  // the crew in full.
  const float exposure = reduceByHull ? ShipRules::CrewExposure(*this, right) : 1;
  const float felt = exposure * damage;
  if (felt > 0.99f) Scream(*this);

  const Verdict verdict = ShipRules::Judge(*this, byParty);
  if (verdict == Verdict::ignore) return;
  if (verdict == Verdict::reportToOwner) {
    // Shielded damage is totalled by side and before the reduction, apart from direct damage, so
    // the side's state can still be reckoned in later.
    float& behindHull = right ? netClientDamageCrewReduceRight : netClientDamageCrewReduceLeft;
    (reduceByHull ? behindHull : netClientDamageCrewDirect) += damage;
    return;
  }

  const int points = ProcessDamage(felt);
  ShipRules::Take(*this, Loss::crew, points, byParty, verdict);
  ShipRules::WarnUnderAttack(*this, points, byParty);
  // A crew gives up only on a plain apply. For a paused owner the losses are booked, but this step
  // is left out.
  if (verdict == Verdict::apply && ShipRules::IsShorthanded(*this)) ShipRules::GiveUp(*this, byParty);
  if (byParty == eParty::player) ExplainSoundSide(*this, exposure);
}

// Gives the index of the gun that was hit, or -1 without a battery, and KnockOutGun tells the
// match only of an index from zero up.
int Ship::HitBatteryCannons(batteryDirection side) {
  CannonBattery* guns = GetBattery(side);
  if (!guns) return -1;
  const int index = guns->Hit(-1);
  RecordGuns(side);
  return index;
}

void Ship::RemoveOneCannon() {
  for (batteryDirection side : kBatteryDirections) {
    if (CannonBattery* guns = GetActiveBattery(side)) {
      guns->RemoveOneCannon();
      return RecordGuns(side);
    }
  }
}

float Ship::GetRamMul() const {
  return ShipData::GetRamDamage(manifest->typeID) * (manifest->upgrade.Has(eUpgrade::ram) ? 3.0f : 1.0f);
}

void Ship::OnContactEnter(const Contact& contact) {
  const std::string& own = contact.own->object->tag;
  const std::string& other = contact.other->object->tag;
  if (own != "ColHull" && own != "ColBow") return;
  const float impact = Length(contact.relativeVelocity);
  // The tag is tested before the layer, because the Reefs layer also counts as ground, and she
  // would then merely run aground without damage.
  if (other == "ColReef") {
    RunOntoReef(*this, contact, impact);
  } else if (own == "ColHull" && (other == "ColHull" || other == "ColBow")) {
    // It is the struck hull that suffers. A ship whose bow runs into another's hull takes nothing
    // from that contact, while the other ship arrives here with the bow as the opposing zone.
    BeRammed(*this, contact, impact);
  } else if (IsWithGround(contact)) {
    RunAground(*this, impact);
  }
}

void Ship::OnContactStay(const Contact& contact) {
  if (IsWithGround(contact)) {
    lastAgroundTime = Time::Now();
    sinkingHitGround |= sinking;  // It would hold the wreck up for ever.
  }
  if (const Ship* ship = Ship_Collision::ShipOf(*contact.other)) SlipClear(*this, *ship, contact);
}

void Ship::HoistWhiteFlag() {
  // A second call would otherwise store the white flag as her former party, and the checks for a
  // prize rely on that party.
  if (party == eParty::whiteFlag) return;
  SetPartyBeforWhiteFlag(party);
  party = eParty::whiteFlag;
}

void Ship::RemovePlayerShip() {
  // The flag goes first because it stores the former party that isPrize is worked out from.
  // Callers that need her old party must ask before this call.
  HoistWhiteFlag();
  hasLeftFleet = true;
  manifest->activeShip = false;
  UnloadAllAmmo();  // Whoever gets her back finds it in her hold.
  MultiplayerGame* match = MultiplayerGame::instance;
  const bool isPrize = !Party::IsPlayer(partyBeforeWhiteFlag);
  // LoseShip is reached only for his own ship outside a match. For a prize or in a match the
  // manifest is removed below instead.
  const bool salvaged = !match && !isPrize && Player::LoseShip(manifest);
  dontCreateCargo |= salvaged;  // It turns up with her.
  if (match || isPrize) Player::RemoveManifest(manifest);
  ShipControl::UpdateShips();
  match ? match->OnRemovedPlayerShip(this) : Player::MournShip({manifest, IsAlive(), salvaged});
}

void Ship::Sink() {
  if (sinking) return;
  ShipsManager::Remove(this);
  sinking = true;
  // She had struck, and he may have hoped to have her back.
  const auto lost = std::ranges::find(Player::lostShips, manifest, &LostShip::papers);
  if (lost != Player::lostShips.end()) Player::MournShip({manifest, false, lost->salvaged});
  if (shadow) shadow->Destroy();
  // With starboard gone the sign is -1 and highSide points to port. If only port is gone, it
  // points to starboard.
  sinkingRotation = manifest->hull <= 0 ? -1 : 1;
  rb->freezeHeight = false;
  object->Send("SetBehaviour", eAI::stay);

  const Vec3 position = object->Position();
  const Vec3 highSide = object->Right() * float(sinkingRotation);
  // The effect is placed ahead, where her way carries her, and towards the low side: at a speed of
  // 4 that is 12 ahead and 3 across. The cargo comes up astern on the high side, apart from it.
  const Vec3 grave = position + object->Forward() * currentSpeed * 3.0f - highSide * 3.0f;
  Effects::Show(sinkingFX, WithY(grave, 0.5f), kSinkingEffectSeconds, object->Rotation());
  if (!MultiplayerGame::instance && !ShipData::IsWhaler(manifest->typeID)) {
    StartTask(CreateCargo(position - object->Forward() * 5.0f + highSide * 2.0f, kCargoSurfacesSeconds));
  }
}

// The flag means left here, but right in HullCondition. A lost ship cannot be mended, and a repair
// is marked with no party behind it.
void Ship::RepairHull(bool left, float points) {
  if (!IsAlive()) return;
  int& side = left ? manifest->hullLeft : manifest->hull;
  side = Raised(side, points, ShipData::GetHull(*manifest));
  UpdateHullTexture();
  ShipRules::MarkChanged(*this, eParty::num);
}

void Ship::RepairSail(bool back, float points) {
  if (!IsAlive()) return;
  int& sector = back ? manifest->sailBack : manifest->sail;
  sector = Raised(sector, points, std::max(ShipData::GetSail(*manifest), 1));
  ShipRules::MendSails(*this, back, points);
  ShipRules::MarkChanged(*this, eParty::num);
}

void Ship::RepairCrew(float hands) {
  manifest->crew = Raised(manifest->crew, hands, ShipData::GetCrew(*manifest));
  ShipRules::MarkChanged(*this, eParty::num);
}

// A pass that mends nothing ends the loop. With a count of 3, two guns down on one side and one on
// another, the first pass mends one on each, the second mends the last, and the third finds the
// count used up.
void Ship::RepairCannons(int count) {
  // One gun to each side in turn.
  for (bool mounted = true; mounted;) {
    mounted = false;
    for (batteryDirection side : kBatteryDirections) {
      CannonBattery* guns = GetBattery(side);
      if (count > 0 && guns && manifest->HasBattery(side) && guns->HasDamagedCannons()) {
        guns->HealCannon();
        --count;
        mounted = true;
      }
    }
  }
  RecordGuns();
  ShipRules::MarkChanged(*this, eParty::num);
}

// Each half shows the condition of its own side, so this has to follow a change of hull points and
// also a change of material, as in SetColor.
void Ship::UpdateHullTexture() {
  if (hullForDestruction) hullForDestruction->OwnMaterial()->SetFloat("_HP", HullCondition(true));
  if (hullForDestructionLeft) hullForDestructionLeft->OwnMaterial()->SetFloat("_HP", HullCondition(false));
}
