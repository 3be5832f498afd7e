/*
 * Tries out paint, sail emblems and flags in port and checks what is charged, stored and left on
 * the ship. Colours and emblems appear on the ship at once as a preview, while OnRepaint takes the
 * gold and writes them to her manifest. The tests therefore compare the two: the spawned ship for
 * the look, the manifest for what was paid for. Screens are opened anew between steps, and the
 * screen pointer stays valid because the scene is not reloaded.
 */
#include "PortTest.h"
#include "harbour/repaint/ChooseFlag.h"
#include "harbour/repaint/ColorMixing.h"
#include "harbour/repaint/Ship_UI_Repaint.h"
#include "harbour/repaint/Ship_UI_Repaint_Color.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/rigging/RigElement.h"
#include "ships/sails/SailSymbolsData.h"

namespace {

class RepaintTest : public PortTest {
protected:
  void OpenPaintShop() {
    ship = Arrive(kMaracaibo, {kFrigate});
    MUI_data::Set(eCheck::autoSailSymbols, false);
    screen = &Open<Ship_UI_Repaint>();
  }

  // Two calls can be compared by pointer to see whether the emblem has changed.
  std::shared_ptr<Texture> EmblemOnFirstSail() const {
    const Object* sail = SailSymbolsData::FillPaintSailsElements(ship->ship, true).front().rig->object;
    return sail->Require<Renderer>().SharedMaterial()->GetTexture("_SymTex");
  }

  ManifestPtr ship;
  Ship_UI_Repaint* screen = nullptr;
};

TEST_F(RepaintTest, UnpaidPaintComesOffAndPaidPaintIsStored) {
  OpenPaintShop();
  // Taken before the first click, because the preview changes these very colours.
  const std::vector<Color> before = ship->ship->GetCustomColors();
  const Color red = screen->colorButtons[18]->GetColor();
  screen->OnSetColor(screen->colorButtons[18]->object);
  EXPECT_EQ(ship->ship->GetCustomColors()[0], red);
  screen->OnClickClose();
  // Closing with unpaid paint raises a question, which needs a few frames to appear. Yes gives the
  // paint up.
  RunFrames(5);
  Mission_UI::inst->OnClickMessageBoxYes();
  EXPECT_FALSE(screen->object->IsActive());
  EXPECT_EQ(ship->ship->GetCustomColors(), before);

  Open<Ship_UI_Repaint>();
  screen->OnSetColor(screen->colorButtons[18]->object);
  screen->OnRepaint();
  EXPECT_LT(Player::gold, 1000);
  EXPECT_EQ(ship->customColors.value()[0], red);
  EXPECT_EQ(ship->ship->GetCustomColors()[0], red);
}

TEST_F(RepaintTest, AnEmblemCostsTenAndEachOfItsColoursThree) {
  OpenPaintShop();
  screen->OnSwitchToSailSymbolsMode();
  screen->OnNextSailSymbol();
  screen->OnRepaint();
  EXPECT_EQ(Player::gold, 990);

  Open<Ship_UI_Repaint>();
  screen->OnSwitchToSailSymbolsMode();
  screen->OnSetSailSymbolColor(2);
  screen->OnSetColor(screen->colorButtons[4]->object);
  // The emblem is already paid for, so only the changed colour counts.
  EXPECT_EQ(screen->priceText->text, "Price: 3");
}

TEST_F(RepaintTest, AnUnownedEmblemIsNeitherStoredNorLeftOnTheSail) {
  OpenPaintShop();
  const auto plain = EmblemOnFirstSail();
  screen->OnSwitchToSailSymbolsMode();
  // Stepping back from no emblem wraps round to the last one, which he does not own.
  screen->OnPrevSailSymbol();
  EXPECT_TRUE(screen->symbolsPreviewOnlyInfo->IsActive());
  EXPECT_NE(EmblemOnFirstSail(), plain);
  screen->OnClickClose();
  EXPECT_EQ(EmblemOnFirstSail(), plain);

  Open<Ship_UI_Repaint>();
  screen->OnSwitchToSailSymbolsMode();
  screen->OnPrevSailSymbol();
  // The unowned emblem stays behind on the first sail. The next sail gets the first emblem of the
  // list, and only that one may be stored.
  screen->OnNextSailWithSymbol();
  screen->OnNextSailSymbol();
  screen->OnRepaint();
  ASSERT_EQ(ship->sailSymbols.value().size(), 1u);
  EXPECT_EQ(ship->sailSymbols->front().symbolUID, SailSymbolsData::GetSymbols().front()->uid);

  // Nor does trying one on over an emblem cost him that.
  const int gold = Player::gold;
  Open<Ship_UI_Repaint>();
  screen->OnSwitchToSailSymbolsMode();
  screen->OnNextSailWithSymbol();
  screen->OnPrevSailSymbol();
  // From the first emblem, one step back is none and a second is the last, unowned one.
  screen->OnPrevSailSymbol();
  EXPECT_TRUE(screen->symbolsPreviewOnlyInfo->IsActive());
  screen->OnRepaint();
  EXPECT_EQ(Player::gold, gold);
  EXPECT_EQ(ship->sailSymbols->size(), 1u);
}

TEST_F(RepaintTest, PremiumPaintingIsFreeAndKeepsThePlayersOwnColours) {
  ship = Arrive(kMaracaibo, {kFrigate});
  Player::special.SetPremiumCustomization();
  Player::customizedShipColors = {Rgb(0, 1, 0)};
  screen = &Open<Ship_UI_Repaint>();
  // Opening the shop fills his single colour up to the full set, and the first must still be the
  // green he chose.
  EXPECT_EQ(Player::customizedShipColors.size(), screen->defaultCustomizedColors.size());
  screen->OnSetCustomColor(screen->colorCustomizedButtons[0]->object);
  screen->OnRepaint();
  EXPECT_EQ(ship->customColors.value()[0], Rgb(0, 1, 0));
  EXPECT_EQ(Player::gold, 1000);
}

TEST(PaintTest, PartsFindTheirSlotsAndTheSquareItsCorners) {
  const auto slots = [](size_t count, bool ports) {
    std::vector<size_t> found;
    for (const PaintPart& part : PaintPart::Ring(count, ports))
      found.push_back(part.GetManifestColorIndexFromType(count));
    return found;
  };
  EXPECT_EQ(slots(8, false), (std::vector<size_t>{0, 1, 2, 3, 4, 5, 6}));
  // The port slot is the last of the count: 7 of 8, or 10 of 11. It comes fifth in the ring either
  // way, and without ports it is left out.
  EXPECT_EQ(slots(8, true), (std::vector<size_t>{0, 1, 2, 3, 7, 4, 5, 6}));
  EXPECT_EQ(slots(11, true), (std::vector<size_t>{0, 1, 2, 3, 10, 7, 9, 8, 4, 5, 6}));

  // At full height the square runs from white on the left to the pure colour on the right. A point
  // below it has no colour.
  EXPECT_EQ(GradientColorAt(Rgb(1, 0, 0), {0, 1}), kWhite);
  EXPECT_EQ(GradientColorAt(Rgb(1, 0, 0), {1, 1}), Rgb(1, 0, 0));
  EXPECT_EQ(GradientColorAt(Rgb(1, 0, 0), {0.5f, -1}), kClear);
}

TEST_F(RepaintTest, OnlyBeatenClansFlagsAreOffered) {
  Arrive(kMaracaibo, {kKetch});
  auto& locker = Open<ChooseFlag>();
  EXPECT_TRUE(locker.flags[0]->IsActive());
  // Only the first of these two clans counts as beaten in a game just begun.
  EXPECT_FALSE(locker.flags[1]->IsActive());
  locker.flags[0]->Send("Click");
  EXPECT_EQ(Player::GetMyFlag(), int(eParty::pirate1));
}

}  // namespace
