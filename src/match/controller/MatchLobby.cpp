// A guest tells the host about himself; the host answers everybody with the whole roster and the settings.
#include <utility>

#include "frame/dev/DevConsole.h"
#include "frame/startup/LoadingLevel.h"
#include "lobby/menu/PlayerNames.h"
#include "match/controller/Sending.h"
#include "match/rules/MatchRules.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "state/fleet/StrangersPapers.h"

using enum NetMessage;

namespace {

// Ships travel as "type|index|uid|save", joined by ";".

std::string WriteShips(const std::vector<MultiplayerShipInfo>& ships) {
  std::vector<std::string> entries;
  for (const auto& ship : ships)
    entries.push_back(fmt::format("{}|{}|{}|{}", ship.id, ship.localIndex, ship.uid, ship.save));
  return Str::Join(entries, ";");
}

/// Every device launches them, so it is one for each captain, and the lobby names what her papers say.
std::vector<MultiplayerShipInfo> ReadShips(std::string_view text) {
  for (const std::string& entry : Str::Split(text, ';')) {
    FieldReader fields(entry, '|');
    MultiplayerShipInfo ship;
    ship.id = fields.Int();
    ship.localIndex = fields.Int();
    ship.uid = fields.Int();
    ship.save = fields.Text();
    const ManifestPtr papers = fields.Ok() && fields.AtEnd() ? ReadStrangersPapers(ship.save) : nullptr;
    if (!papers) continue;  // Nobody could launch her, and her captain would fight unseen.
    ship.id = papers->typeID;
    return {std::move(ship)};
  }
  return {};
}

int TierGap(const MultiplayerShipInfo& a, const MultiplayerShipInfo& b) {
  return std::abs(MultiplayerSession::GetSessionTier(a.id) - MultiplayerSession::GetSessionTier(b.id));
}

/// A guest is first offered ships that match the host's, who may have changed his own as far since, and later those
/// that match the guest's last one.
bool MayBring(const MultiplayerShipInfo& ship, const std::vector<MultiplayerShipInfo>& last,
              const MultiplayerGameConfig& match) {
  const int difference = MultiplayerConfig::GetAllowedTiersDifference(match.gameType);
  const auto& hosts = match.localPlayerShip;
  // One who has just inherited the room may have yet to choose his.
  if (!hosts || !ShipData::Find(hosts->id) || TierGap(ship, *hosts) <= 2 * difference) return true;
  return !last.empty() && TierGap(ship, last[0]) <= difference;
}

}  // namespace

// The local player.

void MultiplayerGame::SetLocalPlayerReady(bool ready) {
  MultiplayerPlayer* local = GetLocalPlayer();
  if (!local) return;
  local->isReady = ready;
  OnChangedLocalPlayer();
}

bool MultiplayerGame::IsLocalPlayerReady() const { return GetLocalPlayer() && GetLocalPlayer()->isReady; }

void MultiplayerGame::SetLocalPlayerSelectedShip(int id, int idx, int uid, const std::string& save) {
  MultiplayerPlayer* local = GetLocalPlayer();
  if (!local || !gameConfig.localPlayerShip) return;
  gameConfig.localPlayerShip = MultiplayerShipInfo{id, idx, uid, save};
  local->selectedShips = {*gameConfig.localPlayerShip};
  OnChangedLocalPlayer();
}

int MultiplayerGame::GetLocalPlayerSelectedShipsCount() const {
  return GetLocalPlayer() ? int(GetLocalPlayer()->selectedShips.size()) : 0;
}

std::shared_ptr<Manifest> MultiplayerGame::GetSelectedShipManifestForShop() const {
  return gameConfig.LocalShipManifest();
}

void MultiplayerGame::OnSetLocalPlayerShipCargo() {
  const ManifestPtr papers = GetSelectedShipManifestForShop();
  if (!papers) return;
  const MultiplayerShipInfo& ship = *gameConfig.localPlayerShip;
  SetLocalPlayerSelectedShip(ship.id, ship.localIndex, ship.uid, papers->GetSaveString());
}

void MultiplayerGame::OnChangedLocalPlayer() {
  MultiplayerPlayer* local = GetLocalPlayer();
  if (local && local->selectedShips.empty() && !Is(eMultiGameType::eMultiGameTypeBattleships)) local->isReady = false;
  SendPlayerInfo();
  TellLobby();
}

// Announcing.

void MultiplayerGame::SendPlayerInfo() {
  if (!isServer) {
    if (MultiplayerPlayer* local = GetLocalPlayer()) SendPlayerInfo(*local);
    return;
  }
  if (!IsLevelLoadingOrLoaded()) UpdateParties();
  rosterChanged = true;
}

/// A guest who changes his mind many times a second costs the host no more than anybody else.
void MultiplayerGame::StepSendRoster() {
  if (rosterChanged && rosters.Take(Time::Real())) SendRoster();
}

void MultiplayerGame::SendRoster() {
  rosterChanged = false;
  for (const auto& player : players) SendPlayerInfo(*player);
  SendGameConfig();
}

void MultiplayerGame::SendPlayerInfo(MultiplayerPlayer& player) {
  const int request = std::exchange(player.requestChangeTeam, -1);
  const MultiplayerTeam team = request >= 0 ? MultiplayerTeam(request) : player.team;
  Send<eMsg_SetPlayerInfo>(isServer ? SendTarget::Others : SendTarget::Server, player.networkNum, player.name,
                           player.clanId, player.clanTag, player.accountUID, player.party, team,
                           WriteShips(player.selectedShips), player.isReady, player.holdRand);
}

void MultiplayerGame::SendGameConfig() {
  const MultiplayerGameConfig& c = gameConfig;
  DevConsole::Log(fmt::format("SendGameConfig {} map={} players={}", EnumName(c.gameType), c.map, c.playersCount));
  Send<eMsg_SetGameConfig>(SendTarget::Others, c.hour, c.allowStorm, c.map, c.playersCount, c.gameType, c.reservedGame,
                           c.timeLimit, c.clansOnlyGame, c.useMortars, c.portAttackMortarsDisable, c.speed2x,
                           c.racingLaps, c.ammoDrops, c.respawnCnt);
}

// Hearing.

/// One who slips in as the room closes would never load the level, and all would wait for him.
bool MultiplayerGame::Admits(uint32_t accountUID, uint32_t clanId) const {
  const bool wasRemoved = std::ranges::count(removedPlayersUIDs, accountUID) > 0;
  const bool isBanned = MultiplayerConfig::usePlayerBans && Player::IsNetBannedPlayerID(accountUID);
  return !IsLevelLoadingOrLoaded() && !wasRemoved && !isBanned && CanPlayerJoinClansOnlyGame(accountUID, clanId);
}

void MultiplayerGame::SetPlayerInfo(int networkNum, std::string name, uint32_t clanId, std::string clanTag,
                                    uint32_t accountUID, eParty party, MultiplayerTeam team, std::string selectedShips,
                                    bool isReady, uint32_t seed) {
  DevConsole::Log(fmt::format("received SetPlayerInfo {} {} {} {} ready={}", networkNum, name, EnumName(party),
                              EnumName(team), isReady));
  // The server has proved whose account it is; a banned player could claim any other.
  if (const auto member = session ? session->GetPlayerByID(networkNum) : nullptr)
    accountUID = member->GetPlayerAccountUID();
  MultiplayerPlayer* known = FindPlayer(networkNum);
  if (isServer && !known && !Admits(accountUID, clanId)) {
    if (playersTurnedAway.insert(networkNum).second) RemovePlayerFromSessionByHost(networkNum);
    return;
  }

  MultiplayerPlayer& player = known ? *known : AddPlayer(networkNum);
  const bool mayUpsetTeams = !known || player.team != team;
  // From the start on, the sides are settled.
  if (!isServer || !IsLevelLoadingOrLoaded()) {
    player.party = party;
    player.team = team;
  }
  // The host's echo may be older than what the local player has chosen since.
  if (networkNum != localPlayerNum) {
    player.name = PlayerNames::OneLine(name, MultiplayerConfig::maxNameLength);
    player.clanId = clanId;
    player.clanTag = PlayerNames::OneLine(clanTag, MultiplayerConfig::clanTagLengthMax);
    player.accountUID = accountUID;
    player.initHoldRand = player.holdRand = seed;
    std::vector<MultiplayerShipInfo> ships = ReadShips(selectedShips);
    const bool fits = !isServer || (ships.empty() ? Is(eMultiGameType::eMultiGameTypeBattleships)
                                                  : MayBring(ships[0], player.selectedShips, gameConfig));
    if (!fits) ships.clear();
    player.selectedShips = std::move(ships);
    player.isReady = isReady && fits;
  }
  if (isServer) {
    if (mayUpsetTeams && !IsLevelLoadingOrLoaded()) BalanceTeamsCount(GetServerPlayer(), false);
    SendPlayerInfo();
  }
  TellLobby();
}

void MultiplayerGame::SetGameConfig(int hour, bool allowStorm, int map, int playersCount, eMultiGameType gameType,
                                    bool reservedGame, int timeLimit, bool clansOnlyGame, bool useMortars,
                                    bool portAttackMortarsDisable, bool speed2x, int racingLaps, bool ammoDrops,
                                    int respawnCnt) {
  DevConsole::Log(fmt::format("Received gameConfig {} map={} players={}", EnumName(gameType), map, playersCount));
  // A sea that is already built keeps its rules.
  if (IsLevelLoadingOrLoaded()) return;
  if (!MatchRules::HasMap(gameType, map))
    return Log::Warning("The host asked for a map that this kind of match does not have");
  MultiplayerGameConfig& c = gameConfig;
  c.hour = hour;
  c.allowStorm = allowStorm;
  c.map = map;
  c.playersCount = playersCount;
  c.gameType = gameType;
  c.reservedGame = reservedGame;
  c.timeLimit = timeLimit;
  c.clansOnlyGame = clansOnlyGame;
  c.useMortars = useMortars;
  c.portAttackMortarsDisable = portAttackMortarsDisable;
  c.speed2x = speed2x;
  c.racingLaps = racingLaps;
  c.ammoDrops = ammoDrops;
  c.respawnCnt = respawnCnt;
  TellLobby();
}

// Removing.

void MultiplayerGame::OnRemovedPlayer(int networkNum) {
  DevConsole::Log(fmt::format("OnRemovedPlayer {}", networkNum));
  // The relay tells who has left. Only the host's last roster may have brought him back since.
  if (session && !session->GetPlayerByID(networkNum)) DropPlayer(networkNum);
}

void MultiplayerGame::RemovePlayerFromSessionByHost(int playerNetworkNum) {
  if (!isServer) return;
  // Players without an account all have the id 0.
  const MultiplayerPlayer* player = FindPlayer(playerNetworkNum);
  if (player && player->accountUID != 0 && std::ranges::count(removedPlayersUIDs, player->accountUID) == 0) {
    removedPlayersUIDs.push_back(player->accountUID);
  }
  Send<eMsg_RemoveFromSessionByHost>(playerNetworkNum, localPlayerNum, playerNetworkNum);
  if (session) session->ExpelPlayer(playerNetworkNum);
}

/// One who says nothing would take a place unseen, and might inherit the match from the host and never decide it.
void MultiplayerGame::TurnAwayIfUnknown(int playerNetworkNum) {
  if (session && session->GetPlayerByID(playerNetworkNum) && !FindPlayer(playerNetworkNum))
    RemovePlayerFromSessionByHost(playerNetworkNum);
}

void MultiplayerGame::Receive_RemoveFromSessionByHost(int, int) {
  DevConsole::Log("Game RemoveFromSessionByHost");
  if (gameStarted) return;
  const bool onTheWayToSea = IsLevelLoadingOrLoaded();
  if (MultiplayerSession::instance) MultiplayerSession::instance->OnRemoveFromSessionByHost();
  if (!onTheWayToSea) return;
  if (instance) ShutdownNetwork();
  MultiplayerSession::wasRemovedOnTheWayToSea = true;
  LoadingLevel::LoadLevel(LoadingLevel::levelMultiplayer, false);
}
