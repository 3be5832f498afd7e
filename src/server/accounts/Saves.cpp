#include "server/accounts/Saves.h"

#include "engine/core/Encoding.h"
#include "server/Server.h"

namespace {

constexpr size_t kMaxSaveBytes = 1 << 20;

constexpr const char* kTables = R"(
  CREATE TABLE IF NOT EXISTS saves (
    account INTEGER PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
    data BLOB NOT NULL,
    digest TEXT NOT NULL))";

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

void Store(Server& server, const Form& form, const Account& account) {
  CheckName(form);
  const std::string& data = form.Text("SaveData", kMaxSaveBytes);
  const std::string& digest = form.Digest("DataMD5");
  if (data.empty() || Encoding::Md5(data + server.options.saveSalt) != digest) throw Refusal("tCloudErrorSaveDamaged");
  server.db.Execute("REPLACE INTO saves VALUES (?, CAST(? AS BLOB), ?)", account.id, data, digest);
}

}  // namespace

void Saves::Install(Server& server) {
  server.db.Define(kTables);
  server.actions.Add("LoadGameSave", [&server](const Form& form, const Account& account) {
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
  return save.digest == form.Digest("DataMD5") ? save.DigestBlock() : save.Blocks();
}
