/*
 * Turns a player's round-trip time into a coloured label, while IsDue tells the caller when an
 * interval has passed and the labels may be renewed.
 */
#include "lobby/rooms/PingDisplay.h"

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "match/MultiplayerGame.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

namespace {

constexpr float kIntervalSeconds = 1;
constexpr Color pingColorLow{0, 0.7f, 0, 1};
constexpr Color pingColorMedium{0.86f, 0.86f, 0, 1};
constexpr Color pingColorHigh{1, 0, 0, 1};

int RoundTripOf(int networkNum) {
  const MultiplayerGame* game = MultiplayerGame::instance;
  // Zero stands for the local player and for no running game; TextFor then gives an empty text.
  return game && networkNum != game->localPlayerNum ? game->GetPlayerRTT(networkNum) : 0;
}

}  // namespace

PingDisplay::PingDisplay()
    : pingDisplayLow(GameConfig::GetConfigValueAsInt("MultiplayerPingDisplayLow")),
      pingDisplayMedium(GameConfig::GetConfigValueAsInt("MultiplayerPingDisplayMedium")) {}

bool PingDisplay::IsDue() {
  if (Time::Now() - lastUpdatePingTime <= kIntervalSeconds) return false;
  lastUpdatePingTime = Time::Now();
  return true;
}

std::string PingDisplay::TextFor(int networkNum) {
  const int milliseconds = RoundTripOf(networkNum);
  return milliseconds > 0 ? Trl::GetFormat("tNetPingInfo", milliseconds) : "";
}

void PingDisplay::Show(Text& label, int networkNum) const {
  UI::SetText(&label, TextFor(networkNum));
  label.color = ColorFor(RoundTripOf(networkNum));
}

Color PingDisplay::ColorFor(int milliseconds) const {
  // Both limits belong to the better colour: with limits of 100 and 200, 100 is green, 200 is
  // yellow and 201 is red.
  if (milliseconds <= pingDisplayLow) return pingColorLow;
  return milliseconds > pingDisplayMedium ? pingColorHigh : pingColorMedium;
}
