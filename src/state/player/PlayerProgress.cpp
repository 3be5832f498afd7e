// Gold, experience, skill points, rubies and the counters of the day's challenge.
#include "state/Player.h"
#include "ui/sound/MUI_Sound.h"

namespace {

// Does the sums for the purse, levels, skill points, rubies and daily challenge. Gold and
// experience are reckoned in Career, and the Player methods pass them on to the current career.
// The challenge counters belong to one id at a time, and counting for another id starts both from
// zero.
constexpr int64_t kMaxGold = 2146483647;  // A million short of overflow, for those who add to it themselves.
constexpr float kQuickExpFactor = 1.2f;

// Forty times the square of the level: 160 for level 2, 360 for level 3. The square is capped
// before the multiplication, so the product stays well within 64 bits.
int64_t ExperienceOfLevel(int64_t level) { return 40 * std::min<int64_t>(level * level, INT32_MAX); }

int* ChallengeCounter(int counterNum, std::string_view caller) {
  if (counterNum == 1) return &Player::currentChallangeOfTheDayCounter1;
  if (counterNum == 2) return &Player::currentChallangeOfTheDayCounter2;
  Log::Error("Player.{} - invalid counterNum", caller);
  return nullptr;
}

void BeginChallenge(int id) {
  Player::currentChallangeOfTheDayId = id;
  Player::currentChallangeOfTheDayCounter1 = 0;
  Player::currentChallangeOfTheDayCounter2 = 0;
}

}  // namespace

// Added in 64 bits and then clamped, so a large sum cannot wrap, and paying 80 out of 50 leaves 0.
void Career::AddGold(int val) { gold = int(Clamp(int64_t(gold) + val, 0, kMaxGold)); }

int Career::ExperienceGain(int points) const {
  // The fraction is dropped: 7 points become 8.4 and count as 8.
  return upgrade.Has(eSkill::quickExp) ? TruncateToInt(float(points) * kQuickExpFactor) : points;
}

void Career::AddExperience(int points) {
  experience += ExperienceGain(points);
  // One large gain may pass several levels. From level 1, a total of 500 passes 160 and 360 but
  // not 640, so it ends at level 3 with 2 + 1 skill points. Exactly 160 is not yet enough for
  // level 2.
  while (experience > ExperienceOfLevel(int64_t(level) + 1)) {
    const int gained = level == 1 ? 2 : 1;
    skillPoints += gained;
    ++level;
    pseudominute += gained + 1;
  }
  ++pseudominute;
}

void Player::AddGold(int val) {
  const int before = gold;
  career.AddGold(val);
  // Silent when the clamp left the purse as it was, at the maximum or at zero.
  if (gold != before) MUI_Sound::Play(MUI_Sound::kCoins);
}

int Player::ExperienceGain(int points) { return career.ExperienceGain(points); }

void Player::AddExperience(int points) { career.AddExperience(points); }

void Player::SetLevel(int newLevel) {
  level = newLevel;
  RaiseChangesCounter();
}

int Player::ExpPerLevel(int ofLevel) { return int(ExperienceOfLevel(ofLevel)); }

float Player::ExpProgress() {
  // The formula gives 40 for level 1, which would make the progress of a beginner with less than
  // that negative. Counted from 0, 80 points are half of 160.
  const int from = level == 1 ? 0 : ExpPerLevel(level);
  return float(experience - from) / float(ExpPerLevel(level + 1) - from);
}

void Player::AddSkillPoints(int points) {
  skillPoints += points;
  RaiseChangesCounter();
}

int Player::GetEarnedSkillPoints() { return std::max(skillPoints - special.GetVal(eSpecial::boughtSkillPoints), 0); }

// A whole-number division: the price is 5 up to 20 points, 4 from 21, and 1 from 84 to 100.
int Player::HirePrice() { return 5 - reputationCaptain / 21; }

float Player::HireCrewMul() { return 1 + 0.02f * float(reputationCaptain); }

void Player::UseRuby(int count) {
  // Using more rubies than there are leaves zero, not a debt.
  currentRubyCount -= std::min(count, currentRubyCount);
  RaiseChangesCounter();
}

void Player::AddRubiesFromOtherSource(int count) {
  currentRubyCount += count;
  totalReceivedRubyCount += count;
  RaiseChangesCounter();
}

void Player::ResetCurrentChallangeOfTheDay() {
  if (currentChallangeOfTheDayId == 0) return;
  BeginChallenge(0);
  RaiseChangesCounter();
}

void Player::IncreaseCurrentChallangeOfTheDayCounter(int id, int counterNum, int val) {
  if (id != currentChallangeOfTheDayId) BeginChallenge(id);
  if (int* counter = ChallengeCounter(counterNum, "IncreaseCurrentChallangeOfTheDayCounter")) *counter += val;
  RaiseChangesCounter();
}

int Player::GetCurrentChallangeOfTheDayCounter(int id, int counterNum) {
  // Asking about another id reads as 0 and leaves the stored counters alone.
  if (id != currentChallangeOfTheDayId) return 0;
  const int* counter = ChallengeCounter(counterNum, "GetCurrentChallangeOfTheDayCounter");
  return counter ? *counter : 0;
}

void Player::OnCompletedChallangeOfTheDay(int id) {
  lastCompletedChallangeOfTheDayId = id;
  AddRubiesFromOtherSource(1);
  ResetCurrentChallangeOfTheDay();
  // Saved last, so that the ruby, the completed id and the cleared counters go into the same save.
  SaveImmediatelyAfterImportantChange();
}
