/*
 * Keeps the first game interface alive across scenes, destroys later ones, and turns a plain
 * comparison of saves into a verdict that protects purchases.
 */
#include "cloud/save/CloudSave_GameInterface.h"

void CloudSave_GameInterface::OnCreated() {
  if (instance) return object->Destroy();
  instance = this;
  object->KeepAcrossScenes();
}

CloudSave_GameInterface::CompareSaveResult CloudSave_GameInterface::CompareCloudSave(
    const std::string& cloudSave, const std::string& localSave) const {
  using enum CompareSaveResult;
  // Example: equal progress, but the cloud save lacks a local purchase, so Equal becomes Conflict.
  const CompareSaveResult verdict = CompareSave(cloudSave, localSave);
  // Two devices may have got equally far, one with a delivery.
  const bool mustChoose = (verdict == Better && !CanLoad(cloudSave)) ||
                          (verdict != Worse && !HasPurchasesOf(cloudSave, localSave)) ||
                          (verdict != Better && !HasPurchasesOf(localSave, cloudSave));
  return mustChoose ? Conflict : verdict;
}
