#pragma once

#include "lobby/menu/MultiplayerScreen.h"
#include "lobby/rooms/PingDisplay.h"

class CloudSave_Checkbox;
enum class MultiplayerTeam;
struct MultiplayerPlayer;

/// The lobby of a room: who is here, with which ship, on which side and whether ready. All of that belongs to the
/// match controller; the lobby only shows it and asks for changes.
class MultiplayerManualLaunchSessionScreen : public MultiplayerScreen {
public:
  static constexpr float notReadyBlinkTime = 3;

  /// One of each to a line.
  std::vector<Ref<Text>> playersTexts, playersShipsTexts, playersPingTexts;
  std::vector<Ref<Object>> playersTeamAButtons, playersTeamBButtons, playersKillButtons;
  Ref<Object> startButton, shopButton, selectShipButton, buttonScrollPrev, buttonScrollNext;
  Ref<CloudSave_Checkbox> readyCheckbox;
  Ref<Text> gameInfoText, gameInfo2Text;
  std::vector<Ref<Renderer>> showChatButtonItems;
  Ref<Object> killPlayerConfirmWindow;
  Ref<Text> killPlayerConfirmText;
  Ref<CloudSave_Checkbox> killPlayerBanCheckBox;

  // News from the session controller.

  void OnGameChangedPlayers();
  void OnBackFromCargoShop();
  void BlinkChatButton();

  // Buttons. A team's button names the side that its player is on, and moves him to the other.

  void OnReady();
  void OnStart();
  void OnClickTeamA(int lineIdx);
  void OnClickTeamB(int lineIdx);
  void OnClickKill(int lineIdx);
  void OnConfirmKillPlayer();
  void OnScrollPrev() { ShowPlayersFrom(firstVisibleIndex - 1); }
  void OnScrollNext() { ShowPlayersFrom(firstVisibleIndex + 1); }
  void OnShowSessionChat();
  void OnSelectShip();
  void OnSelectCargoShop();
  void OnBack() override;

private:
  void OnEnabled() override;
  void Update() override;

  Task SwitchReadyOnStart();
  void PlaceKillButtons(bool onTeamButtons);
  void ShowPlayersFrom(int first);
  void ShowLine(int line);
  int LineCount() const { return int(playersTexts.size()); }
  /// Null for an empty line.
  MultiplayerPlayer* PlayerOn(int line) const;
  void MoveToTeam(int line, MultiplayerTeam team);
  void KeepOutOfRoom(const MultiplayerPlayer& player) const;
  void StepChatBlink();
  void ShowChatButton(bool on);

  /// The local player first.
  std::vector<std::shared_ptr<MultiplayerPlayer>> currPlayers;
  int firstVisibleIndex = 0;
  int killPlayerNetworkNum = 0;
  std::vector<Vec3> killButtonsPos;
  std::optional<PingDisplay> pings;

  double blinkChatButtonTime = 0;
  int blinkChatButtonCount = 0;
  bool chatButtonShown = true;
};
