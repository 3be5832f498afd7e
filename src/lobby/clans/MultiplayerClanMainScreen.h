#pragma once

#include "lobby/menu/MultiplayerScreen.h"
#include "net/web/WebRecords.h"

enum class UIState;

/// The page of one clan: the player's own, or one picked on the leaderboard.
class MultiplayerClanMainScreen : public MultiplayerScreen {
public:
  Ref<Text> tagValue, nameValue, publicWWWValue, publicWWWUnderscore, privateWWWValue, privateWWWUnderscore;
  Ref<Object> privateWWWLabel, leaveClanButton, manageClanButton;

  /// Before it is shown. Without a record, the page asks the server for one.
  void Init(uint32_t clanId, const std::optional<ClanInfo>& record, UIState backScreen);

  void OnBack() override;
  void OnManageClan();
  void OnLeaveClan();
  void OnClickPublicWWW();
  void OnClickPrivateWWW();
  void OnShowMembersList();

private:
  void OnEnabled() override;

  bool IsOwnClan() const;
  void ShowClan();
  void LeaveClan();
  void OpenLink(const std::string& link) const;

  uint32_t clan_id = 0;
  std::optional<ClanInfo> clanInfo;
  UIState backToScreen{};
};
