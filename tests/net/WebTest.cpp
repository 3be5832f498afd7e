/*
 * Sends the game's web requests to a real server and checks the answers as well as what they
 * change in the logged-in session. Finish polls a request until its handle turns empty. Callbacks
 * write to the fixture's outcome or to locals captured by reference, so those requests must be
 * finished before the locals go out of scope. The last test fetches pictures from a small local
 * site instead.
 */
#include <fstream>

#include "NetTest.h"
#include "engine/render/Text.h"
#include "engine/render/Texture.h"
#include "engine/services/Settings.h"
#include "harness/LoopbackServer.h"
#include "net/web/MultiplayerWWW.h"
#include "net/web/TextureWWWDownloader.h"

namespace {

class WebTest : public NetTest {
protected:
  void Finish(Ref<MultiplayerWWW> request) {
    // The Ref turns false when the request object is gone, which covers success and failure alike.
    EXPECT_TRUE(Await([&] { return !request; }));
  }

  void Score(int points) {
    Finish(MultiplayerWWW::SendPlayerScore(
        false, false, points, false, points, 3, 0, 0, [this] { outcome += "scored;"; }, onError));
  }

  std::string Board(const std::string& type) {
    std::string seen;
    const auto note = [&](const std::string& ofType, const std::vector<LeaderboardScore>& rows, int, int) {
      // The type is written even for a board without rows, so an empty result from Board means
      // that this callback did not run.
      seen = ofType + ":";
      for (const LeaderboardScore& row : rows)
        seen += fmt::format(" {}. {} {}", row.position, row.playerName, row.points);
    };
    Finish(MultiplayerWWW::GetScoreLeaderboard(type, 0, true, note, onError));
    return seen;
  }

  std::string outcome;
  MultiplayerWWW::OnError onError = [this](MultiplayerWWWErrorCode error) { outcome += EnumName(error) + ";"; };
  MultiplayerWWW::OnResult onResult = [this](WWWReplyResult result) { outcome += EnumName(result) + ";"; };
};

TEST_F(WebTest, AScoreReachesEveryBoard) {
  // A player without a score is still listed, at position 0.
  EXPECT_EQ(Board("3"), "3: 0. Anne 0");
  Finish(MultiplayerWWW::ChangePlayerName("Bonny", {}, onError));
  Score(2);
  // The same board was fetched a moment ago, so this also shows that the remembered answer is not
  // reused after the new name and score.
  EXPECT_EQ(Board("3"), "3: 1. Bonny 2");
  EXPECT_EQ(Board("0"), "0: 1. Bonny 2");
  EXPECT_EQ(Str::ToLower(Board("monthly")), "monthly: 1. bonny 2");

  std::vector<int> points;
  Finish(MultiplayerWWW::GetPlayerScore([&](auto&, auto& scores, auto&) { points = scores; }, onError));
  // The one score of 2 appears in four of the thirteen entries, at indexes 0, 3, 11 and 12.
  EXPECT_EQ(points, (std::vector{2, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 2, 2}));

  std::optional<TournamentInfo> tournament;
  Finish(MultiplayerWWW::GetTournamentInfo(
      0, true, [&](int, auto& info) { tournament = info; }, onError));
  ASSERT_TRUE(tournament);
  EXPECT_GT(tournament->end_date, DateTime::UtcNow());
  ASSERT_EQ(tournament->leaderboard.size(), 1u);
  EXPECT_EQ(tournament->leaderboard[0].points, 2);
  EXPECT_EQ(outcome, "scored;");
}

TEST_F(WebTest, AnswersAreRememberedForFiveMinutesAndForOneAccount) {
  const std::string board = Board("3");
  // With the server gone, a board can come only from memory. Type 4 was not asked for before, so
  // it stays empty.
  server.Kill();
  EXPECT_EQ(Board("3"), board);
  EXPECT_EQ(Board("4"), "");
  // The remembered answer belongs to the account that asked, so another email must not see it.
  CloudSave_UserSession::logged_email = "jack@example.org";
  EXPECT_EQ(Board("3"), "");
  CloudSave_UserSession::logged_email = anne.email;
  // Five minutes are 300 seconds, so 301 is just past the limit. Switching back to Anne first
  // makes age the only reason for the empty answer.
  Time::Set(Time::Now() + 301, Time::Real());
  EXPECT_EQ(Board("3"), "");
}

TEST_F(WebTest, TheServerAcceptsTheReportOfAStartingMatch) {
  Finish(MultiplayerWWW::SendStartingGame(
      false, {11, 12}, {2, 3}, 5, 6, [this] { outcome += "noted;"; }, onError));
  EXPECT_EQ(outcome, "noted;");
}

TEST_F(WebTest, ARefusedScoreIsSentOnceMoreAndThenFails) {
  // The server refuses this score. The log shows the resend, but outcome holds a single error, so
  // the caller hears nothing of the first refusal.
  Score(50);
  EXPECT_TRUE(WasLogged("resending failed request: Multi_AddPlayerScore"));
  EXPECT_EQ(outcome, "ErrorConnectingServer;");
}

TEST_F(WebTest, ACancelledRequestIsSilentAndOneWithoutAnAccountFails) {
  const Ref<MultiplayerWWW> request = MultiplayerWWW::LeaveClan(onResult, onError);
  // Lets a frame pass between making the request and cancelling it.
  RunFrames();
  request->CancelRequest();
  CloudSave_UserSession::clearUser();
  Finish(MultiplayerWWW::LeaveClan(onResult, onError));
  // One entry only: it comes from the request without an account, while the cancelled one has
  // called neither callback.
  EXPECT_EQ(outcome, "CloudSaveNotLoggedIn;");
}

TEST_F(WebTest, TheAccountFollowsItsClan) {
  std::optional<ClanInfo> clan;
  // The comma, dot and slash show that such characters come back unchanged.
  Finish(MultiplayerWWW::CreateClan(
      "RUM", "Rum, Runners", "", "a.b/c", [&](auto, auto& made) { clan = made; }, onError));
  ASSERT_TRUE(clan);
  EXPECT_EQ(clan->name, "Rum, Runners");
  EXPECT_EQ(clan->private_www, "a.b/c");
  EXPECT_EQ(CloudSave_UserSession::logged_clan_id, clan->clan_id);

  size_t members = 0;
  Finish(MultiplayerWWW::GetClanMembers(
      clan->clan_id, 0, [&](auto&, auto& rows, int, int) { members = rows.size(); }, onError));
  EXPECT_EQ(members, 1u);
  Finish(MultiplayerWWW::SendInviteToClan("nobody@example.org", onResult, onError));
  Finish(MultiplayerWWW::LeaveClan(onResult, onError));
  // The failed invitation and the successful departure report through different callbacks into one
  // string, in the order of the calls.
  EXPECT_EQ(outcome, "SendInviteToClan_PlayerNotFound;OK;");
  EXPECT_EQ(CloudSave_UserSession::logged_clan_tag, "");
}

TEST_F(WebTest, TheTestersPageShowsWhatTheServerAnswers) {
  // Set before the scene loads, so that the page asks the test server.
  Settings::Set("connection_test_url", server.Url() + "/Galleonix/Android/GameConfig.txt");
  Scene::Load("ConnectionTest");
  RunFrames(2);
  EXPECT_TRUE(Await([] { return Str::Contains(Scene::FindComponent<Text>()->text, "ConfigVersion"); }));
}

TEST_F(WebTest, PicturesAreFetchedOnceAndKeptApartFromTheGamesFiles) {
  const std::string file = DataFolder() + "/source.png";
  ASSERT_TRUE(Texture(3, 2).SavePng(file));
  std::ifstream png(file, std::ios::binary);
  std::optional<LoopbackServer> site(std::in_place);
  site->Trust();
  site->Serve("/dev_mode", std::string(std::istreambuf_iterator<char>(png), {}));
  const std::string url = site->Url("/dev_mode");

  const auto picture = TextureWWWDownloader::GetTexture(url);
  const auto missing = TextureWWWDownloader::GetTexture(site->Url("/missing.png"));
  // Compares the handles themselves: an address that differs only in case must give the same
  // picture, not a second download.
  EXPECT_EQ(TextureWWWDownloader::GetTexture(Str::ToUpper(url)), picture);
  ASSERT_TRUE(Await([&] { return picture->done && missing->done; }));
  EXPECT_EQ(picture->texture->Width(), 3);
  EXPECT_FALSE(missing->texture);
  // The picture shares its name with a possible file of the game, so it must not be stored under
  // that name directly in the data folder.
  EXPECT_FALSE(std::filesystem::exists(DataFolder() + "/dev_mode"));

  // The site is gone and the next address has another port, yet the picture is there at once: the
  // stored copy is found by the last part of the address.
  site.reset();
  EXPECT_TRUE(TextureWWWDownloader::GetTexture("https://127.0.0.1:1/dev_mode")->texture);
  EXPECT_TRUE(TextureWWWDownloader::GetTexture("https://127.0.0.1:1/cross.png", "ui")->texture);
  EXPECT_FALSE(TextureWWWDownloader::GetTexture("https://127.0.0.1:1/..")->done);
}

}  // namespace
