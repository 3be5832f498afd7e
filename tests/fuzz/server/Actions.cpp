// The web server's actions. A line is a digit that names the player, and a form without its login and digests.
#include "engine/core/Encoding.h"
#include "engine/core/Str.h"
#include "fuzz/ServerTarget.h"
#include "server/base/Clock.h"

namespace {

class ActionsTarget : public ServerTarget {
public:
  ActionsTarget() {
    Operate("tournament", {"Regatta", "0", "1", "1-6", "1-1|rubins=2"});
    Operate("code", {"sku_brivane_gold_500", "2", "DOUBLOON"});
    Operate("grant", {"1@example.org", "rubins=1"});
  }

  bool Take(std::string_view input) override {
    // Never committed, so that each input meets the same tables. Its sender is new, with no attempts used.
    const Database::Transaction undone(server.db);
    bool anyAccepted = false;
    ++sender;
    for (const std::string& line : Str::Words(input, "\n")) {
      const std::string reply = server.actions.Answer(Signed(line), std::to_string(sender));
      anyAccepted = anyAccepted || !reply.starts_with("<ERROR");
    }
    return anyAccepted;
  }

  /// Tournaments end, prizes are given and months turn when somebody next asks.
  void Play(std::string_view input) override {
    const Database::Transaction undone(server.db);
    for (int round = 0; round < 2; ++round) {
      for (const std::string& line : Str::Words(input, "\n")) server.actions.Answer(Signed(line), "later");
      Clock::Set(Clock::Now() + 40 * Clock::kDay);
    }
    Clock::Set(std::time(nullptr));
  }

private:
  std::string Signed(const std::string& line) const {
    const std::string fields = line.substr(1);
    return fmt::format("Hash=token&Mail={}@example.org&Password={}&{}&{}", 1 + uint8_t(line[0] - '1') % kAccounts,
                       kPasswordDigest, fields, Digests(fields));
  }

  std::string Digests(const std::string& fields) const try {
    const Form form(fields, "");
    const auto digest = [&](std::initializer_list<const char*> names) {
      std::string text;
      for (const char* name : names) text += form.Has(name) ? form.Text(name, fields.size()) : "";
      return Encoding::Md5(text + server.options.saveSalt);
    };
    return fmt::format("DataMD5={}&SessionHash={}", digest({"SaveData"}),
                       digest({"AddPoints", "Type", "PlayersIDs", "PlayersTypes", "SessionID", "SessionKey"}));
  } catch (const Refusal&) {
    return "";
  }

  int sender = 0;
};

const bool kRegistered = FuzzTarget::Add<ActionsTarget>("actions");

}  // namespace
