/*
 * Fills the plate from a ship or from a manifest. Five times a second Update calls Refresh, which
 * picks the ship if the plate follows the player or the enemy, and then sets bars and text from
 * her. SetShipManifest puts the plate in another mode, in which Refresh does nothing until a null
 * manifest ends it. The last value of each bar is kept, so that materials are touched only on a
 * change.
 */
#include "sea/hud/Ship_HP_bar.h"

#include <utility>

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "net/session/MultiplayerPlayer.h"
#include "sea/MatchQueries.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/conditions/GameConditionResult.h"
#include "ui/text/MUI_cut_TextArea.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_HP_bar,
          FIELDS(playerShip, enemyShip, barR, barL, barC, barS, barSB, flag, badge, luneta, spyglass, text,
                 captionBacking),
          MESSAGES(GameCondition_CanShowPlatePing, OnPrepareScreenshot));

namespace {

constexpr float kRefreshPeriod = 0.2f;  // Seconds.
constexpr float kPingLineSeconds = 5;
/// In the units of the plate's text, which would shrink past reading to hold a wider one.
constexpr float kWidestName = 3.6f;

Ship* FindEnemyOfTheMoment() {
  const Ship* own = ShipControl::GetShip();
  if (!own || !own->IsAlive()) return nullptr;
  // A ship to fight comes first, then one to board, and only then the nearest along the line of
  // sight. That line is flattened, so looking up or down does not change the choice.
  if (Ship* alongside = ShipsManager::FindShipToFight(own)) return alongside;
  if (Ship* prize = ShipsManager::FindShipToBoard(own)) return prize;
  const Vec3 eye = WithY(CameraMovement::t->Position(), 0);
  const Vec3 sight = Normalize(WithY(CameraMovement::t->Forward(), 0));
  return ShipsManager::FindNearestShipInDirection(own, eye, sight);
}

/// 0 when just enough hands are left to sail her.
float CrewRatio(const Manifest& m) {
  const int fewest = ShipData::GetMinCrew(m.typeID);
  // With 20 hands needed, 100 at full strength and 60 aboard, this is 40 / 80 = 0.5. Below the
  // minimum it turns negative. The 1 avoids a division by zero where full crew and minimum are
  // equal.
  return float(m.crew - fewest) / float(std::max(ShipData::GetCrew(m) - fewest, 1));
}

void SetBar(Renderer& bar, float& shown, float value) {
  // The remembered values start at -1, so a first value of 0 is still written.
  if (std::exchange(shown, value) != value) bar.OwnMaterial()->SetFloat("_progress", value);
}

std::string SpeedLine(const Ship& ship) { return "\n" + ship.GetSpeedKNString() + " kn"; }

}  // namespace

void Ship_HP_bar::OnCreated() { r = object->Get<Renderer>(); }

void Ship_HP_bar::Start() {
  // A manifest may be given before the start, and its bars must stay.
  if (!showsManifest) ShowBars(false);
  multiplayerPingIngameDisplayHigh = GameConfig::GetConfigValueAsInt("MultiplayerPingIngameDisplayHigh");
}

void Ship_HP_bar::Update() {
  // In a pause he may go over to another ship, or look about him.
  if (Time::Real() < time) return;
  time = Time::Real() + kRefreshPeriod;
  Refresh();
}

void Ship_HP_bar::SetShip(Ship* s) { ship = s; }

void Ship_HP_bar::SetShipManifest(const Manifest* m) {
  showsManifest = m != nullptr;
  SetActive(luneta, false);
  ShowBars(showsManifest);
  if (m) {
    // Read once: a later change to the item shows only when this is called again.
    SetBars(*m);
  } else {
    SetActive(text, false);
  }
}

void Ship_HP_bar::Refresh() {
  if (showsManifest) return;
  if (playerShip) ship = ShipControl::GetShip();
  if (enemyShip) ship = FindEnemyOfTheMoment();
  RefreshBars();
  RefreshText();
}

void Ship_HP_bar::ShowBars(bool on) {
  // Each bar carries its groove and its icon.
  for (Renderer* bar : {barR, barL, barC, barS, barSB}) SetActive(bar, on);
}

void Ship_HP_bar::SetBars(const Manifest& m) {
  SetBar(*barR, hpR, Ship::HullCondition(m, true));
  SetBar(*barL, hpL, Ship::HullCondition(m, false));
  SetBar(*barC, hpC, CrewRatio(m));
  SetBar(*barS, hpS, Ship::SailSectorCondition(m, true));
  SetBar(*barSB, hpSB, Ship::SailSectorCondition(m, false));
}

void Ship_HP_bar::RefreshBars() {
  const bool shown =
      ship && ship->IsAlive() && !ShipData::IsCargo(ship->manifest->typeID) && !(playerShip && IsWatchingMatch());
  // Cargo ships get no bars, nor does the player's own plate while he only watches.
  ShowBars(shown);
  if (shown) SetBars(*ship->manifest);

  const bool everyoneForHimself =
      IsMatchOfType(eMultiGameType::eMultiGameTypeRacing) || IsMatchOfType(eMultiGameType::eMultiGameTypeRoyale);
  // In a race or a battle royale the badge replaces the flag; with the bars hidden, both are off.
  SetActive(flag, shown && !everyoneForHimself);
  SetActive(badge, shown && everyoneForHimself);
  if (flag && shown) flag->OwnMaterial()->SetTexture("_MainTex", Party::GetFlagMaterial(ship->party)->GetTexture());
}

void Ship_HP_bar::RefreshText() {
  // With nothing worth a plate in sight, the enemy's plate shrinks to the button for the spyglass.
  const bool idle = enemyShip && (!ship || ShipData::IsCargo(ship->manifest->typeID));
  // A plate that was given its ship through SetShip keeps its backing and text as they are; only
  // the player's and the enemy's plates are managed here.
  if (r && (playerShip || enemyShip)) r->Enable(ship && !idle);
  SetActive(spyglass, !IsWatchingMatch());
  SetActive(luneta, idle && !IsWatchingMatch());
  // For a cargo ship the name alone is shown, on its own backing.
  SetActive(captionBacking, idle && ship);
  SetActive(text, ship);
  if (!ship || !text || !(playerShip || enemyShip)) return;

  std::string lines = ShipData::GetTypeName(ship->manifest->typeID);
  // An enemy in a match gets the player's name in place of her speed.
  if (!idle) lines += enemyShip && MultiplayerGame::instance ? PlayerLines() : SpeedLine(*ship);
  if (lines != text->text) UI::SetText(text, lines);
}

std::string Ship_HP_bar::PlayerLines() {
  const MultiplayerGame& match = *MultiplayerGame::instance;
  const MultiplayerPlayer* player = match.FindPlayerByParty(ship->party);
  if (!player) return "";
  const int ping = match.GetPlayerRTT(player->networkNum);
  // Each high reading restarts the five seconds. With a limit of 150, a ping of 180 followed by 90
  // keeps the line up, now reading 90, until five seconds after the 180. The starting value of -10
  // keeps it hidden at time zero.
  if (ping >= multiplayerPingIngameDisplayHigh) multiplayerHighPingTime = Time::Now();

  std::string lines = "\n" + MUI_cut_TextArea::Cut(*text, MultiplayerGame::GetNameWithClan(player), kWidestName);
  if (Time::Now() - multiplayerHighPingTime < kPingLineSeconds) lines += "\n" + Trl::GetFormat("tNetPingInfo", ping);
  return lines;
}

void Ship_HP_bar::GameCondition_CanShowPlatePing(GameConditionResult& condition) {
  // Type, player's name and ping stand on three lines, so two line breaks mean that the ping is
  // there; the speed adds just one. The answer is or-ed in, so an earlier yes is kept.
  const bool pingShown = text && std::ranges::count(text->text, '\n') >= 2;
  condition.result |= condition.param == (pingShown ? "1" : "0");
}
