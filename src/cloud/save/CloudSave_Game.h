#pragma once

#include "cloud/save/CloudSave_GameInterface.h"

/// This game's side of the account screens and the cloud save.
class CloudSave_Game : public CloudSave_GameInterface {
public:
  static inline const std::string gameID = "Galleonix";
  static inline const std::string gameVersion = "1.0.0.0";

  static bool IsCloudEnabled();

  std::string GetGameID() const override { return gameID; }
  std::string GetGameVersion() const override { return gameVersion; }
  std::string GetTextsLanguageID() const override;
  std::string TranslateText(const std::string& trl) const override;

  std::string GetSaveName() const override { return "gameplay"; }
  uint32_t GetSaveCloudUserId() const override;
  std::string GetSaveServerId() const override;
  void ReleaseSave() override;
  bool CanReceiveDeliveries() const override;
  std::string ExportGameSave() override;
  bool CanLoad(const std::string& save) const override;
  void ImportGameSave(const std::string& cloudSave) override;
  void DeleteLocalSaveOnRegister() override;
  /// The later save of one career is the better; two careers, or two accounts, conflict. So does a
  /// save that cannot be read, which leaves the choice to the player.
  CompareSaveResult CompareSave(const std::string& save1, const std::string& save2) const override;
  bool HasCareer(const std::string& save) const override;
  bool HasPurchasesOf(const std::string& save, const std::string& other) const override;
  std::string GetSavePreviewLabels() const override;
  std::string GetSavePreview(const std::string& save) const override;

  void BackToMainMenuScene() override;
  bool CanSendChangedLocalSaveInCurrentLevel() const override;
  Object* GetCloudStatusLineObject() const override;
  bool ShowCloudSavesConflictMessageBox() override;
  void PlaySound(SoundType sndType) override;

  bool HaveSaveForPromoCode() const override;
  std::string GetPromoCodeSkuName(const std::string& sku) const override;
  void OnUsePromoCode(const std::string& sku) override;
};
