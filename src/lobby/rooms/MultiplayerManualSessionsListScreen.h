#pragma once

#include "engine/services/rooms/RoomsClient.h"
#include "lobby/menu/MultiplayerScreen.h"
#include "net/rooms/NetSessionInfo.h"

class MultiplayerManualSessionLine;

/// The list of the rooms that have a place free. While it stays empty, it goes back and forth between the player's
/// region and that region's partner.
class MultiplayerManualSessionsListScreen : public MultiplayerScreen, public RoomsListener {
public:
  /// Rooms whose host has sent the player away. They are not listed again in this run.
  static inline std::vector<std::string> removedFromRooms;
  /// The accounts of the hosts whom he has met, by a room's name and its host's: the list tells no more.
  static inline std::map<std::pair<std::string, std::string>, uint32_t> hostsMet;

  /// The lines are copies of the first; the marker lies where the second goes.
  Ref<Object> firstLine, nextLine;
  int maxLinesCount = 8;
  /// Local units for a drag over the screen's height.
  float scrollSpeed = 5;
  bool scaleScrollSpeed = false;
  Ref<Object> buttonScrollUp, buttonScrollDown, buttonNextServer, searchingInfo, notFoundSessionInfo;
  Ref<Text> serverInfo;

  void OnClickLine(int idx);
  void OnScrollLines(int dir) { FillLines(firstHostIndex + dir); }
  void OnClickCreateSession();
  void OnClickNextServer();

  void OnRoomListUpdate(const std::vector<RoomInfo>& changed) override;
  void OnLeftLobby() override;
  void OnDisconnected(DisconnectCause cause) override;
  void OnBack() override;

private:
  struct RoomItem {
    std::string name;
    NetSessionInfo info;
  };

  void OnEnabled() override;
  void OnDisabled() override;
  void Update() override;

  void CreateLines();
  void FillLines(int first);
  void TakeRoom(const RoomInfo& room);
  void Scroll();
  void UpdateServerInfo();
  void AlternateInfos();

  bool IsBusy() const;
  void RestartServerCountdowns();
  void CountDownToOtherServer();
  void SwitchServer();
  Task Reconnect();
  void JoinOtherServer(bool secondaryServer);
  void CallbackOnJoinToSearchLobby();
  void CallbackOnFailedJoinToSearchLobby(bool maxCCU);
  void LoseList(const std::string& news, bool maxCCU);

  std::vector<RoomItem> rooms;
  std::vector<Ref<MultiplayerManualSessionLine>> lines;
  int firstHostIndex = 0;
  float lineSize = 1;
  float scrollSum = 0;
  double scrollUpPressTime = 0, scrollDownPressTime = 0;
  double updateServerInfoTime = 0;
  /// Negative while there are rooms.
  double showNotFoundInfoStartTime = -1;

  bool joiningAnotherServer = false;
  bool manualSwitchServer = false;
  float switchServerDelayTime = 0;
  float switchServerDelayTimeLeft = 0;
  float manualSwitchTimeDelayTimeLeft = 0;
};
