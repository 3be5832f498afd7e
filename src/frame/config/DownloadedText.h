#pragma once

#include <functional>
#include <string_view>

/// Whether a line "key = value" of the text has a key that is known. This tells a downloaded file from whatever else
/// may come back with the status of a success, such as the login page of a hotel's network.
bool SetsKnownKey(std::string_view text, const std::function<bool(std::string_view key)>& isKnown);

/// Some editors put this mark before a UTF-8 text.
std::string_view WithoutByteOrderMark(std::string_view text);
