#pragma once

#include "lobby/menu/MultiplayerScreen.h"
#include "net/web/WebRecords.h"

class MUI_InputText;

/// Founds a clan or, for the leader of one, changes its name and links. The tag is for ever.
class MultiplayerClanSetupScreen : public MultiplayerScreen {
public:
  Ref<MUI_InputText> tagInput, nameInput, publicWWWInput, privateWWWInput;
  Ref<Text> tagValue, setupButtonText;
  Ref<Object> tagRequiredLabel;

  void OnSetupClan();
  void OnShowClanRulesScreen();
  void OnBack() override;

private:
  void OnEnabled() override;

  void ShowSaved(const ClanInfo& clan);
  ClanInfo TakeFields() const;
  void CreateClan(const ClanInfo& clan);
  void ChangeClan(const ClanInfo& clan);

  bool creatingClanScreen = false;
  /// As the server has it.
  ClanInfo saved;
};
