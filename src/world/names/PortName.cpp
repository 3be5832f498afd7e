/*
 * Waits until the map exists, then writes the date and the place on the plate and fits its
 * background to the text.
 */
#include "world/names/PortName.h"

#include "engine/render/Text.h"
#include "state/Player.h"
#include "state/story/GameDate.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(PortName, FIELDS(text, bkg));

namespace {

constexpr Vec2 kMargin{0.5f, 0.2f};

/// As Port Royal is, which is no "Port of Port Royal".
bool NamesItself(std::string_view place) {
  // The closing space or hyphen keeps names like "Portland" from matching.
  constexpr std::array kPort{"Port ", "Port-", "Porto ", "Puerto "};
  return std::ranges::any_of(kPort, [&](const char* word) { return place.starts_with(word); });
}

std::string PlaceText() {
  Location* place = Map::GetLocation(Player::area);
  if (!place) {
    Log::Error("Cant find area {}", Player::area);
    return "";
  }
  // Comes before the test of the type, so a hidden town is never called "Port of".
  if (place->hiddenTown && place->minTask != eTask::unavailable)
    return Trl::Get("tHiddenPort") + " " + place->GetName();
  const bool plain = place->type != eLoc::town || NamesItself(place->GetName());
  return plain ? place->GetName() : Trl::Get("tPortOf") + " " + place->GetName();
}

}  // namespace

std::string PortName::DateText() {
  // Months count from 1 and the table from 0, so March reads entry 2.
  return fmt::format("{} {} {}", GameDate::day, Map::monthText.at(size_t(GameDate::month - 1)), GameDate::year);
}

Task PortName::Write() {
  // The scene takes a few frames to set up the table of places.
  while (!Map::instance) co_await NextFrame();
  UI::SetText(text, DateText() + "\n" + PlaceText());
  // Measured after the text is set: bounds of 4 by 1 give a scale of 4.5 by 1.2.
  bkg->SetLocalScale(Vec3(Vec2(text->LocalBounds().Size()) + kMargin, 1));
  bkg->Send("Calculate");
}
