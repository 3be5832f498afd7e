/*
 * Prepares the sea, the player and a box-shaped ship for the ship tests. The constructor registers
 * the box as the template for kKetch, and Launch then fills a manifest, spawns the ship from it
 * and lets her start. Strike and Reload work on a ship that has been launched.
 */
#include "ships/ShipTest.h"

#include "state/factions/Party.h"

namespace {

constexpr const char* kBoxShip = R"(
<Object>
  <Ship hull="hull" hullForDestruction="hull/Half" barrelPos="hull/Barrel" sinkingFX="@SinkingFX" screams="@Screams"/>
  <ShipAI type="stay"/>
  <Body gravity="0" mass="100"/>
  <Object name="hull">
    <Object name="Half" scale="3 4 20"><Renderer mesh="cube"/></Object>
    <Object name="Head"/>
    <Object name="Barrel" pos="-2 2 -8"/>
    <Object name="Mortar"><Mortar pos="Muzzle"/><Object name="Muzzle" pos="0 2 0"/></Object>
    <Object name="Starboard" pos="2 1.5 0" rot="0 90 0">
      <CannonBattery dir="right"/>
      <Repeat count="4" as="i" from="1"><Use template="Cannon" pos="{2 * i} 0 0.5"/></Repeat>
    </Object>
    <Object name="Bow"><CannonBattery dir="front"/></Object>
    <Object name="Stern" rot="0 180 0"><CannonBattery dir="back"/></Object>
    <Object name="HullZone" layer="Ships"><Ship_Collision type="hull"/><BoxCollider size="6 7 20"/></Object>
    <Object name="SailZone" layer="Ships" pos="0 11 0">
      <Ship_Collision type="sail"/><BoxCollider size="6 14 18" trigger="true"/>
    </Object>
  </Object>
</Object>)";

}  // namespace

ShipTest::ShipTest() {
  AddContent(fmt::format("templates/Ships/{}.xml", kKetch), kBoxShip);
  Player::Init();
  Player::area = 200;
  Weather::windDir = kForward;
  Build("<Object><Party/><ShipsManager/></Object>");
  Party::ResetFriends();
  Party::SetPlayer(eParty::player);
}

Ship* ShipTest::Launch(eParty party, Vec3 position, float heading, const std::function<void(Manifest&)>& fitOut) {
  const ManifestPtr papers = Manifest::NewShip(kKetch);
  // The hold is sized before loading, because Add takes in only what fits.
  papers->hold->Init(5000);
  for (eCargo shot : {eCargo::ball, eCargo::chainball, eCargo::crewball, eCargo::explball})
    papers->hold->Add(shot, 100);
  papers->color = 1;
  // Changes by fitOut must be in the manifest before the ship is spawned from it.
  if (fitOut) fitOut(*papers);
  papers->SpawnShip(position, heading);
  // The ship exists only after SpawnShip, and gets her party before her first frames run.
  papers->ship->party = party;
  RunFrames(4);
  return papers->ship;
}

void ShipTest::Strike(Ship& ship, float damage, hpType kind, eParty byParty) {
  // The hull box is 6 wide, so x = 3 lies on its starboard face.
  CannonBall::hitPos = ship.object->ToWorld({3, 1, 1});
  ship.Hit(damage, kind, byParty);
}

void ShipTest::Reload(const Ship& ship) {
  // A failed ASSERT leaves only this function; the calling test carries on.
  ASSERT_TRUE(RunUntil([&] { return Starboard(ship).Ready(); }, 60));
}
