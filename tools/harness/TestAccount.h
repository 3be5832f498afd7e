#pragma once

#include "engine/services/HttpRequest.h"

/// A player who talks to the server behind the game's back, and waits for each reply.
struct TestAccount {
  std::string email;
  std::string password = "abcd";

  /// The common fields, then these.
  HttpFields Form(const std::string& action, const HttpFields& fields = {}) const;
  /// Returns the reply; empty when none came.
  std::string Post(const std::string& action, const HttpFields& fields = {}) const;
  /// Returns the new account's id, or 0 when it is refused.
  int Register() const;
  std::string StoreSave(const std::string& save) const;
};

/// Blocks until the request has ended.
HttpRequest Finished(HttpRequest request);
