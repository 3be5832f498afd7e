/*
 * Works out building prices and the terms for completing a partly held plan.
 */
#include "harbour/shipyard/PlanPrices.h"

#include "engine/Engine.h"

namespace {

int PercentRoundedUp(int percent, int amount) { return CeilToInt(float(percent) * float(amount) / 100); }

}  // namespace

int BuildPriceAt(int shipyardLevel, int buildPrice) {
  // The factor drops by 0.05 a level: about 1 at level 1 and 0.8 at level 5.
  return TruncateToInt((float(shipyardLevel) * -0.05f + 1.05f) * float(buildPrice));
}

PlanDevelopment PlanDevelopment::Quote(const Job& job) {
  const int remaining = 100 - job.percentHeld;
  // The minimum of 1 also keeps the division by days below from failing.
  const auto withSaving = [&](int amount) { return std::max(PercentRoundedUp(100 - job.officeSaving, amount), 1); };
  const int cost =
      withSaving(PercentRoundedUp(remaining, CeilToInt(job.constructionOfficeShipCostMul * float(job.buildPrice))));
  const int days = withSaving(CeilToInt(job.constructionOfficeDaysMulTier * float(job.tier) * float(remaining) / 100));
  const int percentPerDay = std::max(remaining / days, 1);
  // Days are counted again from the whole percentage: 50 percent left at tier 2, with the default
  // multiplier and no saving, takes 7 days, hence 7 percent a day, and so 8 days.
  return {cost, percentPerDay, DaysLeft(job.percentHeld, percentPerDay)};
}

int PlanDevelopment::DaysLeft(int percentHeld, int percentPerDay) {
  return CeilToInt(float(100 - percentHeld) / float(std::max(percentPerDay, 1)));
}
