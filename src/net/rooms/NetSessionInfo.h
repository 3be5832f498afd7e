#pragma once

#include "net/NetConfig.h"
#include "net/packets/NetSerializable.h"

/// The description of a room, from which one is created or listed.
class NetSessionInfo final : public NetSerializable {
public:
  /// The places in `customParams`, and the digit of the room property "CFG". The lobby sees the first two.
  enum Param { hostName, matchConfig, hostAccountId, bannedAccountIds };

  uint8_t maxPlayersCount = NetConfig::defaultSessionMaxPlayersCount;
  uint8_t playersCount = 0;
  std::vector<std::string> customParams;
  /// Tells the records of one run apart; it is never sent.
  int localUID = nextLocalUID++;

  /// Empty when the record lacks it.
  std::string GetParam(Param index) const { return size_t(index) < customParams.size() ? customParams[index] : ""; }
  /// Takes all but `localUID`.
  void Copy(const NetSessionInfo& other);

private:
  void Serialize() override { Serialized(maxPlayersCount, playersCount, customParams); }

  static inline int nextLocalUID = 1;
};
