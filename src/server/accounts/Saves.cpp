/*
 * Keeps one current cloud save for each account and a thinned-out history of those it replaced.
 * Store checks an upload's digest and whether the sender knew the save he is replacing, then
 * Replace moves the old one into the history and prunes it. The operator's restore goes through
 * Replace as well, so the save it displaces is kept and the step can be undone. At login the game
 * sends the digest of its own save and gets the data back when that differs.
 */
#include "server/accounts/Saves.h"

#include "engine/core/Encoding.h"
#include "engine/core/Str.h"
#include "server/Command.h"
#include "server/Server.h"
#include "server/base/Clock.h"

namespace {

constexpr size_t kMaxSaveBytes = 1 << 20;

// Ids in old_saves rise and are not used again, so their order is the order of replacement; the
// pruning and the list rely on that.
constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS saves (
    account INTEGER PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
    data BLOB NOT NULL,
    digest TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS old_saves (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    data BLOB NOT NULL,
    digest TEXT NOT NULL,
    replaced INTEGER NOT NULL);
  CREATE INDEX IF NOT EXISTS old_saves_of_account ON old_saves (account))";

// Play uploads every few minutes, so the last of each day is kept beside the newest.
constexpr int kNewestKept = 5;
constexpr int kDaysKept = 5;

struct Save {
  std::string data;
  std::string digest;

  std::string DigestBlock() const { return "<DATA_MD5>" + digest + "</DATA_MD5>"; }
  std::string Blocks() const { return DigestBlock() + "<SAVE_DATA>" + data + "</SAVE_DATA>"; }
};

/// The game keeps one save to an account.
void CheckName(const Form& form) {
  if (form.Text("SaveName") != "gameplay") throw Refusal();
}

/// Empty when the account has none.
Save Load(Server& server, const Form& form, const Account& account) {
  CheckName(form);
  const auto row = server.db.First("SELECT data, digest FROM saves WHERE account = ?", account.id);
  return row ? Save{row->Text(0), row->Text(1)} : Save{};
}

void Replace(Server& server, int64_t account, const std::string& data, const std::string& digest) {
  // This must come before the REPLACE below, which removes the current row. On an account's first
  // save it copies nothing.
  server.db.Execute("INSERT INTO old_saves SELECT NULL, account, data, digest, ? FROM saves WHERE account = ?",
                    Clock::Now(), account);
  // A row stays if it is among the newest 5 or the last of its UTC day, for the 5 latest days that
  // have any. With ids 21 to 28 from today and 20 from yesterday, 24 to 28 and 20 stay, while 21
  // to 23 go. The newest is in both groups, so at most 9 remain.
  server.db.Execute(R"(
    DELETE FROM old_saves WHERE account = ?1
    AND id NOT IN (SELECT id FROM old_saves WHERE account = ?1 ORDER BY id DESC LIMIT ?2)
    AND id NOT IN (SELECT max(id) FROM old_saves WHERE account = ?1 GROUP BY replaced / ?3 ORDER BY 1 DESC LIMIT ?4))",
                    account, kNewestKept, Clock::kDay, kDaysKept);
  // Stored as a blob, so that length(data) in the list counts bytes and not characters.
  server.db.Execute("REPLACE INTO saves VALUES (?, CAST(? AS BLOB), ?)", account, data, digest);
}

void Store(Server& server, const Form& form, const Account& account) {
  CheckName(form);
  const std::string& data = form.Text("SaveData", kMaxSaveBytes);
  const std::string& digest = form.Digest("DataMD5");
  if (data.empty() || Encoding::Md5(data + server.options.saveSalt) != digest) throw Refusal("tCloudErrorSaveDamaged");
  const std::string stored = Load(server, form, account).digest;
  // An upload sent again after a lost reply succeeds here, although its ReplacesMD5 names the save
  // before. It also adds nothing to the history.
  if (stored == digest) return;
  // The sender names the save that he knows to be here, or nothing for none. Another device, or a later upload that
  // overtook this one, may have replaced it.
  if (form.Has("ReplacesMD5") && form.Text("ReplacesMD5") != stored) throw Refusal("tCloudErrorSaveChanged");
  Replace(server, account.id, data, digest);
}

void List(Server& server, const Command::Arguments& arguments) {
  for (const auto& row :
       server.db.Query("SELECT id, datetime(replaced, 'unixepoch'), length(data) FROM old_saves WHERE account = ? "
                       "ORDER BY id",
                       server.accounts.Require(arguments[0]).id)) {
    fmt::print("{}\treplaced {} UTC\t{} bytes\n", row.Int(0), row.Text(1), row.Int(2));
  }
}

void Restore(Server& server, const Command::Arguments& arguments) {
  const int64_t account = server.accounts.Require(arguments[0]).id;
  // The account is part of the condition, so a number from another account's list finds nothing.
  // Text that is no number becomes 0, which is no id.
  const auto row = server.db.First("SELECT data, digest FROM old_saves WHERE account = ? AND id = ?", account,
                                   Str::ParseInt(arguments[1]).value_or(0));
  if (!row) throw std::runtime_error("that account has no such save");
  Replace(server, account, row->Text(0), row->Text(1));
}

const bool kRegistered = Command::Add({
    {"saves EMAIL", "Lists the older cloud saves that are kept of an account", List},
    {"restore-save EMAIL NUMBER", "Makes one of them the account's cloud save again", Restore},
});

}  // namespace

void Saves::Install(Server& server) {
  server.db.Define(kTables);
  server.actions.AddQuestion("LoadGameSave", [&server](const Form& form, const Account& account) {
    return Load(server, form, account).Blocks();
  });
  server.actions.Add("StoreGameSave", [&server](const Form& form, const Account& account) {
    Store(server, form, account);
    return "<SAVE_OK>";
  });
}

std::string Saves::LoginTags(Server& server, const Form& form, const Account& account) {
  if (!form.Has("DataMD5")) return {};
  const Save save = Load(server, form, account);
  // Equal digests spare the download. An account without a save has an empty digest, so a game
  // that has one gets two empty blocks.
  return save.digest == form.Digest("DataMD5") ? save.DigestBlock() : save.Blocks();
}
