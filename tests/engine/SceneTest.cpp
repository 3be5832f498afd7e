/*
 * Tests the life of scene objects: their hooks, updates, tasks, messages, destruction, loading
 * from markup, templates and layouts. Witness components write what happens to them into one
 * shared list, and Events() returns and empties it, so a test compares the exact order since its
 * last look. Much work is put off to the frame, so the tests call RunFrames or RunSeconds between
 * an action and its check. Started() gives a Witness that has already been through its first
 * frame, with the list emptied.
 */
#include <utility>

#include "support/EngineTest.h"

namespace {

// Shared by all witnesses and emptied only by Events(), so each call to it also marks the start of
// the next comparison.
std::vector<std::string> events;

/// What happened since the last call.
std::string Events() { return Str::Join(std::exchange(events, {}), " "); }

}  // namespace

ENUM(eRig, square, lateen);

struct Berth {
  int depth = 0;
  Ref<Object> buoy;
};

RECORD(Berth, FIELDS(depth, buoy));

/// Reports its hooks, and has a field and a message of every kind.
class Witness : public Component {
public:
  Ref<Object> other;
  std::vector<Ref<Witness>> crew;
  std::vector<Berth> berths;
  eRig rig = eRig::square;
  Color paint;
  bool hideWhenEnabled = false;

  void SetRig(eRig newRig) { rig = newRig; }
  // Changes the sender's own record, which shows that a message can carry an answer back by
  // reference.
  void Sound(Berth& berth) const { berth.depth = 7; }
  void Note(const std::string& what) const { events.push_back(object->name + "." + what); }

  // Runs to the first wait at once. The rest follows one frame later, and "done" comes in the same
  // frame in which the nested task ends.
  Task Count() {
    Note("0");
    co_await NextFrame();
    Note("1");
    co_await Nested();
    Note("done");
  }

  Task Nested() {
    co_await Frames(2);
    Note("3");
  }

  Task Wait(bool realTime) {
    co_await (realTime ? RealSeconds(1) : Seconds(1));
    Note(realTime ? "real" : "scaled");
  }

  Task FollowOther() {
    co_await NextFrame();
    Note(other->name);
  }

private:
  void OnCreated() override { Note("created"); }
  void Start() override { Note("start"); }
  void OnDisabled() override { Note("disabled"); }
  // Tells whether the referenced object can still be reached while this one is being destroyed.
  void OnDestroyed() override { Note(other ? "destroyed-with-other" : "destroyed"); }

  void OnEnabled() override {
    Note("enabled");
    // Noted before the switch, since switching off runs OnDisabled right inside this hook.
    if (hideWhenEnabled) object->SetActive(false);
  }
};

// Fields named here can be set from markup, and methods named here can be called by name through
// Send. Wait and FollowOther are not listed, so the tests start them directly.
COMPONENT(Witness, FIELDS(other, crew, berths, rig, paint, hideWhenEnabled), MESSAGES(SetRig, Sound, Note, Count));

class Ticker : public Component {
public:
  int updates = 0;

private:
  void Update() override { ++updates; }
};

COMPONENT(Ticker);

/// Moves its object to another parent as it is switched off.
class Deserter : public Component {
public:
  Ref<Object> refuge;

private:
  // Changes the tree in the middle of a destruction, which upsets a walk over the children that
  // does not expect it.
  void OnDisabled() override { object->SetParent(refuge); }
};

COMPONENT(Deserter);

namespace {

class SceneTest : public EngineTest {
protected:
  // The frame lets Start run, and the call to Events() throws away the hooks noted so far. Tests
  // that use this see just what they cause themselves.
  Witness& Started(std::string_view xml = "<Object name='a'><Witness/></Object>") {
    Object* root = Build(xml);
    RunFrames();
    Events();
    return root->Require<Witness>();
  }
};

void ExpectNear(Vec3 actual, Vec3 expected) {
  EXPECT_LT(Distance(actual, expected), 0.001f) << actual.x << " " << actual.y << " " << actual.z;
}

TEST_F(SceneTest, HooksRunOnFirstActivationAndMaySwitchTheirOwnObject) {
  // Nothing may run while the object is inactive, not even the creation hook.
  Object* a = Build(R"(<Object name="a" active="false"><Witness/>
                         <Object name="b"><Witness hideWhenEnabled="true"/></Object></Object>)");
  RunFrames();
  EXPECT_EQ(Events(), "");
  a->SetActive(true);
  // Both objects are created before either is enabled, so a hook can count on the others. The
  // inner one then switches itself off within its own hook.
  EXPECT_EQ(Events(), "a.created b.created a.enabled b.enabled b.disabled");
  RunFrames(2);
  a->SetActive(false);
  a->SetActive(true);
  RunFrames();
  // The outer object starts once and not again after being switched off and on. The inner one has
  // turned itself off, so it neither starts nor follows its parent.
  EXPECT_EQ(Events(), "a.start a.disabled a.enabled");
}

TEST_F(SceneTest, UpdatesFollowTheSwitchesOnceAFrame) {
  std::vector<Ticker*> tickers;
  for (int i = 0; i < 3; ++i) tickers.push_back(Object::Create("t")->Add<Ticker>());
  RunFrames(2);
  tickers[0]->Enable(false);
  RunFrames(2);
  tickers[0]->Enable(true);
  tickers[2]->object->SetActive(false);
  RunFrames(2);
  // Of the three rounds of two frames the first ticker misses the second and the last ticker the
  // third, which leaves 4 updates each against 6.
  EXPECT_EQ(tickers[0]->updates, 4);
  EXPECT_EQ(tickers[1]->updates, 6);
  EXPECT_EQ(tickers[2]->updates, 4);
}

TEST_F(SceneTest, DestructionWaitsForTheFrameAndEmptiesReferences) {
  const Ref<Witness> a = &Started("<Object name='a'><Witness other='b'/><Ticker/><Object name='b'/></Object>");
  const Ref<Object> b = a->other;
  const Ref<Ticker> ticker = a->object->Get<Ticker>();
  ticker->DestroyComponent();
  // The delay is counted in game time: the object outlasts the 0.4 seconds below and is gone 0.2
  // seconds later.
  a->object->Destroy(0.5f);
  // Destroyed, but still reachable until the frame has run.
  EXPECT_TRUE(ticker);
  RunSeconds(0.4f);
  EXPECT_TRUE(a && !ticker);
  RunSeconds(0.2f);
  EXPECT_EQ(Events(), "a.disabled a.destroyed-with-other");
  // Likely to take the places that have just become free, where a reference that remembers only a
  // place would find them.
  Build("<Object><Witness/><Object/></Object>");
  EXPECT_FALSE(a || b) << "new objects must not revive old references";
}

TEST_F(SceneTest, WhatMovesWhileItIsDestroyedGoesOnceAndWhole) {
  const Ref<Object> ship = Object::Create("ship"), boat = Object::Create("boat", ship), port = Object::Create("port");
  // As it is switched off, the boat moves from the dying ship to the port. It was already doomed
  // and must not survive there.
  boat->Add<Deserter>()->refuge = port;
  ship->Destroy();
  RunFrames();
  EXPECT_FALSE(boat);
  EXPECT_EQ(port->ChildCount(), 0);

  Object::Create("raft")->Add<Deserter>()->refuge = port;
  // Here the raft flees to another root while the roots are being cleared, and none may be left
  // over.
  Scene::Clear();
  EXPECT_TRUE(Scene::Roots().empty());
}

TEST_F(SceneTest, AnAsynchronousLoadReportsItsProgress) {
  AddContent("scenes/Next.xml", "<Scene/>");
  Scene::LoadAsync("Next");
  EXPECT_EQ(Scene::LoadProgress(), 0);
  RunFrames(3);
  // The progress is complete, yet the old scene stays for this frame. The change comes with the
  // fourth.
  EXPECT_EQ(Scene::LoadProgress(), 1);
  EXPECT_NE(Scene::Name(), "Next") << "the full bar is drawn once";
  RunFrames();
  EXPECT_EQ(Scene::Name(), "Next");
}

TEST_F(SceneTest, ReparentingKeepsTheWorldPlacement) {
  Object* ship = Build("<Object pos='10 0 0' rot='0 90 0' scale='2'><Object name='mast' pos='0 0 1'/></Object>");
  Object* mast = ship->Find("mast");
  // The mast is 1 ahead of a ship of scale 2 that faces +x, so it stands at 10 + 2 = 12.
  ExpectNear(mast->Position(), {12, 0, 0});
  ship->Move(kUp);
  mast->SetParent(Build("<Object pos='0 5 0' rot='30 10 0' scale='4'/>"));
  ExpectNear(mast->Position(), {12, 1, 0});
  ExpectNear(mast->Forward(), kRight);
  // Under a parent of scale 4 the local scale has to become 0.5 to keep the world scale of 2.
  ExpectNear(mast->WorldScale(), Vec3(2));
}

TEST_F(SceneTest, CloneLeadsInnerReferencesIntoTheCopy) {
  // Shows the ways to refer to an object: from the root, as all children of a path, and by name
  // anywhere below.
  Build(R"(<Object name="outside"/>
           <Object name="a"><Witness other="/outside" crew="deck/*" rig="lateen"><berths depth="3" buoy="~c"/></Witness>
             <Object name="deck"><Object name="b"><Witness/></Object><Object name="c"><Witness/></Object></Object>
           </Object>)");
  Object* copy = Scene::Find("a")->Clone({1, 2, 3});
  const Witness& witness = copy->Require<Witness>();
  // What lies outside the copied tree is still shared, while references into the tree must lead to
  // the copy's own objects.
  EXPECT_EQ(witness.other, Scene::Find("outside"));
  EXPECT_EQ(witness.crew.at(1)->object, copy->Find("deck/c"));
  EXPECT_EQ(witness.berths.at(0).buoy, copy->Find("deck/c"));
  EXPECT_EQ(witness.rig, eRig::lateen);
}

TEST_F(SceneTest, MessagesConvertTheirArgumentsAndReportMismatches) {
  Witness& a = Started("<Object name='a'><Witness/><Object name='b'><Witness/></Object></Object>");
  // The text is converted to the enum that the method takes.
  EXPECT_TRUE(a.object->Send("SetRig", "lateen"));
  EXPECT_EQ(a.rig, eRig::lateen);
  Berth berth;
  a.object->Send("Sound", berth);
  EXPECT_EQ(berth.depth, 7);
  a.object->Broadcast("Note", "hi");
  EXPECT_EQ(Events(), "a.hi b.hi");

  a.object->Send("Sound", 3);
  EXPECT_TRUE(TakeError("does not suit"));
  // Send merely returns false when nothing answers, SendRequired reports it as an error.
  EXPECT_FALSE(a.object->Send("Unknown"));
  a.object->SendRequired("Unknown");
  EXPECT_TRUE(TakeError("no receiver"));
}

TEST_F(SceneTest, TasksCountFramesExactly) {
  Started().object->Send("Count");
  // The two frames of the nested task begin after "1", so one frame passes silently before it
  // ends.
  for (const char* expected : {"a.0", "a.1", "", "a.3 a.done"}) {
    EXPECT_EQ(Events(), expected);
    RunFrames();
  }
}

TEST_F(SceneTest, OnlyRealTimePassesInAPause) {
  Witness& a = Started();
  a.StartTask(a.Wait(false));
  a.StartTask(a.Wait(true));
  // Stops game time, so just the wait in real time can end during the next two seconds.
  Time::SetScale(0);
  RunSeconds(2);
  EXPECT_EQ(Events(), "a.real");
  Time::SetScale(2);
  // At scale 2 a game second takes half a real one, which is 30 frames of a sixtieth. After 29 it
  // must still be waiting.
  RunFrames(29);
  EXPECT_EQ(Events(), "");
  RunFrames();
  EXPECT_EQ(Events(), "a.scaled");
}

TEST_F(SceneTest, TasksEndWhenStoppedDeactivatedOrFailing) {
  Witness& a = Started();
  a.StartTask(a.Wait(false)).Stop();
  const TaskHandle counting = a.StartTask(a.Count());
  // Switching off ends the running task, and switching on again does not bring it back.
  a.object->SetActive(false);
  a.object->SetActive(true);
  EXPECT_FALSE(counting.IsRunning());
  // The reference was left unset, so the task fails when it resumes. The failure must be reported
  // without ending the frame loop.
  a.StartTask(a.FollowOther());
  // Longer than the wait or the count would take, so a task that had survived would show in the
  // events.
  RunSeconds(2);
  EXPECT_EQ(Events(), "a.0 a.disabled a.enabled");
  EXPECT_TRUE(TakeError("never set"));
}

TEST_F(SceneTest, ALoadWaitsForTheFrameAndSparesWhatIsKept) {
  AddContent("scenes/Next.xml", "<Scene><Object name='n'><Witness/></Object></Scene>");
  Started();
  const Ref<Object> kept = Object::Create("kept");
  kept->KeepAcrossScenes();
  Scene::Load("NEXT");
  // Loading has only been asked for, so the old scene is still untouched.
  EXPECT_EQ(Events(), "");
  RunFrames();
  // The old scene is gone before the new one is built. Its witness has not started yet, which is
  // left to a later frame.
  EXPECT_EQ(Events(), "a.disabled a.destroyed n.created n.enabled");
  EXPECT_EQ(Scene::Name(), "Next");
  EXPECT_TRUE(kept);

  Scene::Load("nowhere");
  // A missing scene is discovered in the frame that loads it, not in the call that asks for it.
  EXPECT_THROW(RunFrames(), ContentError);
}

TEST_F(SceneTest, TemplatesTakeParametersSlotsAndAmendments) {
  // Attributes of the template are its parameters with their defaults, and one may be computed
  // from another. With size 3 6, half is 3, Inside stands at 3 - 1 = 2 and 3 > 2 picks lateen. The
  // empty lid leaves out its object.
  AddContent("templates/test/Crate.xml", R"(
    <Template size="2 4" paint="brass" lid="" half="{size.y / 2}">
      <Object size="{size}"><Witness paint="{paint}" rig="{size.x > 2 ? 'lateen' : 'square'}"/>
        <Object name="Inside" pos="0 {half - 1}"><Slot/></Object>
        <Object if="{lid}" name="Lid"/>
      </Object>
    </Template>)");
  // A component given here amends the one in the template, At reaches an object inside it, and the
  // remaining children go into the slot. Counting from 0, the two repeats are rum0 and rum1.
  Object* crate = Build(R"(
    <Use template="TEST/crate" size="3 6" layer="MUI"><Witness other="~rum1"/>
      <At path="Inside" tag="hold"/>
      <Repeat count="2"><Object name="rum{i}"/></Repeat>
    </Use>)");
  const Witness& witness = crate->Require<Witness>();
  EXPECT_EQ(crate->name, "Crate");
  // The amendment was merged into the existing Witness and did not add a second.
  EXPECT_EQ(crate->Components().size(), 1u);
  EXPECT_EQ(witness.rig, eRig::lateen);
  EXPECT_EQ(witness.paint, Hex(0xC9A24B));
  EXPECT_EQ(witness.other->Path(), "Crate/Inside/rum1");
  EXPECT_EQ(witness.other->Layer(), Layers::Index("MUI"));
  EXPECT_FALSE(crate->Find("Lid"));
  ExpectNear(Scene::FindWithTag("hold")->Position(), {0, 2, 0});

  // Drops what building the crate has noted, so that the check below sees the loading alone.
  Events();
  Templates::Load("test/Crate");
  EXPECT_EQ(Events(), "") << "a template lies dormant";
  // Without parameters the default width of 2 applies, which is not above 2.
  EXPECT_EQ(Templates::Spawn("test/Crate")->Require<Witness>().rig, eRig::square);
}

TEST_F(SceneTest, LayoutsPlaceTheirChildren) {
  // The column starts at y = 0 and goes down, its left edge at -3 because the widest child is 6.
  Object* column = Build(R"(
    <Column gap="1" align="left" anchor="top">
      <Object name="wide" size="6 2"/>
      <Row name="row" gap="1" anchor="left"><Object name="a" size="1 1"/><Object name="b" size="1 1" scale="2"/></Row>
      <Grid columns="2" cell="1 1"><Repeat count="3"><Object name="g{i}"/></Repeat></Grid>
    </Column>)");
  ExpectNear(column->Find("wide")->Position(), {0, -1, 0});
  ExpectNear(column->Find("row/a")->Position(), {-2.5f, -4, 0});
  // The doubled scale counts in the layout: after 1 for the first and 1 of gap it fills -1 to 1.
  // It also makes the row 2 high, from -3 to -5.
  ExpectNear(column->Find("row/b")->Position(), {0, -4, 0});
  // The third cell opens the second line of the grid. The grid begins at -6 after the gap, so that
  // line is centred at -7.5.
  ExpectNear(column->Find("~g2")->Position(), {-2.5f, -7.5f, 0});
}

TEST_F(SceneTest, MistakesNameTheirLineAndTheRestStillLoads) {
  Object* root = Build("<Object pso='1'>\n<Witness rig='lateen'\nothre='x' other='nowhere'/>\n<Witless/></Object>");
  EXPECT_TRUE(TakeError("test:1: \"pso\""));
  EXPECT_TRUE(WasLogged("test:3: Witness.other: there is no object \"nowhere\""));
  EXPECT_TRUE(TakeError("test:3: Witness has no field \"othre\""));
  EXPECT_TRUE(TakeError("test:4: there is no component \"Witless\""));
  // The valid attribute of the same component takes effect in spite of the faulty ones beside it.
  EXPECT_EQ(root->Require<Witness>().rig, eRig::lateen);
}

TEST_F(SceneTest, AMistakenParameterIsBlamedOnTheLineThatGaveIt) {
  AddContent("templates/test/Inner.xml", "<Template to=''><Object><Witness other='{to}'/></Object></Template>");
  AddContent("templates/test/Outer.xml", "<Template aim=''><Use template='test/Inner' to='{aim}'/></Template>");
  Build("<Object>\n<Use template='test/Outer' aim='nowhere'/></Object>");
  EXPECT_TRUE(TakeError("test:2: Witness.other"));
}

}  // namespace
