#pragma once

#include "cloud/screens/CloudSave_Screen.h"

/// The logged-in player's page: his address and account code, and the local and the cloud save side by
/// side, with a button to copy each over the other.
class CloudSave_Screen_Menu : public CloudSave_Screen {
public:
  Ref<Text> loginInfoText;   ///< The e-mail address.
  Ref<Text> loginInfoText2;  ///< The account code.
  Ref<CloudSave_Checkbox> checkboxShowEmail;
  std::vector<Ref<Text>> previewLabelsText;
  Ref<Text> localSavePreviewText, cloudSavePreviewText;
  /// Takes the place of the cloud's preview.
  Ref<Text> cloudSaveNoteText;
  Ref<Object> importButton, exportButton;

  void OnClickImport();
  void OnClickExport();
  void OnSwitchShowEmail(bool) { FillLoginInfo(); }
  void OnClickSettings();
  void OnClickSetPassword();
  void OnClickLogout();
  void OnClickBack();

private:
  enum class Transfer { none, importing, exporting };

  void OnActivated() override;
  void OnRequestEnded(CloudSave_ServerCoroutine& request) override;
  void Update() override;

  void FillLoginInfo();
  void FillPreviewLabels();
  void ShowCloudSave(const std::string& save, const std::string& noteKey);
  void EnableImportExportButtons(bool canImport, bool canExport);
  void UpdateAfterReceivedCloudSave();
  /// A transfer that loses progress needs a second press.
  bool MayTransfer(Transfer transfer, const std::string& from, const std::string& to, const std::string& questionKey);

  std::string localSave;
  /// The cloud held another save than the one that was shown, so an export did not replace it.
  bool wasOvertaken = false;
  Transfer awaitingConfirmation = Transfer::none;
  double confirmationAskedTime = 0;
};
