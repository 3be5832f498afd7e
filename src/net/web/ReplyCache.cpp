/*
 * Keeps replies in one static list and answers a repeated question from it, matched by action,
 * parameters and logged-in e-mail. Old entries go when Find runs, which sweeps before it searches;
 * ResetCachedReplies and Clear drop entries whatever their age.
 */
#include "net/web/ReplyCache.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "net/web/WebReplies.h"

namespace {

constexpr float kLifeSeconds = 300;
constexpr std::string_view kTournamentAction = "Multi_GetTournamentInfo";

/// The current tournament is no longer running, or the next has begun.
bool HasMovedOn(const TournamentInfo& tournament) {
  const DateTime now = DateTime::UtcNow();
  // Type 0 is checked against both ends, a positive type against its start alone. A negative one
  // never counts as moved on.
  if (tournament.type == 0) return now < tournament.start_date || now > tournament.end_date;
  return tournament.type > 0 && now > tournament.start_date;
}

}  // namespace

std::optional<std::string> ReplyCache::Find(const std::string& action, const HttpFields& parameters) {
  DropStaleReplies();
  for (const CachedReply& cached : cachedReplies) {
    const bool sameQuestion = cached.action == action && cached.parameters == parameters;
    if (sameQuestion && cached.logged_mail == CloudSave_UserSession::logged_email) return cached.reply;
  }
  return std::nullopt;
}

void ReplyCache::Store(const std::string& action, const HttpFields& parameters, const std::string& reply) {
  // The dates are parsed once here, so that the sweeps need not parse the reply again.
  cachedReplies.push_back({CloudSave_UserSession::logged_email, action, parameters, reply, Time::Now(),
                           action == kTournamentAction ? WebReplies::ParseTournamentInfo(reply) : std::nullopt});
}

void ReplyCache::ResetCachedReplies(const std::string& action) {
  std::erase_if(cachedReplies, [&](const CachedReply& cached) { return cached.action == action; });
}

void ReplyCache::DropStaleReplies() {
  // When one tournament moves on, "last", "current" and "next" all change their meaning.
  const bool tournamentsStale = std::ranges::any_of(
      cachedReplies, [](const CachedReply& cached) { return cached.tournament && HasMovedOn(*cached.tournament); });
  std::erase_if(cachedReplies, [&](const CachedReply& cached) {
    // Stored at second 100, a reply is still served at 400 and dropped after that. One outdated
    // tournament takes the replies to all tournament questions with it.
    return Time::Now() - cached.time > kLifeSeconds || (tournamentsStale && cached.action == kTournamentAction);
  });
}
