// A real server for the journey, and keeping step with the other pilots of a convoy.
#include <unistd.h>

#include <fstream>

#include "../Pilot.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/CloudSave_ServerCoroutine_Login.h"
#include "cloud/save/CloudSave_Game.h"
#include "engine/services/Device.h"
#include "engine/services/Settings.h"
#include "harness/ServerProcess.h"
#include "harness/TestAccount.h"

namespace {

namespace fs = std::filesystem;

// Half a minute at 60 frames a second; the meeting below gets three minutes, as the others may
// have much to do before they come.
constexpr int kLoginFrames = 30 * 60;
constexpr int kMeetingFrames = 180 * 60;

// The server object is made at the first call, and every command of this pilot then shares it.
// Pilots with the same convoy_folder setting also share its data folder, which Meet relies on;
// without the setting the pilot uses a folder of its own.
ServerProcess& TheServer() {
  static ServerProcess server(Settings::Get("convoy_folder", (Device::DataFolder() / "server").string()));
  return server;
}

// Takes all the remaining words as one command with its arguments, and logs what the server
// answers.
void RunOperatorCommand(Words& words) {
  std::vector<std::string> command;
  while (!words.AtEnd()) command.push_back(words.Text());
  Log::Info("server: {}", TheServer().Run(command));
}

void ControlServer(Pilot&, Words& words) {
  if (words.Take("start")) return TheServer().Start();
  if (words.Take("stop")) return TheServer().Kill();
  if (words.Take("freeze")) return TheServer().Freeze();
  if (words.Take("run")) return RunOperatorCommand(words);
  throw PilotFailure("the server can start, stop, freeze or run");
}

void FollowResetLink(Pilot&, Words& words) {
  // Splits the link into the page and the token, so that "page?token=abc" gives "page" and "abc".
  // Anything but two parts is taken to mean that no link has come.
  const std::vector<std::string> link = Str::Split(TheServer().TakeMailedLink(), "?token=");
  if (link.size() != 2) throw PilotFailure("no reset link has been mailed");
  const HttpRequest page = Finished(HttpRequest::Post(link[0], {{"token", link[1]}, {"password", words.Text()}}));
  // The page's own words decide whether it worked, so this must be kept in step with the text the
  // server sends.
  if (!Str::Contains(page.Body(), "is changed")) throw PilotFailure("the reset page says: " + page.Body());
}

// Registers the account and, if a name is given, sets it before logging in. The login task is run
// directly, without its window.
void LogIn(Pilot& pilot, Words& words) {
  const TestAccount account{words.Text()};
  account.Register();
  if (!words.AtEnd()) account.Post("Multi_ChangePlayerName", {{"PlayerName", words.Text()}});
  pilot.RunFrames(2);
  if (!CloudSave_GameInterface::instance) Object::Create("CloudSave_Game")->Add<CloudSave_Game>();

  auto* login = CloudSave_ServerCoroutine::Instantiate<CloudSave_ServerCoroutine_Login>(nullptr, true);
  login->email = account.email;
  login->password = account.password;
  login->StartTask(login->Run());
  // Running out of time is not reported here; the result below decides.
  pilot.RunUntil([login] { return !login->IsRunning(); }, kLoginFrames);
  if (!login->GetResult()) throw PilotFailure("the login failed");
  // The session gets the address and password only once the login has succeeded.
  CloudSave_UserSession::logged_email = account.email;
  CloudSave_UserSession::logged_password = account.password;
  login->Destroy();
}

// Each pilot leaves a file named after its process in the meeting's folder, and waits until there
// are enough of them. The files stay, so each meeting needs a new name; at a used one the old
// files would count as well.
void Meet(Pilot& pilot, Words& words) {
  const std::string name = words.Text();
  const fs::path place = TheServer().DataFolder() / "meetings" / name;
  fs::create_directories(place);
  std::ofstream(place / std::to_string(getpid())).put('\n');
  // Without a count the convoy's size is expected, and a pilot with no such setting waits for
  // nobody but itself.
  const int expected = words.AtEnd() ? Settings::GetInt("convoy_size", 1) : words.Int();
  const auto allHere = [&] { return std::distance(fs::directory_iterator(place), {}) >= expected; };
  if (!pilot.RunUntil(allHere, kMeetingFrames)) throw PilotFailure("the others did not come to " + name);
}

const bool kRegistered = Pilot::AddCommands({
    {"server start|stop|freeze|run ...", "starts, kills or hangs a server of its own; runs an operator's command",
     ControlServer},
    {"login EMAIL [NAME]", "logs in behind the screens, registering first with the password abcd", LogIn},
    {"reset-password PASSWORD", "follows the link in the server's mail", FollowResetLink},
    {"meet NAME [COUNT]", "plays on until all pilots of the convoy, or so many, have come to this name", Meet},
});

}  // namespace
