#pragma once

#include "lobby/menu/MultiplayerScreen.h"
#include "net/session/MultiplayerGameConfig.h"

class CloudSave_Checkbox;
class Manifest;

/// Where the host sets up a match. It starts from his last choices, shows only what the game type uses, and keeps the
/// menu's choice of ship for as long as there is no room.
class MultiplayerStartGameScreen : public MultiplayerScreen {
public:
  Ref<Object> selectedShipRow, playersCntRow, timeLimitRow, timeLimitBRow, respawnRow;
  Ref<Text> selectedShipName, gameTypeValue, playersCntValue, timeLimitBValue, respawnValue;
  /// In a race this row chooses the track.
  Ref<Text> timeLimitLabel, timeLimitValue;
  Ref<CloudSave_Checkbox> reservedCheckbox, speed2xCheckbox;
  /// In a race or a port attack it switches the ammunition drops.
  Ref<CloudSave_Checkbox> clansOnlyGameCheckbox;
  /// In a port attack it switches the mortars off.
  Ref<CloudSave_Checkbox> useMortarsCheckbox;
  Ref<Text> clansOnlyGameCheckboxText, useMortarsCheckboxText, gameTypeInfo;
  Ref<Object> shopButton;

  // Buttons. A direction is -1 or 1.

  void OnScrollGameType(int dir);
  void OnScrollPlayersCount(int dir);
  void OnScrollTimeLimit(int dir);
  void OnScrollRespawn(int dir);
  void OnSwitchReservedGame(bool on);
  void OnSwitchClansOnlyGame(bool on);
  void OnSwitchUseMortars(bool on);
  void OnSwitch2xSpeed(bool on);
  void OnSelectShip();
  void OnSelectCargoShop();
  void OnStartGame();
  void OnBack() override;

  /// The settings as the room gets them: without what the game type does not use.
  MultiplayerGameConfig GetMatchConfig() const;

  // The chosen ship.

  bool IsShipSelected(int id, int localIndex) const;
  void SetSelectedShip(bool selected, const std::shared_ptr<Manifest>& manifest, int idx);
  std::shared_ptr<Manifest> GetSelectedShipManifestForShop() const;
  void OnChangedSelectedShipInSession(const std::optional<MultiplayerShipInfo>& shipInfo);
  static void StoreSelectedShip(const std::optional<MultiplayerShipInfo>& shipInfo);

private:
  void OnCreated() override;
  void OnEnabled() override;

  void InitGameConfig();
  void LoadChoices();
  void StoreChoices() const;
  void FitChoicesToGameType();
  void ChooseRememberedShip();
  void ChooseShip(Manifest& manifest, int idx);
  bool Is(eMultiGameType type) const { return gameConfig.gameType == type; }

  void UpdateItemsFromGameConfig();
  void UpdateRows();
  void UpdateCheckboxes();

  MultiplayerGameConfig gameConfig;
  bool choicesLoaded = false;
  std::string shipName;
  bool hideClansOnly = false;

  // Kept while another game type is chosen.
  int timeLimitNormal = 0;
  int timeLimitBattleships = 0;
  int lastRacingMapIndex = 0;
  bool lastRacingAmmoDrops = false;
  bool lastPortAttackAmmoDrops = false;
  bool lastClansOnlyGame = false;
};
