/*
 * Runs the search for drifting cargo, or a lesson in its place while the story is at its welcome.
 * Idle loops over a state that moves from searching to found when the cargo is near, and to taken
 * when it has vanished from the area. The loop goes on after that, since the fleet can still be
 * lost. OtherShip may send a pirate in the meantime. In the lesson, Tutorial does the guiding
 * while Idle only watches for defeat.
 */
#include "missions/scripts/Mission_Cargo.h"

#include "frame/components/GameAnalytics.h"
#include "frame/platform/Platform.h"
#include "harbour/boarding/Ship_UI_Abordage.h"
#include "missions/scripts/Referee.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/cargo/CargoHold.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/story/TaskManager.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

COMPONENT(Mission_Cargo);

namespace {

constexpr float kWarningMetres = 100;
constexpr float kApproachMetres = 80;
constexpr float kFurlingMetres = 35;  // A sloop under full sail glides about 25 before she stops.
constexpr float kWholeAreaMetres = 10000;
constexpr float kAlmostStopped = 0.5f;
constexpr int kSalvageExperience = 5;
constexpr float kSuccessSeconds = 5;

constexpr int kFirstLevelWithPirate = 2;
/// The soonest and latest second at which the pirate comes, from that level on.
constexpr std::array<std::pair<int, int>, 3> kPirateDelays{{{150, 299}, {75, 239}, {15, 149}}};

/// The sub-steps of the lesson, which place its markers.
constexpr int kUnmarked = 0;
constexpr int kMarkSails = 1;
constexpr int kMarkWheel = 2;

// Null means either no cargo in range or no ship of the player's, so IsCargoLost tests the ship
// separately.
const Ship* CargoWithin(float metres) {
  const Ship* ship = ShipControl::GetShip();
  return ship ? ShipsManager::GetWhiteFlagShipInDist(ship, metres) : nullptr;
}

bool IsCargoWithin(float metres) { return CargoWithin(metres); }

bool IsBoarding() { return Ship_UI_Abordage::abordage; }

/// Rammed too often, it sinks.
bool IsCargoLost() { return !IsBoarding() && ShipControl::GetShip() && !IsCargoWithin(kWholeAreaMetres); }

bool IsUnderFullSail() { return ShipControl::GetShip()->sailState == eSailState::full; }
bool IsNearCargo() { return IsCargoWithin(kApproachMetres) || IsCargoLost(); }

// Goods do not count until the boarding is over, so a hold that fills during it does not yet end
// the lesson.
bool HasSalvageAboard() {
  const Ship* ship = ShipControl::GetShip();
  return ship && !IsBoarding() && ship->manifest->hold->GetTotalWeight() > 0;
}

bool SteersByTilting() {
  const bool laptop = Platform::google_4_PC() || (Platform::google_ChromeOS() && !Platform::ChromeOS_keyboard_folded());
  return Platform::mobile && !laptop && MUI_data::Get(eCheck::controlAcc);
}

std::string SteeringLesson() {
  if (SteersByTilting()) return Trl::Get("tTutorialCargo4acc");
  std::string wheel = Trl::Get("tTutorialCargo4wheel");
  if (!Platform::keyboardAvailable()) return wheel;
  const auto key = KeyboardShortcuts::GetKeyName;
  return wheel + "\n\n" +
         Trl::GetFormat("tTutorialCargowheelKbdInfo", key(KbdShortcut::SteerLeft), key(KbdShortcut::SteerRight),
                        key(KbdShortcut::KeyboardHelp));
}

// The first case that fits wins. At 30 metres with sails set, the advice is to furl; with sails
// down it is tBoardOutsideRing at a speed of 0.3 and tTutorialCargo5 at 2. A visible boarding
// button overrides them all.
const char* SalvageLesson() {
  const Ship* ship = ShipControl::GetShip();
  if (Ship_UI_Abordage::buttonVisible) return "tTutorialCargo6";
  if (ship && ship->sailState != eSailState::none && IsCargoWithin(kFurlingMetres)) return "tTutorialCargoFurl";
  return ship && ship->currentSpeed < kAlmostStopped ? "tBoardOutsideRing" : "tTutorialCargo5";
}

}  // namespace

Task Mission_Cargo::Idle() {
  co_await Seconds(1);
  if (Player::task == eTask::welcome) {
    StartTask(Tutorial());
    co_await Referee::Until(Referee::IsFleetGone, 1);
    co_return Mission_UI::Defeat();
  }
  if (Player::task > eTask::towns) StartTask(OtherShip());
  Mission_UI::EnableMap();

  while (true) {
    if (state == Progress::taken) {
      // Nothing is left to prompt, but the loop must still wait, or it would spin without giving
      // way to the rest of the game.
      co_await Seconds(1);
    } else {
      co_await Referee::Prompt(Trl::Get(Order()), 1);
    }
    // A ship that has struck floats under the white flag, too.
    const Ship* cargo = CargoWithin(kWholeAreaMetres);
    // The manifest is kept so that Succeed can weigh the hold after the cargo has gone.
    if (cargo && ShipData::IsCargo(cargo->manifest->typeID)) lastSeen = cargo->manifest;
    if (state == Progress::searching && IsCargoWithin(kWarningMetres)) WarnOfTraps();
    // While the interface is hidden, neither defeat nor success is decided; the next round looks
    // again.
    if (!IngameUI::IsVisible()) continue;
    // Comes before the success test, so a fleet lost in the same round counts as defeat.
    if (Referee::IsFleetGone()) break;
    if (state == Progress::found && !IsCargoWithin(kWholeAreaMetres)) Succeed();
  }
  Mission_UI::Defeat();
  GameAnalytics::LogMissionDefeat(eMission::cargo);
}

const char* Mission_Cargo::Order() const {
  if (state == Progress::found) return "tMsgBewareOfTraps";
  // Shot to pieces from afar, for one, or by a pirate.
  return IsCargoLost() ? "tMsgSalvageSunk" : "tMsgFindCargo";
}

void Mission_Cargo::WarnOfTraps() {
  // Leaving the searching state keeps the warning from sounding again.
  state = Progress::found;
  SoundManager::Play(eSoundFX::barrels_warning);
}

void Mission_Cargo::Succeed() {
  state = Progress::taken;
  // Goods still in the hold when last seen mean that it sank with them; an empty hold means that
  // they were taken. The experience is given in both cases.
  const bool sunk = lastSeen && lastSeen->hold->GetTotalWeight() > 0;
  const std::string gain = fmt::format("\n{} +{}", Trl::Get("tExperience"), kSalvageExperience);
  sunk ? Message::Tell(Trl::Get("tMsgSalvageSunk") + gain)
       : Message::Tell(Trl::Get("tMsgSailHome") + gain, {}, kSuccessSeconds);
  Player::AddExperience(kSalvageExperience);
  GameAnalytics::LogMissionVictory(eMission::cargo);
  if (Player::task == eTask::recoverCargo2) TaskManager::NextTask();
}

Task Mission_Cargo::OtherShip() {
  if (Player::GetLevel() < kFirstLevelWithPirate) co_return;
  // Level 2 takes the first pair, 150 to 299 seconds, level 3 the second, level 4 and above the
  // last. The test above keeps the difference from falling below zero, which as size_t would be
  // huge.
  const std::pair<int, int> delay =
      kPirateDelays[std::min(size_t(Player::GetLevel() - kFirstLevelWithPirate), kPirateDelays.size() - 1)];
  co_await Seconds(float(Random::Range(delay.first, delay.second + 1)));
  co_await Referee::UntilHudShows();
  if (!ShipControl::GetShip()) co_return;

  const int typeID = ShipData::GetMilitaryShip(Player::maxMap);
  Referee::BringStranger(typeID, Party::GetRandomPirateParty(), eAI::attackWeaker, "tPirateShipApproaching");
}

Task Mission_Cargo::Tutorial() {
  Mission_UI::HideMap();
  TaskManager::OpenWindow();

  Player::subTask = kMarkSails;
  co_await Referee::Instruct(Trl::Get("tTutorialCargo3"), IsUnderFullSail);
  // Tilting has no wheel to point at, so nothing is marked.
  Player::subTask = SteersByTilting() ? kUnmarked : kMarkWheel;
  // IsNearCargo also holds once the cargo is lost, so the lesson does not wait for something that
  // has sunk.
  co_await Referee::Instruct(SteeringLesson(), IsNearCargo);
  Player::subTask = kUnmarked;
  // He may cast off without having taken anything.
  while (!HasSalvageAboard() && !IsCargoLost()) co_await Referee::Prompt(Trl::Get(SalvageLesson()));

  // The loop above ends without salvage only when the cargo is lost.
  if (!HasSalvageAboard()) Message::Tell(Trl::Get("tMsgSalvageSunk"));
  TaskManager::SetTask(eTask::sailBackToMaracaibo);
  Mission_UI::ShowMap();
  // The last prompt repeats without end, so nothing placed after it would run.
  Mission_UI::EnableMap();
  while (true) co_await Referee::Prompt(Trl::Get("tTutorialCargo7"));
}
