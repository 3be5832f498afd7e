// The save string, as it comes from the preferences or the cloud.
#include "cloud/save/CloudSave_Game.h"
#include "engine/services/Prefs.h"
#include "fuzz/GameTarget.h"
#include "state/Player.h"
#include "world/map/Map.h"

namespace {

class SaveTarget : public GameTarget {
public:
  SaveTarget() : GameTarget(Author::stranger) {}

  bool Take(std::string_view input) override {
    const std::string save(input);
    CloudSave_Game::instance->GetSavePreview(save);
    CloudSave_Game::instance->CompareSave(save, written);
    if (!Restart(save)) return false;

    written = Player::GetSaveString();
    Require(Restart(written), "a save that the game wrote cannot be read: " + written);
    // Loading mends ships, and may take a second go to settle.
    written = Player::GetSaveString();
    Restart(written);
    RequireEqual(written, Player::GetSaveString(), "a save changes each time it is loaded");
    return true;
  }

  /// Continues the career, and sails to the next town.
  void Play(std::string_view input) override {
    Player::ClearAllMembers();
    Player::StoreGameSave(std::string(input));
    Player::Init();
    LoadScene("sea");
    RunFrames(20);
    Player::SetNextLocation(Map::GetLocation(Player::area == kTown ? kTown + 1 : kTown));
    Player::StartTrip();
    Player::WeeklyMaintanence();
    Player::AddExperience(100);
    written = Player::GetSaveString();
    EmptyScene();
    Require(Restart(written), "a save that the game wrote cannot be read: " + written);
  }

private:
  static bool Restart(const std::string& save) {
    Player::ClearAllMembers();
    Prefs::DeleteAll();
    if (!Player::LoadFromString(save)) return false;
    Player::PostLoadProcess();
    return true;
  }

  std::string written;
};

const bool kRegistered = FuzzTarget::Add<SaveTarget>("save");

}  // namespace
