/*
 * Lists a clan's members, owner first, and lets the owner invite or remove them. Hidden parts of
 * the first row are templates: ShowMembers destroys the copies from the last load, clones new ones
 * for each row, then fits the background and the scroller. Init has to come before the screen is
 * enabled, because the request and the owner's rights rest on its record. After a removal the list
 * is requested again and not edited in place.
 */
#include "lobby/clans/MultiplayerClanMembersScreen.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/MultiplayerWWW.h"
#include "net/web/ReplyCache.h"
#include "ui/UI.h"
#include "ui/buttons/ClickActions.h"
#include "ui/scroll/MUI_ClippedScroll.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerClanMembersScreen, BASE(MultiplayerScreen),
          FIELDS(labelText, nameText, pointsText, gamesText, removeButton, playersLabel, pointsLabel, gamesLabel,
                 nextLine, lastLine, bkg, scroller, inviteButton),
          MESSAGES(OnInviteToClan, OnRemovePlayer));

void MultiplayerClanMembersScreen::Init(const ClanInfo& record, UIState backScreen) {
  clanInfo = record;
  backToScreen = backScreen;
}

void MultiplayerClanMembersScreen::OnCreated() {
  hideClansOnly = GameConfig::GetConfigValueAsBool("MultiplayerHideClansOnly");
  // GrowBackground works from these first values and not from the current ones, so repeated loads
  // do not add up.
  bkgInitScaleY = bkg->LocalScale().y;
  bkgInitPositionY = bkg->LocalPosition().y;
}

void MultiplayerClanMembersScreen::OnEnabled() {
  for (Object* label : {playersLabel, pointsLabel, gamesLabel}) SetActive(label, !hideClansOnly);
  SetActive(inviteButton, IsOwner());
  UI::SetText(labelText, Trl::GetFormat("tNetMembersOfClanLabel", MultiplayerConfig::ClanTag(clanInfo.tag)));
  // Removes the rows of the last visit while the new ones are on their way.
  ShowMembers({});
  RequestMembers();
}

bool MultiplayerClanMembersScreen::IsOwner() const {
  return clanInfo.owner_id == CloudSave_UserSession::logged_account_id;
}

void MultiplayerClanMembersScreen::RequestMembers() {
  // Somebody may have accepted an invitation a moment ago.
  ReplyCache::ResetCachedReplies("Multi_GetClanMembers");
  const auto onRows = [this](const std::string&, const std::vector<LeaderboardScore>& rows, int, int) {
    StopWaiting();
    // A clan has at least its leader, so no rows means that the server did not find it.
    rows.empty() ? TellFailed() : ShowMembers(rows);
  };
  WaitBehindBoxFor(MultiplayerWWW::GetClanMembers(clanInfo.clan_id, 0, onRows, TellOnFailure()));
}

void MultiplayerClanMembersScreen::ShowMembers(std::vector<LeaderboardScore> rows) {
  for (Object* item : createdItems) item->Destroy();
  createdItems.clear();
  members = std::move(rows);
  // Moves the owner to the front and keeps the server's order for the rest: with owner 7, the ids
  // 3, 7, 5 become 7, 3, 5.
  std::ranges::stable_partition(members, [&](const auto& member) { return member.account_id == clanInfo.owner_id; });

  const float firstY = nameText->LocalPosition().y;
  const float step = nextLine->LocalPosition().y - firstY;
  for (int row = 0; row < int(members.size()); ++row) {
    const LeaderboardScore& member = members[row];
    const float offsetY = step * float(row);
    UI::SetText(AddItem(*nameText, offsetY), member.playerName);
    if (!hideClansOnly) {
      UI::SetText(AddItem(*pointsText, offsetY), std::to_string(member.points));
      UI::SetText(AddItem(*gamesText, offsetY), std::to_string(member.gamesCnt));
    }
    if (IsOwner() && member.account_id != clanInfo.owner_id) {
      // The button carries the row's index in the reordered members, so that order must not change
      // while the buttons exist.
      AddItem(*removeButton, offsetY)->Require<MUI_click_CallFunction_Int>().MUI_SetParam(row);
    }
  }

  // With the first row at 0, a step of -10 and lastLine at -50, eight members end at -70: the
  // overflow is 20 and the growth 30. Five end at -40, the overflow is -10 and nothing grows. The
  // size becomes a float before 1 is taken off, since an unsigned 0 would wrap around on an empty
  // list.
  const float overflow = lastLine->LocalPosition().y - (firstY + step * (float(members.size()) - 1));
  GrowBackground(overflow >= 0 ? overflow + std::abs(step) : 0);
  scroller->ContentsChanged();
  scroller->ResetPosition();
}

Object* MultiplayerClanMembersScreen::AddItem(const Object& original, float offsetY) {
  Object* item = original.Clone(original.Parent());
  item->SetLocalPosition(original.LocalPosition() + kUp * offsetY);
  // The templates are hidden, so a copy has to be switched on.
  item->SetActive(true);
  createdItems.push_back(item);
  return item;
}

void MultiplayerClanMembersScreen::GrowBackground(float growth) const {
  bkg->SetLocalScale(WithY(bkg->LocalScale(), bkgInitScaleY + growth));
  // A growth of 30 lowers the centre by 15, so for a centred background one unit high the top edge
  // stays and the bottom moves down by 30.
  bkg->SetLocalPosition(WithY(bkg->LocalPosition(), bkgInitPositionY - growth / 2));
  bkg->Send("Calculate");
}

void MultiplayerClanMembersScreen::OnBack() {
  // Hands the record back, so the clan's page need not request it again.
  if (!IsWaiting()) session->ShowClanMainScreen(clanInfo.clan_id, clanInfo, backToScreen);
}

void MultiplayerClanMembersScreen::OnInviteToClan() {
  if (IsWaiting() || !IsOwner()) return;
  const int most = MultiplayerConfig::GetMaxClanMembersCount();
  // An empty list has not been loaded, so it does not count as full.
  if (!members.empty() && int(members.size()) >= most) {
    return Tell(Trl::GetFormat("tNetMessageCantInviteMaxPlayersReached", most));
  }
  session->ShowInviteToClanScreen(UIState::clanMembersScreen);
}

void MultiplayerClanMembersScreen::OnRemovePlayer(int row) {
  // The cast turns a negative row into a huge number, so one comparison rejects both ends of the
  // range.
  if (IsWaiting() || !IsOwner() || size_t(row) >= members.size()) return;
  // The question keeps the account id and not the row, because a row may mean another member once
  // the list is rebuilt.
  const uint32_t id = members[row].account_id;
  if (id == clanInfo.owner_id) return;
  Ask(Trl::Format(Trl::Get("tNetRemovePlayerFromClanQuestion"), {members[row].playerName}),
      [this, id] { RemovePlayer(id); });
}

void MultiplayerClanMembersScreen::RemovePlayer(uint32_t removePlayerId) {
  const auto onResult = [this](WWWReplyResult result) {
    StopWaiting();
    result == WWWReplyResult::OK ? TellDone([this] { RequestMembers(); }) : TellFailed();
  };
  WaitBehindBoxFor(MultiplayerWWW::RemovePlayerFromClan(removePlayerId, onResult, TellOnFailure()));
}
