/*
 * Keeps the state of the running job and words it for the tavern and the chart. A side quest
 * travels as a job of its own type, so the questions about its nature are passed on to
 * SideQuestsManager. Take and Clear also end the active quest's hold on the job, while
 * ActivateSideQuest fills the fields without going through Clear.
 */
#include "missions/jobs/Job.h"

#include "missions/quests/SideQuestsManager.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/ShipData.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

bool Job::IsJobOnMission() const {
  return type == eJob::captureShip || (type == eJob::sideQuest && SideQuestsManager::ActiveQuestJob_IsOnMission());
}

bool Job::IsJobCaptureShip() const {
  return type == eJob::captureShip || (type == eJob::sideQuest && SideQuestsManager::ActiveQuestJob_IsMissionCapture());
}

bool Job::IsJobAttackTown() const {
  return type == eJob::attackTown ||
         (type == eJob::sideQuest && SideQuestsManager::ActiveQuestJob_IsMissionAttackTown());
}

bool Job::IsTownArea(int area) { return !Areas::IsSeaSpot(area); }

// Clear comes before the copy, which then overwrites the type it has reset. The offer must be
// another object than this job, or its type would be gone before it is copied. The mission comes
// last because it needs the new area.
void Job::Take(const Job& offer) {
  Clear();
  *this = offer;
  if (type == eJob::captureShip) Player::GenerateCaptureShipMission(area);
}

// Clear is not called here, because it also calls ActiveQuestJob_Clear for the quest being
// started. The day keeps its earlier value.
void Job::ActivateSideQuest(int questArea, int questArea2) {
  mission = nullptr;
  type = eJob::sideQuest;
  area = questArea;
  area2 = questArea2;
  startArea = Player::area;
  price = 0;
  cargo = eCargo::num;
  ship = 0;
  party = eParty::num;
  // A treasure hunt gets no fight: its mission stays null, so HasMissedFight is false for it.
  if (SideQuestsManager::ActiveQuestJob_IsOnMission() && !SideQuestsManager::ActiveQuestJob_IsMissionFindTreasure()) {
    Player::GenerateSideQuestMission(area);
  }
}

// Price, places and cargo keep their old values. GetArea and its siblings therefore return -1
// while the type is none.
void Job::Clear() {
  type = eJob::none;
  mission = nullptr;
  SideQuestsManager::ActiveQuestJob_Clear();
}

std::string Job::GetText() const {
  const auto town = [this] { return Map::GetLocationName(area); };
  // The destination picks the wording, so an offer reads the same each time: area 23 takes variant
  // 3 of 10 and variant 1 of 2.
  const auto variant = [this](std::string_view stem, int count) {
    return Trl::Get(fmt::format("{}{}", stem, area % count));
  };
  switch (type) {
    case eJob::passenger:
      return fmt::format("{} {} {} {} {} {}.\n\n{}", variant("tMissionPassengerStart", 10),
                         variant("tMissionPassengerPay", 2), price, Trl::Get("tcoins"),
                         variant("tMissionPassengerDestination", 2), town(), Trl::Get("tMissionPassengerTakeTrip"));
    case eJob::cargo: return Trl::GetFormat("tJobCargoStart", town(), Str::ToLower(Cargo::GetName(cargo)), price);
    case eJob::smuggle: return Trl::GetFormat("tJobSmuggleStart", town(), Str::ToLower(Cargo::GetName(cargo)), price);
    case eJob::escort:
      return Trl::GetFormat("tJobEscortStart", town(), Str::ToLower(ShipData::GetTypeName(ship)), price);
    case eJob::attackTown: return Trl::GetFormat("tJobAttackTownStart", town(), price);
    case eJob::cure: return Trl::GetFormat("tJobCureStart", town(), price);
    case eJob::protectTown: return Trl::GetFormat("tJobProtectTownStart", town(), price);
    case eJob::captureShip: return Trl::GetFormat("tJobCaptureShipStart", price);
    case eJob::sideQuest: Log::Error("Shouldn't enter here"); return "";
    default: return Trl::Get("tJobNoJob");
  }
}

std::string Job::GetLocationText() const {
  const std::string fare = fmt::format("\n{} {}", price, Trl::Get("tcoins"));
  switch (type) {
    case eJob::passenger: return "\n" + Trl::Get("tPassengerTrip") + fare;
    case eJob::cargo:
    case eJob::smuggle: return "\n" + Trl::GetFormat("tCargoTrip", Cargo::GetName(cargo));
    case eJob::escort: return "\n" + Trl::GetFormat("tEscortTrip", Str::ToLower(ShipData::GetTypeName(ship)));
    case eJob::attackTown: return "\n" + Trl::Get("tJobAttackTown");
    case eJob::cure: return "\n" + Trl::Get("tCureTrip") + fare;
    case eJob::protectTown: return "\n" + Trl::Get("tJobProtectTown");
    case eJob::captureShip: return "\n" + Trl::Get("tJobCaptureShipTooltip");
    case eJob::sideQuest: return "\n" + SideQuestsManager::ActiveQuestJob_LocationText();
    default: return "";
  }
}
