#pragma once

#include "lobby/rooms/PingDisplay.h"

struct MultiplayerPlayer;

/// During a match, the players who began it, with their pings and in a royale their tallies. A ban made here keeps a
/// player out of the rooms that the local player hosts later.
class Window_Multiplayer_Players : public Component {
public:
  /// One of each to a line.
  std::vector<Ref<Text>> playersNames, playersPingTexts;
  std::vector<Ref<Object>> playersBanButtons;
  Ref<Object> buttonClose, buttonScrollPrev, buttonScrollNext;

  void OnScrollPrev() { FillLines(firstVisibleIndex - 1); }
  void OnScrollNext() { FillLines(firstVisibleIndex + 1); }
  void OnBanPlayer(int idxName);

private:
  void OnEnabled() override;
  void Update() override;

  void BuildList();
  void FillLines(int first);
  void ShowPing(Text& label, const MultiplayerPlayer& player) const;
  /// Null for an empty line.
  const MultiplayerPlayer* PlayerOn(size_t line) const;

  std::vector<std::shared_ptr<MultiplayerPlayer>> listed;
  int firstVisibleIndex = 0;
  std::optional<PingDisplay> pings;
};
