// Every action of the web server that multiplayer uses: its fields, and what its reply means.
#include "cloud/account/CloudSave_UserSession.h"
#include "frame/server/CloudSave_Utils.h"
#include "net/ParseId.h"
#include "net/web/MultiplayerWWW.h"
#include "net/web/ReplyCache.h"
#include "net/web/WebReplies.h"

namespace {

using Account = CloudSave_UserSession;
using std::to_string;

// GetClanMembers fills the cache under this name and ForgetClanMembers empties it, so the two must
// agree.
constexpr const char* kClanMembersAction = "Multi_GetClanMembers";

std::string Flag(bool on) { return on ? "1" : "0"; }

template <class Number>
std::string Listed(const std::vector<Number>& numbers) {
  std::vector<std::string> texts;
  for (const Number number : numbers) texts.push_back(to_string(number));
  return Str::Join(texts, ";");
}

/// `figures` are those that the server must find unchanged, written one after the other.
void AddSession(HttpFields& fields, const std::string& figures, uint32_t id, uint32_t key) {
  fields.emplace_back("SessionID", to_string(id));
  fields.emplace_back("SessionKey", to_string(key));
  // The hash covers figures, id and key run together without separators: "152", 7 and 9 are hashed
  // as "15279". The order matters, for the server has to arrive at the same text.
  fields.emplace_back("SessionHash", CloudSave_Utils::MD5_encryptWithSalt(fmt::format("{}{}{}", figures, id, key)));
}

HttpFields BoardFields(const std::string& type, int pastPeriod, bool includePlayer) {
  // The total is sent without pastPeriod, so requests for it that differ only in that value have
  // equal fields and share one cached reply. For type "3" and pastPeriod 1 both are sent, and each
  // period is cached by itself.
  if (type == "0") return {{"Type", "TOTAL"}, {"IncludePlayerScore", Flag(includePlayer)}};
  return {{"Type", type}, {"PastPeriod", to_string(pastPeriod)}, {"IncludePlayerScore", Flag(includePlayer)}};
}

// Drops the lists of all clans and tiers, since the cache is cleared by action and not by
// parameters.
void ForgetClanMembers() { ReplyCache::ResetCachedReplies(kClanMembersAction); }

// Id and tag change together, so that they name the same clan. A default ClanInfo stands for no
// clan.
void SetOwnClan(const ClanInfo& clan) {
  Account::logged_clan_id = clan.clan_id;
  Account::logged_clan_tag = clan.tag;
}

void EnterClanOf(const std::string& reply) {
  if (const std::optional<ClanInfo> clan = WebReplies::ParseClanInfo(reply)) SetOwnClan(*clan);
}

// Brings the account up to date with what GetPlayerMessages has fetched. The size checks keep a
// message with too few parameters from being read past its end; it is skipped.
void ApplyToAccount(const PlayerMessage& message) {
  const std::vector<std::string>& parameters = message.parameters;
  if (message.type == PlayerMessage::inviteToClanReply && parameters.size() >= 2) {
    // Text that is no number counts as 0. With "1" the cached member lists go, with "0" they stay.
    if (Str::ParseInt(parameters[1]).value_or(0) > 0) ForgetClanMembers();
  } else if (message.type == PlayerMessage::removedFromClan && !parameters.empty()) {
    // A message about clan 5 must not take a player out of clan 8.
    if (ParseId(parameters[0]) != Account::logged_clan_id) return;
    SetOwnClan({});
    ForgetClanMembers();
  }
}

// The readers that several actions share.

auto ReadAnswer(MultiplayerWWW::OnAnswer callback) {
  // The callback is copied, because the reader runs after the factory has returned. An accepted
  // reply without the tag is no error: the caller gets false through this same callback. Calling
  // an empty std::function throws, hence the test, here and in the other readers.
  return [callback](const std::string& reply) {
    if (callback) callback(Str::ContainsIgnoreCase(reply, "<OK>"));
  };
}

auto ReadResult(MultiplayerWWW::OnResult callback) {
  return [callback](const std::string& reply) {
    if (callback) callback(WebReplies::ParseResult(reply));
  };
}

// Guards an effect: an accepted request may still bear a refusal, and then the account must stay
// as it is. The caller's own reader parses the same reply again and reports the refusal.
auto WhenOK(std::function<void(const std::string& reply)> effect) {
  return [effect](const std::string& reply) {
    if (WebReplies::ParseResult(reply) == WWWReplyResult::OK) effect(reply);
  };
}

auto ReadClan(MultiplayerWWW::OnClan callback) {
  return [callback](const std::string& reply) {
    // The clan is empty for every result but OK, and also for an OK whose clan cannot be read, so
    // a callback must test it even then.
    const WWWReplyResult result = WebReplies::ParseResult(reply);
    const auto clan = result == WWWReplyResult::OK ? WebReplies::ParseClanInfo(reply) : std::nullopt;
    if (callback) callback(result, clan);
  };
}

enum class Board { players, clans, members };

auto ReadBoard(Board kind, MultiplayerWWW::OnLeaderboard callback) {
  return [kind, callback](const std::string& reply) {
    // Only clan boards set the first flag, and only member lists clear the last one. Type and
    // periods come from the parsed reply, not from the request.
    const auto board = WebReplies::ParseLeaderboard(kind == Board::clans, reply, kind != Board::members);
    if (callback) callback(board.type, board.rows, board.pastPeriodMin, board.pastPeriodMax);
  };
}

}  // namespace

// Scores.

MultiplayerWWW* MultiplayerWWW::GetPlayerScore(OnScores callbackResult, OnError callbackError) {
  const auto read = [callbackResult](const std::string& reply) {
    Log::Info("{}", reply);
    const PlayerScores scores = WebReplies::ParsePlayerScore(reply);
    if (callbackResult) callbackResult(scores.games, scores.points, scores.positions);
  };
  // Without fields, action and account alone identify the reply. CreateReport drops it by this
  // same name, so the two strings must agree, or an old score could be shown after a match.
  return CreateCachedRequest("Multi_GetPlayerScore", {}, read, callbackError);
}

MultiplayerWWW* MultiplayerWWW::GetScoreLeaderboard(const std::string& type, int pastPeriod, bool includePlayer,
                                                    OnLeaderboard callbackResult, OnError callbackError) {
  return CreateCachedRequest("Multi_GetScoreLeaderboard", BoardFields(type, pastPeriod, includePlayer),
                             ReadBoard(Board::players, callbackResult), callbackError);
}

MultiplayerWWW* MultiplayerWWW::GetScoreClanLeaderboard(const std::string& type, int pastPeriod, bool includePlayer,
                                                        OnLeaderboard callbackResult, OnError callbackError) {
  return CreateCachedRequest("Multi_GetScoreClanLeaderboard", BoardFields(type, pastPeriod, includePlayer),
                             ReadBoard(Board::clans, callbackResult), callbackError);
}

MultiplayerWWW* MultiplayerWWW::GetTournamentInfo(int type, bool includePlayer, OnTournament callbackResult,
                                                  OnError callbackError) {
  const auto read = [type, callbackResult](const std::string& reply) {
    // When no tournament can be read, the caller still learns which type it asked for; otherwise
    // the type is the one in the reply.
    const std::optional<TournamentInfo> info = ParseTournamentInfo(reply);
    if (callbackResult) callbackResult(info ? info->type : type, info);
  };
  // ReplyCache compares the action with its own constant to decide whether to read the dates. If
  // the names differed, the reply would go by age alone.
  return CreateCachedRequest("Multi_GetTournamentInfo",
                             {{"Type", to_string(type)}, {"IncludePlayerScore", Flag(includePlayer)}}, read,
                             callbackError);
}

MultiplayerWWW* MultiplayerWWW::GetChallangeOfTheDayLeaderboard(bool includePlayer, OnRows callbackResult,
                                                                OnError callbackError) {
  const auto read = [callbackResult](const std::string& reply) {
    if (callbackResult) callbackResult(WebReplies::ParseRows(false, reply, true));
  };
  return CreateCachedRequest("GetChallangeOfTheDayLeaderboard", {{"IncludePlayerScore", Flag(includePlayer)}}, read,
                             callbackError);
}

std::optional<TournamentInfo> MultiplayerWWW::ParseTournamentInfo(std::string_view reply) {
  return WebReplies::ParseTournamentInfo(reply);
}

// Results.

MultiplayerWWW* MultiplayerWWW::SendStartingGame(bool clansOnlyGame, const std::vector<uint32_t>& playersIDs,
                                                 const std::vector<int>& playersTiers, uint32_t masterServerSessionID,
                                                 uint32_t masterServerSessionKey, OnDone callbackResult,
                                                 OnError callbackError) {
  // Both texts are made once and serve the fields and the hash alike, so the two cannot differ.
  // Ids {7, 12} and tiers {1, 2} give the figures "7;121;2".
  const std::string ids = Listed(playersIDs);
  const std::string tiers = Listed(playersTiers);
  HttpFields fields{{"ClansOnlyGame", Flag(clansOnlyGame)}, {"PlayersIDs", ids}, {"PlayersTypes", tiers}};
  AddSession(fields, ids + tiers, masterServerSessionID, masterServerSessionKey);
  // Without this tag in the reply the report counts as failed: it is sent once more, and if that
  // fails too, callbackError runs. So OnDone needs no result.
  return CreateReport("Multi_StartingGame", fields, "<STARTINGGAME_OK>", callbackResult, callbackError);
}

MultiplayerWWW* MultiplayerWWW::SendPlayerScore(bool clansOnlyGame, bool notSetPoints, int addPoints,
                                                bool notSetTournamentPoints, int tournamentPoints, int tier,
                                                uint32_t masterServerSessionID, uint32_t masterServerSessionKey,
                                                OnDone callbackResult, OnError callbackError) {
  HttpFields fields{{"ClansOnlyGame", Flag(clansOnlyGame)},
                    {"NotSetPoints", Flag(notSetPoints)},
                    {"AddPoints", to_string(addPoints)},
                    {"NotSetTournamentPoints", Flag(notSetTournamentPoints)},
                    {"TournamentPoints", to_string(tournamentPoints)},
                    {"Type", to_string(tier)}};
  // 15 points in tier 2 give the figures "152".
  AddSession(fields, to_string(addPoints) + to_string(tier), masterServerSessionID, masterServerSessionKey);
  return CreateReport("Multi_AddPlayerScore", fields, "<ADDSCORE_OK>", callbackResult, callbackError);
}

MultiplayerWWW* MultiplayerWWW::OnCompletedChallangeOfTheDay(int challangeId, OnAnswer callbackResult,
                                                             OnError callbackError) {
  return CreateErrand("CompletedChallangeOfTheDay", {{"ChallangeId", to_string(challangeId)}},
                      ReadAnswer(callbackResult), callbackError);
}

// The account and gifts.

MultiplayerWWW* MultiplayerWWW::ChangePlayerName(const std::string& name, OnAnswer callbackResult,
                                                 OnError callbackError) {
  ReplyCache::Clear();
  // One test serves both lambdas, so that the stored name and the answer to the caller agree.
  const auto isChanged = [](const std::string& reply) { return Str::Contains(reply, "<CHANGENAME_OK>"); };
  // Copies the name, because the reference may be dead when the reply comes. SendRequest runs the
  // effect before the callback, so the caller already finds the new name in the account.
  const auto effect = [=](const std::string& reply) {
    if (isChanged(reply)) Account::logged_player_name = name;
  };
  const auto read = [=](const std::string& reply) {
    if (callbackResult) callbackResult(isChanged(reply));
  };
  return CreateChange("Multi_ChangePlayerName", {{"PlayerName", name}}, effect, read, callbackError);
}

MultiplayerWWW* MultiplayerWWW::ResetAddSkuItems(const std::string& items, OnAnswer callbackResult,
                                                 OnError callbackError) {
  return CreateErrand("ResetAddSkuItems", {{"Items", items}}, ReadAnswer(callbackResult), callbackError);
}

MultiplayerWWW* MultiplayerWWW::SetNewsletterSetting(bool agree) {
  static Ref<MultiplayerWWW> last;
  if (last) last->CancelRequest();  // Sent again, it could arrive after this one.
  last = CreateErrand("SetNewsletter", {{"Newsletter", Flag(agree)}}, {}, {});
  return last;
}

MultiplayerWWW* MultiplayerWWW::AddPlayerGift(const std::string& account, const std::string& item,
                                              const std::string& message, OnAnswer callbackResult,
                                              OnError callbackError, const std::string& note) {
  return CreateErrand("AddPlayerGift", {{"ReceiverAccount", account}, {"Item", item}, {"Message", message}},
                      ReadAnswer(callbackResult), callbackError, note);
}

MultiplayerWWW* MultiplayerWWW::DonePlayerGift(const std::string& giftIds, OnAnswer callbackResult,
                                               OnError callbackError, const std::string& note) {
  return CreateErrand("DonePlayerGift", {{"GiftId", giftIds}}, ReadAnswer(callbackResult), callbackError, note);
}

// Clans.

MultiplayerWWW* MultiplayerWWW::CreateClan(const std::string& tag, const std::string& name,
                                           const std::string& publicWWW, const std::string& privateWWW,
                                           OnClan callbackResult, OnError callbackError) {
  // The effect takes the clan from the reply, not from the arguments, and runs before the caller's
  // callback, which thus finds the account already in the new clan.
  return CreateChange("Multi_CreateClan",
                      {{"Tag", tag}, {"Name", name}, {"PublicWWW", publicWWW}, {"PrivateWWW", privateWWW}},
                      WhenOK(EnterClanOf), ReadClan(callbackResult), callbackError);
}

MultiplayerWWW* MultiplayerWWW::ChangeClanConfig(const std::string& name, const std::string& publicWWW,
                                                 const std::string& privateWWW, OnResult callbackResult,
                                                 OnError callbackError) {
  return CreateChange("Multi_ChangeClanConfig", {{"Name", name}, {"PublicWWW", publicWWW}, {"PrivateWWW", privateWWW}},
                      {}, ReadResult(callbackResult), callbackError);
}

MultiplayerWWW* MultiplayerWWW::GetClanInfo(uint32_t clan_id, const std::string& tag, OnClan callbackResult,
                                            OnError callbackError) {
  // Neither cached nor sent again: each call asks the server, and one failure is enough for
  // callbackError.
  return CreateRequest("Multi_GetClanInfo", {{"ClanId", to_string(clan_id)}, {"Tag", tag}}, ReadClan(callbackResult),
                       callbackError);
}

MultiplayerWWW* MultiplayerWWW::LeaveClan(OnResult callbackResult, OnError callbackError) {
  const auto left = [](const std::string& reply) {
    const WWWReplyResult result = WebReplies::ParseResult(reply);
    // When the server finds no clan, the account's entry is out of date and is cleared as after a
    // real departure. WhenOK does not fit here, as it would leave the clan in place for that
    // second result.
    if (result == WWWReplyResult::OK || result == WWWReplyResult::LeaveClan_ClanNotFound) SetOwnClan({});
  };
  return CreateChange("Multi_LeaveClan", {}, left, ReadResult(callbackResult), callbackError);
}

MultiplayerWWW* MultiplayerWWW::GetClanMembers(uint32_t clan_id, int tier, OnLeaderboard callbackResult,
                                               OnError callbackError) {
  // Tier 0 is asked for as "TOTAL", tier 2 as "2". Each pair of clan and tier is cached by itself.
  return CreateCachedRequest(kClanMembersAction,
                             {{"ClanId", to_string(clan_id)}, {"Type", tier == 0 ? "TOTAL" : to_string(tier)}},
                             ReadBoard(Board::members, callbackResult), callbackError);
}

MultiplayerWWW* MultiplayerWWW::RemovePlayerFromClan(uint32_t player_id, OnResult callbackResult,
                                                     OnError callbackError) {
  // Otherwise GetClanMembers could show the removed player from the cache for up to five minutes.
  // The lists go only on OK, since a refused removal changes nothing.
  const auto removed = [](const std::string&) { ForgetClanMembers(); };
  return CreateChange("Multi_RemovePlayerFromClan", {{"PlayerId", to_string(player_id)}}, WhenOK(removed),
                      ReadResult(callbackResult), callbackError);
}

MultiplayerWWW* MultiplayerWWW::SendInviteToClan(const std::string& account, OnResult callbackResult,
                                                 OnError callbackError) {
  // The account does not change here. The invited player's answer comes later as a message, which
  // ApplyToAccount handles.
  return CreateChange("Multi_SendInviteToClan", {{"InviteAccount", account}}, {}, ReadResult(callbackResult),
                      callbackError);
}

MultiplayerWWW* MultiplayerWWW::InviteToClanReply(bool accept, uint32_t clanId, uint32_t inviteFromId,
                                                  OnResult callbackResult, OnError callbackError) {
  const auto answered = [accept](const std::string& reply) {
    // Declining changes neither the clan nor the lists. After accepting, the clan is taken from
    // the reply, and the cached lists go because they may lack the new member.
    if (!accept) return;
    EnterClanOf(reply);
    ForgetClanMembers();
  };
  return CreateChange(
      "Multi_InviteToClanReply",
      {{"Accept", Flag(accept)}, {"ClanId", to_string(clanId)}, {"InviteFromId", to_string(inviteFromId)}},
      WhenOK(answered), ReadResult(callbackResult), callbackError);
}

MultiplayerWWW* MultiplayerWWW::GetPlayerMessages(OnMessages callbackResult, OnError callbackError) {
  const auto read = [callbackResult](const std::string& reply) {
    const std::vector<PlayerMessage> messages = WebReplies::ParsePlayerMessages(reply);
    // Applied before the callback, so that the caller sees an account that agrees with the
    // messages. This happens even when the callback is empty.
    for (const PlayerMessage& message : messages) ApplyToAccount(message);
    if (callbackResult) callbackResult(messages);
  };
  // Not cached, for a stored reply would hide new messages and apply the old ones a second time.
  return CreateRequest("Multi_GetPlayerMessages", {}, read, callbackError);
}

MultiplayerWWW* MultiplayerWWW::SetReceivedPlayerMessage(int messageId, OnResult callbackResult,
                                                         OnError callbackError) {
  return CreateChange("Multi_SetReceivedPlayerMessage", {{"MessageId", to_string(messageId)}}, {},
                      ReadResult(callbackResult), callbackError);
}
