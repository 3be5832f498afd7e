#include "net/web/MultiplayerWWW.h"

COMPONENT(MultiplayerWWW);

MultiplayerWWW* MultiplayerWWW::OnCompletedChallangeOfTheDay(int, std::function<void(bool)>, OnError) {
  // TODO
  return nullptr;
}

MultiplayerWWW* MultiplayerWWW::SendPlayerScore(bool, bool, int, bool, int, int, uint32_t, uint32_t,
                                                std::function<void()>, OnError) {
  // TODO
  return nullptr;
}

MultiplayerWWW* MultiplayerWWW::GetPlayerScore(OnScores, OnError) {
  // TODO
  return nullptr;
}

MultiplayerWWW* MultiplayerWWW::GetScoreLeaderboard(const std::string&, int, bool, OnLeaderboard, OnError) {
  // TODO
  return nullptr;
}

void MultiplayerWWW::SetNewsletterSettingRetVoid(bool) {
  // TODO
}

std::optional<TournamentInfo> MultiplayerWWW::ParseTournamentInfo(std::string_view) {
  // TODO
  return {};
}

void MultiplayerWWW::ResetAddSkuItems() {
  // TODO
}
