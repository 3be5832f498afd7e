/*
 * Puts a relay between the game and the test server. It passes each post on and may then withhold
 * the answer, so the server has done its work while the game sees a failure. The tests ask again
 * and check whether the repeat is recognised, really carried out or refused. Others kill the
 * server itself, in which case nothing was done, and watch what is sent once it is back. The
 * counter `lost` is set just before a request and says how many answers are still to vanish.
 */
#include <httplib.h>

#include "NetTest.h"
#include "cloud/requests/AccountRequests.h"
#include "cloud/requests/CloudSave_ServerCoroutine_Login.h"
#include "cloud/save/CloudSave_Controller.h"
#include "engine/services/Settings.h"
#include "harness/LoopbackServer.h"
#include "net/web/MultiplayerWWW.h"

namespace {

using Session = CloudSave_UserSession;

/// The real server does what it is asked, but some of its answers never arrive.
class LostAnswersTest : public NetTest {
protected:
  LostAnswersTest() {
    way.Routes().Post(".*", [this](const httplib::Request& request, httplib::Response& response) {
      httplib::SSLClient client("127.0.0.1", server.Port());
      client.enable_server_certificate_verification(false);
      const auto answer = client.Post(request.path, request.body, "application/x-www-form-urlencoded");
      // The count drops only when the server did answer, as a missing answer ends the condition
      // first. With lost at 1, the first reply becomes a 502 and leaves 0; the next sees 0 and
      // passes. Going below zero afterwards changes nothing.
      if (!answer || lost-- > 0) {
        response.status = 502;
      } else {
        response.body = answer->body;
      }
    });
    way.Trust();
    Settings::Set("server_url", way.Url(""));
  }

  template <class Request>
  bool Ask(const std::function<void(Request&)>& fill) {
    auto* request = CloudSave_ServerCoroutine::Instantiate<Request>(nullptr);
    // The fields have to be filled before Begin, and the result read before Destroy.
    fill(*request);
    request->Begin();
    EXPECT_TRUE(Await([&] { return !request->IsRunning(); }));
    const bool result = request->GetResult();
    request->Destroy();
    return result;
  }
  /// Tells how he fares who asks, has no answer, and asks again.
  template <class Request>
  std::string AskTwice(const std::function<void(Request&)>& fill) {
    lost = 1;
    // The two requests are filled alike, so the server can take the second for a repeat of the
    // first. The first is finished before the second starts.
    const bool first = Ask(fill), second = Ask(fill);
    return fmt::format("{}, {}", first, second);
  }

  // Returns what the game was told, not what the server did: with a lost answer it is false even
  // though the password may have changed.
  bool ChangePassword(const char* from, const char* to, int lostAnswers) {
    lost = lostAnswers;
    return Ask<CloudSave_ServerCoroutine_ChangePassword>([=](auto& request) {
      request.oldPassword = from;
      request.newPassword = to;
    });
  }

  /// The web server's requests are sent a second time before they fail.
  std::string Outcome(const std::function<MultiplayerWWW*(MultiplayerWWW::OnResult, MultiplayerWWW::OnError)>& ask,
                      int lostAnswers = 0) {
    lost = lostAnswers;
    std::string outcome;
    // The callbacks write into a local variable, so this must not return before the request is
    // gone, which shows when the Ref turns null. A failure takes two lost answers, one for each
    // sending.
    const Ref<MultiplayerWWW> request = ask([&](WWWReplyResult result) { outcome = EnumName(result); },
                                            [&](MultiplayerWWWErrorCode error) { outcome = EnumName(error); });
    EXPECT_TRUE(Await([&] { return !request; }));
    return outcome;
  }

  LoopbackServer way;
  // Set by the test and counted down in the relay's handler, which runs on another thread.
  std::atomic<int> lost = 0;
};

MultiplayerWWW* Found(MultiplayerWWW::OnResult onResult, MultiplayerWWW::OnError onError) {
  // Founding a clan reports a second value along with its result. It is dropped here so that the
  // function has the shape Outcome expects.
  return MultiplayerWWW::CreateClan(
      "RUM", "Rum Runners", "", "", [=](auto result, auto&) { onResult(result); }, onError);
}

MultiplayerWWW* Invite(MultiplayerWWW::OnResult onResult, MultiplayerWWW::OnError onError) {
  return MultiplayerWWW::SendInviteToClan("mary@example.org", onResult, onError);
}

TEST_F(LostAnswersTest, WhoeverAsksForTheSameAgainHasTheFirstAnswer) {
  EXPECT_EQ(AskTwice<CloudSave_ServerCoroutine_Login>([](auto& request) {
              request.registering = true;
              request.email = "mary@example.org";
              request.password = "abcd";
            }),
            "false, true");
  // The steps that follow are meant for account 1, not for the one just registered.
  Session::logged_account_id = 1;
  EXPECT_EQ(AskTwice<CloudSave_ServerCoroutine_ChangePassword>([](auto& request) {
              request.oldPassword = "abcd";
              request.newPassword = "efgh";
            }),
            "false, true");
  // The order matters: an invitation needs the clan founded before it, and leaving comes last. The
  // server has already done each of them when both answers are lost, yet the repeat must still
  // hear OK.
  for (const auto& ask : {Found, Invite, MultiplayerWWW::LeaveClan}) {
    EXPECT_EQ(Outcome(ask, 2), "ErrorConnectingServer");
    EXPECT_EQ(Outcome(ask), "OK");
  }
  EXPECT_EQ(AskTwice<CloudSave_ServerCoroutine_DeleteAccount>([](auto& request) { request.password = "efgh"; }),
            "false, true");
  EXPECT_FALSE(Session::IsLoggedIn());
}

TEST_F(LostAnswersTest, ButNotOnceSomethingElseHasChanged) {
  EXPECT_EQ(Outcome(Found), "OK");
  EXPECT_EQ(Outcome(MultiplayerWWW::LeaveClan, 2), "ErrorConnectingServer");
  EXPECT_EQ(Outcome(Found), "OK");
  // A clan was founded since the lost farewell, so this one has to be carried out and not answered
  // from memory. The next line proves it: there is no clan left to leave.
  EXPECT_EQ(Outcome(MultiplayerWWW::LeaveClan), "OK");
  EXPECT_EQ(Outcome(MultiplayerWWW::LeaveClan), "LeaveClan_ClanNotFound");
}

TEST_F(LostAnswersTest, NorOnceItMayHaveBeenUndone) {
  EXPECT_FALSE(ChangePassword("abcd", "efgh", 1));
  EXPECT_FALSE(ChangePassword("abcd", "ijkl", 0)) << "which is refused, and undoes nothing";
  // The password is already efgh. This is the same request as the first, so it receives that one's
  // answer, as the refusal in between changed nothing.
  EXPECT_TRUE(ChangePassword("abcd", "efgh", 0));
  EXPECT_FALSE(ChangePassword("efgh", "abcd", 1));
  // The way back to abcd did happen, though unheard, so this is a new change and not a repeat. It
  // leaves efgh in force, and the next line must truly restore abcd for the login at the end.
  EXPECT_FALSE(ChangePassword("abcd", "efgh", 1));
  EXPECT_TRUE(ChangePassword("efgh", "abcd", 0));
  EXPECT_TRUE(Str::Contains(anne.Post("Login"), "<LOGIN_OK>"));
}

TEST_F(LostAnswersTest, UploadsFindThePasswordThatHolds) {
  // Only this change takes effect. The second is refused because abcd no longer holds, but its
  // answer is lost too, so the game cannot tell whether efgh or ijkl is right until it tries them.
  EXPECT_FALSE(ChangePassword("abcd", "efgh", 1));
  EXPECT_FALSE(ChangePassword("abcd", "ijkl", 1));
  EXPECT_FALSE(ChangePassword("abcd", "mnop", 0));
  Player::StoreGameSave(Player::GetSaveString());
  CloudSave_Controller::Instance()->TrySendChangedLocalSave();
  EXPECT_TRUE(Await([] { return Session::cloudSave == Player::LoadGameSave(); }));
  EXPECT_EQ(Session::logged_password, "efgh");
}

TEST_F(LostAnswersTest, OnlyHisLastWordOnTheNewsletterIsSentLater) {
  const auto agree = [this](bool consent) {
    return Ask<CloudSave_ServerCoroutine_SetNewsletter>([=](auto& request) { request.consent = consent; });
  };
  const auto isSubscribed = [this] { return Str::Contains(anne.Post("Login"), "<NEWSLETTER=1>"); };
  EXPECT_TRUE(agree(true));
  EXPECT_TRUE(isSubscribed());
  server.Kill();
  EXPECT_FALSE(agree(false));
  // The same setting also goes out by another kind of request. It has to fail before he changes
  // his mind again, so that his last word is no.
  const Ref<MultiplayerWWW> fromOtherGames = MultiplayerWWW::SetNewsletterSetting(true);
  EXPECT_TRUE(Await([&] { return !fromOtherGames; }));
  EXPECT_FALSE(agree(false));
  server.Start();
  EXPECT_TRUE(Await([&] { return !Session::newsletter_agree; }));
  // The condition is never met, so this merely lets time pass, in which an outdated yes could
  // still arrive.
  Await([] { return false; }, 4);
  EXPECT_FALSE(isSubscribed());
}

TEST_F(LostAnswersTest, WhatHasFailedIsNotDoneLater) {
  server.Kill();
  const auto remove = [](auto& request) { request.password = "abcd"; };
  EXPECT_FALSE(Ask<CloudSave_ServerCoroutine_DeleteAccount>(remove));
  EXPECT_EQ(Outcome(Found), "ErrorConnectingServer");
  server.Start();
  // Gives a late repeat time to reach the server. The login then shows that the account still
  // exists and belongs to no clan.
  Await([] { return false; }, 4);
  EXPECT_TRUE(Str::Contains(anne.Post("Login"), "<CLAN_ID=0>"));
}

}  // namespace
