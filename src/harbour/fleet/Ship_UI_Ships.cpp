/*
 * Builds the fleet list one line per ship: from the ships spawned in this area when in port, or
 * from the manifests of allowed tiers while a multiplayer session exists. Enabling the screen and
 * RebuildList both end in BuildList, which clears the lines and makes them anew. For a match, the
 * active ship is stored in Prefs under its tier on the way back, and the next list reads it there
 * to choose a ship. The tier limits must be set before the lines are built, as nothing applies
 * them to lines that already stand.
 */
#include "harbour/fleet/Ship_UI_Ships.h"

#include "engine/core/SecondsAgo.h"
#include "engine/services/Prefs.h"
#include "harbour/fleet/Ship_UI_ShipLine.h"
#include "net/session/MultiplayerSession.h"
#include "sea/camera/CameraMovement.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "ui/scroll/MUI_ClippedScroll.h"

COMPONENT(Ship_UI_Ships, FIELDS(height, linePrefab, scrollerObject), MESSAGES(OnBack));

namespace {

std::string UidKey(int tier) { return fmt::format("NetConfig_SelectedShipUID_Tier{}", tier); }
std::string DateKey(int tier) { return fmt::format("NetConfig_SelectedShipDate_Tier{}", tier); }

}  // namespace

void Ship_UI_Ships::SetMultiplayerMatchingTiers(int lowest, int highest) {
  minTier = lowest;
  maxTier = highest;
}

void Ship_UI_Ships::OnEnabled() {
  CameraMovement::moveEnabled = false;
  StartTask(BuildList(true));
}

Task Ship_UI_Ships::BuildList(bool fromEnable) {
  // After this wait, tier limits that were set in the same frame as the enabling still count.
  if (fromEnable) co_await NextFrame();
  ClearLines();
  if (MultiplayerSession::instance) {
    ListShipsForMatch();
  } else {
    ListShipsInPort();
  }
  // A rebuild that yields as many lines as before keeps the player's scroll position.
  if (line.size() != prevCnt) scrollerObject->ResetPosition();
  prevCnt = line.size();
}

void Ship_UI_Ships::ListShipsInPort() {
  // Each row is handed the manifest of the ship one row higher; the first row gets null.
  ManifestPtr above;
  for (const Ship* ship : Player::GetSpawnedShipsInThisArea()) {
    const int index = int(line.size());
    auto& added = AddLine()->Require<Ship_UI_ShipLine>();
    added.SetChangeShip(above);
    added.Init(this, ship->manifest, index);
    above = ship->manifest;
  }
}

void Ship_UI_Ships::ListShipsForMatch() {
  const std::vector<ManifestPtr> ships = Player::GetShipsManifestsAvailableForMultiplayer();
  for (size_t index = 0; index < ships.size(); ++index) {
    if (!IsTierAllowed(MultiplayerSession::GetSessionTier(ships[index]->typeID))) continue;
    AddLine()->Require<Ship_UI_ShipLine>().Init(this, ships[index], int(index));
  }
  if (line.empty()) return;
  Lines().front()->UpdateSelectedCount();
  SelectLastMultiShip();
}

std::vector<Ship_UI_ShipLine*> Ship_UI_Ships::Lines() const {
  std::vector<Ship_UI_ShipLine*> lines;
  for (const Object* row : line) lines.push_back(row->Get<Ship_UI_ShipLine>());
  return lines;
}

void Ship_UI_Ships::EnsureVisible(const ManifestPtr& m) {
  for (const Ship_UI_ShipLine* row : Lines()) {
    if (row->GetManifest() != m) continue;
    const float y = scrollerObject->object->ToLocal(row->object->Position()).y;
    // Half the span in which a whole line fits. With a view of 10 and a height of 2 it is 4, so a
    // line at -6 is scrolled by 2 to the edge, and one at 3 by nothing.
    const float reach = (scrollerObject->scrollSize.y - height) / 2;
    scrollerObject->Scroll(0, Clamp(y, -reach, reach) - y);
  }
}

void Ship_UI_Ships::OnBack() {
  if (!MultiplayerSession::instance) return;
  SaveMultiSelectedShip();
  MultiplayerSession::instance->OnBackFromSelectShipsScreen();
}

void Ship_UI_Ships::SaveMultiSelectedShip() const {
  const std::vector<Ship_UI_ShipLine*> lines = Lines();
  const auto selected = std::ranges::find_if(lines, &Ship_UI_ShipLine::GetIsActiveShip);
  // With no active ship the earlier choice stays stored.
  if (selected == lines.end()) return;
  const Manifest& ship = *(*selected)->GetManifest();
  const int tier = MultiplayerSession::GetSessionTier(ship.typeID);
  Prefs::SetInt(UidKey(tier), ship.uid);
  Prefs::SetString(DateKey(tier), DateTime::Now().ToString());
  Prefs::Save();
}

// Needs at least one line, which ListShipsForMatch has made sure of. An active ship is left alone;
// otherwise the latest stored choice that is still listed wins, and the first line if there is
// none.
void Ship_UI_Ships::SelectLastMultiShip() const {
  const std::vector<Ship_UI_ShipLine*> lines = Lines();
  if (std::ranges::any_of(lines, &Ship_UI_ShipLine::GetIsActiveShip)) return;

  Ship_UI_ShipLine* choice = lines.front();
  std::optional<double> latest;
  for (int tier = 0; tier <= ShipData::GetMaxTier() + MultiplayerSession::civilTierOffset; ++tier) {
    if (!IsTierAllowed(tier) || !Prefs::HasKey(UidKey(tier))) continue;
    const int uid = Prefs::GetInt(UidKey(tier));
    const double chosenAgo = SecondsAgo(DateTime::Parse(Prefs::GetString(DateKey(tier))).value_or(DateTime()));
    const auto listed = std::ranges::find_if(lines, [uid](const auto* row) { return row->GetManifest()->uid == uid; });
    // Fewer seconds ago means later: a choice 60 seconds old replaces one 500 seconds old, and on
    // a tie the lower tier stays.
    if (listed == lines.end() || (latest && chosenAgo >= *latest)) continue;
    choice = *listed;
    latest = chosenAgo;
  }
  choice->StartTask(choice->SetSail2(false));
}
