/*
 * Builds a room out of session members alone, puts a match into it, and can later let a member
 * leave. The session is offered through MultiplayerSession::instance just while the match is
 * spawned; Init follows once that is null again.
 */
#include "match/OfflineRoom.h"

#include "match/MultiplayerGame.h"
#include "net/rooms/NetSession.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerSession.h"

namespace {

std::shared_ptr<NetSession> OfflineSession(int playerCount, int localNum) {
  TMGNet::CreateInstance(true);
  const auto session = std::make_shared<NetSession>();
  localNum == 1 ? session->CreateSession() : session->JoinSession();
  for (int num = 1; num <= playerCount; ++num) {
    const auto member = std::make_shared<RoomPlayer>();
    member->number = num;
    member->userId = std::to_string(100 + num);
    member->isLocal = num == localNum;
    member->isMaster = num == 1;
    session->OnAddPlayer(member);
  }
  TMGNet::instance->AddSession(session);
  return session;
}

}  // namespace

MultiplayerGame* OpenOfflineRoom(const MultiplayerGameConfig& config, int localNum) {
  Object* menu = Object::Create("Menu");
  menu->SetActive(false);
  MultiplayerSession::instance = menu->Add<MultiplayerSession>();
  // A match for 2 thus gets members 1 to 4, with the accounts 101 to 104.
  MultiplayerSession::instance->session = OfflineSession(config.playersCount + 2, localNum);
  auto* match = Templates::Spawn("match/MultiplayerGame")->Get<MultiplayerGame>();
  MultiplayerSession::instance = nullptr;
  match->Init(config);
  return match;
}

void LeaveOfflineRoom(NetSession& session, int playerNum, int heirNum) {
  const std::shared_ptr<NetPlayer> leaver = session.GetPlayerByID(playerNum);
  if (!leaver || leaver->IsLocal()) return;
  if (leaver->IsServer()) {
    std::vector<int> others = session.GetPlayersIDs();
    std::erase(others, playerNum);
    // The leaver is already off the list, so naming him as his own heir also falls back to the
    // first who stays.
    if (std::ranges::count(others, heirNum) == 0) heirNum = others.front();
    // The new host is in place before the old one is removed, and each handler is called after the
    // session has changed.
    session.OnHostMigrated(heirNum);
    TMGNet::instance->hostMigrated(session, heirNum);
  }
  session.OnRemovePlayer(*leaver->GetRoomsPlayer());
  TMGNet::instance->playerDisconnected(session, playerNum, SessionDestroyCause::DestroyCalled);
}
