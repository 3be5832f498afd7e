#include "cloud/account/CloudSave_Config.h"

std::string CloudSave_Config::md5salt() {
  // TODO
  return {};
}
