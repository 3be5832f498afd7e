/*
 * Runs the physics on small scenes whose meetings can be worked out by hand. Beach(), Ship() and
 * Ball() build the actors, Sail() or App::Step() moves them, and the Lookout on an object collects
 * the callbacks that the tests then compare with the expected places. The ray and sphere casts are
 * asked directly, some of them without a frame in between. The sizes in the builders are the base
 * of the numbers in the tests, so a change to one shifts the other.
 */
#include "engine/physics/Physics.h"

#include "engine/render/Mesh.h"
#include "support/EngineTest.h"

/// Writes down what its object meets.
class Lookout : public Component {
public:
  // Name and place are copied at the moment of the meeting, since by the end of the step the
  // object has moved on and the other may be renamed or gone.
  struct Entry {
    std::string other;
    Vec3 ownPosition;
  };

  bool bursts = false;
  std::vector<Entry> entered;
  std::vector<Contact> struck;
  int stays = 0;
  int exits = 0;

private:
  void OnTriggerEnter(Collider& other) override {
    entered.push_back({other.object->name, object->Position()});
    // Destroys the object in the middle of the step that reports the meeting, so the rest of that
    // step must cope with it.
    if (bursts) object->Destroy();
  }
  void OnTriggerExit(Collider&) override { ++exits; }
  void OnContactEnter(const Contact& contact) override { struck.push_back(contact); }
  void OnContactStay(const Contact&) override { ++stays; }
};

COMPONENT(Lookout, FIELDS(bursts));

namespace {

class PhysicsTest : public EngineTest {
protected:
  /// A beach 400 across that meets the water at z = 0 and rises towards +z.
  Object* Beach(float slope) {
    // 41 by 41 corners lie 10 apart, from -200 to 200. Each cell has two triangles, and the first
    // cell uses the corners 0, 41, 1 and 1, 41, 42. That order makes them face up.
    constexpr int kCells = 40;
    auto mesh = std::make_shared<Mesh>();
    for (int z = 0; z <= kCells; ++z)
      for (int x = 0; x <= kCells; ++x) mesh->vertices.emplace_back(x * 10 - 200, (z * 10 - 200) * slope, z * 10 - 200);
    for (int z = 0; z < kCells; ++z)
      for (int x = 0; x < kCells; ++x)
        for (const int corner : {0, kCells + 1, 1, 1, kCells + 1, kCells + 2})
          mesh->Triangles().push_back(z * (kCells + 1) + x + corner);
    mesh->Apply();
    Object* beach = Build(R"(<Object name="Beach" layer="Island"><MeshCollider/></Object>)");
    beach->Require<MeshCollider>().SetMesh(mesh);
    return beach;
  }

  Object* Ship(Vec3 position, float heading = 0) {
    // The hull reaches 12 ahead of the centre and the bow 16, and both go 3 down. The sail stands
    // from 5 to 25 high and is 0.05 thick. It is a trigger with a Lookout of its own, beside the
    // one on the ship's body.
    Object* ship = Build(R"(
      <Object name="Ship" layer="Ships">
        <Body mass="100" freezeHeight="true" freezeRotation="true"/><Lookout/>
        <Object name="Model">
          <Object name="Hull"><BoxCollider size="8 6 24"/></Object>
          <Object name="Bow" pos="0 0 14"><BoxCollider size="4 6 4"/></Object>
          <Object name="Sail" pos="0 15 0"><BoxCollider size="16 20 0.05" trigger="true"/><Lookout/></Object>
        </Object>
      </Object>)");
    ship->SetPosition(position);
    ship->SetEulerAngles({0, heading, 0});
    return ship;
  }

  Object* Ball(Vec3 position, Vec3 velocity) {
    Object* ball = Build(
        R"(<Object name="Ball" layer="Shots"><Body/><SphereCollider radius="0.2" trigger="true"/><Lookout/></Object>)");
    ball->SetPosition(position);
    ball->Require<Body>().velocity = velocity;
    return ball;
  }

  /// Drives a ship as the game does: its speed set and its hull rocked in every frame.
  void Sail(Object& ship, float speed, float seconds, double frameSeconds = kFrameSeconds) {
    for (double passed = 0; passed < seconds; passed += frameSeconds) {
      // The speed is set anew before every step, so a ship that was stopped by a contact pushes on
      // in the next frame.
      ship.Require<Body>().velocity = ship.Forward() * speed;
      ship.Child(0)->SetLocalEuler({std::sin(Time::Now()), 0, 4 * std::sin(0.7f * Time::Now())});
      App::Step(frameSeconds, false);
    }
  }

  static std::string NameAt(Vec2 point) {
    // The ray starts at z = -10 and looks along +z, so of two flat boxes the one with the smaller
    // z is found. Only the layer MUI counts, and an empty name means that nothing was hit.
    const auto hit = Physics::Raycast({{point, -10}, kForward}, 100, Layers::Mask("MUI"));
    return hit ? hit->object->name : "";
  }
};

TEST_F(PhysicsTest, RaysFindTheNearestOfFlatButtonsAndSeeEveryChangeAtOnceInAPause) {
  Time::SetScale(0);
  Object* screen = Build(R"(
    <Object layer="MUI" scale="0.5">
      <Object name="Panel"><BoxCollider size="8 8 0"/></Object>
      <Object name="Button" pos="0 0 -0.002" scale="-1 1 1"><BoxCollider size="2 2 0"/></Object>
    </Object>)");
  Object* button = screen->Find("Button");
  BoxCollider& box = button->Require<BoxCollider>();
  // At half scale the button, 2 wide, ends 0.5 from its centre, so 0.499 hits it and 0.501 the
  // panel behind. Its scale of -1 turns it over, and it must be found all the same.
  EXPECT_EQ(NameAt({0.499f, 0}), "Button");
  EXPECT_EQ(NameAt({0.501f, 0}), "Panel");

  screen->Move({10, 0, 0});
  EXPECT_EQ(NameAt({0, 0}), "");
  EXPECT_EQ(NameAt({10, 0}), "Button");
  // The centre at -3 is mirrored and halved to +1.5, which puts the button at 11.5 on the moved
  // screen. It is now 0.5 wide and spans 11.25 to 11.75, so 11.1 hits the panel.
  box.SetCenter({-3, 0, 0});
  box.SetSize({1, 1, 0});
  EXPECT_EQ(NameAt({11.5f, 0}), "Button");
  EXPECT_EQ(NameAt({11.1f, 0}), "Panel");
  box.Enable(false);
  EXPECT_EQ(NameAt({11.5f, 0}), "Panel");
  box.Enable(true);
  button->SetLayer(0);
  EXPECT_EQ(NameAt({11.5f, 0}), "Panel");
  screen->Destroy();
  RunFrames();
  EXPECT_EQ(NameAt({10, 0}), "");
}

TEST_F(PhysicsTest, CastsMeasureEveryShapeAndPassOverWhatTheyStartIn) {
  // The depth is how far the shape reaches towards the ray. A cube of side 2 turned by 45 degrees
  // shows its edge, at half the diagonal, and a sphere takes the largest of its three scales, here
  // 3.
  const std::pair<const char*, float> shapesAndDepths[] = {
      {R"(<Object scale="2" rot="0 45 0"><BoxCollider/></Object>)", std::sqrt(2.0f)},
      {R"(<Object scale="1 3 1"><SphereCollider radius="1"/></Object>)", 3},
  };
  for (const auto& [xml, depth] : shapesAndDepths) {
    Object* shape = Build(xml);
    const Ray ray{{0, 0, -50}, kForward};
    EXPECT_NEAR(Physics::Raycast(ray, 100).value().distance, 50 - depth, 1e-3) << xml;
    // The distance is the way of the sphere's centre, so a radius of 2 shortens it from 50 to 48,
    // while the point found stays on the shape's surface.
    EXPECT_NEAR(Physics::SphereCast(ray, 2, 100).value().distance, 48 - depth, 1e-3) << xml;
    EXPECT_NEAR(Physics::SphereCast(ray, 2, 100).value().point.z, -depth, 1e-3) << xml;
    EXPECT_FALSE(Physics::Raycast(ray, 49 - depth)) << xml;
    EXPECT_FALSE(Physics::Raycast({kZero, kForward}, 100)) << xml;
    EXPECT_FALSE(Physics::SphereCast({{6, 0, -50}, kForward}, 2, 100)) << xml;
    // Takes the shape out of the way, as the next one stands in the same place.
    shape->SetActive(false);
  }
}

TEST_F(PhysicsTest, CastsFromHighAboveNeverSlipThroughLand) {
  Object* beach = Beach(0.25f);
  beach->SetPosition({900, 0, -700});
  for (int i = 0; i < 2000; ++i) {
    // Half of them fall exactly on the triangles' edges.
    const Vec3 spot(i % 2 ? Random::Range(-190.0f, 190.0f) : 10.0f, 900, float(i % 39 * 10 - 190));
    // In even rounds x is 10 and z a multiple of 10, so the ray goes down on a corner shared by
    // several triangles and must not pass between them. The slope of 0.25 gives the height, and 1
    // / sqrt(1 + 0.0625) = 0.970 the normal.
    const auto hit = Physics::Raycast({beach->Position() + spot, -kUp}, 1000, Layers::Mask("Island"));
    ASSERT_TRUE(hit) << i;
    ASSERT_NEAR(hit->point.y, spot.z * 0.25f, 0.01f);
    ASSERT_NEAR(hit->normal.y, 0.970f, 0.001f);
  }
  // The beach ends at x = 200. A sphere of radius 250 that comes down at 449 is 249 away from that
  // edge and touches it, and at 451 it is 251 away and misses.
  EXPECT_TRUE(Physics::SphereCast({beach->ToWorld({449, 1150, 0}), -kUp}, 250, 1250));
  EXPECT_FALSE(Physics::SphereCast({beach->ToWorld({451, 1150, 0}), -kUp}, 250, 1250));

  // An empty mesh must clear the triangles of the one before it.
  beach->Require<MeshCollider>().SetMesh(std::make_shared<Mesh>());
  EXPECT_FALSE(Physics::Raycast({beach->ToWorld({0, 900, 0}), -kUp}, 1000));
}

TEST_F(PhysicsTest, AFastBallMeetsThinSailsInOrderAndWhereTheyAre) {
  Ship({0, 0, 53})->Find("Model/Sail")->name = "Far";
  Object* nearShip = Ship({0, 0, 20});
  Object* ball = Ball({0, 20, 0}, {0, 0, 400});
  App::Step(0.2, false);

  const auto& entered = ball->Require<Lookout>().entered;
  ASSERT_EQ(entered.size(), 2u);
  EXPECT_EQ(entered[0].other, "Sail");
  // The sail's face is at 20 - 0.025 and the ball's radius is 0.2, so they meet at 19.775. The
  // position has to be right within the callback, though the step carries the ball far beyond.
  EXPECT_NEAR(entered[0].ownPosition.z, 19.775f, 0.01f);
  EXPECT_EQ(entered[1].other, "Far");
  EXPECT_NEAR(ball->Position().z, 400 * Time::Delta(), 0.01f);
  EXPECT_EQ(nearShip->Require<Lookout>().entered.size(), 1u) << "the body hears of its colliders' meetings";
}

TEST_F(PhysicsTest, ABallThatBurstsStrikesNothingBehindAndASalvoDoesNotStrikeItself) {
  Object* far = Ship({0, 0, 53});
  Ship({0, 0, 20});
  Ball({0, 20, 0}, {0, 0, 400})->Require<Lookout>().bursts = true;
  Object* first = Ball({100, 20, 0}, {0, 0, 100});
  // The two balls overlap from the start, being 0.1 apart with a radius of 0.2 each.
  Ball({100, 20, 0.1f}, {0, 0, 100});
  App::Step(0.2, false);
  EXPECT_TRUE(far->Require<Lookout>().entered.empty());
  EXPECT_TRUE(first->Require<Lookout>().entered.empty());
}

TEST_F(PhysicsTest, ABallFliesTheSameArcAtAnyFrameRate) {
  for (const int framesPerSecond : {15, 144}) {
    Object* ball = Ball(kZero, {0, 20, 100});
    for (int i = 0; i < 2 * framesPerSecond; ++i) App::Step(1.0 / framesPerSecond, false);
    // Half of 9.81 times 2 squared is 2 * 9.81. Adding the fall to the speed once a frame and then
    // moving by it would be off by about 0.65 at 15 frames a second, far outside the tolerance.
    EXPECT_NEAR(ball->Position().y, 40 - 2 * 9.81f, 0.01f);
  }
}

TEST_F(PhysicsTest, ACrateHearsOnceOfAShipThatSailsThroughIt) {
  // The crate spans x from 3 to 4. The hull, 4 wide to each side, goes through it, while the bow,
  // 2 to each side, passes by and the sail passes above. The rocking must not make the hull leave
  // and enter again.
  Object* crate =
      Build(R"(<Object pos="3.5 0 40"><Body kinematic="true"/><BoxCollider trigger="true"/><Lookout/></Object>)");
  Object* ship = Ship(kZero);
  Sail(*ship, 10, 8);
  const Lookout& lookout = crate->Require<Lookout>();
  ASSERT_EQ(lookout.entered.size(), 1u);
  EXPECT_EQ(lookout.entered[0].other, "Hull");
  EXPECT_EQ(lookout.exits, 1);
  EXPECT_NEAR(ship->Position().z, 80, 0.5f);
}

TEST_F(PhysicsTest, ARamIsReportedToBothShipsWithTheirPartsAndTheSpeedBeforeIt) {
  // Turned by 90 degrees, the victim shows a side 4 from her centre, at z = 36. The ram's bow
  // reaches 16 ahead, so they meet with the centres 20 apart, after 2.5 of the 4 seconds.
  Object* victim = Ship({0, 0, 40}, 90);
  Object* ram = Ship(kZero);
  Sail(*ram, 8, 4);

  const std::vector<Contact>& given = ram->Require<Lookout>().struck;
  const std::vector<Contact>& taken = victim->Require<Lookout>().struck;
  ASSERT_FALSE(given.empty());
  ASSERT_FALSE(taken.empty());
  EXPECT_EQ(given[0].own->object->name, "Bow");
  EXPECT_EQ(given[0].other->object->name, "Hull");
  EXPECT_EQ(taken[0].other, given[0].own);
  // The speed is that of the approach, 8, and not what is left after the blow.
  EXPECT_NEAR(taken[0].relativeVelocity.z, 8, 0.01f);
  EXPECT_NEAR(taken[0].point.z, 36, 0.5f);
  EXPECT_GT(victim->Position().z - ram->Position().z, 19.5f);
  EXPECT_EQ(victim->Position().y, 0);
}

TEST_F(PhysicsTest, AGentleBeachStopsAShipAtAnyFrameRateAndLetsHerGoAgain) {
  Beach(0.08f);
  for (const double frameSeconds : {1.0 / 144, 1.0 / 60, 1.0 / 8}) {
    Object* ship = Ship({3, 0, -120});
    Sail(*ship, 12, 30, frameSeconds);
    // The bow's foot, 16 ahead and 3 down, touches when she is at -53.5.
    EXPECT_NEAR(ship->Position().z, -53.5f, 6) << frameSeconds;
    EXPECT_GT(ship->Require<Lookout>().stays, 0);
    Sail(*ship, -5, 4, frameSeconds);
    // Four seconds astern at 5 make 20, so even from -47.5, the furthest allowed above, she gets
    // back to -67.5.
    EXPECT_LT(ship->Position().z, -66) << frameSeconds;
    ship->SetActive(false);
  }
}

TEST_F(PhysicsTest, ShiftingTheWorldStrikesNothingAndEndsNoContact) {
  Build(R"(<Object name="Quay" pos="0 0 20" layer="Island"><BoxCollider size="100 20 4"/></Object>)");
  Object* moored = Ship(kZero);
  Object* passing = Ship({-200, 0, 0});
  Object* ball = Ball({150, 15, 0}, {0, 0, 1});
  moored->Require<Body>().velocity = {0, 0, 3};
  RunSeconds(1);
  ASSERT_EQ(moored->Require<Lookout>().struck.size(), 1u);

  // The shift takes the ball from x = 150 to -200, just where the passing ship lay, and the moored
  // ship across that place. Any sweep from the old position to the new would find meetings there.
  // The moored ship keeps her one contact with the quay, neither ended nor begun again.
  for (Object* root : Scene::Roots()) root->Move({-350, 0, 0});
  RunFrames(5);
  EXPECT_EQ(moored->Require<Lookout>().struck.size(), 1u);
  EXPECT_NEAR(moored->Position().x, -350, 0.01f);
  EXPECT_TRUE(passing->Require<Lookout>().struck.empty());
  EXPECT_TRUE(ball->Require<Lookout>().entered.empty());
}

TEST_F(PhysicsTest, DiceTumbleAndComeToRestOnAFace) {
  // The floor's top is at 0, and four walls stand 4 from the middle, made from one by quarter
  // turns.
  Build(R"(
    <Object>
      <Object pos="0 -0.5 0"><BoxCollider size="12 1 12"/></Object>
      <Repeat count="4" as="i"><Object rot="0 {i * 90} 0"><BoxCollider center="0 5 4" size="12 12 0.2"/></Object></Repeat>
    </Object>)");
  Object* die = Build(R"(<Object><Body bounciness="0.35"/><BoxCollider size="0.6"/></Object>)");
  Body& body = die->Require<Body>();
  for (int i = 0; i < 20; ++i) {
    die->SetPosition({0, 2, -3});
    die->SetRotation(Random::Rotation());
    body.velocity = {-0.4f, -2, Random::Range(3.0f, 10.0f)};
    RunSeconds(5);
    ASSERT_LT(Length(body.velocity), 0.05f);
    // Lying flat, a die of 0.6 has its centre at 0.3, and one of its axes points straight up or
    // down. The limit of 0.97 allows about 14 degrees of tilt.
    ASSERT_NEAR(die->Position().y, 0.3f, 0.02f);
    ASSERT_LT(std::abs(die->Position().z), 4);
    ASSERT_GT(std::max({std::abs(die->Up().y), std::abs(die->Right().y), std::abs(die->Forward().y)}), 0.97f);
  }
}

}  // namespace
