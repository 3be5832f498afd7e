/*
 * Sets up the career that the mission tests share and gives them hands and eyes in the sea scene.
 * State is written into Player first and the scene loaded after it, since the area starts from
 * what it finds there. The helpers then move or sink ships, run frames until a part appears, and
 * compare labels with translated texts.
 */
#include "MissionTest.h"

#include "sea/command/ShipControl.h"
#include "ships/ShipsManager.h"
#include "state/fleet/Manifest.h"
#include "state/story/TaskManager.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

MissionTest::MissionTest() {
  MUI_data::Load();
  KeyboardShortcuts::Init();
  Player::Init();
  // This must come before the area changes, because the ships to remove lie where the new career
  // begins.
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) Player::RemoveManifest(ship);
  Player::area = kTown;
  Player::AddShip(304);
  Player::task = eTask::unavailable;
  Player::RemoveAllMissions();
  TaskManager::windowOpened = true;
  Arrive(kTown);
}

void MissionTest::Arrive(int area) {
  MoveFleetTo(area);
  Scene::Load("sea");
  RunFrames(30);
}

void MissionTest::Begin(eMission kind, int area) {
  // The mission has to be in place before the scene loads, or the area would start without it.
  Player::tmpMission = std::make_shared<Mission>();
  Player::tmpMission->Generate(area, kind);
  Arrive(area);
}

std::vector<Ship*> MissionTest::Strangers() {
  std::vector<Ship*> strangers;
  for (const Ref<Ship>& ship : ShipsManager::GetShips()) {
    if (ship && ship->party != eParty::player) strangers.push_back(ship);
  }
  return strangers;
}

void MissionTest::SinkStrangers() {
  // Strangers returns its own list, so sinking a ship cannot disturb the loop even if the
  // manager's list changes.
  for (Ship* ship : Strangers()) ship->Sink();
}

void MissionTest::MoveAlongside(const Ship& other, float metres) {
  ShipControl::GetShip()->object->SetPosition(other.object->Position() - kRight * metres);
  RunFrames();
}

bool MissionTest::WaitFor(std::string_view name, float seconds) {
  const Object& part = Part(name);
  return RunUntil([&] { return part.IsActive(); }, seconds);
}

bool MissionTest::Says(std::string_view key) {
  const std::string text = Trl::Get(key);
  // A text of "Pay {0} coins" is cut to "Pay ". Without a brace or line break find_first_of gives
  // npos, and the whole text is kept.
  const std::string start = text.substr(0, text.find_first_of("{\n"));
  return std::ranges::any_of(Scene::FindComponents<Text>(), [&](const Text* label) {
    // Joining the words with single spaces lets a label match even where it is wrapped over
    // several lines.
    return Str::Contains(Str::Join(Str::Words(label->text), " "), start);
  });
}

bool MissionTest::Acknowledge(std::string_view key, float seconds) {
  if (!WaitFor("MessageBox", seconds) || !Says(key)) return false;
  Part("MessageBox/ButtonClose").Send("Click");
  RunFrames();
  return true;
}
