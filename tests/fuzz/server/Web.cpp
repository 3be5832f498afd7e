// Whatever is said to the HTTPS listener inside one connection.
#include <openssl/ssl.h>
#include <sys/socket.h>

#include "fuzz/ServerTarget.h"
#include "server/web/WebServer.h"

namespace {

class WebTarget : public ServerTarget {
public:
  bool Take(std::string_view input) override {
    const std::string reply = Ask(input);
    Require(reply.find("PRIVATE KEY") == reply.npos && reply.find("SQLite format") == reply.npos, "a secret is served");
    Require(!reply.starts_with("HTTP/1.1 500"), "a request has thrown");
    return reply.starts_with("HTTP/1.1 200");
  }

private:
  std::string Ask(std::string_view request) const {
    const Connection connection(server.options.port);
    const std::unique_ptr<SSL, decltype(&SSL_free)> tls(SSL_new(context.get()), SSL_free);
    SSL_set_fd(tls.get(), connection.socket);
    Require(SSL_connect(tls.get()) == 1, "the listener does not shake hands");
    SSL_write(tls.get(), request.data(), int(request.size()));
    // The server would wait seconds for the rest of a request that is cut short, unless there is a byte to wake it.
    SSL_shutdown(tls.get());
    send(connection.socket, "", 1, 0);

    std::string reply;
    char bytes[4096];
    for (int count; (count = SSL_read(tls.get(), bytes, sizeof bytes)) > 0;) reply.append(bytes, count);
    return reply;
  }

  const WebServer web{server};
  const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context{SSL_CTX_new(TLS_client_method()), SSL_CTX_free};
};

const bool kRegistered = FuzzTarget::Add<WebTarget>("web");

}  // namespace
