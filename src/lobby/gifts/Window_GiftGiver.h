#pragma once

#include "lobby/gifts/GiftsFromPlayer.h"

class Manifest;
class MUI_InputText;
class Ship;

/// The window from which gold or a ship is sent to another player. Whoever opens it says what is given. It
/// leaves the player as it is sent, and comes back if the server refuses it.
class Window_GiftGiver : public Component {
public:
  Ref<Text> infoText, buttonGiveText;
  Ref<MUI_InputText> inputEmail, inputMessage;
  Ref<Object> buttonGive, buttonClose1, buttonClose2;
  /// Hidden while the window only says that giving must be unlocked.
  std::vector<Ref<Object>> hideNoGiftGiverWindows;

  void SetGivingGold(int amount);
  void SetGivingShip(Ship* ship);
  void SetNoGiftGiverInfo() { SetMode(eGiveGiftMode::noGiftGiverInfo); }
  void OnGive();

private:
  void OnEnabled() override;
  void Update() override;

  void SetMode(eGiveGiftMode mode);
  void UpdateMode();
  void ShowError(std::string_view key, float seconds);
  void Send(const std::string& receiver);
  void SetSending(bool on);
  void ShowAnswer(bool given);

  GiftItem gift;
  std::shared_ptr<Manifest> manifest;
  bool sending = false;
  /// 0 while no error is shown.
  double errorMessageEndTime = 0;
};
