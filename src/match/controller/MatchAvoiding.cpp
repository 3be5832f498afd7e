// A captain who keeps away from every enemy, or gives up a race without leaving it, is warned and then sunk.
#include <utility>

#include "frame/config/GameConfig.h"
#include "match/MultiplayerGame.h"
#include "match/modes/Mission_Multiplayer.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/ShipsManager.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/text/Trl.h"

using enum eMultiGameType;

namespace {

// A shot counts as fighting within these metres of an enemy, and about 45 degrees of her bearing.
constexpr float kGunRange = 200, kMortarRange = 220;
constexpr float kLeastAim = 0.7f;

constexpr int kLargestLightTier = 3;

// One who is warned again and again gets less and less time.
constexpr int kFreeWarnings = 4;
// Counted in cuts already made: the first two shorten both times, the next four only the longest.
constexpr int kCutsOfWarningTime = 2, kCutsOfLongestTime = 6;
constexpr float kSecondsCut = 5;

bool IsDuel(const MultiplayerGame& match) { return match.Is(eMultiGameTypePvP) || match.Is(eMultiGameTypeRoyale); }

Vec3 Between(const Ship& from, const Ship& to) { return to.object->Position() - from.object->Position(); }

void Warn(bool& showing, const std::string& text) {
  showing = true;
  Mission_UI::ShowMultiplayerWarningMessage(text);
}

// Hides the strip only if this check had put it up, because the area warning uses the same strip.
void Relent(bool& showing, float& avoidedSeconds) {
  avoidedSeconds = 0;
  if (std::exchange(showing, false)) Mission_UI::HideMultiplayerWarningMessage();
}

void Scuttle(Ship& ship) { ship.HitHull(ShipRules::kFatalDamage, eParty::num, false); }

}  // namespace

// Leaves out the sunk, those under the white flag and her own party before asking whether the two
// parties are enemies.
std::vector<Ship*> MultiplayerGame::GetEnemiesOf(const Ship& ship) const {
  std::vector<Ship*> enemies;
  for (Ship* other : ShipsManager::GetAllShips()) {
    if (!other || !other->IsAlive() || other->party == eParty::whiteFlag || other->party == ship.party) continue;
    if (ArePartiesEnemies(ship.party, other->party)) enemies.push_back(other);
  }
  return enemies;
}

// The aim test compares a dot product with kLeastAim, so dir must have length 1. With
// checkAvoidingShootTarget off, any shot in a duel counts as fighting.
void MultiplayerGame::OnShipShoot(Ship* ship, Vec3 dir, bool mortar) {
  if (!IsDuel(*this) || !ship->IsControlled()) return;
  const auto isAimedAt = [&](const Ship* enemy) {
    const Vec3 line = Between(*ship, *enemy);
    return Length(line) < (mortar ? kMortarRange : kGunRange) && Dot(dir, Normalize(line)) > kLeastAim;
  };
  if (!checkAvoidingShootTarget || std::ranges::any_of(GetEnemiesOf(*ship), isAimedAt)) lastPvPShootTime = Time::Now();
}

// Giving and taking a hit both count as fighting, but only when the local player's party is one of
// the two sides.
void MultiplayerGame::OnShipHit(Ship* hitShip, eParty hitByParty) {
  const MultiplayerPlayer* local = GetLocalPlayer();
  const eParty victim = hitShip->TrueParty();
  if (!IsDuel(*this) || !local || victim == hitByParty || !ArePartiesEnemies(victim, hitByParty)) return;
  if (victim == local->party || hitByParty == local->party) lastPvPHitTime = Time::Now();
}

// Runs once, because ShortenPvPAvoidTimes later lowers two of these values and a second reading
// would undo the cuts. In PvP a tier 4 ship reads "MultiplayerMaxPvPAvoidTime_t4"; in a battle
// royale the tier makes no difference.
void MultiplayerGame::LoadPvPAvoidingTuning(const Ship& ship) {
  if (std::exchange(loadedPvPAvoidingTuning, true)) return;
  const bool heavy = ShipData::GetTierFromTypeID(ship.manifest->typeID) > kLargestLightTier;
  const char* ending = Is(eMultiGameTypeRoyale) ? "_Royale" : heavy ? "_t4" : "";
  const auto read = [&](const std::string& key) { return GameConfig::GetConfigValueAsFloat(key + ending); };
  minPvPDistCheckAvoiding = read("MultiplayerMinPvPDistCheckAvoiding");
  minPvPAvoidingAngle = read("MultiplayerMinPvPAvoidingAngle");
  stopPvPAvoidingAngle = read("MultiplayerStopPvPAvoidingAngle");
  maxPvPAvoidTime = read("MultiplayerMaxPvPAvoidTime");
  warnPvPAvoidTime = read("MultiplayerWarnPvPAvoidTime");
}

/// Once she has turned away it takes a closer heading to clear her, and being near no longer does.
bool MultiplayerGame::IsAvoidingAll(const Ship& ship, const std::vector<Ship*>& enemies) const {
  // The cosine falls as the angle grows, so a larger dot product means a closer heading. With an
  // angle of 60 degrees the limit is 0.5, and an enemy 50 degrees off the bow gives about 0.64 and
  // clears her.
  const float leastHeading =
      std::cos((lastPvPAvoidingAllEnemies ? stopPvPAvoidingAngle : minPvPAvoidingAngle) * kDegToRad);
  // A single enemy who is faced, or near enough, is sufficient. An empty list would count as
  // avoiding, so the caller must rule it out first.
  return std::ranges::none_of(enemies, [&](const Ship* enemy) {
    const Vec3 line = Between(ship, *enemy);
    return Dot(Normalize(line), ship.object->Forward()) > leastHeading ||
           (!lastPvPAvoidingAllEnemies && Length(line) < minPvPDistCheckAvoiding);
  });
}

// Counting from zero cuts, warnings five and six take 5 seconds off both times, and seven to ten
// only off the longest. Starting from 60 and 30 seconds, that ends at 30 and 20, so the countdown
// shrinks from 30 seconds to 10.
void MultiplayerGame::ShortenPvPAvoidTimes() {
  if (avoidingReduceTimeCnt < kCutsOfWarningTime) warnPvPAvoidTime -= kSecondsCut;
  if (avoidingReduceTimeCnt < kCutsOfLongestTime) maxPvPAvoidTime -= kSecondsCut;
  ++avoidingReduceTimeCnt;
}

void MultiplayerGame::CheckPvPAvoidingFight() {
  if (!useCheckPvPAvoiding || !IsDuel(*this)) return;
  bool& showing = showingPvPAvoidingWarning;
  float& avoided = pvpAvoidingTimeSum;
  // The strip is the area warning's now, and must stay up.
  if (showingOutsideAreaWarning) showing = false;
  // Without a ship the enemy list is empty, so Relent clears the time. As showing is already false
  // under an area warning, it leaves the strip alone.
  Ship* ship = showingOutsideAreaWarning ? nullptr : GetLocalShipInPlay();
  const std::vector<Ship*> enemies = ship ? GetEnemiesOf(*ship) : std::vector<Ship*>{};
  if (enemies.empty()) return Relent(showing, avoided);

  // Must come before IsAvoidingAll and the time limits, which read the values loaded here.
  LoadPvPAvoidingTuning(*ship);
  // The two times serve as flags, set by OnShipShoot and OnShipHit and used up by each check. They
  // must be read before they are zeroed, or no fight would ever be noticed.
  const bool hasFought = lastPvPHitTime > 0 || lastPvPShootTime > 0;
  lastPvPHitTime = lastPvPShootTime = 0;
  // Worked out even after a fight, because the next check picks its angle by this result.
  lastPvPAvoidingAllEnemies = IsAvoidingAll(*ship, enemies);
  if (hasFought || !lastPvPAvoidingAllEnemies) return Relent(showing, avoided);

  avoided += Time::Delta();
  if (avoided > maxPvPAvoidTime) {
    // In a battle royale she may come back, with a clean slate.
    Is(eMultiGameTypeRoyale) ? Relent(showing, avoided)
                             : Warn(showing, Trl::GetFormat("tNetPlayerAvoidFightWarning", 0));
    Scuttle(*ship);
  } else if (avoided > warnPvPAvoidTime) {
    // Counts a warning once, when it appears, and not on each frame that it stays up. The cut
    // comes before the text, so the countdown shows the shortened time.
    if (!showing && ++avoidingWarningCount > kFreeWarnings) ShortenPvPAvoidTimes();
    Warn(showing, Trl::GetFormat("tNetPlayerAvoidFightWarning", RoundToInt(maxPvPAvoidTime - avoided)));
  }
}

// Works like the duel check, but the race itself decides who is avoiding, and the time limits are
// not shortened by repeated warnings.
void MultiplayerGame::CheckRacingAvoidingRace() {
  if (!useCheckRacingAvoiding || !Is(eMultiGameTypeRacing)) return;
  bool& showing = showingRacingAvoidingWarning;
  float& avoided = racingAvoidingTimeSum;
  if (showingOutsideAreaWarning) showing = false;
  Ship* ship = showingOutsideAreaWarning ? nullptr : GetLocalShipInPlay();
  const Mission_Multiplayer* race = Mission_Multiplayer::instance;
  if (!ship || !race || !race->IsPlayerShipAvoidingRacing()) return Relent(showing, avoided);

  avoided += Time::Delta();
  const float maxRacingAvoidTime = GameConfig::GetConfigValueAsFloat("MultiplayerMaxRacingAvoidTime");
  const float warnRacingAvoidTime = GameConfig::GetConfigValueAsFloat("MultiplayerWarnRacingAvoidTime");
  // With a limit of 60 seconds and 52 spent, 8 are shown. Below zero she is sunk, and the text is
  // held at 0.
  const float left = maxRacingAvoidTime - avoided;
  if (left < 0) Scuttle(*ship);
  if (left < 0 || avoided > warnRacingAvoidTime) {
    Warn(showing, Trl::Get("tNetPlayerAvoidRacingWarning") + "\n" +
                      Trl::GetFormat("tNetTimeSecondsLeftFormat", RoundToInt(std::max(left, 0.0f))));
  }
}
