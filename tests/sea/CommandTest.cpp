/*
 * Apart from one plain geometry check, the tests here play the sea scene from the captain's side:
 * they press keys, click, touch or call the command object, let game time pass, and then read
 * ships, guns, sails and on-screen text. FleetCommand and Helm are two names for the SeaTest
 * fixture, so both suites share its helpers. PutToSea sets up the fleet, with an optional callback
 * that edits the manifests, and LaunchStranger adds another ship. Effects that take time are given
 * it through RunFrames, RunSeconds or RunUntil before they are checked. Steps within a test build
 * on one another, so their order matters.
 */
#include "SeaTest.h"
#include "engine/core/TimeControl.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "frame/platform/Platform.h"
#include "frame/time/TimeManager.h"
#include "sea/hud/Radar_on_sea.h"
#include "sea/hud/Ship_HP_bar.h"
#include "sea/hud/koloSterowe.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/ai/ShipAI.h"
#include "ships/eAI.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/ShipData.h"
#include "state/fleet/eShipType.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/keyboard/Window_KeyboardCustomization.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "world/weather/Weather.h"

namespace {

using FleetCommand = SeaTest;
using Helm = SeaTest;

// The fleet list is copied before anything sinks, so fleet[2] still names the third ship after the
// live list has shrunk to two.
TEST_F(FleetCommand, HandsOverToTheNextShipWhenTheControlledOneIsLost) {
  PutToSea(3);
  const auto fleet = ShipControl::GetShips();
  Press(Key::Q);
  ASSERT_EQ(ShipControl::GetShip(), fleet[1]);

  fleet[1]->Sink();
  EXPECT_EQ(ShipControl::GetShip(), fleet[2]);
  EXPECT_EQ(ShipControl::GetShips().size(), 2u);
  // The survivors are the old ships 0 and 2, so position 1 must now mean the old third ship. An
  // index kept from before the loss would point past the end or at the wrong ship.
  Command().ChangeShip(1);
  EXPECT_EQ(ShipControl::GetShip(), fleet[2]) << "the index is stale after a removal";
}

// Guns are manned and the spyglass is up when the last ship goes, so both have to be put away with
// no ship left to ask. The second half proves that command recovers once a new ship arrives.
TEST_F(FleetCommand, OutlivesItsLastShip) {
  PutToSea();
  Press(Key::Space);
  Press(Key::F);
  ASSERT_TRUE(ShipControl::ZoomIsOn());
  Flagship().Remove();
  RunSeconds(2);
  EXPECT_FALSE(ShipControl::HasShips() || ShipControl::ZoomIsOn());
  EXPECT_EQ(Command().deadAngleMaterial->GetColor("_TintColor").a, 0) << "no lines left on the water";

  const ManifestPtr papers = Player::AddShip(kKetch);
  // This ship is spawned straight from her manifest, not through PutToSea, so the ship list is
  // refreshed before guns mode is ordered. The range line showing again means that command has
  // found her.
  papers->SpawnShip(kZero, 0);
  RunFrames(3);
  ShipControl::UpdateShips();
  Command().SetShipMode(eShipMode::guns);
  RunFrames(2);
  EXPECT_TRUE(Command().rangeR->IsActive());
}

// The default word looks for the notice about consorts without orders, and "holes" for the one
// about damage. Five seconds pass before the text is read, so a call sees what still stands then
// and not a passing line.
TEST_F(FleetCommand, SaysWhenConsortsHaveNoOrdersOrAreNotFitForThem) {
  const auto isSaid = [this](std::string_view word = "hove") {
    RunSeconds(5);
    return Shows("Message/Text") && Str::Contains(TextOf("Message/Text"), word);
  };
  PutToSea(2);
  EXPECT_TRUE(isSaid());
  // Integer division leaves half the hull, for example 101 becomes 50. The callback runs for the
  // flagship's manifest as well as the consort's.
  const auto halfHoled = [](Manifest& papers) { papers.hull /= 2; };
  PutToSea(2, halfHoled);
  EXPECT_TRUE(isSaid());
  for (const std::string_view order : {"Follow", "Attack"}) {
    Click("OrdersButton");
    RunFrames(3);
    Click(fmt::format("AllOrders/{}", order));
    Click("OrdersWindow/Close");
    // The same damaged ships get both orders. Follow must bring no word of holes, Attack must, so
    // damage matters just where a fight is ordered.
    EXPECT_EQ(isSaid("holes"), order == "Attack") << order;
  }
  // Here the attack order is already in the papers when the ships put to sea, so the warning has
  // to come without a click in the orders window.
  PutToSea(3, [&](Manifest& papers) {
    halfHoled(papers);
    papers.aiType = eAI::attack;
  });
  EXPECT_TRUE(isSaid("holes"));
  PutToSea();
  for (const ManifestPtr& papers : Player::GetShipsManifestsInArea(Player::area)) papers->aiType = eAI::follow;
  EXPECT_FALSE(isSaid());
}

TEST_F(FleetCommand, NamesInOneLineWhoAttacksWithoutShot) {
  int ships = 0;
  // The callback runs once per manifest, and the counter tells them apart. Ship 1 keeps her hold,
  // 2 and 3 are left with nothing, and 4 gets ten balls. Counted from zero, indices 1 and 2 are
  // therefore the ones to be named.
  PutToSea(4, [&](Manifest& papers) {
    if (++ships == 1) return;
    papers.hold->Clear();
    if (ships == 4) papers.hold->Add(eCargo::ball, 10);  // One load.
  });
  const auto isNamed = [&](int ship) {
    return Shows("Message/Text") && Str::Contains(TextOf("Message/Text"), "No shot") &&
           Str::Contains(TextOf("Message/Text"), ShipControl::GetShips()[size_t(ship)]->manifest->myName);
  };
  const auto order = [](eAI orders) {
    for (const Ship* ship : ShipControl::GetShips()) ship->aiShip->SetBehaviour(orders);
  };
  // Following without shot is no cause for complaint. The same empty holds are reported within two
  // frames once the order is to attack.
  order(eAI::follow);
  RunSeconds(4);
  EXPECT_FALSE(isNamed(1));
  order(eAI::attack);
  RunFrames(2);
  EXPECT_TRUE(isNamed(1) && isNamed(2) && !isNamed(0) && !isNamed(3));
  RunSeconds(15);
  EXPECT_FALSE(isNamed(1));
  // The enemy gives ship 3 something to spend her single load on. She was not named before, so her
  // name can appear only after she has run dry, for which 120 seconds are allowed.
  LaunchStranger(eParty::spain, {150, 0, -240});
  EXPECT_TRUE(RunUntil([&] { return isNamed(3); }, 120)) << "she runs out in the fight";
  // Escape ends the need for shot, so the notice must go within two frames and not wait for its
  // time to run out.
  order(eAI::escape);
  RunFrames(2);
  EXPECT_FALSE(isNamed(3));
}

// A crew hit of 100000 is far beyond any crew, so she strikes at once. Her manifest stays in the
// player's list with area 0, yet ShipControl must hold no ship: being in an area with a base does
// not keep her under command.
TEST_F(FleetCommand, AShipThatStrikesOffTheBaseThatWouldSalvageHerIsLostAllTheSame) {
  constexpr int kBoughtWithMoney = 1286;
  Player::area = 0;
  PutToSea(1, [](Manifest& papers) { papers.typeID = kBoughtWithMoney; });
  Player::openWorld = true;
  Flagship().HitCrew(1e5, false, eParty::spain);
  EXPECT_EQ(Player::manifest[0]->area, 0);
  EXPECT_FALSE(ShipControl::HasShips());
}

// Both consorts are ordered to follow and then moved 900 to the side. Their names are gathered in
// fleet order, because the single message must list them in that order, separated by commas.
TEST_F(FleetCommand, NamesInOneLineWhoFallsAstern) {
  PutToSea(3);
  Player::openWorld = true;
  std::vector<std::string> names;
  for (const Ship* ship : ShipControl::GetShips()) {
    if (ship == &Flagship()) continue;
    ship->aiShip->SetBehaviour(eAI::follow);
    ship->object->Move(kRight * 900.0f);
    names.push_back(ship->manifest->myName);
  }
  RunSeconds(4);
  // Splitting into words and joining with single spaces removes line breaks from the shown text,
  // so the comparison does not depend on where the message wraps.
  EXPECT_EQ(Str::Join(Str::Words(TextOf("Message/Text")), " "),
            Trl::GetFormat("tShipFallsAstern_several", Str::Join(names, ", ")));
}

TEST_F(FleetCommand, CallsNobodyOffOnceTheShootingIsOver) {
  PutToSea(2);
  Ship* enemy = LaunchStranger(eParty::spain, {150, 0, 0});
  RunFrames(2);
  const auto isSaid = [this] {
    RunFrames(2);
    return Shows("Message/Text") && Str::Contains(TextOf("Message/Text"), "holed");
  };
  Ship& consort = *ShipControl::GetShips()[1];
  // The damage is worked out from her own full hull, so she is half holed whatever type of ship
  // the fleet was given.
  consort.HitHull(float(consort.manifest->hull) / 2, eParty::spain, false);
  EXPECT_TRUE(isSaid());
  // The consort is as damaged as before, and the enemy's surrender is the one thing that changes.
  // The warning must therefore depend on there being a fight and not on the hull alone.
  enemy->HoistWhiteFlag();
  EXPECT_FALSE(isSaid());
}

TEST_F(FleetCommand, OffersAPictureOnlyInHisOwnPause) {
  PutToSea();
  // Reads the collider and not the visibility, since it is the collider that lets the button take
  // a click. The short wait gives the button time to react, even while the game is paused.
  const auto isOffered = [this] {
    RunSeconds(0.3f);
    return Part("PhotoButton").Require<BoxCollider>().IsEnabled();
  };
  {
    // The hold lasts as long as this variable, so the closing brace ends it. Without the inner
    // block it would still be in force when the player's own pause is tried below.
    const Time::Hold box;
    EXPECT_FALSE(isOffered()) << "it would come and go behind every message box";
  }
  Time::SetScale(0);
  EXPECT_TRUE(isOffered());
}

TEST_F(FleetCommand, ConsortsKeepClearOfTheShipThatHeSteers) {
  PutToSea(2);
  Ship& own = Flagship();
  Ship& consort = *ShipControl::GetShips()[1];
  // Both ships are placed relative to the wind, so the own ship runs straight before it. The
  // second vector lies square to that course and points to the side where the enemy waits.
  const Vec3 course = Weather::windDir, across = Cross(kUp, course);
  const Ship* enemy = LaunchStranger(eParty::spain, across * 600.0f + course * 250.0f);
  enemy->aiShip->SetBehaviour(eAI::stay);
  // Three starts put the consort's crossing point at different distances ahead of the own ship, so
  // that avoiding her cannot succeed by lucky timing in one case.
  for (const float ahead : {40.0f, 70.0f, 100.0f}) {
    const auto place = [&](Ship& ship, Vec3 position, Vec3 heading) {
      ship.object->SetPosition(position);
      ship.object->SetRotation(LookRotation(heading));
      ship.FullSail();
    };
    place(own, kZero, course);
    // She starts 70 to the side away from the enemy and heads across, so her way to him cuts the
    // own ship's track. With 40 ahead the two begin about 81 apart, the root of 40² + 70².
    place(consort, course * ahead - across * 70.0f, across);
    consort.aiShip->SetBehaviour(eAI::attack);
    float nearest = 1000;
    // Eighty looks of half a second cover 40 seconds. The smallest distance is kept, since a
    // collision in between would not show in the final positions.
    for (int look = 0; look < 80; ++look) {
      RunSeconds(0.5f);
      nearest = std::min(nearest, Distance(own.object->Position(), consort.object->Position()));
    }
    // The limit is the own ship's size along z, measured from centre to centre, so it grows with
    // the ship that is steered.
    EXPECT_GT(nearest, own.sizeV.z) << ahead;
  }
}

// The consort is first given 12 seconds under the follow order and then set down 14 to the right
// of the flagship. Being in place already, she must lose her way within five seconds and not sail
// on past.
TEST_F(FleetCommand, AConsortWhoFollowsWaitsForHimAlongside) {
  PutToSea(2);
  Ship& consort = *ShipControl::GetShips()[1];
  consort.aiShip->SetBehaviour(eAI::follow);
  RunSeconds(12);
  consort.object->SetPosition(Flagship().object->Position() + Flagship().object->Right() * 14.0f);
  RunSeconds(5);
  EXPECT_LT(consort.currentSpeed, 1);
}

// The prize lies broadside across the course, 60 ahead, and the own ship runs into her before the
// wind. After 40 seconds under full sail she must still be within 40, so contact has to hold her
// there.
TEST_F(FleetCommand, WhoeverRunsIntoAPrizeUnderSailStaysBesideHerUntilHeSteersAway) {
  PutToSea();
  Ship& own = Flagship();
  own.object->SetRotation(LookRotation(Weather::windDir));
  Ship* prize = LaunchStranger(eParty::spain, own.object->Position() + own.object->Forward() * 60.0f);
  prize->object->SetRotation(LookRotation(own.object->Right()));
  prize->HoistWhiteFlag();
  own.FullSail();
  const auto distance = [&] { return Distance(own.object->Position(), prize->object->Position()); };
  RunSeconds(40);
  EXPECT_LT(distance(), 40);

  const double letGo = Time::Now() + 8;
  // The predicate also does the steering: RunUntil calls it again and again, so the rudder is set
  // anew throughout the eight seconds and cannot drift back to the middle.
  const auto steer = [&] {
    own.SetStern(38);
    return Time::Now() > letGo;
  };
  EXPECT_TRUE(RunUntil(steer));
  // Eight seconds of steady helm break the contact, and these 15 more let her draw clear. More
  // than 60 is beyond the distance at which she first sighted the prize.
  RunSeconds(15);
  EXPECT_GT(distance(), 60);
}

// The counterpart to the prize test: the helm is held for one second instead of eight, which must
// not be enough to slide her off.
TEST_F(FleetCommand, ATouchOfTheHelmDoesNotCarryHimOffACrate) {
  PutToSea();
  Ship& own = Flagship();
  own.object->SetRotation(LookRotation(Weather::windDir));
  const ManifestPtr crate = Manifest::NewShip(ShipData::GetIDByType(eShipType::cargo));
  crate->SpawnShip(own.object->Position() + own.object->Forward() * 60.0f, 0);
  crate->ship->object->SetRotation(LookRotation(own.object->Right()));
  crate->ship->HoistWhiteFlag();
  own.FullSail();
  RunSeconds(20);

  // The sideways axis is fixed before the helm is touched. Taking it again afterwards would turn
  // it with the ship and mix her change of heading into the measured offset.
  const Vec3 abeam = own.object->Right();
  // The dot product keeps just the part of the offset along that axis, so pressing forward against
  // the crate does not count as slipping sideways.
  const float touching = Dot(own.object->Position() - crate->ship->object->Position(), abeam);
  const double letGo = Time::Now() + 1;
  const auto steer = [&] {
    own.SetStern(38);
    return Time::Now() > letGo;
  };
  EXPECT_TRUE(RunUntil(steer));
  EXPECT_NEAR(Dot(own.object->Position() - crate->ship->object->Position(), abeam), touching, 1);
}

// Threefold speed survives a hit, fivefold does not. The speed is set again for each ship in the
// loop, because the hit before has already brought it down to 1, and a consort's hit must count
// like the flagship's.
TEST_F(FleetCommand, AHitOnAnyOfHisShipsEndsTheHasteOfALongPassage) {
  PutToSea(2);
  Time::SetScale(TimeManager::x3speed);
  Flagship().Hit(3, hpType::hull, eParty::spain);
  EXPECT_EQ(Time::ChosenScale(), TimeManager::x3speed);
  for (Ship* ship : ShipControl::GetShips()) {
    Time::SetScale(TimeManager::x5speed);
    ship->Hit(3, hpType::hull, eParty::spain);
    EXPECT_EQ(Time::ChosenScale(), 1);
  }
  RunFrames();
  EXPECT_TRUE(Str::Contains(TextOf("Message/Text"), "We are under fire!"));
}

TEST_F(FleetCommand, AConsortWhoDrawsAwayFromHimTurnsForTheEnemyAtOnce) {
  PutToSea(2);
  Ship& consort = *ShipControl::GetShips()[1];
  // The cross product is taken in this order to point to the left of the course; swapping the two
  // would put the enemy on the other side and turn the expected rudder sign round.
  const Vec3 course = Weather::windDir, toPort = Cross(course, kUp);
  LaunchStranger(eParty::spain, toPort * 300.0f)->aiShip->SetBehaviour(eAI::stay);
  consort.aiShip->SetBehaviour(eAI::attack);
  // The ships are placed only after she has picked a target. Otherwise the second allowed below
  // might pass while she is still looking for one.
  ASSERT_TRUE(RunUntil([&] { return bool(consort.aiShip->target); }, 20));
  Flagship().object->SetPosition(kZero);
  // She is 25 ahead on the same course and so already drawing away. Her rudder starts in the
  // middle, and a negative value, the same sign that the A key gives, shows a turn to the left
  // towards the enemy.
  consort.object->SetPosition(course * 25.0f);
  consort.object->SetRotation(LookRotation(course));
  consort.stern = 0;
  RunSeconds(1);
  EXPECT_LT(consort.stern, 0);
}

// W toggles the front sails and S the back ones. From bare masts the four presses give front,
// full, back and none, so neither key disturbs what the other has set.
TEST_F(FleetCommand, SailKeysWorkTheirSailsIndependently) {
  using enum eSailState;
  PutToSea();
  for (auto [key, state] : {std::pair{Key::W, front}, {Key::S, full}, {Key::W, back}, {Key::S, none}}) {
    Press(key);
    EXPECT_EQ(Flagship().sailState, state);
  }
  // The callback is called directly with pairs of values. The pair 0.2 and 0.3 must leave the
  // sails furled, while 0.1 and 0.2 sets them all.
  Command().OnSailSpeedChangedCallback(nullptr, 0.2f, 0.3f);
  EXPECT_EQ(Flagship().sailState, none);
  Command().OnSailSpeedChangedCallback(nullptr, 0.1f, 0.2f);
  EXPECT_EQ(Flagship().sailState, full);
}

// Upwards the sails are set first and the guns left second; downwards the guns are manned first
// and the sails furled second. One step changes one thing at most, the top end stays put, and a
// ship with front sails alone in guns mode is not changed by a step down.
TEST_F(FleetCommand, RockerStepsBetweenReloadingFightingAndSailing) {
  using enum eShipMode;
  using enum eSailState;
  struct Case {
    eShipMode mode;
    eSailState sails;
    int step;
    eShipMode thenMode;
    eSailState thenSails;
  };
  PutToSea();
  for (const Case& c : {Case{guns, none, 1, guns, full},
                        {guns, full, 1, sail, full},
                        {sail, full, 1, sail, full},
                        {sail, full, -1, guns, full},
                        {guns, full, -1, guns, none},
                        {guns, front, -1, guns, front}}) {
    // Mode and sails are written directly, so a row starts from its own state and does not depend
    // on how the row before it ended.
    Flagship().mode = c.mode;
    Flagship().sailState = c.sails;
    Command().ChangeShipMode(c.step);
    EXPECT_EQ(Flagship().mode, c.thenMode);
    EXPECT_EQ(Flagship().sailState, c.thenSails);
    EXPECT_EQ(Shows("FirePanel"), c.thenMode == guns);
  }
}

// The 20 seconds let the guns load before the balls are counted. The first Space must cost no
// shot; the count is compared again after the second one.
TEST_F(FleetCommand, FirstKeyOpensThePortsAndTheNextFires) {
  PutToSea();
  RunSeconds(20);
  const int shot = Flagship().GetCargoCount(eCargo::ball);
  Press(Key::Space);
  EXPECT_EQ(Flagship().GetCargoCount(eCargo::ball), shot);
  Press(Key::X);
  Press(Key::C);
  EXPECT_EQ(ShipControl::GetBatteryDir(), batteryDirection::left) << "a ketch has no chasers to change to";

  // The gun count is taken from the battery in use and also expected on the other side. One ball
  // per gun leaves the hold for the reload: with 40 balls and 5 guns the label would read 35.
  const int guns = Command().battery->cannonsCount;
  Press(Key::Space);
  RunSeconds(0.6f);
  EXPECT_EQ(TextOf("Ammo/Ball/Count"), std::to_string(shot - guns));
  // The dots stand for a battery that is reloading. The side that did not fire still shows its
  // number of guns.
  EXPECT_EQ(TextOf("BatteryLabels/left"), "...");
  EXPECT_EQ(TextOf("BatteryLabels/right"), std::to_string(guns));
}

TEST_F(FleetCommand, LabelShowsHowLongAReloadTakes) {
  PutToSea();
  for (Key key : {Key::W, Key::S, Key::Space}) Press(key);
  RunSeconds(12);
  // The first press fires and the second changes to double shot, which takes longer to load. The
  // label is read 0.2 seconds before the stated time and 0.6 after it, for instance at 9.8 and
  // 10.6 seconds.
  for (auto [key, seconds] : {std::pair{Key::Space, 10.0f}, {Key::Alpha5, 14.3f}}) {
    Press(key);
    RunSeconds(seconds - 0.2f);
    EXPECT_EQ(TextOf("BatteryLabels/right"), "...");
    RunSeconds(0.8f);
    EXPECT_NE(TextOf("BatteryLabels/right"), "...");
  }
}

// Clearing the guns in the papers before she puts to sea leaves nothing to man, so Space must keep
// her in sail mode with the button still on offer.
TEST_F(FleetCommand, ShipWithoutGunsStandsDown) {
  PutToSea(1, [](Manifest& papers) { papers.guns = {}; });
  Press(Key::Space);
  EXPECT_EQ(Flagship().mode, eShipMode::sail);
  EXPECT_TRUE(Shows("ManGuns"));
  EXPECT_FALSE(Shows("FirePanel"));
}

// The z scale of the line carries the range: 140 with the first shot, 50 with double shot and 130
// with the next kind. The second icon belongs to double shot and must go when it does.
TEST_F(FleetCommand, DoubleShotShortensTheRangeLines) {
  PutToSea();
  Press(Key::Space);
  EXPECT_EQ(Command().rangeR->LocalScale().z, 140);
  Press(Key::Alpha5);
  EXPECT_EQ(Command().rangeR->LocalScale().z, 50);
  EXPECT_TRUE(Command().rangeIcon2->IsActive());
  Press(Key::Alpha2);
  EXPECT_EQ(Command().rangeR->LocalScale().z, 130);
  EXPECT_FALSE(Command().rangeIcon2->IsActive());
}

// One ship lies 60 to the right and merely changes her party, so position and range stay the same
// and the flag alone decides. The left side has no target and must hold its fire throughout.
TEST_F(FleetCommand, AutomaticFireSparesFriendsPrizesAndWrecks) {
  PutToSea();
  Player::homeParty = eParty::british;
  Press(Key::Space);
  Ship* abeam = LaunchStranger(eParty::spain, {60, 0, 0});
  RunFrames(4);
  for (auto [party, target] : {std::pair{eParty::spain, true},
                               {eParty::whiteFlag, false},
                               {eParty::british, false},
                               {eParty::player, false}}) {
    abeam->party = party;
    EXPECT_EQ(Command().CastFire(batteryDirection::right), target) << EnumName(party);
    EXPECT_FALSE(Command().CastFire(batteryDirection::left));
  }
  abeam->party = eParty::spain;
  // She is made an enemy again first, so that the empty hull is the sole reason left for not
  // firing.
  abeam->manifest->hullLeft = 0;
  EXPECT_FALSE(Command().CastFire(batteryDirection::right));
}

// Of two barrels, the first press throws one and the second falls within the same second and is
// ignored, leaving 1. After a second the third press throws the last, and both the count and the
// direction mark disappear.
TEST_F(FleetCommand, ThrowsOnceASecond) {
  Player::upgrade.Add(eSkill::barrel1);
  PutToSea(1, [](Manifest& papers) { papers.hold->Add(eCargo::barrelTrap, 2); });
  Press(Key::B);
  Press(Key::B);
  EXPECT_EQ(TextOf("Stores/Barrel/Count"), "1");
  RunSeconds(1);
  Press(Key::B);
  EXPECT_FALSE(Shows("Stores/Barrel/Count"));
  EXPECT_FALSE(Shows("ThrowDirection"));
}

TEST_F(FleetCommand, VideoRewardRearmsEveryEmptyBattery) {
  // Adding a negative amount takes the balls out of the hold. Ordering ball on both sides
  // afterwards then leaves the batteries with nothing to load.
  PutToSea(1, [](Manifest& papers) { papers.hold->Add(eCargo::ball, -40); });
  Press(Key::Space);
  for (auto side : {batteryDirection::left, batteryDirection::right}) Flagship().SetAmmo(side, eCargo::ball);
  ASSERT_TRUE(Command().battery->noAmmo);
  Command().freeEmergencyAmmoForVideoCurrCount = 20;
  // The first call reports a video that was not completed and must change nothing. The second
  // rearms the side in use and the one on the left as well.
  Command().RewardVideoAdFinishedCallback(false, {}, 0, 0);
  EXPECT_TRUE(Command().battery->noAmmo);
  Command().RewardVideoAdFinishedCallback(true, {}, 0, 0);
  EXPECT_FALSE(Command().battery->noAmmo);
  EXPECT_FALSE(Flagship().GetBattery(batteryDirection::left)->noAmmo);
}

// A different shot has to be drawn and loaded afresh, so the guns are not ready and a message says
// so. The same key pressed again must leave them ready. Double shot and single ball count as
// different here.
TEST_F(FleetCommand, OnlyAnotherShotDrawsTheGuns) {
  PutToSea();
  Press(Key::Space);
  for (const Key shot : {Key::Alpha5, Key::Alpha4}) {
    ASSERT_TRUE(RunUntil([&] { return Command().battery->Ready(); }, 200));
    Press(shot);
    EXPECT_FALSE(Command().battery->Ready());
    EXPECT_EQ(TextOf("Message/Text"), Trl::Get("tShotChanged"));
    ASSERT_TRUE(RunUntil([&] { return Command().battery->Ready(); }, 200));
    Press(shot);
    EXPECT_TRUE(Command().battery->Ready());
  }
  // Whoever goes from double shot to chain finds his next round shot loaded singly.
  Press(Key::Alpha5);
  Press(Key::Alpha1);
  Command().ship->SetAmmo(Command().batteryDir, eCargo::ball);
  EXPECT_FALSE(Command().battery->IsDouble());
}

// In the table a count of 0 can still be enough, because what the guns hold counts as aboard. One
// ball in the hold will do for a single load but not for a double one, and a refusal leaves the
// old load in place.
TEST_F(FleetCommand, GunsStayLoadedWhenNoneOfTheOtherShotIsAboard) {
  using enum eCargo;
  const struct {
    const char* what;
    int balls, chains;  // Left in the hold, beside what the guns have loaded.
    eCargo loaded;
    Key key;
    eCargo after;
    bool refused;
  } cases[] = {{"no bombs", 5, 5, ball, Key::Alpha1, ball, true},
               {"no chain", 5, 0, ball, Key::Alpha2, ball, true},
               {"one ball is no double shot", 1, 5, chainball, Key::Alpha5, chainball, true},
               {"what the guns hold is aboard", 0, 5, ball, Key::Alpha4, ball, false},
               {"and makes a double shot", 0, 5, ball, Key::Alpha5, ball, false},
               {"a single ball", 1, 5, chainball, Key::Alpha4, ball, false}};
  PutToSea();
  Press(Key::Space);
  CargoHold& hold = *Flagship().manifest->hold;
  hold.SetHold(explball, 0);
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    // The hold is filled first so that the guns can take the load named in the row. Setting the
    // row's own counts before that would leave them short, and loading would alter the counts.
    for (const eCargo shot : {ball, chainball}) hold.SetHold(shot, 40);
    Flagship().SetAmmoAll(int(c.loaded));
    hold.SetHold(ball, c.balls);
    hold.SetHold(chainball, c.chains);
    RunSeconds(4);  // The last answer has gone.
    ASSERT_TRUE(RunUntil([&] { return Command().battery->Ready(); }, 200));
    Press(c.key);
    EXPECT_EQ(Command().battery->ammoType, c.after);
    // Whether the order was refused or taken, the guns must not end up empty.
    EXPECT_GT(Command().battery->GetCannonsCount(), 0);
    EXPECT_EQ(Shows("Message/Text") && Str::Contains(TextOf("Message/Text"), "None of that shot"), c.refused);
  }
}

// Ball is refused in all three rows, since there is none aboard. The shells go back to the hold
// just when a mortar is fitted and has none left: with 5 loaded, 0 becomes 5, while 1 stays 1.
TEST_F(FleetCommand, TheGunsGiveTheMortarItsLastShellsBack) {
  const struct {
    const char* what;
    bool hasMortar;
    int shells;  // Left in the hold, beside what the guns have loaded.
    bool given;
  } cases[] = {{"no mortar", false, 0, false}, {"some for the mortar", true, 1, false}, {"none", true, 0, true}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    PutToSea(1, [&](Manifest& papers) {
      if (c.hasMortar) papers.upgrade.Add(eUpgrade::mortar1);
      // With shells as the sole cargo the guns can load nothing else, so the load count below is a
      // count of shells.
      papers.hold->Clear();
      papers.hold->Add(eCargo::explball, 40);
    });
    Press(Key::Space);
    CargoHold& hold = *Flagship().manifest->hold;
    const int loaded = Command().battery->GetCannonsCount();
    ASSERT_GT(loaded, 0);
    hold.SetHold(eCargo::explball, c.shells);
    Press(Key::Alpha4);
    EXPECT_EQ(hold.GetCount(eCargo::explball), c.shells + (c.given ? loaded : 0));
    EXPECT_TRUE(Str::Contains(TextOf("Message/Text"), "None of that shot"));
  }
}

TEST_F(FleetCommand, EmptyGunsTakeTheShotThatHasComeBackAboard) {
  PutToSea();
  Press(Key::Space);
  CargoHold& hold = *Flagship().manifest->hold;
  // The guns keep the load they took before the hold was emptied. They must become ready and fire
  // it off before they are truly out of shot.
  for (int kind = 0; kind < 4; ++kind) hold.SetHold(eCargo(kind), 0);
  ASSERT_TRUE(RunUntil([&] { return Command().battery->Ready(); }, 200));
  Press(Key::Space);
  ASSERT_TRUE(Command().battery->NoAmmo());
  hold.SetHold(eCargo::ball, 8);
  // Guns that ran dry do not have to be empty for good: choosing ball once eight are back in the
  // hold must load them.
  Press(Key::Alpha4);
  EXPECT_FALSE(Command().battery->NoAmmo());
}

TEST_F(FleetCommand, ShotOrderedForTheFleetShowsAtTheGuns) {
  PutToSea(2);
  Press(Key::Space);
  for (const std::string_view orders : {"AllShots", "Line0/Shots"}) {
    // A pass starts from the same other shot, so that the second way of giving the order has
    // something to change as well. The button's material and the ball count are noted while that
    // shot is loaded.
    Press(Key::Alpha3);
    const auto grape = Command().ammoButton->SharedMaterial();
    const std::string balls = TextOf("Ammo/Ball/Count");
    Click("OrdersButton");
    RunFrames(3);
    Click(fmt::format("{}/Ball", orders));
    EXPECT_NE(Command().ammoButton->SharedMaterial(), grape) << orders;
    // The number must move too, since balls leave the hold for the guns; a new picture alone would
    // not prove that they were loaded.
    EXPECT_NE(TextOf("Ammo/Ball/Count"), balls) << orders;
    Click("OrdersWindow/Close");
    RunFrames(2);
  }
}

// A battery without cannons also reports that it has no ammunition, yet pressing fire twice must
// not bring up a message about missing shot.
TEST_F(FleetCommand, GunsThatAreGoneDoNotWantForShot) {
  PutToSea();
  Press(Key::Space);
  Command().battery->RemoveAllCannons();
  RunSeconds(20);
  for (int shot = 0; shot < 2; ++shot) Press(Key::Space);
  ASSERT_TRUE(Command().battery->noAmmo);
  EXPECT_FALSE(Shows("Message/Text"));
}

// Space would man the guns if it reached the ship, so the unchanged mode shows that the window
// took it. Closing must also bring back the HUD and normal time.
TEST_F(FleetCommand, OpenWindowTakesTheKeysAndItsOwnKeyClosesIt) {
  PutToSea();
  Press(Key::F1);
  ASSERT_TRUE(Shows("Settings/Keyboard"));
  Press(Key::Space);
  EXPECT_EQ(Flagship().mode, eShipMode::sail);
  Press(Key::F1);
  EXPECT_FALSE(Shows("Settings/Keyboard"));
  EXPECT_TRUE(Shows("HUD"));
  EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(FleetCommand, TheHelpKeyCanBeBoundAtSea) {
  PutToSea();
  Press(Key::F1);
  auto& bindings = *Part("Settings/Keyboard").GetInChildren<Window_KeyboardCustomization>();
  // Two clicks on the row come before the key, which is then taken as the new binding. That is why
  // the next F1 must leave the window open instead of closing it.
  for (int click = 0; click < 2; ++click) bindings.OnClickShortcut(2);
  Press(Key::F1);
  EXPECT_TRUE(Shows("Settings/Keyboard"));
  EXPECT_EQ(KeyboardShortcuts::GetKeyCode(KbdShortcut::ShowShipInfo), Key::F1);
}

// Of the four keys Q alone may have an effect here. The first ship is remembered beforehand,
// because her mode and sails are checked after command has passed to the other one.
TEST_F(FleetCommand, InPortOnlyChangesShipAndLeavesWithoutAWarning) {
  EnterPort();
  PutToSea(2);
  const Ship* first = ShipControl::GetShip();
  for (Key key : {Key::Space, Key::W, Key::F, Key::Q}) Press(key);
  EXPECT_EQ(first->mode, eShipMode::sail);
  EXPECT_EQ(first->sailState, eSailState::none);
  EXPECT_FALSE(ShipControl::ZoomIsOn() || Shows("ManGuns"));
  EXPECT_NE(ShipControl::GetShip(), first);

  RunSeconds(3);
  // No click follows this call, so a confirmation box would keep the scene from changing. The main
  // menu must come up within three frames, with a save left behind.
  Command().ExitGame();
  RunFrames(3);
  EXPECT_EQ(Scene::Name(), "mainmenu");
  EXPECT_TRUE(Player::HaveGameSave());
}

// The orders are called directly and not through keys, so it is the command methods themselves
// that must refuse them while the match has not begun.
TEST_F(FleetCommand, TakesNoOrdersBeforeAMatchStarts) {
  PutToSea();
  PretendMatch(eMultiGameType::eMultiGameTypePvP);
  Command().SetSail(1);
  Command().SetShipMode(eShipMode::guns);
  Command().ChangeShipMode(-1);
  EXPECT_EQ(Flagship().sailState, eSailState::none);
  EXPECT_EQ(Flagship().mode, eShipMode::sail);
}

TEST_F(FleetCommand, SpyglassReportsOnTheShipInView) {
  PutToSea();
  Ship* stranger = LaunchStranger(eParty::spain, {0, 0, 100});
  RunSeconds(0.5f);
  stranger->rank = 2;
  Press(Key::F);
  EXPECT_FALSE(Shows("HUD"));
  // The ship lies 100 units off, and taken as metres that is about 109.4 yards, shown without its
  // fraction.
  for (const char* fact : {"109 yards", "+24%", "+10%"})
    EXPECT_TRUE(Str::Contains(TextOf("SpyglassReport"), fact)) << fact;
  // A large turn of the wheel narrows the view to 3 degrees. Lowering the glass must restore
  // exactly 60, whatever magnification was reached.
  Input::PostWheel(30);
  RunFrames(3);
  EXPECT_FLOAT_EQ(Camera::Main()->fieldOfView, 3);
  Press(Key::F);
  EXPECT_TRUE(Shows("HUD"));
  EXPECT_EQ(Camera::Main()->fieldOfView, 60);
}

// The screen is switched on behind the command's back while the zoom itself is off. Zooming off
// must therefore always hide it and not simply flip its state.
TEST_F(FleetCommand, ZoomOffNeverRaisesTheSpyglass) {
  PutToSea();
  Part("SpyglassScreen").SetActive(true);
  Command().ZoomOff();
  EXPECT_FALSE(ShipControl::ZoomIsOn());
  EXPECT_FALSE(Shows("SpyglassScreen"));
}

TEST_F(FleetCommand, PlatesFollowTheShips) {
  PutToSea();
  Ship* stranger = LaunchStranger(eParty::spain, {0, 0, 150});
  RunFrames(4);
  // Halving the full hull brings one bar to about a half while the other stays at 1. The small
  // tolerance allows for an odd hull losing a fraction in the integer division.
  stranger->manifest->hull /= 2;
  RunSeconds(0.5f);
  const auto& plate = Part("EnemyPlate").Require<Ship_HP_bar>();
  EXPECT_EQ(plate.ship, stranger);
  EXPECT_NEAR(plate.barR->OwnMaterial()->GetFloat("_progress"), 0.5f, 0.02f);
  EXPECT_EQ(plate.barL->OwnMaterial()->GetFloat("_progress"), 1);

  // The plate outlives the ship it showed, so it must drop its bar and bring its other part back
  // without touching a ship that is gone.
  stranger->Remove();
  RunSeconds(0.5f);
  EXPECT_FALSE(plate.barR->object->IsActive());
  EXPECT_TRUE(plate.luneta->object->IsActive());
}

TEST_F(FleetCommand, ThePlateNamesWhomHeCanFightThenBoardThenSeeWhateverHisStance) {
  PutToSea();
  const Object& own = *Flagship().object;
  const Ship* enemy = LaunchStranger(eParty::spain, kZero);
  const Ship* prize = LaunchStranger(eParty::whiteFlag, kZero);
  const auto& plate = Part("EnemyPlate").Require<Ship_HP_bar>();
  for (const eShipMode stance : {eShipMode::sail, eShipMode::guns}) {
    Command().SetShipMode(stance);
    RunSeconds(3);
    // Places the enemy 12 to the right and some way ahead, the prize straight to the left, then
    // gives the plate half a second to choose.
    const auto named = [&](float enemyAhead, float prizeAbeam) {
      enemy->object->SetPosition(own.Position() + own.Right() * 12.0f + own.Forward() * enemyAhead);
      prize->object->SetPosition(own.Position() - own.Right() * prizeAbeam);
      RunSeconds(0.5f);
      return plate.ship.get();
    };
    // An enemy within reach comes first. At 300 ahead he gives way to a prize 40 off, but with the
    // prize at 200 he is named again although he is farther away, so distance alone does not
    // decide.
    EXPECT_EQ(named(0, 20), enemy);
    EXPECT_EQ(named(300, 40), prize);
    EXPECT_EQ(named(300, 200), enemy);
  }
}

// A plain TEST is enough, as the function needs no scene. At 0 degrees the radius equals the first
// half-axis, 60, and at 90 degrees the second, 35.
TEST(Radar, RingClearsALongHull) {
  EXPECT_NEAR(Radar_on_sea::ElipseR(60, 35, 0), 60, 0.01f);
  EXPECT_NEAR(Radar_on_sea::ElipseR(60, 35, 90), 35, 0.01f);
}

TEST_F(Helm, KeysSteerWhileTheWheelIsHidden) {
  MUI_data::Set(eCheck::showKbdSteeringWheel, false);
  PutToSea();
  const auto& helm = Part("Tiller").Require<koloSterowe>();
  // The key stays down until it is posted again with false. Holding it brings the wheel to its
  // stop at 60 and the rudder to the negative side; after release the wheel must come back by
  // itself.
  Input::PostKey(Key::A, true);
  RunSeconds(1);
  EXPECT_EQ(helm.angle, 60);
  EXPECT_LT(Flagship().stern, -35);
  Input::PostKey(Key::A, false);
  RunSeconds(2);
  EXPECT_NEAR(helm.angle, 0, 0.5f);
}

TEST_F(Helm, FingerTurnsTheWheelAsFarAsItsStop) {
  MUI_data::Set(eCheck::showKbdSteeringWheel, true);
  PutToSea();
  const auto& helm = Part("Tiller").Require<koloSterowe>();
  // Turns the upward direction by the angle, takes a point 1.4 out from the hub and projects it to
  // the screen. Zero is the top of the wheel.
  const auto onRim = [&](float degrees) {
    return Vec2(helm.pCamera->WorldToScreen(helm.object->ToWorld(Euler(0, 0, degrees) * kUp * 1.4f)));
  };
  // The touch begins at the top and then moves in steps of 15 degrees. The wheel keeps up as far
  // as -60; at -75 and -90 it must stay at the stop.
  for (float degrees = 0; degrees >= -90; degrees -= 15) {
    Input::PostTouch(0, degrees == 0 ? TouchPhase::began : TouchPhase::moved, onRim(degrees));
    RunFrames();
    EXPECT_NEAR(helm.angle, std::max(degrees, -60.0f), 0.5f);
  }
  EXPECT_GT(Flagship().stern, 35);
}

// With the left hold on, the right button releases it instead of changing sides, so neither hold
// may be set after the second click.
TEST_F(Helm, EitherHoldButtonLetsGo) {
  PutToSea();
  const auto& helm = Part("Tiller").Require<koloSterowe>();
  Click("KeepLeft");
  EXPECT_TRUE(helm.left);
  Click("KeepRight");
  EXPECT_FALSE(helm.left || helm.right);
}

// The same tilt is tried twice and only the platform flag changes between, so the rudder must stay
// at 0 until the device counts as handheld.
TEST_F(Helm, TiltSteersOnlyAHandheldDevice) {
  MUI_data::Set(eCheck::controlAcc, true);
  PutToSea();
  Input::PostAcceleration({0.3f, -1, 0});
  RunSeconds(2);
  EXPECT_EQ(Flagship().stern, 0);
  Platform::mobile = true;
  RunSeconds(2);
  EXPECT_GT(Flagship().stern, 35);
}

TEST_F(Helm, KeepsItsSwitches) {
  PutToSea();
  Click("ShowWheel");
  Platform::mobile = true;
  RunFrames(2);
  Click("Tilt");
  // Loading again replaces the values in memory with the stored ones, so the checks show that both
  // clicks were saved and not just applied.
  MUI_data::Load();
  EXPECT_TRUE(MUI_data::Get(eCheck::showKbdSteeringWheel));
  EXPECT_TRUE(MUI_data::Get(eCheck::controlAcc));
}

}  // namespace
