/*
 * Finds, adds and drops the players of a match, gives each of them a party, tells which parties
 * are enemies and keeps two teams level. AddPlayer keeps the list sorted by network number, and
 * that order decides who is the deputy, who gets which party and whom balancing moves first.
 * Balancing and clan sorting change teams through SetPlayerTeam, which the host applies at once,
 * while another machine can merely ask for a change of its own team.
 */
#include "frame/dev/DevConsole.h"
#include "match/MultiplayerGame.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/rules/MatchRules.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "sea/controller/Mission_UI.h"
#include "ships/ShipsManager.h"
#include "state/factions/Party.h"
#include "ui/text/Trl.h"

using enum eMultiGameType;
using enum MultiplayerTeam;

namespace {

constexpr float kLeftMessageSeconds = 4, kLeftMessageAfterResultSeconds = 2;

// The pointer is borrowed from the roster, so it lasts no longer than the entry that holds the
// player. Null means nobody passed the test.
template <class Test>
MultiplayerPlayer* FindFirst(const MultiplayerGame::Roster& players, Test test) {
  const auto found = std::ranges::find_if(players, [&](const auto& player) { return test(*player); });
  return found == players.end() ? nullptr : found->get();
}

MultiplayerTeam Opposite(MultiplayerTeam team) { return team == TeamA ? TeamB : TeamA; }

}  // namespace

MultiplayerPlayer* MultiplayerGame::FindPlayer(int networkNum) const {
  return FindFirst(players, [&](const auto& player) { return player.networkNum == networkNum; });
}

// Should several players share a party, as UpdateParties allows when places run out, the first in
// the list is found.
MultiplayerPlayer* MultiplayerGame::FindPlayerByParty(eParty party) const {
  return FindFirst(players, [&](const auto& player) { return player.party == party; });
}

// The first in the list who is not the host: with numbers 1, 2 and 3 and host 1 it is player 2.
// Null when the host is alone.
MultiplayerPlayer* MultiplayerGame::GetDeputyPlayer() const {
  return FindFirst(players, [&](const auto& player) { return player.networkNum != serverPlayerNum; });
}

std::string MultiplayerGame::GetNameWithClan(const MultiplayerPlayer* player) {
  return player ? MultiplayerConfig::AddClanToName(player->name, player->clanTag) : "";
}

int MultiplayerGame::CountPlayersInTeam(MultiplayerTeam team) const {
  return int(std::ranges::count(players, team, &MultiplayerPlayer::team));
}

// True for an empty list as well, so StartGame checks the number of players separately.
bool MultiplayerGame::AreAllPlayersReady() const { return std::ranges::all_of(players, &MultiplayerPlayer::isReady); }

void MultiplayerGame::TellLobby() {
  if (MultiplayerSession::instance) MultiplayerSession::instance->OnGameChangedPlayers();
}

// Coming and going.

MultiplayerPlayer& MultiplayerGame::AddPlayer(int networkNum) {
  // The search needs a sorted list: 3 goes between 2 and 4. A number already present is not looked
  // for, and would get a second entry behind the first.
  const auto place = std::ranges::upper_bound(players, networkNum, {}, &MultiplayerPlayer::networkNum);
  MultiplayerPlayer& player = **players.insert(place, std::make_shared<MultiplayerPlayer>());
  player.networkNum = networkNum;
  return player;
}

void MultiplayerGame::DropPlayer(int networkNum) {
  if (const MultiplayerPlayer* player = FindPlayer(networkNum)) {
    if (levelLoaded && !disconnectedFromServer) {
      const float seconds = IsLocalPlayerVictoryDefeatOrDraw() ? kLeftMessageAfterResultSeconds : kLeftMessageSeconds;
      Mission_UI::MessageInfo(Trl::Format(Trl::Get("tNetPlayerLeftInGame"), {GetNameWithClan(player)}), seconds, true);
    }
    // The ships must go before the entry does, because erasing it may free the player whose party
    // is read here.
    ShipsManager::RemovePartyShips(player->party);
    std::erase_if(players, [&](const auto& one) { return one->networkNum == networkNum; });
    // The host evens out the teams only until loading begins; after that they stay as they are.
    if (isServer && !IsLevelLoadingOrLoaded()) BalanceTeamsCount(GetServerPlayer());
    TellLobby();
  }
  // Called even for an unknown number, and after the erasing, so the mission sees the shortened
  // list.
  if (levelLoaded && Mission_Multiplayer::instance) Mission_Multiplayer::instance->OnPlayerRemoved();
}

// Parties.

void MultiplayerGame::UpdateParties() {
  // The teams take from opposite ends, as their start points lie.
  int first = 0;
  // With a largest count of 4 the places are 0 to 3, and players of teams A, A, B, B get 0, 1, 3
  // and 2.
  int last = MultiplayerConfig::GetPlayersCount(gameConfig.gameType).back() - 1;
  for (const auto& player : players) {
    // The two ends have crossed, so all places are taken. Sharing a party here keeps the index
    // below inside the array.
    if (first > last) {
      Log::Error("too many players");
      player->party = eParty::netPlayer1;
    } else {
      player->party = Party::netPlayers[size_t(player->team == TeamA ? first++ : last--)];
    }
  }
}

bool MultiplayerGame::ArePartiesEnemies(eParty party1, eParty party2) const {
  switch (gameConfig.gameType) {
    case eMultiGameTypePvP: {
      const MultiplayerPlayer* one = FindPlayerByParty(party1);
      const MultiplayerPlayer* other = FindPlayerByParty(party2);
      // A party without a player is nobody's enemy here.
      return one && other && one->team != other->team;
    }
    case eMultiGameTypePvE:
    // Enemies are one party of a player and one that is not; two of the same kind are never
    // enemies.
    case eMultiGameTypePortAttack: return Party::IsNetPlayer(party1) != Party::IsNetPlayer(party2);
    case eMultiGameTypeRacing: return party1 != party2;
    case eMultiGameTypeBattleships: return false;
    case eMultiGameTypeRoyale: return true;
    default: DevConsole::Log("ArePartiesEnemies - unknown gameType=" + EnumName(gameConfig.gameType)); return false;
  }
}

// Teams.

void MultiplayerGame::SetLocalPlayerTeam(MultiplayerTeam team) {
  MultiplayerPlayer* local = GetLocalPlayer();
  // A guest may not leave his team empty. The host may, since the balancing below fills it again:
  // if he joins his single opponent, that one is moved across.
  if (!local || (!isServer && (gameConfig.clansOnlyGame || CountPlayersInTeam(local->team) == 1))) return;
  local->team = team;
  OnChangedLocalPlayer();
  if (isServer) BalanceTeamsCount(local);
}

void MultiplayerGame::SetPlayerTeam(int networkNum, MultiplayerTeam team, bool balanceTeams, bool sendChanges) {
  MultiplayerPlayer* player = FindPlayer(networkNum);
  const bool isLocal = networkNum == localPlayerNum;
  if (!player || (!isServer && !isLocal)) return;
  if (isServer) {
    player->team = team;
  } else {
    // The team itself stays unchanged on this machine; the wish is kept apart as a number.
    player->requestChangeTeam = int(team);
  }
  if (sendChanges) isLocal ? OnChangedLocalPlayer() : SendPlayerInfo();
  TellLobby();
  if (balanceTeams && isServer) BalanceTeamsCount(player);
}

bool MultiplayerGame::BalanceTeamsCount(const MultiplayerPlayer* exceptPlayer, bool sendChanges) {
  // The result is true if the teams were sorted by clan or stood two or more apart, even when
  // nobody could be moved.
  if (!Is(eMultiGameTypePvP) && !Is(eMultiGameTypeNone)) return false;
  if (gameConfig.clansOnlyGame) {
    SortClansIntoTeams(sendChanges);
    return true;
  }
  const auto lead = [this] { return CountPlayersInTeam(TeamA) - CountPlayersInTeam(TeamB); };
  if (std::abs(lead()) < 2) return false;

  const MultiplayerTeam smaller = lead() < 0 ? TeamA : TeamB;
  // The lead is counted anew at each step, so on the host the moves stop once the teams are within
  // one. Four against one becomes three against two, and the highest number moves first.
  for (size_t i = players.size(); i-- > 0 && std::abs(lead()) >= 2;) {
    const MultiplayerPlayer& player = *players[i];
    // Passing false for balancing keeps SetPlayerTeam from calling back into this method.
    if (&player != exceptPlayer && player.team != smaller)
      SetPlayerTeam(player.networkNum, smaller, false, sendChanges);
  }
  return true;
}

void MultiplayerGame::SortClansIntoTeams(bool sendChanges) {
  const MultiplayerPlayer* host = GetServerPlayer();
  if (!host) return;
  for (const auto& player : players) {
    // The host matches his own clan, so he is never moved.
    const MultiplayerTeam team = player->clanId == host->clanId ? host->team : Opposite(host->team);
    if (player->team != team) SetPlayerTeam(player->networkNum, team, false, sendChanges);
  }
}

bool MultiplayerGame::CanPlayerJoinClansOnlyGame(uint32_t accountUID, uint32_t clanId) const {
  // The candidate is entered first, so the rule is asked about the lobby as it would be with him
  // in it.
  MatchRules::Clans clans{{clanId, {accountUID}}};
  for (const auto& player : players) clans[player->clanId].insert(player->accountUID);
  return MatchRules::HasPlaceFor(clanId, clans, gameConfig);
}
