/*
 * Builds the rules text once at Start, from a translated text filled with configuration values and
 * up to two paragraphs on rematches.
 */
#include "lobby/menu/MultiplayerGameRulesScreen.h"

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerGameRulesScreen, BASE(MultiplayerScreen), FIELDS(infoText));

namespace {

/// Empty unless that board asks for new rivals.
std::string RematchRule(const std::string& board) {
  // The board's name goes into both keys: "Tournament" reads
  // MultiplayerNoTournamentPointsForRecentPlayerTimeMin and, above 0 minutes, shows
  // tNetRulesTournamentRematch.
  const int minutes = GameConfig::GetConfigValueAsInt("MultiplayerNo" + board + "PointsForRecentPlayerTimeMin");
  return minutes > 0 ? "\n\n" + Trl::GetFormat("tNetRules" + board + "Rematch", minutes) : "";
}

}  // namespace

void MultiplayerGameRulesScreen::Start() {
  std::vector<std::string> figures;
  // The figures are passed on as a list, so the order of the keys decides which figure fills which
  // place in the text.
  for (const char* key : {"MultiplayerNoTournamentPointsForRecentPlayerTimeMin", "MultiplayerFairnessRatingMaxVal",
                          "MultiplayerFairnessRatingMinVal", "MultiplayerFairnessRatingLowLimit",
                          "MultiplayerFairnessRatingRaiseLowLimitTimeMin"}) {
    figures.push_back(GameConfig::GetConfigValue(key));
  }
  UI::SetText(infoText,
              Trl::Format(Trl::Get("tNetGameRules"), figures) + RematchRule("Tournament") + RematchRule("Leaderboard"));
}
