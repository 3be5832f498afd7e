// Match packets, in the notation of Notation.h, heard by a running match of each kind as its host and as a guest.
// Loading a sea takes long, so a match goes on from input to input: a finding may need the inputs before it.
// A line from sender 0 is no packet, but a `Happening` with two numbers.
#include "fuzz/GameTarget.h"
#include "fuzz/Notation.h"
#include "match/MultiplayerGame.h"
#include "match/NetMessage.h"
#include "match/OfflineRoom.h"
#include "match/modes/Mission_Multiplayer.h"
#include "minigames/battleships/BattleshipsWindow.h"
#include "net/packets/NetByteStream.h"
#include "net/session/MultiplayerConfig.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"

namespace {

using enum eMultiGameType;
using enum NetMessage;

enum class Happening {
  // Who leaves, and who hosts after him.
  leavesLobby = 1,
  leavesWhileLoading,
  leavesBattle,
  /// At this column and row of the battleships board.
  weShoot,
  /// So many seconds, by the wall clock.
  timePasses,
};

constexpr int kMoveSeconds = 30;
constexpr int kLongestWaitSeconds = 600;

std::vector<uint8_t> BytesOf(const NotedMessage& line) { return {line.payload.begin(), line.payload.end()}; }

class MatchTarget : public GameTarget {
public:
  MatchTarget() : GameTarget(Author::stranger) {}

  int StageCount() const override { return 2 * int(MultiplayerConfig::gameTypes.size()); }

  void SetStage(int stage) override {
    type = MultiplayerConfig::gameTypes[stage / 2];
    localNum = 1 + stage % 2;
    Open({});
  }

  bool Take(std::string_view input) override {
    if (!IsRunning()) Open({});
    HearAll(input, Happening::leavesBattle);
    RunFrames(1);
    return true;
  }

  /// Once more, but first in the lobby, where settings and ships are announced; and then to the end and back.
  void Play(std::string_view input) override {
    Open(input);
    HearAll(input, Happening::leavesBattle);
    RunFrames(40);
    if (match) Player::BackFromMulti(eBackFromMulti::Victory, type);
    Require(Player::LoadFromString(Player::LoadGameSave()), "a match has spoilt the save");
    Open({});
  }

private:
  bool IsRunning() const { return match && match->session && match->gameStarted; }

  void Open(std::string_view lobbyPackets) {
    StartCareer();
    const ManifestPtr papers = Player::GetShipsManifestsInArea(kTown).at(0);
    const int playerCount = type == eMultiGameTypeBattleships ? 2 : 4;
    match = OpenOfflineRoom({.localPlayerShip = MultiplayerShipInfo{kKetch, 0, papers->uid, papers->GetSaveString()},
                             .localPlayerName = "Local",
                             .map = type == eMultiGameTypeRacing ? MultiplayerConfig::racingMaps.front() : 0,
                             .playersCount = playerCount,
                             .gameType = type,
                             .timeLimit = type == eMultiGameTypeBattleships ? kMoveSeconds : 0,
                             .useMortars = true,
                             .racingLaps = 1,
                             .ammoDrops = true,
                             .respawnCnt = 1},
                            localNum);
    RunFrames(1);
    match->SetLocalPlayerReady(true);
    for (int num = localNum == 1 ? 2 : 1; num <= playerCount; ++num) {
      Hear(localNum == 1 ? num : 1, eMsg_SetPlayerInfo, num, "Captain", 0, "", 0, Party::netPlayers[num - 1],
           localNum != 1 && type == eMultiGameTypePvP ? 1 - num % 2 : 0,
           fmt::format("{}|0|{}|{}", kKetch, papers->uid, papers->GetSaveString()), true, 0);
    }
    HearAll(lobbyPackets, Happening::leavesLobby);
    StartBattle(lobbyPackets);
    Require(IsRunning() || !lobbyPackets.empty(), "the match has not started");
  }

  void StartBattle(std::string_view input) {
    if (match) Hear(match->serverPlayerNum, eMsg_LoadLevel, "sea", 7, 7, false);
    for (const NotedMessage& line : NotedMessage::ParseAll(input)) {
      if (line.sender == 0 && Happening(line.type) == Happening::leavesWhileLoading) {
        Happen(line, Happening::leavesWhileLoading);
      }
    }
    RunWhile([] { return !Mission_Multiplayer::instance; });
    for (const auto& player : match ? match->players : MultiplayerGame::Roster()) {
      Hear(player->networkNum, eMsg_SetPlayerStartingLevel, player->networkNum, 1);
      Hear(player->networkNum, eMsg_OnSetControlledShip, player->networkNum, 1);
    }
    RunWhile([this] { return !match->gameStarted; });
    RunFrames(2);
    if (auto* board = Scene::FindComponent<BattleshipsWindow>()) board->OnClickReady();
  }

  void RunWhile(const std::function<bool()>& waiting) const {
    constexpr int kMostFrames = 50;
    for (int frame = 0; frame < kMostFrames && match && waiting(); ++frame) RunFrames(1);
  }

  template <class... Values>
  void Hear(int from, NetMessage message, const Values&... values) {
    NetByteStream stream;
    stream.Write(values...);
    if (match) match->Event_receivePacket(from, uint8_t(message), stream.GetData());
  }

  /// Of the departures, only those that are due take place.
  void HearAll(std::string_view input, Happening dueDeparture) {
    for (const NotedMessage& line : NotedMessage::ParseAll(input)) {
      // The relay lets nobody speak in our name.
      if (!match || line.sender == localNum) continue;
      line.sender == 0 ? Happen(line, dueDeparture)
                       : match->Event_receivePacket(line.sender, uint8_t(line.type), BytesOf(line));
    }
  }

  void Happen(const NotedMessage& line, Happening dueDeparture) {
    if (!match || !match->session) return;
    const auto what = Happening(line.type);
    int first = 0, second = 0;
    NetByteStream(BytesOf(line)).Read(first, second);
    if (what == dueDeparture) {
      LeaveOfflineRoom(*match->session, first, second);
    } else if (what == Happening::weShoot) {
      auto* board = Scene::FindComponent<BattleshipsWindow>();
      if (board) board->StartTask(board->SetClickOnEnemyBoard({first, second}));
    } else if (what == Happening::timePasses) {
      DateTime::SetClock(DateTime::Now().AddSeconds(std::clamp(first, 0, kLongestWaitSeconds)));
      RunFrames(1);
    }
  }

  eMultiGameType type = eMultiGameTypePvP;
  int localNum = 1;
  Ref<MultiplayerGame> match;
};

const bool kRegistered = FuzzTarget::Add<MatchTarget>("match");

}  // namespace
