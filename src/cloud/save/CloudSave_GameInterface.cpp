#include "cloud/save/CloudSave_GameInterface.h"

void CloudSave_GameInterface::OnCreated() {
  if (instance) return object->Destroy();
  instance = this;
  object->KeepAcrossScenes();
}

CloudSave_GameInterface::CompareSaveResult CloudSave_GameInterface::CompareCloudSave(
    const std::string& cloudSave, const std::string& localSave) const {
  const CompareSaveResult verdict = CompareSave(cloudSave, localSave);
  return verdict == CompareSaveResult::Better && !CanLoad(cloudSave) ? CompareSaveResult::Conflict : verdict;
}
