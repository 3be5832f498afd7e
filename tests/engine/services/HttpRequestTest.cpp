#include "engine/services/HttpRequest.h"

#include <httplib.h>

#include <future>

#include "engine/services/Device.h"
#include "engine/services/Settings.h"
#include "support/EngineTest.h"

namespace {

/// A self-signed certificate for 127.0.0.1.
struct Identity {
  Identity() {
    X509_set_version(certificate.get(), X509_VERSION_3);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1,
                               0);
    X509_set_issuer_name(certificate.get(), name);
    X509_set_pubkey(certificate.get(), key.get());
    X509_sign(certificate.get(), key.get(), EVP_sha256());
  }

  void Trust() const {
    const std::string path = Device::DataFolder() / "trusted.pem";
    const std::unique_ptr<BIO, decltype(&BIO_free)> file(BIO_new_file(path.c_str(), "w"), BIO_free);
    PEM_write_bio_X509(file.get(), certificate.get());
    Settings::Set("trusted_certificate", path);
  }

  std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
  std::unique_ptr<X509, decltype(&X509_free)> certificate{X509_new(), X509_free};
};

class HttpRequestTest : public EngineTest {
protected:
  HttpRequestTest() {
    using httplib::Request, httplib::Response;
    server.set_keep_alive_max_count(1);
    server.Post("/echo", [](const Request& request, Response& reply) {
      reply.body = request.get_header_value("Flag") + request.body;
    });
    server.Get("/hello", [](const Request&, Response& reply) { reply.body = std::string("ahoy\0!", 6); });
    server.Get("/away", [](const Request&, Response& reply) { reply.set_redirect("http://127.0.0.1:1/"); });
    server.Get("/slow", [this](const Request&, Response&) { testOver.wait(); });
    serving = std::jthread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
  }

  ~HttpRequestTest() override {
    endOfTest.set_value();
    server.stop();
  }

  std::string Url(const char* path, const char* host = "127.0.0.1") const {
    return fmt::format("https://{}:{}{}", host, port, path);
  }

  static HttpRequest Finish(HttpRequest request) {
    while (!request.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return request;
  }

  Identity identity;
  std::promise<void> endOfTest;
  std::future<void> testOver = endOfTest.get_future();
  httplib::SSLServer server{identity.certificate.get(), identity.key.get()};
  int port = server.bind_to_any_port("127.0.0.1");
  std::jthread serving;
};

TEST_F(HttpRequestTest, TalksOnlyToATrustedCertificateUnderItsOwnName) {
  const HttpRequest unknown = Finish(HttpRequest::Get(Url("/hello")));
  EXPECT_TRUE(Str::Contains(unknown.Error(), "certificate")) << unknown.Error();
  EXPECT_EQ(unknown.Status(), 0);

  identity.Trust();
  EXPECT_EQ(Finish(HttpRequest::Get(Url("/hello"))).Body(), std::string("ahoy\0!", 6));
  EXPECT_FALSE(Finish(HttpRequest::Get(Url("/hello", "localhost"))).Succeeded());
}

TEST_F(HttpRequestTest, PostsFieldsInOrderAndEscaped) {
  identity.Trust();
  const HttpRequest request =
      Finish(HttpRequest::Post(Url("/echo"), {{"z", "a&b=c +é"}, {"a", ""}}, {{"Flag", "black:"}}));
  EXPECT_TRUE(request.Succeeded());
  EXPECT_EQ(request.Body(), "black:z=a%26b%3Dc%20%2B%C3%A9&a=");
}

TEST_F(HttpRequestTest, FailsOnAnErrorStatusAnotherProtocolAndARedirectToPlainText) {
  identity.Trust();
  const HttpRequest missing = Finish(HttpRequest::Get(Url("/missing")));
  EXPECT_FALSE(missing.Succeeded());
  EXPECT_EQ(missing.Status(), 404);
  EXPECT_FALSE(Finish(HttpRequest::Get("file:///etc/passwd")).Succeeded());
  EXPECT_TRUE(Str::Contains(Finish(HttpRequest::Get(Url("/away"))).Error(), "Protocol"));
}

TEST_F(HttpRequestTest, ASlowRequestHoldsUpNothingAndCanBeGivenUp) {
  identity.Trust();
  HttpRequest slow = HttpRequest::Get(Url("/slow"));
  HttpRequest::Get(Url("/slow"));
  EXPECT_TRUE(Finish(HttpRequest::Get(Url("/hello"))).Succeeded());
  EXPECT_EQ(HttpRequest::RunningCount(), 1);
  slow.Cancel();
  EXPECT_TRUE(slow.IsDone() && !slow.Succeeded());
  EXPECT_EQ(HttpRequest::RunningCount(), 0);
}

}  // namespace
