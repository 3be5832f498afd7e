/*
 * Measures how many account requests a second the server answers while eight players load and
 * store game saves. Measure starts the server, registers the players and gives each a first save,
 * so that loads have something to find; none of this is timed. It then keeps up to eight requests
 * in flight until all 4,000 are answered, and reports the rate.
 */
#include "Bench.h"
#include "engine/Engine.h"
#include "engine/core/Encoding.h"
#include "engine/services/Device.h"
#include "engine/services/Settings.h"
#include "harness/ServerProcess.h"
#include "harness/TestAccount.h"

namespace {

constexpr int kPlayers = 8;
constexpr int kRequests = 4000;
constexpr int kRequestsPerUpload = 10;
constexpr size_t kSaveBytes = 10'000;

/// Players who each send one request after another, through the game's own web client.
void Measure() {
  ServerProcess server(Device::DataFolder() / "server");
  server.Start();
  const std::string endpoint = server.Url() + "/Game/Server.php";
  std::vector<TestAccount> players;
  for (int i = 0; i < kPlayers; ++i) {
    players.push_back({fmt::format("captain{}@example.org", i)});
    players.back().Register();
    players.back().StoreSave(std::string(kSaveBytes, 'x'));
  }

  const auto send = [&](int number) {
    const TestAccount& player = players[number % kPlayers];
    if (number % kRequestsPerUpload != 0)
      return HttpRequest::Post(endpoint, player.Form("LoadGameSave", {{"SaveName", "gameplay"}}));
    // Pads the number with x to the full size, so that each upload differs: request 40 stores
    // "40xxx...", 10,000 characters long.
    const std::string save = fmt::format("{:x<{}}", number, kSaveBytes);
    const std::string digest = Encoding::Md5(save + Settings::Get("save_salt"));
    return HttpRequest::Post(
        endpoint, player.Form("StoreGameSave", {{"SaveName", "gameplay"}, {"SaveData", save}, {"DataMD5", digest}}));
  };
  const double seconds = Bench::SecondsOf([&] {
    std::vector<HttpRequest> running;
    // Replies are taken oldest first, so the requests in flight are at most eight consecutive
    // numbers. Those differ modulo 8, hence no player has two at once. The second condition drains
    // the last replies once everything is sent.
    for (int sent = 0; sent < kRequests || !running.empty();) {
      while (sent < kRequests && running.size() < kPlayers) running.push_back(send(sent++));
      const HttpRequest reply = Finished(std::move(running.front()));
      running.erase(running.begin());
      if (!Str::Contains(reply.Body(), "<SAVE_"))
        throw std::runtime_error("a request failed: " + reply.Error() + reply.Body());
    }
  });
  Bench::Report("account_requests_per_s", kRequests / seconds, "requests/s");
}

const bool kRegistered = Bench::Add("accounts", App::Display::none, Measure);

}  // namespace
