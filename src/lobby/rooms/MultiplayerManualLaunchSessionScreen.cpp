/*
 * Shows the players of a room line by line and passes the local player's and the host's wishes to
 * MultiplayerGame. News of a change arrives in OnGameChangedPlayers, which copies the player list,
 * puts the local player first and redraws the visible lines through ShowPlayersFrom and ShowLine.
 * Button handlers turn a line index back into a player with PlayerOn and ask the match to act;
 * they leave the lists alone. Update only refreshes the pings and steps the blinking of the chat
 * button.
 */
#include "lobby/rooms/MultiplayerManualLaunchSessionScreen.h"

#include <utility>

#include "engine/render/Text.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "lobby/menu/Choices.h"
#include "lobby/rooms/MatchTexts.h"
#include "match/MultiplayerGame.h"
#include "net/rooms/NetSessionInfo.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "sea/MatchQueries.h"
#include "sea/controller/Blink.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerManualLaunchSessionScreen, BASE(MultiplayerScreen),
          FIELDS(playersTexts, playersShipsTexts, playersPingTexts, playersTeamAButtons, playersTeamBButtons,
                 playersKillButtons, startButton, shopButton, selectShipButton, buttonScrollPrev, buttonScrollNext,
                 readyCheckbox, gameInfoText, gameInfo2Text, showChatButtonItems, killPlayerConfirmWindow,
                 killPlayerConfirmText, killPlayerBanCheckBox),
          MESSAGES(OnReady, OnStart, OnClickTeamA, OnClickTeamB, OnClickKill, OnConfirmKillPlayer, OnScrollPrev,
                   OnScrollNext, OnShowSessionChat, OnSelectShip, OnSelectCargoShop));

namespace {

constexpr float kAutoReadySeconds = 0.1f;

void Blink(Object* widget) {
  widget->Broadcast("StartBlinkTime", float(MultiplayerManualLaunchSessionScreen::notReadyBlinkTime));
}

/// The two lines over the players.
std::pair<std::string, std::string> DescribeMatch(const MultiplayerGame& game) {
  using namespace MatchTexts;
  const MultiplayerGameConfig& config = game.gameConfig;
  const std::string type = GameType(config.gameType);
  const std::string places =
      Labelled("tNetPlayersCountLabel", fmt::format("{}/{}", game.players.size(), config.playersCount));
  const std::string time = HasTimeLimit(config.gameType) ? Labelled("tNetTimeLimitShortLabel", TimeLimit(config)) : "";
  // Battleships moves its flags to the second line beside the time limit and has no line-up. In
  // the other types the flags have that line to themselves.
  if (IsBattleshipsMatch()) return {Join({type, places}, " - "), Join({time, Flags(config)}, " - ")};
  const std::string need = game.Is(eMultiGameType::eMultiGameTypePortAttack) ? Trl::Get("tNetFortNeedsMortar") : "";
  return {Join({type, Lineup(config), places, time, need}, " - "), Flags(config)};
}

bool IsOneSided(const MultiplayerGame& game) {
  // Only PvP needs both sides filled, and a player who is alone in the room does not count as
  // one-sided.
  return IsMatchOfType(eMultiGameType::eMultiGameTypePvP) && game.players.size() > 1 &&
         (game.CountPlayersInTeam(MultiplayerTeam::TeamA) == 0 || game.CountPlayersInTeam(MultiplayerTeam::TeamB) == 0);
}

}  // namespace

void MultiplayerManualLaunchSessionScreen::OnEnabled() {
  blinkChatButtonTime = 0;
  blinkChatButtonCount = 0;
  ShowChatButton(true);
  killPlayerConfirmWindow->SetActive(false);
  // Must exist before OnGameChangedPlayers below, since ShowLine and Update use it without a
  // check.
  pings.emplace();

  // Battleships has no ship or cargo to get ready.
  const bool readyAtOnce = IsBattleshipsMatch();
  SetActive(readyCheckbox, !readyAtOnce);
  // The team buttons' places are free in battleships, so the kill buttons move there.
  PlaceKillButtons(readyAtOnce);
  if (readyAtOnce) StartTask(SwitchReadyOnStart());
  OnGameChangedPlayers();
}

void MultiplayerManualLaunchSessionScreen::Update() {
  StepChatBlink();
  if (!pings->IsDue()) return;
  for (int line = 0; line < LineCount(); ++line) {
    if (const MultiplayerPlayer* player = PlayerOn(line)) pings->Show(*playersPingTexts[line], player->networkNum);
  }
}

Task MultiplayerManualLaunchSessionScreen::SwitchReadyOnStart() {
  // The short wait lets the enabling of the screen finish first. The box is then ticked before
  // OnReady, which reads its state from it.
  co_await Seconds(kAutoReadySeconds);
  readyCheckbox->SetChecked(true);
  OnReady();
}

void MultiplayerManualLaunchSessionScreen::PlaceKillButtons(bool onTeamButtons) {
  // The home positions are noted once, on the first call, before any button has been moved.
  // Reading them again later could take a team button's place for home.
  if (killButtonsPos.empty()) {
    for (const Object* button : playersKillButtons) killButtonsPos.push_back(button->LocalPosition());
  }
  for (int line = 0; line < LineCount(); ++line) {
    Object& button = *playersKillButtons[line];
    onTeamButtons ? button.SetPosition(playersTeamAButtons[line]->Position())
                  : button.SetLocalPosition(killButtonsPos[line]);
  }
}

// The players.

void MultiplayerManualLaunchSessionScreen::OnGameChangedPlayers() {
  // News for a hidden lobby is dropped; OnEnabled calls this method again, so nothing is missed.
  if (!object->IsActive()) return;
  const MultiplayerGame* game = MultiplayerGame::instance;
  const auto [match, settings] = game ? DescribeMatch(*game) : std::pair<std::string, std::string>();
  UI::SetText(gameInfoText, match);
  UI::SetText(gameInfo2Text, settings);

  currPlayers.clear();
  // A copy of the shared pointers: reordering it leaves the match's own list as it is, and the
  // players stay alive while they are on show.
  if (game) currPlayers = game->players;
  // The others keep their order: with the local player 2, the list 4, 2, 7 becomes 2, 4, 7.
  // Without a match the list is empty, so the lambda never touches a null `game`.
  std::ranges::stable_partition(currPlayers,
                                [&](const auto& player) { return player->networkNum == game->localPlayerNum; });
  ShowPlayersFrom(firstVisibleIndex);

  const bool ready = game && game->IsLocalPlayerReady();
  // The box follows the match and not the last click, so it shows what the match has accepted.
  readyCheckbox->SetChecked(ready);
  // A player who is ready must first withdraw that before he can change his ship or cargo.
  SetActive(shopButton, !ready);
  SetActive(selectShipButton, !ready);
  SetActive(startButton, game && game->isServer);
}

void MultiplayerManualLaunchSessionScreen::ShowPlayersFrom(int first) {
  // The scroll buttons pass an index one up or down without checking it, and players may have left
  // since the last call, so the index is clamped here.
  firstVisibleIndex = ClampFirstLine(first, currPlayers.size(), playersTexts.size());
  for (int line = 0; line < LineCount(); ++line) ShowLine(line);
  SetActive(buttonScrollPrev, firstVisibleIndex > 0);
  // Line LineCount() is the one just below the last visible line. With 5 lines and a first index
  // of 1 it means index 6, so the button shows from 7 players on.
  SetActive(buttonScrollNext, PlayerOn(LineCount()) != nullptr);
}

MultiplayerPlayer* MultiplayerManualLaunchSessionScreen::PlayerOn(int line) const {
  const size_t index = firstVisibleIndex + line;
  // Without a match every line counts as empty, even if currPlayers still holds players. Callers
  // can therefore use MultiplayerGame::instance freely once they have a player from here.
  return MultiplayerGame::instance && index < currPlayers.size() ? currPlayers[index].get() : nullptr;
}

void MultiplayerManualLaunchSessionScreen::ShowLine(int line) {
  const MultiplayerPlayer* player = PlayerOn(line);
  const MultiplayerGame* game = MultiplayerGame::instance;
  const bool inTeam = player && !MultiplayerConfig::IsPlayersInOneTeamGameType(game->gameConfig.gameType);
  const bool own = player && player->networkNum == game->localPlayerNum;
  SetActive(playersTexts[line], player != nullptr);
  SetActive(playersPingTexts[line], player != nullptr);
  SetActive(playersShipsTexts[line], player && !IsBattleshipsMatch());
  SetActive(playersTeamAButtons[line], inTeam && player->team == MultiplayerTeam::TeamA);
  SetActive(playersTeamBButtons[line], inTeam && player->team == MultiplayerTeam::TeamB);
  // Only the host of a reserved game can send players away, and not himself.
  SetActive(playersKillButtons[line], player && !own && game->isServer && game->gameConfig.reservedGame);
  // An empty line has all its widgets hidden by now, and the rest needs a player.
  if (!player) return;

  const std::string ready = player->isReady ? " " + Trl::Get("tNetPlayerInfoReady") : "";
  UI::SetText(playersTexts[line], MultiplayerGame::GetNameWithClan(player) + ready);
  UI::SetColor(playersTexts[line], player->isReady ? "good" : "ink");
  UI::SetText(playersShipsTexts[line],
              MatchTexts::Labelled("tNetPlayerInfoShipsLabel", MatchTexts::Ships(player->selectedShips)));
  pings->Show(*playersPingTexts[line], player->networkNum);
  // With just two places there is no choice of sides. Otherwise a player moves himself, and the
  // host moves anyone.
  const bool movable = game->gameConfig.playersCount != 2 && (own || game->isServer);
  UI::SetEnabled(playersTeamAButtons[line], movable);
  UI::SetEnabled(playersTeamBButtons[line], movable);
}

// Getting under way.

void MultiplayerManualLaunchSessionScreen::OnReady() {
  if (MultiplayerGame* game = MultiplayerGame::instance) game->SetLocalPlayerReady(readyCheckbox->isChecked());
}

void MultiplayerManualLaunchSessionScreen::OnClickTeamA(int lineIdx) { MoveToTeam(lineIdx, MultiplayerTeam::TeamB); }

void MultiplayerManualLaunchSessionScreen::OnClickTeamB(int lineIdx) { MoveToTeam(lineIdx, MultiplayerTeam::TeamA); }

void MultiplayerManualLaunchSessionScreen::MoveToTeam(int line, MultiplayerTeam team) {
  const MultiplayerPlayer* player = PlayerOn(line);
  if (!player) return;
  MultiplayerGame& game = *MultiplayerGame::instance;
  const bool own = player->networkNum == game.localPlayerNum;
  // The same rule that ShowLine uses to enable the team buttons, checked again at the click.
  if (!own && !game.isServer) return;
  // While the local player is ready, no move is made, not even the host's move of somebody else.
  // The ready box blinks to show what has to be undone first.
  if (game.IsLocalPlayerReady()) return Blink(readyCheckbox->object);
  own ? game.SetLocalPlayerTeam(team) : game.SetPlayerTeam(player->networkNum, team);
}

void MultiplayerManualLaunchSessionScreen::OnStart() {
  MultiplayerGame* game = MultiplayerGame::instance;
  // Without a match only the ready box blinks, because PlayerOn then finds nobody. Otherwise the
  // names of the players who are not ready blink too, on the visible lines only.
  if (!game || !game->AreAllPlayersReady()) {
    Blink(readyCheckbox->object);
    for (int line = 0; line < LineCount(); ++line) {
      if (const MultiplayerPlayer* player = PlayerOn(line); player && !player->isReady)
        Blink(playersTexts[line]->object);
    }
  } else if (IsOneSided(*game)) {
    // The side buttons blink because somebody has to change sides before the match can start.
    for (Object* button : playersTeamAButtons) Blink(button);
    for (Object* button : playersTeamBButtons) Blink(button);
  } else {
    game->StartGame();
  }
}

void MultiplayerManualLaunchSessionScreen::OnSelectShip() { session->OnSelectShip(true); }

void MultiplayerManualLaunchSessionScreen::OnSelectCargoShop() { session->OnSelectCargoShop(); }

void MultiplayerManualLaunchSessionScreen::OnBackFromCargoShop() {
  if (MultiplayerGame* game = MultiplayerGame::instance) game->OnSetLocalPlayerShipCargo();
}

// Sending a player away.

void MultiplayerManualLaunchSessionScreen::OnClickKill(int lineIdx) {
  const MultiplayerPlayer* player = PlayerOn(lineIdx);
  if (!player || player->networkNum == MultiplayerGame::instance->localPlayerNum) return;
  // The number is kept instead of the pointer, because the player may leave while the confirmation
  // is open.
  killPlayerNetworkNum = player->networkNum;
  killPlayerConfirmWindow->SetActive(true);
  UI::SetText(killPlayerConfirmText,
              Trl::Format(Trl::Get("tNetConfirmRemovePlayerMessage"), {MultiplayerGame::GetNameWithClan(player)}));
  // Cleared each time, so that a tick meant for one player does not carry over to the next.
  killPlayerBanCheckBox->SetChecked(false);
  SetActive(killPlayerBanCheckBox, MultiplayerConfig::usePlayerBans);
}

void MultiplayerManualLaunchSessionScreen::OnConfirmKillPlayer() {
  // The number is taken and reset in one step, and the player is looked up afresh. If he has gone
  // in the meantime, nothing happens.
  const int networkNum = std::exchange(killPlayerNetworkNum, 0);
  MultiplayerGame* game = MultiplayerGame::instance;
  const MultiplayerPlayer* player = game ? game->FindPlayer(networkNum) : nullptr;
  if (!player) return;
  // Without an account id there is nothing to bar, and the player is just removed. The bar is
  // asked for before the removal, while `player` can still be read.
  if (player->accountUID != 0) KeepOutOfRoom(*player);
  game->RemovePlayerFromSessionByHost(networkNum);
}

void MultiplayerManualLaunchSessionScreen::KeepOutOfRoom(const MultiplayerPlayer& player) const {
  const bool forGood = killPlayerBanCheckBox->isChecked();
  if (forGood) Player::AddNetBannedPlayerID(player.accountUID, player.name);
  // A ban for good has just been added to the player's own list, so the id is not appended a
  // second time. Otherwise it is added for this room alone: a list "11;12" and the id 15 give
  // "11;12;15", and an empty list gives "15" without a stray semicolon.
  const std::string barred = MatchTexts::Join(
      {MultiplayerSession::GetBannedPlayersCustomParamsList(), forGood ? "" : std::to_string(player.accountUID)}, ";");
  if (TMGNet::instance) TMGNet::instance->UpdateCustomParams(NetSessionInfo::bannedAccountIds, barred);
}

// The chat button.

void MultiplayerManualLaunchSessionScreen::OnShowSessionChat() { session->OnOpenSessionChat(); }

void MultiplayerManualLaunchSessionScreen::BlinkChatButton() {
  blinkChatButtonCount = kChatBlinks;
  // Only the first call after the screen opens sets the time. Later calls refill the count and
  // leave the running rhythm alone.
  if (blinkChatButtonTime == 0) blinkChatButtonTime = NextBlink(true);
}

void MultiplayerManualLaunchSessionScreen::StepChatBlink() {
  if (blinkChatButtonCount <= 0 || Time::Now() <= blinkChatButtonTime) return;
  ShowChatButton(!chatButtonShown);
  blinkChatButtonTime = NextBlink(chatButtonShown);
  // A blink counts when the button comes back, so the series ends with it visible. A count of 2
  // runs: hidden, shown (1 left), hidden, shown (0 left).
  if (chatButtonShown) --blinkChatButtonCount;
}

void MultiplayerManualLaunchSessionScreen::ShowChatButton(bool on) {
  chatButtonShown = on;
  // Only the drawing is switched; the objects stay active while the button blinks.
  for (Renderer* item : showChatButtonItems) item->Enable(on);
}

void MultiplayerManualLaunchSessionScreen::OnBack() { session->OnBackFromManualLaunchSessionScreen(); }
