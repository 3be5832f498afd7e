// A web server that has gone wrong, in one of several ways, in the place of the real one.
#include <httplib.h>

#include <csignal>
#include <deque>
#include <thread>

#include "../Pilot.h"
#include "cloud/account/CloudSave_Config.h"
#include "cloud/account/CloudSave_StoreLogin.h"
#include "cloud/save/CloudSave_Controller.h"
#include "engine/services/Settings.h"
#include "frame/server/CloudSave_Utils.h"
#include "harness/LoopbackServer.h"
#include "harness/TestAccount.h"
#include "state/Player.h"

namespace {

using Answer = std::function<void(httplib::Response&)>;

// Normally nothing listens on this port of the machine itself, so connecting fails without any
// server being started.
constexpr const char* kDeadAddress = "https://127.0.0.1:1";
constexpr size_t kMegabyte = 1 << 20;

/// The stored save as it might be years later with all gold spent, so that taking it would show.
std::vector<std::string> LaterSave() {
  // Positions in the save, whose fields are separated by semicolons. kDay is the larger, so the
  // check against it covers both.
  constexpr size_t kGold = 1, kDay = 3;
  std::vector<std::string> fields = Str::Split(Player::LoadGameSave(), ';');
  if (fields.size() <= kDay) throw PilotFailure("a bad server needs a stored save to lie about");
  fields[kGold] = "0";
  fields[kDay] = "9999";
  return fields;
}

// The checksum is taken over the very fields that are sent, so it agrees with them even when they
// have been cut short. A broken save thus gets past a comparison of checksums.
std::string LoginReply(const std::vector<std::string>& saveFields) {
  const std::string save = Str::Join(saveFields, ";");
  return fmt::format("<LOGIN_OK><ACCOUNT_ID=1><DATA_MD5>{}</DATA_MD5><SAVE_DATA>{}</SAVE_DATA>",
                     CloudSave_Utils::MD5_encryptWithSalt(save), save);
}

std::string Noise(size_t bytes) {
  RandomStream dice;
  std::string noise(bytes, ' ');
  for (char& byte : noise) byte = char(dice.Range(0, 256));
  return noise;
}

// The body is kept in the closure and copied into each reply, so one answer serves any number of
// requests.
Answer Say(int status, std::string body) {
  return [status, body = std::move(body)](httplib::Response& reply) {
    reply.status = status;
    reply.body = body;
  };
}

/// Sends the piece over and over, until the game hangs up.
Answer Repeat(std::string piece, std::chrono::milliseconds pause) {
  return [=](httplib::Response& reply) {
    // No length is promised here, and httplib asks for more as long as the write succeeds. It
    // fails once the game has closed the connection.
    reply.set_content_provider("text/plain", [=](size_t, httplib::DataSink& sink) {
      std::this_thread::sleep_for(pause);
      return sink.write(piece.data(), piece.size());
    });
  };
}

/// Hangs up one byte short of the promised length.
Answer BreakOff(std::string body) {
  return [=](httplib::Response& reply) {
    // The promised length is one more than the body has, and returning false makes httplib drop
    // the connection instead of completing the reply.
    reply.set_content_provider(body.size() + 1, "text/plain", [=](size_t, size_t, httplib::DataSink& sink) {
      sink.write(body.data(), body.size());
      return false;
    });
  };
}

Answer AnswerOfKind(const std::string& kind) {
  using namespace std::chrono_literals;
  constexpr size_t kFieldsBeforeTheFleet = 20;
  // Read before the kind is looked at, so every kind that gets here needs a stored save. Only
  // "down", which ReplaceServer handles itself, does without.
  std::vector<std::string> save = LaterSave();
  // One character every 200 milliseconds, five a second, so the connection never falls silent for
  // long and yet never finishes.
  if (kind == "drip") return Repeat("<", 200ms);
  if (kind == "endless") return Repeat(std::string(kMegabyte, '<'), 0ms);
  if (kind == "huge") return Say(200, std::string(20 * kMegabyte, 'w'));
  if (kind == "garbage") return Say(200, Noise(200));
  // The body is a perfectly good login, and only the status speaks against it. Gold at 0 and day
  // 9999 would show that the game took it.
  if (kind == "status") return Say(500, LoginReply(save));
  if (kind == "truncated") return BreakOff(LoginReply(save));
  // Leaves the first 20 fields, and would fill a shorter save up with empty ones. The kinds above
  // must return first, as they need the save whole.
  save.resize(kFieldsBeforeTheFleet);
  if (kind == "broken-save") return Say(200, LoginReply(save));
  throw PilotFailure("no server goes wrong like that");
}

void ReplaceServer(Pilot&, Words& words) {
  const std::string kind = words.Text();
  if (kind == "down") return Settings::Set("server_url", kDeadAddress);
  // The answer is made before anything is changed, so an unknown kind throws while the old address
  // still stands.
  const auto handler = [answer = AnswerOfKind(kind)](const httplib::Request&, httplib::Response& reply) {
    answer(reply);
  };
  // Writing to a connection that the game has closed raises this signal, which by default would
  // end the whole process.
  std::signal(SIGPIPE, SIG_IGN);
  // Earlier servers stay alive until the program ends, since requests to them may still be
  // running.
  static std::deque<LoopbackServer> servers;
  LoopbackServer& server = servers.emplace_back();
  server.Routes().Get(".*", handler).Post(".*", handler);
  server.Trust();
  Settings::Set("server_url", server.Url(""));
}

// Writes under the keys of CloudSave_Controller, so it must run before the game looks for a stored
// login.
void RememberLogin(Pilot&, Words& words) {
  const TestAccount account{words.Text()};
  CloudSave_StoreLogin::SetString(CloudSave_Controller::prefsKeyEmail, account.email);
  CloudSave_StoreLogin::SetString(CloudSave_Controller::prefsKeyPassword, account.password);
}

void AwaitEndOfLogin(Pilot& pilot, Words&) {
  // One second longer than the game's own limit, at 60 frames a second, so that the game can give
  // up first. A limit of 10 would allow 660 frames.
  constexpr int kFrames = (CloudSave_Config::backgroundLoginTimeout + 1) * 60;
  if (!pilot.RunUntil([] { return !CloudSave_Controller::Instance()->IsLoggingIn(); }, kFrames))
    throw PilotFailure("the login still holds the menu");
}

const bool kRegistered = Pilot::AddCommands({
    {"bad-server KIND", "from now on it is: down, drip, endless, huge, garbage, status, truncated or broken-save",
     ReplaceServer},
    {"remember-login EMAIL", "as a first line, has the game log in by itself with the password abcd", RememberLogin},
    {"until-login-ends", "waits until that login has succeeded, failed or been given up", AwaitEndOfLogin},
});

}  // namespace
