/*
 * Stores what the operator gives away and hands it to the game. A grant is a row that Announce
 * lists at login, again each time until the game confirms it through ResetAddSkuItems and Take
 * deletes it. A code is redeemed at once: Redeem notes the account, lowers the uses left and
 * replies with the product. The operator's commands check their input against the Catalogue before
 * they write, since these tables accept any text.
 */
#include "server/accounts/Grants.h"

#include "engine/core/Str.h"
#include "server/Command.h"
#include "server/Server.h"
#include "server/accounts/Catalogue.h"
#include "server/base/Clock.h"
#include "server/base/Crypto.h"

namespace {

constexpr int kWrongCodesPerHour = 20;
constexpr size_t kMaxItemsBytes = 64 << 10;
constexpr size_t kCodeLength = 10;
constexpr size_t kLongestCode = 40;
constexpr std::string_view kPrize = "(prize)";
/// Without the characters that are mistaken for each other.
constexpr std::string_view kCodeAlphabet = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS grants (
    id INTEGER PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    item TEXT NOT NULL,
    announced INTEGER NOT NULL DEFAULT 0);
  CREATE INDEX IF NOT EXISTS grants_of_account ON grants (account);
  CREATE TABLE IF NOT EXISTS codes (code TEXT PRIMARY KEY, product TEXT NOT NULL, uses_left INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS redemptions (
    account INTEGER REFERENCES accounts ON DELETE CASCADE,
    code TEXT REFERENCES codes,
    PRIMARY KEY (account, code)))";

/// Only what a login has announced is struck off later, so a grant made during play is not lost.
std::string Announce(Database& db, const Account& account) {
  // Marking comes before listing, and the list also holds items from earlier logins that were not
  // yet confirmed.
  db.Execute("UPDATE grants SET announced = 1 WHERE account = ? AND NOT announced", account.id);
  std::vector<std::string> items;
  for (const auto& row : db.Query("SELECT item FROM grants WHERE account = ? ORDER BY id", account.id))
    items.push_back(row.Text(0));
  return "<ADD_SKU_ITEMS>" + Str::Join(items, ";") + "</ADD_SKU_ITEMS>";
}

/// A game that names the items is given them only if all are still here: two devices cannot both take a delivery. One
/// that names none has handed them out already.
std::string Take(Database& db, const Form& form, const Account& account) {
  if (!form.Has("Items")) {
    db.Execute("DELETE FROM grants WHERE account = ? AND announced", account.id);
    return "<OK>";
  }
  for (const std::string& item : Str::Words(form.Text("Items", kMaxItemsBytes), ";")) {
    // Each name strikes off one row, the oldest that matches. For "gold=500;gold=500" two such
    // grants must be there; with a single one the second pass deletes nothing and the request is
    // refused.
    if (!db.Execute(
            "DELETE FROM grants WHERE id = (SELECT min(id) FROM grants WHERE account = ? AND announced AND item "
            "= ?)",
            account.id, item)) {
      throw Refusal();
    }
  }
  return "<OK>";
}

std::string Redeem(Database& db, Throttle& wrongCodes, const Form& form, const Account& account) {
  // Unknown codes count against the sender, whichever account he uses. A spent code or one
  // redeemed before does not count.
  wrongCodes.Check(form.Sender());
  const std::string code = Str::ToUpper(form.Text("Code"));
  const auto offer = db.First("SELECT product, uses_left FROM codes WHERE code = ?", code);
  if (!offer) {
    wrongCodes.Count(form.Sender());
    throw Refusal("tCloudPromoCodeInvalidCode");
  }
  // The uses are tested first, so a spent code leaves no redemption behind. The insert changes no
  // row when this account already has the code, which the primary key of account and code ensures.
  // A code with 2 uses thus serves two different accounts, and a third is refused.
  if (offer->Int(1) == 0 || db.Execute("INSERT OR IGNORE INTO redemptions VALUES (?, ?)", account.id, code) == 0) {
    throw Refusal("tCloudErrorCodeUsed");
  }
  db.Execute("UPDATE codes SET uses_left = uses_left - 1 WHERE code = ?", code);
  return fmt::format("<OK><SKU={}>", offer->Text(0));
}

void Grant(Server& server, const Command::Arguments& arguments) {
  const std::string& item = arguments[1];
  // The prefix is taken off for the check alone: "(prize)rubins=5" is checked as "rubins=5" but
  // stored whole, as the game reads it.
  Catalogue(server.options.content).CheckItem(item.starts_with(kPrize) ? item.substr(kPrize.size()) : item);
  Grants::Add(server, server.accounts.Require(arguments[0]).id, item);
}

void AddCode(Server& server, const Command::Arguments& arguments) {
  const std::string& product = arguments[0];
  // A missing number means one use. Text that is no number becomes 0 and is refused below.
  const int uses = arguments[1].empty() ? 1 : Str::ParseInt(arguments[1]).value_or(0);
  // Codes are kept in upper case because Redeem raises what the player types before it looks it
  // up.
  const std::string code =
      arguments[2].empty() ? Crypto::RandomText(kCodeLength, kCodeAlphabet) : Str::ToUpper(arguments[2]);
  // A code carries a product id; amounts such as gold=500 are refused here, though a grant may
  // have them.
  Catalogue(server.options.content).CheckProduct(product);
  if (uses < 1) throw std::runtime_error("USES is 1 or more");
  if (code.size() > kLongestCode || !std::ranges::all_of(code, [](unsigned char c) { return std::isalnum(c); }))
    throw std::runtime_error(fmt::format("CODE is up to {} letters and digits", kLongestCode));
  // No row changed means that the code exists; it keeps its product and uses.
  if (server.db.Execute("INSERT OR IGNORE INTO codes VALUES (?, ?, ?)", code, product, uses) == 0) {
    throw std::runtime_error("there is already a code " + code);
  }
  fmt::print("{}\n", code);
}

void ListCodes(Server& server, const Command::Arguments&) {
  for (const auto& row : server.db.Query("SELECT code, product, uses_left FROM codes ORDER BY rowid")) {
    fmt::print("{}\t{}\t{} left\n", row.Text(0), row.Text(1), row.Int(2));
  }
}

// The commands are registered while the program's globals are set up. The handlers index their
// arguments by the order of the capital words, and AddCode expects an omitted optional one as an
// empty string.
const bool kRegistered = Command::Add({
    {"grant EMAIL ITEM", "Gives a product id, gold=N, rubins=N, plans=SHIP-PERCENT or * (any premium item)", Grant},
    {"code PRODUCT [USES] [CODE]", "Makes a code that so many accounts can redeem, and prints it", AddCode},
    {"codes", "Lists the codes", ListCodes},
    {"items", "Lists the products and ship types that can be given away",
     [](Server& server, const Command::Arguments&) {
       const Catalogue catalogue(server.options.content);
       fmt::print("{}{}", catalogue.ListProducts(), catalogue.ListShipTypes());
     }},
});

}  // namespace

void Grants::Install(Server& server) {
  Database& db = server.db;
  db.Define(kTables);
  server.loginTags.push_back([&db](const Account& account) { return Announce(db, account); });
  server.actions.Add("ResetAddSkuItems",
                     [&db](const Form& form, const Account& account) { return Take(db, form, account); });
  // The handler outlives this function, so it shares ownership of the throttle; copies of the
  // handler then count together.
  const auto wrongCodes = std::make_shared<Throttle>(kWrongCodesPerHour, Clock::kHour);
  server.actions.Add("RedeemCode", [&db, wrongCodes](const Form& form, const Account& account) {
    return Redeem(db, *wrongCodes, form, account);
  });
}

void Grants::Add(Server& server, int64_t account, const std::string& item) {
  server.db.Execute("INSERT INTO grants (account, item) VALUES (?, ?)", account, item);
}
