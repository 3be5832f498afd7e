#pragma once

#include "engine/services/HttpRequest.h"
#include "net/web/WebRecords.h"

/// The web server's recent answers to questions, so that leafing through the boards does not ask twice. They are kept
/// for five minutes of game time, and serve only the account that asked.
class ReplyCache {
public:
  static std::optional<std::string> Find(const std::string& action, const HttpFields& parameters);
  static void Store(const std::string& action, const HttpFields& parameters, const std::string& reply);
  static void ResetCachedReplies(const std::string& action);
  static void Clear() { cachedReplies.clear(); }

private:
  struct CachedReply {
    std::string logged_mail;
    std::string action;
    HttpFields parameters;
    std::string reply;
    double time;
    std::optional<TournamentInfo> tournament;
  };

  static void DropStaleReplies();

  static inline std::vector<CachedReply> cachedReplies;
};
