/*
 * Runs a treasure hunt from arrival to departure. A quest or the player's treasure map supplies
 * the seed, from which the puzzle is made before Start lays out its clues and obstacles. Digging
 * compares a cell with the puzzle's end. Once `foundTreasure` is set, further digs do nothing, and
 * a quest can be left without counting as failed.
 */
#include "world/treasure/TreasureIsland.h"

#include "engine/render/Text.h"
#include "frame/startup/LoadingLevel.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/Window_Quest.h"
#include "state/Player.h"
#include "state/daily/ChallangeOfTheDay.h"
#include "ui/UI.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/areas/Soundings.h"
#include "world/map/VoyageChart.h"
#include "world/openworld/OpenWorldGenerator.h"

COMPONENT(TreasureIsland,
          FIELDS(prefab, icon, iconC, iconStart, iconEnd, boundaryStake, ui, windowLeaveLevelQuestion, windowNotFound,
                 windowFound, foundText, windowQuest, sideQuestsManager),
          MESSAGES(ShowUI, StartSearch, CloseIsland));

namespace {

/// A quest of this difficulty or less gets the easiest island.
constexpr int kEasiestQuest = 3;
constexpr int kLeastGold = 300, kGoldPerMap = 200;
constexpr float kFirstClueOffset = 0.75f, kEndIconInset = 0.25f;  // In steps of the strip.
constexpr int kCluesToARow = 9;                                   // As many as fit on the smallest screen.
constexpr float kFadeSeconds = 1;

bool IsQuest() { return SideQuestsManager::ActiveQuestJob_IsMissionFindTreasure(); }

}  // namespace

void TreasureIsland::OnCreated() {
  ShowUI(false);
  instance = this;
  SideQuestsManager::instance = sideQuestsManager;
  ChooseSeed();
  puzzle.emplace(seed);
  Log::Info("Map\n{}", puzzle->ToString());
}

void TreasureIsland::Start() {
  ShowClues();
  PlaceObstacles();
  if (IsQuest()) UI::SetKey(windowLeaveLevelQuestion->Find("Text"), "tIslandLeaveQuest");
  MUI_Fade::In(kFadeSeconds);
}

void TreasureIsland::ChooseSeed() {
  if (IsQuest()) {
    // Difficulties up to 3 give seed 0, and 5 gives 2. The random stream takes the quest's own
    // seed instead, so quests of equal difficulty need not share their draws.
    seed = std::max(SideQuestsManager::ActiveQuestJob_GetMissionFindTreasureDifficulty() - kEasiestQuest, 0);
    Random::Seed(SideQuestsManager::ActiveQuestJob_GetRandomSeedFromQuest());
  } else if (Player::initialized) {
    // A map's number serves as both seeds, with its sign dropped. With neither quest nor player
    // state, the seed and the stream stay as they are.
    seed = std::abs(Player::GetTreasureMap());
    Random::Seed(seed);
  }
}

void TreasureIsland::ShowClues() const {
  Vec3 place;
  for (int i = 0; i < std::ssize(puzzle->clues); ++i) {
    const TreasurePuzzle::Clue& clue = puzzle->clues[i];
    Object* shown =
        (clue.showsDirection ? iconC.at(size_t(clue.direction)) : icon.at(size_t(clue.stopsAt)))->Clone(iconStart);
    // The tenth clue, with index 9, opens the second row at 0.75, -1.
    const int row = i / kCluesToARow, column = i % kCluesToARow;
    place = {kFirstClueOffset + float(column), -float(row), 0};
    shown->SetLocalPosition(place);
  }
  // The clues are children of iconStart, but iconEnd is not placed beneath it, so iconStart's own
  // position is added. The end icon lands 0.75 of a step to the right of the last clue.
  iconEnd->SetLocalPosition(iconStart->LocalPosition() + place + kRight * (1 - kEndIconInset));
}

void TreasureIsland::PlaceObstacles() const {
  // The loops run one cell past the grid on all sides to set the boundary stakes: a size of 8
  // covers 10 by 10 cells.
  for (int z = -1; z <= puzzle->size; ++z) {
    for (int x = -1; x <= puzzle->size; ++x) {
      const bool onGrid = puzzle->IsValid({x, z});
      // Values from `num` up mean a cell without an obstacle. The grid test comes first so that
      // `At` is not asked about cells outside.
      if (onGrid && puzzle->At({x, z}) >= eObstacle::num) continue;
      const Object* model = onGrid ? prefab.at(size_t(puzzle->At({x, z}))) : boundaryStake;
      model->Clone(OnGround(puzzle->Map2World({x, z})), Euler(0, float(Random::Range(0, 360)), 0), object);
    }
  }
}

float TreasureIsland::GetH(Vec3 pos) {
  constexpr float kProbeHeight = 200, kProbeLength = 250;
  // Looks from 200 above the given point to 50 below it; without a hit the height is 0.
  const std::optional<RayHit> ground = Soundings::Below(pos + kUp * kProbeHeight, kProbeLength);
  return ground ? ground->point.y : 0;
}

void TreasureIsland::ShowUI(bool show) const {
  for (Object* part : ui) SetActive(part, show);
}

void TreasureIsland::Dig(TreasurePuzzle::Cell cell) {
  // Keeps a second dig from paying out again.
  if (foundTreasure) return;
  ShowUI(false);
  foundTreasure = cell == puzzle->end;
  SoundManager::Play(foundTreasure ? eSoundFX::treasure_found : eSoundFX::treasure_fail);
  if (!foundTreasure) return windowNotFound->SetActive(true);

  OpenWorldGenerator::SetPrevTreasureIslandId(IsQuest() ? Player::job.GetArea2() : Player::currTreasureIslandId);
  // A quest ends here, its outcome left to the manager: the chest below, with its gold and window,
  // is for hunts by treasure map.
  if (IsQuest()) return SideQuestsManager::ActiveQuestJob_FoundTreasureOnIsland();
  Player::OnFoundTreasureOnTreasureIsland();
  windowFound->SetActive(true);
  // OpenChest hands over the gold as well as writing the text, so it must run just once per find.
  UI::SetText(foundText, OpenChest());
  if (ChallangeOfTheDay::instance) ChallangeOfTheDay::instance->OnTreasureFound();
}

/// Gives the player what is inside, and lists it.
std::string TreasureIsland::OpenChest() const {
  // A map with seed 4 yields 1100.
  const int gold = kLeastGold + seed * kGoldPerMap;
  Player::AddGold(gold);
  std::vector<std::string> finds{fmt::format("{}\n{} {}.", Trl::Get("tTreasureIslandFound"), gold, Trl::Get("tCoins"))};
  // The upper bound is excluded, so 51 to 99 succeed: 49 chances in 100.
  if (Random::Range(0, 100) > 50) finds.push_back(Player::FoundShipPlans());
  if (Player::FoundNextTreasureMap_FromTreasureIslandChest()) finds.push_back(Player::GetNextTreasureMapFoundText());
  // An empty text would otherwise leave a blank line in the list.
  std::erase(finds, "");
  return Str::Join(finds, "\n");
}

Task TreasureIsland::CloseIsland() {
  // The manager hears of a failure only if a quest is left without its treasure. If it answers
  // true, the question closes and the scene stays; otherwise the departure goes ahead.
  if (!foundTreasure && IsQuest() && SideQuestsManager::ActiveQuestJob_FailedTreasureOnIsland()) {
    windowLeaveLevelQuestion->SetActive(false);
    co_return;
  }
  MUI_Fade::Out(kFadeSeconds);
  VoyageChart::UnrollAgain();
  // As long as the fade itself, so the scene changes once the screen is covered.
  co_await Seconds(kFadeSeconds);
  Scene::Load(LoadingLevel::levelGame);
}
