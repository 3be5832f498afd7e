// Gold and ships on their way from one player to another. The receiver learns of them when he logs in.
#include "engine/core/Encoding.h"
#include "engine/core/Str.h"
#include "server/Server.h"
#include "server/community/Community.h"
#include "server/web/Form.h"

using namespace Community;

namespace {

constexpr size_t kMaxItemBytes = 16 << 10;
constexpr size_t kMaxMessageBytes = 2 << 10;
constexpr size_t kMaxIdListBytes = 2 << 10;
// Counted for one giver and one receiver: with 49 waiting another gift is accepted, with 50 it is
// refused until some are taken.
constexpr int kMaxWaitingFromOneGiver = 50;
/// As many as the game asks about in one question.
constexpr int kMaxFromOneGiverPerLogin = 5;
constexpr int kMaxGiftsPerLogin = 100;

// The giver is a plain number without a reference, so a gift stays when his account goes. Ids are
// not used again, so a late DonePlayerGift cannot hit a newer gift.
constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS gifts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    giver INTEGER NOT NULL,
    item TEXT NOT NULL,
    message TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS gifts_of_account ON gifts (account))";

/// Written afresh, so that it holds nothing but Base64.
std::string CleanBase64(std::string_view text) {
  const std::optional<std::string> bytes = Encoding::FromBase64(text);
  if (!bytes) throw Refusal();
  return Encoding::ToBase64(*bytes);
}

std::string CleanItem(const std::string& item) {
  // Without a "=" find gives npos, and adding 1 wraps to 0, so value is the whole text; the prefix
  // tests below then refuse it.
  const std::string value = item.substr(item.find('=') + 1);
  if (item.starts_with("ship=") && !value.empty()) return "ship=" + CleanBase64(value);
  // An empty optional compares as less than 0, so a text that is no number fails here together
  // with zero and negative amounts.
  if (item.starts_with("gold=") && Str::ParseInt(value) > 0) return fmt::format("gold={}", *Str::ParseInt(value));
  throw Refusal();
}

std::string Give(Server& server, const Form& form, const Account& giver) {
  const std::optional<Account> receiver = FindPlayer(server, form.Text("ReceiverAccount"));
  if (!receiver || receiver->id == giver.id) throw Refusal();
  const auto waiting =
      server.db.First("SELECT count(*) FROM gifts WHERE account = ? AND giver = ?", receiver->id, giver.id);
  if (waiting->Int(0) >= kMaxWaitingFromOneGiver) throw Refusal();
  server.db.Execute("INSERT INTO gifts VALUES (NULL, ?, ?, ?, ?)", receiver->id, giver.id,
                    CleanItem(form.Text("Item", kMaxItemBytes)), CleanBase64(form.Text("Message", kMaxMessageBytes)));
  return "<OK>";
}

// All or nothing, and only once: two devices on one account cannot both take a gift.
std::string Take(Server& server, const Form& form, const Account& account) {
  for (const std::string& id : Str::Words(form.Text("GiftId", kMaxIdListBytes), ";, ")) {
    // Text that is no number becomes 0, which matches no row because ids start at 1. An id listed
    // twice is refused too, as its second DELETE finds nothing.
    if (!server.db.Execute("DELETE FROM gifts WHERE id = ? AND account = ?", Str::ParseInt64(id).value_or(0),
                           account.id))
      throw Refusal();
  }
  return "<OK>";
}

std::string Waiting(Server& server, const Account& account) {
  std::string items;
  // Numbers the gifts of each giver from the oldest, and keeps the first five. If one giver has
  // sent 8 and another 2, this login shows 5 and 2; the other 3 follow once earlier ones are
  // taken. Nothing is deleted here, so a gift not taken shows up again at the next login.
  for (const auto& row :
       server.db.Query("SELECT id, giver, item, message FROM (SELECT *, row_number() OVER (PARTITION BY giver ORDER BY "
                       "id) AS place FROM gifts WHERE account = ?) WHERE place <= ? ORDER BY id LIMIT ?",
                       account.id, kMaxFromOneGiverPerLogin, kMaxGiftsPerLogin)) {
    items += Block(
        "ITEM", fmt::format("ID={},GIVER_ID={},ITEM={},MESSAGE={}", row.Int(0), row.Int(1), row.Text(2), row.Text(3)));
  }
  return Block("ADD_PLAYER_GIFTS", items);
}

}  // namespace

void Community::InstallGifts(Server& server) {
  server.db.Define(kTables);
  server.actions.Add("AddPlayerGift", std::bind_front(Give, std::ref(server)));
  server.actions.Add("DonePlayerGift", std::bind_front(Take, std::ref(server)));
  server.loginTags.push_back(std::bind_front(Waiting, std::ref(server)));
}
