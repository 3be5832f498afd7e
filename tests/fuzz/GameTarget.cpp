/*
 * Runs the whole game without a display for fuzz targets: it opens the application, loads scenes,
 * sets up a known career and plays the part of the cloud server. The log listener turns logged
 * errors into findings, so simply running frames is already a check. The game's state is static
 * and outlasts an input, so StartCareer resets it. GoOnline has to come before Serve, because it
 * creates the server, the reply and the mutex.
 */
#include "fuzz/GameTarget.h"

#include <httplib.h>

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_Game.h"
#include "engine/services/HttpRequest.h"
#include "engine/services/Prefs.h"
#include "engine/services/Settings.h"
#include "harness/LoopbackServer.h"
#include "harness/MoveFleet.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/story/TaskManager.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/settings/MUI_data.h"

namespace {

constexpr double kFrameSeconds = 0.1;
constexpr int kFramesToStartAScene = 8;

/// The engine catches what a hook, message or task throws, and logs it as "Class on path: problem".
bool ReportsAnException(std::string_view line) {
  // A report stands at the start of the line or after a digit and a colon, for example "Ship on
  // Game/Fleet: bad".
  static const std::regex report(R"((^|\d: )\w+ on [^:]+: )");
  // Looking at 200 characters bounds the work on lines that quote a long input.
  return std::regex_search(std::string(line.substr(0, 200)), report);
}

/// A save or a peer of a later release may know more ships, places and quests. The game says so, and carries on.
bool ReportsAnUnknownId(std::string_view line) {
  return line.starts_with("Ship id not found") || line.starts_with("Cant find area") || line.starts_with("Quest UID");
}

}  // namespace

struct GameTarget::Web {
  // Guards the reply, which the game's thread writes and the server's handler reads.
  std::mutex mutex;
  std::string reply;
  // Declared last, so it is destroyed first, while the mutex and the reply still exist.
  LoopbackServer server;
};

GameTarget::GameTarget(Author author)
    : listener([author](Log::Level level, std::string_view line) {
        if (level != Log::Level::error || ReportsAnUnknownId(line)) return;
        // From a stranger's input, any remaining error is a finding. In our own files only an
        // exception is.
        Require(author == Author::ourselves && !ReportsAnException(line), line);
      }) {
  // No server that happens to run on this machine is to hear from us.
  Settings::Set("server_url", "https://127.0.0.1:1");
  App::Open({.display = App::Display::none, .arguments = {"fuzz"}});
  EmptyScene();
  MUI_data::Load();
  KeyboardShortcuts::Init();
}

GameTarget::~GameTarget() { App::Close(); }

void GameTarget::RunFrames(int count) {
  for (int i = 0; i < count; ++i) App::Step(kFrameSeconds, false);
  for (const Ref<Ship>& ship : ShipsManager::GetShips()) {
    // An empty Ref is a ship that has gone, and passes. A position or direction that is NaN or
    // infinite does not.
    Require(!ship || (IsFinite(ship->object->Position()) && IsFinite(ship->object->Forward())), "a ship is nowhere");
  }
}

void GameTarget::EmptyScene() {
  Scene::Clear();
  // The object has to outlive the scene loads that follow.
  Object::Create("Game")->Add<CloudSave_Game>()->object->KeepAcrossScenes();
}

void GameTarget::LoadScene(std::string_view name) {
  // An earlier input may have left the game paused or sped up.
  Time::SetScale(1);
  Scene::Load(name);
  Scene::FinishPendingLoad();
  RunFrames(kFramesToStartAScene);
}

void GameTarget::StartCareer() {
  EmptyScene();
  Player::ClearAllMembers();
  // The stored data must go before Init, which could otherwise bring back an earlier career.
  Prefs::DeleteAll();
  Player::Init();
  // Init's ships are removed from the area it chose, so this must happen before the area changes.
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) Player::RemoveManifest(ship);
  Player::area = kTown;
  Player::AddShip(kKetch);
  Player::task = eTask::unavailable;
  Player::RemoveAllMissions();
  TaskManager::windowOpened = true;
  // Comes last, so that the save holds all of the above.
  Player::SaveMultiplayerChanges();
}

void GameTarget::Arrive(int area) {
  MoveFleetTo(area);
  LoadScene("sea");
}

void GameTarget::GoOnline() {
  web = std::make_unique<Web>();
  web->server.Routes().Post(".*", [this](const httplib::Request&, httplib::Response& reply) {
    const std::lock_guard lock(web->mutex);
    reply.body = web->reply;
  });
  web->server.Trust();
  Settings::Set("server_url", web->server.Url(""));
}

void GameTarget::Serve(std::string_view text) {
  // Starts from a fresh session, so that nothing from the previous reply's login carries over.
  CloudSave_UserSession::clearUserAndSession();
  CloudSave_UserSession::logged_account_id = 1;
  CloudSave_UserSession::logged_email = "anne@example.org";
  CloudSave_UserSession::logged_password = "password";
  CloudSave_UserSession::logged_player_name = "Anne";
  const std::lock_guard lock(web->mutex);
  web->reply = text;
}

void GameTarget::AwaitReplies() {
  // Some screens ask again and again.
  constexpr int kMostFrames = 100;
  // Gives the screens a chance to send their requests before the count is read.
  RunFrames(2);
  for (int frame = 0; frame < kMostFrames && HttpRequest::RunningCount() > 0; ++frame) {
    // Frames pass faster than real time, so the server's thread needs this pause to answer.
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    RunFrames(1);
  }
}
