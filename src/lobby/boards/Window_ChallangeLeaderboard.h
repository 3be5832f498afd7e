#pragma once

#include "lobby/boards/RankingScreen.h"

/// In port, who has met the most challenges of the day.
class Window_ChallangeLeaderboard : public RankingScreen {
private:
  void OnEnabled() override;
};
