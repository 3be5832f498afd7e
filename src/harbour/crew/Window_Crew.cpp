#include "harbour/crew/Window_Crew.h"

#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/fleet/Ship_Info.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(Window_Crew, FIELDS(shipName, text, textCrew, textMin, textB), MESSAGES(AddCrew));

int& Window_Crew::area = Player::career.business.visit.crewArea;
int& Window_Crew::crew = Player::career.business.visit.crew;
int& Window_Crew::hirePrice = Player::career.business.visit.hirePrice;

namespace {

constexpr std::array<int, 3> kSteps{1, 10, 100};
constexpr int kDismissalsPerReputationPoint = 10;

int DrawIdleSailors() {
  const int usual = Random::Range(30, 33);
  const Location* place = Map::GetLocation(Player::area);
  if (!place || place->type != eLoc::town) return usual;

  const int loyalty = place->party == Player::homeParty ? 2 : 1;
  switch (place->size) {
    case eLocSize::small: return loyalty * Random::Range(15, 20);
    case eLocSize::med: return loyalty * Random::Range(30, 35);
    case eLocSize::big: return loyalty * Random::Range(40, 91);
    case eLocSize::capital: return loyalty * Random::Range(200, 220);
    case eLocSize::random: break;
  }
  return loyalty * usual;
}

/// What the first undermanned ship here lacks, so that no ship is ever stranded for want of hands.
int MissingHands() {
  for (const Ship* ship : Player::GetSpawnedShipsInThisArea()) {
    const int missing = ShipData::GetMinCrew(ship->manifest->typeID) - ship->manifest->crew;
    if (missing > 0) return missing;
  }
  return 0;
}

/// Without a ship here that can sail, not even the chart opens to go over to those that lie elsewhere.
bool CanSailWithout(const ManifestPtr& ship) {
  return std::ranges::any_of(Player::GetShipsManifestsInArea(Player::area), [&](const ManifestPtr& other) {
    return other != ship && !other->isShipBook && other->HasSailCrew();
  });
}

/// How many may go: the last ship that can sail keeps the hands she needs.
int Dispensable(const ManifestPtr& ship) {
  return CanSailWithout(ship) ? ship->crew : std::max(ship->crew - ShipData::GetMinCrew(ship->typeID), 0);
}

/// The hands that she lacks to sail, if he is stranded without them and cannot pay their price. They come for what he
/// has.
int HandsOnTrust(const ManifestPtr& ship) {
  const int missing = std::max(ShipData::GetMinCrew(ship->typeID) - ship->crew, 0);
  return CanSailWithout(ship) || Player::GetGold() >= missing * Player::HirePrice() ? 0 : missing;
}

/// Writes a number of hands on a button, which is greyed out when there are none.
void Offer(Text* label, int hands) {
  if (!label) return;
  UI::SetText(label, std::to_string(hands));
  UI::SetEnabled(label->object->Parent(), hands > 0);
}

}  // namespace

void Window_Crew::UpdateCrew() {
  if (area != Player::area) {
    area = Player::area;
    crew = TruncateToInt(float(DrawIdleSailors()) * Player::HireCrewMul());
  }
  hirePrice = Player::HirePrice();
}

void Window_Crew::OnEnabled() {
  UpdateCrew();
  crew = std::max(crew, MissingHands());
  const Ship* selected = ShipControl::GetShip();
  ship = selected ? selected->manifest : nullptr;
  if (!ship) return;
  UpdateTextStart();
  UpdateText();
}

void Window_Crew::OnDisabled() {
  if (sum < 0) Player::AddReputationCaptain(sum / kDismissalsPerReputationPoint - 1);
  sum = 0;
}

void Window_Crew::UpdateTextStart() {
  UI::SetText(shipName, ship->myName);
  const std::string needs =
      Trl::GetFormat("tMaitenanceCrew", ShipData::GetMinCrew(ship->typeID), ShipData::GetMaintanenceCrew(ship->typeID));
  UI::SetText(textMin, needs + "\n\n" + Trl::Get("tCrewSizeInfo"));
}

int Window_Crew::Room() const {
  const int onTrust = HandsOnTrust(ship);
  return std::max(std::min(crew, onTrust > 0 ? onTrust : ShipData::GetCrew(*ship) - ship->crew), 0);
}

void Window_Crew::UpdateText() {
  const int onTrust = HandsOnTrust(ship);
  hirePrice = onTrust > 0 ? Player::GetGold() / onTrust : Player::HirePrice();
  UI::SetText(text, Ship_Info::CrewText(*ship));
  UI::SetColor(text, ship->HasSailCrew() ? "ink" : "bad");
  UI::SetText(textCrew, Trl::GetFormat("tHirePrice", crew, hirePrice));
  for (size_t i = 0; i < kSteps.size(); ++i) {
    Offer(textB[i], std::min(kSteps[i], Room()));
    Offer(textB[i + kSteps.size()], std::min(kSteps[i], Dispensable(ship)));
  }
}

void Window_Crew::AddCrew(int i) {
  if (!ship) return;
  const int affordable = hirePrice > 0 ? Player::GetGold() / hirePrice : Room();
  const int change = i > 0 ? std::min({i, Room(), affordable}) : std::max(i, -Dispensable(ship));
  if (change > 0) Player::AddGold(-change * hirePrice);
  ChangeCrew(*ship, change);
  crew -= change;
  sum += change;
  UpdateText();
}
