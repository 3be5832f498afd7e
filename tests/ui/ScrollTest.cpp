/*
 * Sends wheel, drag and direct scroll requests to lists and drag areas and reads how far their
 * contents moved. Input goes to whatever lies under the pointer, so a test moves the pointer over
 * the list before turning the wheel. When no list takes a notch, it shows up as MUI_Input::zoom.
 * Offsets are in UI units, pointer positions in pixels and bounds in world units, with
 * MUI_data::scale between the first and the last.
 */
#include "UiTest.h"
#include "engine/physics/Collider.h"
#include "ui/scroll/MUI_ClippedScroll.h"
#include "ui/scroll/MUI_Scroll.h"

// Adds a list of numbered rows and a wheel to the UI fixture. The scroll offset is read as the
// height of the list's container, which grows as the list is scrolled towards its end.
class Scrolling : public UiTest {
protected:
  /// Rows one unit high in a list that shows five and a bit.
  void ShowList(int rows) {
    // The single braces take the row count; the doubled ones come out as {i}, which the Repeat
    // element fills in to name Row0, Row1 and so on.
    Show(fmt::format(R"(<Use template="ui/List" name="List" size="8 5.7"><Column anchor="top" gap="0">
                          <Repeat count="{}" as="i"><Use template="ui/Button" name="Row{{i}}" size="7 1"/></Repeat>
                        </Column></Use>)",
                     rows));
  }
  float Scrolled() { return Named("Container")->LocalPosition().y; }
  void Wheel(float notches) {
    Input::PostWheel(notches);
    RunFrames();
  }
};

TEST_F(Scrolling, AShortListLeavesTheWheelToTheCamera) {
  ShowList(3);
  MoveTo(PointOf("List"));
  Wheel(-1);
  EXPECT_TRUE(MUI_Input::zoom);
  EXPECT_EQ(Scrolled(), 0);
  EXPECT_FALSE(Named("Thumb")->IsActive());
}

TEST_F(Scrolling, ANotchOfTheWheelZoomsAtAnySpeed) {
  Show("");
  for (const float speed : {0.0f, 0.25f, 0.5f, 1.0f}) {
    MUI_data::SetFloat(eSlider::zoomSensitivity, speed);
    Wheel(-1);
    EXPECT_TRUE(MUI_Input::zoom) << speed;
  }
}

TEST_F(Scrolling, TheWheelScrollsAndOnlyWhatIsInViewCanBePressed) {
  ShowList(12);
  const auto box = [&](const char* row) { return Named(row)->Get<BoxCollider>(); };
  // Row5 straddles the lower edge, so its collider is cut to the part in view, while Row11 lies
  // wholly below and cannot be hit.
  EXPECT_NEAR(box("Row5")->Size().y, 0.51f, 0.01f);
  EXPECT_FALSE(box("Row11")->IsEnabled());

  MoveTo(PointOf("List"));
  Wheel(-1);
  EXPECT_FALSE(MUI_Input::zoom);
  EXPECT_NEAR(Scrolled(), 0.5f, 0.001f);
  // At 0.5 units a notch this asks for 50 units, far more than twelve rows hold, so the list stops
  // at its end with Row11 in full view.
  Wheel(-100);
  EXPECT_FALSE(box("Row0")->IsEnabled());
  EXPECT_TRUE(box("Row11")->IsEnabled());
  EXPECT_NEAR(box("Row11")->Size().y, 1, 0.001f);
}

TEST_F(Scrolling, ABarThatRestsGoesOnDraggingTheSameWay) {
  ShowList(12);
  // Taken before the press, because the thumb moves with the drag and both later targets are
  // measured from here.
  const Vec2 start = PointOf("Thumb");
  PressAt(start);
  MoveTo(start - Vec2(0, 30));
  const float first = Scrolled();
  EXPECT_GT(first, 1);
  RunFrames(3);
  MoveTo(start - Vec2(0, 60));
  EXPECT_NEAR(Scrolled(), 2 * first, 0.01f);
}

TEST_F(Scrolling, AFittedListKeepsItsTopAndEndsAboveTheScreensEdge) {
  Show(R"(<Object name="Back" scale="4 2 1"><Renderer mesh="quad"/></Object>
          <Object name="List"><MUI_ClippedScroll scrollSize="4 2" container="Container" scrollbarVert="Bar" clipBkgToScreen="../Back"/>
            <Object name="Container"><Object pos="0 -9" scale="3 20 1"><Renderer mesh="quad"/></Object></Object>
            <Object name="Bar" scale="0.2 2 1"/>
          </Object>)");
  auto& list = Named("List")->Require<MUI_ClippedScroll>();
  list.AutoAdjustToContents(false);
  RunFrames(2);
  const Bounds back = Named("Back")->Require<Renderer>().WorldBounds();
  EXPECT_NEAR(back.max.y, MUI_data::scale, 0.001f);
  EXPECT_NEAR(back.min.y, -4.8f, 0.001f);
  // The list's size is in UI units and the renderer's bounds are in world units, hence the factor.
  EXPECT_NEAR(list.scrollSize.y * MUI_data::scale, back.Size().y, 0.001f);
  EXPECT_TRUE(list.HaveClippedContents());
}

TEST_F(Scrolling, ADragAreaFollowsThePointerUntilAllItsContentsHaveBeenInView) {
  Show(
      R"(<Object name="Area"><MUI_Scroll size="0 1" startOffset="0 0" autoCalcSize="true" speed="10" scaleSpeed="true"/>
            <Object pos="0 -5" scale="4 11 1"><Renderer mesh="quad"/></Object></Object>)");
  PressAt({640, 10});
  MoveTo({600, 58});
  EXPECT_NEAR(Named("Area")->LocalPosition().y, 1, 0.001f);
  MoveTo({600, 700});
  // At 48 pixels to a unit, as above, the middle of the screen is 7.5 units from its lower edge.
  // The contents reach 5 + 5.5 = 10.5 units down, which leaves 3 to bring into view, and the area
  // goes 1 beyond that.
  EXPECT_NEAR(Named("Area")->LocalPosition().y, 3 + 1, 0.001f);
  EXPECT_EQ(Named("Area")->LocalPosition().x, 0);
  // The button is still down here, so closing the area must also end its drag.
  Named("Area")->SetActive(false);
  EXPECT_FALSE(MUI_Scroll::IsAnyScrollActive());
}

TEST_F(Scrolling, AListUnderAnotherWindowStaysStill) {
  ShowList(12);
  Templates::Spawn("ui/Window", Named("Screen"));
  MoveTo(PointOf("List"));
  Wheel(-1);
  EXPECT_EQ(Scrolled(), 0);
}

TEST_F(Scrolling, AnAreaMovesJustFarEnoughToShowARow) {
  Show(
      R"(<Object name="Area"><MUI_Scroll size="0 100" startOffset="0 0"/><Use template="ui/Button" name="Row" pos="0 -20" size="4 1"/></Object>)");
  const auto row = [&] { return Named("Row")->Require<BoxCollider>().WorldBounds(); };
  Named("Area")->Require<MUI_Scroll>().EnsureVisibleY(row());
  EXPECT_NEAR(MUI_Input::pCamera->WorldToScreen(row().min).y, 0, 1);
}

TEST_F(Scrolling, AFrozenListIgnoresTheWheelAndTheDrag) {
  ShowList(12);
  // Leaves the button held. The frozen round has to release it before the second one, whose last
  // check needs the drag still going on.
  const auto wheelAndDrag = [&] {
    MoveTo(PointOf("List"));
    Wheel(-1);
    PressAt(PointOf("List"));
    MoveTo(PointOf("List", {0, 1}));
  };
  Named("List")->Broadcast("FreezeScroll", true);
  wheelAndDrag();
  Release();
  EXPECT_EQ(Scrolled(), 0);
  EXPECT_FALSE(MUI_Input::IsDraggingItem());
  Named("List")->Broadcast("FreezeScroll", false);
  wheelAndDrag();
  EXPECT_GT(Scrolled(), 0);
  EXPECT_TRUE(MUI_Input::IsDraggingItem());
}

TEST_F(Scrolling, ADisabledDragAreaCanStillBeSentToItsEnd) {
  Show(R"(<Object name="Area"><MUI_Scroll size="0 4" startOffset="0 0" speed="10"/></Object>)");
  Named("Area")->Send("DisableScroll", true);
  PressAt({640, 10});
  MoveTo({640, 58});
  Release();
  EXPECT_EQ(Named("Area")->LocalPosition().y, 0);
  Named("Area")->Send("ScrollToBottom");
  // The end is half the size of 4, and DisableScroll holds back the drag but not this message.
  EXPECT_NEAR(Named("Area")->LocalPosition().y, 2, 0.001f);
}
