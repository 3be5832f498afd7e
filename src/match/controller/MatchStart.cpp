#include <utility>

#include "frame/dev/DevConsole.h"
#include "frame/startup/LoadingLevel.h"
#include "match/controller/Sending.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/rules/MatchRules.h"
#include "match/rules/SharedRandom.h"
#include "match/spawn/PlayerMulti.h"
#include "net/rooms/TMGNet.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/map/Map.h"

namespace {

constexpr float kWaitingTextDelay = 0.5f;  // seconds
constexpr float kHandshakeInterval = 0.3f;
constexpr float kLongestLoading = 120;
constexpr int kWaitingForOthers = 1, kAllLoaded = 2;

}  // namespace

void MultiplayerGame::StartGame(bool revenge) {
  const bool enough = std::ssize(players) >= MatchRules::FewestPlayers(gameConfig.gameType);
  if (!isServer || loadingLevel || !AreAllPlayersReady() || !enough) return;
  if (session) {
    session->DisableNewPlayers();
    for (const int number : session->GetPlayersIDs()) TurnAwayIfUnknown(number);
  }
  loadingLevel = true;
  if (rosterChanged) SendRoster();
  const int rand = SharedRandom::NewSeed();
  const int reefRand = SharedRandom::NewSeed();
  Send<NetMessage::eMsg_LoadLevel>(SendTarget::All, LoadingLevel::levelGame, rand, reefRand, revenge);
}

void MultiplayerGame::Receive_LoadLevel(std::string level, int rand, int reefRand, bool revenge) {
  if (level != LoadingLevel::levelGame) return Log::Warning("The host asked for a scene other than the sea");
  if (disconnectedFromServer) return;  // Nobody else has heard the order.
  if (revenge != restartingRevenge) return;
  // Who is not ready stays ashore, whatever his host believes. The host himself was ready when he gave the order.
  const bool isReady = revenge ? IsReadyStartRevengeByLocalPlayer() : IsLocalPlayerReady();
  if (!isServer && !isReady) return Receive_RemoveFromSessionByHost(serverPlayerNum, localPlayerNum);
  if (revenge) {
    ResetAllOnRestart();
    restartingRevenge = isRevenge = true;
  }
  LoadLevel(rand, reefRand);
}

void MultiplayerGame::LoadLevel(int rand, int reefRand) {
  DevConsole::Clear();
  holdRand = uint32_t(rand);
  holdReefRand = uint32_t(reefRand);
  PlayerMulti::playersOnLoad = players;
  loadingLevel = true;
  Map::OnLoadingMultiplayerLevel();
  LoadingLevel::LoadLevel(LoadingLevel::levelGame, true);
}

void MultiplayerGame::OnSceneLoaded(const std::string& scene) {
  if (loadingLevel && Str::EqualsIgnoreCase(scene, LoadingLevel::levelGame)) AfterLoadLevelCallback();
}

void MultiplayerGame::AfterLoadLevelCallback() {
  for (Object* root : Scene::Roots()) root->Broadcast("OnNetworkLoadedLevel");
  levelLoaded = true;
  loadingLevel = restartingRevenge = false;
  StartTask(ShowWaitingForOtherPlayersInfo());
  DevConsole::Log("Level loaded, players:");
  for (const auto& player : players) {
    DevConsole::Log(fmt::format("  {} {} {}", player->networkNum, player->name, EnumName(player->party)));
  }
}

Task MultiplayerGame::ShowWaitingForOtherPlayersInfo() {
  co_await Seconds(kWaitingTextDelay);
  if (gameStarted) co_return;
  Mission_UI::MessageInfo(Trl::Get("tNetStartWaitingForOtherPlayers"));
  showingWaitForOtherPlayersInfo = true;

  // One who never arrives would hold up everybody for good. A fast match does not wait less, nor does a host who has
  // been away and has yet to hear who came meanwhile.
  for (float waited = 0; waited < kLongestLoading; waited += Time::RealDelta()) {
    co_await NextFrame();
    if (gameStarted) co_return;
  }
  for (const auto& player : Roster(players)) {
    const bool missing = player->startingLevel == 0 && player->networkNum != localPlayerNum;
    if (missing) RemovePlayerFromSessionByHost(player->networkNum);
    // Nobody can remove the host.
    if (missing && player->networkNum == serverPlayerNum) TMGNet::instance->DisconnectFromServer();
  }
}

void MultiplayerGame::StepSendStartingLevel() {
  // A slow device may see the fade end before its ships are in the water.
  const bool ready = levelLoaded && Mission_Multiplayer::instance && !MUI_Fade::IsFading();
  if (!ready || gameStarted || Time::Now() - startingLastPackedTime <= kHandshakeInterval) return;
  startingLastPackedTime = Time::Now();

  SetPlayerStartingLevel(localPlayerNum, kWaitingForOthers);
  const bool allLoaded = std::ranges::all_of(players, &MultiplayerPlayer::startingLevel);
  Send<NetMessage::eMsg_SetPlayerStartingLevel>(SendTarget::Others, localPlayerNum,
                                                allLoaded ? kAllLoaded : kWaitingForOthers);
  if (!allLoaded) return;

  DevConsole::Log("Set gameStarted");
  gameStarted = true;
  if (std::exchange(showingWaitForOtherPlayersInfo, false)) Mission_UI::MessageInfo("");
  allPlayersOnStart = players;
  Player::UpdateFairnessRatingOnStartMultiplayerGame();
  StartCheckPlayingWithRecentPlayersOrTheSameIP();
}

void MultiplayerGame::SetPlayerStartingLevel(int playerNum, int startingLevel) {
  // Nobody who has arrived can take that back, or his news would be refused, and his ship never sink.
  if (MultiplayerPlayer* player = FindPlayer(playerNum))
    player->startingLevel = std::max(player->startingLevel, startingLevel);
}

int MultiplayerGame::Rand() { return SharedRandom::Next(holdRand); }

float MultiplayerGame::Rand0_1() { return float(Rand()) / SharedRandom::kMax; }

int MultiplayerGame::ReefRand() { return SharedRandom::Next(holdReefRand); }

float MultiplayerGame::ReefRand0_1() { return float(ReefRand()) / SharedRandom::kMax; }
