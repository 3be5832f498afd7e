#pragma once

#include "net/web/WebRecords.h"

/// What a clan may be called, and where its links may lead.
namespace ClanRules {

bool CheckClanTag(const std::string& tag);
bool CheckClanName(const std::string& name);
bool CheckWWWLink(const std::string& link);
/// The text key of the first thing wrong with a clan's settings, or empty. Only a new clan's tag is looked at.
std::string Objection(const ClanInfo& clan, bool founding);

/// The web address behind a link, which another player has written. Nothing for a link to anything else.
std::optional<std::string> WebAddress(const std::string& link);

}  // namespace ClanRules
