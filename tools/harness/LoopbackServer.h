#pragma once

#include <memory>
#include <string>

namespace httplib {
class Server;
}

/// An HTTPS server on a free loopback port, for as long as it lives. Give it its pages before the
/// first request.
class LoopbackServer {
public:
  LoopbackServer();
  ~LoopbackServer();

  /// Has the game accept this server's certificate.
  void Trust() const;
  std::string Url(const std::string& path, const char* host = "127.0.0.1") const;

  void Serve(const std::string& path, const std::string& text);
  /// For anything but a fixed page.
  httplib::Server& Routes();

private:
  struct Parts;
  std::unique_ptr<Parts> parts;
};
