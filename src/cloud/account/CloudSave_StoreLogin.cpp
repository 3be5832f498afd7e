#include "cloud/account/CloudSave_StoreLogin.h"

void CloudSave_StoreLogin::SetString(const std::string&, const std::string&) {
  // TODO
}

void CloudSave_StoreLogin::Save() {
  // TODO
}
