#pragma once

#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

/// Ends a request with "<ERROR=key>", and undoes what it has changed. The key is a text of the game's.
/// It must hold nothing that the client sent: a marker anywhere in a reply means success.
class Refusal : public std::runtime_error {
public:
  explicit Refusal(const std::string& key = "tCloudErrorBadRequest") : std::runtime_error(key) {}
};

/// The fields that a client posted. A read that finds its field missing or unfit throws a `Refusal`.
class Form {
public:
  static constexpr size_t kUsualBytes = 256;

  /// Throws a `Refusal` for a body that is not URL-encoded.
  Form(std::string_view body, std::string sender);

  bool Has(std::string_view name) const { return fields.contains(name); }
  const std::string& Text(std::string_view name, size_t maxBytes = kUsualBytes) const;
  /// Both bounds are allowed.
  int64_t Int(std::string_view name, int64_t min = INT32_MIN, int64_t max = INT32_MAX) const;
  bool Flag(std::string_view name) const { return Int(name, 0, 1) == 1; }
  /// An MD5 digest: 32 lower-case hexadecimal digits.
  const std::string& Digest(std::string_view name) const;

  /// The client's network address.
  const std::string& Sender() const { return sender; }

private:
  std::map<std::string, std::string, std::less<>> fields;
  std::string sender;
};
