// The way into a room: regions, the connection, and the requests to create, join and list rooms.
#include <utility>

#include "cloud/account/CloudSave_Config.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountForm.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "frame/server/CloudSave_Utils.h"
#include "net/rooms/NetSession.h"
#include "net/rooms/NetSessionInfo.h"
#include "net/rooms/PlayerExtension.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerSession.h"
#include "state/Player.h"

namespace {

constexpr const char* kFixedServerKey = "MultiFixedServer";
constexpr const char* kNotConnected = "#!IsConnected";
/// Lets the last packets out before the connection ends.
constexpr float kLingerSeconds = 0.4f;

// Puts the refusal's number in front of the service's text: number 7 with the message "closed"
// gives "#7 closed".
std::string Explain(RoomRefusal refusal, const std::string& message) {
  return fmt::format("#{} {}", int(refusal), message);
}

/// Only equal versions meet, which keeps those who desert matches among themselves.
std::string AnnouncedVersion() {
  return GameConfig::GetApplicationVersion() + (Player::IsLowLevelMultiplayerFairnessRating() ? "_LOW" : "");
}

int GetMaxPlayers(const NetSessionInfo& info) {
  // The room size comes from the same matchConfig parameter that SaveToProperties publishes, so
  // the two agree.
  return MultiplayerSession::GetSessionConfigFromCustomParams(info.GetParam(NetSessionInfo::matchConfig)).playersCount;
}

RoomProperties SaveToProperties(const NetSessionInfo& info) {
  // The host name goes under "CFG0" and the match configuration under "CFG1". UpdateCustomParams
  // writes to the same keys for the indexes 0 and 1.
  return {{TMGNet::key_config0, info.GetParam(NetSessionInfo::hostName)},
          {TMGNet::key_config1, info.GetParam(NetSessionInfo::matchConfig)}};
}

}  // namespace

void TMGNet::Request::Succeed(bool secondaryServer) {
  // The callback is moved into a local, so it survives if it stores a new request in this very
  // object. An empty request does nothing, which lets the service's news arrive with nobody
  // waiting.
  if (const OnSuccess callback = std::exchange(*this, {}).succeeded) callback(secondaryServer);
}

void TMGNet::Request::Fail(bool secondaryServer, Error error, const std::string& extMessage) {
  // As in Succeed, the request is empty before the callback runs, so a second failure report for
  // it has no effect.
  if (const OnFailure callback = std::exchange(*this, {}).failed) callback(secondaryServer, error, extMessage);
}

// Regions.

std::string TMGNet::GetFixedServer() {
  std::string fixed = Prefs::GetString(kFixedServerKey);
  const std::vector<std::string> offered = Str::Split(GameConfig::GetConfigValue("MultiplayerServerRegions"), ';');
  // An empty choice or one still on offer is returned as it is. With "eu;us" on offer, a stored
  // "asia" goes on to the lines below: it is deleted, the best region is forgotten too, and the
  // result is empty.
  if (fixed.empty() || std::ranges::count(offered, fixed) > 0) return fixed;
  Prefs::DeleteKey(kFixedServerKey);
  RoomsClient::ForgetBestRegion();
  Prefs::Save();
  return "";
}

void TMGNet::SetFixedServer(const std::string& region) {
  // An empty region removes the stored choice instead of storing an empty one.
  region.empty() ? Prefs::DeleteKey(kFixedServerKey) : Prefs::SetString(kFixedServerKey, region);
  Prefs::Save();
}

// The region code is the part of the summary before the first ';'. front() relies on Split giving
// at least one piece, even for an empty summary.
std::string TMGNet::GetCurrentBestServer() { return Str::Split(RoomsClient::BestRegionSummary(), ';').front(); }

std::string TMGNet::GetPrimaryServer() {
  const std::string fixed = GetFixedServer();
  // The player's own choice wins over the measured best; the result is empty if neither is known.
  return fixed.empty() ? GetCurrentBestServer() : fixed;
}

std::string TMGNet::GetSecondaryServer() {
  const std::string primary = GetPrimaryServer();
  if (primary.empty()) return "";
  for (const std::string& entry : Str::Split(GameConfig::GetConfigValue("MultiplayerServerSecondary"), ';')) {
    // Entries are pairs of primary and secondary: with "eu-us;asia-jp" and the primary "eu" the
    // result is "us". The first match wins. An entry that does not split into exactly two parts is
    // skipped, so a region code must not contain '-'.
    const std::vector<std::string> pair = Str::Split(entry, '-');
    if (pair.size() == 2 && pair[0] == primary) return pair[1];
  }
  return "";
}

// The connection.

void TMGNet::ConnectToServer(bool secondaryServer, std::string toServer) {
  // One transition at a time: a call during another one is logged and ignored, not queued.
  // Requests wait for it to finish in AwaitConnection.
  if (connecting || disconnecting) {
    return ::Log::Error("TMGNet.ConnectToServer: connecting={} disconnecting={}", connecting, disconnecting);
  }
  // An existing connection is kept whatever region was asked for, and connectingSecondaryServer
  // keeps its earlier value.
  if (rooms.IsConnected()) return Log("RoomsWrapper: ConnectToServer already connected");
  Log(fmt::format("RoomsWrapper: ConnectToServer secondaryServer={}", secondaryServer));
  // Kept because the answers to requests come later, from the service's news, and report this flag
  // to the callbacks.
  connectingSecondaryServer = secondaryServer;
  ResetLocalPlayerProperties();
  if (toServer.empty()) toServer = GetFixedServer();
  // For the secondary server the partner region overrides even an explicit `toServer`. With the
  // fixed region "eu" and the pair "eu-us" it connects to "us"; with no pair it stays with "eu".
  // An empty region may be passed on when nothing is chosen.
  if (const std::string partner = GetSecondaryServer(); secondaryServer && !partner.empty()) toServer = partner;
  // Stays false if the attempt could not start. AwaitConnection then stops waiting at once, and
  // the request fails as not connected.
  connecting = ConnectUsingSettings(toServer);
}

// The user id is not ours to state: the server puts the account's into the ticket.
bool TMGNet::ConnectUsingSettings(const std::string& server) {
  Log("RoomsWrapper: ConnectUsingSettings " + server);
  // Without the cloud save instance no attempt is made.
  if (!CloudSave_GameInterface::instance) return false;
  return rooms.Connect({.applicationId = GameConfig::GetConfigValue("MultiplayerRoomsAppId"),
                        .version = AnnouncedVersion(),
                        .nickname = CloudSave_UserSession::logged_player_name,
                        .region = server,
                        .ticketUrl = CloudSave_Utils::GetUrlWithSecureProtocol(CloudSave_Config::URLtoServer()),
                        .ticketForm = AccountForm::OfSession("Rooms_GetTicket"),
                        .servers = GameConfig::GetConfigValue("MultiplayerRoomsServers")});
}

void TMGNet::DisconnectFromServer() {
  // Nothing to end, or already ending. The flag set below stays until OnDisconnected clears it,
  // and AwaitConnection waits for that.
  if (disconnecting || !(connecting || rooms.IsConnected())) return;
  connecting = false;
  disconnecting = true;
  // Emptied without an answer, and before the client is told to disconnect, so that OnDisconnected
  // finds no request to report as failed.
  createRequest = joinRequest = lobbyRequest = {};
  Log("RoomsWrapper: Disconnect");
  rooms.Disconnect();
}

void TMGNet::ResetLocalPlayerProperties() {
  // Reset clears the clan as well, so the clan is published again right after. What remains of the
  // two steps is that the custom parameters are emptied.
  PlayerExtension::Reset();
  UpdateLocalPlayerProperties();
}

void TMGNet::UpdateLocalPlayerProperties() {
  PlayerExtension::SetClanId(CloudSave_UserSession::logged_clan_id);
  PlayerExtension::SetClanTag(CloudSave_UserSession::logged_clan_tag);
}

void TMGNet::OnConnectedToMaster() {
  Log(fmt::format("RoomsWrapper: OnConnectedToMaster ***  {}  ***", rooms.Region()));
  // Releases the tasks that wait in AwaitConnection.
  connecting = false;
  // Publishes the clan only; custom parameters set in the meantime are left alone.
  UpdateLocalPlayerProperties();
}

void TMGNet::OnDisconnected(DisconnectCause cause) {
  Log("RoomsWrapper: OnDisconnected " + EnumName(cause));
  // Cleared before a callback runs, so that it may connect again straight away.
  connecting = disconnecting = false;
  const std::pair<Request*, Error> waiting[] = {{&createRequest, Error::FailedCreateRoom},
                                                {&joinRequest, Error::FailedJoinRoom},
                                                {&lobbyRequest, Error::FailedJoinSearchLobby}};
  for (const auto& [request, error] : waiting) {
    // Looks in the order create, join, lobby, and passes over a request without a failure
    // callback.
    if (!request->failed) continue;
    // A full service is reported as such whatever was asked for; other causes give the error of
    // the request's kind, with the cause's name in the message.
    request->Fail(connectingSecondaryServer, cause == DisconnectCause::MaxCcuReached ? Error::MaxCcuReached : error,
                  "#" + EnumName(cause));
    break;
  }
  // Comes after a deliberate disconnect too; it does nothing to the players unless a match is
  // loading, loaded or started.
  ContinueMatchAlone();
}

/// Makes `request` the pending one of its kind, and ends once connected or once that has failed.
Task TMGNet::AwaitConnection(Request* pending, Request request, bool secondaryServer) {
  while (connecting || disconnecting) co_await NextFrame();
  *pending = std::move(request);
  // The request is stored before connecting, so that OnDisconnected can answer it if the attempt
  // fails. It is stored only after earlier transitions have ended, because DisconnectFromServer
  // would have emptied it.
  if (!rooms.IsConnected()) ConnectToServer(secondaryServer);
  while (connecting || disconnecting) co_await NextFrame();
  if (rooms.IsConnected()) {
    // Clears the custom parameters that the local player may still carry from an earlier room.
    ResetLocalPlayerProperties();
  } else {
    Log("RoomsWrapper: not connected");
  }
}

// Creating a room.

std::shared_ptr<NetSession> TMGNet::CreateSession(const NetSessionInfo& sessionParams, OnSuccess onCreated,
                                                  OnFailure onFailed) {
  const auto session = std::make_shared<NetSession>();
  session->CreateSession();
  // Listed and returned before any room exists. OnJoinedRoom fills the players of listed sessions,
  // so the session has to be added before the task starts.
  AddSession(session);
  StartTask(CreateRoomYielded(GetMaxPlayers(sessionParams), SaveToProperties(sessionParams),
                              {std::move(onCreated), std::move(onFailed)}));
  return session;
}

// Parameters are taken by value because the task outlives the call that starts it; references to
// the caller's data would dangle after the first wait.
Task TMGNet::CreateRoomYielded(int maxPlayers, RoomProperties properties, Request request) {
  Task connection = AwaitConnection(&createRequest, std::move(request), false);
  co_await connection;
  Log("RoomsWrapper: CreateRoom");
  // A refusal here is reported as Disconnected. If OnDisconnected has already answered the
  // request, Fail finds it empty and does nothing. Success is not reported here but in
  // OnJoinedRoom.
  if (!rooms.CreateRoom(maxPlayers, std::move(properties), {key_config0, key_config1})) {
    createRequest.Fail(false, Error::Disconnected, kNotConnected);
  }
}

// Only logs: the request stays pending until OnJoinedRoom, when the players can be filled in.
void TMGNet::OnCreatedRoom() { Log("RoomsWrapper: OnCreatedRoom " + rooms.CurrentRoom()->name); }

void TMGNet::OnCreateRoomFailed(RoomRefusal refusal, const std::string& message) {
  const std::string reason = Explain(refusal, message);
  Log("RoomsWrapper: OnCreateRoomFailed " + reason);
  // With no creation pending, the refusal answers the join request instead.
  if (!createRequest.IsPending()) return joinRequest.Fail(connectingSecondaryServer, Error::FailedJoinRoom, reason);
  // A taken name has an error of its own, so that the caller can tell it from other refusals.
  const bool nameTaken = refusal == RoomRefusal::nameExists;
  createRequest.Fail(connectingSecondaryServer,
                     nameTaken ? Error::FailedCreateRoomNameAlreadyExist : Error::FailedCreateRoom, reason);
}

void TMGNet::UpdateCustomParams(int idx, const std::string& val) {
  VerifyValid();
  // The index is appended to the prefix: 2 gives "CFG2".
  rooms.SetRoomProperties({{key_config_ + std::to_string(idx), val}});
}

// Joining and leaving a room.

std::shared_ptr<NetSession> TMGNet::JoinSession(bool secondaryServer, const std::string& name, OnSuccess onJoined,
                                                OnFailure onFailed) {
  const auto session = std::make_shared<NetSession>();
  session->JoinSession();
  // As in CreateSession, the session is listed before the task starts, so that OnJoinedRoom finds
  // it.
  AddSession(session);
  StartTask(JoinRoomYielded(secondaryServer, name, {std::move(onJoined), std::move(onFailed)}));
  return session;
}

Task TMGNet::JoinRoomYielded(bool secondaryServer, std::string name, Request request) {
  Task connection = AwaitConnection(&joinRequest, std::move(request), secondaryServer);
  co_await connection;
  Log("RoomsWrapper: JoinRoom " + name);
  // Unlike creation, a lost connection and a refused call give different errors. As there, a
  // request that OnDisconnected has answered is not answered twice.
  if (!rooms.IsConnected()) {
    joinRequest.Fail(connectingSecondaryServer, Error::Disconnected, kNotConnected);
  } else if (!rooms.JoinRoom(name)) {
    joinRequest.Fail(connectingSecondaryServer, Error::FailedJoinRoom, "#JoinRoomYielded failed");
  }
}

void TMGNet::OnJoinedRoom() {
  Log("RoomsWrapper: OnJoinedRoom");
  // Filled before the answer, so the success callback already finds the players in the session. A
  // pending creation is answered ahead of a join, as entering the room completes both kinds.
  for (const auto& session : sessions) session->FillPlayersFromRoom();
  (createRequest.IsPending() ? createRequest : joinRequest).Succeed(connectingSecondaryServer);
}

void TMGNet::OnJoinRoomFailed(RoomRefusal refusal, const std::string& message) {
  const std::string reason = Explain(refusal, message);
  Log("RoomsWrapper: OnJoinRoomFailed " + reason);
  // The general error stands unless the refusal is one of the two that callers can tell apart.
  Error error = Error::FailedJoinRoom;
  if (refusal == RoomRefusal::doesNotExist) error = Error::FailedJoinRoomNotExist;
  if (refusal == RoomRefusal::full) error = Error::FailedJoinRoomFull;
  joinRequest.Fail(connectingSecondaryServer, error, reason);
}

void TMGNet::LeaveRoomAndDisconnect() {
  Log("RoomsWrapper: LeaveRoomAndDisconnect");
  StartTask(LeaveRoomAndDisconnectYielded());
}

Task TMGNet::LeaveRoomAndDisconnectYielded() {
  // Leaving takes several frames. The wait below ends when the room is gone or the connection is
  // lost, so it cannot hang on a dead connection.
  rooms.LeaveRoom();
  while (rooms.IsConnected() && rooms.CurrentRoom()) co_await NextFrame();
  co_await RealSeconds(kLingerSeconds);
  // Does nothing if the connection has ended by itself in the meantime.
  DisconnectFromServer();
}

// The lobby, where rooms are listed.

void TMGNet::JoinToSearchLobby(bool secondaryServer, OnSuccess onJoined, OnFailure onFailed) {
  StartTask(JoinToSearchLobbyYielded(secondaryServer, {std::move(onJoined), std::move(onFailed)}));
}

// Follows the pattern of JoinRoomYielded: wait for the connection, then ask. The success comes
// from OnJoinedLobby.
Task TMGNet::JoinToSearchLobbyYielded(bool secondaryServer, Request request) {
  Task connection = AwaitConnection(&lobbyRequest, std::move(request), secondaryServer);
  co_await connection;
  Log("RoomsWrapper: JoinLobby");
  if (!rooms.IsConnected()) {
    lobbyRequest.Fail(connectingSecondaryServer, Error::Disconnected, kNotConnected);
  } else if (!rooms.JoinLobby()) {
    lobbyRequest.Fail(connectingSecondaryServer, Error::FailedJoinSearchLobby, "#JoinLobby failed");
  }
}

void TMGNet::LeaveSearchLobby() {
  Log("RoomsWrapper: LeaveLobby");
  rooms.LeaveLobby();
}

void TMGNet::OnJoinedLobby() {
  Log("RoomsWrapper: OnJoinedLobby");
  lobbyRequest.Succeed(connectingSecondaryServer);
}

void TMGNet::OnLeftLobby() {
  Log("RoomsWrapper: OnLeftLobby");
  // Reaches the caller only if the lobby is left before it was joined; after OnJoinedLobby the
  // request is empty and this has no effect.
  lobbyRequest.Fail(connectingSecondaryServer, Error::FailedJoinSearchLobby, "#OnLeftLobby");
}
