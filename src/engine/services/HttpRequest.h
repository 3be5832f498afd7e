#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/Task.h"

/// Names and values in the order they are sent: the fields of a form, or headers.
using HttpFields = std::vector<std::pair<std::string, std::string>>;

/// What keeps a reply from coming, as far as the player can do something about it.
enum class HttpObstacle { other, badAddress, unknownHost, noAnswer, untrusted, noTrustedCertificate };

/// One web request, running without blocking from its creation until it is done, cancelled or
/// destroyed. Poll IsDone() every frame, or wait for it in a task:
///
///     HttpRequest request = HttpRequest::Get(url);
///     co_await request.Done();
///     if (request.Succeeded()) Read(request.Body());
///
/// Certificates are always verified; the setting `trusted_certificate` adds one to the system's.
class HttpRequest {
public:
  static HttpRequest Get(const std::string& url, const HttpFields& headers = {});
  static HttpRequest Post(const std::string& url, const HttpFields& form, const HttpFields& headers = {});

  HttpRequest(HttpRequest&&) noexcept;
  HttpRequest& operator=(HttpRequest&&) noexcept;
  ~HttpRequest();

  /// Lets all running requests make progress, and tells whether this one has ended, well or not.
  bool IsDone() const;
  /// Ends in the first later frame in which IsDone(). The request must outlive the wait.
  Task Done() const;
  /// Ends the request as a failure, unless it is done already.
  void Cancel();

  /// Done, with neither a network error nor an HTTP error status.
  bool Succeeded() const;
  /// The HTTP status, or 0 when no reply came.
  int Status() const;
  /// Why the request failed; empty when it has not.
  const std::string& Error() const;
  HttpObstacle Obstacle() const;
  /// The bytes of the reply, also of one with an error status.
  const std::string& Body() const;

  /// How many requests are under way, for those who run the game faster than the network.
  static int RunningCount();
  /// Percent-encodes text for use in an address.
  static std::string EscapeURL(std::string_view text);

private:
  class Transfer;
  explicit HttpRequest(std::unique_ptr<Transfer> started);

  std::unique_ptr<Transfer> transfer;
};
