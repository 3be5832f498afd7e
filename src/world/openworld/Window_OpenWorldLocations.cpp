/*
 * Decides whether the button for going ashore is shown and what it says. Every few seconds Update
 * looks for a port within reach, then for the treasure island sought, and in a port attack for the
 * finish. Each look ends in Offer, which shows or hides the button. What was found stays in
 * `location` and `treasureIsland`, and SetSail uses these when the button is pressed.
 */
#include "world/openworld/Window_OpenWorldLocations.h"

#include "engine/render/Text.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/spawn/PlayerMulti.h"
#include "missions/quests/SideQuestsManager.h"
#include "net/session/MultiplayerConfig.h"
#include "sea/MatchQueries.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/hints/Message.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(Window_OpenWorldLocations, FIELDS(button, text), MESSAGES(SetSail));

namespace {

constexpr float kDockingMiles = 10;
// In seconds.
constexpr float kLookPeriod = 3, kFirstLookAfterBattle = 1, kNoLookWhileDocking = 5;

bool IsPortAttack() { return IsMatchOfType(eMultiGameType::eMultiGameTypePortAttack); }

/// With what it will cost him.
std::string CaptionOf(Location& port) {
  // A conquered town asks nothing, and without a fee the caption is the bare name. A fee of 1
  // takes the singular word.
  const int fee = Player::IsTownConquered(port.area) ? 0 : Player::GetTownFeeForCurrentFleet(port.party);
  if (fee <= 0) return port.GetName();
  return fmt::format("{} ({} {})", port.GetName(), fee, Trl::Get(fee == 1 ? "tcoin" : "tcoins"));
}

// Marks the town as uncovered in either case; the message, the gold and the sound come only with a
// reward.
void Uncover(const Location& port, bool rewarded) {
  Player::UncoverTown(port.area);
  if (!rewarded) return;
  Mission_UI::MessageBoxNoTranslate(Trl::GetFormat("tHiddenPortUncovered", Player::hiddenTownGoldReward));
  Player::AddGold(Player::hiddenTownGoldReward);
  SoundManager::Play(eSoundFX::mission_updated);
}

}  // namespace

void Window_OpenWorldLocations::Start() {
  Offer(std::nullopt);
  time = Time::Now() + kLookPeriod;
}

void Window_OpenWorldLocations::AllowDockingAfterTownBattle() {
  if (!instance) return;
  // Lets Update look for ports although the player is not in the open world. The next look is also
  // brought forward, to one second from now.
  instance->allowDockingAfterTownBattle = true;
  instance->time = Time::Now() + kFirstLookAfterBattle;
}

void Window_OpenWorldLocations::Update() {
  if (Time::Now() < time) return;
  time = Time::Now() + kLookPeriod;
  if (IsPortAttack()) LookForFinish();
  if (!Player::openWorld && !allowDockingAfterTownBattle) return;

  location = Map::FindNearestLocationToPlayerPosition(kDockingMiles);
  // Cleared before each look, so that a port in reach takes precedence and SetSail never gets an
  // island left over from an earlier look.
  treasureIsland = false;
  location ? LookForPort() : LookForTreasureIsland();
}

void Window_OpenWorldLocations::LookForFinish() const {
  const Mission_Multiplayer* match = Mission_Multiplayer::instance;
  const Ship* ship = ShipControl::GetShip();
  if (!match || !match->IsPortAttackCompleted() || !ship || !ship->IsAlive()) return Offer(std::nullopt);
  // Shown for exactly one period, so the next look renews it as it runs out.
  Message::Remind(Trl::Get("tNetPortAttackToHarbour"), kLookPeriod);
  // The finish is a fixed place, while the scene is shifted back to the origin, so the offset has
  // to be added before measuring.
  const Vec3 finish = PlayerMulti::finishPortAttackPos + CameraMovement::worldOffset;
  const bool isThere = Distance(ship->object->Position(), finish) < MultiplayerConfig::portAttackFinishRange;
  Offer(isThere ? std::optional(Trl::Get("tNetGameType_eMultiGameTypePortAttack")) : std::nullopt);
}

// Needs `location` to be set, which Update has tested.
void Window_OpenWorldLocations::LookForPort() const {
  Location& place = *location;
  const bool unknown = place.hiddenTown && !Player::IsTownUncovered(place.area);
  const bool foundByQuestOnly = place.minTask == eTask::unavailable;
  const bool questLeadsHere = SideQuestsManager::ActiveQuestJob_IsMissionSailToTown(place.area);
  // A hidden port that only a quest can reveal stays shut until the active quest leads there.
  // Other hidden ports open on coming near, unless the area is banned.
  const bool closed = Player::IsAreaBanned(place.area) || (unknown && foundByQuestOnly && !questLeadsHere);
  if (!place.IsPort() || closed) return Offer(std::nullopt);

  Offer(place.hiddenTown && !foundByQuestOnly ? Trl::Get("tHiddenPort") + " " + place.GetName() : CaptionOf(place));
  // `unknown` was read before this call, so the reward belongs to the look that finds the town. It
  // is withheld when a quest has shown the way.
  if (unknown) Uncover(place, !questLeadsHere);
}

void Window_OpenWorldLocations::LookForTreasureIsland() {
  const Location* sought = Map::GetSoughtTreasureIsland();
  treasureIsland = sought && Map::GetPlayerDistanceInMilesToTreasureIsland(sought->area) < kDockingMiles;
  if (!treasureIsland) return Offer(std::nullopt);
  // Tested before Offer turns the button on, so the sound marks its appearance and is not repeated
  // at every look.
  if (!button->IsActiveSelf()) SoundManager::Play(eSoundFX::treasure_island_found);
  Offer(Trl::Get("tDockOnTreasureIsland"));
}

void Window_OpenWorldLocations::Offer(const std::optional<std::string>& caption) const {
  button->SetActive(caption.has_value());
  if (caption) UI::SetText(text, *caption);
}

// In a port attack the press reports the local player at the finish and docks nowhere. Otherwise
// the next look is put off by five seconds, or Update could bring the button back and replace
// `location` while docking is under way.
void Window_OpenWorldLocations::SetSail() {
  if (IsPortAttack()) {
    MultiplayerGame& match = *MultiplayerGame::instance;
    if (const MultiplayerPlayer* player = match.GetLocalPlayer())
      match.OnPlayerReachedFinishPortAttack(player->networkNum);
    return;
  }
  time = Time::Now() + kNoLookWhileDocking;
  Offer(std::nullopt);
  Mission_UI::inst->DockInLocation(treasureIsland, location);
}
