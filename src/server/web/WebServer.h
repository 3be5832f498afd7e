#pragma once

#include <memory>
#include <thread>

class Certificate;
class Connections;
struct Server;

namespace httplib {
class SSLServer;
}

/// The HTTPS listener: the actions' endpoint, the password-reset page and the public files. It serves
/// on threads of its own for as long as it lives, and logs no request.
class WebServer {
public:
  explicit WebServer(Server& server);
  ~WebServer();

  /// The operator has renewed it.
  void ReadCertificate();

private:
  std::unique_ptr<Certificate> certificate;
  std::unique_ptr<Connections> connections;
  std::unique_ptr<httplib::SSLServer> https;
  std::jthread accepting;
};
