#pragma once

#include "engine/Engine.h"

/// All that the account client needs of the game. One lives from start-up on, across scenes.
class CloudSave_GameInterface : public Component {
public:
  /// The first save, measured against the second.
  enum class CompareSaveResult { Equal, Better, Worse, Conflict };
  enum class SoundType { ClickButton };

  static inline Ref<CloudSave_GameInterface> instance;

  // Who the game is, and its texts.
  virtual std::string GetGameID() const = 0;
  virtual std::string GetGameVersion() const = 0;
  virtual std::string GetTextsLanguageID() const = 0;
  /// Leaves a text that is no key as it is.
  virtual std::string TranslateText(const std::string& trl) const = 0;

  // The save.
  virtual std::string GetSaveName() const = 0;
  /// The account that the stored save belongs to, or 0.
  virtual uint32_t GetSaveCloudUserId() const = 0;
  /// The server of that account; empty for a save of old.
  virtual std::string GetSaveServerId() const = 0;
  /// Lets the stored save belong to no account.
  virtual void ReleaseSave() = 0;
  /// The career on this device is the logged-in account's, and not at sea, so that a change to it can be stored.
  virtual bool CanReceiveDeliveries() const = 0;
  virtual std::string ExportGameSave() = 0;
  virtual bool CanLoad(const std::string& save) const = 0;
  virtual void ImportGameSave(const std::string& cloudSave) = 0;
  virtual void DeleteLocalSaveOnRegister() = 0;
  virtual CompareSaveResult CompareSave(const std::string& save1, const std::string& save2) const = 0;
  /// False for a new game that nobody has sailed yet.
  virtual bool HasCareer(const std::string& save) const = 0;
  virtual bool HasPurchasesOf(const std::string& save, const std::string& other) const = 0;
  /// The same, but the player must choose before a cloud save that would not load, or one that lacks a purchase,
  /// replaces another. A purchase weighs the same in either.
  CompareSaveResult CompareCloudSave(const std::string& cloudSave, const std::string& localSave) const;
  /// One to a line, in the order of the preview's lines.
  virtual std::string GetSavePreviewLabels() const = 0;
  virtual std::string GetSavePreview(const std::string& save) const = 0;

  // Scenes.
  virtual void BackToMainMenuScene() = 0;
  virtual bool CanSendChangedLocalSaveInCurrentLevel() const = 0;
  virtual Object* GetCloudStatusLineObject() const = 0;
  /// False when this scene cannot show it.
  virtual bool ShowCloudSavesConflictMessageBox() = 0;
  virtual void OnShowCloudScreens() {}
  virtual void PlaySound(SoundType sndType) = 0;

  // Redeemed codes.
  virtual bool HaveSaveForPromoCode() const = 0;
  virtual std::string GetPromoCodeSkuName(const std::string& sku) const = 0;
  virtual void OnUsePromoCode(const std::string& sku) = 0;

private:
  void OnCreated() override;
};
