/*
 * Founds a clan or edits the player's own; OnEnabled picks the mode by whether the session has a
 * clan id, and it holds until the next opening. For editing, the record is loaded into the fields
 * and into saved. OnSetupClan trims the fields, stops if an edit changes nothing, lets ClanRules
 * object, and then creates or changes the clan. The reply handlers end the wait before they show a
 * message.
 */
#include "lobby/clans/MultiplayerClanSetupScreen.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "lobby/clans/ClanRules.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/MultiplayerWWW.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(MultiplayerClanSetupScreen, BASE(MultiplayerScreen),
          FIELDS(tagInput, nameInput, publicWWWInput, privateWWWInput, tagValue, setupButtonText, tagRequiredLabel),
          MESSAGES(OnSetupClan, OnShowClanRulesScreen));

void MultiplayerClanSetupScreen::OnEnabled() {
  creatingClanScreen = CloudSave_UserSession::logged_clan_id == 0;
  UI::SetKey(setupButtonText, creatingClanScreen ? "tNetClanCreateButton" : "tNetClanUpdateButton");
  SetActive(tagInput, creatingClanScreen);
  SetActive(tagRequiredLabel, creatingClanScreen);
  SetActive(tagValue, !creatingClanScreen);
  tagInput->SetText("");
  // Blanks the fields and saved, so nothing from an earlier visit shows while the record loads or
  // if loading fails.
  ShowSaved({});
  if (creatingClanScreen) return;

  UI::SetText(tagValue, MultiplayerConfig::ClanTag(CloudSave_UserSession::logged_clan_tag));
  const auto onClan = [this](WWWReplyResult result, const std::optional<ClanInfo>& clan) {
    StopWaiting();
    result == WWWReplyResult::OK&& clan ? ShowSaved(*clan) : TellFailed();
  };
  WaitBehindBoxFor(MultiplayerWWW::GetClanInfo(CloudSave_UserSession::logged_clan_id, "", onClan, TellOnFailure()));
}

void MultiplayerClanSetupScreen::ShowSaved(const ClanInfo& clan) {
  saved = clan;
  nameInput->SetText(clan.name);
  publicWWWInput->SetText(clan.public_www);
  privateWWWInput->SetText(clan.private_www);
}

ClanInfo MultiplayerClanSetupScreen::TakeFields() const {
  for (MUI_InputText* field : {tagInput, nameInput, publicWWWInput, privateWWWInput}) {
    // The trimmed text goes back into the fields, so the player sees exactly what is checked and
    // sent.
    field->SetText(Str::Trim(field->GetText()));
  }
  return {.tag = tagInput->GetText(),
          .name = nameInput->GetText(),
          .public_www = publicWWWInput->GetText(),
          .private_www = privateWWWInput->GetText()};
}

void MultiplayerClanSetupScreen::OnSetupClan() {
  if (IsWaiting()) return;
  const ClanInfo clan = TakeFields();
  // The tag is left out of the comparison, since it cannot be edited once the clan exists.
  const bool unchanged =
      clan.name == saved.name && clan.public_www == saved.public_www && clan.private_www == saved.private_www;
  // When founding, saved is blank and blank fields would count as unchanged. The mode is tested
  // too, so that the player then hears the objection instead of nothing.
  if (unchanged && !creatingClanScreen) return;
  const std::string objection = ClanRules::Objection(clan, creatingClanScreen);
  if (!objection.empty()) return Tell(Trl::Get(objection));
  creatingClanScreen ? CreateClan(clan) : ChangeClan(clan);
}

void MultiplayerClanSetupScreen::CreateClan(const ClanInfo& clan) {
  const auto onResult = [this](WWWReplyResult result, const std::optional<ClanInfo>&) {
    StopWaiting();
    // A tag already in use leaves the screen and its fields as they are, so only the tag needs
    // retyping.
    if (result == WWWReplyResult::CreateClan_TagAlreadyExist) return Tell(Trl::Get("tNetClanTagAlreadyExist"));
    if (result != WWWReplyResult::OK) return TellFailed();
    Tell(Trl::Get("tNetClanCreatedInfo"), [this] {
      session->OnBackToStartScreen();
      session->OnShowClanScreen();
    });
  };
  WaitBehindBoxFor(
      MultiplayerWWW::CreateClan(clan.tag, clan.name, clan.public_www, clan.private_www, onResult, TellOnFailure()));
}

void MultiplayerClanSetupScreen::ChangeClan(const ClanInfo& clan) {
  // The clan is captured by copy, because the reference points to a local of OnSetupClan that is
  // gone when the reply comes.
  const auto onResult = [this, clan](WWWReplyResult result) {
    StopWaiting();
    if (result != WWWReplyResult::OK) return TellFailed();
    // Updated only once the server has agreed. After a failure the fields still differ from saved,
    // so the same change can be sent again.
    saved = clan;
    TellDone();
  };
  WaitBehindBoxFor(
      MultiplayerWWW::ChangeClanConfig(clan.name, clan.public_www, clan.private_www, onResult, TellOnFailure()));
}

void MultiplayerClanSetupScreen::OnShowClanRulesScreen() { session->OnShowClanRulesScreen(); }

void MultiplayerClanSetupScreen::OnBack() {
  // Without a clan the way back is the start screen; with one it is the clan screen.
  creatingClanScreen ? session->OnBackToStartScreen() : session->OnShowClanScreen();
}
