/*
 * Checks everything above the deck, and some of what lies around it, on real ship models: masts,
 * yards, sails, ropes, emblems, flags, crew, wake and engine. Tests launch a ship, change the
 * wind, her mode, damage or a setting, and let time run, because the parts follow such changes
 * gradually. Wind, settings and the flag refresh are static and shared, so they are set before the
 * frames that should show them.
 */
#include "engine/audio/SoundSource.h"
#include "engine/render/Particles.h"
#include "ships/crew/CrewManager.h"
#include "ships/fittings/Killwater.h"
#include "ships/fittings/SteamEngine.h"
#include "ships/flags/Flag.h"
#include "ships/rigging/RigBuilder.h"
#include "ships/rigging/RigElement.h"
#include "ships/rigging/RopesBuilder.h"
#include "ships/rigging/Yard.h"
#include "ships/sails/Sail.h"
#include "ships/sails/SailSymbolsData.h"
#include "state/Player.h"
#include "support/ModelTest.h"

namespace {

constexpr int kBrig = 651, kSchooner = 403, kFrigate = 951, kSteamer = 2151;

class RiggingTest : public ModelTest {
protected:
  static RigElement* Find(const Ship& ship, RigSegment segment, RigLevel level, RigType type,
                          SailType sail = SailType::none) {
    // Callers use the result without checking it, so they may only ask for parts that the model
    // really has.
    return ship.object->GetInChildren<RigBuilder>()->FindElement(segment, level, type, sail);
  }
  static Sail& ForeCourse(const Ship& ship) {
    // The lowest square sail of the fore mast serves as the sample sail in the tests below.
    return Find(ship, RigSegment::fore_mast, RigLevel::deck, RigType::sail, SailType::square)->object->Require<Sail>();
  }
  static const Material& MaterialOf(const Component& part) {
    return *part.object->Require<Renderer>().SharedMaterial();
  }
};

}  // namespace

TEST_F(RiggingTest, PartsHangFromWhatCarriesThemAndOnlyFixedOnesAreMerged) {
  const Ship& ship = Launch(kBrig);
  const auto fore = [&](RigLevel level, RigType type) {
    return Find(ship, RigSegment::fore_mast, level, type)->object;
  };
  EXPECT_EQ(fore(RigLevel::first, RigType::mast)->Parent(), fore(RigLevel::deck, RigType::mast));
  EXPECT_EQ(fore(RigLevel::first, RigType::yard)->Parent(), fore(RigLevel::first, RigType::mast));
  EXPECT_EQ(ForeCourse(ship).object->Parent(), fore(RigLevel::deck, RigType::yard));
  // The fixed mast no longer draws itself since its mesh has been merged, while the yard must turn
  // and so keeps its own renderer.
  EXPECT_FALSE(fore(RigLevel::deck, RigType::mast)->Require<Renderer>().IsEnabled());
  EXPECT_TRUE(fore(RigLevel::deck, RigType::yard)->Require<Renderer>().IsEnabled());
}

TEST_F(RiggingTest, AnUpgradeAddsItsSailsWithoutRenumberingTheOthers) {
  Ship& plain = Launch(kBrig);
  Ship& improved = Launch(kBrig, {eUpgrade::yard_Sail, eUpgrade::stay_Sail});
  // The two counts are added together, as the extra sails may fall under either of them.
  EXPECT_EQ(improved.sailsCount[0] + improved.sailsCount[1], plain.sailsCount[0] + plain.sailsCount[1] + 3);
  EXPECT_EQ(int(plain.object->GetAllInChildren<Sail>().size()), plain.sailsCount[0] + plain.sailsCount[1]);
  const auto all = SailSymbolsData::FillPaintSailsElements(&improved, true);
  for (const SailElementInfo& sail : SailSymbolsData::FillPaintSailsElements(&plain, true))
    EXPECT_EQ(SailSymbolsData::FindPaintSailsElement(sail.uid, all)->path, sail.path);
}

TEST_F(RiggingTest, RopesEndOnTheirHooksAndThinOutWithTheQuality) {
  const RopesBuilder& ropes = *Launch(kBrig).object->GetInChildren<RopesBuilder>();
  Weather::windDir = kRight;
  RunSeconds(2);
  for (const auto& [list, renderer] : {std::pair(&ropes.ropesStatic, ropes.readyRopesStatic.get()),
                                       std::pair(&ropes.ropesDynamic, ropes.readyRopesDynamic.get())}) {
    // Six vertices per rope, in the order of the list, which makes vertex 0 the start of the first
    // rope.
    ASSERT_EQ(renderer->mesh->vertices.size(), 6 * list->size());
    const Rope& rope = list->front();
    // The vertex lies on the rope's surface, so it is one girth away from the hook and not on it.
    EXPECT_NEAR(Distance(renderer->object->ToWorld(renderer->mesh->vertices[0]), rope.fromT->Position()),
                rope.fromGirth, 0.01f);
  }
  // The running ropes are dropped first: both kinds show at 0.6, the standing ones alone at 0.5
  // and neither at 0.25.
  for (const auto& [quality, standing, running] :
       {std::tuple(0.6f, true, true), {0.5f, true, false}, {0.25f, false, false}}) {
    MUI_data::SetFloat(eSlider::graphicsQuality, quality);
    RunFrames();
    EXPECT_EQ(ropes.readyRopesStatic->IsEnabled(), standing);
    EXPECT_EQ(ropes.readyRopesDynamic->IsEnabled(), running);
  }
}

TEST_F(RiggingTest, YardsBraceRoundAndBoomsSwingToLeeward) {
  const Ship& ship = Launch(kBrig);
  Weather::windDir = kRight;
  // Yards and booms need time to swing, so the angles are read after four seconds.
  RunSeconds(4);
  EXPECT_NEAR(Find(ship, RigSegment::fore_mast, RigLevel::deck, RigType::yard)->object->Require<Yard>().turn, 25, 1.3f);
  EXPECT_NEAR(Find(ship, RigSegment::grot_mast, RigLevel::deck, RigType::backyard)->object->Require<Yard>().turn, -35,
              1.8f);
}

TEST_F(RiggingTest, ASquareSailDrawsOnlyWhenSetWithTheWindBehindIt) {
  Ship& ship = Launch(kBrig);
  const auto drop = [&] {
    // Six seconds let the sail finish moving; its height then reads 1 when set and 0.1 when taken
    // in.
    RunSeconds(6);
    return ForeCourse(ship).object->LocalScale().y;
  };
  EXPECT_NEAR(drop(), 0.1f, 0.01f);
  ship.FullSail();
  EXPECT_NEAR(drop(), 1, 0.01f);
  ship.mode = eShipMode::guns;
  EXPECT_NEAR(drop(), 0.1f, 0.01f) << "the courses are taken in for battle";
  // Back in sailing mode the course would be set again, so what furls it next is the head wind
  // alone.
  ship.mode = eShipMode::sail;
  Weather::windDir = -kForward;
  EXPECT_NEAR(drop(), 0.1f, 0.01f);
}

TEST_F(RiggingTest, DamagePassesFromSailToSailAndTheEmblemOutlastsIt) {
  Ship& ship = Launch(kBrig);
  ship.FullSail();
  Sail& course = ForeCourse(ship);
  const SailSymbol* emblem = SailSymbolsData::GetSymbols().front();
  course.SetSailSymbol(emblem, kWhite, kBlack);
  const auto lost = [&] {
    float sum = 0;
    // Each sail's state runs from 1 for whole to 0 for gone; back sails are left out because their
    // damage is counted separately.
    for (const Sail* sail : ship.object->GetAllInChildren<Sail>()) sum += sail->IsBack() ? 0 : 1 - sail->state;
    return sum;
  };
  // More than one sail can absorb, so at least two must share it; once it has been dealt out the
  // pending figure returns to 0.
  ship.sailDamage[0] = 1.5f;
  RunSeconds(7);
  EXPECT_FLOAT_EQ(lost(), 1.5f);
  EXPECT_EQ(ship.sailDamage[0], 0);

  ship.sailDamage[0] = 99;
  RunSeconds(1);
  // RepairSail returns what it did not need. The ruined sail uses up all 0.6 here; the later offer
  // of 1 meets a gap of 0.4 and hands 0.6 back.
  EXPECT_EQ(course.RepairSail(0.6f), 0);
  EXPECT_EQ(MaterialOf(course).name, "Materials/sails_damaged");
  EXPECT_FLOAT_EQ(MaterialOf(course).GetColor().a, 0.6f);
  // Damage swaps the material, so the emblem has to be carried over to the new one, and back again
  // after the repair.
  EXPECT_EQ(MaterialOf(course).GetTexture("_SymTex"), emblem->texture);
  EXPECT_FLOAT_EQ(course.RepairSail(1), 0.6f);
  EXPECT_EQ(MaterialOf(course).name, "Materials/sails_emblem");
  EXPECT_EQ(MaterialOf(course).GetTexture("_SymTex"), emblem->texture);
  EXPECT_EQ(Material::Load("Materials/sails_damaged")->GetColor().a, 1) << "the shared material is left alone";
}

TEST_F(RiggingTest, EmblemsGoOnTheCoursesOrElseOnTheForeTopsail) {
  const auto chosen = [](Ship& ship) {
    std::vector<int> priors;
    for (const SailElementInfo& sail : SailSymbolsData::FillPaintSailsElements(&ship, false))
      priors.push_back(sail.prior);
    return priors;
  };
  // The frigate offers two sails; the schooner offers one with the upgrade and none without it.
  EXPECT_EQ(chosen(Launch(kFrigate)), (std::vector{256, 512}));
  EXPECT_EQ(chosen(Launch(kSchooner, {eUpgrade::yard_Sail})), std::vector{257});
  EXPECT_TRUE(chosen(Launch(kSchooner)).empty());
  // A symbol's number holds its pack in the part above 65536 and its place below, so a bare 3
  // names no known pack.
  EXPECT_EQ(SailSymbolsData::FindSymbol(13 * 65536 + 3)->pack->type, eSpecial::sailSymbolsSpecialPromotion1);
  EXPECT_EQ(SailSymbolsData::FindSymbol(3), nullptr);
}

TEST_F(RiggingTest, FlagsShowTheOwnerStreamDownwindAndFray) {
  Ship& ship = Launch(kBrig);
  Player::homeParty = eParty::spain;
  const auto flown = [&] {
    RunFrames(6);
    std::set<std::string> names;
    // A set drops repeated names and sorts them, so the text does not depend on how many flags
    // there are or their order.
    for (const Flag* flag : ship.object->GetAllInChildren<Flag>()) names.insert(MaterialOf(*flag).name);
    return Str::Join({names.begin(), names.end()}, " ");
  };
  EXPECT_EQ(flown(), "Flags/1");
  ship.party = eParty::player;
  EXPECT_EQ(flown(), "Flags/0 Flags/2");
  MUI_data::Set(eCheck::allFlagsHome, true);
  // The changed setting is taken up on request; the flags clear the request once they have handled
  // it.
  Flag::updateFlags = true;
  EXPECT_EQ(flown(), "Flags/2");
  EXPECT_FALSE(Flag::updateFlags);

  ship.manifest->sail = 0;
  RunSeconds(4);
  const Flag& flag = *ship.object->GetInChildren<Flag>();
  // The flag's right side points into the wind when the cloth streams away from it, hence the
  // negative product.
  EXPECT_LT(Dot(flag.object->Right(), Weather::windDir), -0.95f);
  EXPECT_EQ(MaterialOf(flag).GetTextureOffset("_AlphaTex").x, 0.5f);
}

TEST_F(RiggingTest, TheDeckEmptiesAsTheCrewFalls) {
  const Ship& ship = Launch(kBrig);
  const CrewManager& crew = *ship.object->GetInChildren<CrewManager>();
  const int full = ShipData::Get(kBrig).Crew, figures = int(crew.sailors.size());
  ASSERT_GT(figures, 20);
  // The reference is taken once, so the crowd must be thinned by rebuilding this same mesh and not
  // by replacing it.
  const Mesh& deck = *crew.root->Require<Renderer>().mesh;
  const int triangles = deck.TriangleCount();
  // The full crew comes again after 0 to show that the men return as well as leave.
  for (const int hands : {full, full / 2, 0, full}) {
    ship.manifest->SetCrew(hands);
    RunSeconds(2.5f);
    EXPECT_EQ(std::ranges::count_if(crew.sailors, [](const auto& sailor) { return sailor->IsActiveSelf(); }),
              figures * hands / full);
    EXPECT_EQ(crew.helmsman->IsActive(), hands > 0);
    EXPECT_NEAR(deck.TriangleCount(), triangles * hands / full, triangles / 10);
  }
}

TEST_F(RiggingTest, TheWakeAndEngineRunUnderWayAndFollowARecentredWorld) {
  MUI_data::Set(eCheck::soundBattle, true);
  Ship& ship = Launch(kSteamer);
  const Killwater& wake = *ship.object->GetInChildren<Killwater>();
  const SoundSource& engine = ship.object->GetInChildren<SteamEngine>()->object->Require<SoundSource>();
  EXPECT_EQ(wake.center->rate, 0);
  EXPECT_FALSE(engine.IsPlaying());
  ship.FullSail();
  RunSeconds(8);
  EXPECT_TRUE(engine.IsPlaying());
  // Without any particles the look at the last one below would be invalid.
  ASSERT_FALSE(wake.left->particles.empty());
  // Moving her 350 units in one go stands for the world being shifted under her; the wake already
  // laid must shift too, not stay behind.
  ship.object->Move(kRight * 350.0f);
  RunFrames();
  EXPECT_LT(Distance(wake.left->particles.back().position, ship.object->Position()), 40);
}
