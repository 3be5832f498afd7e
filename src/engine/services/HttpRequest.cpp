/*
 * Runs web requests on one curl multi handle that all transfers share, without a lock, so they
 * belong on a single thread. Creating a request sets up an easy handle, adds it to the multi
 * handle and pumps once. After that, bytes move only when something pumps: a new request, a poll
 * or a count, and each pump advances every transfer under way. Curl passes reply bytes to Receive.
 * Ended transfers are found through their private pointer, and Finish turns curl's result into
 * status, obstacle and error.
 */
#include "engine/services/HttpRequest.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include "engine/Engine.h"
#include "engine/core/UserFolder.h"
#include "engine/services/Settings.h"

namespace {

constexpr long kConnectSeconds = 15;
/// A reply that brings nothing for this long has died on the way.
constexpr long kStallSeconds = 60;
constexpr long kMaxRedirects = 5;
constexpr size_t kMaxBodyBytes = 32 << 20;
constexpr int kFirstErrorStatus = 400;

/// The transfers under way and the connections they share. Each transfer holds on to it, because one
/// may be destroyed later than any static.
struct Client {
  static std::shared_ptr<Client> Shared() {
    static const auto client = std::make_shared<Client>();
    return client;
  }

  std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> multi{curl_multi_init(), curl_multi_cleanup};
  int running = 0;
};

// Success and HTTP error statuses come out as `other` too, so the value says something only about
// a failed transfer. A timeout may be a connection never made or a reply that stalled.
HttpObstacle ObstacleOf(CURLcode result) {
  switch (result) {
    case CURLE_URL_MALFORMAT:
    case CURLE_UNSUPPORTED_PROTOCOL: return HttpObstacle::badAddress;
    case CURLE_COULDNT_RESOLVE_HOST: return HttpObstacle::unknownHost;
    case CURLE_COULDNT_CONNECT:
    case CURLE_OPERATION_TIMEDOUT: return HttpObstacle::noAnswer;
    case CURLE_PEER_FAILED_VERIFICATION: return HttpObstacle::untrusted;
    case CURLE_SSL_CACERT_BADFILE: return HttpObstacle::noTrustedCertificate;
    default: return HttpObstacle::other;
  }
}

/// A server that the user has started on this machine needs no setting.
std::string CertificateOfOwnServer(const std::string& url) {
  // The colon keeps out hosts that merely begin with the same word; an address without a port gets
  // no certificate here either.
  if (!url.starts_with("https://localhost:")) return "";
  const std::filesystem::path file = UserFolder() / "galleonix-server" / "certificate.pem";
  std::error_code ignored;
  return std::filesystem::exists(file, ignored) ? file.string() : "";
}

std::string EncodeForm(const HttpFields& form) {
  std::vector<std::string> pairs;
  for (const auto& [name, value] : form)
    pairs.push_back(HttpRequest::EscapeURL(name) + '=' + HttpRequest::EscapeURL(value));
  return Str::Join(pairs, "&");
}

}  // namespace

class HttpRequest::Transfer {
public:
  Transfer(const std::string& url, const HttpFields* form, const HttpFields& headers) {
    Set(CURLOPT_URL, url.c_str());
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &Receive);
    Set(CURLOPT_ERRORBUFFER, errorDetail.data());
    // The encoded text dies with this statement, so curl has to copy it; CURLOPT_POSTFIELDS would
    // keep a dangling pointer.
    if (form) Set(CURLOPT_COPYPOSTFIELDS, EncodeForm(*form).c_str());
    SetHeaders(headers);
    SetLimits();
    SetTrust(url);
    curl_multi_add_handle(client->multi.get(), easy.get());
    // Counted before the first pump, since the transfer may end within it and End counts down.
    ++client->running;
    Pump();
  }

  ~Transfer() { End("Request cancelled"); }

  static void Pump() {
    CURLM* multi = Client::Shared()->multi.get();
    int count = 0;
    curl_multi_perform(multi, &count);
    while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
      Transfer* transfer = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
      // End removes the handle, which invalidates the message, so the result is passed on by
      // value.
      transfer->Finish(message->data.result);
    }
  }

  // The one way out for finished, cancelled and destroyed transfers. The guard keeps the first
  // outcome and lets `running` drop only once for each.
  void End(std::string failure) {
    if (done) return;
    done = true;
    error = std::move(failure);
    curl_multi_remove_handle(client->multi.get(), easy.get());
    --client->running;
  }

  bool done = false;
  long status = 0;
  std::string error;
  HttpObstacle obstacle = HttpObstacle::other;
  std::string body;

private:
  template <class Value>
  void Set(CURLoption option, Value value) {
    // The curl call is variadic and converts nothing, so numbers must arrive as long; hence 1L and
    // the long constants.
    curl_easy_setopt(easy.get(), option, value);
  }

  void SetHeaders(const HttpFields& headers) {
    for (const auto& [name, value] : headers) {
      std::string line = name + ": " + value;
      // A line break would start another header: the value "a\r\nB: c" goes out as "aB: c".
      std::erase_if(line, [](char c) { return c == '\r' || c == '\n'; });
      // Appending to an empty list returns a new head. Without the release, reset would free the
      // list still in use.
      headerList.reset(curl_slist_append(headerList.release(), line.c_str()));
    }
    // Curl keeps the pointer and copies nothing, so the list has to live as long as the handle.
    Set(CURLOPT_HTTPHEADER, headerList.get());
    Set(CURLOPT_ACCEPT_ENCODING, "");
  }

  void SetLimits() {
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    // The first address may be plain http, but a redirect is followed only to https.
    Set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, kMaxRedirects);
    Set(CURLOPT_CONNECTTIMEOUT, kConnectSeconds);
    // Under one byte a second for kStallSeconds ends the transfer. No limit is set on the total
    // time, so a slow but steady download may go on.
    Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    Set(CURLOPT_LOW_SPEED_TIME, kStallSeconds);
    Set(CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
    // Cancelling must not wait for a name server that does not answer.
    Set(CURLOPT_QUICK_EXIT, 1L);
  }

  /// The system's certificates come from its folder of them, which is read as needed. Reading its
  /// bundle instead would stall a frame for every new connection.
  void SetTrust(const std::string& url) {
    std::string own = Settings::Get("trusted_certificate");
    if (own.empty()) own = CertificateOfOwnServer(url);
    if (!own.empty())
      Set(CURLOPT_CAINFO, own.c_str());
    else if (curl_version_info(CURLVERSION_NOW)->capath)
      Set(CURLOPT_CAINFO, static_cast<const char*>(nullptr));
  }

  // Curl always passes 1 as the unnamed size. Returning less than `count` makes it abort with a
  // write error: with 33,554,400 bytes held, 32 more still fit and 33 do not.
  static size_t Receive(char* bytes, size_t, size_t count, void* self) {
    std::string& body = static_cast<Transfer*>(self)->body;
    if (body.size() + count > kMaxBodyBytes) return 0;
    body.append(bytes, count);
    return count;
  }

  void Finish(CURLcode result) {
    // Read for failures too; it stays 0 when no reply came. A 404 is a success to curl and becomes
    // an error only below, with its body kept.
    curl_easy_getinfo(easy.get(), CURLINFO_RESPONSE_CODE, &status);
    obstacle = ObstacleOf(result);
    if (result != CURLE_OK)
      End(errorDetail[0] ? errorDetail.data() : curl_easy_strerror(result));
    else
      End(status >= kFirstErrorStatus ? fmt::format("HTTP status {}", status) : "");
  }

  // Declared before `easy` and so destroyed after it, as are the error buffer and header list that
  // the handle points to.
  std::shared_ptr<Client> client = Client::Shared();
  std::array<char, CURL_ERROR_SIZE> errorDetail{};
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headerList{nullptr, curl_slist_free_all};
  std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> easy{curl_easy_init(), curl_easy_cleanup};
};

HttpRequest HttpRequest::Get(const std::string& url, const HttpFields& headers) {
  // On the heap because curl holds the transfer's address; moving an HttpRequest moves only the
  // pointer.
  return HttpRequest(std::make_unique<Transfer>(url, nullptr, headers));
}

HttpRequest HttpRequest::Post(const std::string& url, const HttpFields& form, const HttpFields& headers) {
  return HttpRequest(std::make_unique<Transfer>(url, &form, headers));
}

HttpRequest::HttpRequest(std::unique_ptr<Transfer> started) : transfer(std::move(started)) {}
// Defaulted here, where Transfer is a complete type. Assigning over a running request destroys its
// transfer and thereby cancels it.
HttpRequest::HttpRequest(HttpRequest&&) noexcept = default;
HttpRequest& HttpRequest::operator=(HttpRequest&&) noexcept = default;
HttpRequest::~HttpRequest() = default;

bool HttpRequest::IsDone() const {
  if (!transfer->done) Transfer::Pump();
  return transfer->done;
}

Task HttpRequest::Done() const {
  // Even a request that fails at once takes a frame, so that callers meet one order of events only.
  do {
    co_await NextFrame();
  } while (!IsDone());
}

void HttpRequest::Cancel() { transfer->End("Request cancelled"); }
bool HttpRequest::Succeeded() const { return transfer->done && transfer->error.empty(); }
int HttpRequest::Status() const { return int(transfer->status); }
const std::string& HttpRequest::Error() const { return transfer->error; }
HttpObstacle HttpRequest::Obstacle() const { return transfer->obstacle; }
const std::string& HttpRequest::Body() const { return transfer->body; }

int HttpRequest::RunningCount() {
  // The pump may end some transfers, so the count is read again afterwards.
  if (Client::Shared()->running > 0) Transfer::Pump();
  return Client::Shared()->running;
}

std::string HttpRequest::EscapeURL(std::string_view text) {
  // Curl takes a length of 0 as a request to measure the text itself, and a string_view need not
  // end in a zero.
  if (text.empty()) return "";
  const std::unique_ptr<char, decltype(&curl_free)> escaped(curl_easy_escape(nullptr, text.data(), int(text.size())),
                                                            curl_free);
  return escaped.get();
}
