/*
 * Packs the reports of many ships into one text and hands received ones to the ships they name.
 * Sending goes through Collect and Join. Reading first checks whether the sender may speak, then
 * splits, parses and looks up each ship by id. A report that cannot be parsed or names no known
 * ship is skipped, and the rest still count.
 */
#include "ships/network/ShipLists.h"

#include "engine/core/Allowance.h"
#include "match/MultiplayerGame.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/network/ShipReports.h"

namespace ShipLists {
namespace {

std::string Collect(const Ships& ships, std::string (Ship::*write)()) {
  std::vector<std::string> reports;
  for (Ship* ship : ships) {
    if (ship) reports.push_back((ship->*write)());
  }
  return Join(reports);
}

bool MaySpeak(eParty sender, bool ai) {
  if (!ai) return true;
  // Without a match or a known host, nobody may speak for the computer ships.
  const MultiplayerPlayer* host = MultiplayerGame::instance ? MultiplayerGame::instance->GetServerPlayer() : nullptr;
  return host && host->party == sender;
}

bool MayFire(eParty sender) {
  MultiplayerPlayer* player =
      MultiplayerGame::instance ? MultiplayerGame::instance->FindPlayerByParty(sender) : nullptr;
  // Take uses up part of the player's allowance, so call this once for each report that fires. A
  // sender with no player entry is not limited.
  return !player || player->salvos.Take(Time::Real());
}

Ship* Find(const Ships& ships, int id) {
  for (Ship* ship : ships) {
    if (ship && ship->multiplayerID == id) return ship;
  }
  return nullptr;
}

}  // namespace

// The reports "a", "" and "b" become "2;a;b;". A report must not contain a semicolon itself, or
// Split would cut it in two.
std::string Join(const std::vector<std::string>& reports) {
  std::string list;
  int count = 0;
  for (const std::string& report : reports) {
    if (report.empty()) continue;
    list += report + ';';
    ++count;
  }
  return count > 0 ? fmt::format("{};{}", count, list) : "";
}

std::vector<std::string> Split(std::string_view list) {
  FieldReader pieces(list, ';');
  std::vector<std::string> reports;
  // Stops at the claimed count or the end of the text, whichever comes first: "3;a;b;" gives two
  // reports. An empty piece uses up one of the count but is not returned.
  for (int left = pieces.Int(); left > 0 && !pieces.AtEnd(); --left) {
    if (std::string report = pieces.Text(); !report.empty()) reports.push_back(std::move(report));
  }
  return reports;
}

std::string Positions(const Ships& ships) { return Collect(ships, &Ship::GetPacketPosition); }

std::string Events(const Ships& ships) { return Collect(ships, &Ship::GetPacketEvents); }

std::string ClientDamage(const Ships& copies) { return Collect(copies, &Ship::GetPacketEventsForClient); }

void ReadPositions(eParty sender, bool ai, const Ships& ships, int timeStamp, std::string_view list) {
  if (!MaySpeak(sender, ai)) return;
  for (const std::string& text : Split(list)) {
    const auto report = PositionReport::Parse(text);
    if (Ship* ship = report ? Find(ships, report->id) : nullptr) ship->SetPacketPosition(timeStamp, *report);
  }
}

void ReadEvents(eParty sender, bool ai, const Ships& ships, std::string_view list, bool fireOnlyRemoveAmmo) {
  if (!MaySpeak(sender, ai)) return;
  for (const std::string& text : Split(list)) {
    const auto report = EventReport::Parse(text);
    Ship* ship = report ? Find(ships, report->id) : nullptr;
    if (!ship) continue;
    const bool fires = report->fire || report->mortar;
    // Past the allowance the report is still applied, but with the ammo-only flag set. The order
    // of the tests matters: allowance is spent only on a report that fires and is not already
    // limited by the caller.
    ship->SetPacketEvents(*report, fireOnlyRemoveAmmo || (fires && !MayFire(sender)));
  }
}

void ReadClientDamage(eParty sender, std::string_view list) {
  for (const std::string& text : Split(list)) {
    const auto report = ClientDamageReport::Parse(text);
    if (!report) continue;
    // The report names the party of the damaged ship, while the sender is passed on as the one who
    // did the damage.
    if (Ship* ship = ShipsManager::FindMultiplayerShip(report->party, report->id)) {
      ship->SetPacketEventsForClient(sender, *report);
    } else if (static Allowance lines{0.1, 5}; lines.Take(Time::Real())) {  // A peer may name a thousand.
      Log::Info("Not found ship for client: party={} id={}", EnumName(report->party), report->id);
    }
  }
}

}  // namespace ShipLists
