/*
 * Composes the text of the map's description window out of small pieces. Of picks them by the kind
 * of place and joins the description, the voyage and the waiting ships. A piece with nothing to
 * say returns an empty string, and the pieces carry their own line breaks, so they can be joined
 * without checks. Voyage times and arrival hours both start from Player::hour and TripHours, which
 * keeps the night rule and the shown duration in step.
 */
#include "world/map/PlaceDescription.h"

#include "missions/quests/SideQuestsManager.h"
#include "missions/sea/Mission.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/factions/Reputation.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/player/TripExperience.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "world/map/DescriptionWindow.h"
#include "world/map/Location.h"

namespace {

constexpr int kHoursPerDay = 24;
constexpr int kFirstLightHour = 5;
// Still counts as light, so night covers the hours 23 and 0 to 4.
constexpr int kLastLightHour = 22;
constexpr int kMorningArrivalHour = 9;

/// Some languages have a plural of its own for two to four.
std::string Counted(int count, const char* oneKey, const char* fewKey, const char* manyKey) {
  return fmt::format("{} {}", count, Trl::Get(count == 1 ? oneKey : count < 5 ? fewKey : manyKey));
}

// Leaving at 20 for a trip of 10 hours gives 30, which wraps to 6 in the morning.
int ArrivalHour(int miles) { return (Player::hour + Player::TripHours(miles)) % kHoursPerDay; }

std::string TownLine(const Location& town) {
  const std::string key = "tPort_" + EnumName(town.party);
  // A party without a text of its own gets no line at all, not even the size of the town.
  if (!Trl::Has(key)) return "";
  return fmt::format("{}, {}\n", Trl::Get(key), Trl::Get(fmt::format("tTownSize{}", int(town.size))));
}

std::string GoodsLine(const char* key, eCargo good) {
  return good == eCargo::num ? "" : fmt::format("\n{}  {}", Trl::Get(key), Cargo::GetName(good));
}

std::string StandingLine(const Location& town) {
  if (town.hiddenTown || town.party == eParty::player) return "";
  const std::string line = fmt::format("\n\n{}: {}", Trl::Get("tReputation"), Reputation::GetText(town.party));
  // The fee is asked for only if the window offers to sail there; otherwise it counts as 0 and its
  // line is left out.
  const int fee = DescriptionWindow::OffersFor(town).sail ? Player::GetTownFeeForCurrentFleet(town.party) : 0;
  return fee > 0 ? line + "\n" + Trl::Get("tMapPortFee") + ": " + Counted(fee, "tcoin", "tcoins24", "tcoins") : line;
}

std::string AboutTown(const Location& town) {
  return TownLine(town) + (town.hiddenTown ? Trl::Get("tHiddenPort") + "\n" : "") +
         GoodsLine("tExpensiveWare", town.GetExpensiveCargo()) + GoodsLine("tCheapWare", town.GetCheapCargo()) +
         StandingLine(town);
}

// An extra base won as a reward may have a number above maxBaseArea, so it has to be recognised
// before that comparison. Other areas above it are not the player's yet and get the text of their
// mission.
std::string AboutBase(int area) {
  const bool granted = Player::IsExtraBaseReward(area);
  if (!granted && area > Player::maxBaseArea) return Trl::Get(fmt::format("tMissionBase_{}", area));
  std::string text = Trl::Get(area == Player::special.GetBaseUnderSiege() ? "tYourBaseUnderSiege" : "tYourBase");
  if (const size_t firstLineEnd = text.find('\n'); granted && firstLineEnd != text.npos) {
    // Swaps the heading alone: the line break at firstLineEnd and everything after it stay. A text
    // of a single line is left as it is.
    text.replace(0, firstLineEnd, Trl::Get("tMissionBase_ExtraReward"));
  }
  return text;
}

std::string About(const Location& place) {
  if (place.type == eLoc::town) return AboutTown(place);
  if (place.type == eLoc::isBase) return "\n" + AboutBase(place.area);
  return place.mission ? place.mission->GetDescription() : "";
}

std::string VoyageLines(int miles) {
  if (miles <= 0) return "";
  int hours = Player::TripHours(miles);
  if (MUI_data::Get(eCheck::sailOptimal) && PlaceDescription::EndsAtNight(miles)) {
    // Adds the wait until nine. Arrival at 23 gives 33 - 23 = 10 hours more; arrival at 3 gives
    // 30, which wraps to 6. The extra day keeps the difference from going negative.
    hours += (kMorningArrivalHour + kHoursPerDay - ArrivalHour(miles)) % kHoursPerDay;
  }
  std::string lines = fmt::format("\n{}:  {} {}", Trl::Get("tDistance"), miles, Trl::Get("tMiles"));
  if (hours > 0) lines += fmt::format("\n{}:  {}", Trl::Get("tTravelTime"), PlaceDescription::Duration(hours));
  return lines + fmt::format("\n{}: +{}", Trl::Get("tExperience"), TripExperience(miles));
}

std::string ShipLines(const Location& place) {
  const std::vector<ManifestPtr> ships = PlaceDescription::ShipsWaitingAt(place);
  if (!place.IsPort() || ships.empty()) return "";
  std::string lines = fmt::format("\n\n\n{}: {}", Trl::Get("tShips"), ships.size());
  for (const ManifestPtr& ship : ships)
    lines += fmt::format("\n{} - {}", ShipData::GetTypeName(ship->typeID), ship->myName);
  return lines;
}

}  // namespace

std::string PlaceDescription::Of(const Location& place, int miles) {
  // While a reward is being chosen nobody is about to sail, so the voyage, goods and standing are
  // left out.
  if (SideQuestsManager::IsSelectingExtraBaseAsReward()) return TownLine(place) + ShipLines(place);
  return About(place) + "\n" + VoyageLines(miles) + ShipLines(place);
}

// Gathers two groups: ships adrift in the scene, and ships lying in the player's area whose crew
// is too small to sail them.
std::string PlaceDescription::LeftBehind() {
  std::vector<std::string> names;
  for (const Ship* ship : ShipsManager::GetShips()) {
    if (ship && ship->IsAdrift()) names.push_back(ship->manifest->myName);
  }
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) {
    // Without a soul aboard she was laid up on purpose.
    const bool isManned = ship->crew > 0 && !ship->toldToStay;
    // Applies only in port. The active ship is left out, and so is one that was told to stay.
    if (Player::IsInBaseOrTown() && isManned && !ship->activeShip && !ship->HasSailCrew())
      names.push_back(ship->myName);
  }
  return names.empty() ? "" : Trl::GetFormat("tMapShortHanded", Str::Join(names, ", "));
}

std::vector<ManifestPtr> PlaceDescription::ShipsWaitingAt(const Location& place) {
  std::vector<ManifestPtr> ships = Player::GetShipsManifestsInArea(place.area);
  // In the open world a ship that sails with the player may still be listed under this area, but
  // she is not waiting there.
  if (Player::openWorld) std::erase_if(ships, [](const ManifestPtr& ship) { return Player::IsWithHim(*ship); });
  return ships;
}

bool PlaceDescription::EndsAtNight(int miles) {
  const int hour = ArrivalHour(miles);
  return hour < kFirstLightHour || hour > kLastLightHour;
}

// Parts that are zero are left out, so 48 hours give only days and 5 hours only hours.
std::string PlaceDescription::Duration(int hours) {
  std::vector<std::string> parts;
  if (const int days = hours / kHoursPerDay) parts.push_back(Counted(days, "tday", "tDays", "tDays"));
  if (const int rest = hours % kHoursPerDay) parts.push_back(Counted(rest, "tHour", "tHours24", "tHours"));
  return Str::Join(parts, " ");
}
