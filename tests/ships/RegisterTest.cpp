/*
 * Checks the list of ships that ShipsManager keeps and the searches made over it. Ships enter the
 * list when launched and leave it when removed, and the searches sort them by party, flag,
 * distance and direction. The list is static, so what a search returns depends on the ships
 * launched before it.
 */
#include "ships/ShipTest.h"
#include "state/factions/Party.h"

using Register = ShipTest;

TEST_F(Register, ShrinksToTheShipsPresentAndReusesSlots) {
  Ship* first = Launch(eParty::british);
  Launch(eParty::spain, {100, 0, 0});
  RunSeconds(1);
  EXPECT_EQ(ShipsManager::ships.size(), 2u);
  // Her slot is free once the removal has run its frame, and the newcomer takes it instead of
  // lengthening the list.
  first->Remove();
  RunFrames();
  const Ship* newcomer = Launch(eParty::french);
  EXPECT_EQ(ShipsManager::ships[0], newcomer);
  EXPECT_EQ(ShipsManager::ships.size(), 2u);
}

TEST_F(Register, TellsEnemiesFromFriendsAndPrizes) {
  Party::SetFriend(eParty::player, eParty::british);
  const Ship* own = Launch(eParty::player);
  Launch(eParty::british, {30, 0, 0});
  EXPECT_TRUE(ShipsManager::IsEnemyShip(eParty::player));
  EXPECT_FALSE(ShipsManager::IsEnemyShipInArea());

  // The second ship is nearer by 0.4, yet the first is returned: so small a lead does not displace
  // a ship found earlier.
  Ship* first = Launch(eParty::spain, {0, 0, 50.7f});
  const Ship* second = Launch(eParty::spain, {0, 0, -50.3f});
  EXPECT_FALSE(ShipsManager::CanOpenMap());
  EXPECT_EQ(ShipsManager::FindNearestShipEnemyParty(own), first);
  EXPECT_EQ(ShipsManager::FindShipToBoard(own), nullptr);

  // Striking her flag takes her out of the enemies and makes her fit for boarding, but a search
  // for spain still finds her.
  first->HoistWhiteFlag();
  EXPECT_EQ(ShipsManager::FindNearestShipEnemyParty(own), second);
  EXPECT_EQ(ShipsManager::FindShipToBoard(own), first);
  EXPECT_EQ(ShipsManager::FindMultiplayerShip(eParty::spain, first->multiplayerID), first);
  EXPECT_EQ(ShipsManager::CountAliveEnemyWhiteFlagOrCapturedShips(eParty::player), 1);
}

TEST_F(Register, AFortTakesTheBestAlignedShipInRange) {
  // One ship is dead ahead but 401 away, the other 283 away but 45 degrees off; the one that is
  // accepted lies 316 away and about 18 degrees off.
  Launch(eParty::player, {0, 0, 401});
  Launch(eParty::player, {200, 0, 200});
  EXPECT_EQ(ShipsManager::FindFortTarget(kZero, kForward), nullptr);
  const Ship* inArc = Launch(eParty::player, {100, 0, 300});
  EXPECT_EQ(ShipsManager::FindFortTarget(kZero, kForward), inArc);
}

TEST_F(Register, LeavesOutTheShipsOfNetworkPlayers) {
  Launch(eParty::netPlayer2);
  Ship* computers = Launch(eParty::spain, {100, 0, 0});
  EXPECT_EQ(ShipsManager::GetAllNonNetPlayerShips(), ShipsManager::Ships{computers});
}
