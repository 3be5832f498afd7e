/*
 * Feeds hand-written project XML, save strings and a dialogue script to the quest code and
 * compares what comes back. The tests use no fixture and open no window; they hold the parsers to
 * plain text in and plain values out. Project builds a tree of items whose typed properties are
 * read by id, while SideQuestsManager keeps its progress in static state that each load has to
 * replace.
 */
#include <gtest/gtest.h>

#include "missions/quests/QuestProperties.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/quests/Window_Quest.h"
#include "missions/quests/project/Project.h"

using namespace TMGquest;

namespace {

// The value goes in unescaped, so it must not contain markup of its own.
std::string Property(std::string_view id, std::string_view type, std::string_view value) {
  return fmt::format(
      "<property><template_id>{}</template_id><template_type>{}</template_type><value>{}</value></property>", id, type,
      value);
}

}  // namespace

TEST(QuestProject, ReadsTypedPropertiesAndLogsWrongReads) {
  Project project;
  // The first item lies inside an unknown element and is left out, so the root ends up with one
  // child. The uid " +7 " shows that blanks and a plus sign are accepted.
  ASSERT_TRUE(project.LoadText("<p><x><item/></x><item><uid>1</uid><item><template_id>Q</template_id><uid> +7 </uid>" +
                               Property("n", "typeInt", "5") + Property("n", "typeInt", "1.5") +
                               Property("kind", "typeEnum", "captureShip") + Property("kind", "typeEnum", "77") +
                               Property("flag", "1", "1") + Property("f", "typeFloat", "(1,200.5)") +
                               "</item></item></p>"));
  EXPECT_EQ(project.root->childs.size(), 1u);
  EXPECT_FALSE(project.FindItemByUID(0));
  const ProjectItem& quest = *project.FindItemByUID(7);
  // "1.5" is not a whole number and reads as 0, but it keeps its place in the list.
  EXPECT_EQ(quest.IntValues("n"), std::vector({5, 0}));
  EXPECT_EQ(quest.EnumValues<eQuestMissionType>("kind"),
            std::vector({eQuestMissionType::captureShip, eQuestMissionType(77)}));
  EXPECT_TRUE(quest.BoolValue("flag"));
  // Brackets mean a negative amount and the comma only groups thousands, so "(1,200.5)" is
  // -1200.5.
  EXPECT_EQ(quest.FloatValue("f"), -1200.5f);
  EXPECT_EQ(quest.BoolValues("flag").at(0), true);
  EXPECT_EQ(quest.FloatValues("f").at(0), -1200.5f);
  EXPECT_EQ(quest.GetPropertyIndex(quest.FindProperties("kind").at(1)), 3);
  // The property belongs to the quest and not to the root, hence -1.
  EXPECT_EQ(project.root->GetPropertyIndex(quest.FindProperty("n")), -1);

  std::vector<std::string> errors;
  const Log::Listener listener([&](Log::Level, std::string_view line) { errors.emplace_back(line); });
  EXPECT_EQ(quest.IntValue("kind") + quest.IntValue("flag") + quest.IntValue("absent"), 0);
  EXPECT_EQ(errors, std::vector<std::string>({"ItemProperty id=kind - IntValue - invalid enum value",
                                              "ItemProperty id=flag - IntValue - invalid type=typeBool",
                                              "ProjectItem id=Q - IntValue - not found property id=absent"}));
}

TEST(QuestProject, AMalformedTextLeavesNoQuests) {
  Project project;
  for (const char* text : {"", "<p><item></p>"}) {
    // A sound text goes in first, so that the empty root afterwards shows that a failed load drops
    // the old items.
    ASSERT_TRUE(project.LoadText("<p><item/></p>"));
    EXPECT_FALSE(project.LoadText(text));
    EXPECT_TRUE(project.root->childs.empty());
  }
}

TEST(QuestProject, TheEditorsCatalogueReadsBackAsAProject) {
  Project project;
  ASSERT_TRUE(project.LoadText(Project::Helper_DumpTemplateXmlHeader() +
                               Project::Helper_DumpEnumToTemplateXml<eCustomAction>("Action", true) +
                               Project::Helper_DumpTemplateXmlFooter()));
  const ProjectItem& list = *project.root->childs.at(0);
  EXPECT_EQ(list.StringValue("id"), "eCustomAction");
  // Position and value agree here: the entry at index 8 carries the value 8.
  EXPECT_EQ(list.childs.at(8)->name, "disableBaseSiege");
  EXPECT_EQ(list.childs.at(8)->IntValue("value"), 8);
}

TEST(QuestSave, KeepsWhatIsSoundAndSkipsWhatIsNot) {
  // Fields are read in threes. In the third case x and y become 0, the trailing 5,9 is too short
  // and goes, and the quest is written before the flag. In the fourth, one unreadable field costs
  // a quest its whole record.
  const std::pair<const char*, const char*> cases[]{
      {"", "0"},
      {"3,17,40,r3,2,0,lockedPortugalParole,0,0", "3,17,40,r3,2,0,lockedPortugalParole,0,0"},
      {"disabledBaseSiege,x,y,3,17,40,5,9", "3,17,40,disabledBaseSiege,0,0"},
      {"r7,x,0,1,2,z,lockedPortugalMarque,0,0", "lockedPortugalMarque,0,0"},
      {"0", "0"}};
  for (const auto& [stored, written] : cases) {
    SideQuestsManager::LoadFromString(stored);
    EXPECT_EQ(SideQuestsManager::GetSaveString(), written);
  }
}

TEST(QuestScript, SplitsAtTagLines) {
  // Text before the first tag line is lost, the tag is trimmed, the blank line after it goes, and
  // line ends become a bare \n.
  const auto script = Window_Quest::ReadMulticharacter("dropped\r\n# pym \r\n\r\none\r\ntwo\n#null\nthree");
  ASSERT_EQ(script.size(), 2u);
  EXPECT_EQ(script[0].tag, "pym");
  EXPECT_EQ(script[0].text, "one\ntwo");
  // A # in the middle of a line opens no part.
  EXPECT_TRUE(Window_Quest::ReadMulticharacter("No. #1").empty());
}
