/*
 * Raises forts from templates and checks where they stand, what hits cost them, when they fall and
 * when they shoot. The helpers return Fort::instance once the spawned fort has been set up, and
 * the tests then act on it directly or by message and let time run before they look. The last test
 * needs no fort and works on LevelModels alone.
 */
#include <limits>

#include "SeaTest.h"
#include "sea/forts/CannonFort.h"
#include "sea/forts/Fort.h"
#include "sea/forts/FortGenerator.h"
#include "sea/forts/LevelModels.h"
#include "sea/weapons/CannonBall_Fort.h"
#include "sea/weapons/Mortar.h"

namespace {

class Forts : public SeaTest {
protected:
  static Fort& RaiseIsland() {
    Templates::Spawn("forts/FortIsland")->Require<FortGenerator>().Init();
    return *Fort::instance;
  }

  Fort& RaiseAt(Vec3 position) {
    Templates::Spawn("forts/TownFort", position)->SetActive(true);
    RunSeconds(1.1f);
    return *Fort::instance;
  }

  int GunsLeft(const Fort& fort) {
    RunFrames();
    return int(fort.object->GetAllInChildren<CannonFort>().size());
  }
};

TEST_F(Forts, TownAlwaysGetsTheSameFortWithoutDisturbingOtherDraws) {
  // This copy of the stream stays behind while the fort is made. If making it moved the shared
  // stream on, the next values of the two would differ.
  RandomStream expected = Random::State();
  const Fort& first = RaiseIsland();
  EXPECT_EQ(Random::Value(), expected.Value());
  const Fort& again = RaiseIsland();
  EXPECT_EQ(again.object->Position(), first.object->Position());
  EXPECT_EQ(again.object->name, "Fort");
  EXPECT_EQ(again.object->WorldScale(), kOne);
  ++Player::area;
  EXPECT_NE(RaiseIsland().object->Position(), first.object->Position());
}

TEST_F(Forts, HitSilencesAGunAndTheLastBringsItDown) {
  Fort& fort = RaiseAt(kZero);
  const int guns = GunsLeft(fort);
  fort.HP = 100;
  // 100 - 2.7 is 97.3, of which HP keeps the whole number 97.
  fort.object->Send("Hit", 2.7f);
  EXPECT_EQ(fort.HP, 97);
  EXPECT_EQ(GunsLeft(fort), guns - 1);

  fort.Hit(100);
  EXPECT_FALSE(fort.exist);
  EXPECT_EQ(fort.HP, 0);
  EXPECT_EQ(GunsLeft(fort), 0);
  RunSeconds(7);
}

TEST_F(Forts, EchoNeitherHealsNorDecidesTheFall) {
  Fort& fort = RaiseAt(kZero);
  const int guns = GunsLeft(fort);
  fort.HP = 30;
  for (float damage : {-5.0f, std::numeric_limits<float>::infinity(), std::numeric_limits<float>::quiet_NaN()}) {
    fort.ReceiveHit(damage, true, 0);
    EXPECT_EQ(fort.HP, 30);
  }
  // 50 against 30 HP stops at 0, not at -20. With false as the second argument the fort still
  // stands and keeps its guns; the next call, with true and -1, fells it.
  fort.ReceiveHit(50, false, 99);
  EXPECT_EQ(fort.HP, 0);
  EXPECT_TRUE(fort.exist);
  EXPECT_EQ(GunsLeft(fort), guns);
  fort.ReceiveHit(0, true, -1);
  EXPECT_FALSE(fort.exist);
}

TEST_F(Forts, FiresAtThePlayerExceptAtHisOwnBase) {
  PutToSea();
  const auto fires = [&] { return RunUntil([] { return Scene::FindComponent<CannonBall_Fort>(); }, 25); };
  Object* hostile = RaiseAt({0, 10, 300}).object;
  EXPECT_TRUE(fires());

  hostile->Destroy();
  // Balls of the first fort must be gone by now, or the search would find one and take it for a
  // shot of the second.
  RunSeconds(10);
  Player::area = 50;
  RaiseAt({0, 10, 300});
  EXPECT_FALSE(fires());
}

TEST_F(Forts, MortarShellLandsOnItsMarkerAndHurtsTheFort) {
  PutToSea(1, [](Manifest& papers) { papers.AddUpgrade(eUpgrade::mortar1); });
  Press(Key::Space);
  const Vec3 ahead = Command().mortarRange->Position();
  Press(Key::E);
  const Vec3 marker = Command().mortarRange->Position();
  // The mortar's height is set to 0 so that it adds nothing to the distance.
  const Vec3 mortar = WithY(Flagship().GetMortar()->object->Position(), 0);
  EXPECT_NEAR(Distance(marker, mortar), 170, 1);
  EXPECT_NEAR(AngleBetween(marker - mortar, ahead - mortar), 45, 1);

  const Fort& fort = RaiseAt(marker);
  RunSeconds(1);
  Press(Key::R);
  EXPECT_TRUE(RunUntil([&] { return fort.HP < fort.MaxHP; }, 12));
}

TEST_F(Forts, BaseShowsTheModelOfItsLevelOrTheLast) {
  const std::vector<Ref<Object>> models{Object::Create("1"), Object::Create("2"), Object::Create("3")};
  // Levels count from 1, so 0 and -1 show nothing, and 9 falls back to the third model. Joining
  // the names also catches two models shown at once, as "23".
  for (auto [level, expected] : {std::pair{0, ""}, {2, "2"}, {9, "3"}, {-1, ""}}) {
    LevelModels::Show(models, level);
    std::string shown;
    for (const Object* model : models) shown += model->IsActive() ? model->name : "";
    EXPECT_EQ(shown, expected) << level;
  }
}

}  // namespace
