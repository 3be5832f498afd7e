#pragma once

#include "engine/core/Enum.h"

/// Why a room session ended or a player left it.
ENUM(SessionDestroyCause, DestroyCalled, GracefulDestroyCalled, JoinSessionFailedTimeout,
     JoinSessionFailedMaxPlayersInSession, JoinSessionFailedNewPlayersDisabled, JoinSessionFailedCustomRefuse,
     ConnectionToServerTimeout, ServerDisconnected);
