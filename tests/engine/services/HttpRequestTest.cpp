/*
 * Sends requests to a small HTTPS server within the test and checks which succeed and how the
 * others fail. The constructor sets up the routes, Url() gives their addresses, and Finish() waits
 * for a request to end. The server's certificate is unknown at first, so tests that want a reply
 * call loopback.Trust() before they send. Every other request is expected to fail with a telling
 * error.
 */
#include "engine/services/HttpRequest.h"

#include <httplib.h>

#include <future>

#include "engine/services/Settings.h"
#include "harness/LoopbackServer.h"
#include "support/EngineTest.h"

namespace {

class HttpRequestTest : public EngineTest {
protected:
  HttpRequestTest() {
    using httplib::Request, httplib::Response;
    httplib::Server& server = loopback.Routes();
    server.Post("/echo", [](const Request& request, Response& reply) {
      reply.body = request.get_header_value("Flag") + request.body;
    });
    server.Get("/hello", [](const Request&, Response& reply) { reply.body = std::string("ahoy\0!", 6); });
    server.Get("/away", [](const Request&, Response& reply) { reply.set_redirect("http://127.0.0.1:1/"); });
    // Gives no reply until the test is over, so a request to it is sure to be still running when
    // the test looks.
    server.Get("/slow", [this](const Request&, Response&) { testOver.wait(); });
  }

  // Lets go of the handlers that still wait in /slow before the server itself is destroyed.
  ~HttpRequestTest() override { endOfTest.set_value(); }

  std::string Url(const char* path, const char* host = "127.0.0.1") const { return loopback.Url(path, host); }

  // Waits without a limit of its own, so a request that never ends would hang the test.
  static HttpRequest Finish(HttpRequest request) {
    while (!request.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return request;
  }

  // The order matters: the server is declared last and so destroyed first, while the promise and
  // the future that its handlers use still exist.
  std::promise<void> endOfTest;
  std::future<void> testOver = endOfTest.get_future();
  LoopbackServer loopback;
};

TEST_F(HttpRequestTest, TalksOnlyToATrustedCertificateUnderItsOwnName) {
  const HttpRequest unknown = Finish(HttpRequest::Get(Url("/hello")));
  EXPECT_TRUE(Str::Contains(unknown.Error(), "certificate")) << unknown.Error();
  EXPECT_EQ(unknown.Status(), 0);

  loopback.Trust();
  // The length is given because of the zero byte within the text, which must not cut the body
  // short.
  EXPECT_EQ(Finish(HttpRequest::Get(Url("/hello"))).Body(), std::string("ahoy\0!", 6));
  // It is the same trusted server, but reached under a name that its certificate does not cover.
  EXPECT_FALSE(Finish(HttpRequest::Get(Url("/hello", "localhost"))).Succeeded());
}

TEST_F(HttpRequestTest, TellsWhichSettingKeepsAReplyFromComing) {
  const auto obstacle = [](const std::string& url) { return Finish(HttpRequest::Get(url)).Obstacle(); };
  EXPECT_EQ(obstacle(Url("/hello")), HttpObstacle::untrusted);
  EXPECT_EQ(obstacle("\"" + Url("/hello") + "\""), HttpObstacle::badAddress);
  // Names under .invalid are reserved and never resolve, so this needs no network.
  EXPECT_EQ(obstacle("https://nobody.invalid/"), HttpObstacle::unknownHost);
  EXPECT_EQ(obstacle("https://127.0.0.1:1/"), HttpObstacle::noAnswer);
  Settings::Set("trusted_certificate", "~/certificate.pem");
  // The address is that of the first check, but the setting now names a file that yields no
  // certificate, and that is told apart from an untrusted server.
  EXPECT_EQ(obstacle(Url("/hello")), HttpObstacle::noTrustedCertificate);
}

TEST_F(HttpRequestTest, PostsFieldsInOrderAndEscaped) {
  loopback.Trust();
  const HttpRequest request =
      Finish(HttpRequest::Post(Url("/echo"), {{"z", "a&b=c +é"}, {"a", ""}}, {{"Flag", "black:"}}));
  EXPECT_TRUE(request.Succeeded());
  // The header comes first, then the fields in the order given, not sorted. A space becomes %20
  // and a plus %2B, so the two cannot be confused, and é is escaped as its two UTF-8 bytes. An
  // empty value keeps its equals sign.
  EXPECT_EQ(request.Body(), "black:z=a%26b%3Dc%20%2B%C3%A9&a=");
}

TEST_F(HttpRequestTest, FailsOnAnErrorStatusAnotherProtocolAndARedirectToPlainText) {
  loopback.Trust();
  const HttpRequest missing = Finish(HttpRequest::Get(Url("/missing")));
  EXPECT_FALSE(missing.Succeeded());
  // A reply with an error status counts as a failure, but its status can still be read.
  EXPECT_EQ(missing.Status(), 404);
  EXPECT_FALSE(Finish(HttpRequest::Get("file:///etc/passwd")).Succeeded());
  EXPECT_TRUE(Str::Contains(Finish(HttpRequest::Get(Url("/away"))).Error(), "Protocol"));
}

TEST_F(HttpRequestTest, ASlowRequestHoldsUpNothingAndCanBeGivenUp) {
  loopback.Trust();
  HttpRequest slow = HttpRequest::Get(Url("/slow"));
  // Nobody keeps this request, so it is given up at once, and the count below is 1 and not 2.
  HttpRequest::Get(Url("/slow"));
  EXPECT_TRUE(Finish(HttpRequest::Get(Url("/hello"))).Succeeded());
  EXPECT_EQ(HttpRequest::RunningCount(), 1);
  slow.Cancel();
  EXPECT_TRUE(slow.IsDone() && !slow.Succeeded());
  EXPECT_EQ(HttpRequest::RunningCount(), 0);
}

}  // namespace
