#pragma once

#include <optional>
#include <string>
#include <string_view>

/// A reply of the account server, with its save block set apart: a save holds names that players
/// type, which must not pose as the server's tags.
class AccountReply {
public:
  AccountReply() = default;
  explicit AccountReply(std::string_view text);

  /// The reply with its save block emptied.
  const std::string& Tags() const { return tags; }
  bool Has(std::string_view marker) const { return tags.find(marker) != std::string::npos; }
  /// Of "<NAME=value>".
  std::optional<std::string> Value(std::string_view name) const;
  std::optional<int> Int(std::string_view name) const;
  /// Of "<NAME>content</NAME>".
  std::optional<std::string> Block(std::string_view name) const;

  /// Nothing unless the save came whole and matches its digest. Empty when the account has none.
  std::optional<std::string> ParseSaveFromServer() const;

private:
  std::string tags;
  std::optional<std::string> save;
};
