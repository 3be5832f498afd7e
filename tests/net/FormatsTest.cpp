/*
 * Pins down the exact bytes and texts that are exchanged with other players, the chat and the web
 * server, and what becomes of them when they arrive short, odd or hostile. Streams are written and
 * then read back in the same order, room settings go to comma-separated text and back, and replies
 * are parsed from literal strings, so no connection is needed. Some parsers also draw on static
 * state, such as the logged-in player, which a test has to set first.
 */
#include "cloud/account/CloudSave_UserSession.h"
#include "engine/core/Encoding.h"
#include "net/chat/ChatFrames.h"
#include "net/rooms/NetPlayer.h"
#include "net/rooms/NetSessionInfo.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/WebReplies.h"
#include "support/EngineTest.h"

namespace {

using Bytes = std::vector<uint8_t>;
using Texts = std::vector<std::string>;
using FormatsTest = EngineTest;

TEST_F(FormatsTest, ValuesHaveTheirLayoutOnTheWire) {
  NetByteStream stream;
  stream.ClearWrite("abc", true, int16_t(-2), eMultiGameType::eMultiGameTypeRacing, kNoRotation);
  // A text is its length in four bytes, lowest first, and then its characters. The bool takes one
  // byte, -2 takes two (FE FF) and the enum four. The rotation is four floats with w last, where
  // 1.0 is 00 00 80 3F.
  EXPECT_EQ(stream.CloneData(), (Bytes{3, 0, 0, 0, 'a', 'b', 'c', 1, 0xFE, 0xFF, 2, 0, 0, 0,    0,
                                       0, 0, 0, 0, 0,   0,   0,   0, 0,    0,    0, 0, 0, 0x80, 0x3F}));
}

TEST_F(FormatsTest, WhatIsWrittenReadsBack) {
  NetSessionInfo room, roomRead;
  room.playersCount = 3;
  room.customParams = {"Añne", ""};
  NetByteStream nested, stream;
  nested.Write(7, 8);
  // Moves the read position of the nested stream, to show that what has been read already is still
  // written along with the rest.
  nested.Read<int>();
  stream.Write(room, nested, Vec3(1, 2, 3), std::vector<float>(300, 0.5f));
  // The 300 floats alone take 1200 bytes, which carries the stream beyond its first block; the
  // room it has grows by whole blocks.
  EXPECT_EQ(stream.GetCapacity(), 2 * NetByteStream::blockSize);

  stream.Read(roomRead);
  EXPECT_EQ(roomRead.playersCount, 3);
  EXPECT_EQ(roomRead.customParams, room.customParams);
  EXPECT_EQ(stream.Read<NetByteStream>().CloneData(), nested.CloneData());
  EXPECT_EQ(stream.Read<Vec3>(), Vec3(1, 2, 3));
  EXPECT_EQ(stream.Read<std::vector<float>>(), std::vector<float>(300, 0.5f));
  // Nothing may be left over: a type that read fewer bytes than it wrote would show up here.
  EXPECT_EQ(stream.GetLeftReadLength(), 0);
}

TEST_F(FormatsTest, ShortDataReadsAsDefaults) {
  // Three bytes are too few for an int or a rotation, and a failed read must not move on. The bool
  // therefore still finds the first byte, and its 2 counts as true.
  const Bytes three{2, 0, 0};
  NetByteStream stream(three);
  EXPECT_EQ(stream.Read<int>(), 0);
  EXPECT_EQ(stream.Read<Quat>(), kNoRotation);
  EXPECT_TRUE(stream.Read<bool>());

  const Bytes cutText{10, 0, 0, 0, 'a', 'b'};
  // Claims 20 bytes where the array has 6. The length of 10 is read and passed over, but the text
  // does not fit into what is really there, so it comes out empty and the position stays at 4.
  stream.Attach(cutText, 20);
  EXPECT_EQ(stream.Read<std::string>(), "");
  EXPECT_EQ(stream.GetReadPos(), 4);
}

TEST_F(FormatsTest, ACountThatCannotFitAllocatesNothing) {
  for (const int count : {INT32_MAX, 3, -1}) {
    NetByteStream stream;
    // Two single bytes come before the count, and eight bytes follow it. Three texts need at least
    // four bytes each for their lengths, and three floats need twelve in all, so even the modest
    // count of 3 cannot be true.
    stream.Write(uint8_t(4), uint8_t(1), count, 0, 0);
    NetSessionInfo room;
    stream.Read(room);
    EXPECT_TRUE(room.customParams.empty()) << count;
    // Skips those two bytes, so that the same count is now read as the length of a list of floats.
    stream.SetStartReadPos(2);
    stream.ResetReadPos();
    EXPECT_TRUE(stream.Read<std::vector<float>>().empty()) << count;
  }
}

TEST_F(FormatsTest, WritingNeverReadsPastItsSource) {
  const Bytes source{1, 2, 3, 4};
  NetByteStream stream;
  // Three bytes from offset 2 would end at 5 in a source of 4, so nothing is written, not even the
  // part that exists. A negative offset is refused too, and the last call alone leaves its bytes.
  stream.WriteBytes(source, 2, 3);
  stream.WriteBytes(source, -1, 2);
  stream.WriteBytes(source, 2, 2);
  EXPECT_EQ(stream.CloneData(), (Bytes{3, 4}));
}

TEST_F(FormatsTest, TheRoundTripIsTheMeanOfTheLastTenProbes) {
  NetPlayer player;
  EXPECT_EQ(player.GetRTT(), 200);
  for (int i = 0; i < 10; ++i) player.AddRTTProbe(100);
  // The eleventh probe pushes out the oldest: (9 * 100 + 210) / 10 = 111. A mean over all eleven
  // would be 110. Before the first probe the answer is 200.
  player.AddRTTProbe(210);
  EXPECT_EQ(player.GetRTT(), 111);
}

TEST_F(FormatsTest, ChatFramesAreCutAtWholeCharactersAndReadInAnyPieces) {
  // The header is the length in bytes, padded with spaces to four characters.
  EXPECT_EQ(ChatFrames::PrepareWriteStream(":42:Ann:hi"), "  10:42:Ann:hi");
  // The last letter takes two bytes in UTF-8, which makes 513. A cut at 512 would split it, so the
  // text ends at 511.
  EXPECT_EQ(ChatFrames::PrepareWriteStream(std::string(511, 'a') + "ñ"), " 511" + std::string(511, 'a'));

  ChatFrames frames;
  // The last frame announces five characters and brings two. They are kept until the next piece
  // completes them, so one ChatFrames object must see the pieces in order. A negative length
  // yields an empty text.
  EXPECT_EQ(frames.ProcessReadStream("   2yo   3ho!   5av"), (Texts{"yo", "ho!"}));
  EXPECT_EQ(frames.ProcessReadStream("ast  -1"), (Texts{"avast", ""}));

  EXPECT_EQ(ChatFrames::ParseCount(":CNT=7"), 7);
  EXPECT_EQ(ChatFrames::ParseCount(":CNT="), std::nullopt);
  // Colons after the name belong to the message. A bad number becomes 0 and the name is kept, but
  // a line without its third colon is taken whole as the message.
  EXPECT_EQ(ChatFrames::ParseLine(":17:Bob:a:b"), (ChatFrames::Line{17, "Bob", "a:b"}));
  EXPECT_EQ(ChatFrames::ParseLine(":x:Bob:a"), (ChatFrames::Line{0, "Bob", "a"}));
  EXPECT_EQ(ChatFrames::ParseLine(":17:Bob"), (ChatFrames::Line{0, "", ":17:Bob"}));
}

TEST_F(FormatsTest, TheRoomConfigSurvivesItsText) {
  const MultiplayerGameConfig config{.localPlayerShip = MultiplayerShipInfo{1251},
                                     .localPlayerClanId = 12,
                                     .localPlayerClanTag = "ABC",
                                     .map = 3,
                                     .playersCount = 4,
                                     .gameType = eMultiGameType::eMultiGameTypePvE,
                                     .timeLimit = 10,
                                     .clansOnlyGame = true,
                                     .useMortars = true,
                                     .racingLaps = 3,
                                     .ammoDrops = true,
                                     .respawnCnt = 2};
  const std::string text = MultiplayerSession::GetSessionCustomParams(config);
  // Fields are known by position alone: ship, map, players and mode come first, the time limit is
  // ninth and the clan's number twelfth. Moving one would make rooms unreadable to players who
  // still use the old order.
  EXPECT_EQ(text, "1251,3,4,1,5,0,0,1,10,0,1,12,ABC,1,0,3,1,2");
  EXPECT_EQ(MultiplayerSession::GetSessionCustomParams(MultiplayerSession::GetSessionConfigFromCustomParams(text)),
            text);
}

TEST_F(FormatsTest, TheListKnowsOfAPortAttackWithoutMortars) {
  for (const bool disabled : {false, true}) {
    const MultiplayerGameConfig config{
        .gameType = eMultiGameType::eMultiGameTypePortAttack, .useMortars = true, .portAttackMortarsDisable = disabled};
    const auto listed =
        MultiplayerSession::GetSessionConfigFromCustomParams(MultiplayerSession::GetSessionCustomParams(config));
    EXPECT_TRUE(listed.useMortars);
    EXPECT_EQ(listed.portAttackMortarsDisable, disabled);
  }
}

TEST_F(FormatsTest, AStrangersRoomConfigKeepsDefaultsWhereItIsBad) {
  const auto read = MultiplayerSession::GetSessionConfigFromCustomParams;
  // Three fields are too few and the whole text is ignored; four are enough.
  EXPECT_EQ(read("5,2,4").playersCount, 0);
  EXPECT_EQ(read("5,2,4,1").playersCount, 4);
  // Each bad field falls back on its own: a word, a number too large for an int and a negative
  // clan all become 0, while the good 20 further on is still read.
  const MultiplayerGameConfig odd = read("5,x,99999999999,1,,,,,20,y,1,-4");
  EXPECT_EQ(std::tuple(odd.map, odd.playersCount, odd.timeLimit, odd.reservedGame, odd.localPlayerClanId),
            std::tuple(0, 0, 20, false, 0u));
  for (const char* text : {"5,2,4,9", "5,2,4,-1", "5,2,4,x"}) {
    EXPECT_EQ(read(text).gameType, eMultiGameType::eMultiGameTypeNone) << text;
  }
  EXPECT_EQ(MultiplayerSession::GetSessionTier(987654), 0);
}

TEST_F(FormatsTest, TheConfigurationCanNameAnotherChatServer) {
  // Ports and names alternate after the host. The last port has no name, so that room is left out.
  AddContent("text/Localization/GameConfig/zz.txt", "MultiplayerServer = 0;0;0;chathost:5500,World,5501,Trade,5502");
  MultiplayerConfig::SetupTidemarConfig();
  EXPECT_EQ(NetConfig::chatHost, "chathost");
  EXPECT_EQ(NetConfig::chatRoomPorts, (std::vector{5500, 5501}));
  EXPECT_EQ(NetConfig::chatRoomNames, (Texts{"World", "Trade"}));
}

TEST_F(FormatsTest, RepliesAreReadAsFarAsTheyMakeSense) {
  EXPECT_EQ(WebReplies::ParseResult("<RESULT>ok</RESULT>"), WWWReplyResult::Unknown);
  EXPECT_EQ(WebReplies::ParseResult("<RESULT>1</RESULT>"), WWWReplyResult::Unknown);

  const PlayerScores scores =
      WebReplies::ParsePlayerScore("<SCORE_CLAN>points_7=40,GAMES_13=5,GAMES_MONTHLY=2,GAMES_1=x</SCORE_CLAN>");
  EXPECT_EQ(scores.points[7], 40);
  EXPECT_EQ(scores.games, (std::vector{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2}));

  CloudSave_UserSession::logged_account_id = 9;
  CloudSave_UserSession::logged_player_name = "Anne";
  CloudSave_UserSession::logged_clan_tag = "RUM";
  // One row lacks its account and the other has a name that cannot be read. The second is called
  // after its number, and the logged-in player closes the list with his clan's tag, which is why
  // the session is filled in first.
  const std::string rows = "<SCORE_PLAYER>NAME=QQ==</SCORE_PLAYER><SCORE_PLAYER>ACCOUNT_ID=4,NAME=?</SCORE_PLAYER>";
  const auto tournament = WebReplies::ParseTournamentInfo(
      "<TOURNAMENT>TYPE=0,END_DATE=soon,LEADERBOARD=" + Encoding::ToBase64(rows) + "</TOURNAMENT>");
  ASSERT_EQ(tournament->leaderboard.size(), 2u);
  EXPECT_EQ(tournament->leaderboard[0].playerName, "Captain 4");
  EXPECT_EQ(tournament->leaderboard[1].playerName, "Anne[RUM]");

  // Text from other players is cut at the line break and has its foul words starred, and all three
  // parsers must do both.
  const std::string odd = Encoding::ToBase64("Fuck it\r\nAnne");
  const auto clan = WebReplies::ParseClanInfo(fmt::format("<CLAN_INFO>NAME={0},PUBLIC_WWW={0}</CLAN_INFO>", odd));
  EXPECT_EQ(clan->name, "**** it");
  EXPECT_EQ(clan->public_www, "**** it");
  const std::string row = fmt::format("<SCORE_PLAYER>ACCOUNT_ID=4,NAME={}</SCORE_PLAYER>", odd);
  EXPECT_EQ(WebReplies::ParseLeaderboard(false, row, false).rows.at(0).playerName, "**** it");
}

TEST_F(FormatsTest, OnlyWholeFoulWordsAreCaught) {
  EXPECT_EQ(MultiplayerSession::FilterBadWordChat("¡Mierda! SHIT, dick, pass the compass"),
            "¡******! ****, ****, pass the compass");
  // Words that are foul alone have an honest use aboard. The word caught above on its own passes
  // here as part of a whale's name, so the neighbouring words matter.
  const std::string sailors =
      "¡Gol! Larga la verga del negro, martillo; snatch block, butt of rum, god damn the girl on the quay xx; open the "
      "sea cocks of the Moby Dick, cock-bill the anchor; the pumps suck, so cock your pistols: tit for tat. ¡Un rape!";
  EXPECT_EQ(MultiplayerSession::FilterBadWordChat(sailors), sailors);
  for (const char* name : {"Cassandra", "Escort 7", "Ven con Ana", "-=Anne=-", "MobyDick"}) {
    EXPECT_TRUE(MultiplayerSession::FilterBadWordPlayerName(name)) << name;
  }
  // Capitals and digits also end a word inside a name, and a run of signs is refused even without
  // a foul word.
  for (const char* name : {"CaptainShit", "shit99", "Anne!!!!"}) {
    EXPECT_FALSE(MultiplayerSession::FilterBadWordPlayerName(name)) << name;
  }
}

}  // namespace
