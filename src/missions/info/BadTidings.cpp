/*
 * Brings bad news shortly after a scene with a port begins. Both coroutines let a few frames pass,
 * wait for the HUD, and take their flag from `visit`, so the news comes once for each time the
 * flag is set. The siege is kept in `Player::special` and announced again on later visits, while a
 * lost town is removed at once.
 */
#include "missions/info/BadTidings.h"

#include <utility>

#include "missions/quests/SideQuestsManager.h"
#include "missions/scripts/Referee.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(Window_BaseUnderSiege);
COMPONENT(Window_TownLost);

namespace {

constexpr int kDaysBetweenSieges = 25;
constexpr int kFirstBaseWithSieges = 4;
constexpr int kDaysBetweenRevolts = 10;

bool IsSiegeDue() {
  return Player::task >= eTask::map3 && Player::maxBaseArea >= kFirstBaseWithSieges &&
         !SideQuestsManager::IsDisabledBaseSiege() && Player::day % kDaysBetweenSieges == 0;
}

/// Never the first base nor the newest.
int DrawBase() {
  const int newest = Player::maxBaseArea;
  // A draw below `newest` is the base itself, and the rest index the extra bases. With `newest` 4,
  // a draw of 2 is base 2 and a draw of 5 is `extraBasesRewards[1]`.
  const int draw = Random::Range(1, newest + int(Player::extraBasesRewards.size()));
  return draw < newest ? draw : Player::extraBasesRewards[size_t(draw - newest)];
}

void Announce(std::string_view key, Location& place) {
  Mission_UI::MessageBoxNoTranslate(Trl::GetFormat(key, place.GetName()));
  SoundManager::Play(eSoundFX::check_out);
}

}  // namespace

Task Window_BaseUnderSiege::StartYielded() {
  co_await Frames(4);
  if (!Player::IsInBaseOrTown()) co_return;
  co_await Referee::UntilHudShows();
  // The flag is cleared even when no siege follows, so this visit does not ask again.
  if (!std::exchange(Player::career.business.visit.siegeNewsDue, false)) co_return;

  int base = Player::special.GetBaseUnderSiege();
  if (base < 0) {
    if (!IsSiegeDue()) co_return;
    base = DrawBase();
    // One more draw makes it less likely that the player's own place comes up; if it does again,
    // no siege starts.
    if (base == Player::area) base = DrawBase();
  }
  if (base == Player::area) co_return;

  if (Location* place = Map::GetLocation(base)) {
    Player::special.SetBaseUnderSiege(base);
    Announce("tBaseUnderSiege", *place);
  } else {
    // A siege of a base that the map does not know is dropped, or it would stay on record without
    // ever being announced.
    Player::special.ClearBaseUnderSiege();
  }
}

Task Window_TownLost::StartYielded() {
  co_await Frames(3);
  if (!Player::IsInBaseOrTown() || Player::task < eTask::base4) co_return;
  co_await Referee::UntilHudShows();
  const bool due = std::exchange(Player::career.business.visit.townNewsDue, false);
  if (!due || Player::day % kDaysBetweenRevolts != 0) co_return;

  const int town = Player::GetRandomConqueredTown();
  // Null when there is no conquered town, when the player is in it, or when the map does not know
  // it.
  Location* place = town >= 0 && town != Player::area ? Map::GetLocation(town) : nullptr;
  if (!place) co_return;
  place->RestoreOriginalParty();
  Player::RemoveTown(town);
  Announce("tTownLost", *place);
}
