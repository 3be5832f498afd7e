#include "cloud/save/CloudSave_GameInterface.h"

void CloudSave_GameInterface::OnCreated() {
  if (instance) return object->Destroy();
  instance = this;
  object->KeepAcrossScenes();
}
