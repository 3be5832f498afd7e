/*
 * Sets its rates on enabling and lets each trade spend points through SpendPoints, which keeps the
 * total and the bought share in step. When only bought points are left, the kit and gold rates
 * give way to fixed low ones. Each successful trade rewrites the figures and the state of the
 * buttons.
 */
#include "harbour/skills/Window_UI_change_SP.h"

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "state/Player.h"
#include "ui/UI.h"

COMPONENT(Window_UI_change_SP, FIELDS(text, trade, groupRubinExchange, rateSkills4Rubin),
          MESSAGES(ChangeForRK, ChangeForGold, ChangeForRubin));

namespace {

constexpr std::string_view kRubyRateKey = "ExchangeRateSkills4Rubin";
constexpr int kLowestKitRate = 2;
/// No product sells a point for less, so what gold has bought always fetches this.
constexpr int kLowestGoldRate = 500;
constexpr int kGoldRateStep = 100;
/// The kit itself costs more than half as much gold as a point.
constexpr int kKitsForBoughtPoint = 1;

bool HasOnlyBoughtPoints() { return Player::GetSkillPoints() > 0 && Player::GetEarnedSkillPoints() == 0; }

/// Of the points at hand, those that gold has bought go last where an earned one fetches more, and else first.
bool SpendPoints(int points, bool earnedFirst) {
  // A rate of 0 is refused here, so a ruby trade that is switched off cannot give a ruby for
  // nothing.
  if (points < 1 || Player::GetSkillPoints() < points) return false;
  const int earned = Player::GetEarnedSkillPoints();
  const int bought = Player::GetSkillPoints() - earned;
  // With 3 earned and 4 bought points, spending 5 takes 2 bought ones if the earned go first, and
  // otherwise all 4.
  const int boughtSpent = earnedFirst ? std::max(points - earned, 0) : std::min(points, bought);
  Player::special.Add(eSpecial::boughtSkillPoints, -boughtSpent);
  Player::AddSkillPoints(-points);
  return true;
}

}  // namespace

void Window_UI_change_SP::OnEnabled() {
  // The setting has to be in place before the next line decides whether the ruby group shows.
  GameConfig::Override(kRubyRateKey, rateSkills4Rubin);
  SetActive(groupRubinExchange, rateSkills4Rubin != 0);
  // Gives 4 to 6 kits: area 5 on day 9 makes 14, which leaves 2, so 6. Gold runs from 900 to 1500
  // in steps of 100: hour 16 leaves 2, so 1100.
  rateRK = (Player::area + Player::day) % 3 + 4;
  rateGold = Player::hour % 7 * kGoldRateStep + 900;
  UpdateTexts();
}

int Window_UI_change_SP::KitsForPoint() const { return HasOnlyBoughtPoints() ? kKitsForBoughtPoint : rateRK; }

int Window_UI_change_SP::GoldForPoint() const { return HasOnlyBoughtPoints() ? kLowestGoldRate : rateGold; }

void Window_UI_change_SP::UpdateTexts() {
  const std::array values{Player::GetSkillPoints(), Player::special.GetRepairKitCount(),
                          Player::GetGold(),        KitsForPoint(),
                          GoldForPoint(),           rateSkills4Rubin,
                          Player::GetRubyCount()};
  for (size_t i = 0; i < values.size(); ++i) UI::SetText(text[i], std::to_string(values[i]));
  const std::array prices{1, 1, rateSkills4Rubin};
  for (size_t i = 0; i < trade.size(); ++i) UI::SetEnabled(trade[i], Player::GetSkillPoints() >= prices[i]);
}

void Window_UI_change_SP::ChangeForRK() {
  // Taken before the point is spent: with one earned and one bought point, the earned one must
  // fetch the full rate, though only the bought one remains afterwards.
  const int kits = KitsForPoint();
  if (!SpendPoints(1, true)) return;
  Player::special.AddRepairKit(kits);
  if (rateRK > kLowestKitRate) --rateRK;
  UpdateTexts();
}

void Window_UI_change_SP::ChangeForGold() {
  const int gold = GoldForPoint();
  if (!SpendPoints(1, true)) return;
  Player::AddGold(gold);
  // From 900, four trades bring the rate down to 500, where it stays.
  if (rateGold > kLowestGoldRate) rateGold -= kGoldRateStep;
  UpdateTexts();
}

void Window_UI_change_SP::ChangeForRubin() {
  if (!SpendPoints(rateSkills4Rubin, false)) return;
  Player::AddRubiesFromOtherSource(1);
  UpdateTexts();
}
