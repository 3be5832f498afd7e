/*
 * Works out which town and treasure island the player's state points to and turns them into one
 * sentence with distance and direction. OnEnabled and OnShowOnMap each look the pair up afresh, so
 * a change of job in between is taken into account. Without a complete pair the button is hidden
 * and no distance is computed.
 */
#include "missions/info/Window_TreasureMap.h"

#include "engine/render/Text.h"
#include "harbour/crew/Ship_UI_Payment.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(Window_TreasureMap, FIELDS(mapText, buttonShowOnMap, paymentUI), MESSAGES(OnShowOnMap));

namespace {

struct Bearings {
  Location* town = nullptr;
  Location* island = nullptr;
};

// A treasure quest goes before the map in hand. Under a job at sea or another side quest the pair
// stays empty even if he owns a map.
Bearings CurrentBearings() {
  const Job& job = Player::job;
  if (SideQuestsManager::ActiveQuestJob_IsMissionFindTreasure()) {
    return {Map::GetLocation(job.GetArea()), Map::FindTreasureIslandById(job.GetArea2())};
  }
  if (job.IsJobOnMission() || job.type == eJob::sideQuest || !Player::HaveTreasureMap()) return {};
  return {Map::GetLocation(Player::currTreasureIslandTownId),
          Map::FindTreasureIslandById(Player::currTreasureIslandId)};
}

/// Tenths under one mile, whole miles above.
std::string MilesText(float miles) {
  // Truncated, so 0.99 shows as 0.9 and not as 1.0.
  const float cut = float(TruncateToInt(miles * 10)) / 10;
  return cut < 1 ? Str::FromFloat(cut) : std::to_string(RoundToInt(cut));
}

}  // namespace

void Window_TreasureMap::OnEnabled() {
  const auto [town, island] = CurrentBearings();
  const bool legible = town && island;
  SetActive(buttonShowOnMap, legible && !(paymentUI && paymentUI->IsPaymentRequired()));
  if (!legible) return UI::SetText(mapText, Player::HaveTreasureMap() ? "" : Trl::Get("tCurrentTreasureMap_None"));
  UI::SetText(mapText, Trl::GetFormat("tCurrentTreasureMap_Info", MilesText(Map::GetDistanceInMilesFlt(town, island)),
                                      GetDirString(town->Pos(), island->Pos()), town->GetName()));
}

void Window_TreasureMap::OnShowOnMap() {
  if (Location* town = CurrentBearings().town) Map::CenterOnLocationAfterOpen(town, false);
}

// atan2 counts from east, so 90 is taken off: due east gives -90, which wraps to 270.
float Window_TreasureMap::GetDir(float y, float x) { return Repeat(std::atan2(y, x) * kRadToDeg - 90, 360); }

std::string Window_TreasureMap::GetDirString(Vec3 town, Vec3 island) {
  constexpr std::array kPoints{"N", "NW", "W", "SW", "S", "SE", "E", "NE"};
  // Each point covers 45 degrees around its own bearing: 270 gives 5.5, rounded up to 6, E. A
  // bearing of 350 gives about 7.3, rounded up to 8, which the modulo wraps to N.
  const int point = CeilToInt(GetDir(island.y - town.y, island.x - town.x) / 45 - 0.5f);
  return Trl::Get(fmt::format("tDirection{}", kPoints[size_t(point) % kPoints.size()]));
}
