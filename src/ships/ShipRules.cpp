/*
 * Settles which device counts a blow in a match, books the loss in the ship's manifest, and
 * carries out what follows when she is lost or gives up. Damage code asks Judge first and passes
 * the verdict to Take, which lowers the points and keeps the tallies. It then checks for a lost
 * hull, a short crew or bare masts and calls Founder, GiveUp or RetireIfDismasted. The last two
 * can send a fatal blow back through Ship::HitHull, so such a ship also ends in Founder. Both
 * Founder and GiveUp look for a remaining respawn before they do anything else.
 */
#include "ships/ShipRules.h"

#include "frame/time/TimeManager.h"
#include "harbour/boarding/BoardingHints.h"
#include "match/MultiplayerGame.h"
#include "missions/jobs/Job.h"
#include "sea/MatchQueries.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/sails/Sail.h"
#include "state/Player.h"
#include "state/daily/ChallangeOfTheDay.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/Message.h"
#include "ui/sound/SoundManager.h"
#include "ui/sound/eSoundFX.h"
#include "ui/text/Trl.h"

namespace ShipRules {
namespace {

/// Where one kind of loss is kept and counted.
struct Account {
  using Entry = void (MultiplayerGame::*)(Ship*, float, eParty);

  // Pointers to members let Take treat the kinds of loss alike. A row is picked by the number of
  // its Loss, so rows and enumerators must keep the same order.
  int Manifest::*value;
  int Ship::*takenInPause;
  Entry received;
  Entry dealtInPause;
};

/// By Loss.
constexpr Account kAccounts[] = {
    {&Manifest::hull, &Ship::netPausedDamageHull, &MultiplayerGame::AddReceivedHullDamage,
     &MultiplayerGame::AddDealtHullDamageOnPaused},
    {&Manifest::hullLeft, &Ship::netPausedDamageHullLeft, &MultiplayerGame::AddReceivedHullDamage,
     &MultiplayerGame::AddDealtHullDamageOnPaused},
    {&Manifest::sail, &Ship::netPausedDamageSail, &MultiplayerGame::AddReceivedSailDamage,
     &MultiplayerGame::AddDealtSailDamageOnPaused},
    {&Manifest::sailBack, &Ship::netPausedDamageSailBack, &MultiplayerGame::AddReceivedSailDamage,
     &MultiplayerGame::AddDealtSailDamageOnPaused},
    {&Manifest::crew, &Ship::netPausedDamageCrew, &MultiplayerGame::AddReceivedCrewDamage,
     &MultiplayerGame::AddDealtCrewDamageOnPaused},
};

// Turns points into a number of sails: with 120 points to a full sector of four sails, 30 points
// are worth one sail.
float SailsWorth(const Ship& ship, bool back, float points) {
  return points / float(std::max(ShipData::GetSail(*ship.manifest), 1)) * float(ship.sailsCount[back]);
}

void SetSeaAlight(const Ship& ship) {
  if (const Object* fireOnWater = Templates::Load("FireOnWater")) fireOnWater->Clone(ship.object->Position());
}

bool HasRespawnLeft(const Ship& ship) {
  return IsMatchOfType(eMultiGameType::eMultiGameTypeRoyale) &&
         ship.netRespawnsCnt < MultiplayerGame::instance->gameConfig.respawnCnt;
}

bool WouldRatherBurn(const Ship& ship) {
  if (ship.party == eParty::whiteFlag) return false;
  // Nobody takes prizes in a match, which would wait for ever for one that has struck.
  if (ship.party == eParty::smugglers || MultiplayerGame::instance) return true;
  const bool prizeWanted = Player::job.Has() && Player::job.IsJobCaptureShip();
  return Party::IsPirate(ship.party) && !Player::openWorld && !prizeWanted;
}

}  // namespace

void Call(const Ship& ship, eSoundFX sound) {
  if (ship.IsControlled()) SoundManager::Play(sound);
}

// Keeps a blow from counting twice when several devices see it. If B's ball strikes A's ship, A's
// device ignores it, because the party is another player's, while B's device finds its own party
// and reports the damage to A. If A is paused, B's device applies it instead.
Verdict Judge(const Ship& ship, eParty byParty) {
  if (!MultiplayerGame::instance) return Verdict::apply;
  const MultiplayerPlayer* local = MultiplayerGame::instance->GetLocalPlayer();
  if (ship.IsMultiplayerClient()) {
    if (!local || byParty != local->party) return Verdict::ignore;
    return ship.IsMultiplayerClientPaused() ? Verdict::applyForPausedOwner : Verdict::reportToOwner;
  }
  if (!Party::IsNetPlayer(byParty)) return Verdict::apply;
  const eParty owner = ship.TrueParty();
  const bool byOtherPlayer = Party::IsNetPlayer(owner) ? byParty != owner : local && byParty != local->party;
  return byOtherPlayer ? Verdict::ignore : Verdict::apply;
}

void Take(Ship& ship, Loss loss, int points, eParty byParty, Verdict verdict) {
  const Account& account = kAccounts[size_t(loss)];
  const bool paused = verdict == Verdict::applyForPausedOwner;
  int& value = (*ship.manifest).*account.value;
  // No more is taken than is there, and nothing for negative points: 20 points against 8 left
  // count as 8, in the tallies as well.
  const int taken = std::max(std::min(value, points), 0);

  if (!ship.isMultiplayer && ship.TrueParty() != Player::party) Player::missionDamage += taken;
  if (MultiplayerGame* match = MultiplayerGame::instance) {
    (match->*(paused ? account.dealtInPause : account.received))(&ship, float(taken), byParty);
  }
  value -= taken;

  if (paused) {
    ship.*account.takenInPause += taken;
    ship.netSetPausedHP = true;
  } else {
    MarkChanged(ship, byParty);
  }
}

void MarkChanged(Ship& ship, eParty byParty) {
  ship.netSetHP = true;
  ship.netHitByParty = byParty;
}

void WarnUnderAttack(const Ship& ship, int points, eParty byParty) {
  const bool byEnemy = byParty != eParty::num && byParty != ship.party;
  if (points <= 0 || !byEnemy || !ship.IsAlive()) return;
  Call(ship, eSoundFX::under_attack);
  // At the pace of a long passage any ship of his would be beaten before he has seen who fires.
  if (ship.party != eParty::player || MultiplayerGame::instance || Time::ChosenScale() <= TimeManager::x3speed) return;
  TimeManager::ReturnToNormalSpeed();
  Message::Tell(Trl::Get("tMsgUnderFire"));
}

// A whole side still lets a tenth through, one at half lets 0.6 through, and one at zero gives
// 1.1, more than the full damage.
float CrewExposure(const Ship& ship, bool right) { return 1.1f - ship.HullCondition(right); }

void TearSails(Ship& ship, bool back, float points) { ship.sailDamage[back] += SailsWorth(ship, back, points); }

// RepairSail hands back what it did not use, so the work passes from sail to sail within the
// sector until it is spent.
void MendSails(Ship& ship, bool back, float points) {
  float left = SailsWorth(ship, back, points);
  for (Sail* sail : ship.object->GetAllInChildren<Sail>()) {
    if (left > 0 && sail->IsBack() == back) left = sail->RepairSail(left);
  }
}

void Founder(Ship& ship, eParty byParty, eParty hitByParty) {
  MultiplayerGame* match = MultiplayerGame::instance;
  // Where she reappears is for her owner to say.
  if (!ship.IsMultiplayerClient() && HasRespawnLeft(ship)) return ship.NetRespawnShip(hitByParty);
  // Asked before she strikes, or the crew would cheer the loss of their own ship on a reef.
  const bool playersVictim = byParty == eParty::player && ship.party != eParty::player;

  if (!match && ShipData::IsWhaler(ship.manifest->typeID)) SetSeaAlight(ship);
  // Asked before RemovePlayerShip, which changes her party and takes her out of the active fleet.
  if (!ship.sinking && ship.IsControlled() && Player::GetSpawnedShipsInThisArea().size() >= 2) {
    SoundManager::Play(eSoundFX::ship_damage_0);
  }
  if (Party::IsPlayer(ship.party)) ship.RemovePlayerShip();
  if (!match && Party::IsPirate(ship.party)) Player::pirateFlags.AddFlag(ship.party);
  if (ShipData::IsCargo(ship.manifest->typeID)) {
    TellOfCargo(ship.object->Position(), "tMsgCargoGone");
    return ship.Remove();
  }
  // Balls still in flight can strike a wreck. Stopping here keeps the same sinking from being
  // counted again.
  if (ship.sinking) return;

  if (playersVictim) SoundManager::Play(eSoundFX::enemy_sunk, false);
  if (match) match->OnShipSunk(&ship, hitByParty, false);
  if (ChallangeOfTheDay::instance) ChallangeOfTheDay::instance->OnShipSunk(ship, hitByParty);
  ship.Sink();
}

bool IsShorthanded(const Ship& ship) { return ship.manifest->crew <= ShipData::GetMinCrew(ship.manifest->typeID); }

void GiveUp(Ship& ship, eParty byParty) {
  if (HasRespawnLeft(ship)) return ship.NetRespawnShip(byParty);
  if (Party::IsPlayer(ship.party)) {
    ship.RemovePlayerShip();
    ship.Stop();
    if (MultiplayerGame::instance) ship.HitHull(kFatalDamage, eParty::num, byParty, false);
    return;
  }
  if (ship.party != eParty::whiteFlag) {
    // Between none and a tenth of the crew is left, so at most 8 of 80. A ship that has already
    // struck is spared a second cut.
    ship.manifest->crew = TruncateToInt(Random::Range(0.0f, 0.1f) * float(ship.manifest->crew));
  }
  if (!MultiplayerGame::instance && Party::IsPirate(ship.party)) Player::pirateFlags.AddFlag(ship.party);

  if (!WouldRatherBurn(ship)) {
    // Asked before she strikes, while she still flies the flag she fought under.
    const bool alongside = ShipsManager::FindShipToFight(ShipControl::GetShip()) == &ship;
    ship.HoistWhiteFlag();
    ship.Stop();
    if (alongside) BoardingHints::CallAboard(ship);
    return;
  }
  SetAlight(ship);
  // The blow itself comes from no party, while the second party carries the credit on to Founder.
  ship.HitHull(kFatalDamage, eParty::num, byParty, false);
  if (byParty == eParty::player && !MultiplayerGame::instance) Message::Tell(Trl::Get("tMsgRatherBurn"));
}

void SetAlight(Ship& ship) {
  SetSeaAlight(ship);
  ship.setFireAfterCrewDied = true;
  ShipsManager::OnShipSetFireAfterCrewDied();
}

void RetireIfDismasted(Ship& ship, eParty byParty) {
  const bool adrift = ship.manifest->sail == 0 && ship.manifest->sailBack == 0 && ship.steamSpeed == 0;
  if (adrift && IsMatchOfType(eMultiGameType::eMultiGameTypeRacing))
    ship.HitHull(kFatalDamage, eParty::num, byParty, false);
}

// Holds a Ref and tests it first, so the question can still be asked once the ship is gone.
std::function<bool()> Resists(Ship& ship) {
  return [enemy = Ref<Ship>(&ship)] { return enemy && enemy->IsAlive() && enemy->party != eParty::whiteFlag; };
}

void TellOfCargo(Vec3 place, const char* news, std::function<bool()> isTrue) {
  constexpr float kWithinMetres = 300;
  const Ship* own = MultiplayerGame::instance ? nullptr : ShipControl::GetShip();
  if (own && Distance(own->object->Position(), place) < kWithinMetres) Message::Tell(Trl::Get(news), std::move(isTrue));
}

}  // namespace ShipRules
