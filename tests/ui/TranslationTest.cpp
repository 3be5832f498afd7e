/*
 * Covers reading language files, filling placeholders and switching languages. A language is laid
 * over English, so a key it lacks falls back to the English text and an unknown key comes back as
 * itself. Test languages are put into Prefs or passed as text before Trl is asked for them.
 */
#include "UiTest.h"
#include "engine/services/Prefs.h"
#include "ui/text/Trl.h"

using Translation = UiTest;

TEST_F(Translation, ReadsALanguageFile) {
  // Trl picks up the stored language on first use; asking now keeps that from happening after the
  // text below is set.
  Trl::GetLanguage();
  // A caret becomes a line break in an entry's own line. Lines without a key continue the entry
  // above and lose their first character, so " ^more" gives "^more" and "Xodd" gives "odd", while
  // "trailing" leaves nothing.
  Trl::SetLanguageFromText("\uFEFFtA =  one^two \r\n// note\ntGuide_B=b\ntrailing\n ^more\n \n\nXodd\ntGuide_A=a", true,
                           true);
  EXPECT_EQ(Trl::Get("tA"), " one\ntwo");
  EXPECT_EQ(Trl::Get("tGuide_B"), "b\n^more\n\nodd");
  EXPECT_EQ(Trl::GetGuide_order(), (std::vector<std::string>{"tGuide_B", "tGuide_A"}));
  EXPECT_EQ(Trl::Get("tUnknown"), "tUnknown");

  Trl::SetLanguageFromText("tA=again", true, false);
  EXPECT_TRUE(TakeError("Duplicate Entry: tA"));
}

TEST_F(Translation, FormatsAndLeavesBadPlaceholdersAsWritten) {
  const std::pair<const char*, const char*> cases[] = {
      {"{1} {0}", "b a"}, {"{{{0}}}", "{a}"},   {"{0,3}|{1,-2:x}|", "  a|b |"}, {"{2} {-1}", "{2} {-1}"},
      {"{0", "{0"},       {"} { {0}", "} { a"}, {"{} {x}", "{} {x}"},           {"{0,999999999}", "{0,999999999}"}};
  for (const auto& [format, expected] : cases) EXPECT_EQ(Trl::Format(format, {"a", "b"}), expected);
  // An argument that is a key is translated; "tea" starts with t like a key but is unknown and
  // stays.
  EXPECT_EQ(Trl::GetFormat("{0} {1} {2}", "tDialogYes", 7, "tea"), "Yes 7 tea");
}

TEST_F(Translation, ALanguageLiesOverEnglishAndReachesHiddenLabels) {
  Prefs::SetString("locKO", "tDialogYes = 예");
  Show(R"(<Use template="ui/Label" name="Answer" text="tDialogYes" active="false"/>)");
  Trl::SetDownloadedLanguage("KO", true);
  // The label is inactive and no frame has run, so the switch itself must reach hidden texts.
  EXPECT_EQ(TextOf("Answer"), "예");
  EXPECT_EQ(Trl::Get("tRenameShip"), "Rename ship");
  EXPECT_TRUE(MUI_data::lineBreakCH);
  EXPECT_EQ(Prefs::GetString("Language"), "KO");
}

TEST_F(Translation, ALanguageLeavesNothingBehind) {
  constexpr const char* kNamedInSpanishOnly = "tPlace_0";
  Prefs::SetString("locKO", "tDialogYes = 예");
  Trl::SetLanguage("ES");
  // Without this the checks below would pass for a key that no language has.
  ASSERT_TRUE(Trl::Has(kNamedInSpanishOnly));
  for (const char* next : {"KO", "EN"}) {
    Trl::SetLanguage(next);
    EXPECT_FALSE(Trl::Has(kNamedInSpanishOnly)) << next;
    EXPECT_EQ(Trl::Get("tRenameShip"), "Rename ship") << next;
  }
}

TEST_F(Translation, TheStoredChoiceHolds) {
  Prefs::SetString("Language", "ES");
  EXPECT_EQ(Trl::Get("tDialogYes"), "Sí");
}

TEST_F(Translation, ANewDeviceLanguageForgetsTheStoredChoice) {
  Prefs::SetString("Language", "ES");
  // Differs from the device's own language, which counts as a change and clears the choice.
  Prefs::SetString("LastSystemLanguageID", "FA");
  Trl::UpdateChangedSystemLanguageID();
  EXPECT_FALSE(Prefs::HasKey("Language"));
}

TEST_F(Translation, ATranslatorIsToldOfMissingAndExtraKeys) {
  Prefs::SetString("locKO", "tDialogYes = 예\ntNoSuchKey = x");
  Trl::Test("KO");
  EXPECT_TRUE(WasLogged("1 extra keys:\ntNoSuchKey"));
  EXPECT_TRUE(WasLogged("tSettingsTitle=Settings"));
  EXPECT_FALSE(WasLogged("tDialogYes=Yes"));
  // Ends the translator's check; afterwards missing keys are filled from English again.
  Trl::Reload();
  EXPECT_EQ(Trl::Get("tSettingsTitle"), "Settings");
}
