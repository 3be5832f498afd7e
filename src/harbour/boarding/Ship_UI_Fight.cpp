/*
 * Finds a ship to board, runs the fight and closes it again. Outside a fight, Update searches at
 * intervals for a target to offer on the button and for an enemy bold enough to start by himself;
 * both ways lead to StartFightMode, which settles a deserted ship at once or grapples. During a
 * fight StepFight frees the buttons and lets the enemy strike, FightYielded strikes for the
 * player, and LateUpdate draws the hulls together. The way out goes through CloseWindow, which
 * clears the static fight flag and ShipAI::holdFire, both set by Grapple.
 */
#include "harbour/boarding/Ship_UI_Fight.h"

#include <utility>

#include "engine/render/Text.h"
#include "frame/time/TimeManager.h"
#include "harbour/boarding/Boarders.h"
#include "harbour/boarding/Melee.h"
#include "match/MultiplayerGame.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "sea/weapons/Effects.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/ai/ShipAI.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Said.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

COMPONENT(Ship_UI_Fight,
          FIELDS(fightButton, odds, fightScreen, mainScreen, name1, name2, crew1, crew2, state, broadSideRatio, lesson,
                 fireButton, fireOnWater),
          MESSAGES(StartFight, Fight));

namespace {

// One attack button. Its index in kWeapons is also the number that Fight receives, the one given
// to Melee::Cooldown, and the slot in delay, showButton and fireButton, so the order has to agree
// in all of them.
struct Attack {
  eUpgrade needs;
  const char* event;
  eSoundFX sound;
  // Seconds from grappling until the button can first appear; later waits come from
  // Melee::Cooldown.
  float firstDelay;
  int shots;  ///< Seen along the rail.
};

constexpr std::array<Attack, Ship_UI_Fight::kAttacks> kWeapons{{
    {eUpgrade::none, "tWeFight", eSoundFX::boarding_saber, 0.8f, 2},
    {eUpgrade::weapon1, "tWeFire", eSoundFX::boarding_pistols, 1.5f, 5},
    {eUpgrade::weapon2, "tWeFire", eSoundFX::boarding_muskets, 3, 7},
    {eUpgrade::falconet1, "tFireFalconet", eSoundFX::boarding_falconets, 2, 4},
    {eUpgrade::falconet2, "tFireFalconet", eSoundFX::boarding_falconets, 2, 4},
}};
// The one attack that the leadership skills strengthen.
constexpr int kSabres = 0;
constexpr int kShotsOfABlow = 3;  // The enemy's.

constexpr float kSecondsToFirstSearch = 5;
constexpr float kSecondsBetweenSearches = 0.5f;
constexpr float kSecondsBetweenEnemyChecks = 1.3f;
// Counted from the closing of the window, or an enemy who still outnumbers him could grapple again
// at the next check.
constexpr float kRespiteSeconds = 15;
// Whole crews are compared, not just fighters: 100 men tempt an enemy with 200 but not one with
// 180.
constexpr float kOddsThatTemptTheEnemy = 1.9f;

// Seconds until the enemy's next blow.
constexpr float kEnemyRest = 0.7f, kEnemyDelay = 0.9f, kEnemyDelayByHeight = 0.3f;
/// As he will not press every button at once.
constexpr float kPromptness = 0.85f;
/// Part of his fighters.
constexpr float kMenToSpare = 0.15f;

// Applied to both widths added together: ships 8 and 10 wide are hauled in until their centres are
// 12.6 apart.
constexpr float kGrappledShareOfBeams = 0.7f;
constexpr float kSwingDegreesPerSecond = 10;
constexpr float kHaulSeconds = 14;

constexpr float kShoulderHeight = 1.4f;         // Metres above the deck.
constexpr float kFightingShareOfLength = 0.6f;  // Amidships, where the rails touch.
constexpr float kSmokeSeconds = 4;

constexpr const char* kExplainedKey = "BoardingFightExplained";
constexpr float kSecondsToRead = 8;

constexpr int kGhostGold = 200;
constexpr float kPlagueFireSeconds = 300;
constexpr float kPlagueFireDamage = 5000;
constexpr float kPlagueVictims = 5;

// Accepts null. The manifest is part of the test because deck heights, upgrades and fighters are
// all read through it.
bool IsAfloat(const Ship* ship) { return ship && ship->manifest && ship->IsAlive(); }
bool HasStruck(const Ship* ship) { return ship && ship->party == eParty::whiteFlag; }
float DeckHeight(const Ship& ship) { return ShipData::Get(ship.manifest->typeID).barrelPosY; }

// The order of the arguments decides whose view the ratio gives; the attacker comes first.
float GetBroadsideRatio(const Ship& attacking, const Ship& defending) {
  return Melee::HeightRatio(DeckHeight(attacking), DeckHeight(defending));
}

int CountUpgrades(const Ship& ship, eUpgrade first, eUpgrade second) {
  return int(ship.manifest->upgrade.Has(first)) + int(ship.manifest->upgrade.Has(second));
}

/// Powder smoke along the rail that touches the other ship.
void ShowVolley(const Ship& from, const Ship& at, int shots) {
  const Object& ship = *from.object;
  // The sign of the offset along the ship's right tells which of her rails faces the other ship.
  const float side = Dot(at.object->Position() - ship.Position(), ship.Right()) > 0 ? 1.0f : -1.0f;
  const Vec3 outward = ship.Right() * side;
  const Vec3 rail = ship.Position() + outward * (from.sizeV.x / 2) + kUp * (DeckHeight(from) + kShoulderHeight);
  RandomStream scatter(int(60 * Time::Now()));  // Not the game's own, which decides how many fall.
  for (int shot = 0; shot < shots; ++shot) {
    // Gives each shot its own equal stretch of rail. Of 2 shots the first lies between -0.45 and
    // -0.05 and the second between 0.05 and 0.45, so they cannot fall on one spot.
    const float along = (float(shot) + scatter.Range(0.1f, 0.9f)) / float(shots) - 0.5f;
    const Vec3 place = rail + ship.Forward() * (along * kFightingShareOfLength * from.sizeV.z);
    Effects::Show(Templates::Load("battle/SmallArms"), place, kSmokeSeconds, LookRotation(outward));
  }
}

/// Those who can still fall before the ship strikes. The others have to sail her.
int Fighters(const Manifest& m) { return std::max(0, m.GetCrew() - ShipData::GetMinCrew(m.typeID)); }

// From 0 to 2. Besides the odds, it adds that many men to an enemy blow struck without a falconet.
int CountFirearms(const Ship& ship) { return CountUpgrades(ship, eUpgrade::weapon1, eUpgrade::weapon2); }

/// Whether he can expect to win with men to spare. It plays the fight through, second by second, with average blows.
bool IsSafeToFight(const Ship& own, const Ship& enemy) {
  const float ratio = GetBroadsideRatio(own, enemy);
  // The ratio is the player's view, hence the plus here where EnemyAttack has a minus. Halving the
  // random span gives its average: at a ratio of 0 the enemy strikes every 0.7 + 0.45 = 1.15
  // seconds.
  const float enemyRest = kEnemyRest + (kEnemyDelay + kEnemyDelayByHeight * ratio) / 2;
  float blowsPerSecond = 0;
  for (size_t i = 0; i < kWeapons.size(); ++i) {
    // Sums the rates of the weapons he owns. First delays, leadership and the enemy's falconets
    // are left out of the estimate.
    if (own.manifest->upgrade.Has(kWeapons[i].needs)) blowsPerSecond += kPromptness / Melee::Cooldown(int(i), ratio);
  }
  const auto ours = float(Fighters(*own.manifest));
  const float ourSailors = float(own.GetCrewCount()) - ours;
  const auto theirSailors = float(enemy.GetCrewCount() - Fighters(*enemy.manifest));
  auto ourCrew = float(own.GetCrewCount()), theirCrew = float(enemy.GetCrewCount());
  // One turn is one second. Both losses are worked out before either is taken off, so neither side
  // gains by being counted first. If he has no fighters the loop is skipped and the answer is no.
  while (ourCrew > ourSailors && theirCrew > theirSailors) {
    const float struck = Melee::PlayerBlow(int(ourCrew), int(theirCrew), ratio).Average() * blowsPerSecond;
    const float suffered =
        Melee::EnemyBlow(int(ourCrew), int(theirCrew), -ratio).Average() + float(CountFirearms(enemy));
    ourCrew -= suffered / enemyRest;
    theirCrew -= struck;
  }
  // Starting with 40 fighters, he must have more than 6 left.
  return ourCrew - ourSailors > kMenToSpare * ours;
}

std::string Odds(const Ship& own, const Ship& enemy) {
  // Without a crew there is no fight to weigh; StartFightMode treats such a ship as deserted.
  if (enemy.GetCrewCount() == 0) return "";
  const char* key = CountFirearms(enemy) > CountFirearms(own) ? "tFightOddsFirearms" : "tFightOdds";
  const std::string odds = Trl::GetFormat(key, Fighters(*own.manifest), Fighters(*enemy.manifest));
  return IsSafeToFight(own, enemy) ? odds : Trl::Get("tFightOddsPoor") + "\n" + odds;
}

// Shows the men who can still fall, not the whole crew: 50 aboard with a minimum of 10 read as 40.
std::string CrewText(const Manifest& m) { return fmt::format("{} {}", Trl::Get("tCrew"), Fighters(m)); }

}  // namespace

void Ship_UI_Fight::OnCreated() {
  fightButton->SetActive(false);
  fightScreen->SetActive(false);
  // The button and the screen are hidden first, because in a match nothing here runs afterwards to
  // do it.
  if (MultiplayerGame::instance) return object->Destroy();
  time = AIFightTime = Time::Now() + kSecondsToFirstSearch;
}

void Ship_UI_Fight::OnDestroyed() {
  // Both flags are static and outlive this object. Left set, they would keep the guns silent and
  // make the next fight screen believe it is already grappled.
  if (fight) fight = ShipAI::holdFire = false;
}

void Ship_UI_Fight::Update() {
  if (fight) StepFight();
  // The target was chosen for the old ship, so a change of ship brings on a new search without
  // waiting for the interval.
  const bool leftShip = myShip && myShip.get() != ShipControl::GetShip();
  if (!fight && (Time::Now() > time || leftShip)) {
    time = Time::Now() + kSecondsBetweenSearches;
    if (Player::IsInBaseOrTown() || !Player::upgrade.Has(eSkill::hooks)) return;
    LookForEnemy();
  }
  CheckAIFight();
  if (fight && !CanGoOn()) EndFightNow();
}

// Picks the pair that StartFight will use. The choice may be half a second old when the button is
// pressed, which is why StartFightMode tests both ships again.
void Ship_UI_Fight::LookForEnemy() {
  myShip = ShipControl::GetShip();
  const Ship* ship = myShip;
  aShip = IsAfloat(ship) ? ShipsManager::FindShipToFight(ship) : nullptr;
  fightButton->SetActive(IsAfloat(aShip));
  if (IsAfloat(aShip)) UI::SetText(odds, Odds(*ship, *aShip));
}

void Ship_UI_Fight::CheckAIFight() {
  if (fight || Time::Now() < AIFightTime || Player::IsInBaseOrTown()) return;
  AIFightTime = Time::Now() + kSecondsBetweenEnemyChecks;
  const Ship* ship = ShipControl::GetShip();
  if (!IngameUI::IsVisible() || !IsAfloat(ship)) return;
  aShip = ShipsManager::FindShipToAIFight(ship);
  if (aShip && float(ship->GetCrewCount()) * kOddsThatTemptTheEnemy < float(aShip->GetCrewCount()))
    StartFightMode(true);
}

void Ship_UI_Fight::StartFightMode(bool fromAI) {
  TimeManager::ReturnToNormalSpeed();
  myShip = ShipControl::GetShip();
  if (!CanGoOn()) return CloseWindow();
  // If pirates were hiding aboard, she has been given a crew by now and the fight goes on below.
  if (aShip->GetCrewCount() == 0 && SettleGhostShip()) return;
  Grapple(fromAI);
  ExplainOnce();
}

bool Ship_UI_Fight::SettleGhostShip() {
  // CloseWindow serves here although nothing has been grappled: it hides the button and starts the
  // respite, and with fight still false it leaves the camera alone.
  const auto settle = [this](const char* message, eSoundFX sound) {
    CloseWindow();
    Mission_UI::MessageBox(message);
    SoundManager::Play(sound);
  };
  switch (Melee::GhostAt(aShip->object->Position().x, Player::HaveTreasureMap())) {
    case Melee::Ghost::empty:
      aShip->party = eParty::whiteFlag;
      aShip->dontCreateCargo = true;
      aShip->manifest->hold->Clear();
      settle("tGhostShipEmpty", eSoundFX::boarding_win);
      break;
    case Melee::Ghost::gold:
      aShip->party = eParty::whiteFlag;
      Player::AddGold(kGhostGold);
      settle("tGhostShipGold", eSoundFX::boarding_win);
      break;
    case Melee::Ghost::disease:
      aShip->dontCreateCargo = true;
      settle("tGhostShipDisease", eSoundFX::boarding_fail);
      fireOnWater->Clone(aShip->object->Position())->Destroy(kPlagueFireSeconds);
      aShip->HitHull(kPlagueFireDamage, myShip->party, false);
      myShip->HitCrew(kPlagueVictims, false, myShip->party);
      break;
    case Melee::Ghost::treasure:
      aShip->party = eParty::whiteFlag;
      settle("tGhostShipTreasure", eSoundFX::boarding_win);
      Player::FoundNextTreasureMap();
      break;
    case Melee::Ghost::pirates:
      // Needed before Grapple, which shows her fighters at once, and so that the blows have a crew
      // to fall on.
      aShip->manifest->SetCrew(ShipData::GetCrew(*aShip->manifest));
      // The fight hides the HUD; the box must not bring it back.
      Mission_UI::MessageBoxNoTranslate(Trl::Get("tGhostShipPirates"), false, nullptr, false, false);
      return false;
  }
  return true;
}

void Ship_UI_Fight::Grapple(bool fromAI) {
  fightButton->SetActive(false);
  fightScreen->SetActive(true);
  mainScreen->SetActive(false);
  ShipAI::holdFire = true;
  myShip->Stop();
  aShip->Stop();
  // All buttons start hidden; StepFight shows one when its delay has run out and he owns the
  // weapon.
  for (size_t i = 0; i < kWeapons.size(); ++i) {
    delay[i] = kWeapons[i].firstDelay;
    showButton[i] = myShip->manifest->upgrade.Has(kWeapons[i].needs);
    fireButton[i]->SetActive(false);
  }
  fightDist = (aShip->sizeV.x + myShip->sizeV.x) * kGrappledShareOfBeams;
  aShip->object->Send("StartFight");
  // Has to be true before RandomFightSounds starts, since its loop tests the flag first.
  fight = true;
  // Each falconet fires once in a fight, ahead of the other weapons: with two, his first two blows
  // are falconet shots.
  falconetEnemy = CountUpgrades(*aShip, eUpgrade::falconet1, eUpgrade::falconet2);
  UI::SetKey(state, "tAbordage");
  UpdateText();
  SoundManager::Play(fromAI ? eSoundFX::hooks_incoming : eSoundFX::throw_hooks);
  StartTask(RandomFightSounds());
  boarders = {Boarders::Muster(*myShip, *aShip), Boarders::Muster(*aShip, *myShip)};
  viewBefore = FightView::BeginBoarding(*myShip, *aShip);
}

/// His men wait for his word, and would fall one by one while he looks on. He has learned it once he has given it: some
/// fights end before he can.
void Ship_UI_Fight::ExplainOnce() {
  const bool first = !Said::ForGood(kExplainedKey);
  lesson->SetActive(first);
  respite = first ? Time::Now() + kSecondsToRead : 0;
}

bool Ship_UI_Fight::CanGoOn() const { return IsAfloat(myShip) && IsAfloat(aShip); }

void Ship_UI_Fight::StepFight() {
  // The blows read both manifests, so the loss of either ship has to end the fight first.
  if (!CanGoOn()) return EndFightNow();
  for (size_t i = 0; i < kWeapons.size(); ++i) {
    if (delay[i] > 0) delay[i] -= Time::Delta();
    fireButton[i]->SetActive(delay[i] <= 0 && showButton[i]);
  }
  // When a fight begins, time still holds the deadline of the last search, so without a respite
  // the first blow falls within about half a second.
  if (Time::Now() <= std::max(time, respite)) return;
  // An enemy who has struck gets no further blow, and the win is noticed when that blow would have
  // been due. A loss is noticed right after the blow that caused it.
  if (!HasStruck(aShip)) EnemyAttack();
  if (HasStruck(myShip) || HasStruck(aShip)) EndFightNow();
}

void Ship_UI_Fight::EnemyAttack() {
  const float ratio = GetBroadsideRatio(*aShip, *myShip);
  int damage = Melee::EnemyBlow(myShip->GetCrewCount(), aShip->GetCrewCount(), ratio).Roll();
  const bool falconet = falconetEnemy > 0;
  if (falconet) {
    --falconetEnemy;
    // No chance in this wait: a ratio of 0.5 gives 0.7 seconds.
    time = Time::Now() + 0.8f - 0.2f * ratio;
  } else {
    damage += CountFirearms(*aShip);
    time = Time::Now() + kEnemyRest + Random::Range(0.0f, kEnemyDelay - kEnemyDelayByHeight * ratio);
  }
  myShip->HitCrew(float(damage), false, myShip->party);
  UI::SetText(state, fmt::format("{} {}", Trl::Get(falconet ? "tEnemyFireFalconet" : "tEnemyFire"), damage));
  SoundManager::Play(eSoundFX::boarding_enemy_attack);
  ShowVolley(*aShip, *myShip, kShotsOfABlow);
  UpdateText();
}

Task Ship_UI_Fight::FightYielded(int i) {
  const auto slot = size_t(i);
  // Tested again because a press can arrive when the fight is over or the weapon not ready. The
  // at() also rejects an index out of range before the unchecked accesses that follow.
  if (!fight || !CanGoOn() || delay.at(slot) > 0 || !showButton[slot]) co_return;
  if (lesson->IsActiveSelf()) Said::Note(kExplainedKey);
  lesson->SetActive(false);
  respite = 0;
  const float ratio = GetBroadsideRatio(*myShip, *aShip);
  // Set before the first wait, so a second press during this task is turned away.
  delay[slot] = Melee::Cooldown(i, ratio);
  int damage = Melee::PlayerBlow(myShip->GetCrewCount(), aShip->GetCrewCount(), ratio).Roll();
  if (i == kSabres) {
    damage = Melee::WithLeadership(damage, Player::upgrade.Has(eSkill::leader1), Player::upgrade.Has(eSkill::leader2));
  }
  aShip->HitCrew(float(damage), false, myShip->party);
  UI::SetText(state, fmt::format("{} {}", Trl::Get(kWeapons[slot].event), damage));
  UpdateText();
  SoundManager::Play(kWeapons[slot].sound);
  ShowVolley(*myShip, *aShip, kWeapons[slot].shots);

  // Nothing of the fight is touched after this wait, as it may have ended meanwhile.
  co_await Seconds(Random::Range(1.0f, 1.5f));
  SoundManager::Play(eSoundFX::boarding_player_attack);
}

Task Ship_UI_Fight::RandomFightSounds() {
  while (fight) {
    co_await Seconds(Random::Range(1.5f, 3.0f));
    SoundManager::Play(eSoundFX::boarding_player_attack);
  }
}

/// The grapnels swing the two ships parallel and haul them together.
void Ship_UI_Fight::LateUpdate() {
  if (!fight || !myShip || !aShip) return;
  Object& own = *myShip->object;
  Object& enemy = *aShip->object;
  // Chooses the nearer way to lie parallel, bow to bow or bow to stern. The swing follows the sine
  // of the angle between the ships: 10 degrees a second each when they lie crosswise, fading to
  // nothing as they line up.
  const float side = Dot(enemy.Forward(), own.Forward()) > 0 ? -1.0f : 1.0f;
  const float swing = Dot(enemy.Forward(), own.Right()) * kSwingDegreesPerSecond * Time::Delta() * side;
  own.RotateInWorld(kUp, -swing);
  enemy.RotateInWorld(kUp, swing);

  const Vec3 offset = enemy.Position() - own.Position();
  // Ships already closer than this are not driven apart. Beyond it the pushes are equal and
  // opposite and shrink with the gap.
  if (LengthSquared(offset) <= Square(fightDist)) return;
  myShip->PushTo(offset / kHaulSeconds);
  aShip->PushTo(-offset / kHaulSeconds);
}

void Ship_UI_Fight::UpdateText() {
  UI::SetKey(name1, "tYourShip");
  UI::SetKey(name2, "tEnemyShip");
  UI::SetText(crew1, CrewText(*myShip->manifest));
  UI::SetText(crew2, CrewText(*aShip->manifest));
  const int advantage = RoundToInt(DeckHeight(*myShip) - DeckHeight(*aShip));
  // Positive when the player's deck is higher: 3.2 against 2.1 shows +1. Zero is written apart, as
  // the format would make it +0.
  UI::SetText(broadSideRatio, advantage == 0 ? "0" : fmt::format("{:+}", advantage));
}

// The enemy's surrender is tested first and counts as a win whatever became of the player's ship.
// If a ship was lost without either striking, no sound is played.
void Ship_UI_Fight::EndFightNow() {
  if (HasStruck(aShip)) {
    SoundManager::Play(eSoundFX::boarding_win, false);
  } else if (HasStruck(myShip) || CanGoOn()) {
    SoundManager::Play(eSoundFX::boarding_fail);
  }
  CloseWindow();
}

void Ship_UI_Fight::CloseWindow() {
  AIFightTime = Time::Now() + kRespiteSeconds;
  ShipAI::holdFire = false;
  if (aShip) aShip->object->Send("EndFight");
  fightButton->SetActive(false);
  fightScreen->SetActive(false);
  mainScreen->SetActive(true);
  for (Ref<Object>& party : boarders) {
    if (party) party->Destroy();
  }
  // This also runs when no fight was on, and viewBefore holds a view to return to only after
  // Grapple.
  if (std::exchange(fight, false)) FightView::EndBoarding(viewBefore);
}
