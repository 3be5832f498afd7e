/*
 * Follows a job from the day's offer to its pay or its loss. OfferOn generates straight into
 * Player::job, and the fleet is then moved and Check asked what the captain is told, where an
 * empty string means that nothing has been decided. The cargo test goes through the sea scene and
 * its message boxes instead. The kind of job depends on the day, so tests pick a kind by its day
 * number.
 */
#include "MissionTest.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/Manifest.h"
#include "world/map/Map.h"

namespace {

class JobTest : public MissionTest {
protected:
  // The base constructor has already arrived once. Arriving again lets the town start with the
  // skills, level and empty purse set here.
  JobTest() {
    Player::upgrade.Add(eSkill::ferryman);
    Player::upgrade.Add(eSkill::smuggler);
    Player::level = 6;
    Player::maxMap = 5;
    Player::SetGold(0);
    Arrive(kTown);
  }

  eJob OfferOn(int day) {
    MoveFleetTo(kTown);
    // Both days move together, so a leap in the calendar does not look like a long time without
    // payment.
    Player::day = Player::lastPaymentDay = day;
    job.Generate();
    return job.type;
  }

  Job& job = Player::job;
};

TEST_F(JobTest, OffersGoRoundAndReadAsSentences) {
  using enum eJob;
  Player::homeParty = eParty::spain;
  int day = 0;
  for (eJob kind : {passenger, smuggle, escort, cure, cargo, captureShip, attackTown, protectTown}) {
    EXPECT_EQ(OfferOn(day++), kind);
    // These are the beginnings of text keys and placeholders, which show through when a
    // translation or a value is not filled in.
    for (const char* leftover : {"tJob", "tMission", "Trip", "{"}) {
      EXPECT_FALSE(Str::Contains(job.GetText() + job.GetLocationText(), leftover)) << job.GetText();
    }
  }
  Player::homeParty = eParty::freelancer;
  EXPECT_EQ(OfferOn(6), passenger);
  EXPECT_EQ(OfferOn(3), cure);
  // Without a home nation the round fits six kinds, so day 9 would fall on cure like day 3. It has
  // just been offered, and a passenger takes its place.
  EXPECT_EQ(OfferOn(9), passenger);
}

TEST_F(JobTest, PirateToCaptureLiesNearThePortWhateverTheLastJobWas) {
  job.area = 190;
  // The same number must come out again after the offer, which shows that generating one leaves
  // the shared random sequence where it was.
  const int nextDraw = int(Random::State().Next() >> 1);
  ASSERT_EQ(OfferOn(5), eJob::captureShip);
  EXPECT_LE(Map::GetDistanceInMiles(kTown, job.area), 160);
  EXPECT_EQ(int(Random::State().Next() >> 1), nextDraw);
}

TEST_F(JobTest, OfferStaysTheSameAllDayAndIsNoJobUntilItIsTaken) {
  Player::day = 3;
  EXPECT_EQ(Job::TodaysOffer().type, eJob::cure);
  EXPECT_EQ(Job::TodaysOffer().type, eJob::cure);
  EXPECT_FALSE(job.Has());
  job.Take(Job::TodaysOffer());
  // The offer moves on with the day, but the job already taken stays as it was.
  Player::day = 4;
  EXPECT_EQ(Job::TodaysOffer().type, eJob::cargo);
  EXPECT_EQ(job.type, eJob::cure);
}

TEST_F(JobTest, TripsArePaidAtTheirPortAndLostInAnother) {
  for (int day : {0, 2, 3}) {
    Player::SetGold(0);
    OfferOn(day);
    // Neither lingering in the home port nor a stop at sea may pay the job or lose it.
    for (int onTheWay : {kTown, kSpot}) {
      MoveFleetTo(onTheWay);
      EXPECT_EQ(job.Check(), "");
    }
    MoveFleetTo(job.area);
    EXPECT_NE(job.Check(), "");
    EXPECT_EQ(Player::GetGold(), job.price);
  }
  OfferOn(4);  // Nobody is fetched to a sick man twice running.
  ASSERT_EQ(OfferOn(3), eJob::cure);
  // A trip of 160 miles pays 50 + 5 * 10 = 100.
  EXPECT_EQ(job.price, 50 + 5 * (Map::GetDistanceInMiles(kTown, job.area) / 16));
  Player::homeParty = eParty::spain;
  Player::SetGold(0);
  for (int day = 0; day < 8; ++day) {
    OfferOn(day);
    // The offer already sits in Player::job, so a copy is taken rather than handing the job to
    // itself.
    job.Take(Job(job));
    // Whichever of the two is the destination, the other is a wrong port.
    MoveFleetTo(job.area == 190 ? 191 : 190);
    EXPECT_NE(job.Check(), "") << day;
    EXPECT_FALSE(job.Has());
  }
  EXPECT_EQ(Player::GetGold(), 0);
}

TEST_F(JobTest, AStrandedMerchantCanCostHimANationsPorts) {
  ASSERT_EQ(OfferOn(2), eJob::escort);
  job.party = eParty::french;
  Player::reputation[size_t(eParty::french)] = 21;
  MoveFleetTo(job.area == 190 ? 191 : 190);
  EXPECT_TRUE(Str::Contains(job.Check(), "Every French port is closed"));
}

TEST_F(JobTest, APirateWaitsForWhoeverIsWaylaidFleesOrRepairsButNotForOneWhoGoesElsewhere) {
  struct Voyage {
    int area;
    bool openWorld, fromPort, attack;
    bool missed;
  };
  for (const auto& [area, openWorld, fromPort, attack, missed] : {Voyage{kSpot, false, false, false, false},
                                                                  {kSpot, true, false, false, false},
                                                                  {kTown, false, false, false, false},
                                                                  {kTown, true, true, false, true},
                                                                  {0, false, false, false, true},
                                                                  {190, false, false, false, true},
                                                                  {190, false, false, true, true}}) {
    // The row before may have left these set, and they would colour the new offer.
    Player::openWorld = Player::attackTown = false;
    ASSERT_EQ(OfferOn(5), eJob::captureShip);
    job.Take(Job(job));
    Player::maxBaseArea = 0;
    MoveFleetTo(area);
    Player::openWorld = openWorld;
    Player::openWorldFromPort = fromPort;
    Player::attackTown = attack;
    EXPECT_EQ(job.Check() != "", missed) << area << openWorld;
    EXPECT_EQ(job.Has(), !missed);
  }
}

TEST_F(JobTest, CargoIsPaidByTheUnitOnArrival) {
  ASSERT_EQ(OfferOn(4), eJob::cargo);
  // The hold is filled after the offer because only then is the kind of cargo known.
  Player::GetShipsManifestsInArea(kTown).at(0)->hold->SetHold(job.cargo, 3);
  Arrive(job.area);
  EXPECT_TRUE(Acknowledge("tJobCargoDelivered"));
  const int pay = 3 * job.price;
  EXPECT_EQ(Player::GetGold(), pay);
  ASSERT_TRUE(Player::Load()) << "It is kept though the game should die.";
  EXPECT_EQ(Player::GetGold(), pay);

  // The hold is not filled this time, so arriving at the right port must bring the other message.
  OfferOn(4);
  Arrive(job.area);
  EXPECT_TRUE(Acknowledge("tJobCargoNoCargo"));
}

}  // namespace
