/*
 * Splits a server reply into its tags and the save, and looks up values in the tags alone. The
 * constructor does the split, on which all lookups and the check of the digest rely.
 */
#include "cloud/requests/AccountReply.h"

#include "engine/Engine.h"
#include "frame/server/CloudSave_Utils.h"

AccountReply::AccountReply(std::string_view text) {
  constexpr std::string_view kOpening = "<SAVE_DATA>", kClosing = "</SAVE_DATA>";
  const size_t opening = text.find(kOpening);
  if (opening == text.npos) {
    tags = text;
    return;
  }
  const size_t start = opening + kOpening.size();
  tags = text.substr(0, start);
  // The last closing, for the save itself may hold one.
  const size_t end = text.rfind(kClosing);
  if (end == text.npos || end < start) return;
  save = text.substr(start, end - start);
  // "<OK><SAVE_DATA>abc</SAVE_DATA>" leaves "<OK><SAVE_DATA></SAVE_DATA>" here and "abc" as the
  // save. With no closing tag the save stays unset, which differs from an empty one.
  tags += text.substr(end);
}

std::optional<std::string> AccountReply::Value(std::string_view name) const {
  std::string value;
  if (!CloudSave_Utils::GetValueOfTag(tags, fmt::format("<{}=", name), value)) return std::nullopt;
  return value;
}

std::optional<int> AccountReply::Int(std::string_view name) const { return Str::ParseInt(Value(name).value_or("")); }

std::optional<std::string> AccountReply::Block(std::string_view name) const {
  std::string content;
  if (!CloudSave_Utils::GetValueInsideTag(tags, name, content)) return std::nullopt;
  return content;
}

std::optional<std::string> AccountReply::ParseSaveFromServer() const {
  if (!save) {
    Log::Warning("server save - </SAVE_DATA> missing");
  } else if (!save->empty() && Block("DATA_MD5") != CloudSave_Utils::MD5_encryptWithSalt(*save)) {
    Log::Warning("Invalid md5 of loaded save");
    return std::nullopt;
  }
  return save;
}
