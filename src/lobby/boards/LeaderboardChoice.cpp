/*
 * Keeps track of which leaderboard is chosen, by board type, players or clans, and month, and
 * words its title. The steps keep these three in accord: a change of board or between players and
 * clans goes back to the current period, and a switch to clans does not stay on a game mode's
 * board.
 */
#include "lobby/boards/LeaderboardChoice.h"

#include "lobby/menu/Choices.h"
#include "state/fleet/ShipData.h"
#include "ui/text/Trl.h"

void LeaderboardChoice::StepBoard(int dir) {
  std::vector<int> boards{kTotal, kMonthly};
  for (int type = 1; type <= ShipData::GetMaxScoreType(); ++type) {
    // Clans get no boards for the game modes, so types with a mode name are left out for them.
    if (currPlayersLeaderboard || ModeName(type).empty()) boards.push_back(type);
  }
  currLeaderboardType = StepChoice(boards, currLeaderboardType, dir);
  currPastPeriod = 0;
}

void LeaderboardChoice::SwitchPlayersClans() {
  currPlayersLeaderboard = !currPlayersLeaderboard;
  if (!currPlayersLeaderboard && !ModeName(currLeaderboardType).empty()) currLeaderboardType = kTotal;
  currPastPeriod = 0;
}

bool LeaderboardChoice::CanStepPeriod(int dir) const {
  // Only the monthly board has periods; 0 is the current month and the end going forward,
  // currPastPeriodMin the end going back.
  return currLeaderboardType == kMonthly && currPastPeriod != (dir > 0 ? 0 : currPastPeriodMin);
}

void LeaderboardChoice::StepPeriod(int dir) {
  if (!CanStepPeriod(dir)) return;
  if (currPastPeriod == 0) {
    // Only a step back gets here, as CanStepPeriod refuses one forward from 0.
    currPastPeriod = currPastPeriodMax;
  } else if (dir > 0 && currPastPeriod == currPastPeriodMax) {
    currPastPeriod = 0;
  } else {
    // Periods are year * 100 + month. One step back from 202401 gives 2024 * 12 + 0 - 1 = 24287
    // months, which is 2023 years and 11 months over, so 202312.
    const int months = currPastPeriod / 100 * 12 + currPastPeriod % 100 - 1 + dir;
    currPastPeriod = months / 12 * 100 + months % 12 + 1;
  }
}

std::string LeaderboardChoice::Title() const {
  if (currLeaderboardType == kTotal) return Trl::Get("tNetLeaderboardNameTotal");
  if (currLeaderboardType == kMonthly) {
    if (currPastPeriod == 0) return Trl::Get("tNetLeaderboardNameTypeCurrentMonthly");
    return Trl::GetFormat("tNetLeaderboardNameTypeMonthYearDateFormat", MonthName(currPastPeriod % 100),
                          currPastPeriod / 100);
  }
  const std::string mode = ModeName(currLeaderboardType);
  return mode.empty() ? Trl::GetFormat("tNetLeaderboardNameTierFormat", currLeaderboardType)
                      : Trl::Get("tNetLeaderboardName" + mode);
}

std::string LeaderboardChoice::TypeText() const {
  return currLeaderboardType == kMonthly ? "monthly" : std::to_string(currLeaderboardType);
}

std::string LeaderboardChoice::ModeName(int type) {
  switch (type) {
    case ShipData::tierScoreMultiRacing: return "Racing";
    case ShipData::tierScoreMultiBattleships: return "Battleships";
    case ShipData::tierScoreMultiRoyale: return "Royale";
    case ShipData::tierScoreMultiPortAttack: return "PortAttack";
    default: return "";
  }
}

std::string LeaderboardChoice::MonthName(int month) { return Trl::Get(fmt::format("tMonth_{:02}", month)); }
