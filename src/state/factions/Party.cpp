/*
 * Answers which parties are allied, founded or alive, and which flag and radar dot each one gets.
 * The friend table and the marks of commanded parties are static and outlast a scene: creating the
 * component clears the marks, while the alliances change only through ResetFriends and SetFriend.
 * During a match the friend table is passed over, and the colours of net players come from
 * PartyToFlagIndex, on which both flags and radar rely.
 */
#include "state/factions/Party.h"

#include "engine/render/Material.h"
#include "match/MultiplayerGame.h"
#include "state/Player.h"
#include "state/story/GameDate.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

COMPONENT(Party);

namespace {

constexpr int kLastMapWithoutPortugal = 10;
constexpr int kPirateClans = int(eParty::lastPirate) - int(eParty::pirate1) + 1;

/// The base whose fall ends each of the seven named clans.
constexpr std::array kLastStandOfClan{0, 1, 5, 10, 6, 9, 11};

// The parties whose colours stand for the sides of a match.
constexpr eParty kOwnSide = eParty::netPlayer1;
constexpr eParty kOtherSide = eParty::netPlayer2;
constexpr eParty kRival = eParty::netPlayer3;
constexpr size_t kFirstOpponent = 5;  // In Party::netPlayers.

eParty OpponentColours(const MultiplayerGame& match, const MultiplayerPlayer& opponent) {
  // The colour follows from how many of the opponent's team mates stand before him in the match's
  // list: the third of his team gets index 5 + 2 = 7, which is netPlayer8. Indexes past the end
  // share the last colour.
  size_t index = kFirstOpponent;
  for (const auto& other : match.players) {
    if (other.get() == &opponent) return Party::netPlayers[std::min(index, Party::netPlayers.size() - 1)];
    if (other->team == opponent.team) ++index;
  }
  return Party::netPlayers[kFirstOpponent];
}

// Racing and royale know no teams, so there everyone but the local player is a rival in either
// view. Otherwise kOtherSide has two meanings: team mates in the local view, and whoever is not in
// TeamA in the team view. A party without an owner keeps its own colours.
eParty MatchColours(const MultiplayerGame& match, eParty party, bool asSeenLocally) {
  const MultiplayerPlayer* owner = match.FindPlayerByParty(party);
  const MultiplayerPlayer* local = match.GetLocalPlayer();
  if (!owner || !local) return party;
  const eMultiGameType type = match.gameConfig.gameType;
  if (type == eMultiGameType::eMultiGameTypeRacing || type == eMultiGameType::eMultiGameTypeRoyale) {
    return owner == local ? kOwnSide : kRival;
  }
  if (!asSeenLocally) return owner->team == MultiplayerTeam::TeamA ? kOwnSide : kOtherSide;
  if (owner == local) return kOwnSide;
  return owner->team == local->team ? kOtherSide : OpponentColours(match, *owner);
}

std::shared_ptr<Material> FlagAt(int index) { return Material::Load(fmt::format("Flags/{}", index)); }

eParty DrawFrom(eParty first, eParty last) { return eParty(Random::Range(int(first), int(last) + 1)); }

}  // namespace

void Party::OnCreated() {
  instance = this;
  player.fill(false);
}

void Party::ResetFriends() {
  // The values in order serve as a table in which each party is its own friend. It must be filled
  // before SetFriend is called, which would otherwise find it empty and call back here.
  friends = EnumValues<eParty>();
  SetFriend(eParty::player, Player::homeParty);
}

void Party::SetFriend(eParty first, eParty second) {
  if (friends.empty()) ResetFriends();
  // Both directions are written, but a former ally's entry stays as it was. That is why
  // OnResetPlayerHomeParty first makes the old home party its own friend again.
  friends.at(size_t(first)) = second;
  friends.at(size_t(second)) = first;
}

eParty Party::GetFriend(eParty p) {
  // A match has sides of its own, whatever flags its ships fly.
  return size_t(p) < friends.size() && !MultiplayerGame::instance ? friends[size_t(p)] : p;
}

void Party::OnResetPlayerHomeParty(eParty prevHomeParty) {
  if (prevHomeParty != eParty::freelancer) SetFriend(prevHomeParty, prevHomeParty);
  SetFriend(eParty::player, Player::homeParty);
}

void Party::SetPlayer(eParty p) { player.at(size_t(p)) = true; }

bool Party::IsPlayer(eParty p) { return size_t(p) < player.size() && player[size_t(p)]; }

bool Party::IsNetPlayer(eParty p) { return std::ranges::count(netPlayers, p) > 0; }

bool Party::IsAvailable(eParty p) {
  switch (p) {
    case eParty::portugal: return Player::maxMap > kLastMapWithoutPortugal;
    case eParty::usa: return GameDate::HasReached(1776, 7);
    case eParty::haiti: return GameDate::HasReached(1804, 1);
    case eParty::venezuela: return GameDate::HasReached(1811, 1);
    case eParty::colombia: return GameDate::HasReached(1819, 1);
    case eParty::mexico: return GameDate::HasReached(1821, 1);
    case eParty::panama:
    case eParty::dominican: return GameDate::HasReached(1821, 12);
    default: return true;
  }
}

bool Party::IsPirateAlive(eParty p) {
  if (!IsPirate(p)) return true;
  const size_t clan = size_t(p) - size_t(eParty::pirate1);
  // A named clan lives until the player's highest base reaches its last stand: the fourth, with
  // 10, is alive at 9 and dead at 10. Later clans are dead once their flag is in pirateFlags.
  return clan < kLastStandOfClan.size() ? Player::maxBaseArea < kLastStandOfClan[clan]
                                        : !Player::pirateFlags.HasFlag(p);
}

eParty Party::GetRandomParty() {
  // The search runs down from the last nation in the enum, so the order there matters: in 1820 it
  // passes dominican, panama and mexico and stops at colombia. It ends at netherland at the
  // latest, which is available at any date.
  eParty youngest = eParty::dominican;
  while (!IsAvailable(youngest)) youngest = eParty(int(youngest) - 1);
  return DrawFrom(eParty::british, youngest);
}

eParty Party::GetRandomEnemyParty() {
  // At least five nations can be drawn, so another than the home party turns up in the end.
  eParty nation = GetRandomParty();
  while (nation == Player::homeParty) nation = GetRandomParty();
  return nation;
}

eParty Party::GetRandomPirateParty() {
  if (Player::pirateFlags.Count() == kPirateClans) return DrawFrom(eParty::p8, eParty::lastPirate);
  eParty clan = DrawFrom(eParty::pirate1, eParty::lastPirate);
  // A dead clan gives way to the next living one, wrapping from lastPirate to pirate1. The cap of
  // 45 steps ends the walk even if no clan lives, and the result may then be a dead one.
  for (int step = 0; step < 2 * kPirateClans - 1 && !IsPirateAlive(clan); ++step) {
    clan = clan == eParty::lastPirate ? eParty::pirate1 : eParty(int(clan) + 1);
  }
  return clan;
}

std::string Party::GetName(eParty p) { return Trl::Get("tParty_" + EnumName(p)); }

eRadarColor Party::GetRadarColor(eParty p) {
  // This test comes first so that the player's ally is yellow whatever its flag. In a match
  // GetFriend returns its argument, so no net player is caught here.
  if (p == GetFriend(eParty::player)) return eRadarColor::yellow;
  switch (eParty(PartyToFlagIndex(p, 1))) {
    case eParty::player:
    case eParty::freelancer:
    case kOwnSide: return eRadarColor::white;
    case eParty::whiteFlag:
    case eParty::smugglers: return eRadarColor::green;
    case kOtherSide: return eRadarColor::blue;
    default: return eRadarColor::red;
  }
}

int Party::PartyToFlagIndex(eParty p, int type) {
  return int(MultiplayerGame::instance && IsNetPlayer(p) ? MatchColours(*MultiplayerGame::instance, p, type == 1) : p);
}

std::shared_ptr<Material> Party::GetFlagMaterial(eParty p) {
  // The player's own pirate flag and the smugglers' flag for freelancers are swapped in only here;
  // GetFlagMaterial2 shows the party as given, by team.
  if (p == eParty::player && IsPirate(eParty(Player::GetMyFlag()))) p = eParty(Player::GetMyFlag());
  if (p == eParty::freelancer && MUI_data::Get(eCheck::freelanceSmugglersFlag)) p = eParty::smugglers;
  return FlagAt(PartyToFlagIndex(p, 1));
}

std::shared_ptr<Material> Party::GetFlagMaterial2(eParty p) { return FlagAt(PartyToFlagIndex(p, 2)); }
