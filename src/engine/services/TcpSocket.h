#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

/// One TCP connection, for use on a single thread that may wait. After a failure `Error` says what it was.
class TcpSocket {
public:
  TcpSocket() = default;
  TcpSocket(const TcpSocket&) = delete;
  TcpSocket& operator=(const TcpSocket&) = delete;
  ~TcpSocket() { Close(); }

  /// Waits some seconds at most, and gives up at once when `cancelled` answers true.
  bool Connect(const std::string& host, int port, const std::function<bool()>& cancelled = {});
  bool IsOpen() const { return descriptor >= 0; }
  bool Write(std::string_view bytes);
  /// What has arrived, which may be empty; it never waits. Nothing once the connection has ended or failed.
  std::optional<std::string> Read();
  void Close();

  const std::string& Error() const { return error; }

private:
  bool AwaitWritable(const std::function<bool()>& cancelled);
  bool Fail(std::string_view reason);

  int descriptor = -1;
  std::string error;
};
