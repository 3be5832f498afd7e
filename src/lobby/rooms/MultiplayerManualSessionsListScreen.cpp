/*
 * Keeps a live list of open rooms, shows a scrolling window of it and moves between the main and
 * the secondary region. Room news goes through TakeRoom into `rooms`, and FillLines then shows the
 * part that starts at firstHostIndex. Update handles scrolling, the information texts and the
 * countdowns that lead to SwitchServer. While joiningAnotherServer is set, clicks and countdowns
 * rest and a lost connection counts as expected, so it must be set before disconnecting and
 * cleared when the join succeeds or fails.
 */
#include "lobby/rooms/MultiplayerManualSessionsListScreen.h"

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "lobby/menu/Choices.h"
#include "lobby/rooms/MatchTexts.h"
#include "lobby/rooms/MultiplayerManualSessionLine.h"
#include "match/rules/MatchRules.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerSession.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/buttons/ClickActions.h"
#include "ui/buttons/MUI_click_Effect.h"
#include "ui/input/MUI_Input.h"
#include "ui/layout/MUI_Screen.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerManualSessionsListScreen, BASE(MultiplayerScreen),
          FIELDS(firstLine, nextLine, maxLinesCount, scrollSpeed, scaleScrollSpeed, buttonScrollUp, buttonScrollDown,
                 buttonNextServer, searchingInfo, notFoundSessionInfo, serverInfo),
          MESSAGES(OnClickLine, OnScrollLines, OnClickCreateSession, OnClickNextServer));

namespace {

// Seconds.
constexpr float showNotFoundInfoDelayTime = 4;
constexpr float kServerInfoInterval = 1;
constexpr float kNextServerButtonLag = 2;
constexpr float kReconnectDelay = 0.1f;
constexpr float kScrollHoldDelay = 0.2f;

/// A held arrow scrolls like a drag of this many pixels a second, times the scroll speed.
constexpr float kHeldArrowPixels = 15;

constexpr const char* kLogPrefix = "MultiplayerSearchSessionWindow: ";

// `pressTime` belongs to one button and lives between frames; 0 means not pressed. A press that
// began at 10.0 counts as held once the clock has passed 10.2, so a short click does not scroll
// here.
bool IsHeld(const Object& button, double& pressTime) {
  if (!button.Require<MUI_click_Effect>().IsPressed()) {
    pressTime = 0;
  } else if (pressTime == 0) {
    pressTime = Time::Now();
  }
  return pressTime > 0 && Time::Now() - pressTime > kScrollHoldDelay;
}

/// True in the frame in which the time runs out.
bool CountDown(float& secondsLeft) {
  // A countdown that has run out stays silent until it is set again, so it fires once. With 0.02
  // left and a frame of 0.03, the time stops at 0 and this call returns true; the next returns
  // false.
  if (secondsLeft <= 0) return false;
  secondsLeft = std::max(0.0f, secondsLeft - Time::Delta());
  return secondsLeft == 0;
}

bool HasPartnerRegion() { return !TMGNet::GetSecondaryServer().empty(); }

}  // namespace

void MultiplayerManualSessionsListScreen::OnEnabled() {
  // Paired with RemoveListener in OnDisabled, so a hidden screen gets no news.
  RoomsClient::Shared().AddListener(this);
  if (lines.empty()) CreateLines();
  joiningAnotherServer = manualSwitchServer = false;
  // -1 means that the clock of the "not found" text is stopped. FillLines starts it when it finds
  // the list empty, so both this and the clearing of `rooms` come before it.
  showNotFoundInfoStartTime = -1;
  SetActive(notFoundSessionInfo, false);
  rooms.clear();
  FillLines(0);
  UI::SetText(serverInfo, "");
  UpdateServerInfo();
  // Read before RestartServerCountdowns, which starts both countdowns from it.
  switchServerDelayTime = GameConfig::GetConfigValueAsFloat("MultiplayerSwitchSessionsListServerTime");
  RestartServerCountdowns();
  if (!RoomsClient::Shared().InLobby()) StartTask(Reconnect());
}

/// For a guest who comes back from a room without having chosen a ship: the networking has ended with that room.
Task MultiplayerManualSessionsListScreen::Reconnect() {
  // Marks the screen as busy during the wait, so that clicks and countdowns rest and the end of
  // the old connection is not reported as a failure. New networking is created only after the old
  // instance has gone.
  joiningAnotherServer = true;
  while (TMGNet::instance) co_await NextFrame();
  session->CreateNetworking();
  session->ExecuteDelayedActionAfterDisconnected(kReconnectDelay, [this] { JoinOtherServer(false); });
}

void MultiplayerManualSessionsListScreen::OnDisabled() { RoomsClient::Shared().RemoveListener(this); }

void MultiplayerManualSessionsListScreen::Update() {
  Scroll();
  if (Time::Now() - updateServerInfoTime >= kServerInfoInterval) UpdateServerInfo();
  // The scrolling and the server text above go on while another region is being joined; what
  // follows must not.
  if (IsBusy()) return;
  if (rooms.empty()) AlternateInfos();
  CountDownToOtherServer();
}

// The list.

void MultiplayerManualSessionsListScreen::CreateLines() {
  // The two lines placed in the layout give the distance between lines, and its height is also the
  // distance a scroll must cover. The first line then serves as the template for the copies.
  const Vec3 step = nextLine->LocalPosition() - firstLine->LocalPosition();
  lineSize = std::abs(step.y);
  firstLine->SetActive(false);
  for (int i = 0; i < maxLinesCount; ++i) {
    Object* line = firstLine->Clone(firstLine->Parent());
    line->name = fmt::format("Room{}", i + 1);
    line->SetLocalPosition(firstLine->LocalPosition() + step * float(i));
    // The parameter comes back as `idx` in OnClickLine. It is a place on the screen, not a room,
    // and firstHostIndex is added there.
    line->Require<MUI_click_CallFunction_Int>().MUI_SetParam(i);
    lines.push_back(&line->Require<MultiplayerManualSessionLine>());
  }
}

void MultiplayerManualSessionsListScreen::OnRoomListUpdate(const std::vector<RoomInfo>& changed) {
  TMGNet::Log(fmt::format("{}OnRoomListUpdate cnt={}", kLogPrefix, changed.size()));
  for (const RoomInfo& room : changed) TakeRoom(room);
  // The news holds only rooms that changed, so the list is updated in place and the scroll
  // position is kept.
  FillLines(firstHostIndex);
}

void MultiplayerManualSessionsListScreen::TakeRoom(const RoomInfo& room) {
  if (std::ranges::count(removedFromRooms, room.name) > 0) return;
  auto known = std::ranges::find(rooms, room.name, &RoomItem::name);
  // A room that is gone, closed, hidden or full, such as 4 of 4, leaves the list. If it was never
  // listed, there is nothing to do.
  if (room.removed || !room.open || !room.visible || room.playerCount >= room.maxPlayers) {
    if (known != rooms.end()) rooms.erase(known);
    return;
  }

  const std::array keys{TMGNet::key_config0, TMGNet::key_config1};
  // `info` refers into `rooms` and is valid only while the vector does not change, so the removal
  // comes last.
  NetSessionInfo& info = known != rooms.end() ? known->info : rooms.emplace_back(RoomItem{room.name, {}}).info;
  info.playersCount = uint8_t(room.playerCount);
  info.maxPlayersCount = uint8_t(room.maxPlayers);
  info.customParams.resize(keys.size());
  for (size_t i = 0; i < keys.size(); ++i) {
    // News may carry only some of the properties; the others keep the values from earlier news.
    if (room.properties.contains(keys[i])) info.customParams[i] = room.properties.at(keys[i]);
  }
  const auto config = MultiplayerSession::GetSessionConfigFromCustomParams(info.GetParam(NetSessionInfo::matchConfig));
  // The account behind a host is known only if he is in hostsMet under both this room name and
  // this host name, so the ban can be checked for such hosts alone.
  const auto host = hostsMet.find({room.name, info.GetParam(NetSessionInfo::hostName)});
  const bool isBanned = host != hostsMet.end() && Player::IsNetBannedPlayerID(host->second);
  if (isBanned || !MatchRules::HasMap(config.gameType, config.map)) {
    // Searched by name, since `known` may be past the end or made invalid by emplace_back above.
    std::erase_if(rooms, [&](const RoomItem& item) { return item.name == room.name; });
  }
}

void MultiplayerManualSessionsListScreen::FillLines(int first) {
  firstHostIndex = ClampFirstLine(first, rooms.size(), lines.size());
  for (size_t i = 0; i < lines.size(); ++i) {
    const size_t room = firstHostIndex + i;
    // The lines are reused: one without a room is hidden, and Show switches it on again.
    room < rooms.size() ? lines[i]->Show(rooms[room].info) : SetActive(lines[i], false);
  }

  for (Object* button : {buttonScrollUp, buttonScrollDown}) button->SetActive(rooms.size() > lines.size());
  UI::SetEnabled(buttonScrollUp, firstHostIndex > 0);
  // With 12 rooms and 5 lines, the last useful first index is 7: 7 + 5 is no longer below 12, so
  // the button is disabled.
  UI::SetEnabled(buttonScrollDown, firstHostIndex + lines.size() < rooms.size());

  if (!rooms.empty()) {
    notFoundSessionInfo->SetActive(false);
    // A room stops the clock, so the next time the list runs empty the search text gets its full
    // time again.
    showNotFoundInfoStartTime = -1;
  } else if (showNotFoundInfoStartTime < 0) {
    showNotFoundInfoStartTime = Time::Now();
  }
  searchingInfo->SetActive(rooms.empty() && !notFoundSessionInfo->IsActiveSelf());
}

void MultiplayerManualSessionsListScreen::Scroll() {
  float pixels = MUI_Input::drag ? MUI_Input::vDrag.y : 0;
  const float arrowPixels = scrollSpeed * Time::Delta() * kHeldArrowPixels;
  // A held arrow takes precedence over a drag, and the down arrow over the up arrow.
  if (IsHeld(*buttonScrollUp, scrollUpPressTime)) pixels = -arrowPixels;
  if (IsHeld(*buttonScrollDown, scrollDownPressTime)) pixels = arrowPixels;
  if (pixels == 0) {
    // Letting go drops the part of a line gathered so far, so the next drag starts from zero.
    scrollSum = 0;
    return;
  }

  scrollSum += pixels * scrollSpeed / float(MUI_Screen::height()) / (scaleScrollSpeed ? MUI_data::scale : 1);
  if (std::abs(scrollSum) <= lineSize) return;
  // A drag never joins the room that it began on.
  if (MUI_Input::MUIObject && MUI_Input::MUIObject->Get<MultiplayerManualSessionLine>()) MUI_Input::CancelPress();
  const int dir = scrollSum < 0 ? -1 : 1;
  // One line is scrolled per frame and the rest is kept. With a line size of 0.1 and a sum of
  // 0.25, one line passes and 0.15 remains for the next frame of the drag.
  scrollSum -= float(dir) * lineSize;
  OnScrollLines(dir);
}

void MultiplayerManualSessionsListScreen::AlternateInfos() {
  if (Time::Now() - showNotFoundInfoStartTime <= showNotFoundInfoDelayTime) return;
  showNotFoundInfoStartTime = Time::Now();
  // The search text takes over the state of the other text, which then becomes its opposite, so
  // the two swap and exactly one is visible.
  searchingInfo->SetActive(notFoundSessionInfo->IsActiveSelf());
  notFoundSessionInfo->SetActive(!searchingInfo->IsActiveSelf());
}

void MultiplayerManualSessionsListScreen::UpdateServerInfo() {
  updateServerInfoTime = Time::Now();
  const RoomsClient& service = RoomsClient::Shared();
  // Until the region is known, the text stays as it was.
  if (service.Region().empty()) return;
  const std::string region = MatchTexts::Region(Str::Replace(service.Region(), "/*", ""));
  UI::SetText(serverInfo,
              Trl::GetFormat("tServerInfoFormat", region, service.CountOfPlayers(), service.CountOfRooms()));
}

void MultiplayerManualSessionsListScreen::OnClickLine(int idx) {
  const size_t index = firstHostIndex + idx;
  if (IsBusy() || index >= rooms.size()) return;
  // Copied, so that a change to `rooms` during the call cannot take the entry away.
  const RoomItem room = rooms[index];
  session->OnSelectedManualHost(room.name, room.info);
}

void MultiplayerManualSessionsListScreen::OnClickCreateSession() {
  if (TMGNet* net = TMGNet::instance)
    net->IsConnectingSecondaryServer() ? net->DisconnectFromServer() : net->LeaveSearchLobby();
  session->OnCreateSessionFromStartScreen();
}

// The other region.

bool MultiplayerManualSessionsListScreen::IsBusy() const {
  return joiningAnotherServer || session->GetCurrentSessionState() == MultiSessionState::joiningToSession;
}

void MultiplayerManualSessionsListScreen::RestartServerCountdowns() {
  switchServerDelayTimeLeft = switchServerDelayTime;
  // The button comes 2 seconds after the automatic switch would be due: with a delay of 10, at 12.
  // On an empty list the automatic switch therefore goes first, and the button mostly serves a
  // player who already sees rooms.
  manualSwitchTimeDelayTimeLeft = switchServerDelayTime + kNextServerButtonLag;
  SetActive(buttonNextServer, false);
}

void MultiplayerManualSessionsListScreen::OnClickNextServer() {
  if (IsBusy()) return;
  // Only a request; CountDownToOtherServer carries it out from Update.
  manualSwitchServer = true;
  SetActive(buttonNextServer, false);
}

void MultiplayerManualSessionsListScreen::CountDownToOtherServer() {
  if (CountDown(manualSwitchTimeDelayTimeLeft)) SetActive(buttonNextServer, HasPartnerRegion());
  // The automatic countdown runs only while the list is empty. When rooms appear it pauses at its
  // present value and does not start over.
  const bool due = manualSwitchServer || (rooms.empty() && CountDown(switchServerDelayTimeLeft));
  if (!due) return;
  manualSwitchServer = false;
  // Refilled even if no switch follows, because CountDown would stay silent at 0 and the region
  // would not be tried again.
  switchServerDelayTimeLeft = switchServerDelayTime;
  if (HasPartnerRegion() && TMGNet::instance) SwitchServer();
}

void MultiplayerManualSessionsListScreen::SwitchServer() {
  rooms.clear();
  FillLines(0);
  joiningAnotherServer = true;
  // Asked before disconnecting, while the connection still tells which region it belongs to.
  const bool toSecondary = !TMGNet::instance->IsConnectingSecondaryServer();
  TMGNet::instance->DisconnectFromServer();
  session->ExecuteDelayedActionAfterDisconnected(kReconnectDelay,
                                                 [this, toSecondary] { JoinOtherServer(toSecondary); });
}

void MultiplayerManualSessionsListScreen::JoinOtherServer(bool secondaryServer) {
  // The action comes with a delay. If the screen has been closed by then, or opened again so that
  // OnEnabled cleared the flag, the old request is dropped.
  if (!object->IsActive() || !joiningAnotherServer) return;
  // The callbacks may outlive the screen, so they hold this reference and test it instead of using
  // `this`.
  const Ref<MultiplayerManualSessionsListScreen> screen = this;
  TMGNet::instance->JoinToSearchLobby(
      secondaryServer,
      [screen](bool) {
        if (screen) screen->CallbackOnJoinToSearchLobby();
      },
      [screen](bool, NetError error, const std::string&) {
        TMGNet::Log(fmt::format("{}CallbackOnFailedJoinToSearchLobby {}", kLogPrefix, EnumName(error)));
        if (screen && screen->object->IsActive())
          screen->CallbackOnFailedJoinToSearchLobby(error == NetError::MaxCcuReached);
      });
}

void MultiplayerManualSessionsListScreen::CallbackOnJoinToSearchLobby() {
  TMGNet::Log(fmt::format("{}CallbackOnJoinToSearchLobby", kLogPrefix));
  joiningAnotherServer = false;
  // The new region gets the full delay before the next switch.
  RestartServerCountdowns();
}

void MultiplayerManualSessionsListScreen::CallbackOnFailedJoinToSearchLobby(bool maxCCU) {
  joiningAnotherServer = false;
  session->SwitchToInfoScreen(maxCCU ? UIState::failedInfoMaxCCU : UIState::failedInfo,
                              Trl::Get("tNetErrorFailedClientConnectToMasterServer"));
}

void MultiplayerManualSessionsListScreen::OnLeftLobby() { LoseList("OnLeftLobby", false); }

void MultiplayerManualSessionsListScreen::OnDisconnected(DisconnectCause cause) {
  LoseList("OnDisconnected " + EnumName(cause), cause == DisconnectCause::MaxCcuReached);
}

void MultiplayerManualSessionsListScreen::LoseList(const std::string& news, bool maxCCU) {
  TMGNet::Log(kLogPrefix + news + (joiningAnotherServer ? " - joiningAnotherServer=True" : ""));
  // Leaving the old region on purpose also ends up here, and the flag tells that apart from a real
  // loss.
  if (!joiningAnotherServer) session->OnFailedConnection(maxCCU);
}

void MultiplayerManualSessionsListScreen::OnBack() { session->OnBackFromManualSessionListScreen(); }
