#pragma once

#include "engine/Engine.h"

/// How players are named, and how one player points to another.
namespace PlayerNames {

/// "Anne[RED]"
std::string OwnWithClan();
/// What another player's game has written, cut to what an honest one can write, and with his foul words masked. No text
/// of another player is shown without it.
std::string OneLine(const std::string& text, int mostCharacters = INT32_MAX);
/// Why a trimmed name cannot be a player's, in words for him; empty when it can.
std::string Objection(const std::string& name);
/// What the server takes for a player: an e-mail address as it is, and the account id in place of an account code.
/// Nothing for a text that is neither.
std::optional<std::string> ToAccount(const std::string& typed);

}  // namespace PlayerNames
