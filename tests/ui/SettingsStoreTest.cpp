/*
 * Checks that settings are written to one stored string and that worn or older strings still load.
 */
#include "engine/services/Prefs.h"
#include "support/EngineTest.h"
#include "ui/settings/MUI_data.h"

using SettingsStore = EngineTest;

TEST_F(SettingsStore, WritesTheStoredFormat) {
  MUI_data::Load();
  MUI_data::customColorSetup = {{1, -0.256f}};
  MUI_data::Save();
  EXPECT_EQ(Prefs::GetString("MUI_data2"), "11111010001010111000001010000|1x1x1x1x1x1x1x0.5x0.5x1x1x0.6|1!1.00;-0.26");
}

TEST_F(SettingsStore, ReadsOldAndDamagedStrings) {
  // A decimal comma reads as 0.5 and "abc" as 0, while a slider the string does not reach, such as
  // volumeNature, gets 0.6.
  Prefs::SetString("MUI_data2", "0x1111|0,5xabcx1.5|2!1.00;0.50");
  MUI_data::Load();
  EXPECT_FALSE(MUI_data::Get(eCheck::soundBattle));
  EXPECT_FALSE(MUI_data::Get(eCheck::controlAcc)) << "a desktop cannot be tilted";
  EXPECT_TRUE(MUI_data::Get(eCheck::sailOptimal));
  EXPECT_EQ(MUI_data::GetFloat(eSlider::volumeInterface), 0.5f);
  EXPECT_EQ(MUI_data::GetFloat(eSlider::volumeBattle), 0);
  EXPECT_EQ(MUI_data::GetFloat(eSlider::volumeMusic), 1.5f);
  EXPECT_EQ(MUI_data::GetFloat(eSlider::volumeNature), 0.6f);
  EXPECT_TRUE(MUI_data::customColorSetup.empty());
}
