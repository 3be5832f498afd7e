/*
 * Builds and checks the texts by which players are known: the own name with its clan tag, foreign
 * text made fit to show, and a typed name or account code. The allowed characters and length
 * limits come from MultiplayerConfig, and the word filters from MultiplayerSession.
 */
#include "lobby/menu/PlayerNames.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "ui/text/Trl.h"

namespace {

bool IsAllowedInName(char32_t character) {
  const std::string text = Str::Encode(character);
  return Str::Contains(MultiplayerConfig::allowedClanTagCharacters, text) ||
         Str::Contains(MultiplayerConfig::allowedCharactersInNames, text);
}

}  // namespace

std::string PlayerNames::OwnWithClan() {
  return MultiplayerConfig::AddClanToName(CloudSave_UserSession::logged_player_name,
                                          CloudSave_UserSession::logged_clan_tag);
}

std::string PlayerNames::OneLine(const std::string& text, int mostCharacters) {
  // The text ends at the first line break; without one, find_first_of gives npos and substr keeps
  // it whole. The length is cut next, and the word filter sees only what is left.
  return MultiplayerSession::FilterBadWordChat(
      Str::Slice(text.substr(0, text.find_first_of("\r\n")), 0, mostCharacters));
}

std::string PlayerNames::Objection(const std::string& name) {
  std::u32string refused = Str::Decode(name);
  // What remains are the refused characters alone, and the message lists them to the player.
  std::erase_if(refused, IsAllowedInName);
  if (!refused.empty()) return Trl::Get("tNetInvalidCharacterInPlayerNameMessage") + " " + Str::Encode(refused);
  if (Str::Length(name) < MultiplayerConfig::minNameLength) {
    return Trl::GetFormat("tNetTooShortPlayerNameMessageFormat", MultiplayerConfig::minNameLength);
  }
  if (Str::Length(name) > MultiplayerConfig::maxNameLength) {
    return Trl::GetFormat("tNetTooLongPlayerNameMessageFormat", MultiplayerConfig::maxNameLength);
  }
  // The filter returns true for a name that passes.
  return MultiplayerSession::FilterBadWordPlayerName(name) ? "" : Trl::Get("tNetInaapropriatePlayerNameMessage");
}

std::optional<std::string> PlayerNames::ToAccount(const std::string& typed) {
  if (Str::Contains(typed, "@")) return typed;
  uint32_t id = 0;
  if (!CloudSave_UserSession::GetAccountIDFromStringUID(typed, id)) return std::nullopt;
  return std::to_string(id);
}
