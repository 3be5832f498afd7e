#include "server/accounts/Challenges.h"

#include <random>

#include "engine/core/Str.h"
#include "server/Server.h"
#include "server/base/Clock.h"

namespace {

/// A week ahead, for players who then go offline. Yesterday is for those west of Greenwich.
constexpr int kDaysBefore = 1;
constexpr int kDaysAhead = 7;

// The numbers below are the game's, as they travel.
enum Kind { kBringCargo = 1, kSinkParty, kSinkClass, kFindTreasure };
/// Rum, cotton, sugar, spices and tobacco.
constexpr std::array kGoods{9, 10, 11, 12, 13};
constexpr std::array kCargoWeights{100, 150, 200};
/// Willemstad, Maracaibo, Santa Marta, Cartagena, Riohacha, Puerto Cabello and La Guaira: all near the first base.
constexpr std::array kTowns{100, 101, 105, 106, 107, 110, 111};
/// Any pirates (twice as often), the British, the Spanish, the French and the Dutch.
constexpr std::array kParties{22, 22, 1, 2, 3, 5};
/// Sloop, cutter, ketch, schooner, brigantine and brig.
constexpr std::array kShipClasses{1, 2, 3, 4, 5, 6};

std::string Parameters(int64_t day) {
  std::mt19937 dice(static_cast<uint32_t>(day));
  const auto pick = [&dice](const auto& choices) { return choices[dice() % choices.size()]; };
  // The kinds take turns, so that no two days running are alike.
  const int kind = kBringCargo + int(day % kFindTreasure);
  std::vector<int> parameters;
  if (kind == kBringCargo) parameters = {pick(kCargoWeights), pick(kGoods), pick(kTowns)};
  if (kind == kSinkParty) parameters = {pick(std::array{3, 4, 5}), pick(kParties)};
  if (kind == kSinkClass) parameters = {pick(std::array{2, 3}), pick(kShipClasses)};
  if (kind == kFindTreasure) parameters = {1};
  return fmt::format("{},{}", kind, fmt::join(parameters, ","));
}

/// "id;date;kind,parameters" for each day, joined by ";". The id is the day's number.
std::string Block() {
  const int64_t today = Clock::Now() / Clock::kDay;
  std::vector<std::string> days;
  for (int64_t day = today - kDaysBefore; day <= today + kDaysAhead; ++day) {
    days.push_back(fmt::format("{};{};{}", day, Clock::DateText(day * Clock::kDay), Parameters(day)));
  }
  return "<CHALLANGE>" + Str::Join(days, ";") + "</CHALLANGE>";
}

}  // namespace

void Challenges::Install(Server& server) {
  server.loginTags.push_back([](const Account&) { return Block(); });
}
