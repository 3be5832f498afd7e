#pragma once

/// What the yard asks for building a ship whose type costs `buildPrice`.
int BuildPriceAt(int shipyardLevel, int buildPrice);

/// The construction office's terms for completing a plan.
struct PlanDevelopment {
  struct Job {
    int percentHeld = 0;
    int buildPrice = 0;
    int tier = 0;
    int officeSaving = 0;  ///< Percent off both cost and time.
    float constructionOfficeShipCostMul = 2;
    float constructionOfficeDaysMulTier = 7;
  };

  int cost = 0;
  int percentPerDay = 0;
  int days = 0;

  static PlanDevelopment Quote(const Job& job);
  static int DaysLeft(int percentHeld, int percentPerDay);
};
