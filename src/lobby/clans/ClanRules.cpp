/*
 * Checks clan settings before they are sent, and turns a link into an address that can be opened.
 * Objection runs its checks in a fixed order and stops at the first failure, so an empty result
 * means that all of them passed. WebAddress works apart from it and yields nothing but http and
 * https addresses.
 */
#include "lobby/clans/ClanRules.h"

#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"

namespace {

bool HasLength(const std::string& text, int shortest, int longest) {
  return Str::Length(text) >= shortest && Str::Length(text) <= longest;
}

}  // namespace

bool ClanRules::CheckClanTag(const std::string& tag) {
  return HasLength(tag, MultiplayerConfig::clanTagLengthMin, MultiplayerConfig::clanTagLengthMax) &&
         tag.find_first_not_of(MultiplayerConfig::allowedClanTagCharacters) == std::string::npos;
}

bool ClanRules::CheckClanName(const std::string& name) {
  return HasLength(name, MultiplayerConfig::clanNameLengthMin, MultiplayerConfig::clanNameLengthMax);
}

bool ClanRules::CheckWWWLink(const std::string& link) {
  // A shortest length of 0 lets a clan go without a link.
  return HasLength(link, 0, MultiplayerConfig::clanWWWLengthMax);
}

std::string ClanRules::Objection(const ClanInfo& clan, bool founding) {
  if (founding && !CheckClanTag(clan.tag)) return "tNetWrongClanTag";
  if (founding && !MultiplayerSession::FilterBadWordClanTag(clan.tag)) return "tNetInapropriateClanTag";
  if (!CheckClanName(clan.name)) return "tNetWrongClanName";
  if (!MultiplayerSession::FilterBadWordClanTag(clan.name)) return "tNetInapropriateClanName";
  if (!CheckWWWLink(clan.public_www)) return "tNetWrongClanPublicWWW";
  if (!MultiplayerSession::FilterBadWordClanWWW(clan.public_www)) return "tNetInapropriateClanPublicWWW";
  if (!CheckWWWLink(clan.private_www)) return "tNetWrongClanPrivateWWW";
  if (!MultiplayerSession::FilterBadWordClanWWW(clan.private_www)) return "tNetInapropriateClanPrivateWWW";
  return "";
}

std::optional<std::string> ClanRules::WebAddress(const std::string& link) {
  // Anything up to the space character, line breaks included, rejects the whole link. As unsigned
  // char, the bytes of non-ASCII letters count as 128 and more and not as negative, so they pass.
  if (link.empty() || std::ranges::any_of(link, [](unsigned char c) { return c <= ' '; })) return std::nullopt;
  for (const std::string scheme : {"http://", "https://"}) {
    if (Str::ToLower(link).starts_with(scheme)) return scheme + link.substr(scheme.size());
  }
  // A colon before the path ends some other scheme, unless a port follows it.
  const std::string host = link.substr(0, link.find_first_of("/?#"));
  const size_t colon = host.find(':');
  if (host.empty() || (colon != std::string::npos && !Str::ParseInt(host.substr(colon + 1)))) return std::nullopt;
  return "https://" + link;
}
