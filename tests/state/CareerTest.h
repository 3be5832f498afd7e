/*
 * Gives tests of the player's state a new game on five hand-made places. The constructor rebuilds
 * the shared chart and then starts the player, and the helpers sail, add buildings, restart the
 * game or alter one field of a saved text.
 */
#pragma once

#include "harness/MoveFleet.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "support/EngineTest.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

/// A new game on a small chart of its own: two bases, two towns, and a spot at sea between the towns.
class CareerTest : public EngineTest {
protected:
  static constexpr int kSpanishTown = 101;
  static constexpr int kBritishTown = 120;
  static constexpr int kSpotBetween = 300;

  CareerTest() {
    // The chart is static, so places from an earlier test would otherwise stay in it.
    Map::locations.clear();
    AddPlace(0, eLoc::isBase, eParty::player, {0, -1, 0});
    AddPlace(1, eLoc::isBase, eParty::player, {0, -2, 0});
    AddPlace(kSpanishTown, eLoc::town, eParty::spain, {0, 0, 0});
    AddPlace(kBritishTown, eLoc::town, eParty::british, {4, 0, 0});
    AddPlace(kSpotBetween, eLoc::mission, eParty::player, {2, 0, 0});
    Player::Init();
  }

  static void AddPlace(int area, eLoc type, eParty party, Vec3 position) {
    Object* object = Object::Create("Place");
    object->SetActive(false);
    object->SetLocalPosition(position);
    auto* place = object->Add<Location>();
    place->area = area;
    place->type = type;
    place->party = place->originalParty = party;
    place->size = eLocSize::med;
    Map::locations.push_back(place);
  }

  static void SailTo(int area, bool attack = false) {
    // StartTrip is told only whether to attack, so the destination must be set first.
    Player::SetNextLocation(Map::GetLocation(area));
    Player::StartTrip(attack);
  }

  static ManifestPtr AddBuilding(eBuilding type) {
    ManifestPtr building = BData::Construct(type);
    Player::AddManifest(building);
    return building;
  }

  /// As when the game is closed and started again.
  static void Restart() {
    // What was not stored before this call is lost, as Init has to read the rest back.
    Player::ClearAllMembers();
    Player::Init();
  }

  static std::string WithField(std::string_view text, char separator, size_t index, const std::string& value) {
    std::vector<std::string> fields = Str::Split(text, separator);
    // With "a,b,c", index 1 and "x" the result is "a,x,c"; at() throws if the index is too large.
    fields.at(index) = value;
    return Str::Join(fields, std::string(1, separator));
  }
};
