/*
 * Checks the text that ships' reports travel in. A report is written as fields parted by commas,
 * and ShipLists joins several behind a count with semicolons. Parsing either gives a whole report
 * or none.
 */
#include "ships/network/ShipLists.h"
#include "ships/network/ShipReports.h"
#include "support/EngineTest.h"

using Strings = std::vector<std::string>;

TEST(Reports, PositionsTravelInWholeHundredths) {
  // The digits past the hundredths are cut off, not rounded: -12.345 becomes -1234, and 359.999
  // stays below a full circle.
  EXPECT_EQ((PositionReport{3, 1, -12.345f, 7, 359.999f, 2.5f, eSailState::full}.Write()), "3,1,-1234,700,35999,250,2");
  EXPECT_FLOAT_EQ(PositionReport::Parse("3,1,-1234,700,35999,250,2")->x, -12.34f);
}

TEST(Reports, ReadBackAsTheyWereWritten) {
  for (const char* text : {"1,0,2,1,33 2,1,0,4,18,87.250", "1,-1,-1,0,0,0,1,-1,51,0.000,20,44,40,30,29,17"}) {
    EXPECT_EQ(EventReport::Parse(text)->Write(), text);
  }
  for (const char* text : {"18,2,0,p,1,2,3,4,5,1", "18,2,0,c,0.00,0.00,0,0.00,0.00,0.00,0.00,0.00,0,1,0,0",
                           "2,7,1,pc,1,2,3,4,5,0,1.25,2.50,1,0.10,0.20,0.30,4.00,5.00,1,2,3,4"}) {
    EXPECT_EQ(ClientDamageReport::Parse(text)->Write(), text);
  }
}

TEST(Reports, CannonsTravelAsBits) {
  // Each number holds 32 guns, lowest first: guns 0 and 5 give 1 + 32 = 33, and gun 33 is bit 1 of
  // the second number, hence 2. Gun 31 needs the top bit, so the numbers must be unsigned.
  const std::pair<std::vector<int>, const char*> cases[] = {
      {{}, "0"}, {{0, 5, 33}, "33 2"}, {{40}, "0 256"}, {{31, 64}, "2147483648 0 1"}};
  for (const auto& [cannons, bits] : cases) {
    EXPECT_EQ(GetNetFireCannonsBits(cannons), bits);
    EXPECT_EQ(GetNetFireCannons(bits), cannons);
  }
}

TEST(Reports, MalformedOnesAreDropped) {
  // In turn: nothing at all, a field too few, a letter, a last value out of range, and a number
  // too big for an int.
  for (const char* text : {"", "1,0,5,5,5,5", "1,0,x,5,5,5,1", "1,0,5,5,5,5,4", "1,0,99999999999,5,5,5,1"}) {
    EXPECT_FALSE(PositionReport::Parse(text)) << text;
  }
  for (const char* text :
       {"1,0,0,1,1,0,0,4,18", "1,0,0,1,-1,0,0,4,18,0", "1,0,0,1,1,0,0,4,52,0", "1,0,0,1,1,0,0,4,18,NaN",
        "1,0,0,1,1,0,0,4,18,0,20,44", "1,0,0,1,1,0,0,4,18,0,1,1,1,1,1,-1"}) {
    EXPECT_FALSE(EventReport::Parse(text)) << text;
  }
  for (const char* text :
       {"18,2,0", "60,2,0,p,1,2,3,4,5,1", "18,2,0,pc,1,2,3,4,5,1", "18,2,0,c,inf,0,0,0,0,0,0,0,0,0,0,0"}) {
    EXPECT_FALSE(ClientDamageReport::Parse(text)) << text;
  }
}

TEST(Reports, ListsHoldOnlyWhatIsThere) {
  // Empty entries are left out before counting, so three items give a count of 2.
  EXPECT_EQ(ShipLists::Join({"", "a", "b"}), "2;a;b;");
  EXPECT_EQ(ShipLists::Join({""}), "");
  // The count is an upper limit and not a promise: reading ends with the text, so a huge one does
  // no harm.
  EXPECT_EQ(ShipLists::Split("2000000000;a;;b;"), (Strings{"a", "b"}));
  EXPECT_EQ(ShipLists::Split("1;a;b;"), Strings{"a"});
  EXPECT_EQ(ShipLists::Split("x;a;"), Strings{});
}
