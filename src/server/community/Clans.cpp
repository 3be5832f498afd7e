/*
 * Answers the game's clan requests out of three tables: the clans, their members and the open
 * invitations. InstallClans binds the handlers to action names, and they reply with a result name
 * or with a description of the clan. No leader is stored: FindClan reads him off as the member
 * with the lowest seniority, so the lead passes on when he leaves, without another write. Joining
 * a clan that exists takes two calls by two players, Invite and then Answer, and a row in the
 * invitations table links them. A trigger removes a clan together with its last member.
 */
#include "engine/core/Encoding.h"
#include "engine/core/Str.h"
#include "server/Server.h"
#include "server/community/Community.h"
#include "server/web/Form.h"

using namespace Community;

namespace {

/// As "MultiplayerMaxClanMembersCount" tells the game.
constexpr int kMaxMembers = 30;

// The unique account keeps a player in one clan at a time. Seniority is handed out by
// AUTOINCREMENT, which does not reuse numbers, so whoever joins again goes to the end of the line.
// The CHECK holds clan ids within a signed 32-bit number. Invitations cascade with the clan, and
// have one row for a player and a clan.
constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS clans (
    id INTEGER PRIMARY KEY AUTOINCREMENT CHECK (id <= 2147483647),
    tag TEXT NOT NULL UNIQUE COLLATE NOCASE,
    name TEXT NOT NULL,
    public_link TEXT NOT NULL,
    private_link TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS clan_members (
    seniority INTEGER PRIMARY KEY AUTOINCREMENT,
    account INTEGER NOT NULL UNIQUE REFERENCES accounts ON DELETE CASCADE,
    clan INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE);
  CREATE INDEX IF NOT EXISTS members_of_clan ON clan_members (clan);
  CREATE TRIGGER IF NOT EXISTS last_member_ends_clan AFTER DELETE ON clan_members BEGIN
    DELETE FROM clans WHERE id = OLD.clan AND NOT EXISTS (SELECT 1 FROM clan_members WHERE clan = OLD.clan);
  END;
  CREATE TABLE IF NOT EXISTS invitations (
    account INTEGER REFERENCES accounts ON DELETE CASCADE,
    clan INTEGER REFERENCES clans ON DELETE CASCADE,
    sender INTEGER NOT NULL,
    PRIMARY KEY (account, clan)))";

// Looks a clan up by id, or by tag when the id is 0; the column's NOCASE makes "abc" find "ABC".
// In the inner queries "id" means the outer clan's, which holds as long as clan_members has no
// column of that name. SQLite takes the first row of an inner query used as a value, so ordering
// by seniority yields the leader.
std::optional<Clan> FindClan(Database& db, int64_t id, const std::string& tag = "") {
  const auto row = db.First(R"(
    SELECT id, tag, name, public_link, private_link,
           (SELECT account FROM clan_members WHERE clan = id ORDER BY seniority),
           (SELECT count(*) FROM clan_members WHERE clan = id)
    FROM clans WHERE id = ? OR tag = ?)",
                            id, id == 0 ? tag : "");
  if (!row) return std::nullopt;
  return Clan{row->Int(0), row->Text(1), row->Text(2), row->Text(3), row->Text(4), row->Int(5), int(row->Int(6))};
}

// An outsider's reply keeps the PRIVATE_WWW field but with an empty text in it, so both replies
// have the same shape.
std::string Describe(const Clan& clan, bool toMember) {
  return Result("OK") +
         Block("CLAN_INFO", fmt::format("CLAN_ID={},TAG={},NAME={},PUBLIC_WWW={},PRIVATE_WWW={},OWNER_ID={}", clan.id,
                                        clan.tag, Encoding::ToBase64(clan.name), Encoding::ToBase64(clan.publicLink),
                                        Encoding::ToBase64(toMember ? clan.privateLink : ""), clan.leader));
}

// Checks a text twice: in bytes while reading, at four for each character as UTF-8 needs at most,
// then by its length. A name of up to 25 may thus take 100 bytes.
const std::string& TextOfLength(const Form& form, const char* field, int fewest, int most) {
  const std::string& text = form.Text(field, 4 * size_t(most));
  const int length = Str::Length(text);
  if (length < fewest || length > most) throw Refusal();
  return text;
}

// Writes all but the tag, which stays as Create stored it.
void StoreDetails(Database& db, int64_t clan, const Form& form) {
  db.Execute("UPDATE clans SET name = ?, public_link = ?, private_link = ? WHERE id = ?",
             TextOfLength(form, "Name", 5, 25), TextOfLength(form, "PublicWWW", 0, 100),
             TextOfLength(form, "PrivateWWW", 0, 100), clan);
}

// A second row for the same account breaks the UNIQUE rule, so callers first make sure that the
// player has no clan.
void Enrol(Database& db, int64_t account, int64_t clan) {
  db.Execute("INSERT INTO clan_members (account, clan) VALUES (?, ?)", account, clan);
}

std::string Create(Server& server, const Form& form, const Account& account) {
  const std::string& tag = TextOfLength(form, "Tag", 2, 8);
  // The check goes byte by byte, and isalnum needs the unsigned char: a negative value would be
  // undefined behaviour.
  if (!std::ranges::all_of(tag, [](unsigned char c) { return std::isalnum(c); }) || ClanOf(server, account.id))
    throw Refusal();
  // A tag travels as it is, and the game takes a reply with this word in it for a refusal.
  if (FindClan(server.db, 0, tag) || Str::ContainsIgnoreCase(tag, "error")) return Result("CreateClan_TagAlreadyExist");
  const int64_t id = server.db.First("INSERT INTO clans VALUES (NULL, ?, '', '', '') RETURNING id", tag)->Int(0);
  StoreDetails(server.db, id, form);
  // The founder must be enrolled before the clan is described, since FindClan finds the leader
  // among the members. As the first one in, he has the lowest seniority.
  Enrol(server.db, account.id, id);
  return Describe(*FindClan(server.db, id), true);
}

std::string Change(Server& server, const Form& form, const Account& account) {
  const std::optional<Clan> clan = ClanOf(server, account.id);
  if (!clan) return Result("ChangeClanConfig_ClanNotFound");
  // The leader is worked out anew for each request, so a founder who has left and come back is
  // refused here while an older member remains.
  if (clan->leader != account.id) return Result("ChangeClanConfig_PlayerNotOwner");
  StoreDetails(server.db, clan->id, form);
  return Result("OK");
}

std::string Show(Server& server, const Form& form, const Account& account) {
  const std::optional<Clan> clan = FindClan(server.db, form.Int("ClanId"), form.Text("Tag"));
  if (!clan) return Result("GetClanInfo_ClanNotFound");
  const std::optional<Clan> own = ClanOf(server, account.id);
  // Anybody may look at a clan, but the private link goes out only if the caller's own clan is the
  // one shown.
  return Describe(*clan, own && own->id == clan->id);
}

std::string Leave(Server& server, const Form&, const Account& account) {
  // The count of deleted rows tells whether he was in a clan at all. With members 7 and 9,
  // enrolled in that order, 7 leaving makes 9 the leader; 9 leaving then ends the clan through the
  // trigger.
  return Result(server.db.Execute("DELETE FROM clan_members WHERE account = ?", account.id) ? "OK"
                                                                                            : "LeaveClan_ClanNotFound");
}

std::string Remove(Server& server, const Form& form, const Account& account) {
  const int64_t member = form.Int("PlayerId");
  const std::optional<Clan> clan = ClanOf(server, account.id);
  if (!clan) return Result("RemovePlayerFromClan_NoClan");
  if (clan->leader != account.id) return Result("RemovePlayerFromClan_NotClanOwner");
  // The leader cannot remove himself here; he has Leave for that. Naming the clan in the DELETE
  // keeps him from removing members of other clans, and the zero count then gives the same answer
  // as for an unknown player.
  if (member == account.id ||
      !server.db.Execute("DELETE FROM clan_members WHERE account = ? AND clan = ?", member, clan->id)) {
    return Result("RemovePlayerFromClan_PlayerNotInClan");
  }
  SendMessage(server, account, member, MessageType::removedFromClan, clan->id, clan->tag);
  return Result("OK");
}

std::string Invite(Server& server, const Form& form, const Account& account) {
  const std::optional<Clan> clan = ClanOf(server, account.id);
  if (!clan) return Result("SendInviteToClan_NoClan");
  if (clan->leader != account.id) return Result("SendInviteToClan_NotClanOwner");
  const std::optional<Account> invited = FindPlayer(server, form.Text("InviteAccount"));
  if (!invited) return Result("SendInviteToClan_PlayerNotFound");
  if (const std::optional<Clan> theirs = ClanOf(server, invited->id)) {
    return Result(theirs->id == clan->id ? "SendInviteToClan_PlayerAlreadyInThisClan"
                                         : "SendInviteToClan_PlayerAlreadyInOtherClan");
  }
  // An invitation reserves no place. With 29 members the leader may invite several players, and
  // the first to accept fills the clan, which is why Obstacle counts again.
  if (clan->memberCount >= kMaxMembers) return Result("SendInviteToClan_ReachedMaximumNumberOfMembers");
  // Inviting the same player again replaces the row, so the answer goes to the latest sender.
  server.db.Execute("INSERT OR REPLACE INTO invitations VALUES (?, ?, ?)", invited->id, clan->id, account.id);
  SendMessage(server, account, invited->id, MessageType::invitation, clan->id, clan->tag);
  return Result("OK");
}

/// Why an invited player cannot join after all; null when he can.
const char* Obstacle(Server& server, const Account& account, const Clan& clan) {
  // His own clan comes before the count, so a member of a full clan hears that he is already in
  // it.
  if (const std::optional<Clan> own = ClanOf(server, account.id)) {
    return own->id == clan.id ? "InviteToClanReply_PlayerAlreadyInThisClan"
                              : "InviteToClanReply_PlayerAlreadyInOtherClan";
  }
  return clan.memberCount >= kMaxMembers ? "InviteToClanReply_ReachedMaximumNumberOfMembers" : nullptr;
}

// Only a stored invitation lets a player in, and the answer goes to whoever really sent it.
std::string Answer(Server& server, const Form& form, const Account& account) {
  const int64_t id = form.Int("ClanId");
  const bool accept = form.Flag("Accept");
  // Deleting and reading in one statement uses the invitation up, whatever the answer. Somebody
  // who accepts but meets an obstacle needs a new one.
  const auto invitation =
      server.db.First("DELETE FROM invitations WHERE account = ? AND clan = ? RETURNING sender", account.id, id);
  if (!invitation) return Result("InviteToClanReply_ClanNotFound");
  // The dereference relies on the cascade: an invitation goes with its clan, so one that was found
  // still has a clan behind it. A refusal by the player needs no look at obstacles.
  const char* obstacle = accept ? Obstacle(server, account, *FindClan(server.db, id)) : nullptr;
  // The sender hears "1" for joined, "0" for declined and "-1" for accepted but impossible.
  SendMessage(server, account, invitation->Int(0), MessageType::invitationAnswer, id,
              obstacle ? "-1"
              : accept ? "1"
                       : "0");
  if (obstacle || !accept) return Result(obstacle ? obstacle : "OK");
  Enrol(server.db, account.id, id);
  return Describe(*FindClan(server.db, id), true);
}

}  // namespace

std::optional<Clan> Community::ClanOf(Server& server, int64_t account) {
  const auto membership = server.db.First("SELECT clan FROM clan_members WHERE account = ?", account);
  return membership ? FindClan(server.db, membership->Int(0)) : std::nullopt;
}

void Community::InstallClans(Server& server) {
  server.db.Define(kTables);
  // A player without a clan gets the defaults of Clan, so his login carries CLAN_ID=0 and an empty
  // tag.
  server.loginTags.push_back([&server](const Account& account) {
    const Clan clan = ClanOf(server, account.id).value_or(Clan());
    return fmt::format("<CLAN_ID={}><CLAN_TAG={}>", clan.id, clan.tag);
  });
  server.actions.Add("Multi_CreateClan", std::bind_front(Create, std::ref(server)));
  server.actions.Add("Multi_ChangeClanConfig", std::bind_front(Change, std::ref(server)));
  server.actions.AddQuestion("Multi_GetClanInfo", std::bind_front(Show, std::ref(server)));
  server.actions.Add("Multi_LeaveClan", std::bind_front(Leave, std::ref(server)));
  server.actions.Add("Multi_RemovePlayerFromClan", std::bind_front(Remove, std::ref(server)));
  server.actions.Add("Multi_SendInviteToClan", std::bind_front(Invite, std::ref(server)));
  server.actions.Add("Multi_InviteToClanReply", std::bind_front(Answer, std::ref(server)));
}
