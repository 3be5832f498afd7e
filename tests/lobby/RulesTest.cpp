/*
 * Checks the lobby's rules on plain values, without a server: names, clan data, links, leaderboard
 * periods, prizes, chat rows and gift parsing. Most of the functions take text and return text,
 * where an empty result means either no objection or nothing to show, depending on the function.
 * LeaderboardChoice is the exception with state, so the order of its steps matters.
 */
#include <fstream>

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "lobby/boards/LeaderboardChoice.h"
#include "lobby/boards/MultiplayerTournamentsScreen.h"
#include "lobby/chat/ChatScreenKeyboard.h"
#include "lobby/clans/ClanRules.h"
#include "lobby/gifts/GiftsFromPlayer.h"
#include "lobby/menu/PlayerNames.h"
#include "lobby/rooms/PingDisplay.h"
#include "support/EngineTest.h"
#include "ui/text/Trl.h"

namespace {

class LobbyRulesTest : public EngineTest {};

TEST_F(LobbyRulesTest, ANameIsRefusedForTheFirstRuleThatItBreaks) {
  EXPECT_EQ(PlayerNames::Objection("Anne O'Hara_2"), "");
  // This name is too short as well, but the objection to its characters comes first.
  EXPECT_TRUE(PlayerNames::Objection("ä[ä").ends_with(" ä[ä"));
  EXPECT_EQ(PlayerNames::Objection("abc"), Trl::GetFormat("tNetTooShortPlayerNameMessageFormat", 4));
  // The name has 16 characters, one above the limit, as "abc" is one below the least of 4. The
  // name with the exclamation marks has 12, so its length is not what is refused.
  EXPECT_EQ(PlayerNames::Objection("Bartholomew Rob."), Trl::GetFormat("tNetTooLongPlayerNameMessageFormat", 15));
  EXPECT_EQ(PlayerNames::Objection("Anne!!!!!!!!"), Trl::Get("tNetInaapropriatePlayerNameMessage"));
}

TEST_F(LobbyRulesTest, APlayerIsFoundByAddressOrByCode) {
  EXPECT_EQ(PlayerNames::ToAccount("mary@example.org"), "mary@example.org");
  EXPECT_EQ(PlayerNames::ToAccount(CloudSave_UserSession::GetStringUIDFromAccountID(4711)), "4711");
  // The bare number is not accepted, although it is what the code stands for; a player must give
  // the code or the address.
  EXPECT_FALSE(PlayerNames::ToAccount("4711"));
}

TEST_F(LobbyRulesTest, AClanKeepsToItsLimits) {
  // Each refused clan breaks a single rule, so the key returned shows which check spoke. An empty
  // string means that the clan is accepted.
  const std::pair<ClanInfo, std::string> cases[] = {
      {{.tag = "RD22", .name = "Åland's Red Sea Brethren!"}, ""},
      {{.tag = "R", .name = "Rovers"}, "tNetWrongClanTag"},
      {{.tag = "R-D", .name = "Rovers"}, "tNetWrongClanTag"},
      {{.tag = "REDROVERS", .name = "Rovers"}, "tNetWrongClanTag"},
      {{.tag = "RED", .name = "Reds"}, "tNetWrongClanName"},
      {{.tag = "RED", .name = "Rovers", .public_www = std::string(101, 'a')}, "tNetWrongClanPublicWWW"},
      {{.tag = "RED", .name = "Rovers", .private_www = std::string(101, 'a')}, "tNetWrongClanPrivateWWW"},
  };
  for (const auto& [clan, objection] : cases) EXPECT_EQ(ClanRules::Objection(clan, true), objection) << clan.tag;
  // With false the tag is not judged, so a clan without one passes.
  EXPECT_EQ(ClanRules::Objection({.name = "Rovers"}, false), "");
}

TEST_F(LobbyRulesTest, AClansLinkLeadsOnlyToTheWeb) {
  // A colon in the path or before a port does not make a scheme, so https is put in front. A
  // scheme that is given is kept, in small letters.
  EXPECT_EQ(ClanRules::WebAddress("red.example.org/a:b"), "https://red.example.org/a:b");
  EXPECT_EQ(ClanRules::WebAddress("red.example.org:8080"), "https://red.example.org:8080");
  EXPECT_EQ(ClanRules::WebAddress("HTTP://red.example.org"), "http://red.example.org");
  for (const char* link :
       {"", "file:///etc/passwd", "javascript:alert(1)", "market://x", "/etc/passwd", "a.org; rm x"}) {
    EXPECT_FALSE(ClanRules::WebAddress(link)) << link;
  }
}

TEST_F(LobbyRulesTest, ClansHaveNoBoardsForTheGameModes) {
  LeaderboardChoice choice;
  choice.StepBoard(1);
  EXPECT_EQ(choice.TypeText(), "monthly");
  choice.StepBoard(-1);
  choice.StepBoard(-1);
  EXPECT_EQ(choice.Title(), Trl::Get("tNetLeaderboardNamePortAttack"));
  // The choice stands on a board that clans do not have, so switching must move it to one they do,
  // here "0". A step back from there goes round to "6".
  choice.SwitchPlayersClans();
  EXPECT_EQ(choice.TypeText(), "0");
  choice.StepBoard(-1);
  EXPECT_EQ(choice.TypeText(), "6");
}

TEST_F(LobbyRulesTest, MonthsRunOverTheNewYearAndStopAtBothEnds) {
  LeaderboardChoice choice{
      .currLeaderboardType = LeaderboardChoice::kMonthly, .currPastPeriodMin = 202512, .currPastPeriodMax = 202601};
  // Period 0 is the current month, and the past ones are written as year and month. Stepping back
  // goes from 0 to 202601 and then 202512, where it stops; forward from 202512 comes 202601, not
  // 202513.
  const std::pair<int, int> steps[] = {{1, 0}, {-1, 202601}, {-1, 202512}, {-1, 202512}, {1, 202601}, {1, 0}};
  for (const auto& [dir, period] : steps) {
    choice.StepPeriod(dir);
    EXPECT_EQ(choice.currPastPeriod, period);
  }
  choice.StepPeriod(-1);
  EXPECT_EQ(choice.Title(), "January 2026");
}

TEST_F(LobbyRulesTest, PrizesArePutInWords) {
  const auto words = MultiplayerTournamentsScreen::ParsePrizesInfo;
  // A range of one place is written as "1." and the keys are read in capitals or small letters.
  EXPECT_EQ(words("1-1|*;RUBINS=500"), "1. " + Trl::Get("tCloudAnyPremiumItemName") + ", Rubies: 500");
  EXPECT_TRUE(words("2-5|plans=304-3").starts_with("2-5. 3 % of the plans"));
  // An unknown ship and an amount that is no number are left out, while the places stay. A line
  // whose places are not a range gives nothing at all.
  EXPECT_EQ(words("2-5|plans=99999-3;rubins=many"), "2-5. ");
  for (const char* malformed : {"", "1-1", "1|*", "a-b|*"}) EXPECT_EQ(words(malformed), "");
}

TEST_F(LobbyRulesTest, APingAtAThresholdTakesTheBetterColour) {
  // The file must be written before PingDisplay is made. The stream is a temporary, so it is
  // closed at the end of this statement and its text is on disk by then.
  std::ofstream(DataFolder() + "/dev_mode") << "MultiplayerPingDisplayLow = 50\nMultiplayerPingDisplayMedium = 90";
  const PingDisplay pings;
  EXPECT_EQ(pings.ColorFor(50), pings.ColorFor(1));
  // The limits belong to the better side: 1 to 50 share a colour, then 51 to 90, and 91 begins the
  // last.
  EXPECT_NE(pings.ColorFor(51), pings.ColorFor(50));
  EXPECT_EQ(pings.ColorFor(90), pings.ColorFor(51));
  EXPECT_NE(pings.ColorFor(91), pings.ColorFor(90));
}

TEST_F(LobbyRulesTest, AChatShowsItsNewestRowsAndIndentsWhatRunsOn) {
  Text& label =
      Build(R"(<Object><Text text="kept"/><MUI_setup_LineBreak wantedWidth="1.2"/></Object>)")->Require<Text>();
  std::vector<std::string> rows;
  std::vector<bool> teamOnly;
  // The long message wraps into three rows, which makes five with its neighbours. The newest three
  // are kept, so "old" and the first part "aaaaa" fall away.
  ChatScreenKeyboard::PrepareWrappedChatLines(&label, 3, {"old", "aaaaa bbbbb ccccc", "new"}, {false, true, false},
                                              rows, teamOnly);
  EXPECT_EQ(rows, (std::vector<std::string>{" bbbbb", " ccccc", "new"}));
  // Each row carries the flag of its message, so both remaining parts of the long one are for the
  // team only.
  EXPECT_EQ(teamOnly, (std::vector{true, true, false}));
  // The label serves to measure the rows and must get its own text back.
  EXPECT_EQ(label.text, "kept");
}

TEST_F(LobbyRulesTest, GiftsComeInFivesFromEachGiver) {
  std::vector<GiftItem> gifts;
  for (const int giver : {1, 2, 1, 1, 1, 1, 1, 1}) {
    // The third gift alone has a message, and it becomes that of the whole group it falls into.
    const char* message = gifts.size() == 2 ? "QWhveQ==" : "";
    gifts.push_back(GiftItem::Parse(fmt::format("id=7, Giver_Id = {},item=GOLD = 5,message={}", giver, message)));
  }
  std::vector<std::string> groups;
  for (const GiftsFromPlayer& group : GiftsFromPlayer::Group(gifts)) {
    groups.push_back(fmt::format("{} gives {}: {}", group.giver_id, group.items.size(), group.message));
  }
  // Giver 1 sent seven gifts, which make a group of 5 and one of 2. Groups stand in the order of
  // their first gift, so giver 2 comes between them.
  EXPECT_EQ(groups, (std::vector<std::string>{"1 gives 5: Ahoy", "2 gives 1: ", "1 gives 2: "}));
  EXPECT_EQ(gifts[0].ItemText(), "gold=5");
}

TEST_F(LobbyRulesTest, WhatIsNeitherGoldNorAShipCannotBeTaken) {
  // The last entry is valid Base64 but holds no ship, so decoding alone is not enough to accept a
  // gift.
  for (const char* item : {"gold=-500", "gold=0", "gold=much", "gold", "ship=", "ship=***", "ship=QWhveQ=="}) {
    EXPECT_EQ(GiftItem::Parse(fmt::format("ID=1,ITEM={}", item)).mode, eGiveGiftMode::none) << item;
  }
}

}  // namespace
