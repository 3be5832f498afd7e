/*
 * Works out from two stored dates, that of the first visit and that of the last reward, whether a
 * reward is due, and shows either that or the time left. Update evaluates this afresh until a
 * reward is found; the result stays in static members, which the methods that take the reward
 * read. Prizes travel separately, through preference entries of their own.
 */
#include "state/daily/DailyReward.h"

#include <utility>

#include "engine/core/SecondsAgo.h"
#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "frame/startup/LoadingLevel.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(DailyReward, FIELDS(rewardInfoText), MESSAGES(OnClickDailyReward));

namespace {

constexpr const char* kFirstTimeKey = "DailyReward_FirstTime";
constexpr double kDaySeconds = 24 * 3600;
constexpr const char* kPreviousKey = "DailyReward_Prev";
constexpr std::pair<const char*, int*> kPrizeEntries[] = {
    {"DR1", &DailyReward::rewardGold}, {"DR2", &DailyReward::rewardSkillPoint}, {"DR3", &DailyReward::rewardRepairKit}};

/// An entry that is not a date counts as missing.
std::optional<DateTime> StoredDate(const char* key) { return DateTime::Parse(Prefs::GetString(key)); }

void Store(const char* key, const std::string& date) {
  Prefs::SetString(key, date);
  Prefs::Save();
}

bool IsWeekend(DateTime date) {
  constexpr int kSaturday = 5;  // The calendar begins on a Monday.
  // The remainder is 0 on a Monday, so 5 and 6 are Saturday and Sunday.
  return int(date.Date().DaysSince(DateTime())) % 7 >= kSaturday;
}

/// Counted from the midnight before the last reward. A morning's reward is followed by one that evening.
int HoursToWait(DateTime previous, DateTime now) {
  // On a weekday, a reward taken at 09:00 is followed by one at 20:00 the same day, and one taken
  // at 14:00 by one at 07:00 the next day, 31 hours after the earlier midnight. The weekend is
  // judged by the current day, not by that of the last reward, so the wait can change at midnight.
  if (previous.Hour() <= 10) return IsWeekend(now) ? 16 : 20;
  if (!IsWeekend(now)) return 31;
  return previous.Hour() <= 15 ? 23 : 30;
}

std::string StateLine() {
  if (DailyReward::haveDailyReward) return Trl::Get("tMMDailyReward");
  const int minutes = int(DailyReward::minAllowedDate.SecondsSince(DateTime::Now()) / 60);
  return Trl::GetFormat("tDailyRewardTimeLeftFormat", minutes / 60, fmt::format("{:02}", minutes % 60));
}

}  // namespace

void DailyReward::Update() {
  // The next wait counts from the moment at which a reward was found, so that is not found again.
  dailyRewardInitialized = haveDailyReward;
  InitializeDailyReward();
  if ((!rewardInfoText || firstCheckDateNotShow) && !haveDailyReward) return object->SetActive(false);
  UI::SetText(rewardInfoText, StateLine());
}

void DailyReward::InitializeDailyReward() {
  if (std::exchange(dailyRewardInitialized, true)) return;
  const DateTime now = DateTime::Now();
  const std::optional<DateTime> first = StoredDate(kFirstTimeKey);
  if (!first) Store(kFirstTimeKey, now.ToString());
  // The day number alone would match again in a later month, so the first visit must also be less
  // than 24 hours old.
  firstCheckDateNotShow = !first || (SecondsAgo(*first, now) < kDaySeconds && now.Day() == first->Day());
  haveDailyReward = false;
  if (firstCheckDateNotShow) return;

  const DateTime yesterday = now.AddDays(-1);
  // With no stored date, the same hour yesterday stands in, which makes a reward due at once: the
  // longest wait, 31 hours, ends at 07:00 today and applies only from 11:00 on.
  const DateTime stored = StoredDate(kPreviousKey).value_or(yesterday);
  // Taken while the clock ran fast, it must not have to be waited for.
  const DateTime previous = stored > now ? yesterday : stored;
  minAllowedDate = previous.Date().AddSeconds(HoursToWait(previous, now) * 3600);
  haveDailyReward = now > minAllowedDate;
  dailyRewardPrev = now.ToString();
}

bool DailyReward::HaveDailyReward() {
  InitializeDailyReward();
  return haveDailyReward;
}

void DailyReward::SetDailyRewardCurrent() {
  if (!HaveDailyReward()) return;
  // The flag stays down until Update evaluates again, and by then the date stored here counts.
  haveDailyReward = false;
  Store(kPreviousKey, dailyRewardPrev);
}

void DailyReward::TakeDailyReward() {
  if (!HaveDailyReward()) return;
  // The date is stored before the scene changes, so returning to the menu does not offer the same
  // reward again.
  SetDailyRewardCurrent();
  LoadingLevel::LoadLevel("DailyReward", false);
}

void DailyReward::Save() {
  for (const auto& [key, amount] : kPrizeEntries) Prefs::SetInt(key, *amount);
  Prefs::Save();
}

void DailyReward::Load() {
  for (const auto& [key, amount] : kPrizeEntries) *amount = Prefs::GetInt(key);
}

void DailyReward::Clear() {
  for (const auto& [key, amount] : kPrizeEntries) {
    *amount = 0;
    Prefs::DeleteKey(key);
  }
}

void DailyReward::AddPrize(int gold, int skillPoints, int repairKits) {
  // Save overwrites the stored amounts with the members, so these must be loaded first: 100 gold
  // stored and 50 won make 150, whatever rewardGold held before.
  Load();
  rewardGold += gold;
  rewardSkillPoint += skillPoints;
  rewardRepairKit += repairKits;
  Save();
}
