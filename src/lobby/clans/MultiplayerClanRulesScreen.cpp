/*
 * Fills one text with the limits for clans, taken from the same constants for lengths that
 * ClanRules checks, so the page and the checks agree.
 */
#include "lobby/clans/MultiplayerClanRulesScreen.h"

#include "engine/render/Text.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerClanRulesScreen, BASE(MultiplayerScreen), FIELDS(infoText));

void MultiplayerClanRulesScreen::Start() {
  using Config = MultiplayerConfig;
  // The order of the values is part of the contract with the translated text, whose placeholders
  // they fill.
  UI::SetText(infoText, Trl::GetFormat("tNetClanInformations", Config::freeCreateClanExpLevel, Config::clanTagLengthMin,
                                       Config::clanTagLengthMax, Config::clanTagMarkBeg, Config::clanTagMarkEnd,
                                       Config::clanNameLengthMin, Config::clanNameLengthMax, Config::clanWWWLengthMax,
                                       Config::GetMaxClanMembersCount()));
}

void MultiplayerClanRulesScreen::OnBack() { session->OnShowClanScreen(); }
