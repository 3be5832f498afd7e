// A result takes effect only when its packet arrives, also on the device that decided it.
#include <utility>

#include "frame/components/GameAnalytics.h"
#include "frame/dev/DevConsole.h"
#include "match/controller/Sending.h"
#include "match/modes/Mission_Multiplayer.h"
#include "missions/sea/Mission.h"
#include "net/session/MultiplayerConfig.h"
#include "sea/controller/Mission_UI.h"

using enum NetMessage;

namespace {

// The details are appended as they are, so they have to begin with a space, as those of Counts do.
void LogResult(std::string_view step, int playerNum, std::string_view details = "") {
  DevConsole::Log(fmt::format("MultiplayerGame {} playerNum={}{}", step, playerNum, details));
}

std::string Counts(int won, int defeated) {
  return fmt::format(" wonPlayersCnt={} defeatedPlayersCnt={}", won, defeated);
}

void ShowVictory() {
  Mission_UI::Victory();
  GameAnalytics::LogMissionVictory(eMission::multiplayer);
}

}  // namespace

bool MultiplayerGame::IsPlayerVictoryDefeatOrDraw(const MultiplayerPlayer* player) {
  // Only racingFinishPlace counts, not racingFinishPlaceLocal: a place that was announced but not
  // yet received leaves the player undecided.
  return player && (player->victory || player->defeat || player->draw || player->racingFinishPlace > 0);
}

bool MultiplayerGame::IsPlayerLostShipsVictoryDefeatOrDraw(const MultiplayerPlayer* player) {
  // Lost ships alone are not a result: such a player can still be given victory, defeat or draw.
  return player && (player->lostShips || IsPlayerVictoryDefeatOrDraw(player));
}

bool MultiplayerGame::IsLocalPlayerVictory() const { return GetLocalPlayer() && GetLocalPlayer()->victory; }

bool MultiplayerGame::IsLocalPlayerDraw() const { return GetLocalPlayer() && GetLocalPlayer()->draw; }

bool MultiplayerGame::IsLocalPlayerReachedFinishPortAttack() const {
  return GetLocalPlayer() && GetLocalPlayer()->reachedFinishPortAttack;
}

MultiplayerPlayer* MultiplayerGame::FindUndecided(int playerNum) const {
  // Null both for an unknown player and for one who has a result. As the announcing and the
  // applying methods both ask here, the first result to arrive stands and later ones are ignored.
  MultiplayerPlayer* player = FindPlayer(playerNum);
  return IsPlayerVictoryDefeatOrDraw(player) ? nullptr : player;
}

MultiplayerPlayer* MultiplayerGame::FindLosingShips(int playerNum, bool fromFinishedRacing) const {
  // One who has finished a race already has a result, so FindUndecided would hide him. The check
  // of lostShips below still stops repeats in both cases.
  MultiplayerPlayer* player = fromFinishedRacing ? FindPlayer(playerNum) : FindUndecided(playerNum);
  return player && !player->lostShips ? player : nullptr;
}

// Announcing.

/// Damage reports go first, so that the reward counts them.
template <NetMessage type, class... Values>
void MultiplayerGame::AnnounceResult(int playerNum, Values... values) {
  StepSendReceivedDamage(true);
  Send<type>(SendTarget::All, playerNum, values...);
}

void MultiplayerGame::OnPlayerLostShips(int playerNum, bool fromFinishedRacing) {
  if (!FindLosingShips(playerNum, fromFinishedRacing)) return;
  LogResult("OnPlayerLostShips", playerNum);
  // Sent without AnnounceResult, as no reward is worked out when this packet is applied.
  Send<eMsg_SetPlayerLostShips>(SendTarget::All, playerNum, fromFinishedRacing);
}

void MultiplayerGame::OnPlayerDefeat(int playerNum, int wonPlayersCnt, int defeatedPlayersCnt) {
  // Nothing is marked here. Until the packet arrives the player stays undecided, and a repeated
  // call sends again; SetPlayerDefeat then ignores the second packet.
  if (!FindUndecided(playerNum)) return;
  LogResult("OnPlayerDefeat", playerNum, Counts(wonPlayersCnt, defeatedPlayersCnt));
  AnnounceResult<eMsg_SetPlayerDefeat>(playerNum, wonPlayersCnt, defeatedPlayersCnt);
}

void MultiplayerGame::OnPlayerVictory(int playerNum, int wonPlayersCnt, int defeatedPlayersCnt) {
  if (!FindUndecided(playerNum)) return;
  LogResult("OnPlayerVictory", playerNum, Counts(wonPlayersCnt, defeatedPlayersCnt));
  AnnounceResult<eMsg_SetPlayerVictory>(playerNum, wonPlayersCnt, defeatedPlayersCnt);
}

void MultiplayerGame::OnPlayerDraw(int playerNum) {
  if (!FindUndecided(playerNum)) return;
  LogResult("OnPlayerDraw", playerNum);
  AnnounceResult<eMsg_SetPlayerDraw>(playerNum);
}

void MultiplayerGame::OnPlayerReachedFinishPortAttack(int playerNum) {
  // Reaching the finish is no result in itself, so one who already has a result may be announced
  // too.
  if (!FindPlayer(playerNum)) return;
  Log::Info("#MultiplayerGame OnPlayerReachedFinishPortAttack playerNum={}", playerNum);
  AnnounceResult<eMsg_SetPlayerReachedFinishPortAttack>(playerNum);
}

void MultiplayerGame::SetPlayerFinishedRacing(int playerNum, int place) {
  MultiplayerPlayer* player = FindUndecided(playerNum);
  if (!player) return;
  LogResult("OnPlayerFinishedRacing", playerNum, fmt::format(" place={}", place));
  // racingFinishPlace must stay unset until the packet arrives. Setting it here would make the
  // player decided, and Receive_SetPlayerFinishedRacing would then drop the packet on this device,
  // with its reward and victory screen.
  player->racingFinishPlaceLocal = place;
  AnnounceResult<eMsg_SetPlayerFinishedRacing>(playerNum, place);
}

// Applying.

void MultiplayerGame::SetPlayerLostShips(int playerNum, bool fromFinishedRacing) {
  // Logged before the check, so the log also shows packets that change nothing.
  LogResult("SetPlayerLostShips", playerNum);
  MultiplayerPlayer* player = FindLosingShips(playerNum, fromFinishedRacing);
  if (!player) return;
  player->lostShips = true;
  // One who lost his ships by finishing a race gets no notice of the loss.
  if (playerNum == localPlayerNum && !fromFinishedRacing) Mission_UI::MultiplayerLostShips();
}

void MultiplayerGame::SetPlayerDefeat(int playerNum, int wonPlayersCnt, int defeatedPlayersCnt) {
  LogResult("SetPlayerDefeat", playerNum, Counts(wonPlayersCnt, defeatedPlayersCnt));
  MultiplayerPlayer* player = FindUndecided(playerNum);
  if (!player) return;
  player->defeat = true;
  // Every device marks the player, but only his own works out the reward and shows the end.
  if (playerNum != localPlayerNum) return;
  CalculateFinishMissionReward(false, wonPlayersCnt, defeatedPlayersCnt, 0);
  Mission_UI::Defeat();
  GameAnalytics::LogMissionDefeat(eMission::multiplayer);
}

void MultiplayerGame::SetPlayerVictory(int playerNum, int wonPlayersCnt, int defeatedPlayersCnt) {
  LogResult("SetPlayerVictory", playerNum, Counts(wonPlayersCnt, defeatedPlayersCnt));
  MultiplayerPlayer* player = FindUndecided(playerNum);
  if (!player) return;
  player->victory = true;
  if (playerNum != localPlayerNum) return;
  // The reward is worked out before the victory screen is opened, as for defeat and draw.
  CalculateFinishMissionReward(true, wonPlayersCnt, defeatedPlayersCnt, 0);
  ShowVictory();
}

void MultiplayerGame::SetPlayerDraw(int playerNum) {
  LogResult("SetPlayerDraw", playerNum);
  MultiplayerPlayer* player = FindUndecided(playerNum);
  if (!player) return;
  player->draw = true;
  if (playerNum != localPlayerNum) return;
  // A draw is rewarded as no win, with both counts and the racing place at zero.
  CalculateFinishMissionReward(false, 0, 0, 0);
  Mission_UI::Draw();
  GameAnalytics::LogMissionDraw(eMission::multiplayer);
}

void MultiplayerGame::SetPlayerReachedFinishPortAttack(int playerNum) {
  MultiplayerPlayer* player = FindPlayer(playerNum);
  // The exchange sets the flag and tells whether it was set before, so a repeated packet ends
  // here. For an observer, a comrade's packet leads to one for himself; when that arrives his own
  // flag is set, and nothing more is sent.
  if (!player || std::exchange(player->reachedFinishPortAttack, true)) return;
  Log::Info("#MultiplayerGame SetPlayerReachedFinishPortAttack playerNum={}", playerNum);

  // Whoever only watches comes in with the first comrade. A host with an older release has to be told.
  if (IsLocalPlayerObserver() && !IsLocalPlayerReachedFinishPortAttack())
    OnPlayerReachedFinishPortAttack(localPlayerNum);
}

void MultiplayerGame::Receive_SetPlayerFinishedRacing(int playerNum, int place) {
  LogResult("SetPlayerFinishedRacing", playerNum, fmt::format(" place={}", place));
  MultiplayerPlayer* player = FindUndecided(playerNum);
  // With four players at the start, places 1 to 4 are taken, while 0 and 5 are ignored. A place of
  // 0 would also leave the player undecided.
  if (!player || place < 1 || place > int(allPlayersOnStart.size())) return;
  // From here on the player is decided. The local place is set as well, because on devices that
  // did not announce the finish it has not been set yet.
  player->racingFinishPlaceLocal = player->racingFinishPlace = place;
  if (Mission_Multiplayer::instance) Mission_Multiplayer::instance->UpdateRacingScoreInfo();
  if (playerNum != localPlayerNum) return;
  // A race is rewarded by place alone: the win flag is false and both counts are zero, though the
  // player sees a victory.
  CalculateFinishMissionReward(false, 0, 0, place);
  // The reward is settled at once; only the victory screen and its analytics entry wait for
  // delayedVictoryTime.
  CallAfter(MultiplayerConfig::delayedVictoryTime, ShowVictory);
}
