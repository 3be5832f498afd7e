#pragma once

#include "net/session/MultiplayerGameConfig.h"

class MultiplayerGame;
class NetSession;

/// A real match controller in a room without a server: what it sends to itself comes back, and the caller speaks for
/// the other players. Player 1 hosts, and player N has the account 100 + N. Two more than the match takes may knock.
MultiplayerGame* OpenOfflineRoom(const MultiplayerGameConfig& config, int localNum);

/// Tells the match that another player has gone, as the relay would. If he hosted, the heir takes over; when that is
/// nobody in the room, the first who is.
void LeaveOfflineRoom(NetSession& session, int playerNum, int heirNum);
