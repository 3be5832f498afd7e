/*
 * Decides which chat server multiplayer uses and answers per-mode questions about room sizes and
 * tiers. The startup step adjusts the built-in numbers; the setup step then settles the chat
 * address and lets configured values replace those numbers. Both write static state, here and in
 * NetConfig, so their results outlive a single menu. The startup step belongs first, or its editor
 * doubling would act on a configured value.
 */
#include "net/session/MultiplayerConfig.h"

#include "cloud/account/CloudSave_Config.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "frame/server/CloudSave_Utils.h"
#include "net/NetConfig.h"

namespace {

using enum eMultiGameType;

constexpr int kAnyTierDifference = 30;
constexpr int kHttpsPort = 443;
/// Our server listens for the chat this far above its web port.
constexpr int kChatPortOffset = 2;

void UseOwnChatServer() {
  const std::string url = CloudSave_Utils::GetUrlWithSecureProtocol(CloudSave_Config::URLtoServer());
  const std::vector<std::string> address = Str::Split(Str::Split(url, '/')[2], ':');
  NetConfig::chatHost = address.front();
  NetConfig::chatRoomPorts = {Str::ParseInt(address.back()).value_or(kHttpsPort) + kChatPortOffset};
  NetConfig::chatRoomNames = {"Tavern"};
}

/// From "a;b;c;host:port,name,port,name". Any other shape changes nothing.
void ReadChatServer(const std::string& value) {
  const std::vector<std::string> parts = Str::Split(value, ';');
  const std::vector<std::string> hostAndRooms = Str::Split(parts.back(), ':');
  // Both shape tests come before the first write, so a malformed entry leaves the previous server
  // whole.
  if (parts.size() != 4 || hostAndRooms.size() != 2) return;
  NetConfig::chatHost = hostAndRooms[0];
  NetConfig::chatRoomPorts.clear();
  NetConfig::chatRoomNames.clear();
  const std::vector<std::string> items = Str::Split(hostAndRooms[1], ',');
  // "4000,Tavern,4001,Docks" gives ports 4000 and 4001 with the names at the same indexes. A last
  // item without a partner is dropped, and an unreadable port becomes 0 so that the two lists stay
  // aligned.
  for (size_t i = 0; i + 1 < items.size(); i += 2) {
    NetConfig::chatRoomPorts.push_back(Str::ParseInt(items[i]).value_or(0));
    NetConfig::chatRoomNames.push_back(items[i + 1]);
  }
}

}  // namespace

void MultiplayerConfig::StartupIninitialize() {
  // Needs one entry for each entry of playersCountPvE, because the two lists share an index.
  if (testStrongAIHit) aiEnemiesPvECount = {1, 2, 2, 2, 2};
  NetConfig::debugLevel = DebugLevel::None;
  NetConfig::debugInternalLog = true;
  NetConfig::outputToDefaultLog = true;
  if (Platform::editor) portAttackDestroyFortTimeSec *= 2;
}

void MultiplayerConfig::SetupTidemarConfig() {
  // Runs before the configured list is read, so that an entry of the wrong shape still leaves a
  // usable host. Once a host is set, later openings of the menu skip this.
  if (NetConfig::chatHost.empty()) UseOwnChatServer();
  if (const std::vector<std::string> servers = GameConfig::GetConfigValues("MultiplayerServer"); !servers.empty()) {
    ReadChatServer(Random::Pick(servers));
  }
  GameConfig::Override("MultiplayerPsitionPacketDelayedJumpTime", positionPacketDelayedJumpTime);
  GameConfig::Override("MultiplayerHitCannonsChance", hitCannonsChance);
  GameConfig::Override("MultiplayerUsePlayerBans", usePlayerBans);
  GameConfig::Override("MultiplayerPortAttackDestroyFortTimeSec", portAttackDestroyFortTimeSec);
}

const MultiplayerConfig::Choices& MultiplayerConfig::GetPlayersCount(eMultiGameType type) {
  switch (type) {
    case eMultiGameTypePvP: return playersCountPvP;
    case eMultiGameTypePvE: return playersCountPvE;
    case eMultiGameTypeRoyale: return playersCountRoyale;
    case eMultiGameTypePortAttack: return playersCountPortAttack;
    // Racing, battleships and None all end here.
    default: return playersCountRacing;
  }
}

// Racing and battleships have a fixed gap, port attack and royale read theirs from the
// configuration at each call, and the rest get 0, which admits equal tiers only.
int MultiplayerConfig::GetAllowedTiersDifference(eMultiGameType type) {
  switch (type) {
    case eMultiGameTypeRacing:
    case eMultiGameTypeBattleships: return kAnyTierDifference;
    case eMultiGameTypePortAttack: return GameConfig::GetConfigValueAsInt("MultiplayerAllowedTierDifferencePortAttack");
    case eMultiGameTypeRoyale: return GameConfig::GetConfigValueAsInt("MultiplayerAllowedTierDifferenceRoayle");
    default: return shipsTierAllowedDifference;
  }
}

// Also true for racing, battleships and royale; a newly added mode counts as one team unless it is
// excluded here.
bool MultiplayerConfig::IsPlayersInOneTeamGameType(eMultiGameType type) {
  return type != eMultiGameTypePvP && type != eMultiGameTypeNone;
}

int MultiplayerConfig::GetMaxClanMembersCount() {
  return GameConfig::GetConfigValueAsInt("MultiplayerMaxClanMembersCount");
}

// "Ann" with the tag "SEA" becomes "Ann[SEA]"; without a tag the name stays bare, with no empty
// brackets.
std::string MultiplayerConfig::AddClanToName(const std::string& name, const std::string& tag) {
  return tag.empty() ? name : name + ClanTag(tag);
}
