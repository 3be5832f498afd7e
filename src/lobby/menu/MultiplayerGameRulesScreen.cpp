#include "lobby/menu/MultiplayerGameRulesScreen.h"

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerGameRulesScreen, BASE(MultiplayerScreen), FIELDS(infoText));

void MultiplayerGameRulesScreen::Start() {
  std::vector<std::string> figures;
  for (const char* key : {"MultiplayerNoTournamentPointsForRecentPlayerTimeMin", "MultiplayerFairnessRatingMaxVal",
                          "MultiplayerFairnessRatingMinVal", "MultiplayerFairnessRatingLowLimit",
                          "MultiplayerFairnessRatingRaiseLowLimitTimeMin"}) {
    figures.push_back(GameConfig::GetConfigValue(key));
  }
  UI::SetText(infoText, Trl::Format(Trl::Get("tNetGameRules"), figures));
}
