/*
 * Decides how a place on the world map looks, whether it shows, and which scenery it spawns.
 * UpdateOnEnable settles the kind, the owner and the mission first, because both the visibility
 * and the badge are worked out from them. When a place is selected, PrepareDescription looks the
 * mission up afresh and writes the text. Spawning scenery is separate from all this and depends
 * only on the place's kind and area or on the type of match.
 */
#include "world/map/Location.h"

#include <utility>

#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/sea/Mission.h"
#include "sea/MatchQueries.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"
#include "world/map/MapIcons.h"
#include "world/map/PlaceDescription.h"
#include "world/names/LocationNameGenerator.h"

COMPONENT(Location, FIELDS(lName, type, party, size, area, premium, hiddenTown, minTask), MESSAGES(Click));

namespace {

constexpr int kFirstCompanyBase = 12;

// A siege is tested before ownership, so the player's own base shows the fight badge while it is
// besieged. A base that is not the player's goes by its number: 11 gets baseFight, 12 gets wic.
eLocIcon BaseIcon(int area) {
  if (area == Player::special.GetBaseUnderSiege()) return eLocIcon::baseFight;
  if (Player::IsOwnBase(area)) return eLocIcon::isBase;
  return area < kFirstCompanyBase ? eLocIcon::baseFight : eLocIcon::wic;
}

std::optional<eLocIcon> IconOf(const Location& place) {
  if (place.type == eLoc::isBase) return BaseIcon(place.area);
  if (place.type == eLoc::town) return MapIcons::OfTown(place.party);
  if (place.mission) return MapIcons::OfMission(place.mission->type);
  return std::nullopt;
}

// The hidden flag outranks the type, so a hidden town gets its own scenery. Whatever is no port or
// multiplayer place is looked up by number: a mission spot with area 250 asks for "Area/Area_250".
std::string AreaTemplateOf(const Location& place) {
  if (place.hiddenTown) return "Area/Area_Town_hidden";
  switch (place.type) {
    case eLoc::multiplayer: return "Area/Area_Multiplayer";
    case eLoc::isBase: return "Area/Area_base";
    case eLoc::town: return "Area/Area_Town";
    default: return fmt::format("Area/Area_{}", place.area);
  }
}

/// False when there is no such template.
bool SpawnArea(std::string_view path) {
  const Object* scenery = Templates::Load(path);
  if (scenery) scenery->Clone(kZero);
  return scenery;
}

}  // namespace

void Location::OnCreated() {
  originalParty = party;
  // A random size is settled by the area, so it comes out the same each time: 104 is small and 105
  // medium, but a hidden 105 is small.
  if (size == eLocSize::random) size = hiddenTown || area % 2 == 0 ? eLocSize::small : eLocSize::med;
}

bool Location::IsPresent() const { return !object->Parent() || object->Parent()->IsActiveSelf(); }

// A mission spot's name is generated and kept in lName. Other places prefer a translation keyed by
// area and fall back on lName.
std::string Location::GetName() {
  if (In(Areas::kFirstSalvage)) return Trl::Get("tFirstIslandName");
  if (type == eLoc::mission) return lName = LocationNameGenerator::Get(area);
  const std::string translation = fmt::format("tPlace_{}", area);
  return Trl::Has(translation) ? Trl::Get(translation) : lName;
}

eParty Location::GetParty() const { return Player::IsOwnBase(area) ? eParty::player : party; }

// The given party is remembered even if the player holds the town, so that RestoreOriginalParty
// can bring it back.
void Location::ChangeTownParty(eParty p) {
  originalParty = p;
  party = Player::IsTownConquered(area) ? eParty::player : p;
  // The icon may have been chosen earlier in this frame.
  refreshedFrame = -1;
}

void Location::BecomeExtraBase() {
  type = eLoc::isBase;
  party = eParty::pirate5;
  size = eLocSize::random;
  // With these flags cleared, IsCharted judges the place by the rule for bases alone.
  premium = hiddenTown = false;
}

eCargo Location::GetExpensiveCargo() const {
  return In(Player::area) ? Player::expensiveCargo : Cargo::GetExpensiveCargoOf(area, Player::day);
}

eCargo Location::GetCheapCargo() const {
  return In(Player::area) ? Player::cheapCargo : Cargo::GetCheapCargoOf(area, Player::day);
}

void Location::UpdateOnEnable() {
  // Both OnEnabled and Map::FillMap call this, so the frame number is stored and compared in one
  // step and a second call in the same frame does nothing.
  if (std::exchange(refreshedFrame, Time::Frame()) == Time::Frame() || type == eLoc::treasureIsland) return;
  if (Player::IsExtraBaseReward(area)) {
    BecomeExtraBase();
  } else {
    ReportWrongKind();
  }
  // This must come before Show, because the badge of a town is picked from party and not from
  // GetParty.
  if (type == eLoc::town && Player::IsTownConquered(area)) party = eParty::player;
  mission = FindMission();
  ShouldShow() ? Show() : Hide();
  object->SetLocalScale(Vec3(type == eLoc::mission ? MapIcons::kSpotScale : MapIcons::kPlaceScale));
}

void Location::ReportWrongKind() const {
  const bool wrong = area < Areas::kFirstTown ? type != eLoc::isBase : Areas::IsChartedTown(area) && type != eLoc::town;
  if (wrong) Log::Error("{} Location is type {}  ({}, {})", area, EnumName(type), Pos().x, Pos().y);
}

MissionPtr Location::FindMission() const {
  // The mission of the current job takes precedence over the one that Player holds for the area.
  if (type != eLoc::mission) return nullptr;
  const bool jobIsHere = In(Player::job.GetArea()) && Player::job.IsJobOnMission();
  return jobIsHere ? Player::job.mission : Player::GetMissionMission(area);
}

bool Location::ShouldShow() const {
  // While a base is being chosen as a reward, IsCharted is not asked, so minTask and
  // HasPremiumTowns do not hide the premium towns on offer.
  return SideQuestsManager::IsSelectingExtraBaseAsReward() ? type == eLoc::town && premium : IsCharted();
}

bool Location::IsCharted() const {
  if (hiddenTown && !Player::IsTownUncovered(area)) return false;
  switch (type) {
    case eLoc::mission: return ShouldShowSpot();
    case eLoc::town: return Player::task >= minTask && (!premium || Player::special.HasPremiumTowns());
    case eLoc::isBase: return !Player::IsAreaBanned(area);
    default: return true;
  }
}

// An escort job hides every spot. With no job at sea, each spot that has a mission shows; with
// one, only the job's own spot does, and not even that during a hunt for treasure.
bool Location::ShouldShowSpot() const {
  const Job& job = Player::job;
  if (job.GetJobType() == eJob::escort) return false;
  if (!Map::IsJobAtSea()) return mission != nullptr;
  return In(job.GetArea()) && !SideQuestsManager::ActiveQuestJob_IsMissionFindTreasure();
}

void Location::Show() {
  SetVisible(true);
  auto* badge = object->Get<Renderer>();
  // A place without an icon of its own, such as a multiplayer harbour, keeps the material it
  // already has.
  if (const auto icon = IconOf(*this); icon && badge) badge->SetMaterial(MapIcons::Load(*icon));
}

void Location::SetVisible(bool on) {
  visible = on;
  if (auto* badge = object->Get<Renderer>()) badge->Enable(on);
  if (auto* box = object->Get<Collider>()) box->Enable(on);
}

void Location::PrepareDescription() {
  if (type == eLoc::mission) {
    lName = GetName();
    mission = FindMission();
    if (!mission) {
      Log::Error("No mission for area");
      return Hide();
    }
  }
  if (type == eLoc::town) Player::nextLocationParty = party;
  const int miles = Map::GetDistanceInMiles(Player::area, area);
  // A distance of 0, as for the place where the player already is, never counts as ending at
  // night.
  showOptimal = miles > 0 && PlaceDescription::EndsAtNight(miles);
  description = PlaceDescription::Of(*this, miles);
}

void Location::Click() {
  if (Map::instance) Map::instance->Select(*this);
}

void Location::StartMission() {
  // The general mission scenery stands in when the place has no template of its own.
  if (!SpawnArea(AreaTemplateOf(*this))) SpawnArea("Area/Area_Mission");
}

void Location::StartMissionMulti(int mType) {
  // A port attack is put together from two templates and ignores mType.
  if (IsMatchOfType(eMultiGameType::eMultiGameTypePortAttack)) {
    SpawnArea("Area/Area_MultiplayerPort_0");
    SpawnArea("Area/Area_Town");
  } else {
    SpawnArea(fmt::format("Area/Area_Multiplayer_{}", mType));
  }
}
