#include "cloud/save/CloudSave_Controller.h"

COMPONENT(CloudSave_Controller);

CloudSave_Controller* CloudSave_Controller::Instance() {
  // TODO
  static Ref<CloudSave_Controller> instance;
  if (!instance) {
    instance = Object::Create("CloudSave_Controller")->Add<CloudSave_Controller>();
    instance->object->KeepAcrossScenes();
  }
  return instance;
}

void CloudSave_Controller::ResetLastSendTime() {
  // TODO
}

bool CloudSave_Controller::IsLoggingIn() const {
  // TODO
  return false;
}

void CloudSave_Controller::TrySendChangedLocalSave() {
  // TODO
}

void CloudSave_Controller::TrySendDeletedSave() {
  // TODO
}
