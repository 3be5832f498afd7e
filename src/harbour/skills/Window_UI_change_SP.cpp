#include "harbour/skills/Window_UI_change_SP.h"

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "state/Player.h"
#include "ui/UI.h"

COMPONENT(Window_UI_change_SP, FIELDS(text, groupRubinExchange, rateSkills4Rubin),
          MESSAGES(ChangeForRK, ChangeForGold, ChangeForRubin));

namespace {

constexpr std::string_view kRubyRateKey = "ExchangeRateSkills4Rubin";
constexpr int kLowestKitRate = 2;
constexpr int kLowestGoldRate = 500;
constexpr int kGoldRateStep = 100;

bool SpendPoints(int points) {
  if (points < 1 || Player::GetSkillPoints() < points) return false;
  Player::AddSkillPoints(-points);
  Player::RaiseChangesCounter();
  return true;
}

}  // namespace

void Window_UI_change_SP::OnEnabled() {
  GameConfig::Override(kRubyRateKey, rateSkills4Rubin);
  SetActive(groupRubinExchange, rateSkills4Rubin != 0);
  rateRK = (Player::area + Player::day) % 3 + 4;
  rateGold = Player::hour % 7 * kGoldRateStep + 900;
  UpdateTexts();
}

void Window_UI_change_SP::UpdateTexts() {
  const std::array values{Player::GetSkillPoints(),
                          Player::special.GetRepairKitCount(),
                          Player::GetGold(),
                          rateRK,
                          rateGold,
                          rateSkills4Rubin,
                          Player::GetRubyCount()};
  for (size_t i = 0; i < values.size(); ++i) UI::SetText(text[i], std::to_string(values[i]));
}

void Window_UI_change_SP::ChangeForRK() {
  if (!SpendPoints(1)) return;
  Player::special.AddRepairKit(rateRK);
  if (rateRK > kLowestKitRate) --rateRK;
  UpdateTexts();
}

void Window_UI_change_SP::ChangeForGold() {
  if (!SpendPoints(1)) return;
  Player::AddGold(rateGold);
  if (rateGold > kLowestGoldRate) rateGold -= kGoldRateStep;
  UpdateTexts();
}

void Window_UI_change_SP::ChangeForRubin() {
  if (!SpendPoints(rateSkills4Rubin)) return;
  Player::AddRubiesFromOtherSource(1);
  UpdateTexts();
}
