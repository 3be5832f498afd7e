/*
 * Drives buttons, windows, sliders and tooltips with a simulated pointer and checks what they send
 * and how they look. PressRecorder appends a word for each message to one string, so a single
 * comparison covers both the order and the number of calls. TakeHeard empties that string as it
 * reads it, and the next check then sees only what came afterwards. A test builds its screen from
 * markup with Show, and finds the parts again by name.
 */
#include <utility>

#include "UiTest.h"
#include "engine/physics/Physics.h"
#include "engine/render/Screen.h"
#include "ui/UI.h"
#include "ui/input/SendMessageParams.h"
#include "ui/widgets/MUI_Fade.h"

/// Writes down what the pointer tells it.
class PressRecorder : public Component {
public:
  // The answer to RequiresExtInput, which markup sets through FIELDS.
  bool extended = false;
  std::string heard;

  void Down() { heard += "Down "; }
  void Up() { heard += "Up "; }
  void Click() { heard += "Click "; }
  // The answer travels back in the message's own parameter.
  void RequiresExtInput(SendMessageParams& question) const { question.bret1 = extended; }
  void DownExt(const RayHit&) { heard += "DownExt "; }
  void DragExt(const RayHit&) { heard += "DragExt "; }
  void UpExt(const RayHit&) { heard += "UpExt "; }
  void ClickExt(const RayHit&) { heard += "ClickExt "; }
  void Choose(int number) { heard += std::to_string(number); }
};
// Buttons and markup reach these by name, so a method left out of the list could not be called
// from a screen.
COMPONENT(PressRecorder, FIELDS(extended),
          MESSAGES(Down, Up, Click, RequiresExtInput, DownExt, DragExt, UpExt, ClickExt, Choose));

class Buttons : public UiTest {
protected:
  std::string TakeHeard(std::string_view name) {
    return std::exchange(Named(name)->Require<PressRecorder>().heard, "");
  }
};

TEST_F(Buttons, ATapClicksButALongDragOrASecondFingerDoesNot) {
  Show(R"(<Use template="ui/Button" name="A"><PressRecorder/></Use>)");
  Click("A");
  EXPECT_EQ(TakeHeard("A"), "Down Up Click ");

  PressAt(PointOf("A"));
  // A held button shrinks to 0.95 of its size. Dragging 37 to the side gives the size back while
  // the pointer is still down, and the release then brings Up without Click.
  EXPECT_FLOAT_EQ(Named("A")->LocalScale().x, 0.95f);
  MoveTo(PointOf("A") + Vec2(37, 0));
  EXPECT_EQ(Named("A")->LocalScale(), kOne);
  Release();
  EXPECT_EQ(TakeHeard("A"), "Down Up ");

  // Both fingers go down before either lifts: 0 down, 1 down, 0 up, 1 up. The frame after each
  // event keeps them from arriving together.
  for (const TouchPhase phase : {TouchPhase::began, TouchPhase::ended}) {
    for (const int finger : {0, 1}) {
      Input::PostTouch(finger, phase, PointOf("A", {0, 4 * finger}));
      RunFrames();
    }
  }
  EXPECT_EQ(TakeHeard("A"), "Down Up ");
}

TEST_F(Buttons, ExtendedInputOutlastsADrag) {
  Show(R"(<Use template="ui/Button" name="A"><PressRecorder extended="true"/></Use>
          <Use template="ui/Button" name="B" pos="0 3"/>)");
  Click("A");
  // The extended messages come in addition to the plain ones, and UpExt arrives last, after
  // ClickExt.
  EXPECT_EQ(TakeHeard("A"), "Down DownExt Up Click ClickExt UpExt ");
  PressAt(PointOf("A"));
  MoveTo(PointOf("B"));
  Release();
  // Released over B, A still hears the end of the press but gets neither Click nor ClickExt. Up
  // and UpExt arrive twice, so a receiver has to bear the repeat.
  EXPECT_EQ(TakeHeard("A"), "Down DownExt DragExt Up Up UpExt UpExt ");
}

TEST_F(Buttons, AContinuousButtonClicksOnEveryFrameWhileHeld) {
  Show(R"(<Use template="ui/Button" name="A"><PressRecorder/><MUI_Continous/></Use>)");
  PressAt(PointOf("A"));
  RunFrames(2);
  Release();
  // With MUI_Continous there is no Down or Up at all, just one Click after another.
  EXPECT_EQ(TakeHeard("A"), "Click Click Click ");
}

TEST_F(Buttons, AButtonHiddenWhileHeldSpringsBack) {
  Show(R"(<Use template="ui/Button" name="A"><MUI_click_Effect offset2="0 -1"/></Use>)");
  PressAt(PointOf("A"));
  // No release reaches a hidden button, so hiding has to undo the scale, the offset and the
  // material by itself. Otherwise it would come back looking pressed.
  Named("A")->SetActive(false);
  EXPECT_EQ(Named("A")->LocalScale(), kOne);
  EXPECT_EQ(Named("A")->LocalPosition(), kZero);
  EXPECT_EQ(Named("A")->Require<Renderer>().SharedMaterial()->name, "ui/button-plain");
}

TEST_F(Buttons, AButtonPassesItsArgumentUnlessDisabled) {
  Show(
      R"(<Object name="Shop"><PressRecorder/><Use template="ui/Button" name="A" target=".." call="Choose" arg="0"/></Object>)");
  UI::SetEnabled(Named("A"), false);
  Click("A");
  UI::SetEnabled(Named("A"), true);
  Click("A");
  // A single "0" shows that the disabled click sent nothing. The argument is text in the markup
  // but reaches Choose as an int.
  EXPECT_EQ(TakeHeard("Shop"), "0");
}

TEST_F(Buttons, TheFrontWindowTakesClicksAndTheBackKey) {
  Show(R"(<Use template="ui/Window" name="Back" size="18 10">
            <Use template="ui/Button" name="A" pos="-6 0"><PressRecorder/></Use>
          </Use>
          <Use template="ui/Window" name="Front" size="5 4" level="1"/>)");
  // Front is 5 wide and A lies 6 to the left, so the two do not overlap. The front window takes
  // the click all the same: it blocks what is behind it, not just what it covers.
  Click("A");
  EXPECT_EQ(TakeHeard("A"), "");
  // One press closes one window, the front one first.
  Tap(Key::Escape);
  EXPECT_FALSE(Named("Front")->IsActive());
  EXPECT_TRUE(Named("Back")->IsActive());
  Tap(Key::Escape);
  EXPECT_FALSE(Named("Back")->IsActive());
}

TEST_F(Buttons, AFadedSwitchHappensInTheDarkAndEndsClear) {
  Show(R"(<Use template="ui/Button" name="A"><MUI_click_ShowHideObjects objectToHide="." fadeTime="0.5"/></Use>)");
  Click("A");
  // With a fade time of 0.5 the screen is dark at 0.5 seconds and clear again at 1. The checks
  // fall at 0.4, before the switch, at 0.9, after it but still fading, and at 1.3, when all is
  // over.
  RunSeconds(0.4f);
  EXPECT_TRUE(Named("A")->IsActive());
  RunSeconds(0.5f);
  EXPECT_FALSE(Named("A")->IsActive());
  EXPECT_TRUE(MUI_Fade::IsFading());
  RunSeconds(0.4f);
  EXPECT_FALSE(MUI_Fade::IsFading());
}

TEST_F(Buttons, SlidersAndCheckboxesEditTheSettings) {
  Show(R"(<Use template="ui/Window"><Use template="ui/Slider" name="Volume" val="volumeMusic"/>
          <Use template="ui/Checkbox" name="Music" pos="0 2" option="music"/></Use>)");
  PressAt(PointOf("Volume"));
  EXPECT_NEAR(MUI_data::GetFloat(eSlider::volumeMusic), 0.5f, 0.01f);
  // Far beyond the left end and below the slider: the drag goes on outside it, and the value stops
  // at exactly 0.
  MoveTo(PointOf("Volume", {-9, -3}));
  Release();
  EXPECT_EQ(MUI_data::GetFloat(eSlider::volumeMusic), 0);

  // The option starts switched on, so one click turns it off.
  Click("Music");
  EXPECT_FALSE(MUI_data::Get(eCheck::music));
  EXPECT_EQ(Named("Music")->Require<Renderer>().SharedMaterial()->name, "ui/check-off");
}

TEST_F(Buttons, ATooltipWaitsNamesTheKeyAndStaysOnScreen) {
  // Placed near the lower right corner, where a tooltip that simply followed its button would
  // stick out on two sides.
  Show(R"(<Use template="ui/IconButton" name="A" pos="12.5 -6.9" tooltip="tDialogYes" shortcut="Pause"/>)");
  MoveTo(PointOf("A"));
  // The delay lies between 0.3 and 0.6 seconds, so the first check finds nothing and the second
  // finds the tooltip.
  RunSeconds(0.3f);
  EXPECT_FALSE(Named("Tooltip")->IsActive());
  RunSeconds(0.3f);
  ASSERT_TRUE(Named("Tooltip")->IsActive());
  EXPECT_EQ(TextOf("Tooltip/Text"), "Yes\nKey: P");
  const Bounds box = Named("Tooltip/Background")->Require<Renderer>().WorldBounds();
  EXPECT_LE(box.max.x, 5 * Screen::Aspect());
  EXPECT_GE(box.min.y, -5);
  MoveTo({10, 10});
  EXPECT_FALSE(Named("Tooltip")->IsActive());
}

TEST_F(Buttons, APressedButtonNeedsNoTooltip) {
  Show(R"(<Use template="ui/IconButton" name="A" tooltip="tDialogYes"/>
          <Use template="ui/IconButton" name="B" tooltip="tDialogYes"/>)");
  Named("B")->SetActive(false);
  Click("A");
  RunSeconds(0.7f);
  // A small move that stays on the button must not start the wait afresh after a click.
  MoveTo(PointOf("A") + Vec2(8, 0));
  RunSeconds(0.7f);
  EXPECT_FALSE(Named("Tooltip")->IsActive());

  // Nor does the one that takes its place.
  MoveTo({10, 10});
  Click("A");
  // B lies exactly where A was, so the pointer is over a new button without having moved.
  Named("A")->SetActive(false);
  Named("B")->SetActive(true);
  RunSeconds(0.7f);
  EXPECT_FALSE(Named("Tooltip")->IsActive());
  Named("A")->SetActive(true);
  Named("B")->SetActive(false);
  // Leaving and coming back ends the silence that the click began.
  MoveTo({10, 10});
  MoveTo(PointOf("A"));
  RunSeconds(0.7f);
  EXPECT_TRUE(Named("Tooltip")->IsActive());
}

TEST_F(Buttons, ATooltipHidesNeitherItsButtonNorTheNextOnes) {
  Show(R"(<Row gap="0.1"><Use template="ui/IconButton" name="A" tooltip="tDialogYes"/>
                         <Use template="ui/IconButton" name="B" tooltip="tDialogYes"/></Row>
          <Use template="ui/IconButton" name="C" pos="0 -1.2" tooltip="tDialogYes"/>)");
  for (const char* pointedAt : {"A", "B", "C"}) {
    MoveTo(PointOf(pointedAt));
    RunSeconds(0.7f);
    ASSERT_TRUE(Named("Tooltip")->IsActive());
    const Bounds box = Named("Tooltip/Background")->Require<Renderer>().WorldBounds();
    for (const char* button : {"A", "B", "C"}) {
      const Vec3 middle = Named(button)->Position();
      // Compares x and y alone and leaves out depth. A middle that lies exactly on the edge of the
      // box does not count as hidden.
      EXPECT_FALSE(middle.x > box.min.x && middle.x < box.max.x && middle.y > box.min.y && middle.y < box.max.y)
          << pointedAt << " hides " << button;
    }
  }
}

TEST_F(Buttons, ATooltipStaysClearOfTheMenuOverItsButton) {
  std::string bar, menu;
  for (int i = 0; i < 9; ++i) {
    bar += fmt::format(R"(<Use template="ui/IconButton" name="Bar{}" tooltip="tDialogYes"/>)", i);
    menu += fmt::format(R"(<Use template="ui/IconButton" name="Menu{}" tooltip="tDialogYes"/>)", i);
  }
  Show("<Row pos='0 -6.9' gap='0.1'>" + bar + "</Row><Row pos='0 -5.7' gap='0.1'>" + menu + "</Row>");
  // Both rows have nine equal buttons, so Menu4 stands right above Bar4. The tooltip has to clear
  // the top of the menu, not just the button it belongs to.
  MoveTo(PointOf("Bar4"));
  RunSeconds(0.7f);
  ASSERT_TRUE(Named("Tooltip")->IsActive());
  const Bounds box = Named("Tooltip/Background")->Require<Renderer>().WorldBounds();
  EXPECT_GT(box.min.y, Named("Menu4")->Require<Collider>().WorldBounds().max.y);
}

TEST_F(Buttons, APulseStopsAtTheSizeItBeganWith) {
  // The scale is 2 and not 1, so going back to the starting size can be told from going back to
  // normal size.
  Show(R"(<Object name="Mark" scale="2 2 2"><MUI_effect_Pulse startPulsing="false"/></Object>)");
  Named("Mark")->Send("StartPulse");
  RunSeconds(0.2f);
  EXPECT_GT(Named("Mark")->LocalScale().x, 2);
  Named("Mark")->Send("StopPulse");
  RunFrames(2);
  EXPECT_EQ(Named("Mark")->LocalScale().x, 2);
}

TEST_F(Buttons, ADialogIsFilledByIndexAndIgnoresWhatItLacks) {
  Show(R"(<Object name="Dialog"><MUI_DialogWindow textMesh="First, Second" button="Yes"/>
            <Use template="ui/Label" name="First"/><Use template="ui/Label" name="Second"/>
            <Use template="ui/Button" name="Yes"/></Object>)");
  // There are two labels, so SetText2 and SetText3 have nowhere to go and must change nothing.
  for (const char* message : {"SetText0", "SetText1", "SetText2", "SetText3"})
    Named("Dialog")->Send(message, std::string(message));
  EXPECT_EQ(TextOf("First") + TextOf("Second"), "SetText0SetText1");
  // The one button has index 0; these two lie just outside the range on either side.
  for (const int index : {-1, 1}) Named("Dialog")->Send("HideButton", int(index));
  EXPECT_TRUE(Named("Yes")->IsActive());
  Named("Dialog")->Send("HideButton", 0);
  EXPECT_FALSE(Named("Yes")->IsActive());
}

TEST_F(Buttons, AButtonCanBeGivenAnotherTargetAndMethod) {
  Show(R"(<Object name="Old"><PressRecorder/></Object><Object name="New"><PressRecorder/></Object>
          <Use template="ui/Button" name="A" target="../Old" call="Down"/>)");
  Named("A")->Send("SetObjectToCall", Named("New"));
  Named("A")->Send("SetFunctionToCall", std::string("Up"));
  Click("A");
  // Silence from Old proves the new target, and Up instead of Down proves the new method.
  EXPECT_EQ(TakeHeard("Old"), "");
  EXPECT_EQ(TakeHeard("New"), "Up ");
}
