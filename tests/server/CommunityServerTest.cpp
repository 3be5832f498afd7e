/*
 * Checks the community side of the server by the replies a game client would read: clans, scores,
 * names, tournaments, gifts, bans and daily challenges. The fixture registers three accounts, and
 * its helpers each turn a form into one request and return the raw reply, which the tests mostly
 * match by fragments. State builds up on the server within a test, so later requests depend on
 * earlier ones. Where months or tournaments matter, the server is stopped, the clock moved and the
 * server started again; operator commands go through server.Run.
 */
#include <gmock/gmock.h>

#include "engine/core/Encoding.h"
#include "engine/services/Settings.h"
#include "support/ServerTest.h"

namespace {

using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

class CommunityServerTest : public ServerTest {
protected:
  CommunityServerTest() {
    // The order matters: the accounts get the numbers 1, 2 and 3 by it, and the tests write these
    // into requests and expected replies, as OWNER_ID=1 for Anne.
    for (const TestAccount& account : {anne, mary, jack}) account.Register();
  }

  // The name holds marks that the replies themselves are built from, angle brackets and a comma,
  // so a reply that passed it on unencoded would show it.
  static std::string Found(const TestAccount& founder, const std::string& tag) {
    return founder.Post("Multi_CreateClan",
                        {{"Tag", tag}, {"Name", "<OK>, Rum"}, {"PublicWWW", ""}, {"PrivateWWW", "secret"}});
  }

  static std::string Invite(const TestAccount& leader, const std::string& whom) {
    return leader.Post("Multi_SendInviteToClan", {{"InviteAccount", whom}});
  }

  // Fits only the first clan of a test and an invitation from Anne, since both numbers are fixed
  // at 1.
  static std::string Accept(const TestAccount& invited) {
    return invited.Post("Multi_InviteToClanReply", {{"Accept", "1"}, {"ClanId", "1"}, {"InviteFromId", "1"}});
  }

  // Signs the points with the salt from the settings. When signedPoints is given, the hash is made
  // over that number while points is sent, so Score(anne, "2", "1") sends 2 under a signature for
  // 1. The same number goes in as ordinary and as tournament points.
  static std::string Score(const TestAccount& player, const std::string& points, const std::string& signedPoints = "") {
    const std::string hash =
        Encoding::Md5((signedPoints.empty() ? points : signedPoints) + "300" + Settings::Get("save_salt"));
    return player.Post("Multi_AddPlayerScore", {{"ClansOnlyGame", "1"},
                                                {"NotSetPoints", "0"},
                                                {"AddPoints", points},
                                                {"NotSetTournamentPoints", "0"},
                                                {"TournamentPoints", points},
                                                {"Type", "3"},
                                                {"SessionID", "0"},
                                                {"SessionKey", "0"},
                                                {"SessionHash", hash}});
  }

  // For a monthly board the period is a month such as 202606, and "0" asks for the present one.
  // For Multi_GetTournamentInfo the type counts from the running tournament: -1 is the last, 0 the
  // present and 1 the next.
  static std::string Board(const TestAccount& player, const std::string& action, const std::string& type,
                           const char* period = "0") {
    return player.Post(action, {{"Type", type}, {"PastPeriod", period}, {"IncludePlayerScore", "1"}});
  }

  // The clock is moved while no server runs, so that the new one starts on that day with what the
  // old one had stored.
  void RestartOn(DateTime day) {
    server.Kill();
    DateTime::SetClock(day);
    server.Start();
  }

  TestAccount anne{"anne@example.org"}, mary{"mary@example.org"}, jack{"jack@example.org"};
};

TEST_F(CommunityServerTest, OnlyTheInvitedJoinAndOnlyTheLeaderRules) {
  const HttpFields clan{{"ClanId", "1"}, {"Tag", ""}};
  const HttpFields details{{"Name", "Mutineers"}, {"PublicWWW", ""}, {"PrivateWWW", ""}};
  EXPECT_THAT(Found(anne, "RUM"), AllOf(StartsWith("<RESULT>OK"), HasSubstr("OWNER_ID=1"), Not(HasSubstr("<OK>"))));
  // Tags are compared without regard to case, so "rum" collides with "RUM".
  EXPECT_THAT(Found(jack, "rum"), HasSubstr("TagAlreadyExist"));
  EXPECT_THAT(Found(jack, "A,B=>"), StartsWith("<ERROR"));
  // Knowing the clan's number is not enough: without an invitation the refusal reads as if there
  // were no such clan.
  EXPECT_THAT(Accept(jack), HasSubstr("ClanNotFound"));
  // An outsider may look a clan up, but the private address is blank for him. The same field is
  // filled in once Mary has joined.
  EXPECT_THAT(jack.Post("Multi_GetClanInfo", clan), HasSubstr("PRIVATE_WWW=,"));

  Invite(anne, "2");
  EXPECT_THAT(mary.Post("Multi_GetPlayerMessages"),
              HasSubstr("TYPE=2,SENDER_ID=1,SENDER_NAME=,PARAMS=" + Encoding::ToBase64("1;RUM")));
  // Jack names a message that belongs to Mary. It must stay in her box, since only the receiver
  // can put it away.
  jack.Post("Multi_SetReceivedPlayerMessage", {{"MessageId", "1"}});
  EXPECT_THAT(mary.Post("Multi_GetPlayerMessages"), HasSubstr("ID=1,"));
  EXPECT_THAT(Accept(mary), HasSubstr("PRIVATE_WWW=" + Encoding::ToBase64("secret")));
  EXPECT_THAT(anne.Post("Multi_GetPlayerMessages"), HasSubstr(Encoding::ToBase64("1;1")));
  EXPECT_THAT(mary.Post("Login"), HasSubstr("<CLAN_ID=1><CLAN_TAG=RUM>"));
  // Mary is a member by now, so these refusals turn on who owns the clan and not on who belongs to
  // it.
  EXPECT_THAT(Invite(mary, jack.email), HasSubstr("NotClanOwner"));
  EXPECT_THAT(mary.Post("Multi_ChangeClanConfig", details), HasSubstr("PlayerNotOwner"));
  EXPECT_THAT(mary.Post("Multi_RemovePlayerFromClan", {{"PlayerId", "1"}}), HasSubstr("NotClanOwner"));

  anne.Post("Multi_RemovePlayerFromClan", {{"PlayerId", "2"}});
  EXPECT_THAT(mary.Post("Multi_GetPlayerMessages"), HasSubstr("TYPE=4"));
  EXPECT_THAT(Accept(mary), HasSubstr("ClanNotFound")) << "an invitation serves once";
}

TEST_F(CommunityServerTest, AClanPassesToItsOldestMemberAndEndsWithItsLast) {
  Found(anne, "RUM");
  Invite(anne, mary.email);
  Accept(mary);
  // Scored while Anne is still in the clan. The clan keeps the game and its two points after her
  // account is gone, as its board shows below.
  Score(anne, "2");
  anne.Post("DeleteAccount");
  // With the number 0 the clan is found by its tag; the first test does the reverse, with a number
  // and an empty tag.
  EXPECT_THAT(jack.Post("Multi_GetClanInfo", {{"ClanId", "0"}, {"Tag", "RUM"}}), HasSubstr("OWNER_ID=2"));
  EXPECT_THAT(jack.Post("Multi_GetClanMembers", {{"ClanId", "1"}, {"Type", "TOTAL"}}),
              HasSubstr("ACCOUNT_ID=2,NAME=,POSITION=1"));
  EXPECT_THAT(Board(jack, "Multi_GetScoreClanLeaderboard", "3"),
              HasSubstr("TAG=RUM,POSITION=1,GAMES_PLAYED=1,POINTS=2"));
  mary.Post("Multi_LeaveClan");
  for (const char* action : {"Multi_GetScoreLeaderboard", "Multi_GetScoreClanLeaderboard"}) {
    // A closing tag right behind the opening one means a board without rows: Anne's points went
    // with her account, and the clan's with the clan.
    EXPECT_THAT(Board(jack, action, "TOTAL"), StartsWith("<LEADERBOARDTOTAL></"));
  }
  // The tag is free again, but the new clan gets the next number, not the old one.
  EXPECT_THAT(Found(jack, "RUM"), HasSubstr("CLAN_ID=2"));
}

TEST_F(CommunityServerTest, ScoresAreCheckedRankedAndKeptByMonth) {
  EXPECT_THAT(anne.Post("Multi_ChangePlayerName", {{"PlayerName", "An[X]"}}), StartsWith("<ERROR"));
  EXPECT_EQ(anne.Post("Multi_ChangePlayerName", {{"PlayerName", "Anne"}}), "<CHANGENAME_OK>");
  // The first score carries the wrong signature, the second a right one but too many points.
  // Neither may leave a trace, so Anne still has no score afterwards.
  EXPECT_THAT(Score(anne, "2", "1"), StartsWith("<ERROR"));
  EXPECT_THAT(Score(anne, "25"), StartsWith("<ERROR"));
  EXPECT_EQ(anne.Post("Multi_GetPlayerScore"), "<NO_SCORE_PLAYER>");
  EXPECT_EQ(Score(anne, "2"), "<ADDSCORE_OK>");
  Score(anne, "-1");
  Score(mary, "1");
  // Anne has 2 - 1 = 1 point from two games, Mary 1 point from one. The points are level, yet
  // Anne, who needed more games, comes second.
  EXPECT_THAT(anne.Post("Multi_GetPlayerScore"),
              AllOf(HasSubstr("GAMES_3=2,POINTS_3=1,POSITION_3=2"), HasSubstr("POINTS_TOURNAMENT=1")));

  RestartOn(DateTime(2026, 8, 3));
  // The games were played in June, so August's board is empty, even without a row for the asking
  // player. July had no games either, which is why the past periods begin and end with 202606.
  EXPECT_EQ(Board(anne, "Multi_GetScoreLeaderboard", "monthly"),
            "<LEADERBOARDmonthly></LEADERBOARDmonthly><PAST_PERIOD_MIN=202606><PAST_PERIOD_MAX=202606>");
  EXPECT_THAT(Board(anne, "Multi_GetScoreLeaderboard", "monthly", "202606"),
              HasSubstr(Encoding::ToBase64("Anne") + ",POSITION=2"));
}

TEST_F(CommunityServerTest, ANameBelongsToOnePlayer) {
  const auto takes = [](const TestAccount& player, const char* name) {
    return player.Post("Multi_ChangePlayerName", {{"PlayerName", name}}) == "<CHANGENAME_OK>";
  };
  EXPECT_TRUE(takes(anne, "Anne"));
  // Neither a leading space nor other capitals make a name a new one.
  EXPECT_FALSE(takes(mary, " ANNE"));
  // A player's own name does not stand in his way when he changes only its capitals.
  EXPECT_TRUE(takes(anne, "anne"));
  EXPECT_TRUE(takes(anne, "Bonny"));
  EXPECT_TRUE(takes(mary, "Anne"));
}

TEST_F(CommunityServerTest, AFullClanTakesNobodyAndABoardEndsWithTheOwnRow) {
  Found(anne, "RUM");
  // Jack is invited while there is room and answers when there is none, so the limit has to hold
  // on acceptance as well as on invitation.
  Invite(anne, jack.email);
  // With Anne as the first member, 29 hands fill the clan to 30. Accounts 1 to 3 are taken, so
  // hand 2 gets number 4, and hand 11 gets 13.
  for (int member = 2; member <= 30; ++member) {
    const TestAccount hand{fmt::format("hand{}@example.org", member)};
    hand.Register();
    Invite(anne, hand.email);
    ASSERT_THAT(Accept(hand), StartsWith("<RESULT>OK"));
    // Hands 2 to 12 are eleven players, numbered 4 to 14, with equal points.
    if (member <= 12) Score(hand, "2");
  }
  EXPECT_THAT(Invite(anne, mary.email), HasSubstr("SendInviteToClan_ReachedMaximum"));
  EXPECT_THAT(Accept(jack), HasSubstr("InviteToClanReply_ReachedMaximum"));
  Score(anne, "1");
  // All eleven share the first place, but the board stops after ten rows, so number 14 is missing.
  // Anne's own row is added behind them with place 12, because eleven players are ahead of her.
  EXPECT_THAT(
      Board(anne, "Multi_GetScoreLeaderboard", "3"),
      AllOf(HasSubstr("ID=13,NAME=,POSITION=1,"), Not(HasSubstr("ID=14,")), HasSubstr("ID=1,NAME=,POSITION=12,")));
}

TEST_F(CommunityServerTest, ATournamentPaysItsPrizesOnce) {
  EXPECT_THAT(anne.Post("Login"), HasSubstr("START_DATE=2026-06-15T00:00:00,END_DATE=2026-06-22T00:00:00"));
  // Prizes are checked when the tournament is planned; a bad one would otherwise end up inside the
  // players' login replies.
  EXPECT_ANY_THROW(server.Run({"tournament", "Cup", "1", "2", "2-4", "1-1|<OK>"}));
  // After the name come the days until it begins, its length in days, the score types that count
  // and the prizes. Score sends type 3, which lies within 2-4. A prize gives a range of places, a
  // bar and the items, parted by semicolons; a space begins the next range.
  server.Run({"tournament", "Cup", "1", "2", "2-4", "1-1|*;rubins=7 2-5|rubins=1"});
  EXPECT_THAT(Board(anne, "Multi_GetTournamentInfo", "1"), HasSubstr(Encoding::ToBase64("Cup")));

  RestartOn(DateTime(2026, 6, 17));
  Score(anne, "2");
  Score(mary, "1");
  // A score of zero wins nothing, although the range 2-5 would cover a third place.
  Score(jack, "0");
  RestartOn(DateTime(2026, 6, 19));
  anne.Post("Login");
  // Asked for a second time, the prize must be there once and not twice. The bracket at the end of
  // the expected text rules out further items behind it.
  EXPECT_THAT(anne.Post("Login"), HasSubstr("<ADD_SKU_ITEMS>(prize)*;(prize)rubins=7<"));
  EXPECT_THAT(mary.Post("Login"), HasSubstr("<ADD_SKU_ITEMS>(prize)rubins=1<"));
  EXPECT_THAT(jack.Post("Login"), HasSubstr("<ADD_SKU_ITEMS><"));
  EXPECT_THAT(Board(anne, "Multi_GetTournamentInfo", "-1"),
              AllOf(HasSubstr(Encoding::ToBase64("Cup")), HasSubstr("ISFINISHED=1")));
}

TEST_F(CommunityServerTest, EqualsShareTheirPlaceAndItsPrize) {
  server.Run({"tournament", "Cup", "0", "1", "1-6", "1-1|rubins=7 2-3|rubins=1"});
  for (const TestAccount& player : {mary, anne}) Score(player, "2");
  Score(jack, "1");
  // Two players share the first place, so the second stays empty and Jack is third. He is paid
  // from the range 2-3, while Mary and Anne each get the full first prize.
  EXPECT_THAT(Board(jack, "Multi_GetScoreLeaderboard", "3"),
              AllOf(HasSubstr("ID=1,NAME=,POSITION=1,"), HasSubstr("ID=2,NAME=,POSITION=1,"),
                    HasSubstr("ID=3,NAME=,POSITION=3,")));
  EXPECT_THAT(mary.Post("Multi_GetPlayerScore"), HasSubstr("POSITION_3=1"));
  RestartOn(DateTime(2026, 6, 20));
  anne.Post("Login");
  for (const TestAccount& player : {mary, anne})
    EXPECT_THAT(player.Post("Login"), HasSubstr("<ADD_SKU_ITEMS>(prize)rubins=7<"));
  EXPECT_THAT(jack.Post("Login"), HasSubstr("<ADD_SKU_ITEMS>(prize)rubins=1<"));
}

TEST_F(CommunityServerTest, ATournamentCanBePlannedAnewOrCancelled) {
  // Shortens the list to one word for each tournament: a weekly one becomes the first ten
  // characters of its third field, a planned one its name and types, as in Summer3-4.
  const auto calendar = [&] {
    std::vector<std::string> names;
    for (const std::string& line : Str::Words(server.Run({"tournaments"}), "\n")) {
      const std::vector<std::string> fields = Str::Split(line, '\t');
      names.push_back(fields[0] == "tNetTournamentWeekly" ? fields[2].substr(0, 10) : fields[0] + fields[3]);
    }
    return Str::Join(names, " ");
  };
  const std::string weeks = calendar();
  const auto plan = [&](const char* name, const char* inDays, const char* days, const char* types) {
    return server.Run({"tournament", name, inDays, days, types});
  };
  plan("Summer", "2", "14", "1-6");
  // Summer lasts from day 2 to day 16, so a Race on day 6 would fall into it. Planned anew with 4
  // days, Summer ends on day 2 + 4 = 6, just as the Race begins, and that is allowed.
  EXPECT_THROW(plan("Race", "6", "1", "7"), std::runtime_error);
  plan("Summer", "2", "4", "3-4");
  plan("Race", "6", "1", "7");
  plan("Now", "0", "2", "8");
  // The list goes by the beginning, days 0, 2 and 6, and not by the order of planning. A single
  // type is shown as a range, 8 as 8-8.
  EXPECT_THAT(calendar(), EndsWith("Now8-8 Summer3-4 Race7-7"));
  for (const char* name : {"Race", "Now", "Summer"}) server.Run({"cancel-tournament", name});
  EXPECT_THAT(calendar(), EndsWith(weeks));
  EXPECT_THROW(server.Run({"cancel-tournament", "Summer"}), std::runtime_error);
  // The range of places runs backwards.
  EXPECT_THROW(server.Run({"tournament", "Cup", "1", "2", "2-4", "3-1|rubins=1"}), std::runtime_error);
}

TEST_F(CommunityServerTest, ARunningTournamentKeepsItsPointsWhenItIsPlannedAnew) {
  // The restart comes first, because the days until the beginning are counted from the server's
  // own clock.
  const auto plan = [&](DateTime now, const char* name, const char* inDays, const std::string& prizes) {
    RestartOn(now);
    server.Run({"tournament", name, inDays, "7", "3", prizes});
  };
  plan(DateTime(2026, 6, 15), "Cup", "0", "1-1|rubins=1");  // As a weekly one begins.
  Score(anne, "2");
  // The Cup is replaced while it runs. Anne's points stay, and she is paid the new prize of 7 in
  // the end, not the old one of 1.
  plan(DateTime(2026, 6, 18, 20), "Cup", "0", "1-1|rubins=7");
  // A tournament that is under way cannot be put off to a later day.
  EXPECT_THROW(plan(DateTime(2026, 6, 20, 12), "Cup", "5", ""), std::runtime_error);
  plan(DateTime(2026, 6, 20, 12), "Next", "5", "1-1|rubins=3");
  // The Cup is over by now and Next is running, though seven days to the hour from 20:00 on the
  // 18th would last until 20:00 on the 25th.
  RestartOn(DateTime(2026, 6, 25, 13));
  anne.Post("Login");
  EXPECT_THAT(anne.Post("Login"), HasSubstr("<ADD_SKU_ITEMS>(prize)rubins=7<"));
  EXPECT_THAT(Board(anne, "Multi_GetTournamentInfo", "0"), HasSubstr(Encoding::ToBase64("1-1|rubins=3")));
}

TEST_F(CommunityServerTest, AGiftIsTakenOnceAndByItsReceiverOnly) {
  const auto give = [&](const std::string& to, const std::string& item) {
    return anne.Post("AddPlayerGift", {{"ReceiverAccount", to}, {"Item", item}, {"Message", "aGk="}});
  };
  // Refused are a negative amount, a comma that would add a field to the gift's record, a closing
  // tag that would end the record early, and rubins, which cannot be given at all.
  for (const char* item : {"gold=-5", "gold=5,ID=9", "ship=</ITEM>", "rubins=5"})
    EXPECT_THAT(give("2", item), StartsWith("<ERROR")) << item;
  EXPECT_THAT(give("nobody@example.org", "gold=5"), StartsWith("<ERROR"));
  EXPECT_EQ(give(mary.email, "gold=500"), "<OK>");

  EXPECT_THAT(jack.Post("DonePlayerGift", {{"GiftId", "1"}}), StartsWith("<ERROR"));
  // One wrong number spoils the whole list: gift 1 is still waiting at the login that follows.
  EXPECT_THAT(mary.Post("DonePlayerGift", {{"GiftId", "1;2"}}), StartsWith("<ERROR"));
  EXPECT_THAT(mary.Post("Login"), HasSubstr("<ITEM>ID=1,GIVER_ID=1,ITEM=gold=500,MESSAGE=aGk=</ITEM>"));
  EXPECT_EQ(mary.Post("DonePlayerGift", {{"GiftId", "1"}}), "<OK>");
  EXPECT_THAT(mary.Post("DonePlayerGift", {{"GiftId", "1"}}), StartsWith("<ERROR"));

  // Fifty gifts from one giver may wait for the same receiver. The next is refused, but Anne can
  // still give to Jack, and Jack to Mary.
  for (int waiting = 0; waiting < 50; ++waiting) ASSERT_EQ(give("2", "gold=1"), "<OK>") << waiting;
  EXPECT_THAT(give("2", "gold=1"), StartsWith("<ERROR"));
  EXPECT_EQ(give("3", "gold=1"), "<OK>");

  // One question for each giver.
  jack.Post("AddPlayerGift", {{"ReceiverAccount", "2"}, {"Item", "gold=2"}, {"Message", "aGk="}});
  const std::string login = mary.Post("Login");
  // Six pieces mean five breaks, so one login shows five of Anne's fifty gifts, and they do not
  // crowd out the one from Jack.
  EXPECT_EQ(Str::Split(Str::Replace(login, "gold=1,", "\n"), '\n').size(), 6u);
  EXPECT_THAT(login, HasSubstr("gold=2,"));
}

TEST_F(CommunityServerTest, ABarredCaptainReachesNobodyAndKeepsWhatIsHis) {
  const auto give = [&](const std::string& message) {
    return jack.Post("AddPlayerGift",
                     {{"ReceiverAccount", "2"}, {"Item", "gold=5"}, {"Message", Encoding::ToBase64(message)}});
  };
  const auto rename = [&] { return jack.Post("Multi_ChangePlayerName", {{"PlayerName", "Pest"}}); };
  Found(jack, "RUM");
  // Given before the ban, so that Jack has something waiting that he may still take.
  mary.Post("AddPlayerGift", {{"ReceiverAccount", "3"}, {"Item", "gold=5"}, {"Message", ""}});
  server.Run({"ban", jack.email, "Mutiny"});
  for (const std::string& reply : {give("Ahoy"), rename(), Invite(jack, "2"), Score(jack, "2")})
    EXPECT_THAT(reply, StartsWith("<ERROR"));

  // What concerns himself stays open to a banned player: saving, taking a gift, putting a message
  // away and leaving his clan.
  EXPECT_EQ(jack.StoreSave("career"), "<SAVE_OK>");
  EXPECT_EQ(jack.Post("DonePlayerGift", {{"GiftId", "1"}}), "<OK>");
  // The form that was refused with "Ahoy" passes with this text, so a fixed notice gets through
  // where his own words do not.
  EXPECT_EQ(give("tGiftGiverRefuseMessage"), "<OK>");
  EXPECT_THAT(jack.Post("Multi_SetReceivedPlayerMessage", {{"MessageId", "1"}}), HasSubstr("OK")) << "or it returns";
  EXPECT_THAT(jack.Post("Multi_LeaveClan"), HasSubstr("OK"));
  // The tag is free since its last member left, so it is the ban that refuses him here.
  EXPECT_THAT(Found(jack, "RUM"), StartsWith("<ERROR"));
  server.Run({"unban", jack.email});
  EXPECT_EQ(rename(), "<CHANGENAME_OK>");
}

TEST_F(CommunityServerTest, AChallengeCountsOnceAndNotInAdvance) {
  // A challenge is numbered by its day, counted from the first of January 1970.
  const int today = int(DateTime::UtcNow().DaysSince(DateTime(1970, 1, 1)));
  // Today's challenge counts once though it is sent twice, and the one five days ahead not at all,
  // which leaves one point.
  for (int day : {today, today, today + 5})
    anne.Post("CompletedChallangeOfTheDay", {{"ChallangeId", std::to_string(day)}});
  EXPECT_THAT(Board(mary, "GetChallangeOfTheDayLeaderboard", ""), HasSubstr("POINTS=1<"));
}

}  // namespace
