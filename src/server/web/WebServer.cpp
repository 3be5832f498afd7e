#include "server/web/WebServer.h"

#include <httplib.h>

#include "engine/core/Log.h"
#include "server/Server.h"
#include "server/accounts/PasswordReset.h"
#include "server/base/Listening.h"
#include "server/web/Certificate.h"
#include "server/web/Connections.h"
#include "server/web/PublicFiles.h"

namespace {

using httplib::Request;
using httplib::Response;

/// Room for the largest save with every byte escaped.
constexpr size_t kMaxBodyBytes = 4 << 20;
/// An open connection occupies a thread, so there are many and idle ones are soon closed.
constexpr size_t kThreads = 128;
constexpr time_t kIdleSeconds = 1;
constexpr size_t kRequestsPerConnection = 1000;

constexpr int kBadRequest = 400, kNotFound = 404, kWrongMethod = 405, kTooLarge = 413, kServerFault = 500;
constexpr const char* kText = "text/plain; charset=utf-8";
constexpr const char* kHtml = "text/html; charset=utf-8";

void Reject(Response& reply, int status) {
  reply.status = status;
  reply.set_header("Connection", "close");
  reply.set_content("<ERROR=tCloudErrorBadRequest>", kText);
}

const char* MediaType(const std::string& path) {
  if (path.ends_with(".png")) return "image/png";
  if (path.ends_with(".jpg")) return "image/jpeg";
  return path.ends_with(".html") ? kHtml : kText;
}

void AnswerGet(Server& server, const Request& request, Response& reply) {
  if (request.path == PasswordReset::kPath) {
    reply.set_content(PasswordReset::ShowPage(server, request.get_param_value("token")), kHtml);
  } else if (const auto file = ReadPublicFile(server.options, request.path)) {
    reply.set_content(*file, MediaType(request.path));
  } else {
    reply.status = kNotFound;
  }
}

/// The body is read here because the library refuses a form of more than 8 KB.
void AnswerPost(Server& server, Connections& connections, const Request& request, Response& reply,
                const httplib::ContentReader& read) {
  if (request.is_multipart_form_data()) return Reject(reply, kBadRequest);
  std::string body;
  const bool whole =
      read([&](const char* bytes, size_t count) { return body.append(bytes, count).size() <= kMaxBodyBytes; });
  connections.Heard();
  if (!whole) {
    Reject(reply, body.size() > kMaxBodyBytes ? kTooLarge : kBadRequest);
  } else if (request.path == "/Game/Server.php") {
    reply.set_content(server.actions.Answer(body, request.remote_addr), kText);
  } else if (request.path == PasswordReset::kPath) {
    reply.set_content(PasswordReset::SubmitPage(server, body), kHtml);
  } else {
    reply.status = kNotFound;
  }
}

/// The library has no switch for these: it would spend milliseconds of Brotli on each reply, and repeat a
/// file for every range that is asked for. The request is its own variable, and not really constant.
void AskForPlainReply(const Request& request) {
  auto& editable = const_cast<Request&>(request);
  editable.headers.erase("Accept-Encoding");
  editable.ranges.clear();
}

void Route(httplib::Server& https, Server& server, Connections& connections) {
  https.set_pre_routing_handler([&server](const Request& request, Response& reply) {
    AskForPlainReply(request);
    if (request.method == "POST") return httplib::Server::HandlerResponse::Unhandled;
    if (request.method == "GET" || request.method == "HEAD") {
      AnswerGet(server, request, reply);
    } else {
      Reject(reply, kWrongMethod);
    }
    return httplib::Server::HandlerResponse::Handled;
  });
  // Matches line breaks too, so that no body is left to the library, which would read it without a limit.
  https.Post("[^]*", [&](const Request& request, Response& reply, const httplib::ContentReader& read) {
    AnswerPost(server, connections, request, reply, read);
  });
  https.set_exception_handler([](const Request&, Response& reply, std::exception_ptr) { Reject(reply, kServerFault); });
}

/// Sees each TLS record, on the thread of its connection. The library keeps header lines without any limit, so
/// a peer that sends far more than a request can hold is cut off here.
void CutOffFloods(int sending, int, int kind, const void* bytes, size_t, SSL* connection, void*) {
  thread_local size_t unanswered = 0;
  if (kind != SSL3_RT_HEADER) return;
  const auto* header = static_cast<const uint8_t*>(bytes);
  const size_t recordBytes = header[3] << 8 | header[4];
  unanswered = sending || SSL_in_init(connection) ? 0 : unanswered + recordBytes;
  if (unanswered <= 2 * kMaxBodyBytes) return;
  // At once, or the peer would go on for minutes to ask whether there is room again.
  constexpr linger kNotAtAll{1, 0};
  setsockopt(SSL_get_fd(connection), SOL_SOCKET, SO_LINGER, &kNotAtAll, sizeof kNotAtAll);
  shutdown(SSL_get_fd(connection), SHUT_RDWR);
}

/// Tells `Connections` of each connection's life.
class Workers : public httplib::ThreadPool {
public:
  explicit Workers(Connections& connections) : ThreadPool(kThreads), connections(connections) {}

  void enqueue(std::function<void()> serve) override {
    connections.Queue();
    ThreadPool::enqueue([this, serve = std::move(serve)] {
      connections.Dequeue();
      serve();
      connections.End();
    });
  }

private:
  Connections& connections;
};

void Prepare(SSL_CTX& context, Certificate& certificate, Connections& connections) {
  SSL_CTX_set_min_proto_version(&context, TLS1_2_VERSION);
  SSL_CTX_set_options(&context, SSL_OP_NO_COMPRESSION | SSL_OP_NO_RENEGOTIATION);
  SSL_CTX_set_cert_cb(
      &context, [](SSL* peer, void* own) { return int(static_cast<Certificate*>(own)->Show(*peer)); }, &certificate);
  SSL_CTX_set_msg_callback(&context, CutOffFloods);
  SSL_CTX_set_app_data(&context, &connections);
  SSL_CTX_set_info_callback(&context, [](const SSL* peer, int event, int) {
    if (event & SSL_CB_HANDSHAKE_START)
      static_cast<Connections*>(SSL_CTX_get_app_data(SSL_get_SSL_CTX(peer)))->Begin(SSL_get_fd(peer));
  });
}

void Tune(httplib::Server& https, Connections& connections) {
  https.new_task_queue = [&connections] { return std::make_unique<Workers>(connections).release(); };
  https.set_post_routing_handler([&connections](const Request&, Response&) { connections.Answering(); });
  https.set_logger([&connections](const Request&, const Response&) { connections.Answered(); });
  https.set_keep_alive_timeout(kIdleSeconds).set_keep_alive_max_count(kRequestsPerConnection).set_tcp_nodelay(true);
  https.set_default_headers({{"X-Content-Type-Options", "nosniff"}, {"Referrer-Policy", "no-referrer"}});
}

bool Listen(httplib::Server& https, const ServerOptions& options) {
  int listener = -1;
  // The library's own choice would let a second server share the port unnoticed.
  https.set_socket_options([&listener](socket_t socket) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    listener = socket;
  });
  const bool isFree = https.bind_to_port(options.listen, options.port);
  https.set_socket_options(nullptr);
  // Past the library's own queue of five, whoever connects has to knock again a second later.
  return isFree && listen(listener, SOMAXCONN) == 0;
}

}  // namespace

WebServer::WebServer(Server& server)
    : certificate(std::make_unique<Certificate>(server.options.data, server.options.host)),
      connections(std::make_unique<Connections>()),
      https(std::make_unique<httplib::SSLServer>([this](SSL_CTX& context) {
        Prepare(context, *certificate, *connections);
        return true;
      })) {
  const ServerOptions& options = server.options;
  Tune(*https, *connections);
  Route(*https, server, *connections);
  if (!Listen(*https, options)) throw CannotListen("TCP", options.listen, options.port);
  accepting = std::jthread([this] { https->listen_after_bind(); });
  // Until then `stop` would have no effect.
  while (!https->is_running()) std::this_thread::yield();
}

WebServer::~WebServer() {
  connections->Finish();
  https->stop();
}

void WebServer::ReadCertificate() try { certificate->Read(); } catch (const std::exception& problem) {
  Log::Warning("The former certificate stays in use: {}", problem.what());
}
