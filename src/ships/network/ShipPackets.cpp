// A ship's news as reports, and what she does on hearing one.
#include <utility>

#include "engine/physics/Body.h"
#include "match/MultiplayerGame.h"
#include "match/rules/MatchRules.h"
#include "net/session/MultiplayerConfig.h"
#include "sea/camera/CameraMovement.h"
#include "sea/weapons/CannonBattery.h"
#include "sea/weapons/Mortar.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/network/ShipReports.h"
#include "state/fleet/Manifest.h"

namespace {

// Bounds the reported speed in both directions in `SetPacketPosition`: 45 is taken as 30 and -45
// as -30.
constexpr float kFastestShip = 30;  // metres a second

// Reads and zeroes each counter in one step, so a point goes into one report and the next starts
// from nothing. The flag falls with them, and the next report has no paused part until it is
// raised again.
ClientDamageReport::Paused TakePausedDamage(Ship& ship) {
  ship.netSetPausedHP = false;
  return {.crew = std::exchange(ship.netPausedDamageCrew, 0),
          .hull = std::exchange(ship.netPausedDamageHull, 0),
          .hullLeft = std::exchange(ship.netPausedDamageHullLeft, 0),
          .sail = std::exchange(ship.netPausedDamageSail, 0),
          .sailBack = std::exchange(ship.netPausedDamageSailBack, 0),
          .sink = std::exchange(ship.netPausedSink, false)};
}

// Empties the gathered raw damage as it reads it. `GetPacketEventsForClient` calls this every time
// and drops the result when `Any` finds nothing in it.
ClientDamageReport::Raw TakeRawDamage(Ship& ship) {
  return {.hull = std::exchange(ship.netClientDamageHull, 0),
          .hullLeft = std::exchange(ship.netClientDamageHullLeft, 0),
          .fromCollision = std::exchange(ship.netClientDamageHullFromColl, false),
          .crewDirect = std::exchange(ship.netClientDamageCrewDirect, 0),
          .crewRight = std::exchange(ship.netClientDamageCrewReduceRight, 0),
          .crewLeft = std::exchange(ship.netClientDamageCrewReduceLeft, 0),
          .sail = std::exchange(ship.netClientDamageSail, 0),
          .sailBack = std::exchange(ship.netClientDamageSailBack, 0),
          .cannons = std::exchange(ship.netClientHitBattery, {})};
}

// Repeats on this copy what the owner's ship fired. With `onlyRemoveAmmo` the mortar does not go
// off, but its shell is still taken from the hold, so the stock keeps step with the owner's.
void ReplayShots(Ship& ship, const EventReport& report, bool onlyRemoveAmmo) {
  // The side comes from the wire and is -1 for a ship that has never fired, so it is checked
  // against the batteries before it is cast to a direction.
  const bool salvo = report.fire && report.side >= 0 && report.side < int(ship.battery.size());
  if (CannonBattery* guns = salvo ? ship.GetBattery(batteryDirection(report.side)) : nullptr) {
    guns->NetFire(report.cannons, report.ammo, report.doubleShot, onlyRemoveAmmo, report.targetId, report.targetParty,
                  report.targetAngle);
  }
  if (report.mortar && ship.mortar) {
    ship.AddAmmo(eCargo::explball, -1);
    if (!onlyRemoveAmmo) ship.mortar->NetFire();
  }
}

// Takes both counts by value and passes on only the difference: from 40 to 25 tears 15, from 25 to
// 40 mends 15, and equal counts do nothing.
void ShowSails(Ship& ship, bool back, int before, int now) {
  if (now > before) ShipRules::MendSails(ship, back, float(now) - float(before));
  if (now < before) ShipRules::TearSails(ship, back, float(before) - float(now));
}

// A condition holds totals, not differences, so the papers are overwritten rather than added to.
void AdoptCondition(Ship& ship, const EventReport::Condition& condition) {
  Manifest& papers = *ship.manifest;
  // Must come before the papers are overwritten, since it compares the old sails with the new.
  // Afterwards both would be equal and nothing would tear or mend.
  ShowSails(ship, false, papers.sail, condition.sail);
  ShowSails(ship, true, papers.sailBack, condition.sailBack);
  papers.crew = condition.crew;
  papers.hull = condition.hull;
  papers.hullLeft = condition.hullLeft;
  papers.sail = condition.sail;
  papers.sailBack = condition.sailBack;
  // `eParty::num` stands for no one having hit her.
  if (condition.hitBy != eParty::num) MultiplayerGame::instance->OnShipHit(&ship, condition.hitBy);
  ship.UpdateHullTexture();
  // `SetPacketEvents` turns away a ship that is already dead, so the lines below are for one who
  // was still alive when this report came in.
  if (ship.IsAlive()) return;
  if (ship.IsMultiplayerAI() && ShipRules::IsShorthanded(ship)) ShipRules::SetAlight(ship);
  ship.Sink();
}

// A ship for which no player is found may be sunk by anyone. For a player's ship the match rules
// decide.
bool MayOthersSink(const Ship& ship) {
  const MultiplayerPlayer* captain = MultiplayerGame::instance->FindPlayerByParty(ship.TrueParty());
  return !captain || MatchRules::MayOthersActFor(*captain);
}

// Deals the damage in the order hull, crew, sails, cannons, and skips a group without points. The
// respawn count is compared after the hull and after the crew: if it was 2 and the hull hit makes
// it 3, the crew, sail and cannon damage is dropped.
void ApplyRawDamage(Ship& ship, eParty fromParty, const ClientDamageReport::Raw& raw) {
  // What is left of the salvo that cost her a life is not meant for her next.
  const int life = ship.netRespawnsCnt;
  if (raw.hull > 0 || raw.hullLeft > 0) ship.HitHullNetClient(fromParty, raw.hull, raw.hullLeft, raw.fromCollision);
  if (ship.netRespawnsCnt != life) return;
  if (raw.crewDirect > 0 || raw.crewRight > 0 || raw.crewLeft > 0) {
    ship.HitCrewNetClient(fromParty, raw.crewDirect, raw.crewRight, raw.crewLeft);
  }
  if (ship.netRespawnsCnt != life) return;
  if (raw.sail > 0 || raw.sailBack > 0) ship.HitSailNetClient(fromParty, raw.sail, raw.sailBack);
  for (size_t side = 0; side < raw.cannons.size(); ++side) {
    if (raw.cannons[side] > 0) ship.HitBatteryCannonsClient(int(side), raw.cannons[side]);
  }
}

}  // namespace

// Gives an empty text until the next send is due, so it can be called as often as one likes.
std::string Ship::GetPacketPosition() {
  const float packetSendFrequency = MultiplayerConfig::positionPacketSendFrequency;
  // Each ship takes a phase of her own, which spreads a fleet over several packets.
  if (packedSendTime == 0) packedSendTime = Time::Now() + Random::Range(0.0f, packetSendFrequency);
  if (packedSendTime > Time::Now()) return "";
  // Counted from now and not from the moment that was due, so a long frame is not followed by a
  // burst of reports.
  packedSendTime = Time::Now() + packetSendFrequency;

  // Each device may have shifted its world by a different offset, so it is taken off before the
  // place is sent. Height is not sent; the receiver keeps its own.
  const Vec3 wirePos = object->Position() - CameraMovement::worldOffset;
  return PositionReport{multiplayerID,           netRespawnsCnt, wirePos.x, wirePos.z,
                        object->EulerAngles().y, currentSpeed,   sailState}
      .Write();
}

// Gives an empty text when she has neither fired nor changed condition. The flags for gun, mortar
// and condition are lowered as they are read, so an event is reported once. Side, cannons and
// target keep the values of her last salvo and go along even when only the mortar fired.
std::string Ship::GetPacketEvents() {
  if (!netFire && !netFireMortar && !netSetHP) return "";
  EventReport report{.id = multiplayerID,
                     .side = netFireDir,
                     .ammo = std::exchange(netAmmo, -1),
                     .fire = std::exchange(netFire, false),
                     .cannons = netFireCannons,
                     .doubleShot = netDouble,
                     .mortar = std::exchange(netFireMortar, false),
                     .targetId = netFireAtTargetId,
                     .targetParty = netFireAtTargetParty,
                     .targetAngle = netFireAtTargetRelAngle,
                     .condition = std::nullopt};
  // The party that hit her is handed over only together with a condition, and is then forgotten,
  // so the same hit is not named again in the next report.
  if (std::exchange(netSetHP, false)) {
    report.condition = {manifest->crew, manifest->hull,     manifest->hullLeft,
                        manifest->sail, manifest->sailBack, std::exchange(netHitByParty, eParty::num)};
  }
  return report.Write();
}

// Collects what this device did to the ship since the last call. The respawn count goes along so
// that the receiver can tell which of her lives the damage was meant for.
std::string Ship::GetPacketEventsForClient() {
  ClientDamageReport report{TrueParty(), multiplayerID, netRespawnsCnt, std::nullopt, std::nullopt};
  if (netSetPausedHP) report.paused = TakePausedDamage(*this);
  if (const auto raw = TakeRawDamage(*this); raw.Any()) report.raw = raw;
  return report.paused || report.raw ? report.Write() : "";
}

// Takes over the place, heading, speed and sails of a ship that another device steers. A dead ship
// is left alone, and a local one only logs a warning.
void Ship::SetPacketPosition(int timeStamp, const PositionReport& report) {
  if (!IsAlive()) return;
  if (!IsMultiplayerClient()) return Log::Warning("SetPacketPosition na statku lokalnym");
  updateFromNet = true;
  // A different count means that the report speaks of another of her lives, so its place must not
  // be used for this one.
  if (report.respawns != netRespawnsCnt) return;

  // Widened to 64 bits first, so that the difference of two distant time stamps cannot overflow. A
  // processed time of 0 means that no report has been processed yet, which counts as a long
  // silence too.
  const int64_t silence = int64_t(timeStamp) - prevTimeStampFromNetProcessedTime;
  if (prevTimeStampFromNetProcessedTime == 0 || silence >= MultiplayerConfig::positionPacketDelayedJumpTime) {
    posFromNetDelayed = true;
  }
  prevTimeStampFromNet = timeStamp;
  posFromNet = {report.x, object->Position().y, report.z};
  angleFromNet = report.heading;
  // Or a cheat could ram others off the map.
  currentSpeed = Clamp(report.speed, -kFastestShip, kFastestShip);
  sailState = report.sails;
  // Uses the speed after clamping, along the way the copy points now and not along the reported
  // heading.
  rb->velocity = object->Forward() * currentSpeed;
}

// Shots come before the condition, because the condition may sink her and the salvo was fired
// while she was afloat.
void Ship::SetPacketEvents(const EventReport& report, bool fireOnlyRemoveAmmo) {
  if (!IsAlive() || !IsMultiplayerClient()) return;
  ReplayShots(*this, report, fireOnlyRemoveAmmo);
  if (report.condition) AdoptCondition(*this, *report.condition);
}

// Damage meant for another of her lives is dropped whole. Paused damage is applied on any device
// where others may act for her, raw damage only where the ship is local, because there it still
// has to be worked out into points.
void Ship::SetPacketEventsForClient(eParty fromParty, const ClientDamageReport& report) {
  if (report.respawns != netRespawnsCnt) return;
  if (const auto& paused = report.paused; paused && MayOthersSink(*this)) {
    HitFromPausedClient(fromParty, paused->crew, paused->hull, paused->hullLeft, paused->sail, paused->sailBack,
                        paused->sink);
  }
  if (report.raw && !IsMultiplayerClient()) ApplyRawDamage(*this, fromParty, *report.raw);
}
