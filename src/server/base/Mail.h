#pragma once

#include <string>

struct ServerOptions;

/// Sends a plain-text mail through the SMTP server, or without one leaves it in `<data>/outbox`.
/// Throws on failure. `to` must be free of blanks and line breaks.
void SendMail(const ServerOptions& options, const std::string& to, const std::string& subject, const std::string& text);
