/*
 * Reports in the base what the merchants have sold by themselves. CheckInfoAboutMerchantsAuto
 * waits for the HUD to be visible, then TakeReport turns the counters kept in Player into text and
 * resets them, and the text goes into a message box.
 */
#include "harbour/fleet/MerchantsReport.h"

#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Said.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

namespace {

constexpr const char* kHintsGivenKey = "MerchantAutoSettingsInfo";
constexpr int kHintsToGive = 5;
constexpr float kDelaySeconds = 2;
constexpr float kRetrySeconds = 1;

/// Words the sales since the last report, and forgets them.
std::string TakeReport() {
  std::string report = Trl::Get("tMerchantAutoTradedInfo");
  for (int good = 0; good < kCargoKinds; ++good) {
    const int sold = Player::infoMerchantsAutoCargo[size_t(good)];
    if (sold > 0) report += fmt::format("\n{}: {}", Cargo::GetName(eCargo(good)), sold);
  }
  report += "\n" + Trl::GetFormat("tMerchantAutoGoldEarnedFormat", Player::infoMerchantsAutoGold,
                                  Player::infoMerchantsExtraAutoGold);
  // The hint about the settings goes along until it has been noted five times.
  if (!Said::ForGood(kHintsGivenKey, kHintsToGive)) {
    report += "\n\n" + Trl::Get("tMerchantAutoSettingsInfo");
    Said::Note(kHintsGivenKey);
  }
  // Cleared only now that the text has used them; a zero here also keeps the next check from
  // reporting again before new sales.
  Player::infoMerchantsAutoGold = 0;
  Player::infoMerchantsExtraAutoGold = 0;
  Player::infoMerchantsAutoCargo = {};
  return report;
}

}  // namespace

Task CheckInfoAboutMerchantsAuto() {
  if (!Player::IsInBase() || Player::infoMerchantsAutoGold == 0) co_return;
  const bool isWanted = MUI_data::Get(eCheck::showMerchantsAutoInfo);
  if (isWanted) co_await Seconds(kDelaySeconds);
  while (isWanted && !IngameUI::IsVisible()) co_await Seconds(kRetrySeconds);
  // Not before, for he may leave while it waits.
  const std::string msg = TakeReport();
  // With reports switched off the text is dropped, but the counters are already empty, so
  // switching them on later does not bring up old sales.
  if (!isWanted) co_return;

  Mission_UI* controller = Mission_UI::Instance();
  controller->StartTask(controller->MessageBoxNoTranslate3(msg, false, nullptr, false, true, false, true, false));
  SoundManager::Play(eSoundFX::check_out);
}
