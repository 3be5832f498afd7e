/*
 * Fills a scrolling list with the match's players, their ping or tally, and a button to ban them.
 * The list is copied from the game once; from then on firstVisibleIndex decides which player
 * PlayerOn finds for a line, both in drawing and in banning. FillLines redraws all the lines,
 * after a ban and once in each ping interval.
 */
#include "lobby/rooms/Window_Multiplayer_Players.h"

#include "engine/render/Text.h"
#include "lobby/menu/Choices.h"
#include "lobby/rooms/MatchTexts.h"
#include "match/MultiplayerGame.h"
#include "net/session/MultiplayerConfig.h"
#include "sea/MatchQueries.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Window_Multiplayer_Players,
          FIELDS(playersNames, playersPingTexts, playersBanButtons, buttonClose, buttonScrollPrev, buttonScrollNext),
          MESSAGES(OnScrollPrev, OnScrollNext, OnBanPlayer));

namespace {

bool IsRoyale() { return IsMatchOfType(eMultiGameType::eMultiGameTypeRoyale); }

bool IsLocal(const MultiplayerPlayer& player) {
  return MultiplayerGame::instance && player.networkNum == MultiplayerGame::instance->localPlayerNum;
}

}  // namespace

void Window_Multiplayer_Players::OnEnabled() {
  // Must come before Update, which dereferences pings; it also reads the thresholds anew at each
  // opening.
  pings.emplace();
  BuildList();
  if (MultiplayerGame::instance && MultiplayerGame::instance->IsLocalPlayerVictoryDefeatOrDraw()) {
    buttonClose->Send("SetObjectToShow", Mission_UI::GetMultiplayerFinishMissionWindow());
  }
}

void Window_Multiplayer_Players::Update() {
  if (pings->IsDue()) BuildList();
}

void Window_Multiplayer_Players::BuildList() {
  // Copied only while empty, so players keep their places and those who leave stay listed. Without
  // a game the next interval tries again.
  if (listed.empty() && MultiplayerGame::instance) {
    listed = MultiplayerGame::instance->allPlayersOnStart;
    std::erase_if(listed,
                  [](const auto& player) { return player->accountUID == 0 || (IsLocal(*player) && !IsRoyale()); });
    // The local player is still in the list only in a royale, where he goes to the top and the
    // others keep their order.
    std::ranges::stable_partition(listed, [](const auto& player) { return IsLocal(*player); });
  }
  FillLines(firstVisibleIndex);
}

const MultiplayerPlayer* Window_Multiplayer_Players::PlayerOn(size_t line) const {
  const size_t index = firstVisibleIndex + line;
  return index < listed.size() ? listed[index].get() : nullptr;
}

void Window_Multiplayer_Players::FillLines(int first) {
  // Set before the loop, because PlayerOn counts from it.
  firstVisibleIndex = ClampFirstLine(first, listed.size(), playersNames.size());
  for (size_t line = 0; line < playersNames.size(); ++line) {
    const MultiplayerPlayer* player = PlayerOn(line);
    const bool bannable = player && MultiplayerConfig::usePlayerBans && !IsLocal(*player);
    const bool banned = bannable && Player::IsNetBannedPlayerID(player->accountUID);
    SetActive(playersNames[line], player != nullptr);
    SetActive(playersPingTexts[line], player != nullptr);
    SetActive(playersBanButtons[line], bannable && !banned);
    if (!player) continue;
    UI::SetText(playersNames[line],
                MultiplayerGame::GetNameWithClan(player) + (banned ? " " + Trl::Get("tNetBannedPlayerLabel") : ""));
    ShowPing(*playersPingTexts[line], *player);
  }
  SetActive(buttonScrollPrev, firstVisibleIndex > 0);
  // Asks for the line just below the last: with 10 players on 8 lines, index 8 exists at first,
  // but once scrolled down by 2 the answer is null.
  SetActive(buttonScrollNext, PlayerOn(playersNames.size()) != nullptr);
}

void Window_Multiplayer_Players::ShowPing(Text& label, const MultiplayerPlayer& player) const {
  // In a royale the ping follows the tally of kills and deaths, and the label's colour is left
  // alone.
  if (!IsRoyale()) return pings->Show(label, player.networkNum);
  const std::string tally = Trl::GetFormat("tNetRespawnKillsCntFormat", player.killedShipsCount) + "  " +
                            Trl::GetFormat("tNetRespawnDeathsCntFormat", player.deathsCount);
  UI::SetText(&label, MatchTexts::Join({tally, PingDisplay::TextFor(player.networkNum)}, "   "));
}

void Window_Multiplayer_Players::OnBanPlayer(int idxName) {
  const MultiplayerPlayer* player = PlayerOn(idxName);
  if (!player) return;
  Player::AddNetBannedPlayerID(player->accountUID, MultiplayerGame::GetNameWithClan(player));
  FillLines(firstVisibleIndex);
}
