#pragma once

#include "lobby/menu/MultiplayerScreen.h"
#include "net/web/WebRecords.h"

class MUI_ClippedScroll;
enum class UIState;

/// The members of a clan, its leader first. The leader invites and removes them here.
class MultiplayerClanMembersScreen : public MultiplayerScreen {
public:
  Ref<Text> labelText;
  /// The parts of the first row, hidden; each row is made of their copies.
  Ref<Object> nameText, pointsText, gamesText, removeButton;
  Ref<Object> playersLabel, pointsLabel, gamesLabel;
  /// Where the second row lies, and the lowest that fits on the background as it is drawn.
  Ref<Object> nextLine, lastLine;
  Ref<Object> bkg;
  Ref<MUI_ClippedScroll> scroller;
  Ref<Object> inviteButton;

  /// Before it is shown. `backScreen` is where the clan's page leads back to.
  void Init(const ClanInfo& record, UIState backScreen);

  void OnBack() override;
  void OnInviteToClan();
  void OnRemovePlayer(int row);

private:
  void OnCreated() override;
  void OnEnabled() override;

  bool IsOwner() const;
  void RequestMembers();
  void ShowMembers(std::vector<LeaderboardScore> rows);
  Object* AddItem(const Object& original, float offsetY);
  void GrowBackground(float growth) const;
  void RemovePlayer(uint32_t removePlayerId);

  ClanInfo clanInfo;
  UIState backToScreen{};
  std::vector<LeaderboardScore> members;
  std::vector<Ref<Object>> createdItems;
  float bkgInitScaleY = 1;
  float bkgInitPositionY = 0;
  bool hideClansOnly = false;
};
