/*
 * Plays sounds by id, by button and by game event, and reads the resulting SoundSource for its
 * clip, its volume and its presence. SoundManager::Play returns the channel it used, or null when
 * the call is refused because of repetition, settings or a lack of free channels. Passing false
 * skips the check for repetition, which lets a test look at one sound by itself. Many tests depend
 * on timing and let time run between steps, often just short of a limit and then just past it.
 */
#include "engine/audio/SoundSource.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/Manifest.h"
#include "support/EngineTest.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/CrewAlerts.h"
#include "ui/sound/MUI_Sound.h"
#include "ui/sound/MusicManager.h"
#include "ui/sound/SoundManager.h"
#include "ui/sound/SoundPack.h"
#include "world/weather/Weather.h"

namespace {

using enum eSoundFX;

// Sets up the settings before a test begins, since volumes and switches decide whether a sound is
// played at all. An empty scene is at hand for the tests about what survives a change of scene.
class SoundTest : public EngineTest {
protected:
  SoundTest() { MUI_data::Init(); }

  void LoadAnotherScene() {
    AddContent("scenes/calm.xml", "<Scene/>");
    Scene::Load("calm");
    RunFrames(2);
  }
};

TEST_F(SoundTest, EverySoundIdIsHeard) {
  for (const eSoundFX id : EnumValues<eSoundFX>()) {
    SoundSource* channel = SoundManager::Play(id, false);
    // The pointer is tested first because none yields no channel. Fading out over zero seconds
    // then frees the channel, or a long list of ids would run out of them.
    EXPECT_EQ(channel && channel->IsPlaying(), id != none) << EnumName(id);
    SoundManager::FadeOut(channel, 0);
  }
}

TEST_F(SoundTest, CallsNeitherNagNorTalkOverEachOther) {
  ASSERT_TRUE(SoundManager::Play(under_attack));
  // Refused because a call of the same group was just made. Another group is free to speak, and so
  // is a call that passes false.
  EXPECT_FALSE(SoundManager::Play(fire));
  EXPECT_TRUE(SoundManager::Play(land_ho)) << "another group";
  EXPECT_TRUE(SoundManager::Play(enemy_sunk, false));

  // Game time stands still, so the waiting must be counted in real time. The same call is refused
  // after 22 seconds and allowed after 22 + 16 = 38.
  Time::SetScale(0);
  RunSeconds(22);
  EXPECT_FALSE(SoundManager::Play(under_attack));
  RunSeconds(16);
  EXPECT_TRUE(SoundManager::Play(under_attack));
}

TEST_F(SoundTest, CallsNeedTheirSettingsAndAFreeChannel) {
  // A voice volume below 0.1 counts as off; at 0.1 the switch alone decides.
  MUI_data::SetFloat(eSlider::volumeVoice, 0.09f);
  EXPECT_FALSE(SoundManager::Play(boarding_saber));
  MUI_data::SetFloat(eSlider::volumeVoice, 0.1f);
  MUI_data::Set(eCheck::soundVoice, false);
  EXPECT_FALSE(SoundManager::Play(boarding_saber));
  MUI_data::Set(eCheck::soundVoice, true);

  SoundSource* last = nullptr;
  // Sixteen channels can be busy at once, and the next call gets none.
  for (int i = 0; i < 16; ++i) ASSERT_TRUE(last = SoundManager::Play(boarding_saber));
  EXPECT_FALSE(SoundManager::Play(boarding_saber));
  SoundManager::FadeOut(last, 0.5f);
  RunSeconds(0.25f);
  // Halfway through the fade the volume of 0.1 is down to 0.05. After 0.6 seconds in all the fade
  // is over and the channel can be used again.
  EXPECT_NEAR(last->volume, 0.05f, 0.01f);
  RunSeconds(0.35f);
  EXPECT_EQ(SoundManager::Play(boarding_saber), last);
}

TEST_F(SoundTest, EverydayCallsAreSoftOnAQuietDayAndShoutedOverAStorm) {
  const float fair = SoundManager::Play(set_sail, false)->volume;
  EXPECT_LT(fair, SoundManager::Play(under_attack, false)->volume);
  Weather::SetStorm(true);
  EXPECT_GT(SoundManager::Play(stop_sail, false)->volume, fair);
  // The weather is global, so the storm is ended here.
  Weather::SetStorm(false);
}

TEST_F(SoundTest, AnotherVoiceLanguageIsTakenUpAtTheNextSceneAndMayLackClips) {
  AddContent("sounds/VO_RU/Reports/new_mission1.ogg", Content::Read("sounds/ui/click.ogg"));
  // Sounds nothing, but brings the manager into use with the old voices, so the new language
  // arrives while it is running.
  SoundManager::Play(none);
  SoundManager::SetVoiceoversLanguage("RU");
  EXPECT_EQ(SoundManager::Play(new_mission, false)->clip->name, "voice/new_mission1");

  LoadAnotherScene();
  EXPECT_EQ(SoundManager::Play(new_mission, false)->clip->name, "VO_RU/Reports/new_mission1");
  // The new language has one clip and no more; a call without one is refused and logged, and the
  // old voice does not stand in.
  EXPECT_FALSE(SoundManager::Play(in_irons));
  EXPECT_TRUE(WasLogged("clip not found VO_RU/Sailing/in_irons1"));
}

TEST_F(SoundTest, DamageIsCalledOnceAsItCrossesEachMark) {
  const std::tuple<ShipCondition, ShipCondition, std::vector<eSoundFX>> cases[] = {
      {{.hull = 25}, {.hull = 5}, {ship_damage_10}},
      {{.hullLeft = 21}, {.hullLeft = 20}, {ship_damage_20}},
      {{.hull = 20}, {.hull = 11}, {}},
      {{}, {.sail = 60, .sailBack = 36}, {repair_sails}},
      {{}, {.sailBack = 0}, {back_sail_destroyed, repair_back_sail, repair_sails}},
      {{.sail = 0}, {.sail = 30}, {}},
  };
  for (const auto& [before, now, alerts] : cases) EXPECT_EQ(now.DamageAlerts(before), alerts);
}

TEST_F(SoundTest, EmptyLockersAreCalledInTurnUntilTheShipIsLost) {
  Player::Init();
  Player::area = 200;
  // Never activated: the crew need only a ship with papers, and a command that points at her.
  Object* fleet = Build(R"(<Object active="false"><ShipControl/><Object name="Ship"><Ship/></Object></Object>)");
  Ship& ship = fleet->Find("Ship")->Require<Ship>();
  ship.manifest = Manifest::NewShip(304);
  ShipControl::instance = fleet->Get<ShipControl>();
  ShipControl::instance->ship = &ship;
  const auto stock = [&](int count) {
    for (const eCargo shot : {eCargo::ball, eCargo::chainball, eCargo::crewball})
      ship.manifest->hold->SetHold(shot, count);
  };
  // Lets time run until some source plays the clip, or gives up after the given seconds. It looks
  // at what is playing, not at what was asked for.
  const auto hears = [&](std::string_view clip, float seconds) {
    const auto playsIt = [&](const SoundSource* channel) {
      return channel->IsPlaying() && channel->clip->name == clip;
    };
    return RunUntil([&] { return std::ranges::any_of(Scene::FindComponents<SoundSource>(), playsIt); }, seconds);
  };

  // The crew must first see full lockers, because the call comes from the drop to nothing.
  stock(5);
  SoundManager::Play(none);
  RunSeconds(1);
  stock(0);
  EXPECT_FALSE(hears("voice/zero_canonballs1", 1.9f));
  // The first call comes between 1.9 and 2.6 seconds after the lockers empty, and the next type
  // waits its turn. Losing the ship drops the third.
  EXPECT_TRUE(hears("voice/zero_canonballs1", 0.7f));
  EXPECT_TRUE(hears("voice/zero_chainballs1", 2.1f));
  ship.object->Destroy();
  EXPECT_FALSE(hears("voice/zero_grapeshots1", 5));
}

TEST_F(SoundTest, AButtonSoundsThroughTheFirstPlayerInEveryScene) {
  const Ref<SoundSource> source = Templates::Spawn("MUI_Sound")->Get<SoundSource>();
  LoadAnotherScene();
  const Ref<Object> second = Templates::Spawn("MUI_Sound");
  RunFrames();
  // The reference turns empty once its object is destroyed: the second player gives way to the one
  // that outlived the change of scene.
  EXPECT_FALSE(second);
  // Numbers outside the list of clips are ignored.
  MUI_Sound::Play(-1);
  MUI_Sound::Play(99);
  EXPECT_FALSE(source->IsPlaying());
  MUI_data::SetFloat(eSlider::volumeInterface, 0.5f);
  MUI_Sound::Play(0);
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_EQ(source->volume, 0.5f);
}

TEST_F(SoundTest, CoinsAreHeardWhereGoldChangesHandsAndNotWithOtherNews) {
  const SoundSource& source = Templates::Spawn("MUI_Sound")->Require<SoundSource>();
  Player::SetGold(10);
  // Neither setting the amount nor adding nothing makes a sound; a real change does, even when it
  // takes the last coin.
  Player::AddGold(0);
  EXPECT_FALSE(source.IsPlaying());
  Player::AddGold(-10);
  ASSERT_TRUE(source.IsPlaying());
  EXPECT_EQ(source.clip->name, "ui/coins");
  EXPECT_NE(SoundManager::Play(check_out)->clip, source.clip);
}

TEST_F(SoundTest, AFarShotRollsInPlaceOfBanging) {
  for (const float metres : {190.0f, 210.0f}) {
    // Keeps the two shots apart, because shots in the same instant are merged into one.
    RunSeconds(0.1f);
    const Object* shot = Templates::Load("Shoot_Low")->Clone(Vec3(0, 0, metres));
    EXPECT_EQ(shot->Get<SoundSource>()->clip->name.starts_with("battle/cannon_far"), metres > 200);
  }
}

TEST_F(SoundTest, ShotsInOneInstantSoundAsOne) {
  const auto shoot = [this] {
    return Build(R"(<Object><SoundSource clip="battle/cannon1"/><RandomPitch/></Object>)")
        ->Get<SoundSource>()
        ->IsPlaying();
  };
  EXPECT_TRUE(shoot());
  // No time has passed since the first shot, so the second is silenced. A tenth of a second later
  // the clip may sound again.
  EXPECT_FALSE(shoot());
  RunSeconds(0.1f);
  EXPECT_TRUE(shoot());
}

TEST_F(SoundTest, ACallIsHeardOverTheBandTheFightAndAFanfare) {
  const SoundSource& band = Templates::Spawn("MusicManager")->Require<SoundSource>();
  RunSeconds(1);
  const SoundSource* blades = SoundManager::Play(boarding_saber);
  RunSeconds(0.1f);
  // Fighting sounds do not push the band back. The call made next does, and it also holds down
  // what starts after it, such as the fanfare and the pistols.
  EXPECT_EQ(band.Presence(), 1);
  const SoundSource* call = SoundManager::Play(under_attack);
  const SoundSource* fanfare = SoundManager::Play(mission_succeed);
  const SoundSource* pistols = SoundManager::Play(boarding_pistols);
  RunSeconds(0.2f);
  for (const SoundSource* other : {&band, blades, fanfare, pistols}) EXPECT_LT(other->Presence(), 0.5f);
  EXPECT_EQ(call->Presence(), 1);

  ASSERT_TRUE(RunUntil([&] { return !call->IsPlaying(); }, 4));
  RunSeconds(1.2f);
  EXPECT_EQ(fanfare->Presence(), 1);
  // The call is over but the fanfare still plays, so the band is halfway back. Its volume stays at
  // 1, as presence is kept apart from the volume setting.
  EXPECT_EQ(band.Presence(), 0.5f);
  EXPECT_EQ(band.volume, 1);
  RunSeconds(6);
  EXPECT_EQ(band.Presence(), 1);
}

TEST_F(SoundTest, NoClipIsHeardTwiceRunningAndEachAsOftenAsTheOthers) {
  SoundPack pack;
  for (const char* name : {"ui/click", "ui/back", "ui/page"}) pack.clip.push_back(Sound::Load(name));
  std::map<std::string, int> heard;
  std::string last;
  for (int i = 0; i < 900; ++i) {
    const std::string name = pack.GetClip()->name;
    ASSERT_NE(name, last);
    // Remembers the clip for the next comparison and counts it in one step. With three clips and
    // 900 draws, an even share is 300.
    ++heard[last = name];
  }
  for (const auto& [name, times] : heard) EXPECT_NEAR(times, 300, 60) << name;
}

TEST_F(SoundTest, TheBandFollowsTheFightAndTheSettings) {
  const SoundSource& band = Templates::Spawn("MusicManager")->Require<SoundSource>();
  const MusicManager& manager = *MusicManager::instance;
  RunSeconds(0.4f);
  EXPECT_FALSE(band.IsPlaying());
  RunSeconds(0.2f);
  EXPECT_EQ(band.clip, manager.clipExploration[0]);

  Player::attackTown = true;
  // The old tune fades before the clip is changed, so it must still be the exploration one when it
  // has become quiet.
  ASSERT_TRUE(RunUntil([&] { return band.volume < 0.5f; }, 4.5f));
  EXPECT_EQ(band.clip, manager.clipExploration[0]);
  RunSeconds(0.6f);
  // Holds on to the clip itself, since the band's own pointer moves on to another one when this
  // ends.
  const std::shared_ptr<Sound> first = band.clip;
  EXPECT_TRUE(std::ranges::count(manager.clipBattle, first));
  RunSeconds(first->seconds + 1);
  EXPECT_TRUE(std::ranges::count(manager.clipBattle, band.clip));
  EXPECT_NE(band.clip, first);

  MUI_data::SetFloat(eSlider::volumeMusic, 0.25f);
  RunFrames();
  EXPECT_EQ(band.volume, 0.25f);
  MUI_data::Set(eCheck::music, false);
  RunFrames();
  EXPECT_FALSE(band.IsPlaying());
}

}  // namespace
