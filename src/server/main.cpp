// The game's server. Without a command it serves; docs/hosting.md has the rest.
#include <curl/curl.h>
#include <fmt/core.h>
#include <sodium.h>
#include <sys/stat.h>

#include <CLI/CLI.hpp>

#include "engine/core/Str.h"
#include "engine/core/UserFolder.h"
#include "server/Backup.h"
#include "server/Command.h"
#include "server/Serve.h"
#include "server/Server.h"
#include "server/base/Clock.h"

namespace {

namespace fs = std::filesystem;

// The two ports after --port are taken as well, so 65533 is the highest that keeps all three
// within 65535.
constexpr int kHighestPort = 65533;

/// Players' games look for this name and compare it with the certificate's.
std::string RefuseAddress(const std::string& host) {
  // An empty result accepts the value; CLI11 shows any other text as the error. Exactly one colon
  // means that a port was added, as in ships.example.org:7444, while an IPv6 address such as ::1
  // has at least two and passes.
  const bool plain =
      !host.empty() && host.find_first_of("/ []@,;=<>\"'") == host.npos && std::ranges::count(host, ':') != 1;
  return plain ? "" : "must be a plain name or address, such as ships.example.org: without https:// and port";
}

/// Without a scheme a mail would go nowhere, and only whoever has lost his password would notice.
std::string RefuseMailServer(const std::string& address) {
  const std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), curl_url_cleanup);
  const bool hasScheme = Str::ToLower(address).starts_with("smtp://") || Str::ToLower(address).starts_with("smtps://");
  const bool fit = hasScheme && curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) == CURLUE_OK;
  return fit ? "" : "must be like smtps://mail.example.org or smtp://mail.example.org:587";
}

std::string RefuseSender(const std::string& address) {
  const bool plain = std::ranges::count(address, '@') == 1 && address.find_first_of(" <>,;\"") == address.npos;
  return plain ? "" : "must be a plain address, such as you@example.org";
}

/// As the game reads it.
std::string RefuseRegion(const std::string& region) {
  // The first = and the last colon divide the value, so a host may have colons of its own:
  // west=::1:7444 gives the host ::1 and the port 7444.
  const size_t equals = region.find('='), colon = region.rfind(':');
  const bool hasAll = equals != region.npos && equals > 0 && colon != region.npos && colon > equals;
  // A missing part or an unreadable number becomes 0, which the range below refuses.
  const int port = hasAll ? Str::ParseInt(region.substr(colon + 1)).value_or(0) : 0;
  const bool fit = port > 0 && port < 65536 && RefuseAddress(region.substr(equals + 1, colon - equals - 1)).empty();
  return fit ? "" : "must be like west=west.example.org:7444";
}

/// Beside the program in a build folder, and under share/ once installed.
fs::path ContentFolder() {
  // This link leads to the running program, whatever the working directory. For one in /usr/bin
  // with no content folder beside it, the result is /usr/share/galleonix-game/content.
  const fs::path home = fs::read_symlink("/proc/self/exe").parent_path();
  return fs::exists(home / "content") ? home / "content" : home.parent_path() / "share/galleonix-game/content";
}

// Binds the options to the fields of `options`, which the parse fills in later, so `options` must
// outlive it.
void AddOptions(CLI::App& app, ServerOptions& options) {
  // Holds only for options added afterwards, so it comes first; --help then shows the fields'
  // initial values.
  app.option_defaults()->always_capture_default();
  app.add_option("--data", options.data, "The folder of the database, the certificate and the files");
  app.add_option("--listen", options.listen, "The address to listen on; 0.0.0.0 lets other machines in")
      ->check(CLI::ValidIPV4);
  app.add_option("--host", options.host, "The name or address by which players reach this machine")
      ->check(RefuseAddress);
  app.add_option("--port", options.port, "For HTTPS; rooms (UDP) and chat take the next two")
      ->check(CLI::Range(1, kHighestPort));
  app.add_option("--region", options.region, "The code of this server's rooms relay");
  // One value per flag, so that the option can be repeated and does not swallow a command that
  // follows it.
  app.add_option("--other-region", options.otherRegions, "CODE=HOST:PORT of a relay that has a copy of rooms.key")
      ->allow_extra_args(false)
      ->check(RefuseRegion);
  // Relay adds 64 spare peers, and 4000 + 64 = 4064 still fits ENet's limit of 4095.
  app.add_option("--max-players", options.maxPlayers, "How many may be connected to the relay")
      ->check(CLI::Range(1, 4000));
  app.add_option("--smtp", options.smtpUrl, "smtps://HOST or smtp://HOST:587; its login is read from ~/.netrc")
      ->check(RefuseMailServer);
  app.add_option("--mail-from", options.mailFrom, "The sender of password-reset mails")->check(RefuseSender);
  app.add_option_function<int64_t>("--now", Clock::Set, "Starts the calendar at this Unix time, for tests");

  // This file can supply the two options below under the same names. Being required, they stop the
  // parse when they are found nowhere; the empty group hides them from --help.
  app.set_config("--settings", options.content / "settings/account.txt", "What the game and the server agree on");
  app.add_option("--game_token", options.gameToken)->required()->group("");
  app.add_option("--save_salt", options.saveSalt)->required()->group("");
}

// Makes a subcommand from a usage line: the first word is its name, the others its arguments. In
// "give PLAYER [AMOUNT]", PLAYER stays the same without brackets and is required, while [AMOUNT]
// becomes AMOUNT and is optional.
void AddCommand(CLI::App& app, const Command& command, const ServerOptions& options) {
  const std::vector<std::string> words = Str::Words(command.usage);
  CLI::App* subcommand = app.add_subcommand(words.front(), command.help)->fallthrough();
  // CLI11 refers to these elements and fills them after this function has returned. The callback's
  // copy of the pointer keeps them alive, and the vector must not change its size.
  const auto arguments = std::make_shared<Command::Arguments>(words.size() - 1);
  for (size_t i = 1; i < words.size(); ++i) {
    const std::string name = Str::Words(words[i], "[]").front();
    subcommand->add_option(name, (*arguments)[i - 1])->required(name == words[i]);
  }
  // Runs at the end of the parse, when --data and the arguments are known. If the command throws,
  // Commit is skipped and main reports the error.
  subcommand->callback([&command, &options, arguments] {
    Backup::RequireData(options.data);
    Server server(options);
    Database::Transaction transaction(server.db);
    command.run(server, *arguments);
    transaction.Commit();
  });
}

/// These work on the files, not on a server.
void AddBackupCommands(CLI::App& app, const fs::path& data) {
  using Work = void (*)(const fs::path&, const fs::path&);
  // `data` is a reference, so the callback sees what --data has set by then, not the default.
  const auto add = [&](const char* name, const char* help, Work work) {
    CLI::App* subcommand = app.add_subcommand(name, help)->fallthrough();
    const auto folder = std::make_shared<fs::path>();
    subcommand->add_option("FOLDER", *folder)->required();
    subcommand->callback([&data, folder, work] { work(data, *folder); });
  };
  add("backup", "Copies all that the server keeps into a new folder, also while it runs", Backup::Make);
  add("restore", "Puts a backup back, while the server does not run", Backup::Restore);
}

}  // namespace

int main(int argc, char** argv) {
  // The data folder holds password hashes and a private key.
  umask(S_IRWXG | S_IRWXO);
  // sodium_init returns 1 when it was already done, so only a negative value is a failure.
  if (sodium_init() < 0 || curl_global_init(CURL_GLOBAL_DEFAULT) != CURLE_OK) return EXIT_FAILURE;

  // The content folder must be known before AddOptions, which derives the path of the settings
  // file from it.
  ServerOptions options{UserFolder() / "galleonix-server", ContentFolder()};
  CLI::App app("The Galleonix server. Without a subcommand it serves until it is interrupted.");
  AddOptions(app, options);
  for (const Command& command : Command::All()) AddCommand(app, command, options);
  AddBackupCommands(app, options.data);
  try {
    // Commands do their work inside this call, through their callbacks, so serving is left for
    // when none was given.
    app.require_subcommand(0, 1)->parse(argc, argv);
    if (app.get_subcommands().empty()) Serve(options);
    return EXIT_SUCCESS;
  } catch (const CLI::ParseError& problem) {
    // --help arrives here too, as a ParseError with exit code 0. This handler must precede the
    // next, which would catch it as well.
    return app.exit(problem);
  } catch (const std::exception& problem) {
    fmt::print(stderr, "galleonix-server: {}\n", problem.what());
    return EXIT_FAILURE;
  }
}
