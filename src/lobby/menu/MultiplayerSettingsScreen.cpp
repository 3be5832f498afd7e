/*
 * Runs the settings of multiplayer, both from the menu, where a session exists, and in port, where
 * it does not. Ships, region and bans are changed at once, while a new name goes through a local
 * check and then the web server before the screen closes. A refused name takes the player to a
 * message; it is kept meanwhile, so that the field shows it again when the screen comes back.
 */
#include "lobby/menu/MultiplayerSettingsScreen.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "frame/config/GameConfig.h"
#include "lobby/menu/Choices.h"
#include "lobby/menu/PlayerNames.h"
#include "lobby/rooms/MatchTexts.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/MultiplayerWWW.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(MultiplayerSettingsScreen, BASE(MultiplayerScreen),
          FIELDS(playerNameInput, serverText, useSelectedShips, fixedServerNotRecommendedMessage,
                 resetBannedPlayersButton, checkboxAutoTranslate, ingameBackWindow),
          MESSAGES(OnChangePlayerName, OnScrollServer, OnSwitchUseSelectedShips, OnResetBannedPlayers));

namespace {

/// The regions' codes, after the empty one that stands for the best.
std::vector<std::string> Servers() {
  // A configured "eu;us" gives three choices: "", "eu" and "us".
  std::vector<std::string> servers = Str::Words(GameConfig::GetConfigValue("MultiplayerServerRegions"), ";");
  servers.insert(servers.begin(), "");
  return servers;
}

}  // namespace

void MultiplayerSettingsScreen::OnEnabled() {
  // A refused name is shown once; the next time the field starts from the account's name.
  playerNameInput->SetText(nameBeforeInfo.empty() ? CloudSave_UserSession::logged_player_name : nameBeforeInfo);
  nameBeforeInfo.clear();
  SetActive(resetBannedPlayersButton, MultiplayerConfig::usePlayerBans && !Player::netBannedPlayersIDs.empty());
  useSelectedShips->SetChecked(MUI_data::Get(eCheck::netOnlySelectedShips));
  SetActive(checkboxAutoTranslate, GameConfig::GetConfigValueAsBool("MultiplayerAutoTranslate"));
  ShowServer();
}

void MultiplayerSettingsScreen::OnDisabled() {
  MUI_data::Save();
  // The base cancels a name change still under way, whose callbacks use this screen.
  MultiplayerScreen::OnDisabled();
}

void MultiplayerSettingsScreen::OnBack() {
  if (session) return session->OnBackFromSettingsNoPlayerName();
  object->SetActive(false);
  SetActive(ingameBackWindow, true);
}

void MultiplayerSettingsScreen::OnChangePlayerName() {
  if (IsWaiting()) return;
  const std::string name = Str::Trim(playerNameInput->GetText());
  playerNameInput->SetText(name);
  // The same name needs no request. The test for empty keeps a blank field from passing here when
  // the account has no name.
  if (!name.empty() && name == CloudSave_UserSession::logged_player_name) return OnBack();
  if (const std::string objection = PlayerNames::Objection(name); !objection.empty())
    return RefuseName(name, objection);

  const auto onAnswer = [this, name](bool changed) {
    // Must come before OnBack, since hiding the screen would otherwise cancel a request that has
    // already answered.
    StopWaiting();
    changed ? OnBack() : RefuseName(name, Trl::Get("tNetPlayerNameAlreadyUsed"));
  };
  const auto onFailure = [this, name] { RefuseName(name, Trl::Get("tNetWWWRequestResultGenericError")); };
  WaitFor(MultiplayerWWW::ChangePlayerName(name, onAnswer, OnFailure(onFailure)));
}

void MultiplayerSettingsScreen::RefuseName(const std::string& name, const std::string& reason) {
  nameBeforeInfo = name;
  if (session) return session->ShowInfoPlayerNameMessage(reason);
  object->SetActive(false);
  // The callback holds the object in a Ref, because it runs after the screen has been switched
  // off.
  Mission_UI::MessageBoxNoTranslate(reason, false, [screen = Ref<Object>(object)](bool) { SetActive(screen, true); });
}

std::string MultiplayerSettingsScreen::GetCurrentServerName(bool& best) {
  const std::string fixed = TMGNet::GetFixedServer();
  best = fixed.empty();
  if (!best) return MatchTexts::Region(fixed);
  // Until a region has been measured the name stands alone; after that the region follows it in
  // brackets.
  const std::string measured = TMGNet::GetCurrentBestServer();
  return Trl::Get("tNetServer_Best") + (measured.empty() ? "" : " [" + MatchTexts::Region(measured) + "]");
}

void MultiplayerSettingsScreen::ShowServer() {
  bool best = true;
  UI::SetText(serverText, GetCurrentServerName(best));
  SetActive(fixedServerNotRecommendedMessage, !best);
}

void MultiplayerSettingsScreen::OnScrollServer(int dir) {
  // With "", "eu" and "us", a step back from "" lands on "us", and a step on from "us" returns to
  // "".
  TMGNet::SetFixedServer(StepChoice(Servers(), TMGNet::GetFixedServer(), dir));
  ShowServer();
}

void MultiplayerSettingsScreen::OnSwitchUseSelectedShips(bool on) {
  MUI_data::Set(eCheck::netOnlySelectedShips, on);
  MUI_data::Save();
}

void MultiplayerSettingsScreen::OnResetBannedPlayers() {
  Player::ClearNetBannedPlayersIDs(true);
  SetActive(resetBannedPlayersButton, false);
}
