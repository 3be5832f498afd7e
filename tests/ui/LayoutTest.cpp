/*
 * Drives the layout code through small widget trees and compares positions, sizes, scales and line
 * breaks with worked numbers. Tests on the fixture build markup, change the screen, a position or
 * a text, let frames run so that the components can react, and read the objects back. The
 * resolution and the settings in MUI_data are global, so the order of steps within a test matters.
 */
#include "UiTest.h"
#include "engine/render/Screen.h"
#include "ui/UI.h"
#include "ui/layout/MUI_setup_Scaler.h"
#include "ui/text/MUI_multipage_text.h"
#include "ui/text/MUI_setup_LineBreak.h"
#include "ui/text/TextSize.h"

using Layout = UiTest;

TEST(UiScale, FollowsTheScreen) {
  // The scale shrinks from 0.667 at 720 to 0.457 at 1500, but one pixel more brings it back up to
  // 0.64; the last two pairs hold both sides of that step.
  const std::pair<int, float> desktops[] = {{400, 1}, {720, 0.667f}, {1080, 0.556f}, {1500, 0.457f}, {1501, 0.64f}};
  for (const auto& [height, scale] : desktops) EXPECT_NEAR(MUI_setup_Scaler::DesktopScale(height, 0), scale, 0.001f);
  EXPECT_NEAR(MUI_setup_Scaler::HandheldScale(2560, 1440, 577, 0), 1, 0.001f);
  EXPECT_NEAR(MUI_setup_Scaler::HandheldScale(1440, 2560, 577, 0), 0.599f, 0.001f);
  EXPECT_NEAR(MUI_setup_Scaler::HandheldScale(2560, 1440, 0, 0.5f), 0.8f, 0.001f);
}

TEST_F(Layout, AnAnchorReturnsToItsCornerOnceTheScreenIsSteady) {
  camera = Build(R"(<Use template="ui/Camera"><Use template="ui/Anchor" hud="true" name="Corner" side="1 1"/></Use>)");
  EXPECT_NEAR(PointOf("Corner").x, 1280, 0.1f);
  Screen::SetResolution(1024, 768, false);
  RunFrames(61);
  EXPECT_NEAR(PointOf("Corner").x, 1024, 0.1f);
  EXPECT_NEAR(Named("Corner")->LocalScale().x, 0.625f, 0.001f);

  // Closed before it was put in its place, its window opens as it should be.
  Object* corner = Named("Corner");
  Screen::SetResolution(1920, 1080, false);
  // Half the wait used above, so the anchor has not been moved yet. No frame runs before the point
  // is read, so the right place can come from the reopening alone.
  RunFrames(31);
  corner->SetActive(false);
  corner->SetActive(true);
  EXPECT_NEAR(PointOf("Corner").x, 1920, 0.1f);

  // On a narrow screen the parts of the HUD must still fit side by side.
  Screen::SetResolution(800, 600, false);
  RunFrames(61);
  // A height of 720 already gives 0.667 and a lower screen would give more, so 0.626 shows the
  // width setting the limit.
  EXPECT_NEAR(Named("Corner")->LocalScale().x, 0.626f, 0.001f);
}

TEST_F(Layout, ATextGivesWayWhileItsNeighbourTakesItsPlace) {
  Show(R"(<Object name="Odds" pos="1 0"><MUI_GiveWay neighbour="~Orders" width="2" aside="0 3"/></Object>
          <Object name="Orders" pos="2.5 0"/>)");
  // At 2.5 the neighbour is 1.5 away from Odds and leaves it alone; at 1.5 it is 0.5 away and Odds
  // goes up by 3. The last pair repeats the first to show that Odds comes back.
  const std::pair<float, float> heights[] = {{2.5f, 0}, {1.5f, 3}, {2.5f, 0}};
  for (const auto& [neighbour, height] : heights) {
    Named("Orders")->SetLocalPosition({neighbour, 0, 0});
    RunFrames(1);
    EXPECT_EQ(Named("Odds")->LocalPosition(), Vec3(1, height, 0));
  }
}

TEST_F(Layout, ASlicedPanelKeepsItsBorder) {
  Show(R"(<Object name="Frame" scale="4 2 1"><Renderer/><MUI_setup_SliceCorners emptyCenter="true"/></Object>)");
  const Mesh& mesh = *Named("Frame")->Require<Renderer>().mesh;
  // On a panel of 4 by 2 this inner corner lies 0.1 of the width and 0.2 of the height from the
  // edge, which is 0.4 units both ways. Without its centre the grid of nine cells keeps eight,
  // hence 16 triangles.
  EXPECT_NEAR(Distance(mesh.vertices[5], Vec3(-0.4f, 0.3f, 0)), 0, 0.0001f);
  EXPECT_EQ(mesh.TriangleCount(), 16);
}

TEST_F(Layout, LinesWrapAtSpacesOrBetweenChineseCharacters) {
  Text& text = Build("<Object><Text/></Object>")->Require<Text>();
  const auto wrap = [&](const char* line, const char* widest, bool justify = false) {
    text.text = line;
    // The extra 0.001 keeps rounding from wrapping a line that is exactly as wide as the sample.
    TextSize(&text).FitToWidth(text.Measure(widest) + 0.001f, false, false, 0, justify);
    return text.text;
  };
  EXPECT_EQ(wrap("aa aa aa aa aaa ", "aa aa "), "aa aa\naa aa\naaa");
  // Three more spaces are spread over two gaps, and the odd one goes to the left.
  EXPECT_EQ(wrap("a a a mmmmm", "a   a  a", true), "a   a  a\nmmmmm");
  EXPECT_EQ(wrap("海海海海海", "海海"), "海海海海海");
  MUI_data::lineBreakCH = true;
  EXPECT_EQ(wrap("海海海海海", "海海"), "海海\n海海\n海");

  EXPECT_EQ(TextSize::RemoveSingleLineBreaks("a\nb\nc\n\nd", 1), "a\nb c\n\nd");
}

TEST_F(Layout, WordsWiderThanALineAreBrokenWhereThatIsAskedFor) {
  Object* line = Build(R"(<Object><Text/><MUI_setup_LineBreak breakLongWords="true"/></Object>)");
  Text& text = line->Require<Text>();
  // Room for four wide letters and a little more, so the nine split into 4, 4 and 1, and the next
  // word joins the single one. The width has to be set before SetText, which does the wrapping.
  line->Require<MUI_setup_LineBreak>().wantedWidth = text.Measure("ÑÑÑÑi");
  UI::SetText(&text, "ahoy ÑÑÑÑÑÑÑÑÑ a ÑÑÑÑ");
  EXPECT_EQ(text.text, "ahoy\nÑÑÑÑ\nÑÑÑÑ\nÑ a\nÑÑÑÑ");
}

TEST_F(Layout, LabelsFitTheirBoxEvenWhenSetWhileHidden) {
  Show(R"(<Object name="Hidden" active="false"><Use template="ui/Label" name="Shrunk" width="2" text="tDialogYes"/>
          <Use template="ui/Label" name="Cut" width="2" cut="true"/></Object>)");
  const std::string name = "Nuestra Señora de la Concepción";
  for (const char* label : {"Shrunk", "Cut"}) UI::SetText(Named(label), name);
  Named("Hidden")->SetActive(true);
  RunFrames();
  for (const char* label : {"Shrunk", "Cut"}) {
    EXPECT_LE(Named(label)->Require<Text>().WorldBounds().Size().x, 2.001f * MUI_data::scale);
  }
  EXPECT_EQ(TextOf("Shrunk"), name);
  EXPECT_TRUE(TextOf("Cut").starts_with("Nuestr") && TextOf("Cut").ends_with("..."));
}

TEST_F(Layout, ATextThatShrinksToFitFillsItsBox) {
  Show(R"(<Use template="ui/Paragraph" name="News" width="8" height="2"/>)");
  const std::string text = Str::Join(std::vector<std::string>(60, "ahoy"), " ") + "\nsail ho";
  UI::SetText(Named("News"), text);
  for (int wrapping = 0; wrapping < 2; ++wrapping) {
    // The text is the same on both rounds; fitting it again must not shrink it further, which the
    // lower bounds below would show.
    Named("News")->Send("TextChanged");
    RunFrames(3);
    const Vec2 size = Vec2(Named("News")->Require<Text>().WorldBounds().Size()) / MUI_data::scale;
    EXPECT_GT(size.x, 7);
    EXPECT_LE(size.x, 8.001f);
    EXPECT_GT(size.y, 1.5f);
    EXPECT_LE(size.y, 2.001f);
  }
}

TEST_F(Layout, GoingBackShowsThePreviousPageWhateverItsLength) {
  Show(R"(<Object name="Book">
            <MUI_multipage_text text="Text" maxLines="3" buttonPrev="Prev" buttonNext="Next" buttonClose="Close"/>
            <Use template="ui/Paragraph" name="Text" pos="-4 0" fit="false"/>
            <Use template="ui/Button" name="Prev" pos="-5 -4" target=".." call="Prev"/>
            <Use template="ui/Button" name="Next" pos="5 -4" target=".." call="Next"/>
            <Object name="Close"/>
          </Object>)");
  // Three pages come out of this: "1" up to the page break, then "2" to "4" as the three lines
  // allowed, then "5". Going back must find the start of the middle page although the pages differ
  // in length.
  Named("Book")->Require<MUI_multipage_text>().PrepareText("1\n<page_break>\n<center>2\n3\n4\n5");
  EXPECT_EQ(TextOf("Book/Text"), "1");
  Click("Next");
  Click("Next");
  EXPECT_EQ(TextOf("Book/Text"), "5");
  EXPECT_TRUE(Named("Book/Close")->IsActive());
  Click("Prev");
  EXPECT_EQ(TextOf("Book/Text"), "2\n3\n4");
  EXPECT_EQ(Named("Book/Text")->LocalPosition().x, 0);
  Click("Prev");
  EXPECT_EQ(TextOf("Book/Text"), "1");
  EXPECT_FALSE(Named("Prev")->IsActive());
}
