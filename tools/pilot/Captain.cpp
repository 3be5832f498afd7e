/*
 * Moves a player through the game by sending script commands to the pilot and looking at the
 * screen between them. Nearly all waiting goes through Await, whose conditions often act as well:
 * they run frames, close windows or sink foes until the wanted state is there. Settle clears the
 * windows, ClearTheSea adds the fighting, and OpenChart, Depart and SailTo build on these.
 * Whatever is on the screen before a window is closed is kept in pagesRead, where HasRead searches
 * it later.
 */
#include "Captain.h"

#include "Target.h"
#include "engine/render/Text.h"
#include "missions/quests/SideQuestsManager.h"
#include "sea/command/ShipControl.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "ui/buttons/MUI_backButton.h"
#include "ui/hints/IngameUI.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/treasure/TreasureIsland.h"

namespace {

// At 60 frames a second this is 40 seconds of game time.
constexpr int kPatienceFrames = 40 * 60;
constexpr int kGlanceFrames = 10;
constexpr int kQuietFrames = 70;  // News that finds a window open looks again after a second.
constexpr int kMostEncounters = 4;

bool IsShown(std::string_view target) {
  Words words(target);
  return Target(words).IsShown();
}

/// In the open world and in a town battle, the player's area is still that of a port.
bool HasArrived() { return !Player::openWorld && !Player::attackTown; }

/// Ships that quests have given him stay in port. Prizes go home with him, however many.
void KeepFleetSmall() {
  if (!Player::IsInBaseOrTown()) return;
  const std::vector<ManifestPtr> ships = Player::GetShipsManifestsReadyToSail();
  // With room for 5 and 7 ships ready, those at index 5 and 6 stay behind.
  for (size_t i = size_t(Player::GetMaxFleetSize()); i < ships.size(); ++i) ships[i]->activeShip = false;
}

}  // namespace

// The limit counts only the frames that RunUntil runs between two looks, 3 at a time, so a
// condition gets about 800 looks. Frames that the condition runs itself come on top.
void Captain::Await(std::string_view what, const std::function<bool()>& condition) {
  if (!pilot.RunUntil(condition, kPatienceFrames)) throw PilotFailure(fmt::format("waited in vain for {}", what));
}

bool Captain::CanClick(std::string_view target) {
  Words words(target);
  return Target(words).ClickPoint().has_value();
}

bool Captain::IsBeaten() { return CanClick("DefeatWindow/BackToPort"); }

bool Captain::HasFoes() {
  return ShipsManager::IsEnemyShip(eParty::player, ShipsManager::GetAllShipsOfParty(Party::GetFriend(eParty::player)));
}

// A window is known by its back button; buttons with these two names do not count as one.
bool Captain::IsWindowOpen() {
  return std::ranges::any_of(Scene::FindComponents<MUI_backButton>(), [](const MUI_backButton* button) {
    return button->object->name != "MenuButton" && button->object->name != "LeaveButton";
  });
}

// Searches for the fixed beginning of the text: "#Tom Bring me {0} barrels" loses its speaker, is
// cut at the brace, and is looked up as "Bring me".
bool Captain::HasRead(std::string_view textKey) const {
  // A long text goes on overleaf.
  constexpr size_t kFirstWords = 30;
  std::string text = OneLine(Trl::Get(textKey));
  // The texts of quests name each speaker.
  if (text.starts_with('#')) text.erase(0, text.find(' ') + 1);
  return Str::Contains(pagesRead, Str::Trim(text.substr(0, std::min(text.find_first_of("{#"), kFirstWords))));
}

bool Captain::HasReadText(const std::string& sentence) const { return Str::Contains(pagesRead, OneLine(sentence)); }

void Captain::Look() {
  for (const Caption& caption : Captions()) pagesRead += OneLine(caption.text->text) + "\n";
}

// Does at most one thing per call, so callers repeat it until it returns false.
bool Captain::AnswerWindow() {
  // The back key does not press these, or would give the other answer.
  constexpr std::array kAnswers{"QuestWindow/Next", "Wages/Pay", "Wages/PutOff",
                                "Stage/Done",       "Sheet/Pay", "Sheet/Done"};
  if (!IngameUI::IsVisible()) {
    // Must come before the click, which may take the text away.
    Look();
    if (const auto answer = std::ranges::find_if(kAnswers, CanClick); answer != kAnswers.end()) {
      Do("click {}", *answer);
      return true;
    }
  }
  if (!IsWindowOpen()) return false;
  // Here the chart is open to pick a reward, so a place is chosen instead of pressing Escape.
  if (SideQuestsManager::IsSelectingExtraBaseAsReward() && Map::instance->object->IsActive()) {
    ChooseRewardBase();
  } else {
    Do("key Escape");
  }
  return true;
}

// Each look runs 10 frames, and 7 quiet looks in a row reach the 70 that are wanted. A fade, an
// answered window or a hidden HUD starts the count again.
void Captain::Settle() {
  int quietFrames = 0;
  Await("the HUD", [&] {
    pilot.RunFrames(kGlanceFrames);
    // The curtain stays down during an advertisement.
    if (MUI_Fade::IsFading() && CanClick("Stage/Done")) Do("click Stage/Done");
    const bool quiet = !MUI_Fade::IsFading() && !AnswerWindow() && IngameUI::IsVisible();
    quietFrames = quiet ? quietFrames + kGlanceFrames : 0;
    return quietFrames >= kQuietFrames || IsBeaten();
  });
  Look();
}

// Also returns when he is beaten, so a caller cannot take it that the chart may now be opened.
void Captain::ClearTheSea() {
  Await("the chart to be allowed", [&] {
    Settle();
    if (IsBeaten()) return true;
    if (HasFoes()) {
      Do("sink-foes");
      // Looks again from the start, since a fight can bring windows or further foes.
      return false;
    }
    // The news of his defeat comes a moment after it.
    return ShipControl::HasShips() && !IsShown("MapButton/NoMap");
  });
}

void Captain::OpenChart() {
  KeepFleetSmall();
  Await("the chart", [&] {
    // Repeated before each try, as foes or news may turn up between two of them.
    ClearTheSea();
    return TryChart();
  });
}

bool Captain::TryChart() {
  if (IsShown("MapButton/NoMap")) return false;
  Do("click {}", CanClick("PayBeforeSailing") ? "PayBeforeSailing" : "MapButton/Open");
  // A chart that is open to choose a reward base does not count; AnswerWindow has to deal with it
  // first.
  return Map::instance->object->IsActive() && !SideQuestsManager::IsSelectingExtraBaseAsReward();
}

void Captain::ChooseRewardBase() {
  const auto offered = std::ranges::find_if(
      Map::locations, [](const Location* place) { return place->IsVisible() && place->IsPresent(); });
  if (offered == Map::locations.end()) throw PilotFailure("the chart offers no harbour for a base");
  Do("choose-place {}", (*offered)->area);
  Do("click Description/TakeAsBase");
}

void Captain::ClickForNextScene(std::string_view button) {
  // Taken before the click: the reference turns empty when the old scene's window is destroyed,
  // which is how the change is noticed.
  const Ref<Object> ofThisScene = IngameUI::GetWindow();
  Do("click {}", button);
  Await("the next scene", [&] { return !ofThisScene; });
}

void Captain::Depart(int area, std::string_view button) {
  OpenChart();
  Do("choose-place {}", area);
  ClickForNextScene(fmt::format("Description/{}", button));
  Settle();
}

// Goes by the open sea when the chart cannot offer the place, and then by chart until the fleet is
// there. The area alone does not prove arrival, so HasArrived is asked as well.
void Captain::SailTo(int area) {
  const Location& place = *Map::GetLocation(area);
  const bool uncharted = place.hiddenTown && (!Player::IsTownUncovered(area) || Player::task < place.minTask);
  // Nor does the chart offer the port that he has just left by the open sea.
  const bool leftByOpenSea = Player::openWorld && Player::openWorldFromPort && place.In(Player::area);
  if (leftByOpenSea || (uncharted && (Player::area != area || !HasArrived()))) {
    PutToOpenSea();
    Dock(area);
    Settle();
  }
  for (int leg = 0; Player::area != area || !HasArrived(); ++leg) {
    // Legs 0 to 4 may depart, so the fifth departure is the last before giving up.
    if (leg > kMostEncounters) throw PilotFailure(fmt::format("the fleet does not arrive in area {}", area));
    Depart(area);
  }
}

void Captain::ReturnToPort() {
  if (Player::IsInBaseOrTown() && HasArrived()) return;
  SailTo(Map::FindNearestAvailableTownOrBaseToPlayerPosition()->area);
}

void Captain::PutToOpenSea() {
  if (Player::openWorld) return;
  OpenChart();
  // The inner quotes make the caption a single word of the command.
  ClickForNextScene("\"Sail the open sea\"");
  Settle();
}

void Captain::Dock(int area) {
  Do("sail-off {}", area);
  // The lookout reports every three seconds, and may still be speaking of the last port.
  Do("wait 3.1s");
  ClearTheSea();
  ClickForNextScene("DockButton");
}

void Captain::DigUpTreasure() {
  Do("until-scene TreasureIsland");
  Do("wait 2s");
  Do("click \"OK\"");
  // Clues are numbered from 1 in the command.
  for (size_t clue = 1; clue <= TreasureIsland::instance->Puzzle().clues.size(); ++clue) {
    Do("face-clue {}", clue);
    Do("click Walk");
  }
  Await("the sailor to stop", [] { return CanClick("Dig"); });
  Do("wait 8s");
  Do("click Dig");
  Settle();
}
