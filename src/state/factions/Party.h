#pragma once

#include "engine/Engine.h"
#include "state/factions/eParty.h"
#include "state/factions/eRadarColor.h"

class Ship;

/// The ships of one party in a match.
struct PartyShips {
  std::vector<Ref<Ship>> arr;
};

/// The rules of the factions: who is allied with whom, which nations exist yet, which pirate clans still live, and the
/// flag and radar colour of each. The object of a sea scene marks that scene's start: nobody is commanded in it yet.
class Party : public Component {
public:
  /// In the order in which a match hands them out.
  static constexpr std::array<eParty, 10> netPlayers{
      eParty::netPlayer1, eParty::netPlayer2, eParty::netPlayer3, eParty::netPlayer4, eParty::netPlayer5,
      eParty::netPlayer6, eParty::netPlayer7, eParty::netPlayer8, eParty::netPlayer9, eParty::netPlayer10};
  /// How many of them are numbered in one run, from netPlayer1 on.
  static constexpr int netPlayersNum = 4;
  static constexpr std::array<eParty, 5> netAIparties{eParty::british, eParty::spain, eParty::french, eParty::denmark,
                                                      eParty::netherland};

  static inline Ref<Party> instance;

  // ---- Alliances: each party has one friend, and is its own when it has no ally ----

  /// Each scene begins with it: allies made for one mission are none in the next.
  static void ResetFriends();
  static void SetFriend(eParty first, eParty second);
  static eParty GetFriend(eParty p);
  static void OnResetPlayerHomeParty(eParty prevHomeParty);

  // ---- Kinds of party ----

  /// Marks a party as commanded by the local player.
  static void SetPlayer(eParty p);
  static bool IsPlayer(eParty p);
  static bool IsNetPlayer(eParty p);
  static bool IsPirate(eParty p) { return p >= eParty::pirate1 && p <= eParty::lastPirate; }
  static bool IsNation(eParty p) { return p >= eParty::british && p <= eParty::dominican; }
  /// False for a nation that is not founded, or not on the player's charts, yet.
  static bool IsAvailable(eParty p);
  static bool IsPirateAlive(eParty p);

  static eParty GetRandomParty();
  static eParty GetRandomEnemyParty();
  static eParty GetRandomPirateParty();

  // ---- Looks ----

  static std::string GetName(eParty p);
  static eRadarColor GetRadarColor(eParty p);
  /// The party whose colours stand for a player of a match: type 1 as the local player sees him, type 2 by his team.
  static int PartyToFlagIndex(eParty p, int type);
  static std::shared_ptr<Material> GetFlagMaterial(eParty p);
  static std::shared_ptr<Material> GetFlagMaterial2(eParty p);

protected:
  void OnCreated() override;

private:
  static inline std::vector<eParty> friends;  ///< Empty until the first sea scene.
  static inline std::array<bool, kParties + 1> player{};
};
