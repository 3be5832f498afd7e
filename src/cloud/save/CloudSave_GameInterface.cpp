#include "cloud/save/CloudSave_GameInterface.h"

COMPONENT(CloudSave_GameInterface);

std::string CloudSave_GameInterface::TranslateText(const std::string& trl) {
  // TODO
  return trl;
}
